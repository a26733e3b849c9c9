/*
 * Checks outlines against a square ring from 0 to 10 whose hole runs from 3 to 7. The points and
 * shapes are chosen for the borders: edges, corners, the hole and bounds that overlap without
 * contact.
 */
#include "platform/shapes/outline.h"

#include <doctest/doctest.h>

using namespace platform;

namespace {

Path Box(float x, float y, float size) {
  return {{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}};
}

}  // namespace

TEST_CASE("what an outline contains") {
  const Outline ring({Box(0, 0, 10), Box(3, 3, 4)});
  const struct {
    Vector2 point;
    bool inside;
  } cases[] = {{{1, 1}, true}, {{5, 5}, false},  {{8, 5}, true}, {{-1, 5}, false}, {{11, 5}, false},
               {{0, 5}, true}, {{10, 10}, true}, {{3, 5}, true}, {{5, 12}, false}};
  for (const auto& [point, inside] : cases) {
    CAPTURE(point.x);
    CAPTURE(point.y);
    CHECK(ring.Contains(point) == inside);
  }
  CHECK_FALSE(Outline().Contains({0, 0}));
}

TEST_CASE("outlines that touch") {
  const Outline ring({Box(0, 0, 10), Box(3, 3, 4)});
  const struct {
    const char* name;
    Path other;
    bool touches;
  } cases[] = {{"crossing", Box(8, 8, 10), true},
               {"in the hole", Box(4, 4, 1), false},
               {"in the ring", Box(1, 1, 1), true},
               {"around it", Box(-5, -5, 30), true},
               {"a common corner", Box(10, 10, 5), true},
               {"beside it", Box(10.1f, 0, 5), false},
               {"near, with crossing bounds", {{9, 12}, {12, 9}, {12, 12}}, false}};
  // The last shape has a slanted side where x + y = 21, while the ring's nearest corner gives 20.
  // Each pair is asked both ways, since the answer must not depend on the order.
  for (const auto& [name, other, touches] : cases) {
    CAPTURE(name);
    CHECK(ring.Touches(Outline({other})) == touches);
    CHECK(Outline({other}).Touches(ring) == touches);
  }
}
