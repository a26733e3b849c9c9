/*
 * Shows the popup for a link's gift and offers another game to a player without energy. The gift
 * popup keeps a copy of the gift from ShowReward until its button is pressed, and Confirm then
 * hands that copy to the reward controller; an error uses the same popup with no gift held. The
 * lobby button and the store popup share the data of GameAdsTeleport: the button requests it if
 * there is none yet, and the popup takes its banner and its address from it.
 */
#include "merge/economy/links/link_views.h"

#include "core/constants/environment.h"
#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/invalidate.h"
#include "merge/economy/links/deep_link_reward_controller.h"
#include "merge/presses.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "scene/text_binding.h"
#include "telemetry/promo/game_ads_teleport.h"

namespace Vestra {

using namespace platform;
using CrossPromotion::CROSS_PROMOTION_DISPLAY_PLACE;
using CrossPromotion::GameAdsTeleport;
using CrossPromotion::GameAdsTeleportData;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(DeepLinkRewardIconView) {
  BASE(Component);
  FIELDS(_imageIcon, _textCount);
}
DESCRIBE(DeepLinkRewardPopup) {
  BASE(BasePopup);
  FIELDS(_goPanelPanel, _goErrorPanel, _reward, _textError, _buttonOk);
}
DESCRIBE(CrossPromotionLobbyHUDButton) {
  BASE(Component);
  FIELDS(_icon);
}
DESCRIBE(CrossPromotionPopup) {
  BASE(BasePopup);
  FIELDS(_buttonMove, _image);
}

// --- A gift

void DeepLinkRewardIconView::SetData(const RewardData& data) const {
  const bool isMoney = data.Currency == Currencies::Coin || data.Currency == Currencies::Diamond;
  // The lobby item is tested first, so its size does not depend on what Currency holds. An energy
  // reward that is neither Coin nor Diamond gets 150.
  const float size = data.RewardType == RewardType::LobbyItem ? SizeLobby
                     : isMoney                                ? SizeGoldJewel
                                                              : SizeIcon;
  // The image fills its parent, so the parent is what has to be resized.
  RectTransform::Of(*_imageIcon->Object().Parent()).SetSize({size, size});
  _imageIcon->SetSprite(AtlasConfig::Instance->GetIcon(data));

  // Count is a number of minutes for this kind, so 90 is formatted as a time span of 90 minutes
  // and not printed as "90".
  const std::string amount = data.RewardType == RewardType::huoli_wuqiong
                                 ? TimeUtil::ToDayTimeString(TimeSpan::Minutes(data.Count))
                                 : std::to_string(data.Count);
  for (const auto& text : _textCount) AppUtils::I2SetFont(text, amount);
}

void DeepLinkRewardIconView::GetEffect() const {
  GetEffectController::Instance->Get(_imageIcon->GetSprite(), _imageIcon->Object().Position());
}

void DeepLinkRewardPopup::Construct() {
  OnClickSoundAsObservable(*_buttonOk).Subscribe(this, &DeepLinkRewardPopup::Confirm);
}

// The data must hold a reward, as value() is taken without a test. The gift is stored before
// ShowPanel, which picks the panel by it.
void DeepLinkRewardPopup::ShowReward(const DeepLinkdRewardInfo& data) {
  _rewardData.emplace(data);
  _reward->SetData(data.Reward().value());
  ShowPanel();
}

// Dropping the gift here makes ShowPanel choose the error panel, and leaves Confirm nothing to
// pay.
void DeepLinkRewardPopup::ShowError(std::string msg) {
  _rewardData.reset();
  _textError->SetText(std::move(msg));
  ShowPanel();
}

void DeepLinkRewardPopup::ShowPanel() {
  _goPanelPanel->SetActive(_rewardData.has_value());
  _goErrorPanel->SetActive(!_rewardData);
  Show();
}

void DeepLinkRewardPopup::Confirm() {
  // The gift is copied out and cleared before it is paid, so a second press finds nothing and
  // merely closes the popup. After an error this block is skipped in the same way.
  if (const auto gift = _rewardData) {
    _rewardData.reset();
    _deepLinkRewardController->GetReward(*gift);
    _reward->GetEffect();
    PlaySfx(SFX::xu_qingqiao_jingyan);
  }
  Close();
}

// --- The other game

void CrossPromotionLobbyHUDButton::OnInjected() {
  Object().SetActive(false);
  OnClickSoundAsObservable(*Object().Find<Button>(), 0.5f).Subscribe(this, [] {
    if (!UIViewController::CheckView("CrossPromotion")) UIViewController::ShowView("CrossPromotion");
  });
  GameAdsTeleport& games = *GameAdsTeleport::Instance();
  if (!games.Data().Get())
    games.Init("town", "show", Defines::platform, CROSS_PROMOTION_DISPLAY_PLACE::lobby_icon);
  // Either stream is only a trigger: energy and data are both read afresh when it fires, so it
  // does not matter which one changed.
  Merge(games.Data().Changes().Signal(), Invalidate::Receive(Invalidate::TargetType::Energy))
      .Subscribe(this, [this] { Set(energy_->Energy(), GameAdsTeleport::Instance()->Data().Get()); });
}

void CrossPromotionLobbyHUDButton::Set(int energy, const Ptr<GameAdsTeleportData>& data) {
  IsOn = energy == 0 && data && data->Data.show_lobby_icon_on == 1;
  Object().Find<Button>()->SetInteractable(IsOn);
  Object().SetActive(IsOn);
  const Ptr<Sprite> shown = _icon->GetSprite();
  // Set runs again at each energy message, so a new sprite is made only if the picture differs
  // from the one shown. IsOn is tested first because it implies that data is not null.
  if (!IsOn || !data->Icon || (shown && &shown->Picture() == data->Icon.Get())) return;
  _icon->SetSprite(New<Sprite>(data->Icon));  // it keeps the disc's size, whatever its own
}

void CrossPromotionPopup::OnStart() {
  OnClickSoundAsObservable(*_buttonMove, 0.5f).Subscribe(this, &CrossPromotionPopup::MoveToStore);
  // Taken from the stream and not read once, so that data arriving after the popup has started
  // still sets the banner.
  GameAdsTeleport::Instance()->Data().Values().Present().Subscribe(
      this, [this](const Ptr<GameAdsTeleportData>& data) { SetBanner(data->Banner); });
}

void CrossPromotionPopup::SetBanner(const Ptr<Texture>& texture) const {
  if (!texture) return;
  _image->SetSprite(New<Sprite>(texture));
  _image->SetNativeSize();
}

void CrossPromotionPopup::MoveToStore() {
  const Ptr<GameAdsTeleportData> data = GameAdsTeleport::Instance()->Data().Get();
  // Without data or an address no store is opened, but the popup still closes.
  if (data && !data->Url.empty()) TheDevice().OpenAddress(data->Url);
  Close();
}

}  // namespace Vestra
