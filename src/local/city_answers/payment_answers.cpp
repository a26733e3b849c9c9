#include <cmath>

#include "city/config/configs_lib/quest_tables.h"
#include "city/config/prices/bank_db.h"
#include "local/city_answers/offers.h"
#include "local/city_tables.h"
#include "local/shipped_table.h"

// Purchases with real money. The store on this machine takes none, so there is no receipt to doubt.
namespace Vestra {

using namespace platform;

namespace {

float DollarsOf(std::string_view product) {
  for (const auto& row : ShippedTable<ConfigsLib::Db::DbMarketData>().Elements) {
    if (row.ProductIdAndroid == product) return row.USD;
  }
  Raise("The store sells no {}", product);
}

// A pack of the bank, or an offer, whose uses are counted.
JsonArray SellProduct(LocalCity& city, std::string_view product) {
  const auto bank = New<Ostrel::BankDB>(&ShippedTable<ConfigsLib::DbBankAndroid>());
  if (const auto rate = bank->GetRateByProductId(product))
    return JsonArray::Of(JsonObject{{"type", "cash"}, {"count", rate->FinalPack()}});
  for (const auto& action : ShippedTable<ConfigsLib::DbActions>()) {
    if (!action.Iap || action.Iap->GooglePlay != product) continue;
    CountOffer(city, action.Id);
    return CityTables::Drop(action.Awards);
  }
  Raise("No table says what {} brings", product);
}

JsonObject ProcessPayment(LocalCity& city, const JsonObject& question) {
  const JsonObject &profile = city.Profile(), credited = city.Section("transactions");
  const std::string product = question.GetNonEmptyString("product_id");
  const std::string transaction = question.GetNonEmptyString("transaction_id");
  if (credited.Contains(transaction))
    return {{"credited_before", true}, {"paymentSum", profile.GetInt("paymentSum", 0)}};
  const int sum = profile.GetInt("paymentSum", 0) + static_cast<int>(std::round(DollarsOf(product)));
  const JsonObject answer = city.Give(SellProduct(city, product));
  credited.Set(transaction, JsonObject{{"product_id", product}, {"time", ServerSeconds()}});
  profile.Set("paymentCount", profile.GetInt("paymentCount", 0) + 1);
  profile.Set("paymentSum", sum);
  answer.Set("paymentSum", sum);
  return answer;
}

const CityAnswers paymentAnswers{{"Payment\\ProcessPayment", ProcessPayment}};

}  // namespace
}  // namespace Vestra
