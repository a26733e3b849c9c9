#include "city/map/placing/entity_place_finder.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/placing/isometric_data_kinds.h"
#include "city/map/map.h"

namespace Ostrel {

using Vestra::Vector2i;

namespace {

constexpr Vector2i kAroundRing[] = {Vector2i::right, Vector2i::down, Vector2i::left, Vector2i::up};
constexpr Vector2i kAlongAxes[] = {Vector2i::right, Vector2i::up, Vector2i::left, Vector2i::down};

// Walks the square at so many steps around the middle.
template <class Test>
std::optional<Vector2i> FindOnRing(Vector2i middle, int steps, int stride, Test fits) {
  Vector2i cell = middle + Vector2i(-steps, steps) * stride;
  for (const Vector2i direction : kAroundRing) {
    for (int i = 0; i < 2 * steps; ++i) {
      if (fits(cell += direction * stride)) return cell;
    }
  }
  return {};
}

}  // namespace

EntityPlaceFinder::EntityPlaceFinder(Map& map) : map(map) {}

Vector2i EntityPlaceFinder::Search(const Entity& testingEntity, Vector2i start, int maxRadCheck) const {
  const bool connected = testingEntity.Data->MapData.SmartConnectionId.has_value();
  const bool isStreet = dynamic_cast<const RoadIsometricData*>(testingEntity.IsometricData.Get());
  const int stride = connected && isStreet ? 2 : 1;
  if (connected) {
    if (const Found cell = HasNeighboursOfSameIdInRadius(testingEntity, start, stride)) return *cell;
  }
  if (testingEntity.Data->MapData.NeedRoad) {
    if (const Found cell = SearchBesideRoad(testingEntity, start)) return *cell;
  }
  const auto fits = [&](Vector2i cell) { return map->CanBePlacedHere(testingEntity, cell); };
  if (fits(start)) return start;
  const int steps = (maxRadCheck == -1 ? MAX_RAD_CHECK : maxRadCheck) / stride;
  for (int step = 1; step < steps; ++step) {
    const Found cell = connected ? SearchForSimpleRoads(testingEntity, start, step * stride)
                                 : SearchWithRadius(start, step, fits);
    if (cell) return *cell;
  }
  return start;
}

Vector2i EntityPlaceFinder::NearestFree(const Entity& entity, Vector2i start) const {
  constexpr int kAcrossTheMap = 200;
  const auto fits = [&](Vector2i cell) { return map->CanBePlacedHere(entity, cell); };
  for (int steps = 1; steps < kAcrossTheMap; ++steps) {
    if (const Found cell = SearchWithRadius(start, steps, fits)) return *cell;
  }
  return start;
}

EntityPlaceFinder::Found EntityPlaceFinder::HasNeighboursOfSameIdInRadius(const Entity& entity,
                                                                          Vector2i start,
                                                                          int splitter) const {
  const auto isBesideItsKind = [&](Vector2i cell) {
    return map->CanBePlacedHere(entity, cell) && std::ranges::any_of(kAroundRing, [&](Vector2i direction) {
             const auto neighbour = map->Grid->GetEntityInCoords(cell + direction * splitter);
             return neighbour && neighbour->Id() == entity.Id();
           });
  };
  for (int steps = 1; steps < MAX_RAD_CHECK / splitter; ++steps) {
    if (const Found cell = FindOnRing(start, steps, splitter, isBesideItsKind)) return cell;
  }
  return {};
}

// A longer way than for other places: without a road the building would stand idle.
EntityPlaceFinder::Found EntityPlaceFinder::SearchBesideRoad(const Entity& entity, Vector2i start) const {
  constexpr int kAcrossTown = 40;
  const auto fits = [&](Vector2i cell) {
    return map->Grid->HaveRoad(entity, cell) && map->CanBePlacedHere(entity, cell);
  };
  if (fits(start)) return start;
  for (int rad = 1; rad < kAcrossTown; ++rad) {
    if (const Found cell = SearchWithRadius(start, rad, fits)) return cell;
  }
  return {};
}

template <class Test>
EntityPlaceFinder::Found EntityPlaceFinder::SearchWithRadius(Vector2i start, int rad, Test fits) const {
  for (const Vector2i direction : kAlongAxes) {
    if (fits(start + direction * rad)) return start + direction * rad;
  }
  return FindOnRing(start, rad, 1, fits);
}

EntityPlaceFinder::Found EntityPlaceFinder::SearchForSimpleRoads(const Entity& entity, Vector2i start,
                                                                 int rad) const {
  constexpr int kLongestStep = 3;
  const Vector2i step = lastPositions[1] - lastPositions[0];
  const bool isRow = step != Vector2i::zero && std::max(std::abs(step.x), std::abs(step.y)) <= kLongestStep;
  if (isRow && map->CanBePlacedHere(entity, start + step)) return start + step;
  for (const Vector2i direction : kAroundRing) {
    if (map->CanBePlacedHere(entity, start + direction * rad)) return start + direction * rad;
  }
  return {};
}

}  // namespace Ostrel
