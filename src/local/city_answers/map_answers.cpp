#include "local/city.h"
#include "local/city_tables.h"

// What stands on the map, and how much of it is open.
namespace Vestra {

using namespace platform;

namespace {

std::size_t PlaceOf(const JsonArray& entities, int sceneId) {
  std::size_t place = 0;
  while (place < entities.Size() && entities[place].AsObject().GetInt("sceneId", 0) != sceneId) ++place;
  return place;
}

JsonObject SaveEntity(LocalCity& city, const JsonObject& question) {
  const JsonArray entities = city.List("entities");
  const std::size_t place = PlaceOf(entities, question.GetNonNullInt("sceneId"));
  if (place == entities.Size()) entities.Add(JsonObject());
  const JsonObject entity = entities[place].AsObject();
  for (const char* name : {"entityId", "sceneId", "x", "y", "dir", "location", "stored"}) {
    if (const JsonValue* value = question.Find(name)) entity.Set(name, *value);
  }
  return {};
}

JsonObject BuyEntity(LocalCity& city, const JsonObject& question) {
  SaveEntity(city, question);
  return {{"awards", JsonArray()}};
}

JsonObject SellEntity(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const JsonArray entities = city.List("entities");
  const std::size_t place = PlaceOf(entities, sceneId);
  if (place < entities.Size()) entities.RemoveAt(place);
  for (const char* states : {"readyBuildings", "notReadyBuildings", "productions", "craft"}) {
    city.Section(states).Remove(std::to_string(sceneId));
  }
  return {{"awards", JsonArray()}};
}

// Every deed is worth a little experience.
JsonObject Reward(LocalCity& city, const JsonArray& awards) {
  awards.Add(JsonObject{{"type", "experience"}, {"count", 1}});
  city.AddAwards(awards);
  return {{"awards", awards}};
}
JsonObject RewardDeed(LocalCity& city, const JsonObject&) { return Reward(city, {}); }

int EntityOf(LocalCity& city, int sceneId) {
  const auto entity = FindIn(city.List("entities"), "sceneId", sceneId);
  return entity ? entity->GetInt("entityId", 0) : 0;
}

void Produce(LocalCity& city, int sceneId, int production) {
  const auto produced = CityTables::ProductionOf(EntityOf(city, sceneId), production);
  if (!produced) return;
  city.Section("productions")
      .Set(std::to_string(sceneId),
           JsonObject{{"productionId", production}, {"timeleft", ServerSeconds() + produced->seconds}});
}

JsonObject StartProduction(LocalCity& city, const JsonObject& question) {
  Produce(city, question.GetNonNullInt("buildingSceneId"), question.GetNonNullInt("productionId"));
  return {};
}

// Houses go on by themselves.
JsonObject CollectFromBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId"), entity = EntityOf(city, sceneId);
  const JsonObject productions = city.Section("productions");
  const auto running = productions.GetObject(std::to_string(sceneId));
  const bool isHouse = CityTables::ProducesByItself(entity);
  if (question.Contains("disaster") || (!running && !isHouse)) return RewardDeed(city, question);
  const int production = running ? running->GetInt("productionId", 1) : 1;
  const auto produced = CityTables::ProductionOf(entity, production);
  productions.Remove(std::to_string(sceneId));
  if (isHouse) Produce(city, sceneId, 1);
  return Reward(city,
                produced ? CityTables::Drop(produced->yield, question.GetInt("bonus", 0)) : JsonArray());
}

JsonObject BuildBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const JsonObject building = SectionOf(city.Section("notReadyBuildings"), std::to_string(sceneId));
  building.Set("sceneId", sceneId);
  building.Set("currentBuildStep", building.GetInt("currentBuildStep", 0) + 1);
  return RewardDeed(city, question);
}

JsonObject FinishBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  city.Section("notReadyBuildings").Remove(std::to_string(sceneId));
  city.Section("readyBuildings").Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
  if (CityTables::ProducesByItself(EntityOf(city, sceneId))) Produce(city, sceneId, 1);
  return RewardDeed(city, question);
}

JsonObject UpgradeBuilding(LocalCity& city, const JsonObject& question) {
  if (const auto building = FindIn(city.List("entities"), "sceneId", question.GetNonNullInt("sceneId")))
    building->Set("entityId", question.GetNonNullInt("entityId"));
  return {};
}

JsonObject UnlockBuilding(LocalCity& city, const JsonObject& question) {
  AddId(city.List("unlocks"), question.GetNonNullInt("id"));
  return {};
}

JsonObject FinishEvent(LocalCity& city, const JsonObject& question) {
  city.Section("events").Remove(std::to_string(question.GetNonNullInt("partyId")));
  return RewardDeed(city, question);
}

JsonObject BuyExpansion(LocalCity& city, const JsonObject& question) {
  city.List(question.GetBool("extra", false) ? "expansionsExtra" : "expansions")
      .Add(question.GetNonNullInt("expansion_id"));
  return {};
}

JsonObject OpenLocation(LocalCity& city, const JsonObject& question) {
  city.Section("locations").Set(question.GetNonEmptyString("location"), JsonObject());
  return {{"success", true},
          {"entities", JsonObject()},
          {"notReadyBuildings", JsonObject()},
          {"readyBuildings", JsonObject()}};
}

const CityAnswers answers{
    {"Entity\\SaveEntity", SaveEntity},
    {"Entity\\BuyEntity", BuyEntity},
    {"Entity\\SellEntity", SellEntity},
    {"Building\\ClickBuilding", CollectFromBuilding},
    {"Building\\StartProduction", StartProduction},
    {"Building\\BuildBuilding", BuildBuilding},
    {"Building\\FinishBuilding", FinishBuilding},
    {"Building\\UpgradeBuilding", UpgradeBuilding},
    {"Building\\UnlockBuilding", UnlockBuilding},
    {"Event\\FinishEvent", FinishEvent},
    {"BuyExpansion", BuyExpansion},
    {"OpenLocation", OpenLocation},
};

}  // namespace
}  // namespace Vestra
