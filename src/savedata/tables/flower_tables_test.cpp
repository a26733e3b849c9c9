#include "savedata/tables/flower_tables.h"

#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "savedata/tables/testing.h"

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
    CHECK(FlowerBoardTaskDataUtils::GetRandomSeeds() == ItemType::Gold_02);
    const FactoryJob job = FlowerGardenFactoryQuestData::GetRandom();
    CHECK(job.first != job.second);
    CHECK(job.seconds == 12);
    CHECK(job.timeSkipJewel == 2);
    CHECK(FlowerGardenShopItemQuestData::GetRandom(i + 1) == FlowerGardenShopItemQuestData::GetRandom(i + 1));
  }
  CHECK(FlowerGardenShopQuestData::GetData(0)->RewardGold == 1);
  CHECK(FlowerGardenShopQuestData::GetData(99)->RewardGold == 2);
  GDEDataManager::Load(R"({"FlowerGardenFactoryQuest": {"1": {"NeedItem": "Lily"}}})");
  CHECK_THROWS_AS(FlowerGardenFactoryQuestData::GetRandom(), Error);
}

}  // namespace Vestra
