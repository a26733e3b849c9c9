#pragma once

#include "core/constants/items.h"
#include "merge/board/coord.h"
#include "platform/container/need.h"
#include "platform/stream/property.h"

namespace Vestra {

class BoardSlotController;
class FundController;
class GetEffectController;
class ItemContent;
class ItemSelectController;
class ItemStackController;
class MergeBoardController;
class MergeItemLocal;
class UserData;

// Sells items. The last sale can be taken back until the player turns to another item.
class ItemSaleController final : public platform::Counted {
 public:
  ItemSaleController();

  void Sale(ItemContent& item);
  void UndoSale();
  void Clear() { _lastSale.Set(nullptr); }
  bool HasBeenSold(ItemType type) const;

  const platform::Property<platform::Ptr<MergeItemLocal>>& LastSale() const { return _lastSale; }
  platform::Stream<bool> PossibleUndoSale() const;

 private:
  platform::Need<FundController> funds_;
  platform::Need<MergeBoardController> boards_;
  platform::Need<ItemSelectController> selection_;
  platform::Need<ItemStackController> stack_;
  platform::Need<GetEffectController> effects_;
  platform::NeedLater<BoardSlotController> slots_;
  platform::Need<UserData> userData_;
  platform::Property<platform::Ptr<MergeItemLocal>> _lastSale;
  Coord _lastCoord;
};

}  // namespace Vestra
