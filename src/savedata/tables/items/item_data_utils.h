#pragma once

#include "savedata/tables/items/data_item.h"

namespace Vestra {

// The items that the player has: in the bag, on the boards, and in the stacks that wait for room there.
// Flowers have an inventory of their own in place of the bag.
namespace ItemDataUtils {

bool IsLemonEventItem(const GDEItemData& item);
bool IsFlowerEventItem(const GDEItemData& item);
bool IsCityManEventItem(const GDEItemData& item);
bool IsFortressEventItem(const GDEItemData& item);
bool IsSeasonEventItem(const GDEItemData& item);
bool IsEventItem(const GDEItemData& item);

// On which board it lies.
MergeBoardIdent GetBoard(const GDEItemData& item);
MergeBoardIdent GetBoard(ItemType itemType);

int GetInventoryItemCount(ItemType type);
int GetQueueItemCount(ItemType type);
int GetBoardItemCount(ItemType type);  // those that can be used
int GetTotalItemCount(ItemType type);
int GetTotalUsableItemCount(ItemType type);  // without the stack

// What all items of a chain are worth, counted in items of its first level.
std::int64_t GetInventoryItemPoint(ItemCategory category);
std::int64_t GetQueueItemPoint(ItemCategory category);
std::int64_t GetBoardItemPoint(ItemCategory category);
std::int64_t GetTotalItemPoint(ItemCategory category);

// Takes them from the board first, then from the bag. False when there were fewer: those are gone.
bool RemoveTotalUsableItems(ItemType itemType, int count);
int RemoveBoardItems(ItemType itemType, int count);  // how many are missing
int RemoveInventoryItems(ItemType itemType, int count);

}  // namespace ItemDataUtils

}  // namespace Vestra
