/*
 * Gathers what the player holds but has not placed into one list, with one entry per entity. The
 * constructor counts stored entities, then exterior items, then skins, and all three go through
 * Count, which merges by entity id and filters by page. The sort comes last, since it works on the
 * merged entries.
 */
#include "city/feature_windows/warehouse/warehouse_stock.h"

#include <climits>

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/entity.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

// Only map objects are on no page of the shop.
static ShopPage WarehousePageOf(const EntityData& entity) {
  return entity.ShopData ? entity.ShopData->ShopPage : ShopPage::administrative;
}

WarehouseStock::WarehouseStock(std::optional<ShopPage> page) : page_(page) {
  CountStored();
  CountItems();
  CountSkins();
  // Entities without a remembered order get INT_MAX and follow those that have one; among them
  // Type decides, and equal entries stay as counted.
  std::ranges::stable_sort(Entries, {}, [](const WarehouseWindowItemData& entry) {
    const auto order = TheProfile().GetLastWarehouseEntityIdOrder(entry.entityData->Id);
    return std::pair(order.value_or(INT_MAX), entry.entityData->Type);
  });
}

// Null when it belongs to another page.
WarehouseWindowItemData* WarehouseStock::Count(EntityData& entity, ShopPage itsPage, int count) {
  // Set before the page filter, so it can be true while the chosen page stays empty.
  HasAnyOnAnyPage |= ShopWindow::HavePageInShop(itsPage);
  if (page_ && page_ != itsPage) return nullptr;
  const auto known =
      std::ranges::find(Entries, entity.Id, [](const auto& entry) { return entry.entityData->Id; });
  // Two stored copies and an item held three times give one entry with a count of 5. The returned
  // pointer holds only until the next Count, which may grow Entries.
  WarehouseWindowItemData& entry = known == Entries.end() ? Entries.emplace_back(entity) : *known;
  entry.count += count;
  return &entry;
}

void WarehouseStock::CountStored() {
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    if (!entity->Stored()) continue;
    const ShopPage page = WarehousePageOf(*entity->Data);
    // Wonders are listed among the houses only when that page is asked for; otherwise they keep
    // their own.
    const bool isWonderAmongHouses = page == ShopPage::wonders && page_ == ShopPage::houses;
    Count(*entity->Data, isWonderAmongHouses ? ShopPage::houses : page, 1);
  }
}

void WarehouseStock::CountItems() {
  for (const ItemContainer& held : TheInventory().GetItemsByType(ItemType::ExteriorItem)) {
    const Ptr<EntityData> entity = TheDataBase().GetEntityData(held.Data->EntityId.value());
    WarehouseWindowItemData* entry = Count(*entity, WarehousePageOf(*entity), held.Count);
    if (entry && !entry->itemId) entry->itemId = held.Data->Id;
  }
}

void WarehouseStock::CountSkins() {
  const ProfileController& player = TheProfile();
  for (const int id : player.SkinsController->EntityIdsWithSkins()) {
    const EntityController& city = *player.EntityController;
    if (city.HaveEntity(id, true) || city.CountEntitiesAtInventory(id) > 0) continue;
    const Ptr<EntityData> entity = TheDataBase().GetEntityData(id);
    Count(*entity, WarehousePageOf(*entity), 1);
  }
}

}  // namespace Ostrel
