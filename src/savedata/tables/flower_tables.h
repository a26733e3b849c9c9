#pragma once

#include "core/constants/items.h"
#include "savedata/tables/rows/garden.h"

// What the tables of the flower garden answer, and what is drawn from them.
namespace Vestra {

class DataFlowerBoard;
class FlowerBoardQuestLocal;

// The board of orders for flowers.
namespace FlowerBoardTaskDataUtils {
platform::Ref<GDEFlowerBoardQuestData> GetData(int questID);
// An order for this place of the board, for another flower than before where there is a choice. 0: there is
// none.
int GetNewQuestID(int appearBoard, int beforeId);
ItemType GetRandomSeeds();
bool IsAdsType(const DataFlowerBoard& board,
               const FlowerBoardQuestLocal& boardQuest);  // an ad can replace it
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
