#pragma once

#include "merge/guide/guide_steps.h"

namespace Vestra {

// The first purchase: to the shop, a gift from its sale, back to the board, and the gift off the stack. The
// step is done with the purchase; the last two hints follow only in the same session.
class GuideStepShopPurchase final : public GuideStep {
 private:
  enum class Process { Nothing, ShopShown, GiftShown, Bought, StackShown };

  void Register() override;
  void LeadToGift();
  void LeadToStack();
  platform::Task<> Run();
  platform::Task<> OpenShop();
  void OnPurchased();
  void Slot();

  Process process = Process::Nothing;
};

// Says that the shop has offers now.
class GuideStepShopSale final : public GuideStep {
 private:
  void Register() override;
};

}  // namespace Vestra
