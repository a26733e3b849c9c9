/*
 * Drives cars over the road tiles and lets the UFO leave them. Spawn puts a car on the cell where
 * a lane enters a tile. Decide then picks a turn from the directions open there, and
 * PerformManuever runs the steps listed for it, each waiting for its cell through the car's one
 * locker. The UFO replaces only the decision, weighing roads against open ground.
 */
#include "city/map/units/ai/car_ai.h"

#include <cmath>

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/cell_lockers.h"
#include "city/map/units/unit_behaviour_base.h"
#include "core/collections/sequences.h"
#include "platform/loop/frame.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;
using Vestra::Vector2i;

namespace {

// From the cell of a road tile to where the lane of each direction enters it.
constexpr Vector2i spawnShift[kDirections] = {{-1, 0}, {-1, -1}, {0, -1}, {0, 0}};

constexpr float teleportChance = .05f;
constexpr double teleportPause = 5;

// How much the UFO likes a turn.
constexpr int WeightOf(int turn) {
  constexpr int weights[] = {4, 3, 1, 3};
  return turn == NOWHERE_TO_GO ? -1 : weights[turn];
}

}  // namespace

PathMapAICar::PathMapAICar() : locker(New<CarCellLocker>(*map)) {}

void PathMapAICar::Destroy() {
  PathMapAI::Destroy();
  // CarCellLocker has no destructor that frees its cells; without this call they would stay
  // reserved after the car is gone.
  locker->Dispose();
}

void PathMapAICar::Spawn(bool) {
  maxSpeed = RandomFloat(1.5f, 1.9f);
  currentTurn = MOVE_FORWARD;
  // A respawn comes here too, and the cells held at the old place must not stay reserved.
  locker->Dispose();
  const Ptr<Entity> road = Vestra::RandomOf(map->carRoads());
  if (!road) return behaviour->Despawn();
  const int direction = RandomInt(0, kDirections);
  SpawnAtPos(road->IsometricData->Position() + spawnShift[direction], direction);
}

UnitProcess PathMapAICar::Decide(UnitProcess requestStop) {
  const int turn = GetTurnDirection(Here().Of(PATHVAR_CAR));
  return turn == NOWHERE_TO_GO ? Respawn() : PerformManuever(ManueverOf(turn), std::move(requestStop));
}

// From (0,0) heading +x, with +y to the right, a right turn ends at (0,1) and forward at (2,0).
// Left runs over (1,0) and (1,-1) to (1,-2), back over (1,0), (1,-1) and (0,-1) to (-1,-1). Each
// end is where the right lane enters the next tile.
PathMapAICar::Manuever PathMapAICar::ManueverOf(int turn) {
  static constexpr int forward[] = {MOVE_FORWARD, MOVE_FORWARD}, right[] = {TURN_RIGHT},
                       back[] = {MOVE_FORWARD, TURN_LEFT, TURN_LEFT, MOVE_FORWARD},
                       left[] = {MOVE_FORWARD, TURN_LEFT, MOVE_FORWARD};
  static constexpr Manuever manuevers[] = {forward, right, back, left};
  return manuevers[turn];
}

UnitProcess PathMapAICar::PerformManuever(Manuever manuever, UnitProcess requestStop) {
  for (const int turn : manuever) {
    currentTurn = turn;
    co_yield Move(Turned(moveDirection(), turn), locker, std::exchange(requestStop, {}));
  }
  currentTurn = MOVE_FORWARD;
}

float PathMapAICar::GetDirectionAnim(int direction) {
  return float(Turned(direction, -DIR_YP)) / kDirections;
}

PathMapAI::PrecisePosition PathMapAICar::GetPrecisePosition() const {
  const Vector2 middle = position().ToVector2() + map->CenterShift();
  const Vector2 out = DeltaPos[moveDirection()].ToVector2();
  if (currentTurn == MOVE_FORWARD) {
    return {middle + out * (moveProgress - .5f), customAnim ? 0 : GetDirectionAnim(moveDirection())};
  }

  const int entered = Turned(moveDirection(), -currentTurn);
  const Vector2 in = DeltaPos[entered].ToVector2();
  // The centre of the quarter circle. Progress 0 gives middle - in / 2, the border it came
  // through, and progress 1 gives middle + out / 2, so bends join straight steps without a jump.
  const Vector2 corner = middle + (out - in) / 2;
  const float angle = moveProgress * kPi / 2;
  const float swing = moveProgress / kDirections * (currentTurn == TURN_RIGHT ? 1 : -1);
  return {corner + (in * std::sin(angle) - out * std::cos(angle)) / 2,
          customAnim ? 0 : Repeat(GetDirectionAnim(entered) + swing, 1)};
}

// --- The UFO

UnitProcess PathMapAIUfoCar::Decide(UnitProcess requestStop) {
  if (RandomShare() < teleportChance && GameTime() - lastRespawnTime > teleportPause) return Teleport();

  int turn = GetTurn(Here(), GetManueverDirection(position()) & ~GetLockedDirection());
  if (turn == NOWHERE_TO_GO) turn = GetTurn(Here(), XY);
  return turn == NOWHERE_TO_GO ? Teleport() : PerformManuever(ManueverOf(turn), std::move(requestStop));
}

UnitProcess PathMapAIUfoCar::Teleport() {
  lastRespawnTime = GameTime();
  return Respawn();
}

// Roads have a small lead over open ground.
int PathMapAIUfoCar::GetTurn(PathValue path, Directions mask) {
  const int onRoad = GetTurnDirection(mask & path.Of(PATHVAR_CAR));
  const int offRoad = GetTurnDirection(mask & path.Of(PATHVAR_PASSABILITY));
  // Straight on over open ground against a right turn on the road gives 3 + 1 - 4 = 0, and chance
  // decides. With no way at all the lead is 1, and onRoad passes on NOWHERE_TO_GO.
  const int lead = WeightOf(onRoad) + 1 - WeightOf(offRoad);
  return lead < 0 || (lead == 0 && RandomShare() > .5f) ? offRoad : onRoad;
}

Directions PathMapAIUfoCar::GetLockedDirection() const {
  Directions locked = 0;
  for (int direction = 0; direction < kDirections; ++direction) {
    // The cell it has just left is still held by its own locker, so the way back counts as locked
    // too.
    if (locker->IsLocked(position() + DeltaPos[direction])) locked |= Only(direction);
  }
  return locked;
}

unsigned PathMapAIUfoCar::GetManueverDirection(Vector2i pos) const {
  unsigned feasible = 0;
  for (const int turn : {MOVE_FORWARD, TURN_RIGHT, TURN_BACK, TURN_LEFT}) {
    if (!IsLockedManuever(pos, ManueverOf(turn))) feasible |= 1u << turn;
  }
  return feasible;
}

// Walks the steps in thought: each must leave its cell over open ground, and the last cell needs
// some way onward.
bool PathMapAIUfoCar::IsLockedManuever(Vector2i pos, Manuever manuever) const {
  int direction = moveDirection();
  for (const int turn : manuever) {
    direction = Turned(direction, turn);
    if (!Has((*map)[pos].Of(PATHVAR_PASSABILITY), direction)) return true;
    pos += DeltaPos[direction];
  }
  return (*map)[pos].Of(PATHVAR_PASSABILITY) == 0;
}

}  // namespace Ostrel
