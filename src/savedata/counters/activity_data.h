#pragma once

#include "savedata/counters/daily_data.h"
#include "telemetry/analytics/button_categories.h"

// What the player did since the analytics were last told.
namespace Vestra {

// Clicks on buttons.
struct LobbyDailyDataLocal : DailyData {
  static void Describe(platform::Description<LobbyDailyDataLocal>);
  platform::OrderedMap<AnalyticsController::LobbyHUDButtonCategory, int> LobbyHUDButtonClicked;
  platform::OrderedMap<AnalyticsController::MissiongameButtonCategory, int> MissionGameButtonClicked;
  int InventoryClicked = 0;  // in the whole life of the save

  void Clear();
};

struct MissionGameObjectData {
  static void Describe(platform::Description<MissionGameObjectData>);
  std::string ObjectName;
  std::string BoardType;
  int Count = 0;
};
using MissionGameObjectMergedData = MissionGameObjectData;
using MissionGameObjectGeneratedData = MissionGameObjectData;
struct MissionGameObjectMovedData {
  static void Describe(platform::Description<MissionGameObjectMovedData>);
  std::string BoardType;
  bool ToEmpty = false;  // else it changed places with another item
  int Count = 0;
};

// One day on the boards.
struct MissionGameDailyDataLocal : DailyData {
  static void Describe(platform::Description<MissionGameDailyDataLocal>);
  platform::OrderedMap<std::string, MissionGameObjectMergedData> MergedDatas;
  platform::OrderedMap<std::string, MissionGameObjectMovedData> MovedDatas;
  platform::OrderedMap<std::string, MissionGameObjectGeneratedData> GeneratedDatas;

  void AddMergedData(const std::string& objectName, const std::string& boardType);
  void AddGeneratedData(const std::string& objectName, const std::string& boardType);
  void AddMovedData(const std::string& boardType, bool toEmpty);
  void Clear();
};

}  // namespace Vestra
