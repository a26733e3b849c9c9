/*
 * Finds entities that overlap in the player's open locations and sends those that may be stored to
 * the warehouse. Each location is rebuilt on a fresh grid, entity by entity, so the order of the
 * entities decides which of two movable ones stays. One report at the end names what was stored
 * and what could not be separated.
 */
#include <set>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/grid/grid.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "core/time/step_timing.h"

namespace Ostrel {

using namespace platform;

namespace {

// Puts the entities of a location on an empty grid, one after the other. The scene ids tell what it found.
class OverlapRepair {
 public:
  std::set<int> stored, intersected;

  void Place(Entity& entity, Grid& grid) {
    const Grid::Entities others = grid.GetIntersectedEntities(entity);
    // The newcomer gives way first, and those already placed stay. If it cannot be stored, the
    // movable ones under it leave instead. So with a movable 1 and a fixed 2, it is 1 that goes,
    // whichever comes first.
    if (!others.empty() && entity.CanMoveToWarehouse()) return Store(entity);
    for (const Ptr<Entity>& other : others) {
      if (other->CanMoveToWarehouse()) {
        grid.RemoveFromMap(*other);
        Store(*other);
      } else {
        // Neither can leave, so both ids are noted and the newcomer is still set on the grid, over
        // the other.
        intersected.insert({entity.SceneId, other->SceneId});
      }
    }
    grid.SetOnMap(entity, entity.IsometricData->Position());
  }

 private:
  void Store(Entity& entity) {
    TheMap().EntityPlaceManager->TakeAway(entity);
    stored.insert(entity.SceneId);
  }
};

}  // namespace

void ProfileController::FixIntersectedEntities() {
  const Vestra::SimpleLogProfiler timing("FixIntersectedEntities");
  OverlapRepair repair;
  for (const auto& location : LocationsController->Locations) {
    // Expeditions and locations that are not open yet are left as they are.
    if (location->State() != LocationState::CanBeVisited || location->Data->IsExpedition) continue;
    const auto grid = New<Grid>();
    grid->Init(*location->Data);
    for (const auto& entity : EntityController->Entities) {
      if (entity->Location == location->Data->Id && !entity->Stored()) repair.Place(*entity, *grid);
    }
  }
  if (repair.stored.empty() && repair.intersected.empty()) return;
  const JsonObject found{{"stored", JsonArray::From(repair.stored)},
                         {"intersected", JsonArray::From(repair.intersected)}};
  Vestra::Report::Error("#INTERSECTED_ENTITIES " + found.ToJson());
}

}  // namespace Ostrel
