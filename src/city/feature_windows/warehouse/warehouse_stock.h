#pragma once

#include "city/config/entities/entity_data.h"

namespace Ostrel {

// All copies of one entity that the player owns and has not placed.
struct WarehouseWindowItemData {
  platform::Ptr<EntityData> entityData;
  int count = 0;
  std::optional<int> itemId;  // of the item that places it; these are used first
};

// What was stored, what came as an item, and skins without their building.
class WarehouseStock {
 public:
  explicit WarehouseStock(std::optional<ShopPage> page);  // none: of all pages

  std::vector<WarehouseWindowItemData> Entries;  // the last stored first, then buildings, then decorations
  bool HasAnyOnAnyPage = false;

 private:
  WarehouseWindowItemData* Count(EntityData& entity, ShopPage itsPage, int count);
  void CountStored();
  void CountItems();
  void CountSkins();

  std::optional<ShopPage> page_;
};

}  // namespace Ostrel
