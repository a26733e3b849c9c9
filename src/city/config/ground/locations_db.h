/*
 * Holds the locations of the city by their text id. DbInitialized replaces the whole table, making
 * one LocationData from each row, and the constructor raises on an empty id, which stops the
 * filling.
 */
#pragma once

#include "city/config/configs_lib/map_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/table.h"

namespace Ostrel {

// One of the maps of the city.
class LocationData final : public platform::Counted {
 public:
  // These spellings match what IntToLocationId returns; its "expedition_test" and "sands" have no
  // constant here.
  static constexpr std::string_view valley = "valley", def = "def", winter = "winter", nagor = "nagor",
                                    peski = "peski", none = "none";

  explicit LocationData(const ConfigsLib::DbLocation& row);

  std::string Id;
  int IdNum;
  std::string LocKeyName, NeedForBuildingLocKey, GoToLocKey;
  // Empty when the row gives no value, which is not the same as 0.
  std::optional<int> Level, UnlockCost, QuestHolderOpen, ObjectUnlockBuildingMode;
  bool ComingSoon, IsExpedition;
  std::vector<int> Quests;
  int RightWidth, LeftWidth, TopHeight, BottomHeight;  // in expansions
  std::vector<int> ChestEditorIds;
};

class LocationsDB final : public ConfigDbHandler<ConfigsLib::DbLocations> {
 public:
  // The key is Id, not IdNum, so a number must become a text id before a lookup.
  Table<std::string, LocationData> LocationsData;
  std::vector<std::string> AllLocations() const;

 protected:
  void DbInitialized(bool) override {
    LocationsData.clear();
    for (const ConfigsLib::DbLocation& row : Db) LocationsData.Add(row.Id, platform::New<LocationData>(row));
  }
};

// Quests name locations by numbers. One that stands for none raises.
std::string_view IntToLocationId(int number);

}  // namespace Ostrel
