/*
 * Brings a player to the merge board, finds cells and items there, and fetches items until there
 * are enough. At, TypeAt, CellOf and Fetches ask the running board through its controllers. LayOut
 * instead writes only into the save it is given.
 */
#include "journeys/kit/board.h"

#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/economy/reward_controller.h"
#include "merge/quests/quest_needs.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"

namespace Journeys {

using namespace Vestra;

void GoesToBoard(Player& player) {
  player.Taps(Named("ButtonBoardMain"));
  player.Sees(Named("MoveToLobbyHUDButton"));
  player.Waits(1.5f);
}

Target At(Coord cell) { return BoardSlotController::Instance->PositionOf(cell).XY(); }

ItemType TypeAt(Coord cell) {
  const auto item = TheBoard().BoardItems->Get(cell);
  return item ? item->ItemType : ItemType::None;
}

Coord CellOf(ItemType type, bool isLocked) {
  for (const auto& item : TheBoard().ItemContentManager->ItemContents()) {
    const MergeItemLocal& saved = *item->ItemLocal;
    // An item without a cell is passed over, which also makes the dereference below valid.
    if (saved.ItemType == type && saved.Lock == isLocked && saved.Visibility == ItemVisibility::Visible &&
        item->Cell())
      return *item->Cell();
  }
  platform::Raise("The board shows no {}", platform::ToText(type));
}

void Fetches(Player& player, ItemType type, int count) {
  const Named stack{"Stack/StackButton"};
  // Counted anew before each round, so usable items that are already there count too, and with
  // enough of them nothing is tapped.
  while (CountUsableItems(MergeBoardController::Current(), type) < count) {
    // A reward is given only while no stack can be seen, so what already lies there is taken
    // first.
    if (!player.CanSee(stack)) RewardController::Instance->GetReward(type);
    player.Taps(stack);
    player.Waits(0.7f);
  }
}

void LayOut(UserData& save, std::initializer_list<ItemType> items) {
  auto& grid = (*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
  for (auto& column : grid) std::ranges::fill(column, nullptr);
  for (int place = 0; const ItemType type : items) {
    // The column comes first in the grid, yet it is filled row by row: if BoardCol were 7, place 9
    // would be column 2, row 1.
    grid[place % Define::BoardCol][place / Define::BoardCol] = MergeItemLocalFactory::CreateDefault(type);
    ++place;
  }
}

}  // namespace Journeys
