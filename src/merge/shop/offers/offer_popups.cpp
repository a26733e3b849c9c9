/*
 * Sells one shop entry per popup. A subclass puts the entry's key into targetKey before the show;
 * OnStartShow then looks the entry up, hands it to the entry's view and calls InitializeView,
 * where the subclass sets its clock, texts and cells. The button starts a coroutine that waits for
 * the shop and, on success, hides the popup, saves and calls AfterPurchaseAction. The clock can
 * hide the popup as well, even while a purchase is still awaited.
 */
#include "merge/shop/offers/offer_popups.h"

#include "lobby/events/first_view_controller.h"
#include "merge/presses.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/goods.h"
#include "savedata/shop/shop_local.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

DESCRIBE(ShopItemPopupBase) {
  BASE(BasePopup);
  FIELDS(shopItem, btn_Purchase, image_Items, _textRemainTime, _goRemainTime);
  OPERATIONS(OnPurchaseButtonClicked);
}

// Looks the key up anew at each call and gives a copy, so a change of targetKey counts from the
// next call on. An unknown key raises an error instead of showing an empty offer.
BaseShopData ShopItemPopupBase::TargetEntry() const {
  const auto entry = DataShop::GetData(targetKey);
  if (!entry) Raise("{} offers \"{}\", which the shop does not have", View->ViewName(), targetKey);
  return *entry;
}

void ShopItemPopupBase::OnStartShow() {
  BasePopup::OnStartShow();
  const BaseShopData entry = TargetEntry();
  userData_->Shop->GetDailyItems(entry.TabID);  // from now on the tab has a record
  shopItem->SetView(entry);
  shopItem->SetShopFrom(View->ViewName());
  shopItem->LockButtonBriefly();
  InitializeView();
}

void ShopItemPopupBase::CountDownTo(DateTime end, TimeForm form) {
  // Stopped first because the popup can be shown again: if the new end is unset, no clock is
  // started below, and the one of the last show would still be able to hide the popup.
  _timer.Stop();
  Switch(_goRemainTime, end != DateTime());
  if (end != DateTime())
    _timer.Start(*this, _textRemainTime, end, {this, [this] { HideIfShown(*this); }}, {form});
}

Task<> ShopItemPopupBase::Purchase(bool closesAtOnce) {
  PlayClick();
  // The copy is taken before the wait, so the purchase and the event points concern the same entry
  // whatever the view shows by then. A purchase that fails leaves the popup open and its button as
  // it was.
  const BaseShopData entry = shopItem->GetShopData();
  if (!co_await shopManager->TryPurchase(entry, View->ViewName())) co_return;
  ShowEventPoints(entry.LobbyEventPoint, entry, btn_Purchase);
  shopItem->SetButtonEnable(false);
  // The clock may have closed the popup during the wait. Saving and the follow-up below still have
  // to run then, so only the hiding depends on it.
  if (IsOpen()) Hide(closesAtOnce);
  SaveEverywhere();
  AfterPurchaseAction();
}

std::optional<Vector3> ShopItemPopupBase::PlaceOfGood(std::string_view, int index) const {
  // A popup without cells has an empty image_Items, and a hidden good has an empty picture; in
  // both cases the entry's own view gives the place. The key is not needed, since only one entry
  // is on sale here.
  const auto place = PlaceAmong(image_Items, index);
  return place ? place : shopItem->PlaceOfGood(index);
}

// --- Without a clock

DESCRIBE(ShopItemSimplePopup) {
  BASE(ShopItemPopupBase);
  FIELDS(_uiItemShopViewAdvanced);
}

void ShopItemSimplePopup::Show(bool instantAction, const ViewArguments& args) {
  // Without an argument the key of the last show stays.
  targetKey = args.Get(0, targetKey);
  _uiItemShopViewAdvanced->SetView(targetKey);
  BasePopup::Show(instantAction, args);
}

void ShopItemSimplePopup::AfterPurchaseAction() { OfferDecoration(TargetEntry()); }

// --- For a limited time

DESCRIBE(ShopPackTimeLimitPopup) {
  BASE(ShopItemPopupBase);
  FIELDS(_uiItemShopViewAdvanced, Btn_Hide, _textSaledDesc, _itemInfos, _itemDummys);
}

void ShopPackTimeLimitPopup::Construct() {
  Btn_Hide->OnClick.Add(this, &ShopPackTimeLimitPopup::OnHideButtonClicked);
}

void ShopPackTimeLimitPopup::Show(bool instantAction, const ViewArguments& args) {
  targetKey = args.Get(0, targetKey);
  if (_uiItemShopViewAdvanced) _uiItemShopViewAdvanced->SetView(targetKey);
  BasePopup::Show(instantAction, args);
}

bool ShopPackTimeLimitPopup::ComesOnlyOnce() const {
  const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(targetKey);
  return offer && static_cast<ShopAdvancedPopup>(offer->PopupType) == ShopAdvancedPopup::Once;
}

void ShopPackTimeLimitPopup::InitializeView() {
  const bool isOnceOffer = TargetEntry().Has(SaleType::OnceOffer);
  Say(_textSaledDesc, isOnceOffer ? "Tooltip_OneTimeSuggestion" : "Tooltip_LimitedTimeSaled");
  SetItems();
  // Either mark is enough to drop the clock: the sale type of the entry or the popup type of the
  // offer. CountDownTo then gets an unset time and hides it.
  CountDownTo(isOnceOffer || ComesOnlyOnce() ? DateTime() : userData_->Shop->GetEndTime(targetKey));
}

void ShopPackTimeLimitPopup::ShowCells(PackFilling filling) {
  image_Items = FillCells(_itemInfos, TargetEntry(), filling);
  // Must follow FillCells, because each dummy copies the state its cell has just got. With two
  // plain goods, no event points and four cells, dummies 0 and 1 are on, 2 and 3 are off; a dummy
  // beyond the last cell is off too.
  for (std::size_t i = 0; i < _itemDummys.size(); ++i)
    Switch(_itemDummys[i], i < _itemInfos.size() && _itemInfos[i]->Object().IsSwitchedOn());
}

void ShopPackTimeLimitPopup::OnHideButtonClicked() { Leave(*this, ComesOnlyOnce()); }

void ShopPackTimeLimitPopup::AfterPurchaseAction() { OfferDecoration(TargetEntry()); }

DESCRIBE(ShopPackTimeLimit2Popup) {
  BASE(ShopPackTimeLimitPopup);
  FIELDS(_imageDecoration);
}

void ShopPackTimeLimit2Popup::SetItems() {
  // A decoration's cell stays hidden at its own index and the others do not move up: if the second
  // of three goods is one, cells 0 and 2 are on. Only the first decoration gets the large picture.
  ShowCells({.withDecorations = false});
  const std::vector<std::string> decorations = DecorationsOf(TargetEntry());
  Switch(_imageDecoration, !decorations.empty());
  if (_imageDecoration && !decorations.empty())
    _imageDecoration->SetSprite(ShopDataUtils::TryGetSprite(decorations.front(), 1));
}

// --- Of one key

DESCRIBE(StarterPackPopup) { BASE(ShopItemPopupBase); }

void StarterPackPopup::InitializeView() {
  CountDownTo(userData_->Shop->GetEndTime(targetKey), TimeForm::Starter);
}

DESCRIBE(BoosterPackPopup) { BASE(ShopItemPopupBase); }

void BoosterPackPopup::InitializeView() {
  // Sets the marker at the first show only. No clock is started, so time never closes this popup.
  if (!SeenMarkers::Has("BoosterPack")) SeenMarkers::Set("BoosterPack");
}

DESCRIBE(ExpandBoardPopup) { BASE(ShopItemPopupBase); }

}  // namespace Vestra
