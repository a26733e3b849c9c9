#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

namespace {

// The sale is there for the settlement, and must not keep the next season waiting.
void EndSaleWithSettlement(LocalCity& city, const ListedPromotion& promotion, Ostrel::PromotionStatus state) {
  using enum Ostrel::PromotionType;
  if (!promotion.Is(quests_passcard_settlement) || !Ostrel::PromotionStatusExt::HasEnded(state)) return;
  for (const ListedPromotion& sale : ListedPromotion::All(city)) {
    if (sale.Is(passcard_cash_sale)) sale.Enter(Ostrel::PromotionStatus::finished);
  }
}

const PromotionSteps passCardSteps{{"the settlement's sale", EndSaleWithSettlement}};

}  // namespace
}  // namespace Vestra
