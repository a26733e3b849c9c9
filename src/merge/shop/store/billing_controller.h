#pragma once

#include <optional>

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class StoreProduct;
}

namespace Vestra {

struct BaseShopData;
struct BillingMsg;
struct IIap;
struct IIndicator;
class BillingAdaptController;
class ShopController;

// Tells the merge game's access to the store what the shop sells, and the shop what was bought there.
class BillingController final : public platform::Counted {
 public:
  static inline platform::Ref<BillingController> Instance;
  BillingController();

  void SetInfoOfficial();
  platform::Task<bool> AsyncPurchase(std::string id, std::optional<BaseShopData> baseData);
  void CallbackSuccess(platform::StoreProduct& product);

  std::string LocalizedPrice(std::string_view id) const;
  platform::Stream<std::string> ObsLocalizedPrice(std::string id) const;
  std::string GetIsoCurrencyCode(std::string_view id) const;
  void Restore();

 private:
  IIap& Iap() const;

  platform::Need<BillingAdaptController> _iapModuleManager;
  platform::NeedLater<ShopController> _shopManager;
  platform::NeedLater<IIndicator> _indicator;
};

// Asks the store for earlier purchases, and tells how that ended.
class RestorePurchaseButton final : public platform::Component {
 public:
  static void Describe(platform::Description<RestorePurchaseButton>);
  void Click();
  void OnMessage(const BillingMsg& message);

 private:
  void OnWake() override;

  platform::NeedLater<BillingController> _iapManager;
};

}  // namespace Vestra
