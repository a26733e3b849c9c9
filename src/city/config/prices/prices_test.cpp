/*
 * Checks prices worked out from small tables written into the tests: packs of diamonds, the
 * exchange of diamonds for money, the cost of skipping a wait, and the cost of land. The two later
 * tests call Load with their texts and then ask the tables for prices, so a changed number in a
 * text changes the expected values below it.
 */
#include "city/config/database/testing.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/ground/map_db.h"
#include "city/config/prices/bank_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/speed_up_cost_db.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "a pack of diamonds is a multiple of five") {
  // Base, discount and expected pack. 102 is nearer to 100 than to 105 and goes down, 103 goes up
  // to 105.
  const std::tuple<int, int, int> packs[] = {{100, 10, 110}, {101, 0, 100}, {102, 0, 100}, {103, 0, 105}};
  for (const auto& [base, discount, final] : packs) {
    ConfigsLib::DbBank::DbCash::DbRates::DbGroup::DbRate row;
    row.BasePack = base;
    row.Discount = discount;
    CHECK(New<BankDB::Rate>(row)->FinalPack() == final);
  }
}

TEST_CASE_FIXTURE(TablesWorld, "missing money and waiting cost diamonds") {
  // The money package with id 2 stands first on purpose for the lookup: the price must come from
  // the lowest id, not from the first row.
  Load({{"resourceExchange.xml", R"(<resourceExchange><resource id="money">
          <package id="2"><basePack>5000</basePack><cash>1</cash></package>
          <package id="1"><basePack>1000</basePack><cash>10</cash></package></resource>
          <resource id="material"><package id="1"><basePack>5</basePack></package></resource></resourceExchange>)"},
        {"speedupCosts.xml", R"(<speedupCosts><constants/><timeTable><times id="craft">
          <time><to>60</to><flushTimer>10</flushTimer></time><time><to>3600</to><flushTimer>60</flushTimer></time>
          <time><to>0</to><flushTimer>600</flushTimer></time></times></timeTable></speedupCosts>)"}});
  // Package 1 gives 1000 for 10, so 1001 needs 10.01 diamonds, rounded up to 11, and those buy
  // 1100. Asking for 0 still costs one diamond.
  for (const auto& [number, cash, award] : {std::tuple(1, 1, 100), {1001, 11, 1100}, {0, 1, 100}}) {
    const auto price = tables.ResourceExchangeDB->GetCurrencyPrice(AwardType::money, number);
    CHECK(price.Cash->Count() == cash);
    CHECK(price.fullAward == award);
  }
  // The material package names no cash, so there is no rate to divide by.
  CHECK_THROWS(tables.ResourceExchangeDB->GetCurrencyPrice(AwardType::material, 1));
  // 7200 s cost 6 for the first minute, 59 for the next 3540 s and 6 for the last 3600 s, 71 in
  // all. 60 s sit right on the border and must not pay for the second part.
  for (const auto& [seconds, cost] : {std::pair(-30, 0), {0, 0}, {30, 3}, {60, 6}, {120, 7}, {7200, 71}}) {
    CHECK(tables.SpeedUpCostDB->GetSpeedUpCost(TimeSpan::Seconds(seconds), SpeedUpCostType::craft) == cost);
  }
  // The tariff is looked up before the time is, so even a zero wait raises for a type without one.
  CHECK_THROWS(tables.SpeedUpCostDB->GetSpeedUpCost(TimeSpan(), SpeedUpCostType::bingo));
  CHECK(tables.BankDB->GetRate(1110002).Id == 1110002);
  CHECK(tables.BankDB->GetRateByProductId("cash_pack_1")->Id == 1110001);
  CHECK(!tables.BankDB->GetRateByProductId("none"));
}

TEST_CASE_FIXTURE(TablesWorld, "land costs by how much of it has been bought") {
  Load({{"expansions.xml", R"(<expansions><basic><expansion id="3"><money>30</money></expansion></basic>
          <extra><expansion id="50"><cash>5</cash></expansion></extra><exceptions><ex>9</ex></exceptions>
          <unlockLevel><levelConfig levelId="4"><cash>8</cash></levelConfig></unlockLevel></expansions>)"},
        {"map.json", R"({"expansions":{"7":{"location":"def","group":1}},
          "paths":{"def":{"lock":{"5":[2,4,10,10]},"partial":{"5":[4,4]}}},"specPositions":[],"vectors":{}})"}});
  const ExpansionsDB& expansions = tables.GetExpansionsData();
  // With these three bought, the basic row 3 sets the price. Expansion 50 has a row of its own and
  // needs no list.
  CHECK(expansions.GetExpansionCostData(12, {7, 9, 12}).Money == 30);
  CHECK(expansions.GetExpansionCostData(50, {}).Cash == 5);
  CHECK_THROWS(expansions.GetExpansionCostData(12, {}));
  CHECK(expansions.GetExpansionUnlockLevelCostData(4) == 8);
  // A level without a row answers -1, which keeps it apart from a cost of 0.
  CHECK(expansions.GetExpansionUnlockLevelCostData(5) == -1);

  const MapDB& map = *tables.MapDB;
  // The numbers under "5" are pairs of first and last x, both included: 2 to 4, and 10 alone.
  const auto isClosed = [&](int x) { return map.CheckPathMapType("def", x, 5, PathType::close); };
  CHECK((isClosed(2) && isClosed(4) && isClosed(10) && !isClosed(5)));
  // One tile may be of two path types at once: x 4 is closed as well as partial.
  CHECK(map.CheckPathMapType("def", 4, 5, PathType::partial));
  CHECK_FALSE(map.CheckPathMapType("valley", 4, 5, PathType::close));
  CHECK(map.GetExpansions("def").size() == 1);
}
