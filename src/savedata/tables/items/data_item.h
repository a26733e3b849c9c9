#pragma once

#include "savedata/tables/rows/items.h"

// The items of the merge game and their chains.
namespace Vestra::DataItem {

// --- By number: a chain is a multiple of 30, and its levels are numbered from there on

constexpr ItemCategory GetCategory(ItemType type) {
  return static_cast<ItemCategory>(static_cast<int>(type) / 30 * 30);
}
constexpr int GetLevel(ItemType type) { return static_cast<int>(type) % 30; }
bool IsFlowerGardenItem(ItemType type);
bool IsFlowerGardenFixedItem(ItemType type);

// --- Rows, empty when there is none

platform::Ref<GDEItemData> GetData(ItemType type);
platform::Ref<GDEItemData> GetFirstData(ItemCategory itemCategory);
platform::Ref<GDEItemData> NexItemData(ItemType type);  // of the next number
bool HasNextLevelData(ItemType type);
platform::Ref<GDEItemData> GetDataMergeItem(ItemType type);  // what two of them become
// In any case of letters. The log tells of an unknown name.
platform::Ref<GDEItemData> GetDataByName(std::string_view name);
bool GetDataByName(std::string_view name, platform::Ref<GDEItemData>& data);  // and this one does not

ItemType GetItemType(std::string_view name);  // None for an unknown name
std::string GetName(ItemType type);
std::string GetNameLocKey(ItemType type);
std::string GetNameLoc(ItemType type);
std::string GetDescLoc(ItemType type);
bool IsEventItem(ItemType type);  // of the lemon tree; see ItemDataUtils for all events
// How many items of the first level it is worth; 0 without a row.
std::int64_t GetItemLevelTextPoint(const GDEItemData& data);
std::int64_t GetItemLevelTextPoint(ItemType type);

// --- Chains

// In rising level. The log tells of a chain without items.
const std::vector<ItemType>& GetItemTypes(ItemCategory category);
int GetItemTypeCount(ItemCategory category);
bool IsMaxLevel(ItemType type);
ItemCategory GetItemCategoryInfo(std::string_view name);          // 0 for an unknown name
const std::vector<ItemType>& GetBookTagMap(BookTagType tagType);  // one item of each chain under the tag

// --- The collection book

int GetObtainItemCount(ItemType type);      // of its chain; 0 for a chain that is not in the book
int GetDiscoveredItemCount(ItemType type);  // also those that were only seen
int GetAllDiscoveredItemCount();            // of all chains in the book
int GetCurrentAllDiscoveredItemCount();     // how many there are to discover

inline int AllRedCount = 0;  // new items that the collection book marks

// Names with their counts, as tables hold them, without the names that are no items.
std::vector<std::pair<ItemType, int>> Parser(const std::vector<std::string>& names,
                                             const std::vector<int>& counts);

}  // namespace Vestra::DataItem
