#pragma once

#include <optional>
#include <vector>

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace Vestra {

struct PurchaseHistory {
  static void Describe(platform::Description<PurchaseHistory>);
  std::string product_id;
  platform::DateTime wdate;
};

// What the server knows of the player's purchases in the store.
struct IPurchaseHistory {
  static inline platform::Ref<IPurchaseHistory> Instance;  // empty without the server

  using Purchase = PurchaseHistory;
  virtual platform::Task<std::optional<std::vector<Purchase>>> GetPurchases() = 0;  // none when it fails
};

}  // namespace Vestra
