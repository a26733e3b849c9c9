/*
 * Builds a grid of drop zones once, for the largest board, and dresses it anew for the board and
 * rows in play. SetRow first passes both values on to the zone, the background and the pivot, then
 * sets the ground of the cells. A slot takes a dropped item only if its cell is unlocked and holds
 * no other item.
 */
#include "merge/board_views/board/board_slots.h"

#include "core/constants/environment.h"
#include "core/resources/atlas_config.h"
#include "merge/board/board_cells.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_layout.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "telemetry/analytics/events/board_events.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BoardSlot) {
  BASE(DropZone);
  FIELDS(SoltBg);
}
DESCRIBE(BoardSlotController) {
  BASE(Component);
  FIELDS(_slot, _itemZone, _boardBgCtrl, _pivotSlot);
}

bool BoardSlot::Drop(ItemFacade& dragged) {
  const MergeBoardContent& board = TheBoard();
  if (!board.MergeBoardAreaLockController->IsUnlock(coord)) return false;
  const Ref<MergeItemLocal> there = board.BoardItems->Get(coord);
  // An item dropped on its own cell is accepted and goes through the same move.
  if (there && there != dragged.Item()->ItemLocal) return false;
  dragged.MoveItemTo(coord);
  AnalyticsController::LogEvent_MissionGame_Moved(true);
  return true;
}

void BoardSlotController::OnWake() {
  Instance = *this;
  const Vector2 grid(Define::BoardCol, Define::BoardRowMax);
  for (int y = 0; y < Define::BoardRowMax; ++y) {
    for (int x = 0; x < Define::BoardCol; ++x) {
      BoardSlot& slot = Instantiate(*_slot, &_pivotSlot->Object());
      slot.coord = {x, y};
      // Row 0 is at the top while anchors count from below, so y is turned round. If there were 9
      // rows, y 0 would give 8 and the anchors 8/9 to 1.
      const Vector2 corner(x, grid.y - 1 - y);
      RectTransform::Of(slot.Object()).SetAnchors(corner / grid, (corner + Vector2::One) / grid);
      slot.Object().SetActive(true);
      // Get computes its index as y * BoardCol + x, so the slots must be added in just this order.
      _slots.push_back(slot);
    }
  }
}

void BoardSlotController::SetRow(int row, MergeBoardIdent boardIdent) {
  if (GlobalVars::BoardEditor) return;
  _itemZone->SetRow(row, boardIdent);
  _boardBgCtrl->SetRow(row, boardIdent);
  _pivotSlot->SetRow(row, boardIdent);

  // A chequered pattern. In the gardens the ground shows through every other cell.
  const std::string_view garden = boardIdent == MergeBoardIdent::FlowerGarden ? "Ui_Florist_Item_Bg_02"
                                  : boardIdent == MergeBoardIdent::LemonTree  ? "Ui_Lemonl_Item_Bg_02"
                                                                              : "";
  const std::string_view dark = garden.empty() ? "Ui_Level_Item_Bg_02" : garden;
  for (const auto& slot : _slots) {
    // Cell (0, 0) has the sum 0 and is light, (1, 0) has 1 and is dark.
    const bool isDark = (slot->coord.x + slot->coord.y) % 2 == 1;
    const bool isBare = !garden.empty() && !isDark;
    // The condition becomes an alpha of 1 or 0. Cells beyond the last row turn invisible but stay
    // active: with 7 rows, those from y 7 on.
    slot->SoltBg->SetAlpha(slot->coord.y < row && !isBare);
    if (!isBare)
      slot->SoltBg->SetSprite(
          AtlasConfig::Instance->GetSprite(AtlasType::AtlasUI, isDark ? dark : "Ui_Level_Item_Bg_01"));
  }
}

}  // namespace Vestra
