/*
 * Measures the shop's entries and tabs against the game's clock. A tab with successive offers goes
 * from on sale through its cool time to over, purely by comparing its two end times with now;
 * nothing is stored when the state changes. The remaining methods note that something happened,
 * with the time of the call.
 */
#include "savedata/shop/shop_items.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

DESCRIBE(ShopItemDailyLocal) { FIELDS(ShopKey, PurchaseCount, LimitedPurchaseCount, LatestPurchase); }
DESCRIBE(ShopItemBoardLocal) {
  FIELDS(Currencies, BoardIdent, ItemKey, ShopKey, PurchaseCount, LimitedPurchaseCount, LatestPurchase);
}
DESCRIBE(ShopItemDailyCollection) { FIELDS(End, RefreshCount, Items); }
DESCRIBE(ShopItemBoardCollection) { FIELDS(RefreshCount, End, BoardIdent, Items); }
DESCRIBE(ShopItemRepeatCollection) { FIELDS(End, CoolTime, Item, CoolTimeItem, RefreshCount); }
DESCRIBE(ShopMultipleItem) { FIELDS(ReceiveCount); }
DESCRIBE(GuildPackageItem) { FIELDS(SettingTime); }
DESCRIBE(ShopAdvancedOpen) {
  FIELDS(AppearedCount, AppearedTime, ExpiredTime, PopupViewTime, AppearIndexes, AppearedTimesAhead);
}
DESCRIBE(ShopStepProgress) { FIELDS(Progress, UpdateTime, ExpiredTime); }
DESCRIBE(ShopPurchasedItem) { FIELDS(item, shopKey, dateTime); }

// At the very moment of End the period still runs.
bool ShopItemDailyCollection::CheckExpire() const { return End < GetGameTime(); }

bool ShopItemBoardCollection::CheckExpire() const { return End < GetGameTime(); }

// Only the count of the period and the drawn good go; the limited count and the latest purchase
// stay.
void ShopItemBoardCollection::Clear() {
  for (auto& [key, item] : Items) {
    item->ResetPurchaseCount();
    item->ItemKey.clear();
  }
}

// A new offer starts with counts of 0 and drops the former cool time item, so SetCoolTimeItem has
// to come after this call.
void ShopItemRepeatCollection::SetItem(std::string key) {
  Item = New<ShopItemDailyLocal>(std::move(key));
  CoolTimeItem = nullptr;
}

void ShopItemRepeatCollection::SetCoolTimeItem(std::string key) {
  CoolTimeItem = key.empty() ? nullptr : New<ShopItemDailyLocal>(std::move(key));
}

bool ShopItemRepeatCollection::CheckProgress() const { return End > GetGameTime(); }

// Both ends belong to the cool time. With End at 12:00 and CoolTime at 13:00, 11:59 is on sale,
// 12:00 and 13:00 are cool time, and anything later is over.
bool ShopItemRepeatCollection::CheckCooltime() const {
  const DateTime now = GetGameTime();
  return End <= now && now <= CoolTime;
}

bool ShopItemRepeatCollection::CheckExpire() const { return CoolTime < GetGameTime(); }

ProgressInfo ShopItemRepeatCollection::GetProgressInfo() const {
  // Asked first, so a CoolTime that lies before End cannot cut a running sale short.
  if (CheckProgress()) return ProgressInfo::Progress;
  return CheckCooltime() ? ProgressInfo::Cooltime : ProgressInfo::Expire;
}

bool ShopItemAssistant::Expire(const IShopCollectionEnd& collection) {
  return collection.GetEnd() >= DateTime::Now();
}

void GuildPackageItem::SetDateTime() { SettingTime = GetGameTime(); }

// Each call counts an appearance, but a condition is noted once: two calls with index 2 leave a
// count of 2 and the indexes {2}. The overload without an index only moves the end.
void ShopAdvancedOpen::SetExpiredTime(DateTime expiredTime, int appearIndex) {
  AppearedTime = GetGameTime();
  AppearedTimesAhead.clear();
  ExpiredTime = expiredTime;
  AddAppearedIndex(appearIndex);
  AddAppearedCount();
}

void ShopAdvancedOpen::AddAppearedIndex(int appearIndex) {
  // The list stays unset until a first condition is noted, which tells "none noted" from an empty
  // list.
  if (!AppearIndexes) AppearIndexes.emplace();
  AddIfNotContained(*AppearIndexes, appearIndex);
}

void ShopAdvancedOpen::ShowPopup() { PopupViewTime = GetGameTime(); }

// The end of the step is left as it was; ShopLocal::AddStepProgress clears it.
void ShopStepProgress::AddReceiveCount() {
  ++Progress;
  UpdateTime = GetGameTime();
}

ShopPurchasedItem::ShopPurchasedItem(std::string item, std::string shopKey)
    : item(std::move(item)), shopKey(std::move(shopKey)), dateTime(GetGameTime()) {}

}  // namespace Vestra
