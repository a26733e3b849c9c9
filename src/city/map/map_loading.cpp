/*
 * Replaces the location on the map in one long coroutine, ReuseRoutine, which runs over many
 * frames. It fetches the data first, then hides the map, swaps the ground, clears the old views,
 * resets the grid, shows the entities and finally wakes units and input. The steps share the map's
 * fields, and later ones read what earlier ones set, so their order matters. A new request stops a
 * load until its entities are shown; after that it waits for the load to end.
 */
#include <algorithm>

#include "city/config/bundles/bundle_manager.h"
#include "city/config/bundles/bundle_set.h"
#include "city/config/download/haul_processor.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/placement_renderer.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/files/default_map_data.h"
#include "city/map/grid/culling.h"
#include "city/map/ground/background.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/expansion_input_manager.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/select_directors.h"
#include "city/map/iteration_interrupter.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/moving_objects/moving_objects_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/units_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/map_requests.h"
#include "city/profile/locations/location_curse_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "core/resources/asset_destroyer.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/step_timing.h"
#include "devtools/debug_controller.h"
#include "platform/data/json.h"
#include "platform/draw/world/particles.h"
#include "platform/text/texts.h"
#include "telemetry/city/analytics.h"

// How one location takes the place of another. Each tag ends a step and its frame, so that the loading screen
// keeps moving.
namespace Ostrel {

using namespace platform;
using Vestra::SimpleLogProfiler;

namespace {

// The tag is set at once, but the frame ends only when the caller awaits the result.
RowWait LoadTag(std::string_view tag) {
  TheLoader().SetTag(tag);
  return NextFrame();
}

// Roads come first, then pavements and fences, then all that stands beside them.
int VisibilityOrder(const Ptr<Entity>& entity) {
  const auto connection = entity->Data->MapData.SmartConnectionId;
  // An entity without a connection takes entry 0 of the table.
  return EntityMapData::SmartConnectionTypeVisibilityOrder[connection ? static_cast<int>(*connection) : 0];
}

// Map objects and yachts stay where they are even if their data calls them storable.
bool MayBeTakenAway(const EntityData& data) {
  const auto& building = data.BuildingData;
  return data.MapData.IsStorable &&
         !(building && (building->IsMapObject || building->Type == BuildingType::Yacht));
}

}  // namespace

// StopLoading reaches only a load that has not yet shown its entities. A later one has moved to
// arrival, and the new routine waits for it.
Ptr<Job> Map::Reuse(Ptr<LocationData> loc, bool isFriend) {
  StopLoading();
  IsLoaded = false;
  return loadingCoroutine = ReuseRoutine(std::move(loc), isFriend).WhileActive(this);
}

void Map::StopLoading() {
  if (!loadingCoroutine) return;
  BundleManager::Instance->CancelPreparations();
  // The field is emptied before the job is stopped, so IsLoading is already false while the job
  // winds up.
  std::exchange(loadingCoroutine, nullptr)->Stop();
}

// The location is taken by value because the job goes on long after Reuse has returned, when a
// reference to its argument would be dead.
Task<> Map::ReuseRoutine(Ptr<LocationData> loc, bool isFriend) {
  // A load past ComeToLife is still replacing controllers and input, which this one would
  // otherwise change at the same time.
  co_await Until([this] { return !arrival || !arrival->Running(); });
  if (!co_await FetchExpedition(loc)) {
    UIController::Instance->PingCanvas->SetStatus(NetStatus::DownloadError, "ZoneManager.Create");
    co_return;
  }
  // This needs the expedition data fetched above, as the size of an expedition's map is read from
  // it.
  PrepareFor(*loc);
  co_await FetchEntities(loc->Id);
  co_await LoadTag("mp1");

  if (EntityEditModeController) std::exchange(EntityEditModeController, nullptr)->Dispose();
  SetVisible(false);
  // Listeners hear of the new location by the arguments; CurrentLocation and IsFriend still name
  // the old one until ReplaceGround.
  OnLocationStartLoad(loc->Id, isFriend);
  startsOfLoads_.Send({loc->Id, isFriend});
  co_await LoadTag("mp2");

  co_await ReplaceGround(loc, isFriend);
  // The old views go before ResetCells gives the grid its new size, and the grid must be ready
  // before ShowEntities places anything on it.
  co_await ClearMapAndHash();
  co_await ResetCells();
  co_await ShowEntities();
  co_await ComeToLife();

  co_await UIController::Instance->LoadHud(loc->Id, isFriend);
  co_await LoadTag("mp.e");
  OnLocationLoaded(CurrentLocation->Id, isFriend);
  endsOfLoads_.Send({CurrentLocation->Id, isFriend});
}

// False when its map cannot be had; nothing has changed then.
Task<bool> Map::FetchExpedition(Ptr<LocationData> loc) {
  if (!loc->IsExpedition) {
    expeditionData.reset();
    co_return true;
  }
  const std::string archive = DefaultMapData::FileName(loc->Id) + ".zip";
  const std::optional<std::string> text = DebugController::Instance->LoadExpeditionLocal
                                              ? DefaultMapData::ReadFile(loc->Id)
                                              : co_await HaulProcessor::RequestZip(archive);
  if (!text) co_return false;
  const SimpleLogProfiler timing("Map: Reuse: deserialize zones");
  try {
    // The assignment happens only after the text has been parsed, so a broken file leaves the
    // former expedition data as it was.
    expeditionData = FromJson<ExpeditionData>(*text);
  } catch (const std::exception&) {
    HaulProcessor::Forget(archive);
    Vestra::Report::Error(std::current_exception(), archive);
    co_return false;
  }
  co_return true;
}

void Map::PrepareFor(const LocationData& loc) {
  const Vector2i dimensions = GetMapArrayDimensions(loc);
  mapSize = dimensions.x;
  // The indent turns cells into places in the arrays: with 24, the cell (-24, 0) goes to the place
  // (0, 24). MapDB holds a copy, so the two must be set together.
  MapDB::XIndent = XIndent = dimensions.y;
  Indent = {XIndent, XIndent};

  if (inputManager) inputManager->Destroy();
  // The kind of input manager chosen here must match the location, since BeginExpedition casts it
  // to ZoneInputManager without a check. It is only registered now; its Init waits until the
  // entities are shown.
  if (loc.IsExpedition) {
    inputManager = Object().Add<ZoneInputManager>();
    SelectObstacleDirector = New<MultipleSelectDirector>();
  } else {
    inputManager = Object().Add<ExpansionInputManager>();
    SelectObstacleDirector = New<SingleSelectDirector>();
  }
  MapInput().Setup(*inputManager);
  RemoveUnits();
}

// Those of the home location came with the profile.
Task<> Map::FetchEntities(std::string locationId) {
  if (EqualInAnyCase(locationId, LocationData::def)) co_return;
  if (DebugController::Instance->LoadExpeditionLocal) {
    // Without a local file nothing is added, and the load goes on with the entities that the city
    // already has.
    if (const auto text = DefaultMapData::ReadFile(locationId))
      OwnCity().AddLocation(JsonObject::Parse(*text));
    co_return;
  }
  const auto request = NetworkRequests::OpenLocationRequest(locationId, false);
  const JsonObject answer = co_await NextOf(NetworkController::Instance->ObserveRequest(request));
  // A refusal does not end the load either; the city just gets no new entities for this location.
  if (answer.GetBool("success", false)) OwnCity().AddLocation(answer);
}

Task<> Map::ReplaceGround(Ptr<LocationData> loc, bool isFriend) {
  if (!PathMap) PathMap = New<Ostrel::PathMap>(*this);
  co_await LoadTag("mp3");

  IsFriend = isFriend;
  // This must run before CurrentLocation changes, because it compares the old location with the
  // new one. The other way round they would be equal and the old ground would stay.
  UpdateBackground(*loc);
  CurrentLocation = loc;
  if (loc->IsExpedition) {
    Expansions->Clear();
  } else {
    // Expansions receive the ground object, so UpdateBackground has to have made it by now.
    Expansions->Reuse(loc->Id, isFriend, background);
  }
  co_await LoadTag("mp4");
  co_await Background->LoadNewLocation(loc, expeditionData);
  co_await LoadTag("mp5");
}

void Map::UpdateBackground(const LocationData& location) {
  // Loading the same location again keeps its ground. The comparison is by address, so another
  // object with the same id counts as a different location.
  if (background && CurrentLocation.Get() != &location) std::exchange(background, nullptr)->Destroy();
  if (background) return;
  background = Ground::Instantiate(location.Id, Ground::kTiles, Object());
  if (background) background->SetActive(false);  // as all of the map is now
}

Task<> Map::ClearMapAndHash() {
  DestroyViews();
  // The destroyed views get a frame to go before the listeners of OnMapCleared, among them the one
  // that clears the materials hash, are called.
  co_await NextFrame();
  OnMapCleared();
}

Task<> Map::ResetCells() {
  TheCamera().Initialise();
  Grid->Init(*CurrentLocation, mapSize, XIndent);
  if (Culling) Culling->Dispose();
  Culling = New<Ostrel::Culling>();
  co_await LoadTag("mp6");

  if (!IsExpedition()) Background->MakeHighWay();
  co_await LoadTag("mp7");

  // The camera has to be in place before PlaceAllEntities asks Culling which entities are in
  // vision and so come first.
  SetCamToCenter(CurrentLocation->Id);
  if (!movingObjectsManager) movingObjectsManager = New<MovingObjectsManager>();
  co_await LoadTag("mp8");

  PlacementRenderer::MakeIndexes();
  // ReplaceGround has cleared the expansions of an expedition, so there the path map gets no
  // method to ask about them.
  PathMap->Init(*Grid, IsExpedition() ? nullptr : &Map::CheckPositionLockedByExpansion);
  co_await LoadTag("mp9");
}

Task<> Map::ShowEntities() {
  const auto standsHere = [&](const Entity& entity) {
    return entity.Location == CurrentLocation->Id && !entity.Stored();
  };
  // Only the player's own entities are corrected, never a friend's. It needs the grid and the path
  // map from ResetCells, and the list is filtered again below, so that what changes here is taken
  // into account.
  if (!IsFriend) FixEntitiesOnDisabledPath(OwnCity().Entities.Where(standsHere));
  co_await LoadTag("mp10");

  std::vector<int> kinds;
  // The ids come from the whole city, not only from this location, and an id appears once for each
  // entity that has it.
  for (const auto& entity : CityOf(IsFriend).Entities) kinds.push_back(entity->Id());
  co_await BundleSet::PrepareBundlesForEntities(std::move(kinds));
  co_await LoadTag("mp11");

  // The locks of the former location are cleaned up before the same controller is set up for the
  // new one.
  lockController->CleanUp();
  lockController->Init(Object(), IsFriend);
  Clouds->Object().SetActive(false);
  co_await LoadTag("mp12");

  co_await PlaceAllEntities(CityOf(IsFriend).Entities.Where(standsHere));
  co_await LoadTag("mp13");
  co_await *ResourcesManager::Instance->Entities->WaitCompletion();
  co_await LoadTag("mp14");
}

// The ground may have been closed since they were built.
void Map::FixEntitiesOnDisabledPath(const EntityList& entities) {
  for (const Ptr<Entity>& entity : entities) {
    if (!MayBeTakenAway(*entity->Data) || Grid->CheckPathMap(*entity, entity->IsometricData->Position()))
      continue;
    EntityPlaceManager->TakeAway(*entity);
  }
}

Task<> Map::PlaceAllEntities(EntityList entities) {
  const SimpleLogProfiler timing("PlaceAllEntities");
  EntityList inView, beyond;
  for (const Ptr<Entity>& entity : entities) {
    // All entities take their cells before the first one is shown, so the grid is complete when
    // the views are made.
    EntityPlaceManager->PlaceEntityOnMap(*entity);
    (Culling->CheckIsInVision(*entity) ? inView : beyond).push_back(entity);
  }
  // The sort is stable, so entities of equal rank keep the city's order. Those out of sight are
  // not sorted.
  std::ranges::stable_sort(inView, {}, VisibilityOrder);
  co_await ShowInSlices(std::move(inView), true);
  co_await ShowInSlices(std::move(beyond), false);
  co_await LoadTag("mp7.e");
}

Task<> Map::ShowInSlices(EntityList entities, bool inView) {
  const LoadingPoint point = inView ? LoadingPoint::VisibleEntity : LoadingPoint::InvisibleEntity;
  const int count = static_cast<int>(entities.size());
  // A slice ends at the 11th turn at the earliest, and only when 60 ms have passed. If 25 entities
  // take 10 ms each, the slices end at the indexes 10, 21 and 24; if they are quick, there is a
  // single slice that ends at 24.
  IterationInterrupter slice(60, 10);
  // For an empty list this is called with a count of 0, and the loop below does not run.
  TheLoader().SetProgressInLoop(point, count, 0);
  co_await LoadTag(inView ? "mp7.1" : "mp7.2");
  for (int i = 0; i < count; ++i) {
    EntityPlaceManager->TryShowEntity(*entities[static_cast<std::size_t>(i)], false, inView);
    if (!slice.Skip(count, i)) continue;
    TheLoader().SetProgressInLoop(point, count, i);
    co_await NextFrame();
  }
}

// From here on the load cannot be stopped any more.
Task<> Map::ComeToLife() {
  // The running job moves from one field to the other. StopLoading then finds nothing to stop,
  // IsLoading turns false, and the next ReuseRoutine waits for arrival.
  arrival = std::exchange(loadingCoroutine, nullptr);
  IsLoaded = true;
  // This also switches on the ground that UpdateBackground made inactive.
  SetVisible(true);
  co_await EndOfFrame();
  co_await LoadTag("mp15");

  if (unitsManager) {
    unitsManager->LocationChange();
  } else {
    unitsManager = New<UnitsManager>();
  }
  // It runs beside the load and is not awaited, so waiting for animations does not hold up the
  // rest. It uses unitsManager, which therefore has to be set above.
  PostLoadingCoroutine(CurrentLocation, IsFriend).WhileActive(this);
  co_await LoadTag("mp16");

  EntityEditModeController = New<Ostrel::EntityEditModeController>();
  SimpleLogProfiler::Action("EntityEditModeController.Init", [&] { EntityEditModeController->Init(); });
  TheLoader().SetProgress(LoadingPoint::EditModeEntity, 0);

  // The character was given a reference to the zone manager, so it goes first. Both are removed
  // for a town as well, where no new ones follow.
  if (ExpeditionCharacter) std::exchange(ExpeditionCharacter, nullptr)->Object().Destroy();
  if (ZoneManager) std::exchange(ZoneManager, nullptr)->Dispose();
  if (IsExpedition()) {
    BeginExpedition();
  } else {
    inputManager->Init();
  }
}

void Map::BeginExpedition() {
  ZoneManager = New<Ostrel::ZoneManager>(*expeditionData);
  static_cast<ZoneInputManager&>(*inputManager).Init(*ZoneManager);
  ZoneManager->Init();
  // The subscription follows Init, so a zone that Init itself might unlock is not tracked. The id
  // is copied into the handler, which keeps naming this expedition whatever CurrentLocation
  // becomes.
  ZoneManager->OnZoneUnlocked.Add(this, [location = CurrentLocation->Id](int zoneId) {
    Analytics::Instance->TrackZoneUnlocked(location, zoneId);
  });
  using Explorer = Ostrel::ExpeditionCharacter;
  ExpeditionCharacter = ResourcesManagerExt::InstantiatePrefab<Explorer>(*ResourcesManager::Instance,
                                                                         Explorer::PREFAB, Buildings.Get());
  ExpeditionCharacter->Init(Explorer::GetStartPosition(*expeditionData, ZoneManager.Get()), *ZoneManager,
                            expeditionData->ExpeditionCharacterData);
}

Task<> Map::PostLoadingCoroutine(Ptr<LocationData> loc, bool isFriend) {
  ShowAllAnimations();
  co_await *ResourcesManager::Instance->Animations->WaitCompletion();
  // Units start again only when the animations requested above have finished loading.
  unitsManager->Restart();
  movingObjectsManager->LoadLocation(loc->Id);
  if (!isFriend) RecalculateAllBonuses();
  co_await AssetDestroyer::UnloadUnusedAssetsRoutine();
}

void Map::ShowAllAnimations() {
  // The loop walks a copy, so a view that goes away meanwhile and leaves allEntities does not
  // break it.
  for (const Ptr<Entity>& entity : EntityList(allEntities)) {
    entity->EntityBehaviour->EntityView->StartAnimation(entity->State());
  }
}

void Map::RecalculateAllBonuses() {
  // Here the list itself is walked, so UpdateBonus must not show or remove entities. Those that
  // are no SimpleEntity are passed over.
  for (const Ptr<Entity>& entity : allEntities) {
    if (auto* house = entity->As<SimpleEntity>()) house->UpdateBonus();
  }
}

}  // namespace Ostrel
