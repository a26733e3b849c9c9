#include "city/economy/inventory.h"

#include <climits>

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/net/objects/rows.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

Inventory::Inventory(const std::optional<JsonObject>& inventory) {
  if (!inventory) return;
  for (const auto& [id, count] : *inventory) {
    ReadRow("inventory", JsonObject{{id, count}}, [&] {
      const Ptr<ItemData> item = TheDataBase().GetItemData(JsonValue(id).ToInt());
      if (item) itemsCount[item->Id] = {item, count.ToInt()};
    });
  }
}

int Inventory::GetItemCount(int itemId) const {
  const auto item = itemsCount.find(itemId);
  return item == itemsCount.end() ? 0 : item->second.Count;
}

bool Inventory::HaveItems(const ItemResource& items) const { return HaveItems(items.ItemId, items.Count()); }
bool Inventory::CanHaveMore(const ItemResource& items) const {
  return CanHaveMore(items.ItemId, items.Count());
}

bool Inventory::CanHaveMore(int itemId, int count) const {
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item) Raise("Inventory: CanHaveMore: no item for id {}", itemId);
  if (count > item->Limit - GetItemCount(itemId)) return false;
  return item->Type != ItemType::Blueprint || CanHaveMoreBlueprints(*item, count);
}

void Inventory::AddItem(const ItemResource& items) { AddItem(items.ItemId, items.Count()); }

void Inventory::AddItems(const std::vector<Ptr<ItemResource>>& list) {
  for (const auto& items : list) AddItem(*items);
}

void Inventory::CheatSetItemCount(int itemId, int count) {
  const int diff = count - GetItemCount(itemId);
  if (diff == 0) return;
  CityServer().DoCheat(CheatType::item, diff, itemId);
  Receive(itemId, diff);
}

void Inventory::Receive(int itemId, int count) { Change(itemId, count, /*isLimited=*/false); }
void Inventory::AddItem(int itemId, int diff) { Change(itemId, diff, /*isLimited=*/true); }

// Hidden items are no goods but marks, such as the level of a pass, and end at their limit.
void Inventory::Change(int itemId, int diff, bool isLimited) {
  if (diff == 0) return;
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item) return Vestra::Report::Error(Format("Inventory: there is no item {}", itemId));
  const int before = GetItemCount(itemId), limit = item->Limit;
  const int most = isLimited || item->Hidden ? std::max(before, limit) : INT_MAX;
  const int count = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{before} + diff, 0, most));
  itemsCount[itemId] = {item, count};
  if (count == 0) itemsCount.erase(itemId);
  if (before < limit && count >= limit) OnLimitReached(itemId);
  if (diff > 0 && item->Type == ItemType::ExteriorItem && item->EntityId)
    TheProfile().AddLastWarehouseEntityId(*item->EntityId);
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

std::vector<ItemContainer> Inventory::GetItemsBySource(ItemSource source) const {
  std::vector<ItemContainer> items = Items();
  std::erase_if(items, [source](const ItemContainer& item) { return item.Data->Source != source; });
  return items;
}

std::optional<ItemContainer> Inventory::GetBoosterItem(BoostItemType boosterType) const {
  for (const ItemContainer& item : GetItemsByType(ItemType::Booster)) {
    if (item.Data->BoosterData && item.Data->BoosterData->Type == boosterType) return item;
  }
  return {};
}

bool Inventory::HaveEnergyPack(const std::vector<AwardType>& awardTypes) const {
  const auto isWanted = [&](const Ptr<Resource>& bonus) { return Vestra::Contains(awardTypes, bonus->Type); };
  return std::ranges::any_of(itemsCount, [&](const auto& entry) {
    const ItemData& item = *entry.second.Data;
    return item.Type == ItemType::BonusItem && item.Bonus && std::ranges::any_of(*item.Bonus, isWanted);
  });
}

Inventory& TheInventory() { return *ProfileController::Instance->Inventory; }

}  // namespace Ostrel
