/*
 * Runs the lobby button of a timed offer from opening to end. OpenShopItem sets the key, dresses
 * the button and starts the countdown through the base class. Time running out and a purchase that
 * uses up the offer both end in TimerComplete, which records the end and destroys the button. The
 * key is the shared state: end time, look, tap and purchase check all read it.
 */
#include "merge/shop/offers/offer_button.h"

#include "core/collections/sequences.h"
#include "merge/presses.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

// --- Its look

DESCRIBE(ShopViewAdvancedButton) {
  BASE(Component);
  FIELDS(_imageBG, _goDecoList, _goJewelList, _goCoinList, _goEnergyList, _textTimes);
}

Ref<Text> ShopViewAdvancedButton::SetView(std::string_view key) {
  constexpr int withoutMarkers = 99;
  const auto entry = DataShop::GetData(key);
  const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(key);
  const bool isPlain = !entry || !offer || offer->LobbyIconDecoType2 == 1;
  // With a background image, icon type 99 turns the goods markers off; without one the type is not
  // looked at.
  const bool hasMarkers = !isPlain && !(_imageBG && offer->LobbyIconType == withoutMarkers);
  const auto holds = [&](const char* good) {
    return hasMarkers && std::ranges::count(entry->ItemKey, good) > 0;
  };
  Switch(_goJewelList, holds("Diamond"));
  // One marker at most is lit, diamonds before coins before energy: a pack of coins and energy
  // lights only the coins.
  Switch(_goCoinList, holds("Coin") && !holds("Diamond"));
  Switch(_goEnergyList, holds("Energy") && !holds("Coin") && !holds("Diamond"));

  const Ref<Text> firstTime = _textTimes.empty() ? nullptr : _textTimes.front();
  if (!_imageBG || !offer) return firstTime;
  const auto decoration = static_cast<std::size_t>(offer->LobbyIconDecoType);
  // The decoration type is an index: type 1 of three lights the second time text, and that one is
  // returned for the countdown. A plain offer gets its text but no decoration.
  for (std::size_t i = 0; i < _textTimes.size(); ++i) Switch(_textTimes[i], i == decoration);
  for (std::size_t i = 0; i < _goDecoList.size(); ++i) Switch(_goDecoList[i], i == decoration && !isPlain);
  return decoration < _textTimes.size() && _textTimes[decoration] ? _textTimes[decoration] : firstTime;
}

// --- The button

DESCRIBE(ShopItemAdvancedButton) { BASE(LobbyColumnButton); }

void ShopItemAdvancedButton::Construct() {
  // The check waits a frame, as it may destroy this very button.
  Receive<PurchasedMsg>().DelayFrames(1).Subscribe(
      this, [this](const PurchasedMsg& bought) { TryTimerComplete(bought.ShopKey); });
}

void ShopItemAdvancedButton::OpenShopItem(const std::string& key) {
  // The key comes first because GetEndTime looks the offer up by it. The time text is likewise
  // chosen before TrySetObject starts the countdown that writes to it.
  _targetKey = key;
  TheSave().Shop->SetEndTime(key, GetEndTime());
  if (const auto look = Object().Find<ShopViewAdvancedButton>()) {
    if (const auto time = look->SetView(key)) Text_RemainTime = time;
  }
  TrySetObject();
  // An offer already past its end is finished at once. One with no end set merely stays hidden.
  if (CantEnable() && GetEndTime() != DateTime()) TimerComplete();
}

DateTime ShopItemAdvancedButton::GetEndTime() { return TheSave().Shop->GetAdvancedExpiredDate(_targetKey); }

bool ShopItemAdvancedButton::CantEnable() {
  return _targetKey.empty() || GetEndTime() <= AppUtils::GetGameTime();
}

void ShopItemAdvancedButton::OnButtonClicked() {
  PlayClick();
  const auto shop = ShopController::Instance;
  if (const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(_targetKey))
    shop->ShowShopAdvancedPopup(offer, true).OwnedBy(shop);
}

// Several packs of one offer are sold one by one, or the player takes one of them.
void ShopItemAdvancedButton::TryTimerComplete(const std::string& boughtKey) {
  const auto entry = DataShop::GetData(_targetKey);
  if (!entry) return;
  const std::vector<std::string>& parts = entry->ShopKeyList;
  const auto bought = DataShop::GetData(boughtKey);
  // A purchase counts if it is this offer, one of its parts, or a bundle that has this offer among
  // its parts.
  const bool isMine = boughtKey == _targetKey || Contains(parts, boughtKey) ||
                      (bought && Contains(bought->ShopKeyList, _targetKey));
  if (!isMine) return;

  const auto isLeft = [](const std::string& part) { return ShopController::Instance->IsPurchasable(part); };
  // With three packs and one sold, a MultiplePack offer stays until none can be bought, while a
  // Selectable one ends at that first sale. An offer of one part or none ends with its purchase.
  const bool stays =
      parts.size() > 1 && (entry->Has(SaleType::MultiplePack)
                               ? std::ranges::any_of(parts, isLeft)
                               : entry->Has(SaleType::Selectable) && std::ranges::all_of(parts, isLeft));
  if (stays) return;
  TimerComplete();
  SaveEverywhere();
}

void ShopItemAdvancedButton::TimerComplete() {
  // Both the countdown and a purchase lead here, so a button already being destroyed does nothing
  // more.
  if (Object().IsDoomed()) return;
  StopTimer();
  TheSave().Shop->SetAdvancedPurchase(_targetKey, AppUtils::GetGameTime());
  ShopController::Instance->RemoveButton(DataShop::EntryOf(_targetKey).TabID);
  // The lobby lets go of the button while it still exists; destroying it comes last.
  LobbyUIController::Instance->RemoveLobbyHUDButton(Object().Find<LobbyHUDButton>());
  SetObject(false);
  Object().Destroy();
}

}  // namespace Vestra
