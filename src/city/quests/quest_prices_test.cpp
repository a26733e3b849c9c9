/*
 * Checks the discounted prices of a skipped quest and the time needed to produce missing items,
 * with small tables of worked cases.
 */
#include <doctest/doctest.h>

#include "city/quests/exercises/collect_items_skip_cost.h"
#include "city/quests/quest.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE("the prices of a skipped quest add up to its discounted total") {
  struct Case {
    float discount;
    std::vector<int> costs, prices;
    int total;
  };
  // Half of 9 is 4.5, quoted as 5. Four tasks of cost 1 keep a price of 1 each, although their
  // total is 2.
  for (const Case& quest :
       {Case{0.5f, {3, 3, 3}, {1, 2, 2}, 5}, Case{1, {4, 7}, {4, 7}, 11}, Case{0.5f, {1, 5}, {1, 2}, 3},
        Case{0.5f, {1, 1, 1, 1}, {1, 1, 1, 1}, 2}, Case{0.7f, {}, {}, 0}}) {
    const OnSkipQuestArgs quote = OnSkipQuestArgs::Quote({}, quest.costs, quest.discount);
    CHECK(quote.SkipCostList == quest.prices);
    CHECK(quote.SkipTotalCost == quest.total);
  }
}

TEST_CASE("buildings that work side by side shorten the time for which an item is priced") {
  using CollectItemsSkipCost::ProductionData;
  const auto run = [](int seconds, int count) { return ProductionData{TimeSpan::Seconds(seconds), count}; };
  const auto seconds = [](std::vector<ProductionData> buildings, int need) {
    const auto time = CollectItemsSkipCost::CalculateTime(std::move(buildings), need);
    return time ? time->TotalSeconds() : -1;
  };
  CHECK(seconds({run(60, 2)}, 5) == 180);
  // After 90 seconds 3 + 2 = 5 items are ready, one too few; after 120 there are 3 + 4 = 7.
  CHECK(seconds({run(90, 3), run(60, 2)}, 6) == 120);
  CHECK(seconds({run(60, 2), run(60, 2)}, 6) == 120);
  CHECK(seconds({run(60, 2), run(180, 50)}, 6) == 180);
  // A building that yields nothing gives no time at all, shown here as -1.
  CHECK(seconds({run(60, 0)}, 1) == -1);
}
