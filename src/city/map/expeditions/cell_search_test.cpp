/*
 * Checks FindRoute on arrays of 3 by 3, once with a detour and once without a way.
 */
#include "city/map/expeditions/cell_search.h"

#include <doctest/doctest.h>

namespace Ostrel {
namespace {

using Vestra::Vector2i;

TEST_CASE("a route goes round a wall, and into a goal that is not passable") {
  // Free are the column x = 0 and the row y = 2, so (2, 1) can be entered only from (2, 2).
  const auto isFree = [](Vector2i cell) { return cell.x == 0 || cell.y == 2; };
  const CellList route = FindRoute({{0, 0}}, 3, [](Vector2i cell) { return cell == Vector2i(2, 1); }, isFree);
  CHECK(route == CellList{{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {2, 1}});
}

TEST_CASE("no route leaves the array or crosses a wall") {
  const auto isLeft = [](Vector2i cell) { return cell.x != 1; };
  CHECK(FindRoute({{0, 0}}, 3, [](Vector2i cell) { return cell.x == 2; }, isLeft).empty());
}

}  // namespace
}  // namespace Ostrel
