/*
 * Checks the texts for directions and for one sorting layer.
 */
#include "city/entities/direction.h"

#include <doctest/doctest.h>

#include "city/map/sorting_layers.h"
#include "core/constants/city_game.h"

using namespace Ostrel;

TEST_CASE("directions and layers have the texts of the pictures") {
  // none gives "se" without the underscore but "none" with it, so both are pinned down.
  CHECK(Consts::GetDirection(Direction::none) == "se");
  CHECK(Consts::GetDirection(Direction::sw) == "sw");
  CHECK(Consts::GetDirection_(Direction::none) == "none");
  CHECK(Consts::GetDirection_(Direction::nw) == "_nw");
  CHECK(Consts::GetSortingLayerName(SortingLayers::WorldCanvas) == "WorldCanvas");
}
