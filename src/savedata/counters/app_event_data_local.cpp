/*
 * Gathers what the player does and hands it to the analytics in batches, so that not every action
 * becomes an event. Most adders first check whether a period has ended or a batch is due; nothing
 * here runs on a timer, so a batch waits for the next call. Day and button tallies are sent before
 * the new action is counted, while energy and early item counts take the new amount along. The
 * described fields are stored, so unfinished tallies outlast a run.
 */
#include "savedata/counters/app_event_data_local.h"

#include <algorithm>

#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/items/data_item.h"
#include "scene/game_time.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/lobby_events.h"
#include "telemetry/analytics/events/shop_view_events.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::LobbyHUDButtonCategory;
using AnalyticsController::MissiongameButtonCategory;
using AppUtils::GetGameTime;

DESCRIBE(AppEventDataLocal) {
  FIELDS(LobbyRewardAdsTime, LobbyRewardAds_ExposeCount, LobbyRewardAds_ClickCount, EnergyConsumeTime);
  FIELDS(EnergyConsumeCount, ConnectCountData, YesterdayConnectCount, MissionGameDailyData, LobbyDailyData);
  FIELDS(ShopVisitDailyCount, ShopVisitWeeklyCount, PlayTimeSec, ItemGeneratedTime, ItemGeneratedCount);
  FIELDS(ItemMergedTime, ItemMergedWebCount, ItemMergedCount, FirstProgress, AppEventSumValues);
}

namespace {

constexpr double minutesOfBatch = 2;

// Exactly two minutes already count as due.
bool IsBatchDue(DateTime last) { return (GetGameTime() - last).TotalMinutes() >= minutesOfBatch; }

// The early statistics are about players who have just begun.
bool IsEarly() {
  // Without a save at hand, nobody counts as a beginner.
  const auto save = UserData::Instance;
  // Both limits must hold: on day 2 with 30 completed quests a player is still early, with 31 no
  // longer.
  return save && save->GetConnectedDays() <= 2 && save->Quest->Completed.Size() < 31;
}

std::string ChainOf(ItemType type) { return ToText(DataItem::GetCategory(type)); }

}  // namespace

// Asking raises the count, so the first call for a key returns 1. To look without counting, use
// GetCountOnly.
std::int64_t AppEventDataLocal::GetCount(const std::string& eventKey) {
  const std::int64_t count = GetCountOnly(eventKey) + 1;
  AppEventSumValues.Set(eventKey, count);
  return count;
}

std::int64_t AppEventDataLocal::GetCountOnly(const std::string& eventKey) const {
  const std::int64_t* count = AppEventSumValues.Find(eventKey);
  return count ? *count : 0;
}

// An exposure on a new day zeroes both counts and then counts itself, leaving 1 exposure and 0
// clicks. Clicks don't check the day themselves.
void AppEventDataLocal::LobbyRewardAds_AddExposeCount() {
  if (IsNewDay(LobbyRewardAdsTime)) {
    LobbyRewardAds_ExposeCount = 0;
    LobbyRewardAds_ClickCount = 0;
    LobbyRewardAdsTime = GetGameTime();
  }
  ++LobbyRewardAds_ExposeCount;
}

// --- Energy

void AppEventDataLocal::AddEnergyConsumeCount(MergeBoardIdent board, int value) {
  // Added before the check, so the amount that finds the batch due is sent with it.
  EnergyConsumeCount[board] += value;
  if (IsBatchDue(EnergyConsumeTime)) SendEnergyConsumeCountForce();
}

void AppEventDataLocal::SendEnergyConsumeCountForce() {
  EnergyConsumeTime = GetGameTime();
  // The map is emptied before the first event goes out; the loop runs over the amounts taken out
  // of it, one event per board.
  for (const auto& [board, amount] : std::exchange(EnergyConsumeCount, {})) {
    AnalyticsController::LogEvent_ENERGY_CONSUME(board, amount);
  }
}

int AppEventDataLocal::AddConnectDailyCount() {
  // Must come before the count is raised, which starts again from 0 on a new day. With 4
  // connections on Monday and the next on Wednesday, this keeps the 4 and the call returns 1.
  if (ConnectCountData.IsNeedToChange()) YesterdayConnectCount = ConnectCountData.DailyCount;
  return ConnectCountData.AddDailyCount();
}

// --- The boards

void AppEventDataLocal::AddObjectMerged(const std::string& objectName, MergeBoardIdent board) {
  // An earlier day has to be sent and cleared first, or this merge would be reported under that
  // day. Moves and generated items follow the same order.
  TrySendMissionGameDailyData();
  MissionGameDailyData.AddMergedData(objectName, ToText(board));
}

void AppEventDataLocal::AddObjectMoved(MergeBoardIdent board, bool toEmpty) {
  TrySendMissionGameDailyData();
  MissionGameDailyData.AddMovedData(ToText(board), toEmpty);
}

void AppEventDataLocal::AddObjectGenerated(const std::string& objectName, MergeBoardIdent board) {
  TrySendMissionGameDailyData();
  MissionGameDailyData.AddGeneratedData(objectName, ToText(board));
}

void AppEventDataLocal::TrySendMissionGameDailyData() {
  // Holds the time at which the finished period began, and has already set the record to the new
  // one. The events carry that old time.
  const auto day = MissionGameDailyData.TryChangeDay();
  if (!day) return;
  for (const auto& [key, data] : MissionGameDailyData.MergedDatas) {
    AnalyticsController::LogEvent_MissionGame_MergedDay(data, *day);
  }
  for (const auto& [key, data] : MissionGameDailyData.MovedDatas) {
    AnalyticsController::LogEvent_MissionGame_MovedDay(data, *day);
  }
  for (const auto& [key, data] : MissionGameDailyData.GeneratedDatas) {
    AnalyticsController::LogEvent_MissionGame_ProductDay(data, *day);
  }
  MissionGameDailyData.Clear();
}

// --- Buttons

void AppEventDataLocal::AddLobbyDailyData(LobbyHUDButtonCategory category) {
  TrySendLobbyDailyData();
  ++LobbyDailyData.LobbyHUDButtonClicked[category];
}

void AppEventDataLocal::AddMissionGameDailyData(MissiongameButtonCategory category) {
  constexpr int countedBagClicks = 55, manyBagClicks = 38;
  TrySendLobbyDailyData();
  ++LobbyDailyData.MissionGameButtonClicked[category];
  // Sending the lobby data doesn't clear this count, so it keeps growing over the life of the
  // save.
  int& bagClicks = LobbyDailyData.InventoryClicked;
  // Counting stops at 55, so each of the two events goes out once: one when the count passes from
  // 37 to 38, the other from 54 to 55. A 56th click returns here.
  if (category != MissiongameButtonCategory::Inventory || bagClicks >= countedBagClicks) return;
  ++bagClicks;
  if (bagClicks == countedBagClicks) AnalyticsController::LogAdjustEvent("h7ruxe");
  if (bagClicks == manyBagClicks) AnalyticsController::LogAdjustEvent("v5gy0n");
}

void AppEventDataLocal::TrySendLobbyDailyData() {
  auto since = LobbyDailyData.TryChangeDay();
  // Asked only when the day has not turned, since it would otherwise overwrite the start time just
  // obtained. A batch begun a minute before the day turns thus goes out with the first click after
  // it.
  if (!since) since = LobbyDailyData.TryChangeMin(minutesOfBatch);
  if (!since) return;
  for (const auto& [button, count] : LobbyDailyData.LobbyHUDButtonClicked) {
    AnalyticsController::LogEvent_Lobby_ButtonClickedMin(button, count, *since);
  }
  for (const auto& [button, count] : LobbyDailyData.MissionGameButtonClicked) {
    AnalyticsController::LogEvent_Missiongame_ButtonClickedMin(button, count, *since);
  }
  LobbyDailyData.Clear();
}

// --- The shop, the first steps, the time of play

void AppEventDataLocal::AddShopVisitCount() {
  // Called for their side effect: they create the counters if there are none, and the two lines
  // after them rely on that.
  GetShopVisitDailyCount();
  GetShopVisitWeeklyCount();
  ShopVisitDailyCount->AddDailyCount();
  ShopVisitWeeklyCount->AddWeeklyCount();
}

int AppEventDataLocal::GetShopVisitDailyCount() {
  if (!ShopVisitDailyCount) ShopVisitDailyCount.emplace();
  return ShopVisitDailyCount->GetDailyCount();
}

int AppEventDataLocal::GetShopVisitWeeklyCount() {
  if (!ShopVisitWeeklyCount) ShopVisitWeeklyCount.emplace();
  return ShopVisitWeeklyCount->GetWeeklyCount();
}

void AppEventDataLocal::AddFirstProgress(int step) {
  // Each step is kept once, however often it is reported.
  if (!ContainsFirstProgress(step)) FirstProgress.Add(step);
}

void AppEventDataLocal::AddPlayTime(int duration) {
  constexpr int longest = 6'000'000;
  // The sum is formed in 64 bits so that it can't overflow before it is capped. 5,999,990 seconds
  // plus 30 become 6,000,000, which GetPlayTime gives as 100,000 minutes.
  PlayTimeSec = static_cast<int>(std::min<std::int64_t>(std::int64_t{PlayTimeSec} + duration, longest));
}

// --- Early statistics: what is left over when a player is no beginner any more goes out once

void AppEventDataLocal::AddItemGeneratedCount(ItemType itemType, int value) {
  // For a player who is past the beginning the new value is dropped, and only what was gathered
  // before may still go out.
  if (!IsEarly()) return TrySendItemGeneratedCount();
  ItemGeneratedCount[ChainOf(itemType)] += value;
  if (IsBatchDue(ItemGeneratedTime)) SendItemGeneratedCount();
}

void AppEventDataLocal::TrySendItemGeneratedCount() {
  // A beginner's batch is sent even when empty. Later the map must hold something, and since
  // sending empties it and nothing is added any more, that happens once.
  if (IsEarly() || !ItemGeneratedCount.empty()) SendItemGeneratedCount();
}

void AppEventDataLocal::SendItemGeneratedCount() {
  ItemGeneratedTime = GetGameTime();
  AnalyticsController::LogEvent_OBJ_GENERATED_EARLY(std::exchange(ItemGeneratedCount, {}));
}

void AppEventDataLocal::AddItemMergedCount(ItemType itemType, int value, int webCount) {
  if (!IsEarly()) return TrySendItemMergedCount();
  ItemMergedCount[ChainOf(itemType)] += value;
  ItemMergedWebCount += webCount;
  if (IsBatchDue(ItemMergedTime)) SendItemMergedCountForce();
}

void AppEventDataLocal::TrySendItemMergedCount() {
  // Checking this map is enough for the web count too, as each call that raises the one also makes
  // an entry in the other.
  if (IsEarly() || !ItemMergedCount.empty()) SendItemMergedCountForce();
}

void AppEventDataLocal::SendItemMergedCountForce() {
  ItemMergedTime = GetGameTime();
  // Taken and zeroed together with the merges, so both numbers in the event cover the same batch.
  const int webCount = std::exchange(ItemMergedWebCount, 0);
  AnalyticsController::LogEvent_OBJ_MERGED_EARLY(std::exchange(ItemMergedCount, {}), webCount);
}

}  // namespace Vestra
