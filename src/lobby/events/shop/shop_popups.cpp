/*
 * Runs the event shop's popups around an EventShopGrid. TryShowAsync chooses the group and the
 * texts and then shows the popup; OnStartShow fills the grid, the tutorial and the countdown, and
 * OnStartHide stops what would go on running. Purchases from the cells come in through TryPurchase
 * and are passed to the grid together with the popup, which the grid may close. The Halloween and
 * Christmas popups add their own steps after those of the base.
 */
#include "lobby/events/shop/shop_popups.h"

#include "core/reactive/click_streams.h"
#include "lobby/dialogues/text_writer.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/shop/shop_progress.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(LobbyEventShopPopup) {
  BASE(BasePopup);
  FIELDS(_grid, _goBGs, Text_EventPoint, Text_RemainTime, Text_Title, Text_TutorialDesc, Texts_Desc, Btn_Help,
         _sliderLobbyEventShop, _goTutorial);
}
DESCRIBE(HalloweenShopPopup) { BASE(LobbyEventShopPopup); }
DESCRIBE(ChristmasShopPopup) { BASE(LobbyEventShopPopup); }
DESCRIBE(HalloweenShopButton) { BASE(LobbyEventButton); }

void LobbyEventShopPopup::Construct() {
  FollowPoints(*this, Text_EventPoint, _grid->Event());
  if (Btn_Help)
    UniRxAssistant::OnClickSoundAsObservable(*Btn_Help).Subscribe(this, [this] { OnHelpButtonClicked(); });
}

void LobbyEventShopPopup::TryShowAsync(bool init, std::string groupKey) {
  // Without init the grid keeps its group and the decoration that was looked at last, both of
  // which SetGroup would replace or clear.
  if (init) _grid->SetGroup(groupKey);
  // The group is read back from the grid, because groupKey may be empty when the popup returns
  // without init.
  if (_sliderLobbyEventShop) _sliderLobbyEventShop->SetGroup(_grid->Group());
  // An empty key leaves the title and descriptions as they were.
  if (Text_Title && !groupKey.empty()) {
    I2Format(Text_Title, "Tooltip_DecorateTarget", GroupName(groupKey));
    for (const TextRef& text : Texts_Desc) I2Format(text, "popup_WinterShop_Desc_" + groupKey);
  }
  Show();
}

void LobbyEventShopPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // The list must be filled before ReloadData looks for its target and before SetTutorialView
  // looks for a free item.
  _grid->ResetList();
  _grid->ReloadData();
  SetTutorialView();
  CountDownToEnd(countdown_, *this, Text_RemainTime, _grid->Event());
}

void LobbyEventShopPopup::OnStartHide() {
  BasePopup::OnStartHide();
  countdown_.Stop();
  GuideHandClick::Despawn();
}

void LobbyEventShopPopup::SetTutorialView() {
  ShowIf(_goTutorial, _grid->OffersFreeItem());
  if (!_goTutorial || !_grid->OffersFreeItem()) return;
  // The writer is made at the first tutorial and used again for later ones.
  if (!_textWriter) _textWriter = New<TextWriter>();
  _textWriter->StartWriter(*Text_TutorialDesc,
                           I2Format("UILobbyEventShop_Tutorial0_" + ToText(_grid->Event())), 30);
}

void LobbyEventShopPopup::TryPurchase(const std::string& key, const Image& picture) {
  _grid->Sell(key, picture, *this);
}

void HalloweenShopPopup::OnStartShow() {
  LobbyEventShopPopup::OnStartShow();
  GameSoundController::Instance->PlayBGM(BGM::xu_wanshengjie_tanchu_huanxing);
  SeenMarkers::Set(ViewName);
}

void HalloweenShopPopup::OnStartHide() {
  LobbyEventShopPopup::OnStartHide();
  GameSoundController::Instance->PlayBGM();
}

void HalloweenShopPopup::OnHelpButtonClicked() { UIViewController::ShowView("TutorialHalloweenPoint"); }

void ChristmasShopPopup::OnStartShow() {
  LobbyEventShopPopup::OnStartShow();
  SeenMarkers::Set(ViewName);
  // TryShowAsync sets the group before Show, so it is known here. _goBGs needs two entries: the
  // first for every group but "Mansion", the second for that one.
  const bool isMansion = _grid->Group() == "Mansion";
  ShowIf(_goBGs.at(0), !isMansion);
  ShowIf(_goBGs.at(1), isMansion);
}

void ChristmasShopPopup::OnHelpButtonClicked() { UIViewController::ShowView("TutorialChristmasPoint"); }

void HalloweenShopButton::OnButtonClicked() {
  // With init and no key, the shop opens at the goods that belong to no group and forgets the
  // decoration looked at last.
  UIViewController::GetView<HalloweenShopPopup>(HalloweenShopPopup::ViewName)->TryShowAsync(true);
}

}  // namespace Vestra
