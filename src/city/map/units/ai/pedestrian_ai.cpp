/*
 * Chooses the steps of pedestrians from the sets of directions in their cell. Decide gathers
 * pavements, ways round entities and crossings as its switches allow, lets a near door narrow
 * them, and hands the chosen direction to Move or MoveCrossRoad. Walking into a door ends in a
 * respawn, often out of another building. A found path runs as a custom behaviour and uses the
 * same two kinds of move.
 */
#include "city/map/units/ai/pedestrian_ai.h"

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/cell_lockers.h"
#include "city/map/units/unit_behaviour_base.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;

void PathMapAIPedestrian::Spawn(bool initial) {
  enterBuildingChance = kUsualEnterChance;
  maxSpeed = RandomFloat(.8f, 1.2f);

  // Picks at random, so a building may come up twice, and one without a usable door costs a try.
  // After four failures a pavement serves instead.
  const int doorsToTry = initial || map->buildings().empty() ? 0 : 4;
  for (int i = 0; i < doorsToTry; ++i) {
    if (TrySpawnFromBuilding(*Vestra::RandomOf(map->buildings()))) return;
  }
  const Ptr<Entity> road = Vestra::RandomOf(map->pedestrianRoads());
  if (!road) return behaviour->Despawn();
  SpawnAtPos(road->IsometricData->Position(), RandomInt(0, kDirections));
}

bool PathMapAIPedestrian::TrySpawnFromBuilding(const Entity& e) {
  const std::optional<PathMap::Door> door = map->GetEntityDoorPosition(e);
  if (door) SpawnAtPos(door->cell, door->direction);
  return door.has_value();
}

// All doors face the eye: towards +x or +y.
bool PathMapAIPedestrian::HasWalkedIn() const { return Here().IsDoor() && Has(XN | YN, moveDirection()); }

UnitProcess PathMapAIPedestrian::Decide(UnitProcess requestStop) {
  if (allowEnteringBuildings && HasWalkedIn()) return Respawn();

  const PathValue here = Here();
  Directions walk = here.Pavements();
  if (allowOffRoadMovement) walk |= here.Unblocked(PATHVAR_PEDESTRIAN_WALK_AROUND);
  Directions allowed = allowCrossingRoad ? walk | here.Crossings() : walk;
  if (allowEnteringBuildings) allowed = here.IsDoor() ? Only(moveDirection()) : DrawnToDoor(allowed);

  const int turn = GetTurnDirection(allowed);
  if (turn == NOWHERE_TO_GO) return Respawn();
  const int direction = Turned(moveDirection(), turn);
  // A direction that is both pavement and crossing is walked as a plain step, without locking
  // lanes.
  if (Has(walk, direction)) return Move(direction, {}, std::move(requestStop));
  return MoveCrossRoad(direction, std::move(requestStop));
}

// Nobody turns back to the door that he is just leaving.
Directions PathMapAIPedestrian::DrawnToDoor(Directions allowed) const {
  // Decide asks this only off a door: on one, the XP bit marks the door itself and is no
  // direction.
  const Directions doors = Here().Doors();
  const bool isTempted = (doors & allowed) != 0 && !Has(doors, Opposite(moveDirection()));
  return isTempted && RandomShare() <= enterBuildingChance ? doors & allowed : allowed;
}

// It waits at the kerb until both lanes are free, and holds them until it is across.
UnitProcess PathMapAIPedestrian::MoveCrossRoad(int direction, UnitProcess requestStop) {
  const Vector2i step = DeltaPos[direction];
  // Taken before the first step changes position(): from (5,5) towards +x the lanes are (6,5) and
  // (7,5), and the third step ends at (8,5). Only the first step needs the locker, as it wins both
  // lanes.
  const auto lanes = New<PedestrianCellLocker>(position() + step, position() + step * 2, *map);
  const Finally release([&] { lanes->Dispose(); });
  co_yield Move(direction, lanes, std::move(requestStop));
  for (int i = 1; i < kCrossingSteps; ++i) co_yield Move(direction);
}

void PathMapAIPedestrian::MoveOnFoundPath(bool respawnAfter, float speedModifier) {
  StartCustomBehaviour(MoveOnPath(map->PathFind->GetPedestrianPath(*this), respawnAfter, speedModifier));
}

UnitProcess PathMapAIPedestrian::MoveOnPath(std::vector<PathStep> path, bool respawnAfter,
                                            float speedModifier) {
  const float usual = std::exchange(maxSpeed, maxSpeed * speedModifier);
  for (const PathStep step : path) {
    UnitProcess move = CheckMove(step);
    // Leaving the loop rather than the process still restores the speed and allows the respawn.
    if (!move) break;
    co_yield std::move(move);
  }
  maxSpeed = usual;
  if (respawnAfter) co_yield Respawn();
}

UnitProcess PathMapAIPedestrian::CheckMove(PathStep step) {
  // Tested just before each step, since the map may have changed after the search.
  if (!Has(step.isCrossing ? Here().Crossings() : Here().Pavements(), step.direction)) return {};
  return step.isCrossing ? MoveCrossRoad(step.direction) : Move(step.direction);
}

}  // namespace Ostrel
