/*
 * Answers questions about items from the loaded tables: rows by number or name, the chain of an
 * item, and the progress of the collection book. Three indexes are worked out from the tables
 * through FromTables: rows by name, items by chain, and the items that stand for chains under a
 * book tag. The last one is built on the second. Lookups by number rely on a chain's levels
 * following its own number, while the book counts also ask ItemCollectionController, whose
 * Instance must exist by then.
 */
#include "savedata/tables/items/data_item.h"

#include <algorithm>
#include <map>

#include "core/helpers/debug.h"
#include "core/helpers/enum_tool.h"
#include "merge/board/item_collection_controller.h"
#include "platform/object/described.h"
#include "platform/object/ordered_map.h"
#include "platform/text/text_map.h"
#include "platform/text/texts.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int flowerGarden = 33000;  // its items are numbered from here up to twice this

using Chains = OrderedMap<ItemCategory, std::vector<ItemType>>;

// Keys are in small letters, so lookups must put the name through InSmallAscii too. When two rows
// share a name, emplace keeps the first and the second is only logged.
TextMap<Ref<GDEItemData>> DictByName() {
  TextMap<Ref<GDEItemData>> byName;
  for (GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
    if (!byName.emplace(InSmallAscii(item.Name), item).second) {
      Debug::LogErrorFormat("two items have the name {}", item.Name);
    }
  }
  return byName;
}

// Items stay in the order in which the table gives them and are not sorted here. IsMaxLevel and
// BookItemTypeMap take the position in the chain for the level, so they depend on that order.
Chains DictItemCategory() {
  Chains chains;
  for (const GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
    chains[DataItem::GetCategory(item.ItemType())].push_back(item.ItemType());
  }
  return chains;
}

// Silent for a chain without items; GetItemTypes adds the log. The pointer leads into the index,
// so it should not be kept across a new load of the tables.
const std::vector<ItemType>* FindChain(ItemCategory category) {
  const Chains& chains = FromTables<&DictItemCategory>();
  const auto found = chains.find(category);
  return found == chains.end() ? nullptr : &found->second;
}

using BookTags = std::map<BookTagType, std::vector<ItemType>>;

// The fifth item stands for its chain, or the last one of a shorter chain.
BookTags BookItemTypeMap() {
  BookTags tags;
  for (const GDEItemCategoryData& category : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    const ItemCategory chain = DataItem::GetItemCategoryInfo(category.Key);
    // These rows are skipped before GetItemTypes is asked, because that would log an error for a
    // chain without items.
    if (category.BookTagType == BookTagType::None || chain == ItemCategory()) continue;
    const std::vector<ItemType>& types = DataItem::GetItemTypes(chain);
    if (!types.empty())
      tags[category.BookTagType].push_back(types[std::min<std::size_t>(4, types.size() - 1)]);
  }
  return tags;
}

bool IsCollected(ItemType type) { return ItemCollectionController::Instance->HasCollection(type); }
bool IsDiscovered(ItemType type) {
  return IsCollected(type) || ItemCollectionController::Instance->HasCollectionQuest(type);
}

// The predicate is given each item type of the chain. A chain without items counts 0, and
// GetItemTypes logs it.
template <class Counts>
int CountItems(ItemCategory chain, Counts counts) {
  return static_cast<int>(std::ranges::count_if(DataItem::GetItemTypes(chain), counts));
}

// Compares the table keys with the text of the chain. The first row with that key decides, and a
// chain without a row is not in the book.
bool IsInBook(ItemCategory chain) {
  const std::string name = ToText(chain);
  for (const GDEItemCategoryData& category : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    if (category.Key == name) return category.BookTagType != BookTagType::None;
  }
  return false;
}

template <class Counts>
int CountItemsOfBook(Counts counts) {
  int count = 0;
  for (const GDEItemCategoryData& category : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    if (category.BookTagType == BookTagType::None) continue;
    count += CountItems(DataItem::GetItemCategoryInfo(category.Key), counts);
  }
  return count;
}

// The number of a chain is itself no level: chain 30 has its first item at 31.
constexpr ItemType First(ItemCategory category) {
  return static_cast<ItemType>(static_cast<int>(category) + 1);
}
// Knows nothing of where a chain ends: after 59 comes 60, the number of the next chain. Callers
// find out from the missing row.
constexpr ItemType Next(ItemType type) { return static_cast<ItemType>(static_cast<int>(type) + 1); }

// Lets functions that return a reference answer with an empty list without pointing at a
// temporary.
const std::vector<ItemType> noItems;

}  // namespace

bool DataItem::IsFlowerGardenItem(ItemType type) {
  const int number = static_cast<int>(type);
  return number >= flowerGarden && number < 2 * flowerGarden;
}

// Decided by chain, so all levels of these four chains count.
bool DataItem::IsFlowerGardenFixedItem(ItemType type) {
  switch (GetCategory(type)) {
    case ItemCategory::hua_shui_chanpin:
    case ItemCategory::hua_turang_chanpin:
    case ItemCategory::hua_guo_chanpin:
    case ItemCategory::hua_guang_chanpin:
      return true;
    default:
      return false;
  }
}

Ref<GDEItemData> DataItem::GetData(ItemType type) {
  return GDEDataManager::Get<GDEItemData>(static_cast<int>(type));
}
Ref<GDEItemData> DataItem::GetFirstData(ItemCategory itemCategory) { return GetData(First(itemCategory)); }
Ref<GDEItemData> DataItem::NexItemData(ItemType type) { return GetData(Next(type)); }
// Goes by the next number and not by the Merge name, so it can differ from what GetDataMergeItem
// finds.
bool DataItem::HasNextLevelData(ItemType type) { return static_cast<bool>(NexItemData(type)); }

// A row with an empty Merge gives an empty result without a log, because GetDataByName does not
// report empty names.
Ref<GDEItemData> DataItem::GetDataMergeItem(ItemType type) {
  const auto data = GetData(type);
  return data ? GetDataByName(data->Merge) : nullptr;
}

Ref<GDEItemData> DataItem::GetDataByName(std::string_view name) {
  Ref<GDEItemData> data;
  if (!GetDataByName(name, data) && !name.empty()) {
    Debug::LogErrorFormat("not found ItemData by name : {}", name);
  }
  return data;
}

bool DataItem::GetDataByName(std::string_view name, Ref<GDEItemData>& data) {
  const auto& byName = FromTables<&DictByName>();
  const auto found = byName.find(InSmallAscii(name));
  // The caller's reference is written on failure too, so no old row stays in it. The empty name is
  // refused even if a row without a name is in the index.
  data = name.empty() || found == byName.end() ? nullptr : found->second;
  return static_cast<bool>(data);
}

ItemType DataItem::GetItemType(std::string_view name) {
  Ref<GDEItemData> data;
  return GetDataByName(name, data) ? data->ItemType() : ItemType::None;
}

std::string DataItem::GetName(ItemType type) {
  const auto data = GetData(type);
  return data ? data->Name : std::string();
}
std::string DataItem::GetNameLocKey(ItemType type) { return "ItemName_" + GetName(type); }
std::string DataItem::GetNameLoc(ItemType type) { return AppUtils::I2Format(GetNameLocKey(type)); }
std::string DataItem::GetDescLoc(ItemType type) { return AppUtils::I2Format("ItemDesc_" + GetName(type)); }

bool DataItem::IsEventItem(ItemType type) {
  const auto data = GetData(type);
  return data && data->EventKey == "Lemon";
}

// Two items make one of the next level, so the worth doubles: level 1 is worth 1, level 5 is 1 <<
// 4 = 16. The max keeps level 0 from shifting by a negative number.
std::int64_t DataItem::GetItemLevelTextPoint(const GDEItemData& data) {
  return std::int64_t{1} << std::max(0, data.Level - 1);
}
std::int64_t DataItem::GetItemLevelTextPoint(ItemType type) {
  const auto data = GetData(type);
  return data ? GetItemLevelTextPoint(*data) : 0;
}

const std::vector<ItemType>& DataItem::GetItemTypes(ItemCategory category) {
  const std::vector<ItemType>* const chain = FindChain(category);
  if (!chain) Debug::LogErrorFormat("not found ItemCategory : {}", EnumTool::ToEnumString(category));
  return chain ? *chain : noItems;
}

int DataItem::GetItemTypeCount(ItemCategory category) {
  return static_cast<int>(GetItemTypes(category).size());
}

// Compares with the last item of the chain and does not look at the level number. An unknown chain
// gives false.
bool DataItem::IsMaxLevel(ItemType type) {
  const std::vector<ItemType>& types = GetItemTypes(GetCategory(type));
  return !types.empty() && types.back() == type;
}

ItemCategory DataItem::GetItemCategoryInfo(std::string_view name) {
  ItemCategory category{};
  return FromText(typeOf<ItemCategory>, &category, name) ? category : ItemCategory();
}

const std::vector<ItemType>& DataItem::GetBookTagMap(BookTagType tagType) {
  const BookTags& tags = FromTables<&BookItemTypeMap>();
  const auto found = tags.find(tagType);
  return found == tags.end() ? noItems : found->second;
}

// The book is checked first, so a chain outside it gives 0 even if its items were collected.
int DataItem::GetObtainItemCount(ItemType type) {
  const ItemCategory chain = GetCategory(type);
  return IsInBook(chain) ? CountItems(chain, IsCollected) : 0;
}
// Unlike GetObtainItemCount, this does not ask whether the chain is in the book.
int DataItem::GetDiscoveredItemCount(ItemType type) { return CountItems(GetCategory(type), IsDiscovered); }
// Counts collected items only; those known just through HasCollectionQuest are left out.
int DataItem::GetAllDiscoveredItemCount() { return CountItemsOfBook(IsCollected); }
int DataItem::GetCurrentAllDiscoveredItemCount() {
  return CountItemsOfBook([](ItemType) { return true; });
}

// Names and counts belong together by position, and the longer list is cut. An unknown name drops
// its count as well: {gold_01, Unknown, XP_01} with {2, 3} gives only Gold_01 with 2.
std::vector<std::pair<ItemType, int>> DataItem::Parser(const std::vector<std::string>& names,
                                                       const std::vector<int>& counts) {
  std::vector<std::pair<ItemType, int>> items;
  for (std::size_t i = 0; i < std::min(names.size(), counts.size()); ++i) {
    const ItemType type = GetItemType(names[i]);
    if (type != ItemType::None) items.emplace_back(type, counts[i]);
  }
  return items;
}

}  // namespace Vestra
