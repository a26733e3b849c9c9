#pragma once

#include "platform/object/counted.h"

namespace Vestra {

// What the shop does for the save and its offers.
struct IShopService {
  static inline platform::Ref<IShopService> Instance;  // empty until the merge game's managers stand

  // The end of a purchase: the player gets what the entry holds, and the purchase is counted.
  virtual void PurchasedMsg_Force(std::string_view shopKey) = 0;
  // The prices that the player is offered go by what he has paid in a day.
  virtual int GetCurrentMaxPurchasedPriceDaily() = 0;
  virtual void StartGroupChanged(std::string_view shopKey, bool fromPurchase) = 0;
};

}  // namespace Vestra
