#pragma once

#include <optional>
#include <vector>

#include "platform/loop/task.h"
#include "platform/loop/time.h"

namespace Vestra {

// What the server knows of the player's purchases in the store.
struct IPurchaseHistory {
  static inline platform::Ref<IPurchaseHistory> Instance;  // empty without the server

  struct Purchase {
    std::string product_id;
    platform::DateTime wdate;
  };
  virtual platform::Task<std::optional<std::vector<Purchase>>> GetPurchases() = 0;  // none when it fails
};

}  // namespace Vestra
