#pragma once

#include "platform/object/counted.h"

namespace Vestra {

// The end of a purchase: the player gets what the entry holds, and the purchase is counted.
struct IPurchaseCompletion {
  static inline platform::Ref<IPurchaseCompletion> Instance;  // empty until the merge game's managers stand

  virtual void PurchasedMsg_Force(std::string_view shopKey) = 0;
};

}  // namespace Vestra
