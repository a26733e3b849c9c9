#include "merge/quests/popups/complete_area_popup.h"

#include "core/collections/sequences.h"
#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/economy/get_effect.h"
#include "merge/quests/quest_controller.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/quests.h"
#include "scene/localized_text.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(CompleteAreaItemView) {
  BASE(Component);
  FIELDS(_image, _text);
}
DESCRIBE(CompleteAreaPopup) {
  BASE(BasePopup);
  FIELDS(_textTitle, _textDescCompleteArea, _textHide, _btnHide, _animation, _banner, _uiItemProfileReward,
         _uiItemCompleteAreas, _goPanelReward, _bannerSprites, _defualtBannerSprite);
}

void CompleteAreaItemView::SetView(std::string itemKey, int count) {
  _itemKey = std::move(itemKey);
  _image->SetSprite(ShopDataUtils::TryGetSprite_Shop(_itemKey, count));
  _text->SetText(ShopDataUtils::TryGetText(_itemKey, count));
}

void CompleteAreaItemView::SetProfilePicture(int index) {
  _image->SetSprite(AtlasConfig::Instance->GetProfileIcon(index));
  _text->SetText("");
}

void CompleteAreaItemView::TryGetEffect() const {
  if (!LobbyObjectController::IsLobbyObject(_itemKey))
    GetEffectController::Instance->Get(_image->GetSprite(), _image->Object().Position());
  ShopDataUtils::PlayGetSound(_itemKey);
}

static std::vector<std::pair<std::string, int>> RewardsOf(const GDEMapAreaData& area) {
  std::vector<std::pair<std::string, int>> rewards;
  const auto& counts = area.CompleteRewardCount;
  for (const std::string& key : area.CompleteRewardKey)
    rewards.emplace_back(key, counts.at(std::min(rewards.size(), counts.size() - 1)));
  return rewards;
}

// A picture for the profile that this area completes.
static Ref<GDEProfileImageData> PictureOf(const GDEMapAreaData& area) {
  const auto isCompleted = [](const std::string& key) { return TheOrders().IsAreaCompleted(key); };
  for (GDEProfileImageData& picture : GDEDataManager::GetAllItems<GDEProfileImageData>()) {
    if (Contains(picture.NeedCompleteArea, area.MapKey) &&
        std::ranges::all_of(picture.NeedCompleteArea, isCompleted))
      return picture;
  }
  return {};
}

void CompleteAreaPopup::Pay(const GDEMapAreaData& area) {
  for (const auto& [key, count] : RewardsOf(area)) ShopDataUtils::TryGetItem(key, count);
  ProfileDataLocal& owned = *TheSave().ProfileData;
  const auto picture = PictureOf(area);
  if (picture && !owned.ContainsProfileImage(picture->Index)) owned.AddProfileImage(picture->Index, false);
}

void CompleteAreaPopup::Celebrate(std::string_view areaKey) {
  const auto area = GDEDataManager::Get<GDEMapAreaData>(areaKey);
  if (!area) return;
  CompleteAreaPopup& popup = *UIViewController::GetView<CompleteAreaPopup>("CompleteArea");
  popup.Show();
  popup.SetData(*area);
}

void CompleteAreaPopup::Construct() {
  OnClickSoundAsObservable(*_btnHide, 0.25f).Subscribe(this, [this] {
    for (const auto& view : _uiItemCompleteAreas) {
      if (view->IsActive()) view->TryGetEffect();
    }
    Hide();
  });
}

void CompleteAreaPopup::SetData(const GDEMapAreaData& area) {
  _textTitle->SetText(AppUtils::I2Format(area.NameKey));
  _textDescCompleteArea->SetText(AppUtils::I2Format(area.CompleteDescKey));
  _banner->SetSprite(_bannerSprites.contains(area.MapKey) ? _bannerSprites[area.MapKey]
                                                          : _defualtBannerSprite);

  const auto rewards = RewardsOf(area);
  ShowEach(_uiItemCompleteAreas, rewards,
           [](auto& view, const auto& reward) { view.SetView(reward.first, reward.second); });
  const auto picture = PictureOf(area);
  if (picture) _uiItemProfileReward->SetProfilePicture(picture->Index);

  const bool givesAny = picture || !rewards.empty();
  _uiItemProfileReward->Object().SetActive(static_cast<bool>(picture));
  _goPanelReward->SetActive(givesAny);
  _animation->Play(givesAny ? "FX_View - CompArea_reward" : "FX_View - CompArea_zudovi");
  _textHide->SetText(AppUtils::I2Format(givesAny ? "SeasonPassPopup_btn_claim" : "Text_Close"));
}

}  // namespace Vestra
