/*
 * Links quests and buildings in both directions: from a quest's event to the player's building,
 * and from a building's step number to the quest of that step. BuildingWaitingFor joins the two,
 * so it finds a building only while its current step belongs to the quest.
 */
#include "city/quests/quest_buildings.h"

#include "city/config/entities/entity_data.h"
#include "city/config/quests/quest_description.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/locations/location_building_window.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

Ptr<BuildingEntity> FindPlayersBuilding(int entityId) {
  const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(entityId, false);
  return entity ? entity->As<BuildingEntity>() : nullptr;
}

Ptr<BuildingEntity> BuildingOfQuest(const QuestDescription& quest) {
  if (quest.EventType != QuestEventType::Special || !quest.EventId) return {};
  return FindPlayersBuilding(*quest.EventId);
}

Ptr<BuildingEntity> BuildingWaitingFor(const QuestDescription& quest) {
  const Ptr<BuildingEntity> building = BuildingOfQuest(quest);
  return building && QuestOfStep(*building, building->CurrentBuildStepNumber()) == quest.Id ? building
                                                                                            : nullptr;
}

// A building without steps, or a step outside the list, gives an empty result. That never equals a
// quest id, so BuildingWaitingFor needs no check of its own for it.
std::optional<int> QuestOfStep(const BuildingEntity& building, int step) {
  const auto& steps = building.Data->BuildingData->BuildSteps;
  if (!steps || step < 0 || step >= std::ssize(*steps)) return {};
  return (*steps)[step].QuestId;
}

bool IsInSight(const Entity& entity) {
  return !entity.Stored() && !TheMap().IsFriend && entity.Location == TheMap().CurrentLocation->Id;
}

// A stored building is left alone. One that is out of sight gets a queued window in Build mode
// instead, because the camera can scroll only within the location shown.
void GoAndBuild(BuildingEntity& building) {
  if (building.Stored()) return;
  if (!IsInSight(building))
    return TheWindows().AddWindowToQueue(
        LocationBuildingWindow::Data(building, LocationBuildingWindow::Mode::Build));
  TheCamera().ConstSpeedScrollCameraTo(building.IsometricData->Position());
  building.Build();
}

}  // namespace Ostrel
