#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "savedata/tables/rows/quests.h"

// What the tables of orders, levels and the bag answer.
namespace Vestra {

namespace QuestData {

// What an order asks for: an item or a currency.
struct QuestItemData {
  ItemType item = ItemType::None;
  Currencies currency = Currencies::None;
  bool operator==(const QuestItemData&) const = default;
};

platform::Ref<GDEQuestData> GetData(int id);
platform::Ref<GDEQuestData> GetData(std::string_view id);
// A need that is neither item nor currency raises.
std::vector<std::pair<QuestItemData, int>> GetNeedItem(int id);
std::vector<ItemType> GetReward(int id);
int GetRewardCoin(int id);

// The areas of the lobby had other names once. False for a name that nobody knows.
bool TryGetAreaKey(std::string_view areaKey, std::string& newAreaKey);
// What stands for an area in the title of its custom orders. Null where the area's own name does.
const std::string_view* CustomQuestTitle(std::string_view areaKey);

}  // namespace QuestData

namespace LevelData {
platform::Ref<GDELevelData> GetData(int level);
platform::Ref<GDELevelData> GetDataNextLevel(int level);  // or the last one, like the next
platform::Ref<GDELevelData> GetDataByExp(int exp);
}  // namespace LevelData

namespace InventoryData {
platform::Ref<GDEInventoryData> GetData(int amount);  // none: the bag does not grow that far
}

}  // namespace Vestra
