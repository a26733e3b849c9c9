/*
 * Answers questions about orders, levels and the bag from rows that GDEDataManager holds, and
 * translates old area names through a fixed list. The order functions first fetch the row and
 * answer with an empty list or 0 when there is none. Names in a row become items through DataItem
 * and, for needs only, currencies through FromName.
 */
#include "savedata/tables/quest_tables.h"

#include <algorithm>

#include "platform/object/errors.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// An entry without a customTitle is still a known area; it just carries an empty title.
struct AreaName {
  std::string_view former, present;
  std::string_view customTitle = {};
};
constexpr AreaName areaNames[] = {
    {"CentralRoad", "FrontGate"},
    {"Pool", "Terrarium"},
    {"KioskLeft", "Kiosk"},
    {"KioskRight", "Kiosk"},
    {"OrchardFrontGate", "LemonOrchard"},
    {"OrchardBackGate", "LemonOrchard"},
    {"LemonOrchard_1", "LemonOrchard"},
    {"LemonOrchard_2", "LemonOrchard"},
    {"FlowerGardenEvent", "FlowerGarden"},
    {"FlowerGardenCustom", "FlowerGardenCustom", "Flowerbed"},
    {"MazeRoad", "MazeGarden"},
    {"MansionCentralStatue", "Mansion"},
    {"MansionRightGazebo", "Mansion"},
    {"MansionLeftPool", "Mansion"},
    {"MansionOutside", "Mansion"},
    {"MainsionBackGarden", "Mansion"},  // so it stands in saves
};

// Compares exactly, case included, and only with former names: "FrontGate" gives null, since it
// stands in the list only as a present name.
const AreaName* FindArea(std::string_view key) {
  const auto found = std::ranges::find(areaNames, key, &AreaName::former);
  return found == std::end(areaNames) ? nullptr : found;
}

}  // namespace

Ref<GDEQuestData> QuestData::GetData(int id) { return GDEDataManager::Get<GDEQuestData>(id); }
Ref<GDEQuestData> QuestData::GetData(std::string_view id) { return GDEDataManager::Get<GDEQuestData>(id); }

std::vector<std::pair<QuestData::QuestItemData, int>> QuestData::GetNeedItem(int id) {
  std::vector<std::pair<QuestItemData, int>> needs;
  const auto quest = GetData(id);
  if (!quest) return needs;
  for (std::size_t i = 0; i < quest->NeedItem.size(); ++i) {
    const std::string& name = quest->NeedItem[i];
    QuestItemData need{.item = DataItem::GetItemType(name)};
    // The item is tried first, and FromName fills the currency only when there is none, so a need
    // has one of the two set.
    if (need.item == ItemType::None && !FromName(name, need.currency)) {
      Raise("quest {} needs {}, which is no item and no currency", id, name);
    }
    // at() throws when there are fewer counts than names, so no need goes out without its count.
    needs.emplace_back(need, quest->NeedItemCount.at(i));
  }
  return needs;
}

std::vector<ItemType> QuestData::GetReward(int id) {
  std::vector<ItemType> items;
  const auto quest = GetData(id);
  if (!quest) return items;
  for (const std::string& name : quest->Reward) {
    // A name without an item row is left out, so the result can be shorter than the row's list.
    if (const auto item = DataItem::GetDataByName(name)) items.push_back(item->ItemType());
  }
  return items;
}

int QuestData::GetRewardCoin(int id) {
  const auto quest = GetData(id);
  return quest ? quest->RewardCoin : 0;
}

bool QuestData::TryGetAreaKey(std::string_view areaKey, std::string& newAreaKey) {
  const AreaName* const area = FindArea(areaKey);
  // Written in both cases: an unknown key empties newAreaKey, so check the result before using it.
  newAreaKey = area ? area->present : std::string_view();
  return area;
}

const std::string_view* QuestData::CustomQuestTitle(std::string_view areaKey) {
  const AreaName* const area = FindArea(areaKey);
  // A known area without a title, such as "Pool", gives a pointer to an empty text, not null. The
  // pointer leads into the constant list and stays valid.
  return area ? &area->customTitle : nullptr;
}

Ref<GDELevelData> LevelData::GetData(int level) { return GDEDataManager::Get<GDELevelData>(level); }

Ref<GDELevelData> LevelData::GetDataNextLevel(int level) {
  const auto next = GetData(level + 1);
  return next ? next : GDEDataManager::GetAllItems<GDELevelData>().Last();
}

Ref<GDELevelData> LevelData::GetDataByExp(int exp) {
  const auto levels = GDEDataManager::GetAllItems<GDELevelData>();
  for (GDELevelData& level : levels) {
    // Takes the first row whose Exp reaches exp, which relies on rows in rising order. With 0, 20
    // and 50, an exp of 20 gives the second row, 21 the third, and 51 runs through to the last.
    if (level.Exp >= exp) return level;
  }
  return levels.Last();
}

Ref<GDEInventoryData> InventoryData::GetData(int amount) {
  return GDEDataManager::Get<GDEInventoryData>(amount);
}

}  // namespace Vestra
