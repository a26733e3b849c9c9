/*
 * Builds the helpers that work on the map and turns a location's id into a load. The map does the
 * loading itself; what is returned is its job. Init has to come before the helpers are used.
 */
#include "city/map/map_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/hud/ui_controller.h"
#include "city/map/grid/grid_renderer.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/placing/continuous_selecting.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/award_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/asset_destroyer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(MapController) {
  BASE(Component);
  FIELDS(Map, CameraBehaviour, GridRenderer);
}

void MapController::Init() {
  EntityActionManager = New<Ostrel::EntityActionManager>(*Map);
  AwardController = New<Ostrel::AwardController>();
  // The map makes its place manager in OnWake, so it must have woken before this line takes a
  // reference to it.
  ContinuousPlacing = New<Ostrel::ContinuousPlacing>(*Map, *Map->EntityPlaceManager);
  ContinuousSelecting = New<Ostrel::ContinuousSelecting>(*Map);
  Map->Init();
}

Ptr<Job> MapController::InitialLoadLocation() { return LoadLocation(GetHomeLocation(false), false); }

Ptr<Job> MapController::LoadLocation(const std::string& locationId, bool isFriend) {
  TheWindows().CloseAllWindows();
  // The lookup comes before Reuse, so if an unknown id raises here, a load that is already running
  // has not been stopped.
  const Ptr<LocationData> location = TheDataBase().GetLocationData(locationId);
  AssetDestroyer::UnloadUnusedAssets();
  return Map->Reuse(location, isFriend);
}

std::string MapController::GetHomeLocation(bool isFriend) const {
  const auto home = CityOf(isFriend).GetEntityByEntityId(HOME_ENTITY_ID, false);
  // A home that is missing or stored leads to the default location.
  return home && !home->Stored() ? home->Location : std::string(LocationData::def);
}

bool MapController::IsTraveledToLocation(std::string_view locationId) const {
  // One entity assigned to the location is enough, and a stored one counts too.
  return OwnCity().Entities.HaveEntity([&](const Entity& entity) { return entity.Location == locationId; });
}

}  // namespace Ostrel
