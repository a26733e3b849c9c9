/*
 * Checks items, drops and recipes: the first and last cases load small XML tables, while the
 * middle one builds a row by hand and changes it step by step, so each check there rests on the
 * fields set before it.
 */
#include "city/config/database/testing.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/production.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(TablesWorld, "items have one price, and place one entity each") {
  const auto load = [&](std::string_view rows) { Load({{"items.xml", Format("<items>{}</items>", rows)}}); };
  load(R"(<item id="1"><money>50</money></item><item id="2"><cash>3</cash></item>
    <item id="3"><type>exterior_item</type><entityId>1001</entityId></item>
    <item id="4"><type>blueprint</type><entityId>11</entityId></item>)");
  CHECK(tables.GetItemData(1)->Price->ToString() == "{ Type: money, Count: 50}");
  CHECK(tables.GetItemData(1)->CashPrice == 0);
  CHECK(tables.GetItemData(2)->Price->Type == AwardType::cash);
  // Only an exterior item places its entity; the blueprint for 11 is not found this way, though it
  // knows the id.
  CHECK(tables.ItemsDB->GetItemWithEntity(1001) == 3);
  CHECK(!tables.ItemsDB->GetItemWithEntity(11));
  CHECK(tables.GetItemData(4)->BlueprintEntityId == 11);
  CHECK_THROWS_AS(load(R"(<item id="1"><money>50</money><cash>3</cash></item>)"), ValidateException);
  CHECK(TakeReasons().size() == 1);
}

TEST_CASE_FIXTURE(TablesWorld, "what a production yields has its chance and its time") {
  ConfigsLib::DbResource row;
  row.Type = AwardType::item;
  // No probability given means a certain drop.
  CHECK(Loot::Create(row).Rate == 1);
  row.Probability = 80;
  CHECK(Loot::Create(row).Rate == doctest::Approx(0.8));
  row.ProbabilityNeed = 30;
  const Loot needed = Loot::Create(row);
  // The 30 of probabilityNeed wins over the 80 still set in the row, giving 30 / 100.
  CHECK(needed.Rate == doctest::Approx(0.3));
  CHECK(needed.Need);

  row.DateStartString = "2020-01-01T00:00:00Z";
  row.DateFinishString = "2020-02-01T00:00:00Z";
  const DateTime finish(2020, 2, 1, 0, 0, 0, DateKind::Utc);
  // The last moment still counts; one second later the offer is over.
  CHECK(Loot::Create(row).IsOffered(finish));
  CHECK_FALSE(Loot::Create(row).IsOffered(finish + TimeSpan::Seconds(1)));

  // The last two digits are the item and the rest is the building: 1234567 splits into 12345 and
  // 67.
  CHECK(Production::GetBuildingIdFromProductionId(1234567) == 12345);
  CHECK(Production::GetItemIdFromProductionId(1234567) == 67);
}

TEST_CASE_FIXTURE(TablesWorld, "recipes are found by what they make, need and where") {
  // Both recipes make item 101 in building 21. The first needs money and item 102, the second
  // nothing.
  Load({{"craft.xml", R"(<items>
      <item id="1"><entityId>21</entityId><production><type>item</type><itemId>101</itemId><count>1</count></production>
        <items><item><type>money</type><count>5</count></item><item><type>item</type><itemId>102</itemId></item></items></item>
      <item id="2"><entityId>21</entityId><production><type>item</type><itemId>101</itemId></production><items/></item>
    </items>)"}});
  CHECK(tables.CraftDB->GetCraftByItemId(101)->size() == 2);
  CHECK(!tables.CraftDB->GetCraftByItemId(102));
  CHECK(tables.GetEntityCrafts(21).front()->Id == 1);
  CHECK(tables.GetEntityCrafts(22).empty());
  // The money is left out, as only items are listed.
  CHECK(tables.CraftDB->GetIngredientsByEntityId(21) == std::vector{102});
  CHECK((tables.CraftDB->IsCraftIngredient(102) && !tables.CraftDB->IsCraftIngredient(101)));
  CHECK(tables.GetCraftData(1)->IsAvailable());
}
