/*
 * Compares the lists of near cells with recorded orders, each cell written as its column digit and
 * row digit, so 24 is column 2, row 4.
 */
#include "merge/board/coord.h"

#include <doctest/doctest.h>

#include "platform/text/format.h"
#include "platform/text/texts.h"

using namespace Vestra;

TEST_CASE("new items land around a cell in an order that never changes") {
  // Near1x1 has eight cells at most and keeps its row-by-row order within the ring. Near3x3 around
  // the same cell has more than 16, goes through the partition, and so begins differently.
  const struct {
    Coord::Cells cells;
    std::string_view begin;
  } cases[] = {{Coord{3, 4}.GetNearAll(),
                "24 23 33 43 44 35 45 25 16 13 15 54 26 14 36 46 56 55 52 53 32 22 12 42 62 27 17 07 66 06 "
                "65 67 01 11 31 21 64 "
                "03 02 37 63 05 47 04 61 57 51 41 18 38 48 08 28 00 60 50 40 30 20 10 58 68"},
               {Coord{0, 0}.GetNearAll(), "10 01 11 20 22 12 21 02 23 32 33 31 13 30 03 04"},
               {Coord{6, 8}.GetNearAll(), "58 67 57 46 56 66 48 47"},
               {Coord{3, 4}.GetNear3x3(), "24 25 44 43 33 23 35 45"},
               {Coord{3, 4}.GetNear1x1(), "23 33 43 24 44 25 35 45"},
               {Coord{6, 8}.GetNearHorizontalAndVertical(), "67 58"}};
  for (const auto& [cells, begin] : cases) {
    const std::string all =
        platform::Joined(cells, " ", [](Coord cell) { return platform::Format("{}{}", cell.x, cell.y); });
    // Only the beginning is compared; a recorded order may stop before its list does.
    CHECK(all.substr(0, begin.size()) == begin);
  }
}
