/*
 * Checks the draws and lookups of the garden tables against small tables written as JSON. Random
 * draws run in loops, so that a wrong choice has many chances to show, and the rows are built so
 * that one answer is right. The second case also needs a save, because the level of the order
 * board decides which orders can come up.
 */
#include "savedata/tables/flower_tables.h"

#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "the garden draws seeds, jobs and deliveries") {
  const GivenTables tables(R"({
    "Item": {"1": {"Type": 33000, "Level": 1, "Name": "Lily"}, "2": {"Type": 33030, "Level": 1, "Name": "Rose"}},
    "FlowerSeeds": {"1": {"Name": "Gold_01"}, "2": {"Name": "Gold_02", "AppearChance": 3}},
    "FlowerGardenFactoryQuest": {"1": {"NeedItem": "Lily", "Time": 5}, "2": {"NeedItem": "Rose", "Time": 7, "TimeSkipJewel": 2}},
    "FlowerGardenShopItemQuest": {"1": {"Ratio": 1}, "2": {"Ratio": 1}, "3": {"Ratio": 1}},
    "FlowerGardenShopQuest": {"1": {"RewardGold": 1}, "2": {"RewardGold": 2}}
  })");
  for (int i = 0; i < 20; ++i) {
    // Gold_01 has no AppearChance, so Gold_02 is the only seed that can be drawn.
    CHECK(FlowerBoardTaskDataUtils::GetRandomSeeds() == ItemType::Gold_02);
    const FactoryJob job = FlowerGardenFactoryQuestData::GetRandom();
    CHECK(job.first != job.second);
    // Both rows are in the job in either order, so the sums are fixed: 5 + 7 seconds, and 0 + 2
    // jewels.
    CHECK(job.seconds == 12);
    CHECK(job.timeSkipJewel == 2);
    CHECK(FlowerGardenShopItemQuestData::GetRandom(i + 1) == FlowerGardenShopItemQuestData::GetRandom(i + 1));
  }
  CHECK(FlowerGardenShopQuestData::GetData(0)->RewardGold == 1);
  CHECK(FlowerGardenShopQuestData::GetData(99)->RewardGold == 2);
  GDEDataManager::Load(R"({"FlowerGardenFactoryQuest": {"1": {"NeedItem": "Lily"}}})");
  // One row can't give two different flowers, so the draw throws.
  CHECK_THROWS_AS(FlowerGardenFactoryQuestData::GetRandom(), Error);
}

TEST_CASE_FIXTURE(SaveWorld,
                  "a place of the board does not ask for the same flower again when there are others") {
  const GivenTables tables(R"({"FlowerBoardQuest": {
    "1": {"Id": 1, "AppearChance": 1, "NeedItem": "Lily", "QuestLevel": [1, 1]},
    "2": {"Id": 2, "AppearChance": 9, "NeedItem": "Lily", "QuestLevel": [1, 2], "AppearableBoard": [3]},
    "3": {"Id": 3, "AppearChance": 1, "NeedItem": "Rose", "QuestLevel": [1, 1], "AppearableBoard": [3]}
  }})");
  const auto save = New<UserData>();
  UserData::Instance = save;
  // Order 1 asked for a lily. That rules out row 2 as well, in spite of its chance of 9, and
  // leaves the rose.
  for (int i = 0; i < 10; ++i) CHECK(FlowerBoardTaskDataUtils::GetNewQuestID(3, 1) == 3);
  // Rows 2 and 3 are bound to place 3. Only row 1 is left for place 5, so the lily comes again.
  CHECK(FlowerBoardTaskDataUtils::GetNewQuestID(5, 1) == 1);
  save->FlowerBoardQuestLocal->Level.Set(2);
  // Only the range [1, 2] of row 2 reaches level 2.
  CHECK(FlowerBoardTaskDataUtils::GetNewQuestID(3, 3) == 2);
  save->FlowerBoardQuestLocal->Level.Set(3);
  // No range reaches level 3.
  CHECK(FlowerBoardTaskDataUtils::GetNewQuestID(3, 0) == 0);
}

}  // namespace Vestra
