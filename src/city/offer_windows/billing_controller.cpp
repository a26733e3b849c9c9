#include "city/offer_windows/billing_controller.h"

namespace Ostrel {

std::string_view BillingController::CheckPurchaseType() const {
  static constexpr struct {
    int above;
    std::string_view type;
  } types[] = {{400, "b_fish"}, {200, "mb_fish"}, {50, "m_fish"}, {10, "sm_fish"}, {0, "s_fish"}};
  for (const auto& [above, type] : types) {
    if (PurchasesSum > above) return type;
  }
  return "nonpayer";
}

}  // namespace Ostrel
