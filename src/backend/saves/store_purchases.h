#pragma once

#include "backend/saves/purchase_history.h"
#include "core/results/singletons.h"
#include "platform/object/implements.h"

namespace Vestra {

// Asks the merge game's HTTP API for them.
class StorePurchases final : public platform::Extends<MonoSingleton<StorePurchases>, IPurchaseHistory> {
 public:
  static void Describe(platform::Description<StorePurchases>);
  using MonoSingleton::Instance;

  platform::Task<std::optional<std::vector<Purchase>>> GetPurchases() override;

 protected:
  void OnWake() override;
};

}  // namespace Vestra
