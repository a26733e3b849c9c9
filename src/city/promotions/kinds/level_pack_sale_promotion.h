#pragma once

#include "city/economy/client_vars.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"
#include "core/codecs/json_util.h"

namespace Ostrel {

// One pack for diamonds at a new level, picked by how many the player has when it shows.
class LevelPackSalePromotion final : public Promotion {
 public:
  static constexpr std::string_view PREFABS_PREFIX = "LevelPackSale";

  struct Offer {
    int Id = 0;
    int OfferId = 0;                      // of its action
    std::optional<int> CashFrom, CashTo;  // both included
    platform::Ptr<OfferData> Data;
  };
  struct State {
    static void Describe(platform::Description<State>);
    int CurrentActiveId = 0;  // 0: none has been picked
    bool HasShowed = false;
  };

  explicit LevelPackSalePromotion(const PromotionSource& source);

  std::vector<Offer> Offers;
  const Offer* AvailableOffer() const;  // the picked one; null when it cannot be had
  platform::Ptr<OfferData> ActiveOfferData() const {
    return AvailableOffer() ? AvailableOffer()->Data : nullptr;
  }

  // In the window of the new level.
  bool HasShowed() const { return state.Value.HasShowed; }
  void Showed();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PREFABS_PREFIX); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PREFABS_PREFIX); }
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void ReadOffer(const platform::JsonObject& pack);
  void SetState(PromotionStatus status, bool initial) override;
  void SearchActionOffer();
  void ActivateLevelPackSale();

  Storable<State, ClientVars> state;
  const platform::Ptr<CustomTrigger> finishTrigger;
};

}  // namespace Ostrel
