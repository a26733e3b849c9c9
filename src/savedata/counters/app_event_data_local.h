#pragma once

#include <optional>
#include <vector>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/stream/collections.h"
#include "savedata/counters/activity_data.h"

namespace Vestra {

// What the analytics must know across runs, and what is gathered until it is told as one.
class AppEventDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<AppEventDataLocal>);

  platform::DateTime LobbyRewardAdsTime;  // the day of the next two
  int LobbyRewardAds_ExposeCount = 0;
  int LobbyRewardAds_ClickCount = 0;
  platform::DateTime EnergyConsumeTime;  // when it was told last, like the times below
  platform::OrderedMap<MergeBoardIdent, int> EnergyConsumeCount;
  DailyDataLocal ConnectCountData;
  int YesterdayConnectCount = 0;  // of the last day before today with any
  MissionGameDailyDataLocal MissionGameDailyData;
  LobbyDailyDataLocal LobbyDailyData;
  std::optional<DailyDataLocal> ShopVisitDailyCount;
  std::optional<WeeklyDataLocal> ShopVisitWeeklyCount;
  int PlayTimeSec = 0;
  platform::DateTime ItemGeneratedTime;
  platform::OrderedMap<std::string, int> ItemGeneratedCount;  // by chain
  platform::DateTime ItemMergedTime;
  int ItemMergedWebCount = 0;  // merges with an item under a web
  platform::OrderedMap<std::string, int> ItemMergedCount;
  platform::ReactiveList<int> FirstProgress;  // steps that were told
  platform::ReactiveMap<std::string, std::int64_t> AppEventSumValues;

  std::int64_t GetCount(const std::string& eventKey);  // counts this one too
  std::int64_t GetCountOnly(const std::string& eventKey) const;

  void LobbyRewardAds_AddExposeCount();
  void LobbyRewardAds_AddClickCount() { ++LobbyRewardAds_ClickCount; }

  void AddEnergyConsumeCount(MergeBoardIdent board, int value);
  void SendEnergyConsumeCountForce();

  int AddConnectDailyCount();

  void AddObjectMerged(const std::string& objectName, MergeBoardIdent board);
  void AddObjectMoved(MergeBoardIdent board, bool toEmpty);
  void AddObjectGenerated(const std::string& objectName, MergeBoardIdent board);
  void TrySendMissionGameDailyData();

  void AddLobbyDailyData(AnalyticsController::LobbyHUDButtonCategory category);
  void AddMissionGameDailyData(AnalyticsController::MissiongameButtonCategory category);
  void TrySendLobbyDailyData();

  void AddShopVisitCount();
  int GetShopVisitDailyCount();
  int GetShopVisitWeeklyCount();

  bool ContainsFirstProgress(int step) const { return FirstProgress.Contains(step); }
  void AddFirstProgress(int step);

  void AddPlayTime(int duration);
  int GetPlayTime() const { return PlayTimeSec / 60; }  // minutes

  // --- The first days of a player are watched more closely
  void AddItemGeneratedCount(ItemType itemType, int value);
  void TrySendItemGeneratedCount();
  void AddItemMergedCount(ItemType itemType, int value, int webCount);
  void TrySendItemMergedCount();
  void SendItemMergedCountForce();

 private:
  void SendItemGeneratedCount();
};

}  // namespace Vestra
