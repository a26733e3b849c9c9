#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/table.h"

namespace Ostrel {

// The packs of diamonds that are sold for real money, for each group of players.
class BankDB final : public platform::Counted {
 public:
  class Rate final : public platform::Counted {
   public:
    explicit Rate(const ConfigsLib::DbBank::DbCash::DbRates::DbGroup::DbRate& row);

    int Id;  // its third to fifth digits are the group
    std::string IAP_Name;
    std::string IAP;  // the store's product
    std::string Icon;
    int BasePack;
    int Discount;  // per cent more
    bool isVeryPopular, isBestValue;

    int FinalPack() const;  // what the player gets
  };
  using Packs = Table<int, Rate>;

  // A platform without a store has no table.
  explicit BankDB(const ConfigsLib::DbBank* row);

  const Packs* GetRates(std::string_view groupId) const;  // null when there is no such group
  std::vector<platform::Ptr<Rate>> Rates() const;         // of all groups
  platform::Ptr<Rate> GetRateByProductId(std::string_view productId) const;
  Rate& GetRate(int id) const;  // a missing one raises

 private:
  platform::OrderedMap<std::string, Packs> rates;
};

}  // namespace Ostrel
