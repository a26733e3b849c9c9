/*
 * Keeps, for each cell of the current location, bits that tell which ways lead out of it for
 * walkers and cars. Init opens the unlocked land; after that, events about entities, finished
 * buildings and unlocked expansions set or clear bits through SetPointPath. A way into a place is
 * stored in the cell before it, so a change to an entity mostly writes to its neighbours.
 * Reservations and interactions lie in arrays of the same size and tell who holds or stands on a
 * cell.
 */
#include "city/map/streets/path_map.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/map_db.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "city/map/streets/path_find.h"
#include "city/map/units/ai/path_map_ai.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"
#include "core/time/step_timing.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;
using Vestra::IntRect;
using Vestra::Vector2i;

namespace {

constexpr int kExpansionSide = 12;
constexpr int kCarTileSide = 2;
constexpr int kDoorReach = 4;
constexpr int kBuildingWithoutPaths = 3008;

// Both ends belong to the rectangle: from 0 it reaches to 11.
constexpr IntRect ExpansionAt(Vector2i lowest) {
  return {lowest.x, lowest.y, lowest.x + kExpansionSide - 1, lowest.y + kExpansionSide - 1};
}

// Where one stands so many steps before a place, looking in this direction.
constexpr Vector2i Before(Vector2i cell, int direction, int steps = 1) {
  return cell - DeltaPos[direction] * steps;
}
constexpr IntRect Before(const IntRect& rect, int direction, int steps = 1) {
  const Vector2i shift = Before(Vector2i::zero, direction, steps);
  return rect.Offset(shift.x, shift.y);
}

// The line of cells from which one step in this direction leads into the rectangle.
constexpr IntRect SideBefore(const IntRect& rect, int direction) {
  // Indexed by direction, so the order has to follow the direction numbers: +x, +y, -x, -y.
  const IntRect sides[] = {rect.EdgeY(rect.xmin - 1, 0), rect.EdgeX(rect.ymin - 1, 0),
                           rect.EdgeY(rect.xmax + 1, 0), rect.EdgeX(rect.ymax + 1, 0)};
  return sides[direction];
}

bool IsDecorOfType(const EntityData& data, DecorType type) {
  return data.DecorData && data.DecorData->Type == type;
}

// Turning a building mirrors it, and its door changes sides.
std::optional<PathMap::Door> DoorOf(const Entity& e, const IntRect& rect) {
  const std::optional<EntityDoorData>& door = e.Data->MapData.DoorData;
  if (!door) return {};
  const int offset = static_cast<int>(door->offset);
  // The door faces +y if just one of the two directions is se, and +x otherwise. For a rectangle
  // from (10, 20) to (13, 23) and offset 1, that is cell (11, 23) or cell (13, 21).
  if ((door->dir == Direction::se) != (e.Direction() == Direction::se)) {
    return PathMap::Door{{rect.xmin + offset, rect.ymax}, DIR_YP};
  }
  return PathMap::Door{{rect.xmax, rect.ymin + offset}, DIR_XP};
}

bool IsFinishedBuilding(const Entity& e) {
  const auto* const building = e.As<BuildingEntity>();
  return building && building->IsBuildingFinished();
}

// Once only: unlocking land tells of entities that are there already.
void Enlist(std::vector<Ptr<Entity>>& list, Entity& e, bool add) {
  if (add) {
    Vestra::AddIfNotContained(list, Ptr(e));
  } else {
    std::erase(list, Ptr(e));
  }
}

}  // namespace

// The type is qualified because the member of the same name hides it.
PathMap::PathMap(Map& map) : PathFind(New<Ostrel::PathFind>(*this)), owner(map) {
  map.Grid->OnSetToPointEntity.Add(this, &PathMap::ModEntityPath);
  TheEvents().OnBuildingFinished.Add(this, &PathMap::BuildingFinished);
}

void PathMap::Init(const Grid& grid, PositionLocker customPositionLocker) {
  X_INDENT = grid.X_INDENT;
  path = CellArray<PathValue>(grid.MAP_SIZE);
  pathReservations = CellArray<int>(grid.MAP_SIZE);
  interactions = CellArray<Ref<PathMapAI>>(grid.MAP_SIZE);
  pedestrianRoads_.clear();
  carRoads_.clear();
  buildings_.clear();
  isPositionLocked = customPositionLocker;
  // Needs the indent, the new arrays and the locker from above.
  FillPassability();

  // Init can run again, and without the cut each unlocking would then be handled twice.
  if (unlocks_) unlocks_->Cut();
  unlocks_ = TheExpansions().OnExpansionUnlocked.Add(this, &PathMap::OnExpansionUnlocked);
}

// --- Open ground

bool PathMap::IsLocked(Vector2i cell) const {
  // A pointer to a member function of the map; without one, no cell counts as locked.
  return isPositionLocked && (*owner.*isPositionLocked)(cell.x, cell.y);
}

bool PathMap::IsClosed(Vector2i cell) const {
  const Vector2i pos = cell + Indent();
  // The database is asked with array positions, y before x.
  return TheDataBase().MapDB->CheckPathMapType(owner->CurrentLocation->Id, pos.y, pos.x, PathType::close);
}

bool PathMap::IsOpenPosition(Vector2i cell) const { return !IsLocked(cell) && !IsClosed(cell); }

bool PathMap::IsOpenRect(const IntRect& rect) const {
  return AllCells(rect, [&](Vector2i cell) { return IsOpenPosition(cell); });
}

// Looks at the four neighbours and not at the cell itself: a bit says that the step in that
// direction ends on open ground. Entities play no part here.
Directions PathMap::GetPassability(Vector2i cell) const {
  Directions open = 0;
  for (int direction = 0; direction < kDirections; ++direction) {
    if (IsOpenPosition(cell + DeltaPos[direction])) open |= Only(direction);
  }
  return open;
}

// Nearly all of the array is locked land, and one question settles a whole expansion.
void PathMap::FillPassability() {
  const auto profiler = Vestra::SimpleLogProfiler::Use("PathMap: FillPassability");
  // Rounds down to a multiple of the side, so that the blocks line up with the expansions: an
  // indent of 20 gives -24. Blocks may thus stick out of the array, which OpenWaysInto checks for.
  const int first = -(X_INDENT + kExpansionSide - 1) / kExpansionSide * kExpansionSide;
  const int end = Size() - X_INDENT;
  for (int y = first; y < end; y += kExpansionSide) {
    for (int x = first; x < end; x += kExpansionSide) {
      if (!IsLocked({x, y})) OpenWaysInto(ExpansionAt({x, y}));
    }
  }
}

void PathMap::OpenWaysInto(const IntRect& land) {
  ForEachCell(land, [&](Vector2i cell) {
    if (!path.Contains(cell + Indent()) || IsClosed(cell)) return;
    for (int direction = 0; direction < kDirections; ++direction) {
      // The same bits as in GetPassability, but written from the open cell into the neighbours
      // that lead to it.
      SetPointPath(Before(cell, direction), Flag(PATHVAR_PASSABILITY, Only(direction)), true);
    }
  });
}

void PathMap::OnExpansionUnlocked(int expansionId) {
  const Vector2i lowest = Expansions::GetExpansionPosition(expansionId);
  Log("exp: {}", lowest.ToString());
  // An entity covers several cells but is noted once. It is entered again only after the loop,
  // because the loop opens ways without regard to entities and would undo what they had closed.
  std::vector<Ptr<Entity>> standing;
  ForEachCell(ExpansionAt(lowest), [&](Vector2i cell) {
    if (const Ptr<Entity> entity = owner->Grid->GetEntity(cell)) Vestra::AddIfNotContained(standing, entity);
    SetPointPath(cell, Flag(PATHVAR_PASSABILITY, GetPassability(cell)), true);
  });
  for (const Ptr<Entity>& entity : standing) ModEntityPath(*entity, entity->IsometricData->Position(), true);
}

// --- Entities

void PathMap::BuildingFinished(BuildingEntity& buildingEntity) {
  // Repeats the whole entry, since ModEntityPath leaves out the door while a building is
  // unfinished. Bits that are set already stay as they are.
  ModEntityPath(buildingEntity, buildingEntity.IsometricData->Position(), true);
}

void PathMap::ModEntityPath(Entity& e, Vector2i position, bool add) {
  if (!owner->CurrentLocation || e.Location != owner->CurrentLocation->Id) return;
  const EntityData& data = *e.Data;
  // Uses the position that the caller gives, not the entity's own.
  const IntRect rect = IntRect::EntityRect(e.IsometricData->Size(), position);

  // What is not a road closes the ground under it. A road two cells wide is for cars and still
  // gets a walk around it; any other is a footpath of one cell and ends here.
  if (!IsDecorOfType(data, DecorType::Road)) {
    SetEntityPassability(rect, add);
  } else if (rect.width() == kCarTileSide) {
    AddRoadPath(rect, add);
    Enlist(carRoads_, e, add);
  } else {
    AddPedestrianRoadPath(position, add);
    Enlist(pedestrianRoads_, e, add);
    return;
  }

  if (IsDecorOfType(data, DecorType::Obstacle) || data.Id == kBuildingWithoutPaths) return;
  if (const std::optional<Door> door = DoorOf(e, rect); door && IsFinishedBuilding(e)) {
    AddDoorPath(*door, add);
    Enlist(buildings_, e, add);
  }
  AddPedestrianWalkAroundPath(rect, add);
}

std::optional<PathMap::Door> PathMap::GetEntityDoorPosition(const Entity& e) const {
  const std::optional<Door> door = DoorOf(e, e.IsometricData->Footprint());
  // The door counts only if a pavement leads out through it from its own cell.
  if (!door || !Has((*this)[door->cell + Indent()].Pavements(), door->direction)) return {};
  return door;
}

void PathMap::SetEntityPassability(const IntRect& rect, bool add) {
  for (int direction = 0; direction < kDirections; ++direction) {
    // The shifted rectangle holds every cell from which this step enters the entity, inner ones
    // included: for x from 10 to 11 and +x, these are 9 and 10.
    SetRectPath(Before(rect, direction), Flag(PATHVAR_PASSABILITY, Only(direction)), !add);
  }
}

void PathMap::AddPedestrianRoadPath(Vector2i cell, bool add) {
  for (int direction = 0; direction < kDirections; ++direction) {
    const Directions way = Only(direction);
    // The cell itself gets no ways here, only those that lead to it: a path at (5, 5) gives (4, 5)
    // a way in +x.
    SetPointPath(Before(cell, direction), Flag(PATHVAR_PEDESTRIAN, way), add);
    SetPointPath(Before(cell, direction, kCrossingSteps), Flag(PATHVAR_PEDESTRIAN_REMOTE_PATH, way), add);
  }
}

void PathMap::AddRoadPath(const IntRect& rect, bool add) {
  for (int direction = 0; direction < kDirections; ++direction) {
    const Directions way = Only(direction);
    // Cars move by whole tiles: for a tile on x 10 and 11, the cells 8 and 9 get the way in +x.
    SetRectPath(Before(rect, direction, kCarTileSide), Flag(PATHVAR_CAR, way), add);
    SetRectPath(SideBefore(rect, direction), Flag(PATHVAR_PEDESTRIAN_ROAD_ASIDE, way), add);
  }
}

void PathMap::AddPedestrianWalkAroundPath(const IntRect& rect, bool add) {
  const auto ring = [](Directions ways) { return Flag(PATHVAR_PEDESTRIAN_WALK_AROUND, ways); };
  for (int inward = 0; inward < kDirections; ++inward) {
    // Along a side one may walk both ways, while the step into the entity is blocked.
    const Directions along = Only(Turned(inward, TURN_LEFT)) | Only(Turned(inward, TURN_RIGHT));
    SetRectPath(SideBefore(rect, inward), ring(along) | Flag(PATHVAR_PEDESTRIAN_BLOCK, Only(inward)), add);
  }
  // Each corner joins the two sides next to it, which closes the ring.
  SetPointPath({rect.xmin - 1, rect.ymin - 1}, ring(XP | YP), add);
  SetPointPath({rect.xmin - 1, rect.ymax + 1}, ring(XP | YN), add);
  SetPointPath({rect.xmax + 1, rect.ymax + 1}, ring(XN | YN), add);
  SetPointPath({rect.xmax + 1, rect.ymin - 1}, ring(XN | YP), add);
}

void PathMap::AddDoorPath(const Door& door, bool add) {
  // The door's direction points outwards, so stepping back from inward moves away from the
  // building. For a door at (13, 21) facing +x, the attractor lies on x 14 to 17.
  const int inward = Opposite(door.direction);
  const Directions way = Only(inward);
  SetPointPath(door.cell, kDoorMark, add);
  SetPointPath(Before(door.cell, inward), Flag(PATHVAR_PEDESTRIAN, way), add);
  SetPointPath(Before(door.cell, inward, kCrossingSteps), Flag(PATHVAR_PEDESTRIAN_REMOTE_PATH, way), add);
  for (int steps = 1; steps <= kDoorReach; ++steps) {
    SetPointPath(Before(door.cell, inward, steps), Flag(PATHVAR_PEDESTRIAN_ATTRACTOR, way), add);
  }
}

void PathMap::SetPointPath(Vector2i cell, std::uint32_t flag, bool add) {
  // Callers give map cells; the shift to array cells happens here. Bits are not counted, so adding
  // the same thing twice changes nothing.
  const Vector2i pos = cell + Indent();
  path.Set(pos, {add ? path[pos].bits | flag : path[pos].bits & ~flag});
}

void PathMap::SetRectPath(const IntRect& rect, std::uint32_t flag, bool add) {
  ForEachCell(rect, [&](Vector2i cell) { SetPointPath(cell, flag, add); });
}

// --- Reservations

bool PathMap::TryLockPedestrian(Vector2i first, Vector2i second) {
  // Above zero a reservation counts pedestrians, who may share a cell; below zero it is the id of
  // a car. Both cells are checked before either is changed, so a refusal leaves nothing behind.
  if (GetReservation(first) < 0 || GetReservation(second) < 0) return false;
  for (const Vector2i pos : {first, second}) pathReservations.Set(pos, GetReservation(pos) + 1);
  return true;
}

void PathMap::UnlockPedestrian(Vector2i first, Vector2i second) {
  for (const Vector2i pos : {first, second}) {
    // Only a positive count goes down, so a car's id stays untouched.
    if (GetReservation(pos) > 0) pathReservations.Set(pos, GetReservation(pos) - 1);
  }
}

bool PathMap::TryLockCar(Vector2i pos, int id) {
  // A car needs the cell to itself, and its id has to be negative, or pedestrians would take it
  // for a count of their own.
  if (GetReservation(pos) != 0) return false;
  pathReservations.Set(pos, id);
  return true;
}

void PathMap::UnlockCar(Vector2i pos, int id) {
  if (GetReservation(pos) == id) pathReservations.Set(pos, 0);
}

void PathMap::SetInteraction(Vector2i pos, PathMapAI& ai) { interactions.Set(pos, ai); }

void PathMap::ClearInteraction(Vector2i pos, const PathMapAI& ai) {
  // Another unit may have entered the cell since, and its entry has to stay.
  if (interactions[pos] == &ai) interactions.Set(pos, nullptr);
}

}  // namespace Ostrel
