/*
 * Runs popups in which each part of a pack is bought by itself. When the popup is shown, it reads
 * the list of parts from the pack's entry and gives each part view a key, a callback and the
 * popup's name. A part then buys, saves and redraws on its own, and the callback lets the popup
 * react: by closing, by changing from the gift to the packs, or by drawing the bonus again.
 * _targetKey names the whole pack and has to be set before OnStartShow of the base reads it.
 */
#include "merge/shop/packs/multiple_packs.h"

#include "lobby/events/first_view_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/presses.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/goods.h"
#include "savedata/shop/shop_local.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

// --- One part

DESCRIBE(MultipleShopPackItemView) {
  BASE(Component);
  FIELDS(shopItem, btn_Purchase, btn_PreviewObject, _itemInfos, _uiShiny, _goPurchasable, _goPurchased);
}

void MultipleShopPackItemView::OnWake() {
  btn_Purchase->OnClick.Add(this, [this] { OnPurchaseButtonClicked().OwnedBy(this); });
  if (btn_PreviewObject)
    btn_PreviewObject->OnClick.Add(this, &MultipleShopPackItemView::OnPreviewButtonClicked);
}

void MultipleShopPackItemView::SetView(const std::string& targetKey, Callback<> onPurchaseAction) {
  _targetKey = targetKey;
  onPurchase_ = std::move(onPurchaseAction);
  const auto entry = DataShop::GetData(targetKey);
  // A part that the shop does not have disappears, while the others stay on sale. Its key and
  // callback are stored all the same.
  Object().SetActive(entry);
  if (!entry) return;
  shopItem->SetView(*entry);
  shopItem->LockButtonBriefly();
  Switch(btn_PreviewObject, !DecorationsOf(*entry).empty());
  SetItems(*entry);
  CheckDisable();
}

void MultipleShopPackItemView::CheckDisable() {
  // Asked anew each time instead of being remembered, so the same method serves for the first
  // drawing and for the one after a purchase.
  const bool isOnSale = ShopController::Instance->IsPurchasable(_targetKey);
  Switch(_goPurchasable, isOnSale);
  Switch(_goPurchased, !isOnSale);
  if (!_uiShiny) return;
  if (isOnSale) return _uiShiny->Play();
  _uiShiny->Stop();
}

Task<> MultipleShopPackItemView::OnPurchaseButtonClicked() {
  PlayClick();
  // A copy, which OfferDecoration still needs at the end, when the callback may have closed the
  // popup.
  const BaseShopData entry = shopItem->GetShopData();
  if (!co_await ShopController::Instance->TryPurchase(entry, _viewName)) co_return;
  shopItem->SetButtonEnable(false);
  // Saved before the callback, so the purchase is already kept when the popup closes.
  SaveEverywhere();
  shopItem->ResetViewAfterPurchase();
  CheckDisable();
  // Runs from a copy, because SetView replaces onPurchase_, and a callback that led there would
  // otherwise destroy itself while running.
  Callback<>{onPurchase_}();
  OfferDecoration(entry);
}

void MultipleShopPackItemView::OnPreviewButtonClicked() {
  const std::vector<std::string> decorations = DecorationsOf(shopItem->GetShopData());
  if (!decorations.empty()) ChangeObjectController::Instance->StartPreview(decorations);
}

std::optional<Vector3> MultipleShopPackItemView::PlaceOfGood(std::string_view shopKey, int index) const {
  // Another key gives nothing, so that the popup goes on to its next part.
  return shopKey == _targetKey ? PlaceAmong(image_Items, index) : std::nullopt;
}

// --- Side by side

DESCRIBE(MultiplePackPopup) {
  BASE(BasePopup);
  FIELDS(_btnTryHide, _textRemainTime, _itemMultipleShopPacks);
}

void MultiplePackPopup::Construct() {
  _btnTryHide->OnClick.Add(this, [this] {
    const auto pack = DataShop::GetData(_targetKey);
    // A pack that the shop no longer has counts as one that is not a single offer, so leaving
    // never raises an error.
    Leave(*this, pack && pack->Has(SaleType::OnceOffer));
  });
}

BaseShopData MultiplePackPopup::Pack() const {
  const auto pack = DataShop::GetData(_targetKey);
  if (!pack) Raise("{} offers \"{}\", which the shop does not have", View->ViewName(), _targetKey);
  return *pack;
}

void MultiplePackPopup::SetView(std::string targetKey) {
  _targetKey = std::move(targetKey);
  BasePopup::Show();
}

void MultiplePackPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const std::vector<std::string> parts = Pack().ShopKeyList;
  for (std::size_t i = 0; const Ref<MultipleShopPackItemView>& view : _itemMultipleShopPacks) {
    // A pack without parts is sold as itself in each view. Otherwise the last part fills the views
    // left over: with parts A and B and three views, i is 0, 1 and 2, and the views get A, B and
    // B. The test for empty also keeps size() - 1 from wrapping around.
    view->SetView(parts.empty() ? _targetKey : parts[std::min(i++, parts.size() - 1)],
                  {this, [this] { OnPurchaseFinished(); }});
    view->SetViewName(View->ViewName());
  }
}

void MultiplePackPopup::StartTimer(DateTime endTime) {
  countdown_.Start(*this, _textRemainTime, endTime, {this, [this] { HideIfShown(*this); }});
}

std::optional<Vector3> MultiplePackPopup::PlaceOfGood(std::string_view shopKey, int index) const {
  // Searches the popup's objects and not the list of part views, so a part held in a field of its
  // own can be found as well. The first part that has the key and shows the good wins.
  for (const auto& part : Object().FindAllBelow<MultipleShopPackItemView>()) {
    if (const auto place = part->PlaceOfGood(shopKey, index)) return place;
  }
  return std::nullopt;
}

DESCRIBE(ShopPackMultiplePopup) {
  BASE(MultiplePackPopup);
  FIELDS(_uiItemShopViewAdvanced);
}

void ShopPackMultiplePopup::Show(bool instantAction, const ViewArguments& args) {
  // Comes before the texts and the show, which both go by this key. Without an argument the last
  // key stays.
  _targetKey = args.Get(0, _targetKey);
  _uiItemShopViewAdvanced->SetView(_targetKey);
  BasePopup::Show(instantAction, args);
}

DESCRIBE(ShopPackMultiple1stAnnivPopup) {
  BASE(ShopPackMultiplePopup);
  FIELDS(_uiItem1stFree, _goFree, _goPremium, _goPremiumText);
}

constexpr const char* anniversaryGift = "1st_Anniv_FreeStatue";

void ShopPackMultiple1stAnnivPopup::OnStartShow() {
  MultiplePackPopup::OnStartShow();
  // The gift has its own callback, so taking it does not close the popup but brings up the packs.
  _uiItem1stFree->SetView(anniversaryGift, {this, &ShopPackMultiple1stAnnivPopup::ShowGiftOrPacks});
  _uiItem1stFree->SetViewName(View->ViewName());
  ShowGiftOrPacks();
}

void ShopPackMultiple1stAnnivPopup::ShowGiftOrPacks() {
  // One answer drives all three switches, so the gift and the packs are never switched on
  // together. Once the gift cannot be had, later shows begin with the packs.
  const bool giftWaits = ShopController::Instance->IsPurchasable(anniversaryGift);
  Switch(_goFree, giftWaits);
  Switch(_goPremium, !giftWaits);
  Switch(_goPremiumText, !giftWaits);
}

DESCRIBE(ChristmasMultiplePackPopup) { BASE(MultiplePackPopup); }

// --- With a bonus

DESCRIBE(TriplePackPopup) {
  BASE(MultiplePackPopup);
  FIELDS(_shopKey, _goBonusRewardsBefore, _goBonusRewardsAfter, _offMask, _bonusInfos);
}

void TriplePackPopup::OnStartShow() {
  // The base reads the pack by _targetKey, so this must come first. It also replaces a key given
  // through SetView.
  _targetKey = _shopKey;
  MultiplePackPopup::OnStartShow();
  StartTimer(GetEndTime());
  SetBonusReward();
}

void TriplePackPopup::SetBonusReward() {
  BaseShopData bonus = Pack();
  const bool isReceived = PackRules::IsBonusReceived(bonus);
  Switch(_goBonusRewardsBefore, !isReceived);
  Switch(_goBonusRewardsAfter, isReceived);
  if (_offMask) _offMask->SetEnabled(!isReceived);
  // FillCells draws the goods of an entry, so the bonus takes their place in this local copy; the
  // shop's entry stays as it is.
  bonus.ItemKey = bonus.MultipleRewardItemKey;
  bonus.ItemCount = bonus.MultipleRewardItemCount;
  // The copy still has the event points of the pack, which would otherwise get a cell behind the
  // bonus.
  FillCells(_bonusInfos, bonus, {.withEventPoints = false});
}

DESCRIBE(ChristmasTriplePackPopup) { BASE(TriplePackPopup); }

void ChristmasTriplePackPopup::OnStartShow() {
  // The marker is set only after this, so a pack that cannot be found raises before it counts as
  // seen.
  TriplePackPopup::OnStartShow();
  SeenMarkers::Set(ViewName);
}

DateTime ChristmasTriplePackPopup::GetEndTime() const {
  return PackRules::ShopEndOf(LobbyEvent::Christmas_0);
}

}  // namespace Vestra
