/*
 * Connects the merge game to the platform's store: it starts the store, passes on prices and
 * brings each purchase's outcome back to whoever asked. SetInfo comes first, then Init; until the
 * store reports its start, no product is found and prices read "Loading". A single slot holds the
 * callback of the running purchase.
 */
#include "merge/shop/store/billing_adapter.h"

#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/stream/broker.h"
#include "telemetry/analytics/events/purchase_events.h"

namespace Vestra {

using namespace platform;

void BillingOfficial::SetInfo(const BillingInfoOfficial& info) {
  info_ = info;
  if (info.AmazonSandboxMode) Store::WriteSandboxProducts(info.Products);
}

// Purchases that were interrupted are the city's to credit.
void BillingOfficial::Init() {
  if (!IsInit()) TheStore().Start(*this, info_.Products, Store::Restored::ToOthers);
}

Ref<StoreProduct> BillingOfficial::GetProduct(std::string_view id) const {
  return IsInit() ? TheStore().Find(id) : nullptr;
}

std::string BillingOfficial::LocalizedPrice(std::string_view id) const {
  const auto product = GetProduct(id);
  return product ? product->priceText : std::string();
}

std::string BillingOfficial::GetIsoCurrencyCode(std::string_view id) const {
  const auto product = GetProduct(id);
  return product ? product->currency : std::string();
}

Stream<std::string> BillingOfficial::ObsLocalizedPrice(std::string id) const {
  const auto price = [self = Ref(*this), id](bool isReady) {
    return isReady ? self->LocalizedPrice(id) : "Loading";
  };
  return isInit.Values().Map(price).OnlyChanges();
}

void BillingOfficial::Purchase(std::string_view id, IapResult callback) {
  const auto product = GetProduct(id);
  if (!product) {
    // Answered in the next frame, so the caller is not called back while still inside Purchase.
    // The slot of a running purchase is left alone.
    InNextFrame(this, [callback] { callback(false); });
    return;
  }
  iapResult = std::move(callback);
  TheStore().Buy(*this, *product);
}

Purchase BillingOfficial::OnBought(StoreProduct& product) {
  PurchaseResult(product, true);
  // Anything but a consumable stays pending with the store after its success has been reported.
  return product.type == ProductType::Consumable ? platform::Purchase::Finished : platform::Purchase::Pending;
}

void BillingOfficial::OnPurchaseFailed(StoreProduct& product, StoreFailure reason) {
  AnalyticsController::LogEvent_Purchase_Fail(product, static_cast<int>(reason));
  PurchaseResult(product, false);
}

void BillingOfficial::PurchaseResult(StoreProduct& product, bool result) {
  if (result) info_.Success(product);
  // The slot is emptied before the call, so the callback may start another purchase without losing
  // the new callback.
  std::exchange(iapResult, {})(result);
}

void BillingOfficial::Restore() {
  // In these cases no BillingMsg follows, so nobody should wait for one.
  if (!IsInit() || BuildConfig::Platform != BuildKinds::BuildPlatform::iOs) return;
  const auto restore = []() -> Task<> { Publish(BillingMsg{co_await TheStore().Restore()}); };
  restore().OwnedBy(this);
}

void BillingAdaptController::SetInfo(const BillingInfoOfficial& info) {
  // Each call makes a new adapter, which has to be started again with Init.
  CreateImpl(info.Type);
  iapImpl->SetInfo(info);
}

void BillingAdaptController::CreateImpl(IapType type) {
  if (type == IapType::Official) iapImpl = New<BillingOfficial>();
}

}  // namespace Vestra
