#include "city/economy/inventory.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

Inventory::Inventory(const std::optional<JsonObject>& inventory) {
  if (!inventory) return;
  for (const auto& [id, count] : *inventory) {
    const Ptr<ItemData> item = DataBaseController::Instance->GetItemData(JsonValue(id).ToInt());
    if (item) itemsCount[item->Id] = {item, count.ToInt()};
  }
}

int Inventory::GetItemCount(int itemId) const {
  const auto item = itemsCount.find(itemId);
  return item == itemsCount.end() ? 0 : item->second.Count;
}

void Inventory::AddItem(int itemId, int diff) {
  if (diff == 0) return;
  const Ptr<ItemData> item = DataBaseController::Instance->GetItemData(itemId);
  if (!item) return Vestra::Report::Error(Format("Inventory: there is no item {}", itemId));
  const int before = GetItemCount(itemId), count = std::clamp(before + diff, 0, item->Limit);
  itemsCount[itemId] = {item, count};
  if (count == 0) itemsCount.erase(itemId);
  if (count != before && count == item->Limit) OnLimitReached(itemId);
  OnItemCountChanged(itemId, count, diff);
  changes_.Send({itemId, count, diff});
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
