#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/database/config_db_handler.h"
#include "core/results/singletons.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// What the products of the stores cost in dollars. It is one for the whole run; each load of the
// configuration fills it anew.
class MarketDataDb final : public ConfigDbHandler<ConfigsLib::Db::DbMarketData> {
 public:
  static MarketDataDb& Instance();

  platform::OrderedMap<std::string, float> AndroidIapUSDs, IosIapUSDs;

  bool HasIosIap(std::string_view id) const { return IosIapUSDs.contains(id); }
  bool HasAndroidIap(std::string_view id) const { return AndroidIapUSDs.contains(id); }
  float GetProductionIapUSD(std::string_view id) const;  // on this platform; 0 for none

 protected:
  void DbInitialized(bool validate) override;
};

}  // namespace Ostrel
