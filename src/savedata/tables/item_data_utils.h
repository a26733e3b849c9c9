#pragma once

#include "savedata/board/merge_board_local.h"
#include "savedata/tables/data_item.h"
#if __has_include("savedata/document/user_data.h")
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_garden_local.h"
#endif

namespace Vestra {

class UserData;

// The items that the player has: in the bag, on the boards and in their stacks.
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

// The waiting items of the stack do not count.
template <class Save = UserData>
int GetTotalUsableItemCount(ItemType type) {
  const auto& save = *Save::Instance;
  int count = 0;
  if (GetBoard(type) == MergeBoardIdent::FlowerGarden) {
    for (const auto& slot : save.FlowerGardenLocal->Inventory->Slots) {
      if (slot && slot->Type == type) count += slot->Count.Get();
    }
  } else {
    for (const auto& item : save.Inventory) count += item->ItemType == type;
  }
  const auto* const board = save.DictBoardLocals.Find(GetBoard(type));
  return board ? count + MergeBoardLocalExtensions::GetNormalItemCount(*board, type) : count;
}

}  // namespace ItemDataUtils

}  // namespace Vestra
