#include "city/map/grid/grid.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/decor_entity.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"

namespace Ostrel {

using namespace platform;
using Vestra::IntRect;

namespace {

bool IsDecorOfType(const Entity& entity, DecorType type) {
  return entity.Data->DecorData && entity.Data->DecorData->Type == type;
}

constexpr IntRect Grown(const IntRect& rect, int by) {
  return {rect.xmin - by, rect.ymin - by, rect.xmax + by, rect.ymax + by};
}

// The lines of cells beside a footprint. Beyond the far end of an even side they lie one cell further out:
// in the middle of the next piece of that size.
struct Sides {
  IntRect left, right, bottom, top;

  explicit Sides(const IntRect& cells)
      : left(cells.EdgeY(cells.xmin - 1, 0)),
        right(cells.EdgeY(cells.xmax + 2 - cells.width() % 2, 0)),
        bottom(cells.EdgeX(cells.ymin - 1, 0)),
        top(cells.EdgeX(cells.ymax + 2 - cells.height() % 2, 0)) {}
};

template <class Kind>
void AddOnce(std::vector<Kind>& list, const Kind& one) {
  if (std::ranges::find(list, one) == list.end()) list.push_back(one);
}

}  // namespace

void Grid::Init(LocationData& loc) {
  const Vector2i dimensions = Map::GetMapArrayDimensions(loc);
  Init(loc, dimensions.x, dimensions.y);
}

void Grid::Init(LocationData& loc, int mapSize, int XIndent) {
  MAP_SIZE = mapSize;
  X_INDENT = XIndent;
  INDENT = {XIndent, XIndent};
  entityMap = CellArray<Ref<Entity>>(mapSize);
  locationType = loc;
}

void Grid::CopyFrom(const Grid& sourceGrid, int entityId) {
  sourceGrid.entityMap.ForEachSet([&](Vector2i cell, const Ref<Entity>& entity) {
    if (entity && entity->Id() == entityId) entityMap.Set(cell, entity);
  });
}

CellArray<bool> Grid::GetBizyMap() const {
  CellArray<bool> busy(MAP_SIZE);
  entityMap.ForEachSet(
      [&](Vector2i cell, const Ref<Entity>& entity) { busy.Set(cell, static_cast<bool>(entity)); });
  return busy;
}

IntRect Grid::ArrayCells(const Entity& entity, Vector2i position) const {
  return IntRect::EntityRect(entity.IsometricData->Size(), position + INDENT);
}

Grid::Entities Grid::Occupants(const IntRect& arrayCells) const {
  Entities found;
  for (int x = arrayCells.xmin; x <= arrayCells.xmax; ++x) {
    for (int y = arrayCells.ymin; y <= arrayCells.ymax; ++y) {
      if (const Ref<Entity>& entity = entityMap[{x, y}]) AddOnce(found, Ptr<Entity>(*entity));
    }
  }
  return found;
}

// --- Coming and going

void Grid::SetOnMap(Entity& entity, Vector2i position) {
  ForEachCell(ArrayCells(entity, position), [&](Vector2i cell) {
    if (!entityMap.Contains(cell)) return;
    OnSetToPoint(entity, cell);
    entityMap.Set(cell, entity);
  });
  const auto* building = entity.As<BuildingEntity>();
  if (entity.Data->MapData.NeedRoad && (!building || building->IsBuildingFinished())) {
    entity.SetEnabled(HaveRoad(entity));
  }
  ApplyActionToAllNeighboursOf(entity, position, &Entity::NotifyNeighbourAdded);
  OnSetToPointEntity(entity, position, true);
  added_.Send(entity);
  CheckRoadToEntitiesClose(entity);
}

void Grid::RemoveFromMap(Entity& entity) {
  const Vector2i position = entity.IsometricData->Position();
  ForEachCell(ArrayCells(entity, position), [&](Vector2i cell) {
    if (!entityMap.Contains(cell) || entityMap[cell].Get() != &entity) return;  // built over meanwhile
    OnRemoveFromPoint(entity, cell);
    entityMap.Set(cell, nullptr);
  });
  ApplyActionToAllNeighboursOf(entity, position, &Entity::NotifyNeighbourRemoved);
  OnSetToPointEntity(entity, position, false);
  removed_.Send(entity);
  CheckRoadToEntitiesClose(entity);
}

// Once for each cell of the ring around it.
void Grid::ApplyActionToAllNeighboursOf(Entity& entity, Vector2i position,
                                        void (Entity::*action)(Entity&)) const {
  const IntRect ring = Grown(ArrayCells(entity, position), 1);
  const auto tell = [&](int x, int y) {
    if (const Ref<Entity> neighbour = entityMap[{x, y}]) (*neighbour.*action)(entity);
  };
  for (int x = ring.xmin; x <= ring.xmax; ++x) {
    tell(x, ring.ymin);
    tell(x, ring.ymax);
  }
  for (int y = ring.ymin + 1; y < ring.ymax; ++y) {
    tell(ring.xmin, y);
    tell(ring.xmax, y);
  }
}

// A road that comes or goes switches the buildings along it on or off.
void Grid::CheckRoadToEntitiesClose(const Entity& entity) const {
  if (!IsDecorOfType(entity, DecorType::Road)) return;
  for (const Ptr<Entity>& neighbour : Occupants(GetBoundsInRad(entity, 1))) {
    if (neighbour->Data->MapData.NeedRoad) neighbour->SetEnabled(HaveRoad(*neighbour));
  }
}

// --- Rules

bool Grid::CanBePlacedHere(const Entity& entity, Vector2i position) const {
  if (!CheckForbiddenZone(entity, position)) return false;
  if (TheDataBase().MapDB->CheckSpecialPositions(entity.Id(), position, entity.Location)) {
    return !GetEntity(position);
  }
  return CheckPath(entity, position);
}

bool Grid::CheckPath(const Entity& entity, Vector2i position) const {
  return CheckLock(entity, position) == LockType::None && CheckPathMap(entity, position);
}

// Obstacles are cleared away for what is built.
bool Grid::IsTaken(Vector2i arrayCell, const Entity& by) const {
  const Entity* occupant = entityMap[arrayCell].Get();
  return occupant && occupant != &by && !IsDecorOfType(*occupant, DecorType::Obstacle);
}

LockType Grid::CheckLock(const Entity& entity, Vector2i position) const {
  const Expansions& land = *TheMap().Expansions;
  const auto lockOf = [&](Vector2i cell) {
    if (!entityMap.Contains(cell)) return LockType::Outer;
    if (!land.IsExpansionUnlockedByPosition(cell - INDENT)) {
      return land.IsExpansionDisabledByPosition(cell - INDENT) ? LockType::Outer : LockType::NoExpand;
    }
    return IsTaken(cell, entity) ? LockType::Building : LockType::None;
  };
  LockType lock = LockType::None;
  AllCells(ArrayCells(entity, position),
           [&](Vector2i cell) { return (lock = lockOf(cell)) == LockType::None; });
  return lock;
}

bool Grid::CheckPathMap(const Entity& entity, Vector2i position) const {
  const MapDB& ground = *TheDataBase().MapDB;
  const bool isRoad = IsDecorOfType(entity, DecorType::Road);
  // The table counts from the indent of the location that is shown, which need not be this one.
  const int shift = MapDB::XIndent - X_INDENT;
  return AllCells(ArrayCells(entity, position).Offset(shift, shift), [&](Vector2i cell) {
    const auto is = [&](PathType type) {
      return ground.CheckPathMapType(locationType->Id, cell.y, cell.x, type);
    };
    return !is(PathType::close) && (isRoad || !is(PathType::partial));
  });
}

bool Grid::CheckForbiddenZone(const Entity& entity, Vector2i position) const {
  const bool hasZone = entity.Data->Type == EntityType::Building && entity.Data->MapData.ForbiddenZoneRadius;
  return !hasZone || CheckForbiddenZoneEntities(entity, position).empty();
}

Grid::Entities Grid::CheckForbiddenZoneEntities(const Entity& entity) const {
  return CheckForbiddenZoneEntities(entity, entity.IsometricData->Position());
}

Grid::Entities Grid::CheckForbiddenZoneEntities(const Entity& entity, Vector2i position) const {
  const EntityMapData& rules = entity.Data->MapData;
  Entities near = Occupants(GetBoundsInRad(entity, position, rules.ForbiddenZoneRadius.value_or(0)));
  std::erase_if(near, [&](const Ptr<Entity>& other) {
    const bool sharesZone =
        rules.ForbiddenZoneId && other->Data->MapData.ForbiddenZoneId == rules.ForbiddenZoneId;
    return other->Id() != entity.Id() && !sharesZone;
  });
  return near;
}

std::vector<Ptr<ObstacleEntity>> Grid::CheckObstaclesUnderBuilding(const Entity& entity,
                                                                   Vector2i position) const {
  std::vector<Ptr<ObstacleEntity>> obstacles;
  for (const Ptr<Entity>& under : Occupants(ArrayCells(entity, position))) {
    if (auto* obstacle = under->As<ObstacleEntity>()) obstacles.push_back(*obstacle);
  }
  return obstacles;
}

Grid::Entities Grid::GetIntersectedEntities(const Entity& entity) const {
  return Occupants(GetBoundsInRad(entity, 0));
}

// --- Neighbours

IntRect Grid::GetBoundsInRad(const Entity& entity, int rad) const {
  return GetBoundsInRad(entity, entity.IsometricData->Position(), rad);
}

IntRect Grid::GetBoundsInRad(const Entity& entity, Vector2i position, int rad) const {
  const IntRect box = Grown(ArrayCells(entity, position), rad);
  return {std::max(box.xmin, 0), std::max(box.ymin, 0), std::min(box.xmax, MAP_SIZE - 1),
          std::min(box.ymax, MAP_SIZE - 1)};
}

bool Grid::HaveRoad(const Entity& entity) const { return HaveRoad(entity, entity.IsometricData->Position()); }

bool Grid::HaveRoad(const Entity& entity, Vector2i position) const {
  return !AllCells(GetBoundsInRad(entity, position, 1), [&](Vector2i cell) {
    const Ref<Entity>& occupant = entityMap[cell];
    return !occupant || !IsDecorOfType(*occupant, DecorType::Road);
  });
}

bool Grid::Joins(const Entity& entity, const IntRect& arrayCells) const {
  return std::ranges::any_of(Occupants(arrayCells), [&](const Ptr<Entity>& other) {
    return !other->IsFlyingToWarehouse &&
           other->Data->MapData.SmartConnectionId == entity.Data->MapData.SmartConnectionId;
  });
}

bool Grid::CheckXRoad(const Entity& entity, bool isLeft) const {
  const Sides sides(ArrayCells(entity, entity.IsometricData->Position()));
  return Joins(entity, isLeft ? sides.left : sides.right);
}

bool Grid::CheckYRoad(const Entity& entity, bool isLeft) const {
  const Sides sides(ArrayCells(entity, entity.IsometricData->Position()));
  return Joins(entity, isLeft ? sides.bottom : sides.top);
}

Grid::Entities Grid::CheckNearestBuildings(const Entity& entity) const {
  const Sides sides(ArrayCells(entity, entity.IsometricData->Position()));
  Entities found;
  for (const IntRect& side : {sides.left, sides.right, sides.bottom, sides.top}) {
    for (const Ptr<Entity>& neighbour : Occupants(side)) AddOnce(found, neighbour);
  }
  return found;
}

std::vector<Ref<DecorEntity>> Grid::GetClosestDecorWithBonus(const SimpleEntity& entity, int rad) const {
  std::vector<Ref<DecorEntity>> found;
  for (const Ptr<Entity>& near : Occupants(GetBoundsInRad(entity, rad))) {
    auto* decor = near->As<DecorEntity>();
    if (decor && decor->GivesBonusTo(entity)) found.push_back(*decor);
  }
  return found;
}

std::vector<Ref<SimpleEntity>> Grid::GetClosestSimpleEntities(const DecorEntity& decorEntity) const {
  const int reach = decorEntity.Data->DecorData->BonusData.value_or(DecorBonusData()).Radius;
  std::vector<Ref<SimpleEntity>> houses;
  for (const Ptr<Entity>& near : Occupants(GetBoundsInRad(decorEntity, reach))) {
    if (auto* house = near->As<SimpleEntity>()) houses.push_back(*house);
  }
  return houses;
}

}  // namespace Ostrel
