/*
 * Stores grown flowers as stacks in the saved slots, where a null slot is an empty one. Adding,
 * removing and merging all end in the AddItem that takes a slot, which changes the count, clears a
 * used-up stack and signals the change. Swap exchanges whole slots and signals for itself. Slots
 * keep their positions when one of them empties, so an index stays meaningful to callers.
 */
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"

#include <algorithm>

#include "merge/board/merge_board_controller.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;
using Flowers = FlowerGardenInventoryController;

// A reference into the save, so what is written through it changes the saved data directly.
std::vector<Flowers::Slot>& Flowers::Slots() const { return userData_->FlowerGardenLocal->Inventory->Slots; }

Flowers::Slot& Flowers::SlotAt(int index) const {
  if (index < 0 || index >= std::ssize(Slots())) Raise("FlowerGarden inven slot index error {}", index);
  return Slots()[index];
}

// --- By kind

int Flowers::GetCount(ItemType type) const {
  int count = 0;
  for (const Slot& stack : Slots()) {
    if (stack && stack->Type == type) count += stack->Count.Get();
  }
  return count;
}

std::optional<int> Flowers::SlotWithRoomFor(ItemType type) const {
  auto slot = std::ranges::find_if(
      Slots(), [type](const Slot& stack) { return stack && stack->Type == type && !stack->IsFull(); });
  // An empty slot is the second choice, even if it comes earlier: with slot 0 empty and a stack
  // with room in slot 1, the flower goes to slot 1.
  if (slot == Slots().end()) slot = std::ranges::find_if(Slots(), [](const Slot& stack) { return !stack; });
  if (slot == Slots().end()) return {};
  return slot - Slots().begin();
}

bool Flowers::PossibleAddItem(ItemType type) const {
  // Only garden items of the highest level are stored. The last term asks whether a slot was
  // found, not for its number, so slot 0 counts as yes.
  return DataItem::IsFlowerGardenItem(type) && DataItem::IsMaxLevel(type) && SlotWithRoomFor(type);
}

bool Flowers::AddItem(ItemType type) {
  if (!PossibleAddItem(type)) return false;
  const int index = *SlotWithRoomFor(type);
  // The stack has to exist before the call below, which refuses an empty slot. Its count is raised
  // there, and its type is set before the change is signaled.
  if (!SlotAt(index)) SlotAt(index) = New<FlowerGardenInventorySlotLocal>();
  SlotAt(index)->Type = type;
  return AddItem(index, 1);
}

bool Flowers::RemoveItem(ItemType type) {
  const auto slot =
      std::ranges::find_if(Slots(), [type](const Slot& stack) { return stack && stack->Type == type; });
  return slot != Slots().end() && RemoveItem(static_cast<int>(slot - Slots().begin()), 1);
}

// --- By slot

std::optional<Flowers::Stack> Flowers::GetSlot(int slot_index) const {
  const Slot& stack = SlotAt(slot_index);
  return stack ? std::optional(stack->ValueTuple()) : std::nullopt;
}

std::vector<std::pair<Flowers::Stack, int>> Flowers::GetAllExistSlot() const {
  std::vector<std::pair<Stack, int>> all;
  for (int index = 0; index < std::ssize(Slots()); ++index) {
    if (const auto stack = GetSlot(index)) all.emplace_back(*stack, index);
  }
  return all;
}

bool Flowers::AddItem(int slot_index, int count) {
  Slot& stack = SlotAt(slot_index);
  if (!stack) return false;
  // A negative count removes. No upper limit is applied here: SlotWithRoomFor and Merge see to the
  // room beforehand, and other callers must do so too.
  stack->Count.Set(stack->Count.Get() + count);
  // Taking more than there is also empties the slot: 3 and -5 make -2, and the stack goes. As
  // stack refers to the slot itself, this clears it in the save.
  if (stack->Count.Get() < 1) stack = nullptr;
  changed_.Send({});
  return true;
}

bool Flowers::IsSameType(int from_index, int to_index) const {
  return SlotAt(from_index) && SlotAt(to_index) && SlotAt(from_index)->Type == SlotAt(to_index)->Type;
}

std::optional<int> Flowers::Merge(int from_index, int to_index) {
  const auto from = GetSlot(from_index), to = GetSlot(to_index);
  if (!from || !to) return {};
  // With a limit of 10, 5 flowers merged onto 8 move 2 and leave 3. The types are not compared
  // here, so callers check IsSameType first.
  const int moved = std::min(Define::FlowerGardenInventoryItemViewMax - to->second, from->second);
  // A slot merged with itself stays as it is, and its whole count is returned as left over.
  if (moved > 0 && from_index != to_index) {
    RemoveItem(from_index, moved);
    AddItem(to_index, moved);
  }
  return GetSlot(from_index).transform([](const Stack& left) { return left.second; });
}

void Flowers::Swap(int fromIndex, int toIndex) {
  // Exchanges the pointers and not the contents, so either slot may be empty.
  std::swap(SlotAt(fromIndex), SlotAt(toIndex));
  changed_.Send({});
  swapped_.Send({fromIndex, toIndex});
}

Stream<std::optional<Flowers::Stack>> Flowers::ObservableSlot(int slot_index) {
  // Called for its range check alone: a wrong index raises at once and not later inside the
  // stream.
  SlotAt(slot_index);
  // The signal put in front gives a new listener the present state without waiting for a change.
  // The captured Ref keeps the controller alive as long as the stream needs it.
  return ObservableChanged().StartWith(Nothing()).GatherPerFrame().Map(
      [self = Ref(*this), slot_index](Nothing) { return self->GetSlot(slot_index); });
}

Stream<bool> Flowers::EnableInventory() const {
  return MergeBoardController::Instance->ObservableIsIdent(MergeBoardIdent::FlowerGarden);
}

}  // namespace Vestra
