#pragma once

#include "platform/container/need.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

namespace Vestra {

class FundController;
class ItemContent;
class ItemSelectController;
class MergeBoardController;
class MergeItemLocal;
class UserData;

// The bag, in which items of the main board rest. They stay items of that board, without a cell.
class ItemInventoryController final : public platform::Counted {
 public:
  static inline platform::Ref<ItemInventoryController> Instance;
  static constexpr int MaxGoldAmount = 32;  // places that coins can buy
  ItemInventoryController() { Instance = *this; }

  const platform::ReactiveList<platform::Ptr<MergeItemLocal>>& Inventory() const;
  platform::Stream<bool> EnableInventory() const;

  // --- Its places: bought for coins, and won with packs and passes
  const platform::Property<int>& Amount() const;  // the bought ones
  int TotalAmount() const;
  platform::Stream<int> ObservableTotalAmount() const;
  int MaxAmount() const { return MaxGoldAmount + TotalAmount() - Amount().Get(); }
  bool PossibleExpand() const { return Amount().Get() < MaxGoldAmount; }
  bool PossibleExpansion() const;  // the next place has a price
  int ExpansionGold() const;
  bool TryExpansion();

  bool PossiblePush() const;
  bool CheakToPush(const ItemContent& itemContent) const;
  // Ask first. Its view goes to this place of the panel below the board; without one, to its end.
  void Push(ItemContent& item, std::optional<int> pushIndex = {});
  // Onto the first free cell; an item that is dropped somewhere is placed by the caller.
  bool Pop(MergeItemLocal& item, bool isDrop);
  void SetInventoryData(MergeItemLocal& item);  // only strikes it off the list

 private:
  platform::Need<UserData> userData_;
  platform::Need<MergeBoardController> boards_;
  platform::Need<FundController> funds_;
  platform::Need<ItemSelectController> selection_;
};

}  // namespace Vestra
