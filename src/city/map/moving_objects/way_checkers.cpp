/*
 * Watches buildings and tells the owner of a way when it may open or must close. One checker waits
 * for a set of buildings to be finished and falls silent after its single call; the other follows
 * the state of one building for as long as it is tied. Both look at the present state in their
 * constructor, so the callbacks must be ready to run by then.
 */
#include "city/map/moving_objects/way_checkers.h"

#include <algorithm>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/states/timer_states.h"
#include "city/map/map.h"

namespace Ostrel {

using namespace platform;

namespace {

Ref<Entity> InShownCity(int entityId) {
  return CityOf(TheMap().IsFriend).GetEntityByEntityId(entityId, false);
}

bool IsAtWork(const Entity& entity) {
  // A timed state counts as work unless the time is spent on building or preparing.
  return entity.StateAs<TimerState>() && !entity.StateAs<BuildingState>() &&
         !entity.StateAs<PreparingState>();
}

}  // namespace

IsBuildCheckerMObject::IsBuildCheckerMObject(std::span<const int> ids, Vestra::Callback<> enableAction)
    : enableAction(std::move(enableAction)) {
  for (const int id : ids) {
    auto* const building = dynamic_cast<BuildingEntity*>(InShownCity(id).Get());
    // Nothing has been subscribed yet at this point, so the checker stays silent for good.
    if (!building) return;
    awaited.emplace_back(building);
  }
  for (const Ref<BuildingEntity>& building : awaited) {
    building->OnBuildStepFinished.Add(this, &IsBuildCheckerMObject::Check);
  }
  // The buildings may be finished already, and then no further step would call Check.
  Check();
}

void IsBuildCheckerMObject::Check() {
  const auto isFinished = [](const Ref<BuildingEntity>& one) { return one && one->IsBuildingFinished(); };
  if (!std::ranges::all_of(awaited, isFinished)) return;
  // Untied before the call, so that a later build step cannot open the way a second time.
  Destroy();
  enableAction();
}

IsProductionCheckerMObject::IsProductionCheckerMObject(int entityId, Vestra::Callback<> enableAction,
                                                       Vestra::Callback<> disableAction)
    : enableAction(std::move(enableAction)),
      disableAction(std::move(disableAction)),
      entity(InShownCity(entityId)) {
  CheckState();
  if (entity) entity->OnEntityStateChanged.Add(this, &IsProductionCheckerMObject::CheckState);
}

void IsProductionCheckerMObject::CheckState() {
  // A building that the city lacks counts as idle.
  if (entity && IsAtWork(*entity)) {
    enableAction();
  } else {
    disableAction();
  }
}

}  // namespace Ostrel
