#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"

namespace Vestra {

class EnergyController;
class FundController;
class UserData;

// TODO(shop): its offers and purchases
class ShopController final : public platform::Counted {
 public:
  static inline platform::Ref<ShopController> Instance;
  ShopController() { Instance = *this; }

  int GetCurrentCurrency(Currencies currency) const;
  void ConsumeCurrency(Currencies currency, int amount);  // experience is never spent

 private:
  platform::Need<FundController> funds_;
  platform::Need<EnergyController> energy_;
  platform::Need<UserData> userData_;
};

}  // namespace Vestra
