#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/ground/expedition_data.h"
#include "city/config/ground/locations_db.h"
#include "city/map/grid/grid.h"
#include "city/map/sorting_layers.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"
#include "platform/stream/stream.h"

namespace platform {
class Particles;
}

namespace Ostrel {

class Background;
class Culling;
class EntityBehaviour;
class EntityController;
class EntityData;
class EntityEditModeController;
class EntityPlaceManager;
class Expansions;
class ExpeditionCharacter;
class InputManager;
class ISelectDirector;
class LocationCurseController;
class MovingObjectsManager;
class PathMap;
class UnitsManager;
class ZoneManager;

struct LocationLoadEvent {
  std::string Location;
  bool IsFriend = false;
};

// Shows one location at a time: one of the player's, an expedition, or a friend's.
class Map final : public platform::Component {
 public:
  using Vector2i = Vestra::Vector2i;
  using EntityList = std::vector<platform::Ptr<Entity>>;
  static constexpr std::string_view BACKGROUNDS_FOLDER_PATH = "Prefabs/Map/MapBackgrounds/";
  static constexpr std::string_view BACKGROUND_ENDING = "_background";
  static void Describe(platform::Description<Map>);

  Map();
  void Init();

  // --- The location. Until the new one has its ground, these tell of the one before.

  platform::Ptr<LocationData> CurrentLocation;  // empty before the first load
  bool IsFriend = false;
  bool IsLoaded = false;  // its entities are shown
  bool IsLoading() const { return static_cast<bool>(loadingCoroutine); }
  bool IsExpedition() const { return CurrentLocation && CurrentLocation->IsExpedition; }
  bool IsWarehouseAvailable() const { return !IsExpedition(); }
  const std::optional<ExpeditionData>& Expedition() const { return expeditionData; }

  platform::Event<std::string, bool> OnLocationStartLoad, OnLocationLoaded;  // its id; whether a friend's
  platform::Event<> OnMapCleared;
  platform::Event<EntityBehaviour&> OnEntityAdd;
  platform::Stream<LocationLoadEvent> LocationStartLoadObservable() const { return startsOfLoads_; }
  platform::Stream<LocationLoadEvent> LocationLoadedObservable() const { return endsOfLoads_; }
  // Only for who asks before the game has loaded.
  platform::SignalStream ObserveLocationLoaded(bool afterFirstTutor) const;

  platform::Ptr<platform::Job> Reuse(platform::Ptr<LocationData> loc, bool isFriend);
  void StopLoading();
  void ForceClearMap();  // before the city goes

  // --- Its cells. They may be negative; with the indent they are places in its square arrays.

  int mapSize = 0, XIndent = 0;
  Vector2i Indent;
  static constexpr Vector2i LogicToVisual(Vector2i pos, int XIndent) {
    return pos + Vector2i(XIndent, XIndent);
  }
  static constexpr Vector2i VisualToLogic(Vector2i pos, int XIndent) {
    return pos - Vector2i(XIndent, XIndent);
  }
  // The side of the arrays, and the indent.
  static Vector2i GetMapArrayDimensions(const LocationData& location);
  static Vector2i GetMapArrayDimensions(int widthInTiles, int heightInTiles);

  bool IsTileLocked(int x, int y) const;
  bool CheckPositionLockedByExpansion(int x, int y) const;
  bool IsLockedByLockController(int entityId) const;

  // --- Its parts

  platform::Ref<Ostrel::Expansions> Expansions;
  platform::Ref<Ostrel::Background> Background;
  platform::Ref<platform::SceneObject> Obstacles, MapObjects, Buildings, Decor, Roads, Awards, Units;
  const platform::Ptr<Ostrel::Grid> Grid = platform::New<Ostrel::Grid>();
  platform::Ptr<Ostrel::EntityPlaceManager> EntityPlaceManager;
  platform::Ptr<Ostrel::PathMap> PathMap;
  // Each load brings new ones.
  platform::Ptr<Ostrel::Culling> Culling;
  platform::Ptr<ISelectDirector> SelectObstacleDirector;
  platform::Ptr<Ostrel::EntityEditModeController> EntityEditModeController;
  platform::Ptr<Ostrel::ZoneManager> ZoneManager;  // of an expedition
  platform::Ref<Ostrel::ExpeditionCharacter> ExpeditionCharacter;

  // --- Its entities

  const EntityList& Entities() const { return allEntities; }  // those that are shown
  void AddEntity(EntityBehaviour& entityBehaviour);
  void ShowEntitiesSubLocation(const EntityList& entities, Ostrel::Grid& grid);

  bool CanBePlacedHere(const Entity& entity, Vector2i at) const { return Grid->CanBePlacedHere(entity, at); }
  LockType GetLockType(const Entity& entity, Vector2i at) const { return Grid->CheckLock(entity, at); }
  std::vector<platform::Ptr<ObstacleEntity>> GetObstaclesUnderBuilding(const Entity& entity,
                                                                       Vector2i at) const {
    return Grid->CheckObstaclesUnderBuilding(entity, at);
  }
  void SetOnMap(Entity& entity, Vector2i pos) { Grid->SetOnMap(entity, pos); }
  void SetOnMap(Entity& entity, Vector2i pos, Ostrel::Grid& grid) { grid.SetOnMap(entity, pos); }
  void RemoveFromMap(Entity& entity) { Grid->RemoveFromMap(entity); }
  std::vector<platform::Ref<DecorEntity>> GetClosestDecorWithBonus(const SimpleEntity& simpleEntity) const;
  std::vector<platform::Ref<SimpleEntity>> GetAffectedSimpleEntities(const DecorEntity& decorEntity) const {
    return Grid->GetClosestSimpleEntities(decorEntity);
  }

  // --- Its units

  const platform::Ptr<UnitsManager>& GetUnitsManager() const { return unitsManager; }  // after the first load
  void SetActiveUnitsManager(bool val);
  void SetSpecialUnity(const std::string& name, int count);
  void StartZombieApocalypse(int count);
  void SetAllUnitsEnabled(bool enabled);

  // --- What is seen of it

  void SetVisible(bool visible);
  void SetVisibleBackground(bool visible);
  Vector2i GetCamCenterPosition(std::string_view loc) const;
  void SetCamToCenter(std::string_view loc);

 private:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

  platform::Ref<platform::SceneObject> GetParent(const EntityData& entityData) const;
  void OnRemoveEntity(Entity& entity);
  void DestroyViews();
  void RemoveUnits();

  void OnCameraStop();
  void OnCameraStart();
  void OnCameraOversized(bool state);
  platform::Task<> ShowClouds();
  platform::Task<> HideClouds();

  // --- The steps of a load, in map_loading.cpp
  platform::Task<> ReuseRoutine(platform::Ptr<LocationData> loc, bool isFriend);
  platform::Task<bool> FetchExpedition(platform::Ptr<LocationData> loc);
  platform::Task<> FetchEntities(std::string locationId);
  void PrepareFor(const LocationData& loc);
  platform::Task<> ReplaceGround(platform::Ptr<LocationData> loc, bool isFriend);
  void UpdateBackground(const LocationData& location);
  platform::Task<> ClearMapAndHash();
  platform::Task<> ResetCells();
  platform::Task<> ShowEntities();
  void FixEntitiesOnDisabledPath(const EntityList& entities);
  platform::Task<> PlaceAllEntities(EntityList entities);
  platform::Task<> ShowInSlices(EntityList entities, bool inView);
  platform::Task<> ComeToLife();
  void BeginExpedition();
  platform::Task<> PostLoadingCoroutine(platform::Ptr<LocationData> loc, bool isFriend);
  void ShowAllAnimations();
  void RecalculateAllBonuses();

  platform::Ref<platform::Particles> Clouds;
  bool hideClouds = false;
  EntityList allEntities;
  std::vector<platform::Ref<platform::SceneObject>> objectsBackground;
  platform::Ref<platform::SceneObject> background;
  platform::Ref<InputManager> inputManager;
  platform::Ptr<UnitsManager> unitsManager;
  platform::Ptr<MovingObjectsManager> movingObjectsManager;
  platform::Ptr<LocationCurseController> lockController;
  platform::Ptr<platform::Job> loadingCoroutine, arrival;  // one that has shown its entities runs to its end
  std::optional<ExpeditionData> expeditionData;
  platform::Subject<LocationLoadEvent> startsOfLoads_, endsOfLoads_;
};

Map& TheMap();                            // raises while there is no city
EntityController& CityOf(bool isFriend);  // the entities of the player, or of the friend whom he visits

}  // namespace Ostrel
