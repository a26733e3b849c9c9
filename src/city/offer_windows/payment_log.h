#pragma once

#include "telemetry/city/analytics.h"

namespace Ostrel {

// The server follows each purchase by these numbers.
enum class PaymentStep {
  Failed = -3,
  AlreadyRunning,
  NoStore,
  Asked,
  HandedOver = 20,
  Heard,
  WindowOpened,
  WindowClosed
};

inline void LogPayment(std::string_view productId, PaymentStep step, std::string_view result = {}) {
  Analytics::Instance->TrackBilling(productId, static_cast<int>(step), result);
}

}  // namespace Ostrel
