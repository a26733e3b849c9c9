#pragma once

#include "city/config/configs_lib/item_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

struct BoosterItemData {
  BoostItemType Type;
};

// Something that lies in the player's inventory.
class ItemData final : public platform::Counted {
 public:
  explicit ItemData(const ConfigsLib::DbItem& row);

  int Id;
  bool Hidden;
  ItemType Type;
  ItemSource Source;
  int Limit;
  std::string Model;  // of its picture
  int ItemScore;
  platform::Ptr<Resource> Price;  // empty when it cannot be bought
  int CashPrice;
  std::optional<ItemGroupType> Group;
  platform::Ptr<Resource> SellingPrice;
  std::optional<int> EntityId;           // that it places
  std::optional<int> BlueprintEntityId;  // that it teaches to build
  std::optional<Resources> Bonus;
  std::optional<BoosterItemData> BoosterData;
  bool HasCompensation;

  int PriceOfPoints(int points) const;  // of so much of its bonus alone

  // For what the inventory has no room for, the player gets something else.
  bool IsCompensationAvailable() const;

  struct EqualityComparer {
    bool operator()(const platform::Ptr<ItemData>& a, const platform::Ptr<ItemData>& b) const {
      return a && b ? a->Id == b->Id : !a && !b;
    }
    int Hash(const platform::Ptr<ItemData>& item) const { return item ? item->Id : -1; }
  };
};

class ItemsDB final : public ConfigDbHandler<ConfigsLib::DbItems> {
 public:
  platform::Ptr<ItemData> GetItemData(int id) const { return itemsDataDictionary.Find(id); }
  std::optional<int> GetItemWithEntity(int entityId) const;  // the item that places it
  std::vector<platform::Ptr<ItemData>> GetAllItems(ItemSource itemSource) const;

 protected:
  void DbInitialized(bool validate) override;

 private:
  Table<int, ItemData> itemsDataDictionary;
  platform::OrderedMap<int, int> itemIdByEntityId;
};

}  // namespace Ostrel
