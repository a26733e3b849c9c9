/*
 * Turns item types, times and seeds into amounts, prices and chances, and keeps no state of its
 * own. The currency functions share one lookup by category and level, and the two product
 * functions share one weighted pick. The bubble functions measure from the time of creation
 * against the present clock on each call.
 */
#include "merge/board/calculators.h"

#include <algorithm>
#include <cmath>

#include "core/collections/seeded_random.h"
#include "platform/object/random.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// Of the first so many steps of a chain.
int WorthInChain(ItemType type, ItemCategory chain, int steps,
                 std::initializer_list<int> worth = {1, 3, 8, 20, 50, 120}) {
  // Levels count from 1, so Gold at level 3 reads the third number, 8. The test of the level comes
  // before the read and keeps it inside the list, provided that steps is no larger than the number
  // of values passed.
  const int level = DataItem::GetLevel(type);
  return DataItem::GetCategory(type) == chain && level >= 1 && level <= steps ? worth.begin()[level - 1] : 0;
}

ItemType PickByWeight(const NamesWithWeights& items, int seed) {
  // The pick yields a name, which is then looked up in the item table, so each name among the
  // weights needs a row there.
  return DataItem::GetDataByName(Random::RandomSeedTools::RandomSelectByWeight(items, seed))->ItemType();
}

}  // namespace

TimeSpan BubbleCalculator::BubbleLeftTime(DateTime createTime) {
  // Held at zero, so that BubbleTimeout can test for equality: a bubble made 64 seconds ago gives
  // zero, not minus 4 seconds.
  return std::max(TimeSpan(), createTime + BubbleUnlockTime - DateTime::Now());
}
bool BubbleCalculator::BubbleTimeout(DateTime createTime) { return BubbleLeftTime(createTime) == TimeSpan(); }
int BubbleCalculator::BubbleUnlockJewel(ItemType type) { return DataItem::GetData(type)->BubbleUnlockJewel; }
bool BubbleCalculator::BubbleSpeedAd(ItemType type) {
  return DataItem::GetData(type)->BubbleSpeedUpAd >= RandomInt(0, 100);
}

bool BubbleCalculator::SpawnBubble(ItemType type, int seed) {
  // An item whose unlock price is below 1 never becomes a bubble, whatever its chance. The chance
  // is a percentage: at 25, a draw of 0.24 makes a bubble and one of 0.25 does not.
  return BubbleUnlockJewel(type) >= 1 &&
         Random::RandomSeedTools::NextDouble(seed) < DataItem::GetData(type)->BubbleSpawnPer / 100.0;
}

int CalcFund::CalcJewelProgressTime(int jewel, double progressTime, double totalTime) {
  // With 31 of 60 seconds passed and a full price of 10, the share is 29/60, which gives 4.83 and
  // rounds up to 5. The clamp keeps a time before the start from costing more than the full price,
  // and a total of 0 skips the division and ends at the minimum of 1.
  const double share = totalTime > 0 ? std::clamp((totalTime - progressTime) / totalTime, 0.0, 1.0) : 0;
  return std::max(1, static_cast<int>(std::ceil(share * jewel)));
}

int CalcFund::CalcJewelProgressTime(int jewel, DateTime startTime, DateTime endTime, DateTime progressTime) {
  return CalcJewelProgressTime(jewel, (progressTime - startTime).TotalSeconds(),
                               (endTime - startTime).TotalSeconds());
}

int CalcItem::GetGold(ItemType type) { return WorthInChain(type, ItemCategory::Gold, 6); }
int CalcItem::GetExp(ItemType type) { return WorthInChain(type, ItemCategory::XP, 5); }
int CalcItem::GetJewel(ItemType type) { return WorthInChain(type, ItemCategory::Jewel, 4); }
int CalcItem::GetEnergy(ItemType type) {
  return WorthInChain(type, ItemCategory::huoli, 5, {1, 6, 15, 40, 100});
}

int CalcItem::GetLobbyEventExp(ItemType type) {
  // An item has one category, so at most one of these terms is above 0 and the sum is simply that
  // term.
  const int fixed = WorthInChain(type, ItemCategory::wanshengjie_jingyanzhi, 5) +
                    WorthInChain(type, ItemCategory::dongtian_21_jingyanzhi, 5) +
                    WorthInChain(type, ItemCategory::chuntian_22_jingyanzhi, 3);
  // A chain's fixed worth goes before the table. Levels past the end of a chain, such as level 4
  // of the last one, fall through to the row's own value; a missing row or a negative value counts
  // as 0.
  if (fixed > 0) return fixed;
  const auto row = DataItem::GetData(type);
  return row && row->ItemTap ? std::max(0, row->ItemTap->LobbyEventXP) : 0;
}

ItemType ProductCalculator::RandomSelectProduct(const IGDEProductsByProbability& data, int seed) {
  return PickByWeight(data.GetProducts(), seed);
}
ItemType ProductCalculator::RandomSelectConsume(const IGDEConsumedByProbability& data, int seed) {
  return PickByWeight(data.GetConsumed(), seed);
}

}  // namespace Vestra
