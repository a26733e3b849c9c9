/*
 * Draws the flower garden's orders, seeds, factory jobs and shop items from the static tables.
 * Most draws are weighted: a column of the rows gives the chances, and the drawn index leads back
 * to the row, so both lists must keep the same order. Orders are first narrowed by the player's
 * level and the place on the board. Factory jobs are instead drawn evenly, by kind of flower and
 * then by row.
 */
#include "savedata/tables/flower_tables.h"

#include <algorithm>
#include <limits>

#include "core/collections/seeded_random.h"
#include "platform/object/ordered_map.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/tables/items/data_item.h"
#include "scene/chance.h"

namespace Vestra {

using namespace platform;

Ref<GDEFlowerBoardQuestData> FlowerBoardTaskDataUtils::GetData(int questID) {
  return GDEDataManager::Get<GDEFlowerBoardQuestData>(questID);
}

namespace {

using Orders = std::vector<Ref<GDEFlowerBoardQuestData>>;

bool IsAllowedAt(int place, const GDEFlowerBoardQuestData& row) {
  const std::vector<int>& places = row.AppearableBoard;
  // A row that lists no places may appear at any of them.
  return places.empty() || std::ranges::find(places, place) != places.end();
}

bool IsForPresentLevel(const GDEFlowerBoardQuestData& row) {
  // Without user data there is no level to compare, so orders of all levels qualify.
  if (!UserData::Instance) return true;
  const int level = TheSave().FlowerBoardQuestLocal->Level.Get();
  // Both ends belong to the range: 3 and 5 admit levels 3, 4 and 5. A row with fewer than two
  // numbers makes at() throw.
  return row.QuestLevel.at(0) <= level && level <= row.QuestLevel.at(1);
}

Orders OrdersFor(int place) {
  Orders orders;
  for (GDEFlowerBoardQuestData& row : GDEDataManager::GetAllItems<GDEFlowerBoardQuestData>()) {
    if (IsForPresentLevel(row) && IsAllowedAt(place, row)) orders.push_back(row);
  }
  return orders;
}

}  // namespace

int FlowerBoardTaskDataUtils::GetNewQuestID(int appearBoard, int beforeId) {
  Orders orders = OrdersFor(appearBoard);
  if (const auto before = GetData(beforeId)) {
    Orders others = orders;
    // Compares what is asked for, not the id, so different rows that want the same flowers are
    // left out too. If nothing else remains, the full list is kept and a repeat is allowed.
    std::erase_if(others, [&before](const auto& row) { return row->NeedItem == before->NeedItem; });
    if (!others.empty()) orders = std::move(others);
  }
  // No order fits this place and level; 0 tells the caller so.
  if (orders.empty()) return 0;
  std::vector<int> chances;
  for (const auto& row : orders) chances.push_back(row->AppearChance);
  return orders[AppUtils::RandomWeightedList(chances)]->Id;
}

bool FlowerBoardTaskDataUtils::IsAdsType(const DataFlowerBoard& board,
                                         const FlowerBoardQuestLocal& boardQuest) {
  const auto order = board.GetData();
  const auto most = GDEDataManager::Get<GDEFlowerBoardLevelData>("MaxAds");
  // The count must be below the limit: with a limit of 2, one current ad order still allows
  // another and two don't. Without a "MaxAds" row there are no ad orders.
  return order && order->AdsChance != 0 && boardQuest.CanSeeAds() && most &&
         boardQuest.GetCurrentAdsQuests(board.Index) < most->Var_0;
}

ItemType FlowerBoardTaskDataUtils::GetRandomSeeds() {
  const auto seeds = GDEDataManager::GetAllItems<GDEFlowerSeedsData>();
  std::vector<int> chances;
  for (const GDEFlowerSeedsData& seed : seeds) chances.push_back(seed.AppearChance);
  if (chances.empty()) Raise("there are no seeds to draw from");
  const std::string& name = seeds[AppUtils::RandomWeightedList(chances)].Name;
  ItemType type;
  // The seed's name in the table must be spelled like an enumerator of ItemType.
  if (!FromName(name, type)) Raise("there is no item {}", name);
  return type;
}

FactoryJob FlowerGardenFactoryQuestData::GetRandom() {
  OrderedMap<std::string, std::vector<Ref<GDEFlowerGardenFactoryQuestData>>> byItem;
  for (GDEFlowerGardenFactoryQuestData& row :
       GDEDataManager::GetAllItems<GDEFlowerGardenFactoryQuestData>()) {
    // Grouped by flower, so a kind with many rows is no likelier to be drawn than one with a
    // single row.
    byItem[row.NeedItem].push_back(row);
  }
  if (byItem.size() < 2) Raise("a factory needs two kinds of flowers to work on");
  const int one = RandomInt(0, static_cast<int>(byItem.size()));
  // The offset runs from 1 to one less than the number of kinds, so the second kind always differs
  // from the first. With four kinds, a first of 3 and an offset of 2 give 5 % 4 = 1.
  const int other = (one + RandomInt(1, static_cast<int>(byItem.size()))) % static_cast<int>(byItem.size());
  const auto anyOf = [&byItem](int item) {
    const auto& rows = (byItem.begin() + item)->second;
    return rows[RandomInt(0, static_cast<int>(rows.size()))];
  };
  const auto first = anyOf(one), second = anyOf(other);
  // One job covers both flowers, so their times and the prices for skipping are added up.
  return {DataItem::GetItemType(first->NeedItem), DataItem::GetItemType(second->NeedItem),
          first->Time + second->Time, first->TimeSkipJewel + second->TimeSkipJewel};
}

Ref<GDEFlowerGardenShopItemQuestData> FlowerGardenShopItemQuestData::GetData(int id) {
  return GDEDataManager::Get<GDEFlowerGardenShopItemQuestData>(id);
}

Ref<GDEFlowerGardenShopItemQuestData> FlowerGardenShopItemQuestData::GetRandom(int seed) {
  // 0 means that no seed was given, and one is drawn; any other value goes to the weighted draw as
  // it is.
  if (seed == 0) seed = RandomInt(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  std::vector<std::pair<Ref<GDEFlowerGardenShopItemQuestData>, float>> rows;
  for (GDEFlowerGardenShopItemQuestData& row :
       GDEDataManager::GetAllItems<GDEFlowerGardenShopItemQuestData>()) {
    rows.emplace_back(row, row.Ratio);
  }
  return Random::RandomSeedTools::RandomSelectByWeight(rows, seed);
}

Ref<GDEFlowerGardenShopQuestData> FlowerGardenShopQuestData::GetData(int id) {
  const auto rows = GDEDataManager::GetAllItems<GDEFlowerGardenShopQuestData>();
  // Ids below 1 give the first row, and an id that isn't in the table gives the last, so going
  // past the end repeats the final quest.
  if (id < 1) return rows.First();
  const auto row = GDEDataManager::Get<GDEFlowerGardenShopQuestData>(id);
  return row ? row : rows.Last();
}

}  // namespace Vestra
