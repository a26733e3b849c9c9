#pragma once

#include <string>

#include "platform/object/counted.h"

namespace Ostrel {

class BillingController;
struct PurchaseResult;

// Thanks for the purchases that no window handles itself, and gives their awards.
class PurchaseUiController final : public platform::Counted {
 public:
  explicit PurchaseUiController(BillingController& billing);

  void StartTracking();  // once windows can open
  void Dispose() { Untie(); }

 private:
  void OnPurchaseResult(const std::string& productId, const PurchaseResult& result);

  platform::Ref<BillingController> billing;
};

}  // namespace Ostrel
