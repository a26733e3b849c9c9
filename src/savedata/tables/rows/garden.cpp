/*
 * Describes the flower garden's rows to the platform by listing the fields that each class
 * declares; the values themselves are interpreted elsewhere.
 */
#include "savedata/tables/rows/garden.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GDEFlowerBoardQuestData) {
  // NeedItem is a single name, so the numbers in NeedItemCount are bounds for that one flower, not
  // counts for several.
  FIELDS(Id, AppearChance, AdsChance, NeedItem, NeedItemCount, QuestLevel, RewardXP, RewardCoin, RewardSeed,
         Cooltime, RefreshCost, AppearableBoard);
}
DESCRIBE(GDEFlowerSeedsData) { FIELDS(Name, AppearChance); }
DESCRIBE(GDEFlowerBoardLevelData) {
  FIELDS(Key, NeedExp, OpenTime, BreakTime, Var_0, Var_1, RewardItem, RewardItemCount);
}
DESCRIBE(GDEFlowerGardenFactoryQuestData) { FIELDS(NeedItem, Time, TimeSkipJewel); }
DESCRIBE(GDEFlowerGardenShopItemQuestData) {
  FIELDS(NeedItem, NeedCount, RewardItem, RewardGold, RewardJewel, RefreshTime, TimeSkipJewel, Ratio);
}
DESCRIBE(GDEFlowerGardenShopQuestData) { FIELDS(NeedCount, RewardItem, RewardGold, RewardJewel); }

}  // namespace Vestra
