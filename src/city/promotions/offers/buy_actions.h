#pragma once

#include "city/offer_windows/billing_controller.h"
#include "core/reactive/read_only_property.h"
#include "platform/loop/task.h"

namespace Ostrel {

class ActionData;
class Promotion;
enum class ShowAwardType;

// How an offer is paid for. A purchase goes on, and gives its awards, when its window has closed.
class IBuyAction : public platform::Counted {
 public:
  // None, Buying, and for a moment Bought.
  Vestra::ReadOnlyRxProperty<BuyState> State() const { return Vestra::ReadOnlyRxProperty(state); }
  platform::SignalStream ObserveBought() const;  // each purchase from now on
  void Execute();                                // does nothing while one is under way

 protected:
  virtual platform::Task<> Buy() = 0;
  platform::Property<BuyState> state;
};

// For real money.
class InAppBuy final : public IBuyAction {
 public:
  InAppBuy(int promoId, std::string inAppProductId, std::string originalInAppProductId,
           ShowAwardType showAwardType);

  const int PromoId;
  const std::string InAppProductId;
  const std::string OriginalInAppProductId;  // its price is shown crossed out; empty for none

 private:
  platform::Task<> Buy() override;
  const ShowAwardType showAwardType;
};

// For diamonds.
class SuperbacksBuy final : public IBuyAction {
 public:
  SuperbacksBuy(std::optional<int> storeValue, int offerValue, int awardActionId, int promotionId,
                ShowAwardType showAwardType)
      : StoreValue(storeValue),
        OfferValue(offerValue),
        awardActionId(awardActionId),
        promotionId(promotionId),
        showAwardType(showAwardType) {}

  const std::optional<int> StoreValue;  // the old price
  const int OfferValue;
  void IgnorePromotionId() { ignorePromotionId = true; }  // the server does not count it as the promotion's

 private:
  platform::Task<> Buy() override;
  const int awardActionId, promotionId;
  const ShowAwardType showAwardType;
  bool ignorePromotionId = false;
};

// In the store when the action has a product, else for the diamonds that it needs. One with neither raises.
platform::Ptr<IBuyAction> MakeBuyAction(const Promotion& seller, const ActionData& action,
                                        bool showOldPrice = false, std::optional<int> oldCashPrice = {});
platform::Ptr<IBuyAction> MakeBuyAction(int promotionId, ShowAwardType showType, const ActionData& action,
                                        bool showOldPrice = false, std::optional<int> oldCashPrice = {});

}  // namespace Ostrel
