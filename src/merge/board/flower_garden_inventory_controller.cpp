#include "merge/board/flower_garden_inventory_controller.h"

#include "savedata/document/user_data.h"
#include "savedata/garden/flower_garden_local.h"

namespace Vestra {

int FlowerGardenInventoryController::GetCount(ItemType type) const {
  int count = 0;
  for (const auto& stack : userData_->FlowerGardenLocal->Inventory->Slots) {
    if (stack && stack->Type == type) count += stack->Count.Get();
  }
  return count;
}

bool FlowerGardenInventoryController::RemoveItem(ItemType type) {
  for (auto& stack : userData_->FlowerGardenLocal->Inventory->Slots) {
    if (!stack || stack->Type != type) continue;
    stack->Count.Set(stack->Count.Get() - 1);
    if (stack->Count.Get() < 1) stack = nullptr;
    changed_.Send({});
    return true;
  }
  return false;
}

}  // namespace Vestra
