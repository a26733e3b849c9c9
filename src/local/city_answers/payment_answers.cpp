/*
 * Checks a reported purchase against its receipt, hands out what was bought and adds its price to
 * the player's payments. ProcessPayment sets the order: the receipt first, then the transactions
 * already credited, then the price, and after these the goods from SellProduct. The record under
 * the transaction's id is what keeps a repeated report from paying twice.
 */
#include <cmath>

#include "city/config/configs_lib/quest_tables.h"
#include "city/config/prices/bank_db.h"
#include "local/city/city_tables.h"
#include "local/city_answers/offers.h"
#include "local/shipped_table.h"

// Purchases with real money. The store on this machine takes none and signs nothing.
namespace Vestra {

using namespace platform;

namespace {

float DollarsOf(std::string_view product) {
  for (const auto& row : ShippedTable<ConfigsLib::Db::DbMarketData>().Elements) {
    if (row.ProductIdAndroid == product) return row.USD;
  }
  Raise("The store sells no {}", product);
}

void CheckReceipt(const std::string& receipt, std::string_view product, std::string_view transaction) {
  // The receipt is JSON text nested in JSON text: its "Payload" holds "json", and that holds the
  // order. Both ids have to match, so the receipt of one product can't bring another.
  const JsonObject payload = JsonObject::Parse(JsonObject::Parse(receipt).GetNonEmptyString("Payload"));
  const JsonObject order = JsonObject::Parse(payload.GetNonEmptyString("json"));
  if (order.GetText("productId") != product || order.GetText("orderId") != transaction)
    Raise("The receipt is not that of {} in transaction {}", product, transaction);
}

// A pack of the bank, or an offer, whose uses are counted. The merge game gives its own products itself.
JsonArray SellProduct(LocalCity& city, std::string_view product) {
  const auto bank = New<Ostrel::BankDB>(&ShippedTable<ConfigsLib::DbBankAndroid>());
  if (const auto rate = bank->GetRateByProductId(product))
    return JsonArray::Of(JsonObject{{"type", "cash"}, {"count", rate->FinalPack()}});
  for (const auto& action : ShippedTable<ConfigsLib::DbActions>()) {
    if (!action.Iap || action.Iap->GooglePlay != product) continue;
    CountOffer(city, action.Id);
    return CityTables::Drop(action.Awards);
  }
  // A product found in neither table brings no awards from here, but ProcessPayment still records
  // and counts it.
  return {};
}

JsonObject ProcessPayment(LocalCity& city, const JsonObject& question) {
  const JsonObject &profile = city.Profile(), credited = city.Section("transactions");
  const std::string product = question.GetNonEmptyString("product_id");
  const std::string transaction = question.GetNonEmptyString("transaction_id");
  CheckReceipt(question.GetNonEmptyString("receipt"), product, transaction);
  if (credited.Contains(transaction)) {
    return {{"credited_before", true},
            {"awards", credited[transaction].AsObject().GetArray("awards").value_or(JsonArray())},
            {"paymentSum", profile.GetInt("paymentSum", 0)}};
  }
  // Looked up before anything is given, because DollarsOf raises for an unknown product. A price
  // of 4.99 counts as 5, where the cast alone would make it 4.
  const int dollars = static_cast<int>(std::round(DollarsOf(product)));
  const int sum = profile.GetInt("paymentSum", 0) + dollars;
  const JsonObject answer = city.Give(SellProduct(city, product));
  // The awards are kept as they were given, for the answer to a repeated report.
  credited.Set(transaction, JsonObject{{"product_id", product},
                                       {"time", ServerSeconds()},
                                       {"dollars", dollars},
                                       {"awards", answer["awards"]}});
  profile.Set("paymentCount", profile.GetInt("paymentCount", 0) + 1);
  profile.Set("paymentSum", sum);
  answer.Set("paymentSum", sum);
  return answer;
}

const CityAnswers paymentAnswers{{"Payment\\ProcessPayment", ProcessPayment}};

}  // namespace
}  // namespace Vestra
