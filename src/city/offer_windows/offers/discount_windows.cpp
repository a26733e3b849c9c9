/*
 * Tells the player the size of a discount and leads to where it applies. The concrete windows
 * close themselves before they go on, one to a tutorial about expansions, the other to the quests
 * window.
 */
#include "city/offer_windows/offers/discount_windows.h"

#include "city/config/languages/localization_component.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/promotions/kinds/discount_promotions.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DiscountPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(discountText);
  OPERATIONS(OnClickShow);
}

// Reads the number from the promotion, which therefore has to be a DiscountPromotion; the caller
// only chooses the text it goes into.
void DiscountPromotionWindow::ShowPercent(std::string_view key) {
  discountText->Set({std::string(key), promotion->As<DiscountPromotion>().Percent()});
}

DESCRIBE(ExpansionSalePromotionWindow) { BASE(DiscountPromotionWindow); }

void ExpansionSalePromotionWindow::OnClickShow() {
  Close();
  TheTutorials().StartTutorial(New<ShowManyExpansionsTutorial>(1));
}

DESCRIBE(QuestDiscountPromotionWindow) { BASE(DiscountPromotionWindow); }

void QuestDiscountPromotionWindow::OnClickShow() {
  Close();
  QuestsWindow::OpenWindow();
}

DESCRIBE(DummyPromotionWindow) { BASE(BaseWindow); }

}  // namespace Ostrel
