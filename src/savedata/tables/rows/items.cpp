/*
 * Lists the members of each item row for the object layer and turns the rows' parallel lists into
 * pairs of name and weight. A member added in the header stays undescribed until it is named here
 * too. GetProducts and GetConsumed build a new list from the described members at each call and
 * leave the row as it is.
 */
#include "savedata/tables/rows/items.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Vestra {

DESCRIBE(GDEChestData) { FIELDS(Name, OpenTime, SpeedUpJewel, SpeedUpAd, Amount, Items, Probability); }
DESCRIBE(GDEDisposableProductData) {
  FIELDS(Name, UseEnergy, IsLock, Amount, ChargeTime, SpeedUpJewel, SpeedUpAd, Items, Probability, Consumed,
         ConsumedProbability);
}
DESCRIBE(GDEReachingProductData) {
  FIELDS(Name, MaxAmount, ChargeTime, ChargeAmount, SpeedUpJewel, SpeedUpAd, Items, Probability);
}
DESCRIBE(GDEItemTapData) {
  FIELDS(Gold, Jewel, Energy, XP, TimeSkip, TimeBooster, Event_XP, HalloweenXP, Winter21XP, SeasonXP,
         LobbyEventXP, LobbyEventKey);
}
DESCRIBE(GDEItemMixerData) { FIELDS(Merge, NeedItem, NeedCount); }
DESCRIBE(GDEItemData) {
  FIELDS(Type, Level, Name, Merge, MergeSpawn1, MergeSpawn2, SaleGold, SaleConform, UnlockJewel,
         BubbleSpawnPer, BubbleUnlockJewel, BubbleSpeedUpAd, InfoUnlockCoin, TimerChange, TimerChangeTarget,
         LobbyEventPoint, PeriodicalEventPoint, EventKey, Chest, DisposableProduct, ReachingProduct,
         SelfReachingProduct, ItemTap, ItemMixer);
}
DESCRIBE(GDEItemCategoryData) {
  FIELDS(Key, BookTagType, CollectionJewel, NameKey, DescriptionKey, GoodsOutput, GoodsSource);
}

namespace {

// Joins by position: names {A, B} with weights {70, 30, 5} give (A, 70) and (B, 30), and the
// surplus weight is ignored. Weights are neither summed nor scaled.
NamesWithWeights Pair(const std::vector<std::string>& names, const std::vector<int>& weights) {
  // Has to come before the loop, since weights[i] has no bounds check.
  if (weights.size() < names.size()) {
    platform::Raise("a row has {} items, but {} of their weights", names.size(), weights.size());
  }
  NamesWithWeights pairs;
  for (std::size_t i = 0; i < names.size(); ++i) pairs.emplace_back(names[i], weights[i]);
  return pairs;
}

}  // namespace

NamesWithWeights GDEChestData::GetProducts() const { return Pair(Items, Probability); }
NamesWithWeights GDEDisposableProductData::GetProducts() const { return Pair(Items, Probability); }
NamesWithWeights GDEDisposableProductData::GetConsumed() const { return Pair(Consumed, ConsumedProbability); }
NamesWithWeights GDEReachingProductData::GetProducts() const { return Pair(Items, Probability); }

std::vector<platform::Ref<GDEItemData>> GDEItemData::GetAllMergeSpawnData() const {
  std::vector<platform::Ref<GDEItemData>> spawned;
  // MergeSpawn1 goes first and unset links are skipped, so the result holds zero to two rows; a
  // row linked twice appears twice.
  for (const auto* link : {&MergeSpawn1, &MergeSpawn2}) {
    if (*link) spawned.push_back(*link);
  }
  return spawned;
}

}  // namespace Vestra
