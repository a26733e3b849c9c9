#include "city/economy/inventory.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"

namespace Ostrel {

using namespace platform;

Inventory::Inventory(const std::optional<JsonObject>& inventory) {
  if (!inventory) return;
  for (const auto& [id, count] : *inventory) {
    const Ptr<ItemData> item = DataBaseController::Instance->GetItemData(JsonValue(id).ToInt());
    if (item) itemsCount[item->Id] = {item, count.ToInt()};
  }
}

std::vector<ItemContainer> Inventory::Items() const {
  std::vector<ItemContainer> items;
  for (const auto& [id, item] : itemsCount) {
    if (item.Count > 0) items.push_back(item);
  }
  return items;
}

std::vector<ItemContainer> Inventory::GetItemsByType(ItemType itemType) const {
  std::vector<ItemContainer> items = Items();
  std::erase_if(items, [itemType](const ItemContainer& item) { return item.Data->Type != itemType; });
  return items;
}

}  // namespace Ostrel
