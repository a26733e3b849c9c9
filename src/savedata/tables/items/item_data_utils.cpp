/*
 * Counts, values and takes the items of the player. The row of an item names its board, and the
 * save supplies that board, its stack and the bag; for flowers, counting and taking go to
 * FlowerGardenInventoryController instead of the bag. Counts are per item type, while points add
 * up a whole chain in items of its first level. Taking goes through the board first and the
 * inventory second, handing on the number still missing.
 */
#include "savedata/tables/items/item_data_utils.h"

#include <algorithm>

#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/quests/quest_needs.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

// Empty when the save has no such board, so callers that read the board must check it first.
Ref<MergeBoardLocal> BoardOf(MergeBoardIdent ident) {
  const auto* const board = TheSave().DictBoardLocals.Find(ident);
  return board ? Ref<MergeBoardLocal>(*board) : nullptr;
}

// The row of the first level speaks for the whole chain. Without that row the chain is looked for
// on the main board.
MergeBoardIdent BoardOfChain(ItemCategory category) {
  const auto first = DataItem::GetFirstData(category);
  return first ? ItemDataUtils::GetBoard(*first) : MergeBoardIdent::Main;
}

bool IsFlower(ItemType type) { return ItemDataUtils::GetBoard(type) == MergeBoardIdent::FlowerGarden; }

// Does not look at PossibleBoard, so an item in a row that can't be used yet still adds its
// points.
bool IsFree(const MergeItemLocal& item) {
  return !item.Lock && !item.InsideBubble && item.Visibility == ItemVisibility::Visible;
}

// Items of other chains add 0, so callers can run over mixed lists. An item of level 3 adds 4.
std::int64_t PointsIn(const MergeItemLocal& item, ItemCategory category) {
  return DataItem::GetCategory(item.ItemType) == category ? DataItem::GetItemLevelTextPoint(item.ItemType)
                                                          : 0;
}

// For lists without gaps, as each entry is dereferenced. The cells of a board can be empty, so
// GetBoardItemPoint has a loop of its own.
template <class Items>
std::int64_t PointsOf(const Items& items, ItemCategory category) {
  std::int64_t points = 0;
  for (const auto& item : items) points += PointsIn(*item, category);
  return points;
}

}  // namespace

bool ItemDataUtils::IsLemonEventItem(const GDEItemData& item) { return item.EventKey == "Lemon"; }
bool ItemDataUtils::IsFlowerEventItem(const GDEItemData& item) { return item.EventKey == "Flower"; }
bool ItemDataUtils::IsCityManEventItem(const GDEItemData& item) { return item.EventKey == "CityMan"; }
bool ItemDataUtils::IsFortressEventItem(const GDEItemData& item) { return item.EventKey == "Fortress"; }
bool ItemDataUtils::IsSeasonEventItem(const GDEItemData& item) { return item.EventKey == "Season"; }
bool ItemDataUtils::IsEventItem(const GDEItemData& item) { return !item.EventKey.empty(); }

// The keys exclude each other, so the order of the checks does not matter. A key that is not known
// here leads to the main board.
MergeBoardIdent ItemDataUtils::GetBoard(const GDEItemData& item) {
  if (IsLemonEventItem(item)) return MergeBoardIdent::LemonTree;
  if (IsFlowerEventItem(item)) return MergeBoardIdent::FlowerGarden;
  if (IsCityManEventItem(item)) return MergeBoardIdent::CityMan;
  if (IsSeasonEventItem(item)) return MergeBoardIdent::Season;
  if (IsFortressEventItem(item)) return MergeBoardIdent::Fortress;
  return MergeBoardIdent::Main;
}

MergeBoardIdent ItemDataUtils::GetBoard(ItemType itemType) {
  const auto item = DataItem::GetData(itemType);
  return item ? GetBoard(*item) : MergeBoardIdent::Main;
}

// --- Counting

int ItemDataUtils::GetInventoryItemCount(ItemType type) {
  // Flowers are never looked for in the bag.
  if (IsFlower(type)) return FlowerGardenInventoryController::Instance->GetCount(type);
  const auto& bag = TheSave().Inventory;
  return static_cast<int>(
      std::ranges::count_if(bag, [type](const auto& item) { return item->ItemType == type; }));
}

int ItemDataUtils::GetQueueItemCount(ItemType type) {
  const auto board = BoardOf(GetBoard(type));
  // Without a board there is no stack, so nothing is waiting.
  if (!board) return 0;
  return static_cast<int>(
      std::ranges::count_if(board->Stack, [type](const auto& item) { return item->ItemType == type; }));
}

int ItemDataUtils::GetBoardItemCount(ItemType type) {
  if (type == ItemType::None) return 0;
  return MergeBoardLocalExtensions::GetNormalItemCount(BoardOf(GetBoard(type)), type);
}

int ItemDataUtils::GetTotalItemCount(ItemType type) {
  return GetTotalUsableItemCount(type) + GetQueueItemCount(type);
}

// Matches what RemoveTotalUsableItems can draw on: the board and the inventory, but not the stack.
int ItemDataUtils::GetTotalUsableItemCount(ItemType type) {
  return GetInventoryItemCount(type) + GetBoardItemCount(type);
}

std::int64_t ItemDataUtils::GetInventoryItemPoint(ItemCategory category) {
  return PointsOf(TheSave().Inventory, category);
}

std::int64_t ItemDataUtils::GetQueueItemPoint(ItemCategory category) {
  const auto board = BoardOf(BoardOfChain(category));
  return board ? PointsOf(board->Stack, category) : 0;
}

std::int64_t ItemDataUtils::GetBoardItemPoint(ItemCategory category) {
  const auto board = BoardOf(BoardOfChain(category));
  std::int64_t points = 0;
  if (!board) return points;
  for (const auto& column : board->BoardItems) {
    for (const auto& item : column) {
      // Empty cells are skipped, and so are items that are locked, in a bubble or not visible.
      if (item && IsFree(*item)) points += PointsIn(*item, category);
    }
  }
  return points;
}

// Includes the stack, unlike GetTotalUsableItemCount.
std::int64_t ItemDataUtils::GetTotalItemPoint(ItemCategory category) {
  return GetInventoryItemPoint(category) + GetQueueItemPoint(category) + GetBoardItemPoint(category);
}

// --- Taking

bool ItemDataUtils::RemoveTotalUsableItems(ItemType itemType, int count) {
  // What the board can't supply is passed on to the inventory. With 3 wanted, none on the board
  // and 1 in the bag, rest is 3 and left is 2: the log then names 0 and 1 as taken. Nothing is put
  // back, so a caller that needs all or nothing must count with GetTotalUsableItemCount first.
  const int rest = RemoveBoardItems(itemType, count);
  if (rest <= 0) return true;
  const int left = RemoveInventoryItems(itemType, rest);
  if (left == 0) return true;
  AppUtils::Error(Format(
      "Item not consumed properly! Item:{} required:{} / Board consumption:{}, Inventory consumption:{}",
      ToText(itemType), count, count - rest, rest - left));
  return false;
}

int ItemDataUtils::RemoveBoardItems(ItemType itemType, int count) {
  return TakeUsableItems(GetBoard(itemType), itemType, count);
}

// Returns how many are still missing, so 0 means that all were taken.
int ItemDataUtils::RemoveInventoryItems(ItemType itemType, int count) {
  int left = count;
  if (IsFlower(itemType)) {
    while (left > 0 && FlowerGardenInventoryController::Instance->RemoveItem(itemType)) --left;
    // Flowers leave one by one until the controller refuses; the bag is not touched for them.
    return left;
  }
  auto& bag = TheSave().Inventory;
  for (std::size_t i = 0; i < bag.Size() && left > 0;) {
    if (bag[i]->ItemType != itemType) {
      ++i;
      continue;
    }
    // The next item moves into this place, so i stays where it is. Moving on would skip the second
    // of two neighbours.
    bag.RemoveAt(i);
    --left;
  }
  return left;
}

}  // namespace Vestra
