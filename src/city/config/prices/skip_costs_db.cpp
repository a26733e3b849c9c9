/*
 * Prices a skipped collecting task by the rate of bank package 1, scaled and capped by the rule
 * for money or for goods.
 */
#include "city/config/prices/skip_costs_db.h"

#include <algorithm>
#include <cmath>

#include "city/config/prices/resource_exchange_db.h"

namespace Ostrel {

int SkipCostsDB::PriceOfCurrency(AwardType type, int count, const ResourceExchangeDB& bank) const {
  const CurrencyCoefficient& rule = type == AwardType::money ? CollectMoneySkipCost : CollectGoodsSkipCost;
  const auto& pack = bank.GetExchangePackage(type).Get(1);
  const float each = static_cast<float>(pack.CashPrice->Count()) / static_cast<float>(pack.FinalPack());
  const int price = static_cast<int>(std::ceil(each * static_cast<float>(count) * rule.Coeficient));
  // The floor comes last, so even a MaxPrice of 0 costs one diamond.
  return std::max(std::min(price, rule.MaxPrice), 1);
}

}  // namespace Ostrel
