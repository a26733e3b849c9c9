#include "savedata/tables/flower_tables.h"

#include <limits>

#include "core/collections/seeded_random.h"
#include "platform/object/ordered_map.h"
#include "savedata/tables/data_item.h"
#include "scene/chance.h"

namespace Vestra {

using namespace platform;

Ref<GDEFlowerBoardQuestData> FlowerBoardTaskDataUtils::GetData(int questID) {
  return GDEDataManager::Get<GDEFlowerBoardQuestData>(questID);
}

ItemType FlowerBoardTaskDataUtils::GetRandomSeeds() {
  const auto seeds = GDEDataManager::GetAllItems<GDEFlowerSeedsData>();
  std::vector<int> chances;
  for (const GDEFlowerSeedsData& seed : seeds) chances.push_back(seed.AppearChance);
  if (chances.empty()) Raise("there are no seeds to draw from");
  const std::string& name = seeds[AppUtils::RandomWeightedList(chances)].Name;
  ItemType type;
  if (!FromName(name, type)) Raise("there is no item {}", name);
  return type;
}

FactoryJob FlowerGardenFactoryQuestData::GetRandom() {
  OrderedMap<std::string, std::vector<Ref<GDEFlowerGardenFactoryQuestData>>> byItem;
  for (GDEFlowerGardenFactoryQuestData& row :
       GDEDataManager::GetAllItems<GDEFlowerGardenFactoryQuestData>()) {
    byItem[row.NeedItem].push_back(row);
  }
  if (byItem.size() < 2) Raise("a factory needs two kinds of flowers to work on");
  const int one = RandomInt(0, static_cast<int>(byItem.size()));
  const int other = (one + RandomInt(1, static_cast<int>(byItem.size()))) % static_cast<int>(byItem.size());
  const auto anyOf = [&byItem](int item) {
    const auto& rows = (byItem.begin() + item)->second;
    return rows[RandomInt(0, static_cast<int>(rows.size()))];
  };
  const auto first = anyOf(one), second = anyOf(other);
  return {DataItem::GetItemType(first->NeedItem), DataItem::GetItemType(second->NeedItem),
          first->Time + second->Time, first->TimeSkipJewel + second->TimeSkipJewel};
}

Ref<GDEFlowerGardenShopItemQuestData> FlowerGardenShopItemQuestData::GetData(int id) {
  return GDEDataManager::Get<GDEFlowerGardenShopItemQuestData>(id);
}

Ref<GDEFlowerGardenShopItemQuestData> FlowerGardenShopItemQuestData::GetRandom(int seed) {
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
  if (id < 1) return rows.First();
  const auto row = GDEDataManager::Get<GDEFlowerGardenShopQuestData>(id);
  return row ? row : rows.Last();
}

}  // namespace Vestra
