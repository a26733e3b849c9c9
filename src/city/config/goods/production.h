#pragma once

#include "city/config/configs_lib/item_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/goods/loot.h"
#include "city/config/table.h"

namespace Ostrel {

// What a building makes in one run.
class Production final : public platform::Counted {
 public:
  explicit Production(const ConfigsLib::DbProduction& row);
  // Of a building that needs nothing to produce.
  Production(int id, const std::vector<ConfigsLib::DbResource>& outcoming, int seconds);

  int Id;                             // within its building
  std::optional<Resources> Incoming;  // none: it takes nothing, and no window asks for it
  std::vector<Loot> Outcoming;        // what is offered at present
  platform::TimeSpan Time;
  int Level = 0;
  int ProgressFrames = 0;
  std::string GrowAnimation, Icon, LocKey, Animation;

  // Quests name a production by one number: 1203 is the third of building 12.
  static int GetItemIdFromProductionId(int id) { return id % 100; }
  static int GetBuildingIdFromProductionId(int id);
};
using Productions = Table<int, Production>;

class ProductionsDB final : public ConfigDbHandler<ConfigsLib::DbProductions> {
 public:
  Productions GetProductions(int entityId) const;  // empty when it has none

 protected:
  void DbInitialized(bool validate) override;

 private:
  platform::OrderedMap<int, Productions> productionsByEntityId;
};

}  // namespace Ostrel
