/*
 * Reads and writes the saved grid of a board, which is stored by column and then by row, and
 * searches it for free cells. Items are found by walking the grid, with no reverse index, so a
 * change to a cell needs no other bookkeeping. The slot controller calls a cell free when its row
 * is unlocked and the grid holds nothing there. It builds its list of free cells anew on each
 * call.
 */
#include "merge/board/board_cells.h"

#include <algorithm>

#include "platform/object/random.h"
#include "savedata/board/merge_board_local.h"

namespace Vestra {

using namespace platform;

int MergeBoardItems::COL() const { return static_cast<int>(board_->BoardItems.size()); }
// Measured on the first column, so the grid needs at least one column, and all columns must be
// equally long.
int MergeBoardItems::ROW() const { return static_cast<int>(board_->BoardItems.at(0).size()); }

Ref<MergeItemLocal> MergeBoardItems::Get(Coord coord) const {
  // Only the far edges are tested here; callers must not pass negative coordinates.
  if (coord.x >= COL() || coord.y >= ROW()) return {};
  return board_->BoardItems.at(coord.x).at(coord.y);
}

std::optional<Coord> MergeBoardItems::GetCoord(const MergeItemLocal& item) const {
  for (int x = 0; const auto& column : board_->BoardItems) {
    // Compares addresses, not contents, so two items of the same type are never taken for each
    // other.
    const auto cell = std::ranges::find(column, &item, &Ptr<MergeItemLocal>::Get);
    if (cell != column.end()) return Coord{x, static_cast<int>(cell - column.begin())};
    ++x;
  }
  return {};
}

int MergeBoardItems::GetIndex(const MergeItemLocal& item) const {
  const auto cell = GetCoord(item);
  return cell ? cell->y * ROW() + cell->x : -1;
}

void MergeBoardItems::SetItem(MergeItemLocal& item, Coord coord) {
  board_->BoardItems.at(coord.x).at(coord.y) = item;
}

bool MergeBoardItems::Remove(const MergeItemLocal& item) {
  const auto cell = GetCoord(item);
  if (cell) board_->BoardItems[cell->x][cell->y] = nullptr;
  return cell.has_value();
}

bool MergeBoardSlotController::IsEmpty(Coord coord) const {
  return rows_->IsUnlock(coord) && !items_->Get(coord);
}

std::vector<Coord> MergeBoardSlotController::FreeCells() const {
  std::vector<Coord> cells;
  for (int y = 0; y < items_->ROW(); ++y) {
    for (int x = 0; x < items_->COL(); ++x) {
      if (IsEmpty({x, y})) cells.push_back({x, y});
    }
  }
  return cells;
}

std::optional<Coord> MergeBoardSlotController::FirstFree(Coord::Cells cells, Coord except) const {
  // The cell is returned as a copy because GetEmptyAny passes a temporary list. The default
  // exception, (-1, -1), equals no cell of the board, so it leaves nothing out.
  const auto free = std::ranges::find_if(cells, [&](Coord cell) { return cell != except && IsEmpty(cell); });
  return free == cells.end() ? std::nullopt : std::optional(*free);
}

std::optional<Coord> MergeBoardSlotController::GetEmptyAnyRandom() const {
  const std::vector<Coord> cells = FreeCells();
  if (cells.empty()) return {};
  return cells[RandomInt(0, static_cast<int>(cells.size()))];
}

std::optional<Coord> MergeBoardSlotController::GetEmptyNearestFromStack() const {
  const std::vector<Coord> cells = FreeCells();
  if (cells.empty()) return {};
  // On a tie the first cell in the list wins: (1, 0) and (0, 1) both measure 1, and (1, 0) comes
  // first because the list runs row by row.
  return std::ranges::min(cells, {}, [](Coord cell) { return Coord::SqrMagnitude(cell, Coord::Zero); });
}

}  // namespace Vestra
