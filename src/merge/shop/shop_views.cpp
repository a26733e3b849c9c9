/*
 * Small helpers that the shop's screens share: writing texts and prices, closing popups, and
 * handing a bought decoration to the garden. They hold no state of their own except PriceTexts,
 * which keeps its subscriptions until Clear.
 */
#include "merge/shop/shop_views.h"

#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/presses.h"
#include "savedata/tables/shop/data_shop.h"
#include "ui/popups/dialog_popups.h"
#include "ui/screens/no_money_note.h"

namespace Vestra {

using namespace platform;

void ShopViews::Switch(const Ref<SceneObject>& object, bool on) {
  if (object) object->SetActive(on);
}

void ShopViews::Write(const Ref<Text>& text, std::string value) {
  if (text) AppUtils::ShowWithFont(text, std::move(value));
}

void ShopViews::ShowDiscount(int rate, const Ref<Text>& number, const Ref<Text>& word) {
  // Exactly 100 still counts as "off" and gets no plus sign.
  const bool isMore = rate > 100;
  Write(number, Format("{}{}%", isMore ? "+" : "", rate));
  Say(word, isMore ? "popup_text_packagetagmore" : "popup_text_packagetagoff");
}

void ShopViews::PriceTexts::Follow(const Ref<Text>& text, const Stream<std::string>& price) {
  if (!text) return;
  // An earlier tie to the same text is not cut here, so Clear has to come before a text is given
  // another price, or both would write to it.
  ties_.push_back(price.Subscribe(text, [text](const std::string& value) {
    Write(text, value);
    NoMoneyNote::ShowWith(*text);
  }));
}

void ShopViews::PriceTexts::Clear() {
  // The list is emptied before the first cut, so a call that comes back here meanwhile does not
  // change the list being walked.
  for (const Ptr<Tie>& tie : std::exchange(ties_, {})) tie->Cut();
}

void ShopViews::ShowEventPoints(int points, const BaseShopData& entry, const Ref<Component>& button) {
  LobbyEventController::Instance->ShowEventPointAddFX(points, entry.InAppKey,
                                                      button ? button->Object().Position() : Vector3(),
                                                      EventPointEarnedCategory::Shop);
}

void ShopViews::Leave(BasePopup& popup, bool comesOnlyOnce) {
  PlayClick();
  if (!comesOnlyOnce) return popup.Close();
  // Runs only on the dialog's answer; until then the offer stays open behind the question.
  const auto leave = [popup = Ref(popup)] {
    PlayClick();
    popup->HideForce();
  };
  UIViewController::ShowView<RequestPopup>("Request")->DialogForgetNo(
      "UIEventCityManFailedSecond_Desc", "UIEventCityManFailedSecond_Title", "Popup_btn_BacktoGame",
      "Dialog_OK", {}, {popup, leave});
}

// Its time may be up at the very start of its show.
void ShopViews::HideIfShown(BasePopup& popup) {
  InNextFrame(popup, [popup = &popup] {
    if (popup->IsShown()) popup->Close();
  });
}

bool ShopViews::IsEventProlong(std::string_view shopKey) {
  return shopKey == "EventProlong_Ads" || shopKey == "EventProlong_0" || shopKey == "EventProlong_1";
}

std::vector<std::string> ShopViews::DecorationsOf(const BaseShopData& entry) {
  std::vector<std::string> keys = entry.ItemKey;
  std::erase_if(keys, [](const std::string& key) { return !LobbyObjectController::IsLobbyObject(key); });
  return keys;
}

void ShopViews::OfferDecoration(const BaseShopData& entry) {
  const std::vector<std::string> decorations = DecorationsOf(entry);
  // Without a decoration the popups stay as they are.
  if (decorations.empty()) return;
  UIViewController::Instance->HideAll();
  const auto garden = LobbyObjectController::Instance;
  // Only the first decoration is offered. The garden owns the task, so it does not depend on the
  // popups that were just hidden.
  garden->TrySetLobbyObject(LobbyObjectController::IsLobbyObject(decorations.front())).OwnedBy(garden);
}

}  // namespace Vestra
