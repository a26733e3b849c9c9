/*
 * Holds the generator and the choices built on it to exact results, since a changed figure would
 * alter what a saved game yields again. Fixed seeds make every case repeatable, the loops over
 * thousands of seeds included. The cases climb from raw samples through weighted choice and the
 * two searches to the selector, which joins them and keeps a sequence of its own.
 */
#include "core/collections/seeded_random.h"

#include <doctest/doctest.h>

#include <string>

#include "platform/object/errors.h"

using namespace Vestra::Random;
using platform::Error;

TEST_CASE("the seeded generator gives the published sequences") {
  CHECK(RandomSeedTools::Next(0) == 1559595546);
  CHECK(RandomSeedTools::Next(1) == 534011718);
  SeededGenerator generator(42);
  for (const int expected : {1434747710, 302596119, 269548474}) CHECK(generator.InternalSample() == expected);

  CHECK(RandomSeedTools::Next(-42) == 1434747710);
  // INT32_MIN has no positive counterpart in an int, so it has to share the sequence of INT32_MAX.
  CHECK(RandomSeedTools::Next(INT32_MIN) == RandomSeedTools::Next(INT32_MAX));
  CHECK(RandomSeedTools::NextDouble(42) == 1434747710 * (1.0 / 2147483647));
  CHECK(RandomSeedTools::Next(7, 5, 5) == 5);
  CHECK_THROWS_AS(RandomSeedTools::Next(7, 6, 5), Error);
  for (int seed = 0; seed < 1000; ++seed) {
    CHECK(RandomSeedTools::Next(seed, 0, 1) == 0);
    // The width, 4000000000, exceeds what an int holds, so it must be reckoned in a wider type.
    const int wide = RandomSeedTools::Next(seed, -2'000'000'000, 2'000'000'000);
    CHECK((wide >= -2'000'000'000 && wide < 2'000'000'000));
  }
}

TEST_CASE("choices by weight depend on the seed alone") {
  using Pairs = std::vector<std::pair<char, float>>;
  // Entries of weight 0 are dropped before the shares 0.25 and 1 are built, so index 1 must be led
  // past 'x' and 'y' back to 'b'.
  const Pairs pairs{{'x', 0}, {'a', 1}, {'y', 0}, {'b', 3}};
  int first = 0;
  for (int seed = 0; seed < 4000; ++seed) {
    const char chosen = RandomSeedTools::RandomSelectByWeight(pairs, seed);
    CHECK(chosen == (static_cast<float>(RandomSeedTools::NextDouble(seed)) <= 0.25f ? 'a' : 'b'));
    first += chosen == 'a';
  }
  CHECK(first > 900);
  CHECK(first < 1100);
  CHECK(RandomSeedTools::RandomSelectByWeight(std::vector<std::pair<std::string, int>>{{"only", 7}}, 3) ==
        "only");
  CHECK_THROWS_WITH(RandomSeedTools::RandomSelectByWeight(Pairs{{'x', 0}}, 1), "Cannot build with no items.");

  CHECK(RandomSeedTools::RandomSelect(std::vector<int>(), 5) == 0);
  const std::vector<int> numbers{10, 20, 30};
  CHECK(RandomSeedTools::RandomSelect(numbers, 42) == numbers[RandomSeedTools::Next(42, 0, 3)]);
}

TEST_CASE("the two searches differ only where equal shares meet the value exactly") {
  std::vector<float> shares{1, 1, 2, 0, 0, 4};
  RandomSeedMath::BuildCumulativeDistribution(shares);
  CHECK(shares == std::vector<float>{0.125f, 0.25f, 0.5f, 0.5f, 0.5f, 1});
  CHECK(RandomSeedMath::SelectIndexLinearSearch(shares, 0.5f) == 2);
  CHECK(RandomSeedMath::SelectIndexBinarySearch(shares, 0.5f) == 2);
  // The equal shares now lie at 1 to 3; the answer is the middle one, as an exact hit may end the
  // halving early.
  CHECK(RandomSeedMath::SelectIndexBinarySearch(std::span(shares).subspan(1), 0.5f) == 2);
  CHECK(RandomSeedMath::SelectIndexBinarySearch(shares, 0.3f) == 2);
  CHECK(RandomSeedMath::SelectIndexBinarySearch(shares, 2) == 6);
  CHECK_THROWS_AS(RandomSeedMath::SelectIndexLinearSearch(shares, 2), Error);
}

TEST_CASE("a selector draws again and again, or different items") {
  RandomSeedSelector<int> selector({1, 2, 3}, {1, 0, 1}, 9);
  CHECK(selector.Count() == 2);
  CHECK(selector.SelectRandomItem(0.5f) == 1);
  CHECK(selector.SelectRandomItem(0.6f) == 3);
  selector.Add(4, 2);
  selector.Remove(1);
  auto all = selector.Build(5).SelectRandomItemCount(2);
  std::ranges::sort(all);
  CHECK(all == std::vector{3, 4});
  // The draw comes before the count is checked, so 0 still yields one item.
  CHECK(selector.SelectRandomItemCount(0).size() == 1);
  CHECK_THROWS_WITH(selector.SelectRandomItemCount(3), "random list count < select count");

  std::vector<int> draws[2];
  for (auto& draw : draws) {
    // Here -1 is a seed like others; Build(-1) would go on with the sequence, and the rounds need
    // not match.
    selector.BuildBySeed(-1);
    for (int i = 0; i < 9; ++i) draw.push_back(selector.SelectRandomItem());
  }
  CHECK(draws[0] == draws[1]);
  selector.Clear();
  CHECK_THROWS_AS(selector.Build(), Error);
  CHECK_THROWS_AS(selector.SelectRandomItem(), Error);
}
