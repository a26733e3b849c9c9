/*
 * Decides whether a condition of a shop offer holds, from the row that describes it and the
 * player's save. CheckCondition looks at the dates of the row first and then has Holds find the
 * condition in one of two tables: test functions, or amounts with a lower or an upper bound.
 * Several lists in a row belong together by place, the second giving the count, level or delay for
 * the first. The test for steps may also move the offer on to its next step, so asking can change
 * the save.
 */
#include "savedata/shop/offer_conditions.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/shop_controller.h"
#include "platform/object/errors.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;
using Row = GDEShop_AdvancedConditionData;

namespace {

// What a side list says for the key at this place; 0 when it is shorter.
int At(const std::vector<int>& list, std::size_t place) { return place < list.size() ? list[place] : 0; }

// An empty list holds: a row that names no quests passes the test for open quests.
template <class T, class Test>
bool All(const std::vector<T>& list, Test test) {
  return std::ranges::all_of(list, test);
}

// Below 0 for what is no item: then it counts neither as held nor as not held.
int UsableCount(const std::string& item) {
  const ItemType type = DataItem::GetItemType(item);
  return type == ItemType::None ? -1 : ItemDataUtils::GetTotalUsableItemCount(type);
}

// --- Quests

bool AreOpened(const Row& row, UserData& save) {
  return All(row.QuestOpen, [&](int id) { return save.Quest->Opened.Contains(id); });
}
bool AreCompleted(const Row& row, UserData& save) {
  return All(row.QuestComplete, [&](int id) { return save.Quest->Completed.Contains(id); });
}
bool CanBeCompleted(const Row& row, UserData& save) {
  return All(row.QuestCanComplete, [&](int id) {
    // The controller is checked before the orders are asked, so without one no quest counts as
    // ready, but nothing fails either.
    return save.Quest->Opened.Contains(id) && QuestController::Instance && TheOrders().IsQuestComplete(id);
  });
}
bool AreStillAhead(const Row& row, UserData& save) {
  // Reads the same column as AreOpened, but asks for the opposite and more: a quest that is
  // completed is no longer ahead, even though it isn't open.
  return All(row.QuestOpen,
             [&](int id) { return !save.Quest->Opened.Contains(id) && !save.Quest->Completed.Contains(id); });
}

// --- Purchases

bool HasBoughtSo(const Row& row, UserData& save) {
  enum Ask { Never, Once, MoreThanOnce };
  // Unlike the tests built on All, this one refuses an empty list. It also refuses lists of
  // different lengths, since each key needs its count.
  if (row.PurchaseKeyList.empty() || row.PurchaseKeyList.size() != row.PurchaseCountList.size()) return false;
  for (std::size_t i = 0; i < row.PurchaseKeyList.size(); ++i) {
    const auto item = save.Shop->GetShopItemLocal(row.PurchaseKeyList[i]);
    // An item without a record counts as bought 0 times and so meets Never.
    const int count = item ? item->PurchaseCount.Get() : 0;
    const int ask = row.PurchaseCountList[i];
    // The column holds 0, 1 or 2 for the three questions. Another number meets none of them, and
    // the whole test fails.
    const bool isMet =
        (ask == Never && count == 0) || (ask == Once && count == 1) || (ask == MoreThanOnce && count > 1);
    if (!isMet) return false;
    // The delay is optional: with no entry at this place or no purchase yet, there is nothing to
    // wait for.
    if (i >= row.PurchaseDelayedList.size() || !item || item->LatestPurchase == 0) continue;
    // The wait must be over, not just reached: bought at 12:00 with a delay of 24 hours, the item
    // still fails at 12:00 the next day and passes after that.
    if (GetGameTime() <= item->LatestPurchaseTime() + TimeSpan::Hours(row.PurchaseDelayedList[i]))
      return false;
  }
  return true;
}

bool WasShown(const Row& row, UserData& save) {
  for (std::size_t i = 0; i < row.ShowAdvancedKeyList.size(); ++i) {
    const DateTime shown = save.Shop->GetAdvancedShowDate(row.ShowAdvancedKeyList[i]);
    const int hours = At(row.ShowAdvancedKeyDelayedList, i);
    // With 0 hours it is enough that the offer has been shown at some time. With 48, a showing
    // must lie more than 48 hours back.
    if (hours == 0 ? shown == DateTime() : shown + TimeSpan::Hours(hours) >= GetGameTime()) return false;
  }
  return true;
}

// Asks after the step that stands now: one that has run out gives way to the next first.
bool MoveOnAndAskForStep(const Row& row, UserData& save) {
  ShopLocal& shop = *save.Shop;
  int step = shop.GetStepProgress(row.ShopKey);
  // Both dates are read before the step can move, so the wait at the end counts from the update
  // that was in force on entry.
  const DateTime updated = shop.GetStepProgressUpdateTime(row.ShopKey);
  const DateTime expiry = shop.GetStepProgressExpiredTime(row.ShopKey);
  // An expiry that was never set means that the step doesn't run out.
  if (expiry != DateTime() && expiry < GetGameTime()) {
    ShopController::StartGroupChanged(row.ShopKey, false);
    shop.AddStepProgress(row.ShopKey);
    // Keeps the local copy level with the save, as it was read before the move. This relies on
    // AddStepProgress going on by one.
    ++step;
  }
  const auto found = std::ranges::find(row.StepProgressList, step);
  if (found == row.StepProgressList.end()) return false;
  const auto& delays = row.StepProgressDelayedList;
  if (updated == DateTime() || delays.empty()) return true;
  const std::size_t place = found - row.StepProgressList.begin();
  // A step without a delay of its own takes the first one: for steps 2, 3, 4 and delays 12, 24,
  // step 3 waits 24 hours and step 4 waits 12.
  return GetGameTime() > updated + TimeSpan::Hours(place < delays.size() ? delays[place] : delays.front());
}

// --- Events

bool IsInLocalEvent(const Row& row, UserData& save) {
  return save.EventDataLocal->IsProgress() && save.EventDataLocal->CheckEventKey(row.LocalEventKey);
}

bool IsInLobbyEvents(const Row& row, UserData& save) {
  for (std::size_t i = 0; i < row.LobbyEventKeyList.size(); ++i) {
    const std::string& key = row.LobbyEventKeyList[i];
    // Every listed event must be open for earning points, also those for which no level is asked.
    if (!LobbyEventController::CanEarnEventPoint(key)) return false;
    const int level = At(row.LobbyEventLevelList, i);
    if (level <= 0) continue;
    const auto event = save.LobbyEventLocal->GetLobbyEventData(key);
    // Without a record of the event the player stands at the step that 0 experience gives, which
    // may already be enough.
    if ((event ? event->GetRewardPassStep() : LobbyEventPassStepData::GetDataByExp(key, 0)->Step) < level)
      return false;
  }
  return true;
}

bool AreHeld(const Row& row, UserData&) {
  return All(row.HeldItemList, [](const std::string& item) { return UsableCount(item) > 0; });
}
bool AreNotHeld(const Row& row, UserData&) {
  return All(row.UnheldItemList, [](const std::string& item) { return UsableCount(item) == 0; });
}
bool AreOwned(const Row& row, UserData& save) {
  return All(row.LobbyObjectList,
             [&](const std::string& key) { return save.LobbyObjectData->HaveObject(key); });
}
bool HaveNotAppeared(const Row& row, UserData& save) {
  return All(row.NotShowAdvancedKeyList,
             [&](const std::string& key) { return !save.Shop->ContainsAdvanced(key); });
}
bool IsInPriceGroup(const Row& row, UserData&) {
  return Contains(row.GroupsMaxPurchasedPriceDaily, ShopController::GetCurrentMaxPurchasedPriceDaily());
}

// --- All of them

using enum ShopAdvancedCondition;

struct Test {
  ShopAdvancedCondition condition;
  bool (*holds)(const Row& row, UserData& save);
};
// The conditions that need more than a comparison of one number. A new one must be entered here or
// among the amounts, or else Holds answers false for it.
constexpr Test tests[] = {{QuestOpen, AreOpened},
                          {QuestComplete, AreCompleted},
                          {QuestCanComplete, CanBeCompleted},
                          {BeforeQuestOpen, AreStillAhead},
                          {HeldItemList, AreHeld},
                          {UnheldItemList, AreNotHeld},
                          {PurchaseKeyList, HasBoughtSo},
                          {LocalEventKey, IsInLocalEvent},
                          {LobbyEventKeyList, IsInLobbyEvents},
                          {ShowAdvancedKeyList, WasShown},
                          {NotShowAdvancedKeyList, HaveNotAppeared},
                          {LobbyObjectList, AreOwned},
                          {GroupsMaxPurchasedPriceDaily, IsInPriceGroup},
                          {StepProgress, MoveOnAndAskForStep}};

// Amounts that a row asks for at least, or at most.
float Energy(UserData& save) { return static_cast<float>(save.GetEnergy()); }
float Level(UserData& save) { return static_cast<float>(save.Level.Get()); }
float Days(UserData& save) { return static_cast<float>(save.GetConnectedDays()); }
float Vip(UserData& save) { return static_cast<float>(save.PurchaseData->VIPTotalAmount()); }
float VisitsToday(UserData& save) { return static_cast<float>(save.AppEventData->GetShopVisitDailyCount()); }
float VisitsThisWeek(UserData& save) {
  return static_cast<float>(save.AppEventData->GetShopVisitWeeklyCount());
}
float DollarsToday(UserData& save) { return save.Shop->GetUSDSpentData().GetSpentDailyUSD(); }
float DollarsThisWeek(UserData& save) { return save.Shop->GetUSDSpentData().GetSpentWeeklyUSD(); }
float JewelsToday(UserData& save) { return save.Shop->GetJewelSpentData().GetSpentDailyJewel(); }
float JewelsThisWeek(UserData& save) { return save.Shop->GetJewelSpentData().GetSpentWeeklyJewel(); }

enum Bound { Least, Most };
struct Amount {
  ShopAdvancedCondition condition;
  float (*of)(UserData& save);
  Bound bound;
  // Points to the column of the row that holds the limit, so one comparison in Holds serves all
  // the amounts.
  int Row::* value;
};
// Both bounds include the limit itself: at level 10, LevelHigher 10 and LevelLower 10 hold alike.
constexpr Amount amounts[] = {{EnergyOver, Energy, Least, &Row::EnergyOver},
                              {EnergyLess, Energy, Most, &Row::EnergyLess},
                              {LevelHigher, Level, Least, &Row::LevelHigher},
                              {LevelLower, Level, Most, &Row::LevelLower},
                              {ShopVisitDaily, VisitsToday, Least, &Row::ShopVisitDaily},
                              {ShopVisitWeekly, VisitsThisWeek, Least, &Row::ShopVisitWeekly},
                              {SpendDollarDaily, DollarsToday, Least, &Row::SpendDollarDaily},
                              {SpendDollarWeekly, DollarsThisWeek, Least, &Row::SpendDollarWeekly},
                              {SpendJewelDaily, JewelsToday, Least, &Row::SpendJewelDaily},
                              {SpendJewelWeekly, JewelsThisWeek, Least, &Row::SpendJewelWeekly},
                              {ConnectedDaysOver, Days, Least, &Row::ConnectedDaysOver},
                              {ConnectedDaysLess, Days, Most, &Row::ConnectedDaysLess},
                              {VIPLevelOver, Vip, Least, &Row::VIPLevelOver},
                              {VIPLevelLess, Vip, Most, &Row::VIPLevelLess}};

bool Holds(ShopAdvancedCondition condition, const Row& row, UserData& save) {
  for (const Test& test : tests) {
    if (test.condition == condition) return test.holds(row, save);
  }
  for (const Amount& amount : amounts) {
    if (amount.condition != condition) continue;
    // Compared as float so that parts of a dollar count: 4.5 spent doesn't reach an asked 5.
    const float there = amount.of(save), asked = static_cast<float>(row.*amount.value);
    return amount.bound == Least ? there >= asked : there <= asked;
  }
  // A condition found in neither table doesn't hold, so the offer is held back rather than let
  // through.
  return false;
}

}  // namespace

ShopDataUtils::Condition ShopDataUtils::GetConditionData(std::string_view shopKey, int index) {
  // The key of a row is the offer's key and the index: "starter" and 2 give "starter_2".
  return GDEDataManager::Get<Row>(Format("{}_{}", shopKey, index));
}

ShopDataUtils::Condition ShopDataUtils::GetConditionData(const GDEShop_AdvancedData& data, int index) {
  return GetConditionData(data.ShopKey, index);
}

ShopDataUtils::Condition ShopDataUtils::GetShowPopupConditionData(const GDEShop_AdvancedData& data) {
  // Index 0 stands for no popup condition, and the caller gets null without a search in the table.
  return data.ShowPopupCondition == 0 ? nullptr : GetConditionData(data, data.ShowPopupCondition);
}

bool ShopDataUtils::CheckCondition(const GDEShop_AdvancedConditionData& data,
                                   ShopAdvancedCondition condition) {
  const DateTime now = GetGameTime();
  // The dates count only as a pair; a row with just one of them has no limit in time. The last day
  // belongs to the period up to its last second.
  const bool hasDates = data.StartDate != 0 && data.EndDate != 0;
  if (hasDates && (now < FirstMomentOf(data.StartDate) || now > LastSecondOf(data.EndDate))) return false;
  // Reached only within the dates, so a step that has run out isn't moved on by a row whose period
  // is over.
  return Holds(condition, data, TheSave());
}

}  // namespace Vestra
