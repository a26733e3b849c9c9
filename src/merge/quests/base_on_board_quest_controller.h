#pragma once

#include <span>

#include "merge/quests/quest_needs.h"

namespace Vestra {

// For quests whose items lie on another board than the main one.
class BaseOnBoardQuestController : public platform::Counted {
 public:
  int GetItemCount(ItemType type) const { return CountUsableItems(_ident, type); }
  std::vector<TakenItem> RemoveBoardItem(
      std::span<const std::pair<ItemType, int>> removeItems);  // or what there is
  int GetQuestEventPoints(int id) const;

 protected:
  MergeBoardIdent _ident = MergeBoardIdent::None;
};

}  // namespace Vestra
