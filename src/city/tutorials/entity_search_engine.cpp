/*
 * Finds entities that match a query and turns the outcome into tutorial steps. Criteria left unset
 * do not filter. FindExistingEntities gathers candidates by kind, strikes out those that fail the
 * remaining conditions and sorts by distance on request, while FindInDB looks for a kind in the
 * database instead. EntityTutorEngine shows an existing match or lets BuildNew choose how the
 * player can get one. An empty pointer means there are no steps to offer.
 */
#include "city/tutorials/entity_search_engine.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/production_queue_state.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/tutorials/library/building_tutorials.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

using FoundEntities = std::vector<Ptr<Entity>>;

template <class T, class U>
bool Fits(const std::optional<T>& wanted, const U& actual) {
  // An empty optional as the actual value equals no wanted one, so an entity without production
  // fails when a productionId is asked for.
  return !wanted || *wanted == actual;
}

std::optional<int> ProductionAtWork(const Entity& entity) {
  if (const auto* single = entity.StateAs<ProductionState>()) return single->CurrentProductionId;
  const auto* queue = entity.StateAs<ProductionQueueState>();
  return queue ? queue->CurrentProductionId() : std::nullopt;
}

std::optional<bool> IsFinishedBuilding(const Entity& entity) {
  const auto* building = entity.As<BuildingEntity>();
  // Three answers: an empty one means that the entity is no building at all, which differs from an
  // unfinished one.
  return building ? std::optional(building->IsBuildingFinished()) : std::nullopt;
}

bool IsOfKind(const EntitySearchEngine& query, const EntityData& data) {
  // A wanted type also rules out data that lacks the matching BuildingData or DecorData.
  return (!query.buildingType || (data.BuildingData && data.BuildingData->Type == query.buildingType)) &&
         (!query.decorType || (data.DecorData && data.DecorData->Type == query.decorType));
}

FoundEntities Candidates(const EntitySearchEngine& query, const EntityController& city) {
  const Ptr<EntityData> kind = query.entityId ? TheDataBase().GetEntityData(*query.entityId) : nullptr;
  // A unique kind is looked up directly and gives one candidate at most. The filters on location,
  // storage, production and completion further down are not applied to it.
  if (kind && kind->ShopData && kind->ShopData->Unique) {
    const std::optional<int> uniqueId = kind->ShopData->UniqueId;
    const Ptr<Entity> only =
        uniqueId ? city.GetEntityByUniqueId(*uniqueId) : city.GetEntityByEntityId(kind->Id, true);
    return only ? FoundEntities{only} : FoundEntities{};
  }
  return city.Entities.Where([&](const Entity& entity) {
    return Fits(query.location, entity.Location) && Fits(query.stored, entity.Stored()) &&
           Fits(query.productionId, ProductionAtWork(entity)) &&
           Fits(query.finished, IsFinishedBuilding(entity)) &&
           (query.entityId ? !kind || entity.Id() == kind->Id : IsOfKind(query, *entity.Data));
  });
}

bool StandsRight(const EntitySearchEngine& query, const Entity& entity) {
  const Vector2i cell = entity.IsometricData->Position();
  // Leaves early so that the land under the cell is looked up only when the query asks about it.
  if (!query.expansionId && !query.onUnlockedExpansion) return true;
  const int land = Expansions::GetExpansionIdByPosition(cell, entity.Location);
  return Fits(query.expansionId, land) &&
         (!query.onUnlockedExpansion || TheExpansions().IsExpansionUnlocked(land));
}

void OrderByDistance(FoundEntities& entities, Vector2i from) {
  const auto isElsewhere = [](const Ptr<Entity>& entity) {
    return entity->Location != TheMap().CurrentLocation->Id;
  };
  // Positions in different locations cannot be compared. With two entities here and three
  // elsewhere, the two remain; if none is here, the list is kept whole.
  if (!std::ranges::all_of(entities, isElsewhere)) std::erase_if(entities, isElsewhere);
  // A stable sort keeps the earlier order among equal distances, which matters when two orderings
  // follow each other.
  std::ranges::stable_sort(entities, {}, [&](const Ptr<Entity>& entity) {
    return Vector2i::Distance(entity->IsometricData->Position(), from);
  });
}

}  // namespace

void EntitySearchEngine::AddDataCondition(SearchCondition<EntityData> condition) {
  // The previous condition is captured by copy, so calls pile up into a chain, checked in the
  // order they were added and stopping at the first refusal.
  dataCondition = [first = dataCondition, condition](const EntityData& data) {
    return first(data) && condition(data);
  };
}

std::vector<Ptr<Entity>> EntitySearchEngine::FindExistingEntities() const {
  const EntityController& city = CityOf(belongsToFriend);
  // A sceneId overrides the other criteria, and the order by distance is skipped too.
  if (sceneId) return city.Entities.Where([&](const Entity& entity) { return entity.SceneId == sceneId; });

  FoundEntities found = Candidates(*this, city);
  std::erase_if(found, [&](const Ptr<Entity>& entity) {
    const auto isIn = [&](EntityStateType state) { return entity->IsIn(state); };
    // An empty list of states accepts any state; otherwise being in one of them is enough.
    return !(Fits(entityType, entity->Data->Type) && (states.empty() || std::ranges::any_of(states, isIn)) &&
             (!unlocked || *unlocked == city.IsSceneEntityUnlocked(*entity, false)) &&
             StandsRight(*this, *entity) && dataCondition(*entity->Data) && entityCondition(*entity) &&
             !entity->Data->MapData.IsLocked);
  });
  if (nearest) OrderByDistance(found, TheCamera().IsometricPosition());
  // Sorted last, so the distance to nearestEntity decides, and the distance to the camera merely
  // breaks ties when both are set.
  if (nearestEntity) OrderByDistance(found, nearestEntity->IsometricData->Position());
  return found;
}

Ptr<Entity> EntitySearchEngine::FindExisting() const {
  const FoundEntities found = FindExistingEntities();
  return found.empty() ? nullptr : found.front();
}

Ptr<EntityData> EntitySearchEngine::FindInDB() const {
  for (const Ptr<EntityData>& data : TheDataBase().Entities()) {
    // Only kinds with ShopData qualify, and the first match in database order wins. Criteria about
    // a placed entity, such as states or location, play no part here.
    if (data->ShopData && Fits(entityType, data->Type) && IsOfKind(*this, *data) &&
        (!unlocked || *unlocked == CityOf(belongsToFriend).IsEntityUnlocked(data->Id, false)) &&
        dataCondition(*data) && !data->MapData.IsLocked)
      return data;
  }
  return {};
}

// --- EntityTutorEngine

Ptr<TutorialSteps> EntityTutorEngine::Run() const {
  // When existing is set it allows just one way: true may return nothing although something could
  // be built, and false does not look for a match first. Left unset, building is the fallback.
  if (existing) return *existing ? TryToShowExisting() : BuildNew();
  const Ptr<TutorialSteps> steps = TryToShowExisting();
  return steps ? steps : BuildNew();
}

Ptr<TutorialSteps> EntityTutorEngine::RunInStates(const std::vector<std::vector<EntityStateType>>& choices) {
  for (const std::vector<EntityStateType>& states : choices) {
    // Overwrites the states of the query, which keeps the last ones tried after the return.
    query.states = states;
    if (Ptr<TutorialSteps> steps = Run()) return steps;
  }
  return {};
}

Ptr<TutorialSteps> EntityTutorEngine::TryToShowExisting() const {
  const Ptr<Entity> found = query.FindExisting();
  return found ? New<ShowBuildingTutorial>(found, mergeHandClick)->CurrentSteps : nullptr;
}

Ptr<TutorialSteps> EntityTutorEngine::BuildNew() const {
  const Ptr<EntityData> data =
      query.entityId ? TheDataBase().GetEntityData(*query.entityId) : query.FindInDB();
  if (!data) return {};
  const EntityController& city = OwnCity();
  // The warehouse is checked only for a kind named by entityId, not for one picked from the
  // database.
  if (query.entityId && city.CountEntitiesAtWarehouse(data->Id) > 0)
    return New<GetEntityFromWarehouseTutorial>(*data)->CurrentSteps;

  const FoundEntities& owned = city.Entities.GetEntitiesById(data->Id);
  for (const Ptr<Entity>& entity : owned) {
    // The explicit comparison with false passes over entities that are not buildings. An
    // unfinished building is shown in preference to starting another.
    if (IsFinishedBuilding(*entity) == false) return New<ShowBuildingTutorial>(entity)->CurrentSteps;
  }
  if (data->ShopData && data->ShopData->Unique) {
    if (!owned.empty()) return New<ShowBuildingTutorial>(owned.front())->CurrentSteps;
    // The kind it is upgraded from is sought by a new engine, which may step down again: if level
    // 3 comes from 2 and 2 from 1, an owned level 1 ends the search. The chain must not form a
    // loop.
    if (data->BuildingData && data->BuildingData->UpgradesFrom)
      return EntityTutorEngine{{.entityId = data->BuildingData->UpgradesFrom}}.Run();
  }
  // It comes with its place.
  const bool isToBeMet = owned.empty() && data->BuildingData && data->BuildingData->IsMapObject;
  // No entity exists yet, so the tutorial gets the id of the kind instead.
  if (isToBeMet) return New<ShowBuildingTutorial>(data->Id)->CurrentSteps;
  return New<BuildBuildingTutorial>(data->Id, true)->CurrentSteps;
}

}  // namespace Ostrel
