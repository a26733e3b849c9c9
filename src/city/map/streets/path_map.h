#pragma once

#include <optional>
#include <vector>

#include "city/map/grid/cell_array.h"
#include "city/map/streets/path_value.h"
#include "platform/object/counted.h"

namespace Ostrel {

class BuildingEntity;
class Entity;
class Grid;
class Map;
class PathFind;
class PathMapAI;

// Tells the units of the shown location where they may go, and keeps them out of each other's way. It follows
// the grid by itself.
//
// Entities and the operations that write paths speak of map cells; units and all that they ask speak of array
// cells, which are map cells plus the indent.
class PathMap final : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;
  using IntRect = Vestra::IntRect;
  // Whether the land of a map cell is locked; the same for all cells of an expansion.
  using PositionLocker = bool (Map::*)(int x, int y) const;

  // Who holds a cell. A positive reservation counts the pedestrians who cross the road there.
  static constexpr int kHeldByCar = -1, kHeldByMonster = -2;

  struct Door {
    Vector2i cell;  // of the map
    int direction;  // in which one leaves through it
  };

  explicit PathMap(Map& map);

  // At every load, before the entities are placed. Without a locker all land is open.
  void Init(const Grid& grid, PositionLocker customPositionLocker);

  platform::Ptr<Ostrel::PathFind> PathFind;

  // Where units appear.
  const std::vector<platform::Ptr<Entity>>& pedestrianRoads() const { return pedestrianRoads_; }
  const std::vector<platform::Ptr<Entity>>& carRoads() const { return carRoads_; }
  const std::vector<platform::Ptr<Entity>>& buildings() const { return buildings_; }  // finished, with a door
  // None unless a pavement lies in front of it.
  std::optional<Door> GetEntityDoorPosition(const Entity& e) const;

  int Size() const { return path.Side(); }
  Vector2i Indent() const { return {X_INDENT, X_INDENT}; }
  // From an array cell to the middle of its map cell.
  platform::Vector2 CenterShift() const { return platform::Vector2(.5f, .5f) - Indent().ToVector2(); }

  // --- Paths. Flags are not counted: what is taken away clears also those that a neighbour has set.
  Streets::PathValue operator[](Vector2i pos) const { return path[pos]; }
  void ModEntityPath(Entity& e, Vector2i position, bool add);
  void AddRoadPath(const IntRect& rect, bool add);
  void AddPedestrianRoadPath(Vector2i cell, bool add);
  void AddPedestrianWalkAroundPath(const IntRect& rect, bool add);
  void SetPointPath(Vector2i cell, std::uint32_t flag, bool add);
  void SetRectPath(const IntRect& rect, std::uint32_t flag, bool add);
  bool IsOpenPosition(Vector2i cell) const;
  bool IsOpenRect(const IntRect& rect) const;

  // --- Reservations
  int GetReservation(Vector2i pos) const { return pathReservations[pos]; }
  bool TryLockPedestrian(Vector2i first, Vector2i second);  // both or none
  void UnlockPedestrian(Vector2i first, Vector2i second);
  bool TryLockCar(Vector2i pos, int id);
  void UnlockCar(Vector2i pos, int id);

  // --- Whose step ends in a cell
  platform::Ref<PathMapAI> GetInteraction(Vector2i pos) const { return interactions[pos]; }
  void SetInteraction(Vector2i pos, PathMapAI& ai);
  void ClearInteraction(Vector2i pos, const PathMapAI& ai);  // unless another has come since

 private:
  void BuildingFinished(BuildingEntity& buildingEntity);
  void OnExpansionUnlocked(int expansionId);

  void FillPassability();
  void OpenWaysInto(const IntRect& land);
  Streets::Directions GetPassability(Vector2i cell) const;
  void SetEntityPassability(const IntRect& rect, bool add);
  void AddDoorPath(const Door& door, bool add);
  bool IsLocked(Vector2i cell) const;
  bool IsClosed(Vector2i cell) const;

  platform::Ref<Map> owner;
  PositionLocker isPositionLocked = nullptr;
  int X_INDENT = 0;
  CellArray<Streets::PathValue> path;
  CellArray<int> pathReservations;
  CellArray<platform::Ref<PathMapAI>> interactions;
  std::vector<platform::Ptr<Entity>> pedestrianRoads_, carRoads_, buildings_;
  platform::Ptr<platform::Tie> unlocks_;
};

}  // namespace Ostrel
