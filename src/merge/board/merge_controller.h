#pragma once

#include "core/constants/items.h"
#include "merge/board/coord.h"
#include "platform/container/need.h"

namespace Vestra {

class BoardEffectController;
class GDEItemData;
class GuideController;
class ItemContent;
class ItemStackController;
class MergeBoardSlotController;
class MergeItemContentController;
class UserData;

// What happens when one item is dropped on another: two of a kind become the next, a popper frees what is in
// a bubble, a mixer takes an ingredient.
class MergeController final : public platform::Counted {
 public:
  bool PossibleMerge(const ItemContent& from, const ItemContent& to) const;
  bool PossibleMergeBubblePop(const ItemContent& from, const ItemContent& to) const;
  bool PossibleMergeMixer(const ItemContent& from, const ItemContent& to) const;
  void Merge(ItemContent& from, ItemContent& to);  // only what is possible

 private:
  ItemType MergeEquals(ItemContent& from, ItemContent& to, Coord cell);
  void Become(ItemType type, ItemContent& from, ItemContent& to, Coord cell);
  void MergeSpawnItem(const GDEItemData& gdeItemData, Coord coord);
  void MergeSpawnBubbleItem(ItemType type, int seedMerge, Coord coord);
  void MergedLogEvent(ItemType newType);

  platform::Need<MergeItemContentController> items_;
  platform::Need<MergeBoardSlotController> cells_;
  platform::Need<GuideController> _contentPossible;
  platform::Need<ItemStackController> stack_;
  platform::Need<BoardEffectController> effects_;
  platform::Need<UserData> userData_;
};

}  // namespace Vestra
