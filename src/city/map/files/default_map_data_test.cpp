/*
 * Checks loading, numbering and saving of entities on a map given as text, without touching files,
 * and then the limits of an expedition's rectangle.
 */
#include "city/map/files/default_map_data.h"

#include <doctest/doctest.h>

using namespace platform;
using namespace Ostrel;

TEST_CASE("map file: only what has been checked is written again, with its progress") {
  DefaultMapData map;
  map.SetSceneIdCounter("valley");
  map.LoadBuildingsFromJson(JsonObject::Parse(R"({
    "entities": {
      "5012": {"x": "3", "y": 4, "sceneId": 5012, "entityId": 11, "location": "old"},
      "5001": {"x": 7, "y": 8, "dir": "sw", "sceneId": 5001, "entityId": 12, "location": "old"}},
    "notReadyBuildings": {"5012": {"sceneId": 5012, "currentBuildStep": 2, "cdTimeStep": 5}, "9": {"sceneId": 9}},
    "readyBuildings": {}})"));
  CHECK(map.GetEntity(5001)->dir == Direction::sw);
  // Loading raised the counter from 5000 to 5012, the highest id in the text, though 5001 was read
  // after it.
  CHECK(map.NewEntity("valley", {}, 11).sceneId == 5013);

  map.GetEntity(5012)->valid = true;
  const JsonObject file;
  map.SaveEntitiesToJson(file, "valley");
  // Entity 5001 was not marked valid and is gone, the old location is replaced, and the cooldown
  // of 5 comes back as 0.
  CHECK(file.ToJson() ==
        R"({"entities":{"5012":{"x":3,"y":4,"sceneId":5012,"entityId":11,"location":"valley"}},)"
        R"("readyBuildings":{},"notReadyBuildings":{"5012":{"sceneId":5012,"entityId":11,)"
        R"("currentBuildStep":2,"cdTimeStep":0}}})");
}

TEST_CASE("map file: an expedition is an upright rectangle") {
  CHECK_FALSE(DefaultMapData::CheckIfTileInSquareZone(0, 0, 2, 2, true, 0));
  CHECK(DefaultMapData::CheckIfTileInSquareZone(6, 6, 2, 2, true, 0));
  // The difference of 12 is too far across; widening by 1 raises that limit by 2.
  CHECK_FALSE(DefaultMapData::CheckIfTileInSquareZone(6, 18, 2, 2, true, 0));
  CHECK(DefaultMapData::CheckIfTileInSquareZone(6, 18, 2, 2, true, 1));
}
