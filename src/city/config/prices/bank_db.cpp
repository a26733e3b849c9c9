/*
 * Turns the bank's table into packs sorted by group, and finds them by group, store product or id.
 * The constructor does all the filling and raises on a table without rates or with a group twice.
 * The lookups afterwards only read.
 */
#include "city/config/prices/bank_db.h"

#include <cmath>

namespace Ostrel {

using namespace platform;

BankDB::Rate::Rate(const ConfigsLib::DbBank::DbCash::DbRates::DbGroup::DbRate& row)
    : Id(row.Id),
      IAP_Name(row.IapName),
      IAP(row.Iap),
      Icon(row.Icon),
      BasePack(row.BasePack),
      Discount(row.Discount),
      isVeryPopular(row.Info == "very_popular"),
      isBestValue(row.Info == "best_value") {}

int BankDB::Rate::FinalPack() const {
  // The discount is added on top and the sum rounded to the nearest multiple of 5: 100 with 12 per
  // cent is 112, then 22.4 fives, rounded to 22, so 110.
  const float exact = (1 + static_cast<float>(Discount) / 100) * static_cast<float>(BasePack);
  return 5 * static_cast<int>(std::round(exact / 5));
}

BankDB::BankDB(const ConfigsLib::DbBank* row) {
  // No table at all leaves an empty bank, whereas a table without rates is an error.
  if (!row) return;
  if (!row->Cash || !row->Cash->Rates) Raise("the bank has no rates");
  for (const auto& group : row->Cash->Rates->Groups) {
    if (rates.contains(group.Id)) Raise("the bank has group {} twice", group.Id);
    Packs& packs = rates[group.Id];
    for (const auto& rate : group.Rates) packs.Add(rate.Id, New<Rate>(rate));
  }
}

const BankDB::Packs* BankDB::GetRates(std::string_view groupId) const {
  const auto found = rates.find(groupId);
  return found == rates.end() ? nullptr : &found->second;
}

std::vector<Ptr<BankDB::Rate>> BankDB::Rates() const {
  std::vector<Ptr<Rate>> all;
  for (const auto& [group, packs] : rates)
    for (const auto& [id, rate] : packs) all.push_back(rate);
  return all;
}

Ptr<BankDB::Rate> BankDB::GetRateByProductId(std::string_view productId) const {
  // If several groups sell the same product, the first one in the order of the map is returned.
  for (const Ptr<Rate>& rate : Rates())
    if (rate->IAP == productId) return rate;
  return {};
}

BankDB::Rate& BankDB::GetRate(int id) const {
  const std::string digits = std::to_string(id);
  // For 10203 the group is "203". A shorter id has no group, and the check on the length also
  // keeps substr inside the digits.
  const Packs* packs = digits.size() < 5 ? nullptr : GetRates(std::string_view(digits).substr(2, 3));
  if (!packs) Raise("the bank has no group for rate {}", id);
  return packs->Get(id);
}

}  // namespace Ostrel
