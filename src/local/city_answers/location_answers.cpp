#include <algorithm>

#include "city/config/ground/locations_db.h"
#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/city_answers/buildings/buildings.h"
#include "local/shipped_table.h"
#include "platform/content/content.h"

// The locations beside the first. Each gets its default map once, and what grows there grows again.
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

JsonObject DefaultMapOf(const LocationData& location) {
  const std::string path = Format("local/locations/{}.json", location.Id);
  return ParseJson(ReadContent(path).value_or("{}"), path).AsObject();
}

void Place(LocalCity& city, const LocationData& location, const JsonObject& entity, int sceneId) {
  entity.Set("sceneId", sceneId);
  entity.Set("location", location.Id);
  entity.Set("stored", false);
  city.List("entities").Add(entity);
}

void PlaceDefaultMap(LocalCity& city, const LocationData& location) {
  const JsonObject map = DefaultMapOf(location);
  int sceneId = HighestSceneId(city) + sceneIdsLeftToTheGame;
  for (const auto& [idInFile, entity] : SectionOf(map, "entities")) {
    Place(city, location, entity.AsObject(), ++sceneId);
    for (const char* states : buildingStates) {
      const auto state = SectionOf(map, states).GetObject(idInFile);
      if (!state) continue;
      state->Set("sceneId", sceneId);
      city.Section(states).Set(std::to_string(sceneId), *state);
    }
  }
}

// Once all of it has been dug up, so that there is always something to dig for.
void LetGrowAgain(LocalCity& city, const LocationData& location) {
  const JsonObject map = DefaultMapOf(location);
  const JsonArray kinds = ListOf(map, "growsAgain");
  const auto grows = [&](const JsonObject& entity) {
    return Contains(kinds, JsonValue(entity.GetInt("entityId", 0)));
  };
  const auto isLeft = [&](const JsonValue& entity) {
    return entity.AsObject().GetText("location") == location.Id && grows(entity.AsObject());
  };
  if (std::ranges::any_of(city.List("entities"), isLeft)) return;
  int sceneId = HighestSceneId(city) + sceneIdsLeftToTheGame;
  for (const auto& [_, value] : SectionOf(map, "entities")) {
    const JsonObject entity = value.AsObject();
    const Vector2i cell(entity.GetNonNullInt("x"), entity.GetNonNullInt("y"));
    if (!grows(entity) || !Buildings::IsFree(city, location.Id, entity.GetNonNullInt("entityId"), cell))
      continue;
    entity.Remove("adInfo");  // by which it would lock a zone that he has opened
    Place(city, location, entity, ++sceneId);
  }
}

// What lies under an obstacle is settled before the first blow, so that the player can look and be led there.
void HideFinds(const JsonObject& entity) {
  const ConfigsLib::DbEntity& row = CityTables::EntityRow(entity.GetNonNullInt("entityId"));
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
  if (placed.Contains(location->Id))
    LetGrowAgain(city, *location);
  else
    PlaceDefaultMap(city, *location);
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
