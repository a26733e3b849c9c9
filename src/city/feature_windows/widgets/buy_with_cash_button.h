/*
 * Declares a button that gets its items and a callback through SetData and keeps both until the
 * next SetData.
 */
#pragma once

#include "city/config/resource.h"
#include "core/results/callback.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
}

namespace Ostrel {

class LocalizationComponent;

// Buys a list of items for diamonds.
class BuyWithCashButton final : public platform::Component {
 public:
  static void Describe(platform::Description<BuyWithCashButton>);
  struct BoughtData {
    // Worked out anew at the click, not taken from the price on show.
    int cashPrice = 0;
  };

  void SetData(std::vector<platform::Ptr<ItemResource>> items, Vestra::Callback<BoughtData> callback);
  void OnBuyClick();

 private:
  int CashPrice() const;

  platform::Ref<platform::Button> buyButton;
  platform::Ref<LocalizationComponent> priceText;
  std::vector<platform::Ptr<ItemResource>> resources;
  Vestra::Callback<BoughtData> onBought;
};

}  // namespace Ostrel
