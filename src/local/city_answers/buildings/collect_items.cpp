/*
 * Carries a used item over to the buildings of the city. A table ties each such item to a piece of
 * work and a limit; WorkOnBuildings walks the entities in their stored order, passes over those
 * that are stored, unfinished or burning, and keeps an entry where the work had an effect.
 * Collecting is asked as an ordinary click on the building, while starting writes the production
 * state directly.
 */
#include "local/city_answers/buildings/collect_items.h"

#include <algorithm>
#include <climits>

#include "core/constants/city_game.h"
#include "local/city/city_tables.h"

namespace Vestra {

using namespace platform;

namespace {

using BuildingWork = std::optional<JsonObject> (*)(LocalCity& city, int sceneId, int entityId, int bonus);

std::optional<JsonObject> CollectIfRipe(LocalCity& city, int sceneId, int, int bonus) {
  // Asking the click answer keeps the ripeness check, the bonus and the next rent the same as for
  // a tap. Without awards there is no entry.
  const JsonObject answer =
      AnswerInCity(city, {{"method", "Building\\ClickBuilding"}, {"sceneId", sceneId}, {"bonus", bonus}});
  const JsonArray awards = ListOf(answer, "awards");
  if (awards.IsEmpty()) return {};
  return JsonObject{{"awards", awards}};
}

std::optional<JsonObject> StartIfIdle(LocalCity& city, int sceneId, int entityId, int) {
  constexpr int firstProduction = 1;
  const auto production = CityTables::ProductionOf(entityId, firstProduction);
  const std::string key = std::to_string(sceneId);
  // A production under this key blocks a new one even when it is ripe, since setting the key again
  // would lose what waits to be collected.
  if (!production || CityTables::ProducesByItself(entityId) || city.Section("productions").Contains(key))
    return {};
  const std::int64_t end = ServerSeconds() + production->seconds;
  city.Section("productions").Set(key, JsonObject{{"productionId", firstProduction}, {"timeleft", end}});
  return JsonObject{{"productionId", firstProduction}, {"timeleft", end}};
}

constexpr int reachOfSmallItems = 5;
constexpr struct {
  int itemId;
  BuildingWork work;
  int mostBuildings;
} kBuildingItems[] = {
    {Ostrel::ItemID::COLLECT_ID, CollectIfRipe, INT_MAX},
    {Ostrel::ItemID::COLLECT_COST_ID, CollectIfRipe, reachOfSmallItems},
    {Ostrel::ItemID::ADD_STUFF_ID, StartIfIdle, INT_MAX},
    {Ostrel::ItemID::ADD_STUFF_COST_ID, StartIfIdle, reachOfSmallItems},
};

bool StandsFinished(LocalCity& city, const JsonObject& entity) {
  return !entity.GetBool("stored", false) &&
         !city.Section("notReadyBuildings").Contains(std::to_string(entity.GetNonNullInt("sceneId")));
}

}  // namespace

bool WorksOnBuildings(int itemId) {
  return std::ranges::any_of(kBuildingItems, [itemId](const auto& row) { return row.itemId == itemId; });
}

JsonArray WorkOnBuildings(LocalCity& city, int itemId, const JsonArray& burning, const JsonObject& bonuses) {
  const JsonArray result;
  const auto item = std::ranges::find(kBuildingItems, itemId, [](const auto& row) { return row.itemId; });
  if (item == std::end(kBuildingItems)) return result;
  for (const JsonValue& element : city.List("entities")) {
    const JsonObject entity = element.AsObject();
    // The limit counts entries, not buildings looked at: with 5, an idle or unripe building in
    // between uses up nothing.
    if (static_cast<int>(result.Size()) == item->mostBuildings) break;
    const int sceneId = entity.GetNonNullInt("sceneId");
    if (!StandsFinished(city, entity) || std::ranges::count(burning, JsonValue(sceneId)) > 0) continue;
    const std::optional<JsonObject> entry = item->work(city, sceneId, entity.GetNonNullInt("entityId"),
                                                       bonuses.GetInt(std::to_string(sceneId), 0));
    if (!entry) continue;
    entry->Set("sceneId", sceneId);
    entry->Set("free", true);
    result.Add(*entry);
  }
  return result;
}

}  // namespace Vestra
