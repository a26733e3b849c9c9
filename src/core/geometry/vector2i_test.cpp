/*
 * Pins down the edge cases of cell arithmetic, conversion, hashing and rectangles, where wrapping
 * and rounding decide the result.
 */
#include "core/geometry/vector2i.h"

#include <doctest/doctest.h>

#include "platform/data/json.h"

using namespace Vestra;

TEST_CASE("cells are reckoned in whole numbers that wrap around") {
  CHECK(Vector2i(7, -7) / 2 == Vector2i(3, -3));
  CHECK(Vector2i(7, -7) / 0 == Vector2i::zero);
  CHECK(Vector2i(platform::Vector2(2.9f, -2.9f)) == Vector2i(2, -2));
  CHECK(Vector2i::invalid - Vector2i::one == Vector2i(INT32_MAX, INT32_MAX));
  CHECK(-Vector2i::invalid == Vector2i::invalid);
  CHECK(Vector2i::invalid / -1 == Vector2i::invalid);
  // 65536 squared is 2 to the 32nd, whose low 32 bits are 0, so only 2 * 2 remains.
  CHECK(Vector2i(65536, 2).sqrMagnitude() == 4);
  CHECK(Vector2i::invalid.sqrMagnitude() == 0);
  CHECK(Vector2i::Distance({0, 0}, {3, 4}) == 5);
  CHECK(Vector2i::Distance({0, 0}, {1, 1}) == 1);
  CHECK(Vector2i(-1, 7).ToString() == "{ -1, 7 }");
  // Both hash to 65536; equal hashes are allowed, since equality still tells the cells apart.
  CHECK(std::hash<Vector2i>()({1, 0}) == std::hash<Vector2i>()({0, 65536}));
  CHECK(platform::FromJson<Vector2i>(R"({"x": 2.5, "y": -3})") == Vector2i(2, -3));
  for (int i = 0; i < 20; ++i) {
    const Vector2i cell = Vector2i::RandomRange({1, -2}, {3, -1});
    // From -2 up to but without -1 leaves a single row.
    CHECK((cell.x >= 1 && cell.x < 3 && cell.y == -2));
  }
}

TEST_CASE("a rectangle of cells holds both its corners") {
  CHECK(IntRect::EntityRect({1, 1}, {5, 5}) == IntRect{5, 5, 5, 5});
  // Half of {2, 3} is {1, 1}, so it starts at {4, 4} and ends at 4 + 2 - 1 and 4 + 3 - 1.
  CHECK(IntRect::EntityRect({2, 3}, {5, 5}) == IntRect{4, 4, 5, 6});
  const IntRect rect{1, 1, 4, 4};
  CHECK(rect.width() == 4);
  CHECK(rect.EdgeX(3, 0) == IntRect{1, 3, 4, 3});
  CHECK(rect.EdgeY(0, 0) == IntRect{0, 1, 0, 4});
  CHECK(rect.Offset(1, -1) == IntRect{2, 0, 5, 3});
}
