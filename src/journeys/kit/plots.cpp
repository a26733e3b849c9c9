/*
 * Searches the map for ground to build on. PlaceFor looks for a cell near an entity where a house
 * may go, StandsWell judges the place where a held one is now, and StripForStreet finds where a
 * street is best made longer. They share the tests for being beside a street, for blocking its end
 * and for free ground, and they only read the map.
 */
#include "journeys/kit/plots.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"

namespace Journeys {

using namespace Ostrel;
using Vestra::Vector2i;

namespace {

// Looks at the footprint and one cell around it, corners included, so a street that touches only
// diagonally counts too.
bool IsBesideStreet(const Entity& entity, Vector2i cell) {
  const Vestra::IntRect own = Vestra::IntRect::EntityRect(entity.IsometricData->Size(), cell);
  for (int x = own.xmin - 1; x <= own.xmax + 1; ++x) {
    for (int y = own.ymin - 1; y <= own.ymax + 1; ++y) {
      const auto neighbour = TheMap().Grid->GetEntity(Vector2i{x, y});
      if (neighbour && neighbour->Data->DecorData && neighbour->Data->DecorData->Type == DecorType::Road)
        return true;
    }
  }
  return false;
}

std::vector<Vector2i> Streets() {
  std::vector<Vector2i> cells;
  for (const auto& entity : OwnCity().EntitiesOnCurLoc()) {
    if (entity->Id() == pavement && !entity->Stored()) cells.push_back(entity->IsometricData->Position());
  }
  return cells;
}
constexpr Vector2i ways[] = {Vector2i::up, Vector2i::down, Vector2i::left, Vector2i::right};

bool IsFree(Vector2i cell) {
  return !TheMap().IsTileLocked(cell.x, cell.y) && !TheMap().Grid->GetEntity(cell);
}

// Who builds at the end of a street can never make it longer.
bool BlocksStreet(const Entity& entity, Vector2i cell) {
  // Two pavement cells in a row that lead straight at the house mean a street's end: a house on
  // (5, 5) blocks one on (6, 5) and (7, 5). A street that runs past has no second cell in that
  // direction, so it is not blocked.
  const Vestra::IntRect own = Vestra::IntRect::EntityRect(entity.IsometricData->Size(), cell);
  const auto isStreet = [](Vector2i at) {
    const auto there = TheMap().Grid->GetEntity(at);
    return there && there->Id() == pavement;
  };
  for (int x = own.xmin; x <= own.xmax; ++x) {
    for (int y = own.ymin; y <= own.ymax; ++y) {
      for (const Vector2i way : ways) {
        if (isStreet(Vector2i(x, y) + way) && isStreet(Vector2i(x, y) + way * 2)) return true;
      }
    }
  }
  return false;
}

}  // namespace

bool StandsWell(const Entity& held) {
  const Vector2i cell = held.IsometricData->Position();
  return held.IsometricData->CanBePlaced() &&
         (!held.Data->MapData.NeedRoad || (IsBesideStreet(held, cell) && !BlocksStreet(held, cell)));
}

std::optional<Vector2i> PlaceFor(const Entity& entity) {
  constexpr int farthest = 30;
  const Vector2i here = entity.IsometricData->Position();
  std::optional<Vector2i> best;
  for (int x = here.x - farthest; x <= here.x + farthest; ++x) {
    for (int y = here.y - farthest; y <= here.y + farthest; ++y) {
      const Vector2i cell{x, y};
      // The cheap test comes first and spares the map checks for cells that are no nearer. At
      // equal distance the earlier cell stays.
      if (best && Vector2i::Distance(here, cell) >= Vector2i::Distance(here, *best)) continue;
      if (TheMap().CanBePlacedHere(entity, cell) &&
          (!entity.Data->MapData.NeedRoad || IsBesideStreet(entity, cell)) && !BlocksStreet(entity, cell) &&
          TheMap().GetObstaclesUnderBuilding(entity, cell).empty())
        best = cell;
    }
  }
  return best;
}

Strip StripForStreet(const std::vector<Vector2i>& hopeless) {
  constexpr int longest = 6, deepestHouse = 3;  // as far as he sees
  Strip best;
  for (const Vector2i street : Streets()) {
    for (const Vector2i way : ways) {
      if (std::ranges::count(hopeless, street + way)) continue;
      const Vector2i aside{way.y, way.x};
      // The end starts on the street itself and moves up to 6 cells while the next is free. Each
      // step counts the free cells among 7, the strip's own and 3 on either side, so the room is
      // at most 42. A way blocked at once keeps 0 and never wins; if all are, the result has room
      // 0.
      Strip strip{street + way, street, 0};
      for (int steps = 0; steps < longest && IsFree(strip.end + way); ++steps) {
        strip.end += way;
        for (int depth = -deepestHouse; depth <= deepestHouse; ++depth)
          strip.room += IsFree(strip.end + aside * depth);
      }
      if (strip.room > best.room) best = strip;
    }
  }
  return best;
}

}  // namespace Journeys
