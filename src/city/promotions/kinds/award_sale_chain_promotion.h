#pragma once

#include "city/economy/client_vars.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"
#include "core/codecs/json_util.h"

namespace Ostrel {

// Gifts and paid offers that are taken one after the other.
class AwardSaleChainPromotion final : public Promotion {
 public:
  struct Offer {
    int Id = 0;                     // of its action
    platform::Ptr<OfferData> Data;  // empty for a gift, and for what is used up
  };
  struct State {
    static void Describe(platform::Description<State>);
    int CurrentStage = 0;
  };

  explicit AwardSaleChainPromotion(const PromotionSource& source);

  std::vector<Offer> Offers;
  std::vector<int> AwardActions() const;
  platform::Ptr<OfferData> GetOfferData(int id) const;

  int CurrentStage() const { return state.Value.CurrentStage; }  // so many are done
  void GetStageAward();                                          // of a free stage
  platform::Event<bool> OnGettingAwardStatusChanged;

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void ReadOffer(const platform::JsonObject& stage);
  void SetState(PromotionStatus status, bool initial) override;
  platform::Task<> ClaimDue() override;
  bool CountsPayments() const override { return true; }
  void OnBought();
  bool IsGiftDue(int stage) const;
  void AdvanceStage();

  Storable<State, ClientVars> state;
  const platform::Ptr<CustomTrigger> finishTrigger;
};

}  // namespace Ostrel
