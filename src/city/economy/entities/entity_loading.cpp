#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/progress/events_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/buildings/window_buildings.h"
#include "city/net/objects/rows.h"
#include "city/profile/profile_controller.h"
#include "core/time/time_manager.h"
#include "platform/text/texts.h"
#include "telemetry/report.h"

// What the server keeps of a city's entities.
namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view LAST_BOUGHT_ENTITIES_KEY = "lastBoughtEntities";

DateTime ServerTimestampToClientTime(const JsonValue& timestamp) {
  return Vestra::TheTime().ServerTimestampToClientTime(timestamp.ToLong());
}

std::optional<DateTime> TimeIfGiven(const JsonObject& state, std::string_view key) {
  const JsonValue* const timestamp = state.Find(key);
  if (!timestamp || timestamp->IsNull()) return {};
  return ServerTimestampToClientTime(*timestamp);
}

// The server writes an empty object as an empty list.
JsonObject MembersOf(const JsonObject& profile, std::string_view key) {
  return profile.GetObject(key).value_or(JsonObject());
}

template <class F>
void ReadStates(const JsonObject& profile, std::string_view list, F read) {
  for (const auto& [key, state] : MembersOf(profile, list))
    ReadRow(list, state, [&] { read(JsonValue(key).ToInt(), state); });
}

std::vector<int> WholeNumbers(const std::optional<JsonArray>& list) {
  std::vector<int> numbers;
  for (const JsonValue& number : list.value_or(JsonArray())) numbers.push_back(number.ToInt());
  return numbers;
}

template <class Kind>
Kind& MustBe(Entity& entity, std::string_view list) {
  auto* const kind = entity.As<Kind>();
  if (!kind) Raise("the server names {} in \"{}\", where it does not belong", entity.ToString(), list);
  return *kind;
}

}  // namespace

EntityController::EntityController(const JsonObject& profile, bool isFriend) : isFriend_(isFriend) {
  AddEntities(profile["entities"].AsArray());
  SetBuildings(profile);
  ReadStates(profile, "productions",
             [&](int id, const JsonValue& state) { SetProduction(id, state.AsObject()); });
  ReadStates(profile, "events", [&](int id, const JsonValue& state) { SetEvent(id, state.AsObject()); });
  if (isFriend) return;

  lastBoughtEntities = WholeNumbers(TheClientVars().GetArray(LAST_BOUGHT_ENTITIES_KEY));
  for (const int id : WholeNumbers(profile.GetArray("unlocks"))) unlockedByCashEntities.insert(id);
  ReadStates(profile, "craft", [&](int id, const JsonValue& queue) { SetCraft(id, queue.AsArray()); });
}

// What he has there already goes on by itself: begun anew, a fire would go out.
void EntityController::AddLocation(const JsonObject& profile) {
  const JsonObject states;
  for (const std::string_view list : {"notReadyBuildings", "readyBuildings"}) {
    const JsonObject news;
    for (const auto& [key, state] : MembersOf(profile, list)) {
      ReadRow(list, state, [&] {
        if (!Entities.HasEntityWithSceneId(state.AsObject()["sceneId"].ToInt())) news.Set(key, state);
      });
    }
    states.Set(list, news);
  }
  const JsonArray objects;
  for (const auto& [key, object] : MembersOf(profile, "entities")) objects.Add(object);
  AddEntities(objects);
  SetBuildings(states);
}

void EntityController::AddEntities(const JsonArray& objects) {
  std::set<int> unknown;
  for (const JsonValue& value : objects) {
    ReadRow("entities", value, [&] {
      const JsonObject object = value.AsObject();
      if (const Ptr<Entity> entity = Entity::CreateEntity(object, isFriend_)) {
        AddEntity(*entity);
      } else {
        unknown.insert(object["entityId"].ToInt());
      }
    });
  }
  if (!isFriend_ && !unknown.empty())
    Vestra::Report::Error("#UNKNOWN_ENTITIES_LIST " + Joined(unknown, ", "));
}

void EntityController::SetBuildings(const JsonObject& profile) {
  for (const auto& [key, state] : MembersOf(profile, "notReadyBuildings"))
    ReadRow("notReadyBuildings", state, [&] { SetNotReadyBuilding(state.AsObject()); });
  for (const auto& [key, state] : MembersOf(profile, "readyBuildings"))
    ReadRow("readyBuildings", state, [&] { SetReadyBuilding(state.AsObject()); });
}

void EntityController::SetNotReadyBuilding(const JsonObject& state) {
  const Ptr<Entity> entity = Entities.TryGetEntityBySceneId(state["sceneId"].ToInt());
  auto* const building = entity ? entity->As<BuildingEntity>() : nullptr;
  if (!building || building->BuildStepsCount() == 0) return;

  const int step = std::clamp(state["currentBuildStep"].ToInt(), 0, building->BuildStepsCount() - 1);
  const bool canCoolDown = entity->Data->BuildingData->BuildSteps->at(std::size_t(step)).Cooldown.has_value();
  if (const auto builtAt = TimeIfGiven(state, "buildTimeStep")) {
    building->InitBuilding(step, builtAt, false);
  } else if (const auto cooledAt = TimeIfGiven(state, "cdTimeStep"); cooledAt && canCoolDown) {
    building->InitBuilding(step, cooledAt, true);
  } else {
    building->InitBuilding(step, std::nullopt, false);
  }
}

void EntityController::SetReadyBuilding(const JsonObject& state) {
  const Ptr<Entity> entity = Entities.TryGetEntityBySceneId(state["sceneId"].ToInt());
  if (!entity) return;
  MustBe<BuildingEntity>(*entity, "readyBuildings").InitBuildingFinished();
  if (auto* const house = entity->As<SimpleEntity>()) {
    house->InitSimple(TimeIfGiven(state, "timeleft").value_or(DateTime::Now()));
  } else if (auto* const wheel = entity->As<FortuneWheelEntity>()) {
    wheel->Init();
  }
}

void EntityController::SetProduction(int sceneId, const JsonObject& state) {
  const int productionId = state["productionId"].ToInt();
  const DateTime endTime = ServerTimestampToClientTime(state["timeleft"]);
  const Ptr<Entity> entity = Entities.TryGetEntityBySceneId(sceneId);
  if (!entity) return;
  if (auto* const factory = entity->As<ProductionEntity>()) factory->InitProduction(productionId, endTime);
  if (auto* const business = entity->As<BusinessEntity>()) business->InitBusiness(endTime, productionId);
}

void EntityController::SetEvent(int eventId, const JsonObject& state) {
  const DateTime endTime = ServerTimestampToClientTime(state["timeleft"]);
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(eventId);
  const Ptr<Entity> entity = party ? GetEntityByEntityId(party->EntityId) : nullptr;
  if (auto* const club = entity ? entity->As<ClubEntity>() : nullptr) {
    club->InitEvent(party, endTime, WholeNumbers(state.GetArray("friends")), false);
  }
}

void EntityController::SetCraft(int sceneId, const JsonArray& queue) {
  std::vector<std::pair<int, DateTime>> productions;
  for (const JsonValue& value : queue) {
    const JsonObject slot = value.AsObject();
    productions.emplace_back(slot["productionId"].ToInt(), ServerTimestampToClientTime(slot["endTime"]));
  }
  if (const Ptr<Entity> entity = Entities.TryGetEntityBySceneId(sceneId)) {
    MustBe<ProductionQueueEntity>(*entity, "craft").InitState(productions);
  }
}

void EntityController::AddLastBought(const EntityData& entityData) {
  const std::optional<EntityShopData>& shop = entityData.ShopData;
  const bool isOnMainPage = shop && shop->ShopPage >= ShopPage::houses && shop->ShopPage <= ShopPage::wonders;
  if (!isOnMainPage) return;
  std::erase(lastBoughtEntities, entityData.Id);
  lastBoughtEntities.insert(lastBoughtEntities.begin(), entityData.Id);
  while (std::ssize(lastBoughtEntities) > LAST_BOUGHT_ENTITIES_NUMBER) lastBoughtEntities.pop_back();
  TheClientVars().SaveVar(LAST_BOUGHT_ENTITIES_KEY, JsonArray::From(lastBoughtEntities));
}

}  // namespace Ostrel
