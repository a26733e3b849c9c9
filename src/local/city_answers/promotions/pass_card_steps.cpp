#include <algorithm>

#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

namespace {

// The sale is there for the settlement, and must not keep the next season waiting. A settlement without any
// gifts is over even before the sale begins.
void EndSaleWithSettlement(LocalCity& city, const ListedPromotion& promotion, Ostrel::PromotionStatus state) {
  using enum Ostrel::PromotionType;
  using Ostrel::PromotionStatusExt::HasEnded;
  const bool isSettled = promotion.Is(quests_passcard_settlement) && HasEnded(state);
  const bool saleBegins = promotion.Is(passcard_cash_sale) && state == Ostrel::PromotionStatus::showed;
  if (!isSettled && !saleBegins) return;
  const auto listed = ListedPromotion::All(city);
  const auto isOver = [](const ListedPromotion& one) {
    return one.Is(quests_passcard_settlement) && HasEnded(one.State());
  };
  if (std::ranges::none_of(listed, isOver)) return;
  for (const ListedPromotion& sale : listed) {
    if (sale.Is(passcard_cash_sale)) sale.Enter(Ostrel::PromotionStatus::finished);
  }
}

const PromotionSteps passCardSteps{{"the settlement's sale", EndSaleWithSettlement}};

}  // namespace
}  // namespace Vestra
