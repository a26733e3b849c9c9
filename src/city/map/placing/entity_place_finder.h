#pragma once

#include <array>
#include <optional>

#include "core/geometry/vector2i.h"
#include "platform/object/counted.h"

namespace Ostrel {

class Entity;
class Map;

// Proposes a free place near a cell. Pieces of a road or fence go next to their kind, or on along their row.
class EntityPlaceFinder final : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;
  static constexpr int MAX_RAD_CHECK = 10;

  explicit EntityPlaceFinder(Map& map);

  // The start itself when there is nothing better. A radius of -1 is the usual one. A building that stands
  // idle without a road is offered a place beside one, if any is free in that part of the town.
  Vector2i Search(const Entity& testingEntity, Vector2i start, int maxRadCheck = -1) const;
  // However far that is from there.
  Vector2i NearestFree(const Entity& entity, Vector2i start) const;
  void SetPos(Vector2i pos) { lastPositions = {lastPositions[1], pos}; }  // one more has been placed there

 private:
  using Found = std::optional<Vector2i>;
  Found HasNeighboursOfSameIdInRadius(const Entity& entity, Vector2i start, int splitter) const;
  Found SearchBesideRoad(const Entity& entity, Vector2i start) const;
  template <class Test>
  Found SearchWithRadius(Vector2i start, int rad, Test fits) const;
  Found SearchForSimpleRoads(const Entity& entity, Vector2i start, int rad) const;

  platform::Ref<Map> map;
  std::array<Vector2i, 2> lastPositions;  // the newer one last
};

}  // namespace Ostrel
