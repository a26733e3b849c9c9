/*
 * Turns the exchange rows into packages grouped by the type they sell, and prices any missing
 * amount by the rate of the package with the lowest id. DbInitialized must have filled the groups
 * before a price is asked. Types that cannot be priced raise instead of returning a zero price.
 */
#include "city/config/prices/resource_exchange_db.h"

#include <algorithm>
#include <cmath>

namespace Ostrel {

using namespace platform;

ResourceExchangeDB::ExchangePackage::ExchangePackage(Ostrel::AwardType type,
                                                     const ConfigsLib::DbResourceExchange::DbPackage& row)
    : Id(row.id),
      PackageName(row.packageName),
      BasePack(row.basePack),
      Discount(row.discount),
      AwardType(type),
      CashPrice(New<Resource>(Ostrel::AwardType::cash, row.cash)) {}

// The discount enlarges the pack and leaves the price alone: 1000 with 15 gives 1150. Rounding
// matters for small packs, as 5 with 10 gives 5.5 and so 6.
int ResourceExchangeDB::ExchangePackage::FinalPack() const {
  return static_cast<int>(
      std::round((1 + static_cast<float>(Discount) / 100) * static_cast<float>(BasePack)));
}

std::string ResourceExchangeDB::ExchangePackage::Icon() const {
  if (AwardType == Ostrel::AwardType::material) return Format("icon_stuff_{}", Id);
  return AwardType == Ostrel::AwardType::money ? Format("icon_coins_{}", Id) : "";
}

const ResourceExchangeDB::Packages& ResourceExchangeDB::GetExchangePackage(AwardType type) const {
  const auto found = exchangePackages.find(type);
  if (found == exchangePackages.end()) Raise("{} cannot be bought for diamonds", ToText(type));
  return found->second;
}

ResourceExchangeDB::Price ResourceExchangeDB::GetCurrencyPrice(AwardType type, int number) const {
  const Packages& packages = GetExchangePackage(type);
  // Smallest by id, not by size, so the order of the rows does not matter.
  const auto smallest = std::ranges::min_element(packages, {}, [](const auto& entry) { return entry.first; });
  // A type whose row lists no packages still has an entry, so the lookup above does not catch it.
  if (smallest == packages.end()) Raise("{} cannot be bought for diamonds", ToText(type));
  const auto pack = static_cast<float>(smallest->second->FinalPack());
  const auto price = static_cast<float>(smallest->second->CashPrice->Count());
  if (pack <= 0 || price <= 0) Raise("package {} of {} has no price", smallest->first, ToText(type));
  // Whole diamonds are charged, at least one. With 1000 for 3 diamonds, 334 needs 1.002 and so
  // costs 2, which buy 666 after the fraction is cut.
  const float cash = std::max(1.0f, std::ceil(static_cast<float>(number) * price / pack));
  return {New<Resource>(AwardType::cash, static_cast<int>(cash)), static_cast<int>(cash * pack / price)};
}

void ResourceExchangeDB::DbInitialized(bool) {
  exchangePackages.clear();
  for (const auto& resource : Db.Resources) {
    // Rows of the same type share one group, and a repeated package id replaces the earlier
    // package.
    Packages& packages = exchangePackages[resource.Type];
    for (const auto& row : resource.Packages) packages[row.id] = New<ExchangePackage>(resource.Type, row);
  }
}

}  // namespace Ostrel
