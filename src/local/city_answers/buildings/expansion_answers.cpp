/*
 * Sells expansions and their levels: each answer looks up the price in the shipped tables, takes
 * it from the player and, for land, notes the id as opened. The price of land depends on what is
 * already open, so it is read before the new id is added.
 */
#include <cmath>

#include "city/config/ground/expansions_db.h"
#include "local/city/city.h"
#include "local/city_answers/promotions/listed_promotion.h"
#include "local/shipped_table.h"

// Land for sale.
namespace Vestra {

using namespace platform;

namespace {

int CashPriceOfLand(LocalCity& city, int regular) {
  const auto sale = ListedPromotion::Running(city, Ostrel::PromotionType::expansionSale);
  if (!sale || sale->State() != Ostrel::PromotionStatus::started) return regular;
  constexpr double dust = 1e-4;
  // The discount is the factor that remains to be paid, rounded up: 0.75 * 50 = 37.5 costs 38. The
  // dust absorbs errors of floating point, as 0.55 * 100 gives 55.00000000000001 and would
  // otherwise cost 56.
  return static_cast<int>(std::ceil(sale->Parameters().GetNumber("discount", 1) * regular - dust));
}

JsonObject BuyExpansion(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("expansion_id");
  const auto prices = ShippedHandler<Ostrel::ExpansionsDB>();
  std::vector<int> bought;
  for (const JsonValue& opened : city.List("expansions")) bought.push_back(opened.ToInt());

  const Ostrel::ExpansionReqData& price = prices->GetExpansionCostData(id, bought);
  if (question.GetText("currency") == "cash") {
    city.Add("cash", -CashPriceOfLand(city, price.Cash));
  } else {
    city.Add("money", -price.Money);
  }
  AddId(city.List(prices->IsExtraExpansion(id) ? "expansionsExtra" : "expansions"), id);
  return {};
}

// The game itself remembers for which piece of land that was.
JsonObject UnlockExpansionLevel(LocalCity& city, const JsonObject& question) {
  const int level = question.GetNonNullInt("unlock_level");
  const int cash = ShippedHandler<Ostrel::ExpansionsDB>()->GetExpansionUnlockLevelCostData(level);
  // A negative cost marks a level without a price; charging it would add cash.
  if (cash < 0) Raise("the level {} of an expansion is not for sale", level);
  city.Add("cash", -cash);
  return {};
}

const CityAnswers expansionAnswers{{"BuyExpansion", BuyExpansion},
                                   {"UnlockExpansionLevel", UnlockExpansionLevel}};

}  // namespace
}  // namespace Vestra
