#pragma once

#include <span>
#include <string>

#include "platform/object/enum.h"
#include "savedata/board/merge_item_local.h"

namespace Vestra {

// One merge board with all that lies on it.
class MergeBoardLocal final : public platform::Counted {
 public:
  using Grid = std::vector<std::vector<platform::Ptr<MergeItemLocal>>>;  // by column and row

  static void Describe(platform::Description<MergeBoardLocal>);

  MergeBoardLocal() = default;
  MergeBoardLocal(MergeBoardIdent boardIdent, int col, int row);
  static platform::Ptr<MergeBoardLocal> DefaultBoard();  // how the main board begins
  // How the other boards begin; none for those that nobody has laid out.
  static platform::Ptr<MergeBoardLocal> CreateBoard(MergeBoardIdent ident);
  static platform::Ptr<MergeBoardLocal> EventBoard(MergeBoardIdent ident);

  MergeBoardIdent BoardIdent = MergeBoardIdent::None;
  Grid BoardItems;
  platform::DateTime CreateTime = platform::DateTime::Now();
  platform::DateTime LastProcessingTime = platform::DateTime::Now();
  // Items that wait for room on the board. The last one leaves first.
  platform::ReactiveList<platform::Ptr<MergeItemLocal>> Stack;
  platform::ReactiveList<int> AreaLock;

  void InsertStack(platform::Ptr<MergeItemLocal> item) { Stack.Insert(0, std::move(item)); }
  void InsertStackLast(platform::Ptr<MergeItemLocal> item) { Stack.Add(std::move(item)); }

 private:
  static platform::Ptr<MergeBoardLocal> FromLayout(MergeBoardIdent ident, std::string_view layout);
  void OnDeserialized();
};

// Counting and taking the items of a board that the player can use. Without a board there are none.
namespace MergeBoardLocalExtensions {

int GetNormalItemCount(const platform::Ref<MergeBoardLocal>& board, ItemType type);
std::vector<std::string> GetAllNormalItems(const platform::Ref<MergeBoardLocal>& board);

// Takes so many of each kind, row by row, or what there is when it is fewer. True when anything was taken.
bool RemoveBoardNormalItem(const platform::Ref<MergeBoardLocal>& board,
                           std::span<const std::pair<ItemType, int>> items,
                           std::vector<platform::Ptr<MergeItemLocal>>* removed = nullptr);

}  // namespace MergeBoardLocalExtensions

}  // namespace Vestra
