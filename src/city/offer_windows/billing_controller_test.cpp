/*
 * Pins the brackets that CheckPurchaseType derives from PurchasesSum, testing the values on both
 * sides of each change of type: a sum of 10 is still s_fish, while 11 is already sm_fish.
 */
#include "city/offer_windows/billing_controller.h"

#include "city/net/testing.h"

namespace Ostrel {

TEST_CASE_FIXTURE(PlayedCity, "who pays is a fish, the bigger the more he has spent") {
  BillingController& billing = *BillingController::Instance;
  const std::pair<int, std::string_view> cases[] = {
      {-1, "nonpayer"}, {0, "nonpayer"}, {1, "s_fish"},    {10, "s_fish"},   {11, "sm_fish"}, {50, "sm_fish"},
      {51, "m_fish"},   {200, "m_fish"}, {201, "mb_fish"}, {400, "mb_fish"}, {401, "b_fish"}};
  for (const auto& [dollars, type] : cases) {
    billing.PurchasesSum = dollars;
    CHECK(billing.CheckPurchaseType() == type);
  }
}

}  // namespace Ostrel
