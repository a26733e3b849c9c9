#pragma once

#include "city/config/configs_lib/map_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/table.h"

namespace Ostrel {

// What a piece of land costs.
struct ExpansionReqData final : platform::Counted {
  ExpansionReqData(int id, int cash, int money, int level) : Id(id), Cash(cash), Money(money), Level(level) {}
  int Id;
  int Cash, Money, Level;
};
using ExpansionPrices = Table<int, ExpansionReqData>;

class ExpansionsDB final : public ConfigDbHandler<ConfigsLib::DbExpansions> {
 public:
  ExpansionPrices BaseExpansionsData;   // of the first ordinary piece that is bought, the second ...
  ExpansionPrices ExtraExpansionsData;  // of pieces with a price of their own
  ExpansionPrices ExpansionsLevelData;  // to buy before the level is reached
  std::vector<int> ExeptionExpansions;  // these do not count as bought

  bool IsExtraExpansion(int id) const { return ExtraExpansionsData.contains(id); }
  bool IsExceptionExpansion(int id) const;
  // There may be none for so many: the first is empty then, the second raises.
  platform::Ptr<ExpansionReqData> FindExpansionCostData(int expansionId,
                                                        const std::vector<int>& unlockedExpansions) const;
  ExpansionReqData& GetExpansionCostData(int expansionId, const std::vector<int>& unlockedExpansions) const;
  int GetExpansionUnlockLevelCostData(int level) const;  // -1: not for sale

 protected:
  void DbInitialized(bool validate) override;
};

}  // namespace Ostrel
