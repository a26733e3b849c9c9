/*
 * Checks the lookups for orders and levels against a small table written in the test, and the area
 * names against the built-in list. Order 3 is left out of the table on purpose of the checks for a
 * row that does not exist.
 */
#include "savedata/tables/quest_tables.h"

#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "orders ask for items and currencies") {
  const GivenTables tables(R"({
    "Item": {"31": {"Type": 30, "Level": 1, "Name": "Gold_01"}},
    "Quest": {
      "1": {"NeedItem": ["gold_01", "Energy"], "NeedItemCount": [2, 5], "Reward": ["Gold_01"], "RewardCoin": 7},
      "2": {"NeedItem": ["energy"], "NeedItemCount": [1]}
    },
    "Level": {"1": {"Level": 1, "Exp": 0}, "2": {"Level": 2, "Exp": 20}, "3": {"Level": 3, "Exp": 50}}
  })");
  using QuestData::QuestItemData;
  CHECK(QuestData::GetNeedItem(1) ==
        std::vector<std::pair<QuestItemData, int>>{{{.item = ItemType::Gold_01}, 2},
                                                   {{.currency = Currencies::Energy}, 5}});
  // Currency names must match in case: "energy" fails here where "Energy" passed above, while the
  // item was found as "gold_01".
  CHECK_THROWS_AS(QuestData::GetNeedItem(2), Error);
  CHECK(QuestData::GetNeedItem(3).empty());
  CHECK(QuestData::GetReward(1) == std::vector{ItemType::Gold_01});
  CHECK(QuestData::GetRewardCoin(3) == 0);

  CHECK(LevelData::GetDataByExp(0)->Level == 1);
  // 21 is past the 20 of level 2, so the first row that reaches it is level 3 with 50.
  CHECK(LevelData::GetDataByExp(21)->Level == 3);
  CHECK(LevelData::GetDataByExp(99)->Level == 3);
  CHECK(LevelData::GetDataNextLevel(3)->Level == 3);
}

TEST_CASE("areas of old saves are known") {
  std::string area;
  CHECK(QuestData::TryGetAreaKey("MainsionBackGarden", area));
  CHECK(area == "Mansion");
  // Only the spelling found in saves is listed, so the correct one is unknown.
  CHECK_FALSE(QuestData::TryGetAreaKey("MansionBackGarden", area));
  CHECK(*QuestData::CustomQuestTitle("FlowerGardenCustom") == "Flowerbed");
  CHECK(QuestData::CustomQuestTitle("Pool")->empty());
}

}  // namespace Vestra
