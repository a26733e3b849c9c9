/*
 * Keeps the skip prices as plain fields, copied from the configuration at each load, and offers
 * one computed price for collected money or goods. The bank is passed in by the caller, so this
 * table holds no link to it and the bank must be loaded before the price is asked.
 */
#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/database/config_db_handler.h"

namespace Ostrel {

class ResourceExchangeDB;
// Enough to pass the type by value; the enumerators are needed just in the source file.
enum class AwardType;

// What it costs in diamonds not to do a task.
class SkipCostsDB final : public ConfigDbHandler<ConfigsLib::DbSkipCosts> {
 public:
  struct CurrencyCoefficient {
    // Multiplies the bank price: 0.8 takes a fifth off.
    float Coeficient = 0;
    // Upper bound in diamonds, applied after rounding up.
    int MaxPrice = 0;
  };

  float AskItemPrice = 0, FriendItemPrice = 0, EnergyPrice = 0, OrderPrice = 0, TransportPrice = 0;
  CurrencyCoefficient CollectMoneySkipCost, CollectGoodsSkipCost;

  // So many coins or goods, a little cheaper than in the bank.
  int PriceOfCurrency(AwardType type, int count, const ResourceExchangeDB& bank) const;

 protected:
  void DbInitialized(bool) override {
    const auto& constants = Given(Db.Constants, "constants");
    AskItemPrice = static_cast<float>(constants.askPrice);
    FriendItemPrice = static_cast<float>(constants.friendItemPrice);
    EnergyPrice = constants.energyPrice;
    OrderPrice = static_cast<float>(constants.orderPrice);
    TransportPrice = static_cast<float>(constants.transportPrice);
    const auto& money = Given(Db.collectMoneySkip, "collectMoneySkip");
    CollectMoneySkipCost = {money.coefDiscount, money.maxPrice};
    const auto& goods = Given(Db.collectGoodsSkip, "collectGoodsSkip");
    CollectGoodsSkipCost = {goods.coefDiscount, goods.maxPrice};
  }
};

}  // namespace Ostrel
