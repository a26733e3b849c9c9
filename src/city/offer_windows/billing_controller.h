#pragma once

#include <string_view>

#include "core/results/singletons.h"

namespace Ostrel {

// What the player of the city has bought in the store. The session tells it.
class BillingController final : public Vestra::Singleton<BillingController> {
 public:
  int PurchasesCount = 0;
  int PurchasesSum = 0;             // in dollars
  int PurchasesAtSessionCount = 0;  // since the game began

  bool IsPayer() const { return PurchasesCount >= 1 || PurchasesAtSessionCount > 0; }
  std::string_view CheckPurchaseType() const;  // how big a fish the player is
};

}  // namespace Ostrel
