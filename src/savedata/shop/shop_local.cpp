/*
 * Keeps what the player has bought and been offered in the shop, and answers whether an entry can
 * be bought again. An entry's key leads through the shop's table to its tab, and the kind of tab
 * (board sale, limited time or ordinary) decides which collection holds the record. Checks of
 * limits mend and renew the record before they read it, so even a question can change the save.
 * Self-opening offers are kept by key, steps of packs by tab.
 */
#include "savedata/shop/shop_local.h"

#include "city/offer_windows/billing_controller.h"
#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/wrong_clock.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

DESCRIBE(StorePurchase) { FIELDS(Transaction, ShopKey, IsDue); }
DESCRIBE(ShopLocal) {
  FIELDS(RedDotTime, PayCount, LastPayItem, LastPayTime, LastPayJewel, LastPayCoin, IsFirstOpenExpandBoard);
  FIELDS(UsdSpentDataLocal, JewelSpentDataLocal, ShopItems, Board, RepeatItems, MultipleRewardItems);
  FIELDS(ShopStepProgresses, IsPayUser, ShopAdvancedOpen, GuildPackageItems, StorePurchases);
}

namespace {

// The sale of a board: the same answer for all that is counted there.
bool IsBoardTab(const std::string& tab) {
  return DataShop::IsEventSaleTab(tab) || Contains(DataShop::FlashSaleTabKeys(), tab);
}

// The device's clock may have been ahead at the purchase.
void MendLatestPurchase(ShopItemLocal& item) {
  // The mended time is written back, so every later cool time counts from it.
  item.LatestPurchase = AppUtils::NoFurtherAhead(item.LatestPurchaseTime()).ToNumber();
}

// --- Whoever asks for a limit renews it first, when its time has come.

// A cool time of 0 hours is never over.
bool HasCooled(const ShopItemLocal& item, int coolTimeHours) {
  // With 24 hours, a purchase 23 hours ago has not cooled and one exactly 24 hours ago has.
  return coolTimeHours >= 1 && (GetGameTime() - item.LatestPurchaseTime()).TotalHours() >= coolTimeHours;
}

bool IsSoldOut(const ShopItemLocal& item, const BaseShopData& entry) {
  // With a limit of 3, the third purchase sells it out. An entry without a limit is sold out by a
  // single purchase in the current period.
  const int limit = entry.LimitedInfo_PurchaseCount;
  return limit >= 1 ? item.LimitedPurchaseCount.Get() >= limit : item.PurchaseCount.Get() > 0;
}

void RenewAfterCoolTime(ShopItemLocal& item, const BaseShopData& entry, int coolTimeHours) {
  // Has to come first, as HasCooled reads this time.
  MendLatestPurchase(item);
  const bool isLimited = entry.LimitedInfo_PurchaseCount >= 1;
  // Only a sold out entry starts again: with 2 of 3 bought, the count stays at 2 however long ago
  // that was.
  if (isLimited && HasCooled(item, coolTimeHours) && IsSoldOut(item, entry)) item.ResetLimitedPurchaseCount();
}

void RenewEachWeek(ShopItemLocal& item) {
  MendLatestPurchase(item);
  // Any other week resets the count, a later one as much as an earlier one, which is why the time
  // is mended before.
  const bool isThisWeeks =
      AppUtils::GetFlooredTime_Week(item.LatestPurchaseTime()) == AppUtils::GetFlooredGameTime_Week();
  if (!isThisWeeks) item.ResetPurchaseCount();
}

}  // namespace

// --- Collections

Record<ShopItemBoardCollection> ShopLocal::GetBoard(MergeBoardIdent board) {
  // Created explicitly, because a default collection would not know its board.
  if (!Board.contains(board)) Board[board] = Record(New<ShopItemBoardCollection>(board));
  return Board[board];
}

void ShopLocal::AddShopItem(MergeBoardIdent board, const std::string& shopKey, std::string itemKey,
                            Currencies currencyType) {
  // A good drawn anew replaces the whole slot, so its counts start at 0 again.
  GetBoard(board)->Items[shopKey] =
      Record(New<ShopItemBoardLocal>(board, shopKey, std::move(itemKey), currencyType));
}

Ref<ShopItemBoardLocal> ShopLocal::GetShopItem(MergeBoardIdent board, std::string_view key) const {
  // Only looks, unlike GetBoard, and adds no collection for a board that has none.
  const auto collection = Find(Board, board);
  return collection ? Find(collection->Items, key) : nullptr;
}

bool ShopLocal::IsReceivedMultipleRewards(std::string_view shopTabID) const {
  const auto item = Find(MultipleRewardItems, shopTabID);
  return item && item->ReceiveCount > 0;
}

// --- Purchases

Ref<ShopItemLocal> ShopLocal::FindItem(const BaseShopData& entry) {
  // The boards come first, then tabs of limited time; whatever is left is ordinary.
  if (IsBoardTab(entry.TabID)) return GetShopItem(DataShop::GetBoardType(entry.TabID), entry.Key);
  if (DataShop::IsLimitedTimeTab(entry.TabID)) {
    const auto offers = GetRepeatItems(entry.TabID);
    // A tab without an offer takes the first entry that is asked for.
    if (!offers->Item) offers->SetItem(entry.Key);
    const auto& meanwhile = offers->CoolTimeItem;
    // The cool time item answers only for its own key and only during the cool time. Otherwise the
    // tab's current offer does, whichever of its entries was asked for.
    const bool isMeanwhile = meanwhile && meanwhile->ShopKey == entry.Key && offers->CheckCooltime();
    return isMeanwhile ? meanwhile : offers->Item;
  }
  const auto collection = Find(ShopItems, entry.TabID);
  return collection ? Find(collection->Items, entry.Key) : nullptr;
}

// A slot of a board is only there once a good was drawn for it.
Ref<ShopItemLocal> ShopLocal::FindOrAddItem(const BaseShopData& entry, int count) {
  // The count matters only for a record that is created below; one that exists is returned
  // unchanged.
  if (const auto item = FindItem(entry)) return item;
  if (IsBoardTab(entry.TabID)) {
    AppUtils::Error(
        Format("No {} on board of type {}!", entry.Key, ToText(DataShop::GetBoardType(entry.TabID))));
    return {};
  }
  // Only ordinary tabs get here, since FindItem gives a tab of limited time an offer if it has
  // none.
  auto& item = GetDailyItems(entry.TabID)->Items[entry.Key];
  // The constructor puts the count into both counters, that of the period and the limited one.
  item = Record(New<ShopItemDailyLocal>(entry.Key, count));
  return Ref<ShopItemDailyLocal>(item);
}

Ref<ShopItemLocal> ShopLocal::GetShopItemLocal(std::string_view key) {
  return FindItem(DataShop::EntryOf(key));
}

int ShopLocal::GetPurchaseCount(std::string_view key) {
  const auto item = GetShopItemLocal(key);
  return item ? item->PurchaseCount.Get() : 0;
}

bool ShopLocal::HasBought(std::string_view key) {
  // The table is asked first because GetPurchaseCount relies on EntryOf, which has no way to
  // answer that there is no entry.
  return DataShop::GetData(key) && GetPurchaseCount(key) >= 1;
}

void ShopLocal::AddPurchaseCount(std::string_view key) {
  const BaseShopData& entry = DataShop::EntryOf(key);
  // Starts from 0, so that the increment below makes a first purchase count as 1.
  const auto item = FindOrAddItem(entry, 0);
  if (!item) return;
  item->PurchaseCount.Set(item->PurchaseCount.Get() + 1);
  // From here the cool time and the week of the purchase are reckoned.
  item->LatestPurchase = GetGameTime().ToNumber();
  if (entry.LimitedInfo_PurchaseCount >= 1) item->AddLimitedPurchaseCount(1);
}

void ShopLocal::SetPurchaseCount(std::string_view key, int count) {
  if (const auto item = FindOrAddItem(DataShop::EntryOf(key), count)) item->PurchaseCount.Set(count);
}

void ShopLocal::SetLimitedPurchaseCount(std::string_view key, int count) {
  if (const auto item = FindOrAddItem(DataShop::EntryOf(key), count)) item->SetLimitedPurchaseCount(count);
}

// True while the entry is sold out and still cooling. With a limit of 1 and 24 hours it is true 23
// hours after the purchase; at 24 the count is reset and it turns false. An entry never bought has
// no record and is not held back.
bool ShopLocal::CheckLimitedPurchase(std::string_view key, int coolTimeHours) {
  const BaseShopData& entry = DataShop::EntryOf(key);
  const auto item = FindItem(entry);
  if (!item) return false;
  RenewAfterCoolTime(*item, entry, coolTimeHours);
  // The second test is needed for entries without a limit: their count is not reset by the cool
  // time, so only HasCooled releases them.
  return IsSoldOut(*item, entry) && !HasCooled(*item, coolTimeHours);
}

bool ShopLocal::CheckLimitedPurchaseOutOfStock(std::string_view key, int coolTimeHours) {
  // A cool time of 0 is never over, so sold out then means for good. For other cool times the
  // record is not even touched.
  return coolTimeHours == 0 && CheckLimitedPurchase(key, coolTimeHours);
}

bool ShopLocal::IsInForce(std::string_view key) {
  return CheckLimitedPurchase(key, DataShop::EntryOf(key).LimitedInfo_Cooltime);
}

DateTime ShopLocal::GetEnergyBoosterExpiredTime() {
  const BaseShopData& entry = DataShop::EntryOf("EnergyBooster_0");
  const auto item = FindItem(entry);
  if (!item || item->LatestPurchase == 0) return {};  // the count begins anew each day
  // Before the hours are added, or a time too far ahead would push the end out with it.
  MendLatestPurchase(*item);
  return item->LatestPurchaseTime() + TimeSpan::Hours(entry.LimitedInfo_Cooltime);
}

// True while the entry can still be bought this week: with 3 allowed, 2 purchases leave it open
// and the third closes it.
bool ShopLocal::CheckWeeklyPurchase(std::string_view key) {
  const BaseShopData& entry = DataShop::EntryOf(key);
  const auto item = FindItem(entry);
  if (!item) return true;
  RenewEachWeek(*item);
  return item->PurchaseCount.Get() < entry.PurchaseCount;
}

// --- Periods

Ptr<ShopCollection> ShopLocal::CollectionOf(const std::string& tabID) {
  // Whichever kind it is, the collection is created if missing, so callers that only read ask
  // IsUntouched first.
  if (IsBoardTab(tabID)) return Ptr<ShopItemBoardCollection>(GetBoard(DataShop::GetBoardType(tabID)));
  if (DataShop::IsLimitedTimeTab(tabID)) return Ptr<ShopItemRepeatCollection>(GetRepeatItems(tabID));
  return Ptr<ShopItemDailyCollection>(GetDailyItems(tabID));
}

// An ordinary tab in which nothing was ever bought or set.
bool ShopLocal::IsUntouched(const std::string& tabID) const {
  return !IsBoardTab(tabID) && !DataShop::IsLimitedTimeTab(tabID) && !ShopItems.contains(tabID);
}

void ShopLocal::SetEndTime(std::string_view key, DateTime endTime) {
  CollectionOf(DataShop::EntryOf(key).TabID)->SetEndTime(endTime);
}

DateTime ShopLocal::GetEndTime(std::string_view key) {
  const std::string tab = DataShop::EntryOf(key).TabID;
  // A plain question about an ordinary tab should not add an empty collection to the save.
  return IsUntouched(tab) ? DateTime() : CollectionOf(tab)->End;
}

void ShopLocal::AddRefreshCount(const std::string& TabID, int value) {
  CollectionOf(TabID)->RefreshCount += value;
}

int ShopLocal::GetRefreshCount(const std::string& TabID) {
  return IsUntouched(TabID) ? 0 : CollectionOf(TabID)->RefreshCount;
}

bool ShopLocal::CheckEventOpen(std::string_view) const { return false; }

// --- Money

bool ShopLocal::IsPayUser() const { return Ostrel::BillingController::Instance->IsPayer(); }

void ShopLocal::SetPayInfo(std::string shopKey) {
  // From this version on purchases are counted; who had paid before stays uncounted.
  constexpr int firstCountingVersion = 1026;
  const UserData& save = TheSave();
  // Someone who installed at 1000 and already counts as a payer leaves here with PayCount still 0,
  // and the last payment is not noted either. An install at 1026 or later is counted from the
  // first payment.
  if (IsPayUser() && PayCount == 0 && save.FirstInstallVersion < firstCountingVersion) return;
  LastPayItem = std::move(shopKey);
  ++PayCount;
  LastPayTime = GetGameTime();
  // What the player holds at the time of this call.
  LastPayJewel = save.GetJewel();
  LastPayCoin = save.GetGold();
}

bool ShopLocal::HasGot(std::string_view transaction) const {
  return Contains(StorePurchases, transaction, &StorePurchase::Transaction);
}

// Purchases of the other save that this one lacks are noted as due. If this save has gone on from
// the other, what was no longer due there is already here, and only the due ones are looked at;
// otherwise all of them are.
void ShopLocal::TakeOverPurchases(const ShopLocal& other, bool hasGoneOnFromIt) {
  for (const StorePurchase& bought : other.StorePurchases) {
    const bool isHere = hasGoneOnFromIt && !bought.IsDue;
    // HasGot also sees what this loop has just added, so a transaction listed twice is taken over
    // once.
    if (!isHere && !HasGot(bought.Transaction))
      StorePurchases.push_back({.Transaction = bought.Transaction, .ShopKey = bought.ShopKey, .IsDue = true});
  }
}

USDSpentDataLocal& ShopLocal::GetUSDSpentData() {
  // Made on first use, so a save in which nobody asked stays without it.
  if (!UsdSpentDataLocal) UsdSpentDataLocal.emplace();
  return *UsdSpentDataLocal;
}

JewelSpentDataLocal& ShopLocal::GetJewelSpentData() {
  if (!JewelSpentDataLocal) JewelSpentDataLocal.emplace();
  return *JewelSpentDataLocal;
}

// --- Offers that open by themselves

std::vector<std::string> ShopLocal::GetAdvancedAppearedKeys() const {
  std::vector<std::string> keys;
  for (const auto& [key, offer] : ShopAdvancedOpen) {
    // An offer that ends at this very moment is no longer listed.
    if (offer->ExpiredTime > GetGameTime()) keys.push_back(key);
  }
  return keys;
}

void ShopLocal::SetAdvancedExpiredDate(const std::string& key, DateTime date, int conditionIdx) {
  // Adds a record for an offer that has none and counts an appearance. SetJustAdvancedExpiredDate
  // does neither: it moves the end of a known offer only.
  ShopAdvancedOpen[key]->SetExpiredTime(date, conditionIdx);
}

void ShopLocal::SetJustAdvancedExpiredDate(std::string_view key, DateTime date) {
  if (const auto offer = Find(ShopAdvancedOpen, key)) offer->SetExpiredTime(date);
}

void ShopLocal::SetAdvancedPurchase(const std::string& key, DateTime date) {
  ShopAdvancedOpen[key]->SetPurchased(date);
}

DateTime ShopLocal::GetAdvancedExpiredDate(std::string_view key) const {
  const auto offer = Find(ShopAdvancedOpen, key);
  // An unknown offer gives an unset time, which lies in the past and so reads as not running.
  return offer ? offer->ExpiredTime : DateTime();
}

DateTime ShopLocal::GetAdvancedShowDate(std::string_view key) const {
  const auto offer = Find(ShopAdvancedOpen, key);
  return offer ? offer->PopupViewTime : DateTime();
}

std::optional<std::vector<int>> ShopLocal::GetAdvancedAppearConditionIndexes(std::string_view key) const {
  const auto offer = Find(ShopAdvancedOpen, key);
  // An unknown offer gives an empty list. No list at all means that the offer is known but no
  // condition was ever noted for it.
  return offer ? offer->AppearIndexes : std::vector<int>();
}

int ShopLocal::GetAdvancedAppearedCount(std::string_view key) const {
  const auto offer = Find(ShopAdvancedOpen, key);
  return offer ? offer->AppearedCount : 0;
}

void ShopLocal::AddAdvancedAppearedCount(const std::string& key, int index) {
  // Unlike SetAdvancedExpiredDate, this leaves the times of appearance and expiry alone.
  const auto offer = ShopAdvancedOpen[key];
  offer->AddAppearedCount();
  offer->AddAppearedIndex(index);
}

// --- Packs of several steps

Record<ShopStepProgress> ShopLocal::GetStepProgressData(std::string_view key) const {
  const auto entry = DataShop::GetData(key);
  if (!entry) return {};
  // Steps are kept by tab, so all entries of a tab share one progress. A lookup with find adds
  // nothing for a tab that has not begun.
  const auto found = ShopStepProgresses.find(entry->TabID);
  return found == ShopStepProgresses.end() ? Record<ShopStepProgress>() : found->second;
}

int ShopLocal::GetStepProgress(std::string_view key) const { return GetStepProgressData(key)->Progress; }
DateTime ShopLocal::GetStepProgressUpdateTime(std::string_view key) const {
  return GetStepProgressData(key)->UpdateTime;
}
DateTime ShopLocal::GetStepProgressExpiredTime(std::string_view key) const {
  return GetStepProgressData(key)->ExpiredTime;
}

void ShopLocal::AddStepProgress(std::string_view key) {
  const auto entry = DataShop::GetData(key);
  if (!entry) return;
  ShopStepProgresses[entry->TabID]->AddReceiveCount();
  // The former step's end must not carry over; the new step has none until one is set.
  SetStepProgressExpiredTime(key, {});
}

void ShopLocal::SetStepProgressExpiredTime(std::string_view key, DateTime date) {
  // Creates the tab's record if need be, with progress 0.
  if (const auto entry = DataShop::GetData(key)) ShopStepProgresses[entry->TabID]->SetExpiredTime(date);
}

// --- Packs of the guild

void ShopLocal::SetGuildPackageDatas(const std::vector<std::string>& list) {
  // Everything is dropped first, so a pack that stays on the list also gets a new record.
  GuildPackageItems.clear();
  for (const std::string& key : list) GuildPackageItems[key] = {};
}

std::vector<std::string> ShopLocal::GetGuildPackageList() const {
  std::vector<std::string> keys;
  for (const auto& [key, item] : GuildPackageItems) keys.push_back(key);
  return keys;
}

DateTime ShopLocal::GetGuildPackageSettingTime() const {
  // The packs are put on offer together, so the first one's time stands for them all.
  return GuildPackageItems.empty() ? DateTime() : GuildPackageItems.begin()->second->SettingTime;
}

}  // namespace Vestra
