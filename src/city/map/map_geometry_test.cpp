/*
 * Pins down the arithmetic of the map with fixed numbers: pixels and cells, drawing order, the ids
 * of expansions, scrolling at the edge, outlines and the cells behind an obstacle. The functions
 * are called directly, without a map or a scene.
 */
#include <doctest/doctest.h>

#include "city/map/edit_mode/entity_placement_util.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/input_manager.h"
#include "city/map/input/select_directors.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "platform/text/texts.h"

using namespace platform;
using namespace Ostrel;
using Vestra::Vector2i;

TEST_CASE("map: a pixel belongs to the cell that hangs above it, also left of the origin") {
  // The two points lie half a pixel to either side of the origin. Rounding toward zero would put
  // both into (0, 0), so the second check holds only if cells are rounded down.
  CHECK(MapUtils::MakeIsometricFromPixels({0, -.5f}) == Vector2i(0, 0));
  CHECK(MapUtils::MakeIsometricFromPixels({0, .5f}) == Vector2i(-1, -1));
  CHECK(MapUtils::MakeFloatIsometricFromPixels(MapUtils::MakePixelsFromIsometric({-7, 129}).XY()) ==
        Vector2(-7, 129));
  CHECK(MapUtils::GetPixelsDeltaByAxis({0, -48}, AxisToMove::none) == Vector3(48, -24));  // a tie goes to x
}

TEST_CASE("map: what stands lower is drawn later, within the layer of its band") {
  using namespace MapSortingData;
  // The y of 39 and 40 lie on either side of a border between bands. A location with no bands of
  // its own gets A1, however far away the cell is.
  CHECK(GetOrder({200, 39}, "def") == SortingLayers::A2);
  CHECK(GetOrder({50, 40}, "def") == SortingLayers::B1);
  CHECK(GetOrder({50, 1000}, "def") == SortingLayers::C1);
  CHECK(GetOrder({999, 999}, "elsewhere") == SortingLayers::A1);
  CHECK(GetSortingOrder({0, 0}, {1, 1}, Direction::sw) == -32527);
  CHECK(GetSortingOrder({0, 0}, {1, 1}, Direction::se) == -32528);
}

TEST_CASE("map: the spiral of expansions leads from ids to cells and back") {
  CHECK(Expansions::GetExpansionPosition(2) == Vector2i(0, -12));
  CHECK(Expansions::GetExpansionPosition(5) == Vector2i(-12, 0));
  CHECK(Expansions::GetExpansionIdByPosition({-1, -1}, "valley") == 30013);
  CHECK(Expansions::GetLocation(10001) == "winter");
  CHECK(Expansions::GetLocation(50001) == "def");
  int astray = 0;
  for (int id = 1; id < Expansions::EXPANSIONS_LIMIT_PER_LOCATION; ++id) {
    // The corner plus (11, 11) is the far end of an expansion: id 2 starts at (0, -12), and (11,
    // -1) must still lead back to 2. Misses are counted, so one check covers the whole range of
    // ids.
    astray += Expansions::GetExpansionIdByPosition(Expansions::GetExpansionPosition(id) + Vector2i(11, 11),
                                                   "def") != id;
  }
  CHECK(astray == 0);
}

TEST_CASE("map: the nearer the edge, the faster the camera follows what is dragged") {
  CHECK(InputManager::EdgeScroll({.5f, .5f}, 1) == Vector2::Zero);
  // The same distance of a tenth gives 1000 at the low end of x and 2000 at the high end of y, so
  // the ends and axes must not be mixed up. Approx is needed because .1f has no exact value.
  CHECK(InputManager::EdgeScroll({.1f, .5f}, 1).x == doctest::Approx(-1000));
  CHECK(InputManager::EdgeScroll({.99f, .5f}, 1).x == doctest::Approx(2500));
  CHECK(InputManager::EdgeScroll({.1f, .9f}, 1).y == doctest::Approx(2000));
}

TEST_CASE("map: the outline of a footprint is open toward its neighbours") {
  const auto pointsOfLines = [](const PlacementData& neighbours) {
    return Joined(EntityPlacementUtil::CreateOutline({1, 1}, neighbours), " ",
                  [](const auto& line) { return std::to_string(line.size()); });
  };
  // A closed outline has four edges and repeats its first point, hence 5. A right neighbour
  // removes one edge and leaves lines of two edges and one, hence 3 and 2 points.
  CHECK(pointsOfLines({}) == "5");
  CHECK(pointsOfLines({.HasRightNeighbour = true}) == "3 2");
  // With left and top neighbours a second line of 3 points remains. It disappears once the cell on
  // the diagonal between them is taken too.
  CHECK(pointsOfLines({.HasLeftNeighbour = true, .HasTopNeighbour = true}) == "3 3");
  CHECK(pointsOfLines({.HasLeftTopNeighbour = true, .HasLeftNeighbour = true, .HasTopNeighbour = true}) ==
        "3");
}

TEST_CASE("map: an expedition also offers the obstacles behind the tapped one") {
  // With an offset of 2, both coordinates run from 8 to 12. Of those 25 cells, the 15 whose x + y
  // is at most 20 lie behind or level; without the footprint's own cell 14 are left. The order,
  // row by row, is part of the check.
  CHECK(Joined(MultipleSelectDirector::CellsAround({10, 10, 10, 10}), " ", [](Vector2i cell) {
          return Format("{},{}", cell.x, cell.y);
        }) == "8,8 9,8 10,8 11,8 12,8 8,9 9,9 10,9 11,9 8,10 9,10 8,11 9,11 8,12");
}
