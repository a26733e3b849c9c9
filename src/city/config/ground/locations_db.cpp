/*
 * Builds locations from their rows, lists their ids, and turns the numbers used by quests into
 * those text ids.
 */
#include "city/config/ground/locations_db.h"

namespace Ostrel {

// Widths and heights missing from the row become 0, while a missing Level or cost stays empty, so
// the two cases remain distinct.
LocationData::LocationData(const ConfigsLib::DbLocation& row)
    : Id(row.Id),
      IdNum(row.IdNum),
      LocKeyName(row.LocKeyName),
      NeedForBuildingLocKey(row.NeedForBuildingLocKey),
      GoToLocKey(row.GoToLocKey),
      Level(row.Level),
      UnlockCost(row.UnlockCost),
      QuestHolderOpen(row.QuestHolderOpen),
      ObjectUnlockBuildingMode(row.ObjectUnlockBuildingMode),
      ComingSoon(row.ComingSoon),
      IsExpedition(row.IsExpedition),
      Quests(row.Quests),
      RightWidth(row.RightWidth.value_or(0)),
      LeftWidth(row.LeftWidth.value_or(0)),
      TopHeight(row.TopHeight.value_or(0)),
      BottomHeight(row.BottomHeight.value_or(0)),
      ChestEditorIds(row.ChestIds) {
  if (Id.empty()) platform::Raise("a location has no id");
}

std::vector<std::string> LocationsDB::AllLocations() const {
  std::vector<std::string> ids;
  for (const auto& [id, location] : LocationsData) ids.push_back(id);
  return ids;
}

// Names are shifted by one to make room for -1: -1 gives "none", 0 "def" and 2 "winter". A new
// name at the end needs the upper bound below raised as well. The views point to literals and
// never expire.
std::string_view IntToLocationId(int number) {
  constexpr std::string_view ids[] = {"none",  "def",   "valley",          "winter",
                                      "nagor", "peski", "expedition_test", "sands"};
  if (number < -1 || number > 6) {
    platform::Raise("OpenLocation questHolder, quest and exercise not implemented for {}", number);
  }
  return ids[number + 1];
}

}  // namespace Ostrel
