/*
 * Keeps the tallies of clicks and board actions that are gathered until they are reported. Board
 * actions are grouped under text keys, so repeated ones raise a single entry instead of adding new
 * ones. Clearing empties the tallies but leaves DailyTime alone, since whoever changes the period
 * has already moved it on.
 */
#include "savedata/counters/activity_data.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(LobbyDailyDataLocal) {
  FIELDS(LobbyHUDButtonClicked, MissionGameButtonClicked, InventoryClicked, DailyTime);
}
DESCRIBE(MissionGameObjectData) { FIELDS(ObjectName, BoardType, Count); }
DESCRIBE(MissionGameObjectMovedData) { FIELDS(BoardType, ToEmpty, Count); }
DESCRIBE(MissionGameDailyDataLocal) { FIELDS(MergedDatas, MovedDatas, GeneratedDatas, DailyTime); }

// InventoryClicked stays, because it runs on across all periods.
void LobbyDailyDataLocal::Clear() {
  LobbyHUDButtonClicked.clear();
  MissionGameButtonClicked.clear();
}

namespace {

void CountObject(platform::OrderedMap<std::string, MissionGameObjectData>& datas,
                 const std::string& objectName, const std::string& boardType) {
  // A new key starts with a Count of 0, so its first action makes it 1. The names are written
  // again each time, with the same values.
  MissionGameObjectData& data = datas[objectName + "_" + boardType];
  data = {objectName, boardType, data.Count + 1};
}

}  // namespace

void MissionGameDailyDataLocal::AddMergedData(const std::string& objectName, const std::string& boardType) {
  CountObject(MergedDatas, objectName, boardType);
}

void MissionGameDailyDataLocal::AddGeneratedData(const std::string& objectName,
                                                 const std::string& boardType) {
  CountObject(GeneratedDatas, objectName, boardType);
}

void MissionGameDailyDataLocal::AddMovedData(const std::string& boardType, bool toEmpty) {
  // Moves to an empty cell and swaps are tallied apart: board type A has the keys A_Empty and
  // A_Change.
  MissionGameObjectMovedData& data = MovedDatas[boardType + (toEmpty ? "_Empty" : "_Change")];
  data = {boardType, toEmpty, data.Count + 1};
}

void MissionGameDailyDataLocal::Clear() {
  MergedDatas.clear();
  MovedDatas.clear();
  GeneratedDatas.clear();
}

}  // namespace Vestra
