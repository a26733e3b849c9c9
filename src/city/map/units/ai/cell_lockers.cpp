/*
 * Keeps each unit's reservations in the path map in step with its moves: a step asks Lock until it
 * succeeds, and Dispose gives the cells back.
 */
#include "city/map/units/ai/cell_lockers.h"

#include "city/map/streets/path_map.h"

namespace Ostrel {

using Vestra::Vector2i;

ICellLocker::ICellLocker(PathMap& map) : map(map) {}

bool ICellLocker::IsLocked(Vector2i pos) const { return map->GetReservation(pos) != 0; }

bool CarCellLocker::Lock(Vector2i pos) {
  // The new cell is won before the oldest is freed, so a refusal changes nothing. After A, B and
  // C, the car holds B and C.
  if (!map->TryLockCar(pos, PathMap::kHeldByCar)) return false;
  map->UnlockCar(pos2, PathMap::kHeldByCar);
  pos2 = std::exchange(pos1, pos);
  return true;
}

void CarCellLocker::Dispose() {
  map->UnlockCar(std::exchange(pos1, Vector2i::invalid), PathMap::kHeldByCar);
  map->UnlockCar(std::exchange(pos2, Vector2i::invalid), PathMap::kHeldByCar);
}

bool PedestrianCellLocker::Lock(Vector2i) {
  if (!locked) locked = map->TryLockPedestrian(pos1, pos2);
  return locked;
}

void PedestrianCellLocker::Dispose() {
  // Reservations count pedestrians, so a second call, as from the destructor, must not release
  // again.
  if (std::exchange(locked, false)) map->UnlockPedestrian(pos1, pos2);
}

bool GodzillaCellLocker::Lock(Vector2i pos) {
  Dispose();
  // The result is ignored, as the monster walks on even into a cell that others hold.
  map->TryLockCar(pos, PathMap::kHeldByMonster);
  locked = pos;
  return true;
}

bool GodzillaCellLocker::IsLocked(Vector2i pos) const {
  return map->GetReservation(pos) == PathMap::kHeldByMonster;
}

void GodzillaCellLocker::Dispose() {
  map->UnlockCar(std::exchange(locked, Vector2i::invalid), PathMap::kHeldByMonster);
}

}  // namespace Ostrel
