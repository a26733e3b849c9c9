/*
 * Keeps the state of the location on show and switches its parts on and off. AddEntity and
 * OnRemoveEntity hold allEntities in step with the views, while the camera's events hide and show
 * the ground, the units and the clouds. OnWake makes the place manager and Init subscribes to the
 * camera, so both come before the first load. The units manager and the moving objects come into
 * being only during that load.
 */
#include "city/map/map.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/ui_controller.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/ground/background.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map_controller.h"
#include "city/map/moving_objects/moving_objects_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/map/units/units_manager.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/locations/location_curse_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/world/particles.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(Map) {
  BASE(Component);
  FIELDS(Expansions, Background, Obstacles, MapObjects, Buildings, Decor, Roads, Awards, Units, Clouds);
}

Map& TheMap() { return *MapController::Instance->Map; }

EntityController& CityOf(bool isFriend) {
  return isFriend ? *FriendProfileController::Instance->EntityController : OwnCity();
}

// The lock controller exists from the start, so OnCameraOversized and IsLockedByLockController use
// it unchecked.
Map::Map() : lockController(New<LocationCurseController>()) {}

void Map::OnWake() { EntityPlaceManager = New<Ostrel::EntityPlaceManager>(*this); }

void Map::Init() {
  allEntities.clear();
  objectsBackground = {Expansions->Object(), Background->Object(), Units};
  WindowManager& windows = TheWindows();
  windows.OnCameraStop.Add(this, &Map::OnCameraStop);
  windows.OnCameraStart.Add(this, &Map::OnCameraStart);
  TheCamera().OnCameraOversized.Add(this, &Map::OnCameraOversized);
  OnMapCleared.Add(ResourcesManager::Instance, &ResourcesManager::ClearMaterialsHash);
}

void Map::OnUpdate() {
  if (movingObjectsManager) movingObjectsManager->Update();
}

void Map::OnDestroy() {
  if (EntityEditModeController) EntityEditModeController->Dispose();
}

SignalStream Map::ObserveLocationLoaded(bool afterFirstTutor) const {
  std::vector<SignalStream> sources{LocationLoadedObservable().Signal()};
  if (afterFirstTutor) sources.push_back(TutorialGate::FirstTutorialFinished());
  sources.push_back(Vestra::GameLoad::Instance->GameFullyLoadedObservable());
  return LatestOfAll(std::move(sources)).Signal();
}

// --- Cells

Vector2i Map::GetMapArrayDimensions(int widthInTiles, int heightInTiles) {
  constexpr int tile = Ostrel::Expansions::EXPANSION_SIZE;
  // A map of 5 by 3 tiles gets a side of 2 * 4 = 8 tiles and an indent of 4 / 2 = 2 tiles, both
  // counted in cells. The product is taken before the halving, so that with an even width, say 4,
  // the half tile in 3 / 2 is not lost.
  return {2 * tile * (std::max(widthInTiles, heightInTiles) - 1), tile * (widthInTiles - 1) / 2};
}

Vector2i Map::GetMapArrayDimensions(const LocationData& location) {
  if (!location.IsExpedition) {
    return GetMapArrayDimensions(location.LeftWidth + location.RightWidth,
                                 location.TopHeight + location.BottomHeight);
  }
  // The size comes from the expedition data that the map holds now, whatever location was passed.
  // A load therefore has to finish FetchExpedition before it calls PrepareFor.
  const std::optional<ExpeditionData>& expedition = TheMap().expeditionData;
  if (!expedition) Raise("Map: the map of the expedition {} is not loaded", location.Id);
  return {expedition->mapSize, expedition->indent};
}

bool Map::IsTileLocked(int x, int y) const {
  // BeginExpedition makes the zone manager near the end of a load, so the cells of a new
  // expedition can be asked about only after that.
  if (IsExpedition()) return ZoneManager->IsLocked(x, y);
  return !Expansions->IsExpansionUnlockedByPosition({x, y});
}

// ResetCells hands this method to the path map as a member pointer, so its signature is bound to
// what PathMap::Init takes.
bool Map::CheckPositionLockedByExpansion(int x, int y) const {
  return !Expansions->IsOpenExpansionByPosition(x, y, CurrentLocation->Id);
}

bool Map::IsLockedByLockController(int entityId) const { return lockController->IsLocked(entityId); }

// --- Entities

void Map::AddEntity(EntityBehaviour& entityBehaviour) {
  const Ptr<Entity> entity = entityBehaviour.Entity;
  entityBehaviour.Object().SetParent(GetParent(*entity->Data).Get(), Keep::Local);
  entityBehaviour.Object().SetName(entity->Data->ViewData.Model);
  // The event goes out after the object has its parent and name, but before the entity joins
  // allEntities; a handler that looks into Entities() at once does not find it there.
  OnEntityAdd(entityBehaviour);
  allEntities.push_back(entity);
  entity->OnDestroyEventView.Add(this, &Map::OnRemoveEntity);
}

Ref<SceneObject> Map::GetParent(const EntityData& entityData) const {
  if (entityData.BuildingData) return entityData.BuildingData->IsMapObject ? MapObjects : Buildings;
  // Data without a building must describe a decor, since value() raises on an empty one.
  const DecorType type = entityData.DecorData.value().Type;
  return type == DecorType::Road ? Roads : type == DecorType::Obstacle ? Obstacles : Decor;
}

void Map::OnRemoveEntity(Entity& entity) {
  // AddEntity subscribes anew whenever the entity is shown, so the old subscription has to go with
  // the view.
  entity.OnDestroyEventView.Remove(this, &Map::OnRemoveEntity);
  std::erase_if(allEntities, [&](const Ptr<Entity>& shown) { return shown.Get() == &entity; });
}

void Map::DestroyViews() {
  // The list is emptied before the loop and each subscription is dropped before its view.
  // OnRemoveEntity thus never runs from here, and nothing alters the list that is being walked.
  for (const Ptr<Entity>& entity : std::exchange(allEntities, {})) {
    entity->OnDestroyEventView.Remove(this, &Map::OnRemoveEntity);
    entity->DestroyView();
  }
}

void Map::ForceClearMap() {
  DestroyViews();
  RemoveUnits();
}

void Map::ShowEntitiesSubLocation(const EntityList& entities, Ostrel::Grid& grid) {
  for (const Ptr<Entity>& entity : entities) {
    // The cells are taken in the caller's grid and not in the map's own, and they are taken before
    // the view is made.
    EntityPlaceManager->PlaceEntityOnMap(*entity, grid);
    EntityPlaceManager->TryShowEntity(*entity, true, true);
  }
}

std::vector<Ref<DecorEntity>> Map::GetClosestDecorWithBonus(const SimpleEntity& simpleEntity) const {
  return Grid->GetClosestDecorWithBonus(simpleEntity, SimpleEntity::MAX_DECOR_RAD);
}

// --- Units

void Map::RemoveUnits() {
  // PrepareFor also comes here during the first load, when ComeToLife has not yet made a units
  // manager.
  if (!unitsManager) return;
  unitsManager->ClearAllUnits();
  unitsManager->SetActive(false);
}

void Map::SetActiveUnitsManager(bool val) {
  if (unitsManager) unitsManager->SetActive(val);
}

void Map::SetSpecialUnity(const std::string& name, int count) {
  if (unitsManager) unitsManager->SetSpecialUnit(name, count);
}

// Unlike the setters above, this and the next method need the units manager to exist, so they may
// be called only after the first load.
void Map::StartZombieApocalypse(int count) { unitsManager->StartZombieApocalypse(count, true); }
void Map::SetAllUnitsEnabled(bool enabled) { unitsManager->SetAllEnabled(enabled); }

// --- The view

void Map::SetVisible(bool visible) {
  // The loop walks a copy of the children, so that a child added or removed by the switching does
  // not disturb it.
  for (const Ptr<SceneObject>& child : std::vector(Object().Children())) child->SetActive(visible);
}

void Map::SetVisibleBackground(bool visible) {
  for (const Ref<SceneObject>& object : objectsBackground) object->SetActive(visible);
}

void Map::OnCameraStop() {
  SetActiveUnitsManager(false);
  SetVisibleBackground(false);
}

// The streets stay empty while the town is rearranged.
void Map::OnCameraStart() {
  SetActiveUnitsManager(true);
  SetVisibleBackground(true);
  // Units is one of objectsBackground, so the line above has just switched it on. This one must
  // come last to keep it off in the Building mode.
  Units->SetActive(MapInput().InputMode() != InputMode::Building);
}

Vector2i Map::GetCamCenterPosition(std::string_view loc) const {
  constexpr Vector2i kTownSquare(129, 111), kFriendsGate(30, 98), kElsewhere(30, 30);
  // A home that stands in this location, not stored, wins over the fixed places below. Until the
  // first tutorial is finished it is passed over, so the player's town opens at (129, 111) even
  // when the home stands there.
  if (TutorialGate::IsFirstTutorialFinished()) {
    const auto home = CityOf(IsFriend).GetEntityByEntityId(MapController::HOME_ENTITY_ID, false);
    if (home && !home->Stored() && home->Location == loc) return home->IsometricData->Position();
  }
  if (loc == LocationData::def) return IsFriend ? kFriendsGate : kTownSquare;
  // The player's own valley opens at the entity which its lock names. With no lock, or when the
  // city lacks that entity, the camera goes to (30, 30); a friend's valley gets there by the last
  // line.
  if (loc == LocationData::valley && !IsFriend) {
    const auto lock = TheProfile().LocationsController->GetLocationModel(loc).LockObject();
    if (!lock) return kElsewhere;
    const auto keeper = OwnCity().GetEntityByEntityId(lock->EntityId, false);
    return keeper ? keeper->IsometricData->Position() : kElsewhere;
  }
  // The start is asked for without zones, because a load moves the camera before BeginExpedition
  // makes the zone manager.
  return IsExpedition() ? ExpeditionCharacter::GetStartPosition(*expeditionData, nullptr) : kElsewhere;
}

void Map::SetCamToCenter(std::string_view loc) { TheCamera().ScrollCameraTo(GetCamCenterPosition(loc), 0); }

// Repeated events start nothing twice: ShowClouds switches the object on at once, which makes
// shown true, and hideClouds stays set as long as the clouds are fading out.
void Map::OnCameraOversized(bool state) {
  const bool shown = Clouds->Object().IsSwitchedOn();
  if (state && !shown && lockController->NeedClouds) ShowClouds().WhileActive(this);
  if (!state && shown && !hideClouds) HideClouds().WhileActive(this);
}

Task<> Map::ShowClouds() {
  Clouds->Object().SetActive(true);
  // Clouds come twice as fast as they go. With a FrameStep of .02 this takes about 25 turns, and
  // HideClouds about 50. The loop also gives way as soon as hideClouds is set, so that the two do
  // not both write the alpha.
  for (float alpha = 0; alpha < 1 && !hideClouds; alpha += 2 * FrameStep()) {
    Clouds->OwnMaterial().SetNumber("_Alpha", alpha);
    co_await EndOfFrame();
  }
}

Task<> Map::HideClouds() {
  hideClouds = true;
  for (float alpha = 1; alpha > 0; alpha -= FrameStep()) {
    Clouds->OwnMaterial().SetNumber("_Alpha", alpha);
    co_await EndOfFrame();
  }
  Clouds->Object().SetActive(false);
  hideClouds = false;
}

}  // namespace Ostrel
