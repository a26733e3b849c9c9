/*
 * Draws from the random helpers 300 times and compares the set of results with the set that is
 * allowed. A check through Drawn therefore fails both when a forbidden number comes and when an
 * allowed one stays away. Results with a single possible outcome are compared directly.
 */
#include "scene/chance.h"

#include <set>

#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

namespace {

// All that comes in many draws.
template <class Draw>
std::set<int> Drawn(Draw draw) {
  std::set<int> drawn;
  // With four equally likely numbers, the chance that one stays away is about 4 × 0.75^300, far
  // too small to make a check fail by accident.
  for (int i = 0; i < 300; ++i) drawn.insert(draw());
  return drawn;
}

}  // namespace

TEST_CASE_FIXTURE(World, "every allowed number can be drawn, and no other") {
  using Numbers = std::vector<int>;
  // max itself is not expected, except where it equals min. Ten exclusions for a range of ten give
  // min, although 99 lies outside that range.
  struct Case {
    int min, max;
    Numbers excluded;
    std::set<int> expected;
  };
  for (const auto& [min, max, excluded, expected] :
       std::vector<Case>{{0, 5, {0, 1, 2, 3}, {4}},
                         {-2, 2, {0}, {-2, -1, 1}},  // as far below 0 as above
                         {-2, 2, {}, {-2, -1, 0, 1}},
                         {0, 10, Numbers(10, 99), {0}},
                         {3, 3, {}, {3}}}) {
    CHECK(Drawn([&] { return AppUtils::GetNewIndex(min, max, excluded); }) == expected);
  }
  // As many different exclusions as numbers give 0, even when none of them is in the range.
  // Repeats count once here: {0, 0, 0} still leaves the 1.
  CHECK(Drawn([] { return AppUtils::GetNewIndex(4, {7, 8, 9, 10}); }) == std::set{0});
  CHECK(Drawn([] { return AppUtils::GetNewIndex(2, {0, 1, 1}); }) == std::set{0});
  CHECK(Drawn([] { return AppUtils::GetNewIndex(2, {0, 0, 0}); }) == std::set{1});
  // The results are positions, not values. Position 1 never comes, as it holds the same 3 as
  // position 0.
  CHECK(Drawn([] { return AppUtils::GetNewIndex(Numbers{3, 3, 5, 7}, {5}); }) == std::set{0, 3});
  CHECK(AppUtils::GetNewIndex(-1.0f, 1.0f, {0.5f}) != 0.5f);

  CHECK(AppUtils::GetNewT<std::string>({"a"}, {"a", "b"}) == 0);
  CHECK(TakeErrors() == std::vector<std::string>{"GetNewIndex NotThisIndex Error 2 >= 1"});

  Numbers order = AppUtils::GetRandomList(6);
  std::ranges::sort(order);
  CHECK(order == Numbers{0, 1, 2, 3, 4, 5});
}

TEST_CASE("weights, shares and texts of chance") {
  CHECK(Drawn([] { return AppUtils::RandomWeightedList(std::vector{0, 5, 0}); }) == std::set{1});
  CHECK(Drawn([] { return AppUtils::RandomWeightedList(std::vector{1.0f, 0.0f, 1.0f}); }) == std::set{0, 2});
  // Without any weight the last index comes, and -1 for an empty list.
  CHECK(AppUtils::RandomWeightedList(std::vector{0, 0}) == 1);
  CHECK(AppUtils::RandomWeightedList(std::vector<int>()) == -1);
  CHECK(Drawn([] { return AppUtils::RandomRange(-2, 2); }) == std::set{-2, -1, 0, 1});
  // The share runs from 0 to 1, so 1 is certainty and not one percent.
  CHECK(Drawn([] { return AppUtils::RandomBoolFromPercent(1); }) == std::set{1});
  CHECK(Drawn([] { return AppUtils::RandomBool(); }) == std::set{0, 1});
  CHECK(AppUtils::RandomItem(std::vector<int>()) == 0);
  CHECK(AppUtils::GetRandomString(12).size() == 12);
  const std::string id = AppUtils::GenerateUniqueID();
  CHECK(id.size() == 32);
  CHECK(id.find_first_not_of("0123456789abcdef") == id.npos);
}
