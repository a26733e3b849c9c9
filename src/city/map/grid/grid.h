#pragma once

#include <vector>

#include "city/map/grid/cell_array.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class DecorEntity;
class Entity;
class LocationData;
class ObstacleEntity;
class SimpleEntity;

// Why something cannot stand where it is.
ENUM(LockType, None, Building, NoExpand, Outer);

// Who stands on each cell of a location, and the rules of where one may stand. An array cell is a cell of the
// map plus the indent; only what says so speaks of those.
class Grid final : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;
  using Entities = std::vector<platform::Ptr<Entity>>;

  // Whoever stood on it is forgotten; who listens stays.
  void Init(LocationData& loc);
  void Init(LocationData& loc, int mapSize, int XIndent);
  bool IsLoaded() const { return static_cast<bool>(locationType); }
  void CopyFrom(const Grid& sourceGrid, int entityId);  // those of this row

  int MAP_SIZE = 0, X_INDENT = 0;
  Vector2i INDENT;

  platform::Event<Entity&, Vector2i, bool> OnSetToPointEntity;         // it has come, or gone
  platform::Event<Entity&, Vector2i> OnSetToPoint, OnRemoveFromPoint;  // each array cell, before it changes
  platform::Stream<platform::Ref<Entity>> EntityAddedObservable() const { return added_; }
  platform::Stream<platform::Ref<Entity>> EntityRemovedObservable() const { return removed_; }

  // Empty also beyond the array.
  platform::Ref<Entity> GetEntity(Vector2i position) const { return entityMap[position + INDENT]; }
  platform::Ref<Entity> GetEntity(int tileY, int tileX) const { return GetEntity({tileX, tileY}); }
  platform::Ref<Entity> GetEntityInCoords(Vector2i pos) const { return GetEntity(pos); }
  platform::Ref<Entity> GetEntityByPositionInfo(Vector2i arrayCell) const { return entityMap[arrayCell]; }
  CellArray<bool> GetBizyMap() const;

  void SetOnMap(Entity& entity, Vector2i position);
  void RemoveFromMap(Entity& entity);  // before its position changes

  // --- Rules
  bool CanBePlacedHere(const Entity& entity, Vector2i position) const;
  LockType CheckLock(const Entity& entity, Vector2i position) const;
  bool CheckPathMap(const Entity& entity, Vector2i position) const;  // whether the ground itself takes it
  Entities CheckForbiddenZoneEntities(const Entity& entity) const;   // those of its kind that are too near
  std::vector<platform::Ptr<ObstacleEntity>> CheckObstaclesUnderBuilding(const Entity& entity,
                                                                         Vector2i position) const;
  Entities GetIntersectedEntities(const Entity& entity) const;

  // --- Neighbours
  bool HaveRoad(const Entity& entity) const;
  bool HaveRoad(const Entity& entity, Vector2i position) const;  // if it stood there
  // Whether it joins a piece of its kind there. Left is toward the smaller numbers.
  bool CheckXRoad(const Entity& entity, bool isLeft) const;
  bool CheckYRoad(const Entity& entity, bool isLeft) const;
  Entities CheckNearestBuildings(const Entity& entity) const;  // along its four sides, each once
  // In array cells, within the array.
  Vestra::IntRect GetBoundsInRad(const Entity& entity, int rad) const;
  Vestra::IntRect GetBoundsInRad(const Entity& entity, Vector2i position, int rad) const;
  std::vector<platform::Ref<DecorEntity>> GetClosestDecorWithBonus(const SimpleEntity& entity, int rad) const;
  std::vector<platform::Ref<SimpleEntity>> GetClosestSimpleEntities(const DecorEntity& decorEntity) const;

 private:
  Vestra::IntRect ArrayCells(const Entity& entity, Vector2i position) const;
  Entities Occupants(const Vestra::IntRect& arrayCells) const;
  bool IsTaken(Vector2i arrayCell, const Entity& by) const;
  bool CheckPath(const Entity& entity, Vector2i position) const;
  bool CheckForbiddenZone(const Entity& entity, Vector2i position) const;
  Entities CheckForbiddenZoneEntities(const Entity& entity, Vector2i position) const;
  bool Joins(const Entity& entity, const Vestra::IntRect& arrayCells) const;
  void CheckRoadToEntitiesClose(const Entity& entity) const;
  void ApplyActionToAllNeighboursOf(Entity& entity, Vector2i position, void (Entity::*action)(Entity&)) const;

  CellArray<platform::Ref<Entity>> entityMap;
  platform::Ptr<LocationData> locationType;
  platform::Subject<platform::Ref<Entity>> added_, removed_;
};

}  // namespace Ostrel
