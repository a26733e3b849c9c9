/*
 * Shows the price of a list of items and buys them on a click. SetData must come first, as both
 * the price and the purchase work from resources; it may be called again with another list.
 */
#include "city/feature_windows/widgets/buy_with_cash_button.h"

#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BuyWithCashButton) {
  BASE(Component);
  FIELDS(buyButton, priceText);
}

int BuyWithCashButton::CashPrice() const {
  return CurrencyManager::GetResourcesCashPrice(Resources(resources.begin(), resources.end()));
}

void BuyWithCashButton::SetData(std::vector<Ptr<ItemResource>> items, Vestra::Callback<BoughtData> callback) {
  resources = std::move(items);
  onBought = std::move(callback);
  priceText->SetAsFunc([price = CashPrice()] { return std::to_string(price); });
  // Without this, a second SetData would make one click buy twice.
  buyButton->OnClick.Clear();
  buyButton->OnClick.Add(this, &BuyWithCashButton::OnBuyClick);
}

void BuyWithCashButton::OnBuyClick() {
  ProfileController& player = TheProfile();
  // The callback is copied and the price fixed at the click, so a later SetData changes neither.
  player.CurrencyManager->TryToBuyItemsByCash(
      resources, false, {player, [tell = onBought, price = CashPrice()] { tell({price}); }});
}

}  // namespace Ostrel
