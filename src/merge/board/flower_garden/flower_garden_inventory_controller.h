#pragma once

#include <optional>

#include "core/constants/items.h"
#include "platform/container/need.h"
#include "platform/stream/stream.h"

namespace Vestra {

class FlowerGardenInventorySlotLocal;
class UserData;

// The grown flowers that the player has stored, in stacks of up to ten. A slot that there is not raises.
class FlowerGardenInventoryController final : public platform::Counted {
 public:
  static inline platform::Ref<FlowerGardenInventoryController> Instance;
  using Stack = std::pair<ItemType, int>;

  // --- By kind
  int GetCount(ItemType type) const;
  bool PossibleAddItem(ItemType type) const;
  bool AddItem(ItemType type);     // to the first stack with room, else to a new one
  bool RemoveItem(ItemType type);  // one of the first stack; false when there is none

  // --- By slot
  std::optional<Stack> GetSlot(int slot_index) const;
  std::vector<std::pair<Stack, int>> GetAllExistSlot() const;  // each with its slot
  bool AddItem(int slot_index, int count);
  bool RemoveItem(int slot_index, int count) { return AddItem(slot_index, -count); }
  bool IsSameType(int from_index, int to_index) const;
  std::optional<int> Merge(int from_index, int to_index);  // what is left over, if anything
  void Swap(int fromIndex, int toIndex);

  platform::SignalStream ObservableChanged() const { return changed_.Values(); }
  platform::Stream<std::pair<int, int>> ObservableSwap() const { return swapped_.Values(); }
  platform::Stream<std::optional<Stack>> ObservableSlot(int slot_index);
  platform::Stream<bool> EnableInventory() const;

 protected:
  void OnMade() override { Instance = *this; }

 private:
  using Slot = platform::Ptr<FlowerGardenInventorySlotLocal>;
  std::vector<Slot>& Slots() const;
  Slot& SlotAt(int index) const;
  std::optional<int> SlotWithRoomFor(ItemType type) const;

  platform::Need<UserData> userData_;
  platform::Subject<platform::Nothing> changed_;
  platform::Subject<std::pair<int, int>> swapped_;
};

}  // namespace Vestra
