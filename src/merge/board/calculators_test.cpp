/*
 * Checks the price, bubble and currency formulas against expected numbers. Prices and worths run
 * through lists of cases, while the bubble test moves the clock of its fixture by hand.
 */
#include "merge/board/calculators.h"

#include "platform/loop/world.h"

#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE("skipping a time costs its share of the full price, rounded up, and never nothing") {
  // The edges are a time before the start (-5), one past the end (90), a whole of 0 and a full
  // price of 0. At 59 of 60 the share of 10 is about 0.17, which still rounds up to 1.
  const struct {
    int fullPrice;
    double passed, whole;
    int price;
  } cases[] = {{10, 0, 60, 10},  {10, 30, 60, 5}, {10, 31, 60, 5}, {10, 59, 60, 1}, {10, 60, 60, 1},
               {10, -5, 60, 10}, {10, 90, 60, 1}, {10, 0, 0, 1},   {0, 0, 60, 1}};
  for (const auto& [fullPrice, passed, whole, price] : cases) {
    CAPTURE(passed);
    CHECK(CalcFund::CalcJewelProgressTime(fullPrice, passed, whole) == price);
  }
  const DateTime noon(2027, 3, 10, 12, 0, 0);
  CHECK(CalcFund::CalcJewelProgressTime(10, noon, noon + TimeSpan::Hours(2), noon + TimeSpan::Hours(1)) == 5);
}

TEST_CASE_FIXTURE(World, "a bubble lives for a minute") {
  const DateTime made = DateTime::Now();
  CHECK(BubbleCalculator::BubbleLeftTime(made) == TimeSpan::Minutes(1));
  clock.Move(TimeSpan::Seconds(59));
  CHECK_FALSE(BubbleCalculator::BubbleTimeout(made));
  // Now 64 seconds have passed, so a difference without a lower limit would be negative; the last
  // check asks for exactly zero.
  clock.Move(TimeSpan::Seconds(5));
  CHECK(BubbleCalculator::BubbleTimeout(made));
  CHECK(BubbleCalculator::BubbleLeftTime(made) == TimeSpan());
}

TEST_CASE_FIXTURE(World, "items of a currency are worth more with each step, and others nothing") {
  // The row serves the last case below: gold belongs to none of the event chains, so
  // GetLobbyEventExp goes on to the table and must come back with 0.
  const GivenTables tables(R"({"Item": {"1": {"Type": 30, "Level": 1, "Name": "Gold_01"}}})");
  using enum ItemType;
  // Some pairs set a function against an item of another chain, such as GetGold with Jewel_01, to
  // show that the level alone earns nothing.
  const struct {
    int (*worth)(ItemType type);
    ItemType type;
    int value;
  } cases[] = {{CalcItem::GetGold, Gold_01, 1},      {CalcItem::GetGold, Gold_06, 120},
               {CalcItem::GetGold, Jewel_01, 0},     {CalcItem::GetExp, XP_03, 8},
               {CalcItem::GetExp, XP_05, 50},        {CalcItem::GetJewel, Jewel_04, 20},
               {CalcItem::GetJewel, Gold_04, 0},     {CalcItem::GetEnergy, huoli_01, 1},
               {CalcItem::GetEnergy, huoli_05, 100}, {CalcItem::GetLobbyEventExp, Gold_01, 0}};
  for (const auto& [worth, type, value] : cases) {
    CAPTURE(ToText(type));
    CHECK(worth(type) == value);
  }
}

}  // namespace Vestra
