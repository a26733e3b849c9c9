#include <algorithm>

#include "city/config/ground/locations_db.h"
#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/city_answers/buildings/buildings.h"
#include "local/shipped_table.h"
#include "platform/content/content.h"

// The locations beside the first. Each gets its default map once.
namespace Vestra {

using namespace platform;
using Ostrel::LocationData;

namespace {

// The game numbers what it builds by itself, and may be ahead of its server.
constexpr int sceneIdsLeftToTheGame = 10'000;
constexpr const char* buildingStates[] = {"readyBuildings", "notReadyBuildings"};

int HighestSceneId(LocalCity& city) {
  int highest = 0;
  for (const JsonValue& entity : city.List("entities"))
    highest = std::max(highest, entity.AsObject().GetInt("sceneId", 0));
  return highest;
}

void PlaceDefaultMap(LocalCity& city, const LocationData& location) {
  const std::string path = Format("local/locations/{}.json", location.Id);
  const JsonObject map = ParseJson(ReadContent(path).value_or("{}"), path).AsObject();
  int sceneId = HighestSceneId(city) + sceneIdsLeftToTheGame;
  for (const auto& [idInFile, placed] : SectionOf(map, "entities")) {
    const JsonObject entity = placed.AsObject();
    entity.Set("sceneId", ++sceneId);
    entity.Set("location", location.Id);
    entity.Set("stored", false);
    city.List("entities").Add(entity);
    for (const char* states : buildingStates) {
      const auto state = SectionOf(map, states).GetObject(idInFile);
      if (!state) continue;
      state->Set("sceneId", sceneId);
      city.Section(states).Set(std::to_string(sceneId), *state);
    }
  }
}

// What lies under an obstacle is settled before the first blow, so that the player can look and be led there.
void HideFinds(const JsonObject& entity) {
  const ConfigsLib::DbEntity& row = Buildings::RowOf(entity.GetNonNullInt("entityId"));
  if (row.DestroyBonus.empty()) return;
  const JsonObject adInfo = SectionOf(entity, "adInfo");
  if (!adInfo.Contains("destroyBonus")) adInfo.Set("destroyBonus", CityTables::Drop(row.DestroyBonus));
}

JsonObject PresentStateOf(LocalCity& city, const LocationData& location) {
  const JsonObject answer{{"success", true}};
  for (const char* map : {"entities", "readyBuildings", "notReadyBuildings"}) SectionOf(answer, map);
  for (const JsonValue& entity : city.List("entities")) {
    if (entity.AsObject().GetText("location") != location.Id) continue;
    HideFinds(entity.AsObject());
    const std::string key = std::to_string(entity.AsObject().GetNonNullInt("sceneId"));
    SectionOf(answer, "entities").Set(key, entity);
    for (const char* states : buildingStates) {
      if (const auto state = city.Section(states).GetObject(key)) SectionOf(answer, states).Set(key, *state);
    }
  }
  return answer;
}

JsonObject OpenLocation(LocalCity& city, const JsonObject& question) {
  const auto location =
      ShippedHandler<Ostrel::LocationsDB>()->LocationsData.Find(question.GetText("location"));
  if (!location) return {{"success", false}};
  if (question.GetBool("unlock", false)) city.Add("cash", -location->UnlockCost.value_or(0));
  const JsonObject placed = city.Section("placedLocations");
  if (!placed.Contains(location->Id)) PlaceDefaultMap(city, *location);
  placed.Set(location->Id, true);
  return PresentStateOf(city, *location);
}

// One that is listed has no lock any more, so it is listed only when its quests are done.
void ListOpenLocations(LocalCity& city) {
  const JsonArray complete = ListOf(city.Section("quests"), "complete");
  const auto isDone = [&](int quest) { return Contains(complete, JsonValue(quest)); };
  const auto locations = ShippedHandler<Ostrel::LocationsDB>();
  for (const auto& [id, location] : locations->LocationsData) {
    const bool isFree = std::ranges::all_of(location->Quests, isDone) &&
                        (!location->QuestHolderOpen || isDone(*location->QuestHolderOpen));
    if (isFree && city.Section("placedLocations").Contains(id))
      city.Section("locations").Set(id, JsonObject());
  }
}

const SessionSteps locationSteps{{"locations", ListOpenLocations}};

const CityAnswers locationAnswers{{"OpenLocation", OpenLocation}};

}  // namespace
}  // namespace Vestra
