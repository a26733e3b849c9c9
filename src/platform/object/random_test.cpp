/*
 * Checks the ranges of the shared source, and that a seed settles the draws of a source of its
 * own.
 */
#include "platform/object/random.h"

#include <doctest/doctest.h>

#include <limits>

using namespace platform;

TEST_CASE("draws stay in their range and reach both ends") {
  // The fixed seed makes every run draw the same numbers, so reaching all three values is no
  // matter of luck.
  SeedRandom(7);
  bool reached[3] = {};
  for (int i = 0; i < 1000; ++i) {
    const int drawn = RandomInt(-1, 2);
    REQUIRE(drawn >= -1);
    REQUIRE(drawn <= 1);
    reached[drawn + 1] = true;
    const float share = RandomShare();
    REQUIRE(share >= 0);
    REQUIRE(share <= 1);
  }
  CHECK((reached[0] && reached[1] && reached[2]));
  CHECK(RandomInt(5, 5) == 5);
  CHECK(RandomInt(5, -5) == 5);
  // The widest range has more numbers than an int can count.
  constexpr int kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();
  bool below = false, above = false;
  // The condition picks which of the two flags is set.
  for (int i = 0; i < 100; ++i) (RandomInt(kLeast, kMost) < 0 ? below : above) = true;
  CHECK((below && above));
}

TEST_CASE("equal seeds give equal draws") {
  Random a(3), b(3), c(4);
  const double first = a.Next();
  CHECK(first == b.Next());
  CHECK(first != c.Next());
}
