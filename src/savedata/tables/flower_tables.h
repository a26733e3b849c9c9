#pragma once

#include "core/constants/items.h"
#include "savedata/tables/rows/garden.h"

// What the tables of the flower garden answer, and what is drawn from them.
namespace Vestra {

namespace FlowerBoardTaskDataUtils {
platform::Ref<GDEFlowerBoardQuestData> GetData(int questID);
ItemType GetRandomSeeds();

// Whether the order can be replaced by watching an ad.
template <class Order, class Board>
bool IsAdsType(const Order& board, const Board& boardQuest) {
  const auto row = board.GetData();
  const auto most = GDEDataManager::Get<GDEFlowerBoardLevelData>("MaxAds");
  return row && row->AdsChance != 0 && boardQuest.CanSeeAds() && most &&
         boardQuest.GetCurrentAdsQuests(board.Index) < most->Var_0;
}
}  // namespace FlowerBoardTaskDataUtils

// What a factory of the garden works on next: two different flowers.
struct FactoryJob {
  ItemType first, second;
  int seconds;
  int timeSkipJewel;
};
namespace FlowerGardenFactoryQuestData {
FactoryJob GetRandom();
}

namespace FlowerGardenShopItemQuestData {
platform::Ref<GDEFlowerGardenShopItemQuestData> GetData(int id);
// The same one for the same seed; 0 is no seed.
platform::Ref<GDEFlowerGardenShopItemQuestData> GetRandom(int seed);
}  // namespace FlowerGardenShopItemQuestData

namespace FlowerGardenShopQuestData {
platform::Ref<GDEFlowerGardenShopQuestData> GetData(
    int id);  // the first one below 1, the last one beyond the end
}

}  // namespace Vestra
