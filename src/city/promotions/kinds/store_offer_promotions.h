#pragma once

#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"

// Promotions that sell a pack of the store, and end with its purchase.
namespace Ostrel {

// The special offer, the item offer, the item bonus offer and the targeted one: the first of their "awards"
// that the configuration knows.
class SingleOfferPromotion final : public Promotion, public IPromotionWithEntityOffer {
 public:
  explicit SingleOfferPromotion(const PromotionSource& source);

  const platform::Ptr<ActionData> OfferActionData;
  const Ostrel::CornerSign CornerSign;
  const bool IsMultiPurchases;
  // A special offer has its buildings in the second list and all else in the first; the others list items.
  Resources OfferedResources;
  std::vector<EntityResource> OfferedEntities;

  void Purchase() const;  // the store's own window gives the awards
  bool HasEntityOffer(int entityId) const override;

  std::string WindowImageName() const { return prefabsPrefix + "WindowImage"; }
  std::string ButtonPrefabPath() const override { return SideButtonPath(prefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(prefabsPrefix); }
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void SortContent();
  std::string prefabsPrefix;
};

class FirstPaymentPromotion final : public Promotion {
 public:
  explicit FirstPaymentPromotion(const PromotionSource& source);

  const int Discount;  // in percent
  const platform::Ptr<Ostrel::ActionData> ActionData;

  std::string ButtonPrefabPath() const override { return SideButtonPath("FirstPayment"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("FirstPayment"); }
};

// Packs of diamonds for a player who is short of them, chosen by his payment group.
class CashSalePromotion final : public Promotion {
 public:
  struct PackDescription {
    int BaseValue = 0, Bonus = 0;
    platform::Ptr<ActionData> Award;
    std::string Segment;
    int BankItem = 0;
  };
  struct SegmentInfo {
    int CashFilter = 0;  // it shows to those who have less
    std::vector<PackDescription> Packs;
    bool IsMultiPurchases = false;
  };

  explicit CashSalePromotion(const PromotionSource& source);

  std::map<std::string, SegmentInfo> Segments;
  const SegmentInfo* PlayersSegment() const;  // null when his group has none

  std::string ButtonPrefabPath() const override { return SideButtonPath("CashSale"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("CashSale"); }

 private:
  platform::Ptr<ICondition> SegmentCashCondition() const;
};

}  // namespace Ostrel
