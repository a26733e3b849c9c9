#pragma once

#include "core/results/callback.h"
#include "platform/device/store.h"
#include "platform/object/implements.h"
#include "platform/stream/property.h"

// The merge game's own access to the store, beside the city's. The shop buys through the city; this one knows
// prices and restores purchases.
namespace Vestra {

ENUM(IapType, Invalid, Official);

using IapResult = Callback<bool>;
using IapSuccess = Callback<platform::StoreProduct&>;

struct BillingMsg {  // a restoring has ended
  bool result = false;
};

struct BillingInfoOfficial {
  static constexpr IapType Type = IapType::Official;
  std::vector<platform::ProductDefinition> Products;
  IapSuccess Success;  // once for each purchase
  bool AmazonSandboxMode = false;
};

// Whatever the store is. Texts are empty for a product that it does not know.
struct IIap {
  virtual bool IsInit() const = 0;
  virtual void SetInfo(const BillingInfoOfficial& info) = 0;
  virtual void Init() = 0;
  virtual std::string LocalizedPrice(std::string_view id) const = 0;
  virtual platform::Stream<std::string> ObsLocalizedPrice(
      std::string id) const = 0;                                       // "Loading" until IsInit
  virtual void Purchase(std::string_view id, IapResult callback) = 0;  // one at a time
  virtual void Restore() = 0;
  virtual Vestra::IapType IapType() const = 0;
  virtual std::string GetIsoCurrencyCode(std::string_view id) const = 0;
};

class BillingOfficial final : public platform::Implements<IIap, platform::StoreListener> {
 public:
  bool IsInit() const override { return isInit.Get(); }
  void SetInfo(const BillingInfoOfficial& info) override;
  void Init() override;
  platform::Ref<platform::StoreProduct> GetProduct(std::string_view id) const;
  std::string LocalizedPrice(std::string_view id) const override;
  platform::Stream<std::string> ObsLocalizedPrice(std::string id) const override;
  void Purchase(std::string_view id, IapResult callback) override;
  void Restore() override;  // only Apple's store can
  Vestra::IapType IapType() const override { return Vestra::IapType::Official; }
  std::string GetIsoCurrencyCode(std::string_view id) const override;

 private:
  void OnStoreStarted() override { isInit.Set(true); }
  void OnStoreFailed(std::string_view) override { isInit.Set(false); }
  platform::Purchase OnBought(platform::StoreProduct& product) override;
  void OnPurchaseFailed(platform::StoreProduct& product, platform::StoreFailure) override;
  void PurchaseResult(platform::StoreProduct& product, bool result);

  BillingInfoOfficial info_;
  IapResult iapResult;
  platform::Property<bool> isInit;
};

// Holds the store that was asked for.
class BillingAdaptController final : public platform::Counted {
 public:
  void SetInfo(const BillingInfoOfficial& info);
  void CreateImpl(IapType type);
  platform::Ref<IIap> Iap() const { return iapImpl; }  // empty before SetInfo

 private:
  platform::Ptr<IIap> iapImpl;
};

}  // namespace Vestra
