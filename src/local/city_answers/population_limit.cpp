#include <set>

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/quest_tables.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/shipped_table.h"

// The game is told the limit of its population when a session begins, and never counts it anew.
namespace Vestra {

using namespace platform;

namespace {

int RoomOf(int entityId) { return CityTables::EntityRow(entityId).MaxPopulationInc.value_or(0); }

// While an upgrade is being built, the form before it still counts.
int RoomWhileUnfinished(int entityId) {
  for (const ConfigsLib::DbQuestUpgrade& upgrade : ShippedTable<ConfigsLib::DbQuestUpgrades>()) {
    if (upgrade.FinishBuildingId == entityId) return RoomOf(upgrade.StartBuildingId);
  }
  return 0;
}

int RoomOfAllBuildings(const LocalCity& city) {
  std::set<int> finished;
  for (const auto& [key, state] : city.Section("readyBuildings")) {
    finished.insert(state.AsObject().GetInt("sceneId", 0));
  }
  int room = 0;
  for (const JsonValue& value : city.List("entities")) {
    const JsonObject entity = value.AsObject();
    if (entity.GetBool("stored", false)) continue;
    const int entityId = entity.GetInt("entityId", 0);
    room += finished.contains(entity.GetInt("sceneId", 0)) ? RoomOf(entityId) : RoomWhileUnfinished(entityId);
  }
  return room;
}

// A new city's limit includes the buildings that it begins with.
void CountRoom(LocalCity& city) {
  const JsonObject player = city.Player();
  const int room = RoomOfAllBuildings(city);
  const int bare = player.GetInt("bareMaxPopulation", player.GetInt("maxPopulation", 0) - room);
  player.Set("bareMaxPopulation", bare);
  player.Set("maxPopulation", bare + room);
}

const SessionSteps populationSteps{{"population limit", CountRoom}};

}  // namespace
}  // namespace Vestra
