#pragma once

#include "city/economy/client_vars.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"
#include "core/codecs/json_util.h"

namespace Ostrel {

// Several offers side by side, each bought by itself. It shows while one is available, and ends when none is.
class OfferListPromotion : public Promotion {
 public:
  std::string ButtonPrefabPath() const final { return SideButtonPath(iconPrefabPrefix); }
  std::string WindowPrefabPath() const final { return MainWindowPath(PrefabsPrefix); }
  void FillBundles(BundleSet& bundleSet) const final;

 protected:
  OfferListPromotion(PromotionType type, const PromotionSource& source, Starts starts);
  void Sell(Ostrel::Offers offers);
  bool IsAnyOfferAvailable() const;

  void SetState(PromotionStatus state, bool initial) override;
  virtual void OnOfferBought(const OfferData& offer) = 0;

  const platform::Ptr<CustomTrigger> finishTrigger;

 private:
  const std::string iconPrefabPrefix;
  Ostrel::Offers sold_;
};

class SaleChainPromotion final : public OfferListPromotion, public IPromotionWithEntityOffer {
 public:
  explicit SaleChainPromotion(const PromotionSource& source);

  Ostrel::Offers Offers;
  bool HasEntityOffer(int entityId) const override;

 private:
  void OnOfferBought(const OfferData& offer) override;
};

// Starter packs, which the bank sells until the player has had enough of them or is no beginner any more.
class NewbieOfferPromotion final : public OfferListPromotion {
 public:
  explicit NewbieOfferPromotion(const PromotionSource& source);

  std::vector<platform::Ptr<NewbieOfferData>> Offers;
  const int BuyLimit;
  const int PayerLevel, NonPayerLevel;  // the last at which it runs

  bool IsPromotionHasShown() const;  // today
  void SetPromotionHasShown();
  void DebugChangeShownTimestamp() { SetShownAt(platform::DateTime::Now().AddDays(-1)); }
  platform::Event<> OnPromotionHasShown;

  struct State {
    static void Describe(platform::Description<State>);
    std::int64_t ShownTimestamp = 0;
  };

 private:
  void SetState(PromotionStatus status, bool initial) override;
  void OnOfferBought(const OfferData& offer) override;
  void CheckFinishTrigger();
  void SetShownAt(platform::DateTime time);

  Storable<State, ClientVars> state;
};

}  // namespace Ostrel
