#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/device/service_script.h"

namespace platform {

class ServiceMemory;

ENUM(StoreFailure, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid,
     UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown);
ENUM(ProductType, Consumable, NonConsumable, Subscription);

struct ProductDefinition {
  std::string id;
  double dollars = 0;
  ProductType type = ProductType::Consumable;
  std::map<std::string, std::string> ids = {};  // in the stores that know it by another one
};

// Something that the store sells. Its texts are empty, never missing, before the first purchase.
class StoreProduct final : public Counted {
 public:
  std::string id, storeId, description;
  std::string priceText;  // as the player reads it
  std::string currency;
  std::string transactionId, receipt;  // of the last purchase
  ProductType type = ProductType::Consumable;
  double price = 0;
  bool isAvailable = true;
};

enum class Purchase { Finished, Pending };

// Who sells something. He stays informed of his own purchases only.
struct StoreListener {
  virtual void OnStoreStarted() = 0;
  virtual void OnStoreFailed(std::string_view reason) = 0;
  // Pending keeps the purchase open, also over restarts, until Finish.
  virtual Purchase OnBought(StoreProduct& product) = 0;
  virtual void OnPurchaseFailed(StoreProduct& product, StoreFailure reason) = 0;

 protected:
  ~StoreListener() = default;
};

class Store final : public Counted {
 public:
  enum class Restored { ToHim, ToOthers };  // who gets purchases that were interrupted

  Store(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory);

  // Each start is answered, also that of a store which runs already.
  void Start(Ref<StoreListener> listener, std::vector<ProductDefinition> products, Restored restored);
  Ref<StoreProduct> Find(std::string_view id) const;  // empty before the start, and for an unknown id
  void Buy(Ref<StoreListener> listener, StoreProduct& product);
  void Finish(StoreProduct& product);
  Task<bool> Restore();
  // For Amazon's store, which tries out purchases with the products of a file.
  static void WriteSandboxProducts(const std::vector<ProductDefinition>& products);

  // Left out of the next catalogue, as when somebody forgot to publish them.
  std::vector<std::string> missingProducts;

 private:
  Task<> StartFor(Ref<StoreListener> listener, std::vector<ProductDefinition> products, Restored restored);
  Task<> BuyFor(Ref<StoreListener> listener, Ptr<StoreProduct> product);
  void AddProduct(const ProductDefinition& definition);
  void DeliverInterrupted(const Ref<StoreListener>& listener);
  void Deliver(const Ref<StoreListener>& listener, StoreProduct& product);

  Ptr<ServiceScript> script_;
  Ptr<ServiceMemory> memory_;
  std::map<std::string, Ptr<StoreProduct>, std::less<>> products_;
};

}  // namespace platform
