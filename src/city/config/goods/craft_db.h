#pragma once

#include "city/config/configs_lib/item_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

// A recipe: a building turns its ingredients into an item.
class CraftData final : public platform::Counted {
 public:
  explicit CraftData(const ConfigsLib::Db::DbCraftData& row);

  int Id;
  int EntityId;
  Resources Ingredients;
  platform::Ptr<ItemResource> Production;
  std::optional<Resources> ProductionBonus;
  platform::TimeSpan Time;
  std::optional<platform::DateTime> DateStartUtc, DateFinishUtc;
  int Level;

  bool IsAvailable() const;  // at this moment of the server
  std::string ToString() const;
};
using Crafts = std::vector<platform::Ptr<CraftData>>;

class CraftDB final : public ConfigDbHandler<ConfigsLib::Db::DbCraft> {
 public:
  platform::Ptr<CraftData> GetCraftData(int craftId) const { return craftById.Find(craftId); }
  const Crafts* GetCraftByItemId(int itemId) const;  // null when nothing yields the item
  const Crafts& GetEntityCrafts(int entityId) const;
  const std::vector<int>& GetIngredientsByEntityId(int entityId) const;  // items, each once
  bool IsCraftIngredient(int itemId) const;

 protected:
  void DbInitialized(bool validate) override;

 private:
  Table<int, CraftData> craftById;
  platform::OrderedMap<int, Crafts> craftByItemId, craftsByEntityId;
  platform::OrderedMap<int, std::vector<int>> ingredientsByEntityId;
};

}  // namespace Ostrel
