#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

// What coins and goods cost in diamonds: in packs, and when some are missing.
class ResourceExchangeDB final : public ConfigDbHandler<ConfigsLib::DbResourceExchange> {
 public:
  class ExchangePackage final : public platform::Counted {
   public:
    ExchangePackage(Ostrel::AwardType type, const ConfigsLib::DbResourceExchange::DbPackage& row);

    int Id;
    std::string PackageName;
    int BasePack;
    int Discount;  // per cent more
    Ostrel::AwardType AwardType;
    platform::Ptr<Resource> CashPrice;

    int FinalPack() const;
    std::string Icon() const;  // empty for other types
  };
  using Packages = Table<int, ExchangePackage>;

  // A type without packages raises.
  const Packages& GetExchangePackage(AwardType type) const;

  struct Price {
    platform::Ptr<Resource> Cash;
    int fullAward;  // what so many diamonds buy
  };
  Price GetCurrencyPrice(AwardType type, int number) const;

 protected:
  void DbInitialized(bool validate) override;

 private:
  platform::OrderedMap<AwardType, Packages> exchangePackages;
};

}  // namespace Ostrel
