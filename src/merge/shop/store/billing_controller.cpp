/*
 * Registers the shop's products with the store, then passes purchases, price lookups and restores
 * on to it. The constructor publishes the instance and hands over the product list, with Init as
 * the last step. A purchase answers on two paths: the callback given with the list passes the
 * bought product to the shop manager, and the one given with the single purchase ends the waiting
 * task. The restore button sends its request through the controller and learns the outcome from a
 * broadcast message.
 */
#include "merge/shop/store/billing_controller.h"

#include "core/constants/environment.h"
#include "merge/presses.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/store/billing_adapter.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/tables/shop/data_shop.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "ui/popups/dialog_popups.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

BillingController::BillingController() {
  Instance = *this;
  SetInfoOfficial();  // before any view asks for a price
}

IIap& BillingController::Iap() const { return *_iapModuleManager->Iap(); }

void BillingController::SetInfoOfficial() {
  BillingInfoOfficial info{.Success{this, &BillingController::CallbackSuccess}};
  for (const GDEShop_InAppData& row : DataShop::GetShopInAppDatas()) {
    const std::string& id = row.InAppKey;
    // A row without a key has nothing to be ordered by, so it is left out. The one key serves as
    // the id in both stores.
    if (!id.empty())
      info.Products.push_back(
          {.id = id, .dollars = row.InAppUSD, .ids{{"GooglePlay", id}, {"AppleAppStore", id}}});
  }
  _iapModuleManager->SetInfo(info);
  Iap().Init();
}

Task<bool> BillingController::AsyncPurchase(std::string id, std::optional<BaseShopData> baseData) {
  // The lock lives in the coroutine's frame, so it is held across the wait below and let go on
  // return or on an error.
  const auto busy = _indicator->ScopeLock();
  Completion<bool> outcome;
  // The callback may run after this function has suspended, so it holds copies. Its copy of
  // outcome has to stand for the same pending result as the local one: the callback sets the
  // first, the task awaits the second.
  const auto take = [outcome, baseData](bool isBought) mutable {
    AnalyticsController::LogEvent_PURCHASE_OFFER(baseData);
    outcome.Set(isBought);
  };
  Iap().Purchase(id, {this, take});
  co_return co_await outcome;
}

void BillingController::CallbackSuccess(StoreProduct& product) { _shopManager->PruchasedMsgProduct(product); }

std::string BillingController::LocalizedPrice(std::string_view id) const { return Iap().LocalizedPrice(id); }
Stream<std::string> BillingController::ObsLocalizedPrice(std::string id) const {
  return Iap().ObsLocalizedPrice(std::move(id));
}
std::string BillingController::GetIsoCurrencyCode(std::string_view id) const {
  return Iap().GetIsoCurrencyCode(id);
}
void BillingController::Restore() { Iap().Restore(); }

DESCRIBE(RestorePurchaseButton) { BASE(Component); }

// Only one of the stores waits to be asked. The others bring purchases back by themselves.
void RestorePurchaseButton::OnWake() {
  Object().SetActive(BuildConfig::Platform == BuildKinds::BuildPlatform::iOs);
  Object().Find<Button>()->OnClick.Add(this, &RestorePurchaseButton::Click);
  Receive<BillingMsg>().Subscribe(this, &RestorePurchaseButton::OnMessage);
}

void RestorePurchaseButton::Click() {
  PlayClick();
  _iapManager->Restore();
}

void RestorePurchaseButton::OnMessage(const BillingMsg& message) {
  DialogPopup::Instance->DialogForget(
      message.result ? "UIShop_RestorePurchaseSuccess" : "UIShop_RestorePurchaseFailed",
      "Text_RestorePurchase", "Dialog_OK", true, false);
}

}  // namespace Vestra
