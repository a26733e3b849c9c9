/*
 * Makes boards from layout files, puts the grid in order after reading, and counts, lists or
 * removes the normal items on it. The grid is held by columns, so a cell is
 * BoardItems[column][row], and an empty cell is a null pointer. A board read from a save and one
 * read from a layout both pass through OnDeserialized, and the removal below relies on the equal
 * columns it leaves.
 */
#include "savedata/board/merge_board_local.h"

#include "platform/data/json.h"
#include "savedata/record.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MergeBoardLocal) {
  FIELDS(BoardIdent, BoardItems, CreateTime, LastProcessingTime, Stack, AreaLock);
  AFTER_READING(OnDeserialized);
}

MergeBoardLocal::MergeBoardLocal(MergeBoardIdent boardIdent, int col, int row)
    : BoardIdent(boardIdent), BoardItems(col, std::vector<Ptr<MergeItemLocal>>(row)) {}

Ptr<MergeBoardLocal> MergeBoardLocal::DefaultBoard() {
  // The main board is the one that must exist, so a missing file raises here; the other boards
  // come back as null.
  const auto board = FromLayout(MergeBoardIdent::Main, "board/board_main");
  if (!board) Raise("the main board has no layout");
  return board;
}

Ptr<MergeBoardLocal> MergeBoardLocal::CreateBoard(MergeBoardIdent ident) {
  switch (ident) {
    case MergeBoardIdent::LemonTree:
      return FromLayout(ident, "board/board_lemontree");
    case MergeBoardIdent::FlowerGarden:
      return FromLayout(ident, "board/board_flowergarden");
    case MergeBoardIdent::CityMan:
      return FromLayout(ident, "board/board_cityman");
    case MergeBoardIdent::Season:
      return FromLayout(ident, "board/board_season");
    case MergeBoardIdent::Fortress:
      return FromLayout(ident, "board/board_fortress");
    case MergeBoardIdent::Test:
      return FromLayout(ident, "board/board_test");
    default:
      return nullptr;
  }
}

Ptr<MergeBoardLocal> MergeBoardLocal::EventBoard(MergeBoardIdent ident) {
  return ident == MergeBoardIdent::LemonTree ? CreateBoard(ident) : nullptr;
}

Ptr<MergeBoardLocal> MergeBoardLocal::FromLayout(MergeBoardIdent ident, std::string_view layout) {
  const std::string file = std::string(layout) + ".json";
  const auto text = ReadContent(file);
  if (!text) return nullptr;
  auto board = New<MergeBoardLocal>();
  board->BoardIdent = ident;
  // This reads the grid alone, not a whole board, so the board's own step after reading has to be
  // called by hand.
  FromJson(*text, board->BoardItems, {.file = file});
  board->OnDeserialized();
  return board;
}

// The grid is a rectangle whatever the save says: every cell within it can be asked for.
void MergeBoardLocal::OnDeserialized() {
  // The longest column sets the height: columns of 7 and 9 cells both end with 9, the added ones
  // empty.
  std::size_t rows = 0;
  for (const auto& column : BoardItems) rows = std::max(rows, column.size());
  for (auto& column : BoardItems) column.resize(rows);
  DropEmpty(Stack);
}

int MergeBoardLocalExtensions::GetNormalItemCount(const Ref<MergeBoardLocal>& board, ItemType type) {
  int count = 0;
  if (!board) return count;
  for (const auto& column : board->BoardItems) {
    for (const auto& item : column) count += MergeItemLocalAssistant::IsNormal(item, type);
  }
  return count;
}

std::vector<std::string> MergeBoardLocalExtensions::GetAllNormalItems(const Ref<MergeBoardLocal>& board) {
  std::vector<std::string> names;
  if (!board) return names;
  for (const auto& column : board->BoardItems) {
    for (const auto& item : column) {
      if (MergeItemLocalAssistant::IsNormal(item, ItemType::None)) names.push_back(ToText(item->ItemType));
    }
  }
  return names;
}

// Goes row by row from row 0, across the columns, until a type's count is reached. With fewer
// items than wanted it takes those there are and still returns true; false means that nothing was
// removed.
bool MergeBoardLocalExtensions::RemoveBoardNormalItem(const Ref<MergeBoardLocal>& board,
                                                      std::span<const std::pair<ItemType, int>> items,
                                                      std::vector<Ptr<MergeItemLocal>>* removed) {
  if (!board) return false;
  auto& columns = board->BoardItems;
  const std::size_t rows = columns.empty() ? 0 : columns.front().size();
  bool any = false;
  for (const auto& [type, wanted] : items) {
    if (type == ItemType::None) continue;
    int missing = wanted;
    for (std::size_t row = 0; row < rows; ++row) {
      for (auto& column : columns) {
        // A count of zero or less is met from the start, so it removes nothing.
        if (missing <= 0 || !MergeItemLocalAssistant::IsNormal(column[row], type)) continue;
        // Handed over before the cell is cleared, so the caller's list keeps the item.
        if (removed) removed->push_back(column[row]);
        column[row] = nullptr;
        --missing;
        any = true;
      }
    }
  }
  return any;
}

}  // namespace Vestra
