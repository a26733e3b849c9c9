#pragma once

#include "city/promotions/promotion.h"
#include "city/promotions/triggers/conditions.h"
#include "city/promotions/triggers/triggers.h"

namespace Ostrel {

// It only tells of a lower price: whoever sells asks for it.
class DiscountPromotion : public Promotion {
 public:
  const float Discount;
  int Percent() const { return static_cast<int>(Discount * 100); }

  std::string ButtonPrefabPath() const final { return SideButtonPath(namePart); }
  std::string WindowPrefabPath() const final { return MainWindowPath(namePart); }

 protected:
  DiscountPromotion(PromotionType type, const PromotionSource& source, std::string_view namePart)
      : Promotion(type, source),
        Discount(static_cast<float>(source.Parameters()["discount"].AsNumber())),
        namePart(namePart) {}

 private:
  const std::string_view namePart;
};

// For buying all tasks of a quest at once. Its Discount is what is left of the price: 0.8 is a fifth off.
class QuestDiscountPromotion final : public DiscountPromotion {
 public:
  explicit QuestDiscountPromotion(const PromotionSource& source)
      : DiscountPromotion(PromotionType::quest_discount, source, "QuestDiscount") {}
};

// For land, as long as there is any. Its Discount is what is taken off.
class ExpansionSalePromotion final : public DiscountPromotion {
 public:
  explicit ExpansionSalePromotion(const PromotionSource& source)
      : DiscountPromotion(PromotionType::expansionSale, source, "ExpansionSale") {
    AddCondition(PromotionStatus::showed, HaveActivePromotionWithTypeCondition(Type, false));
    AddCondition(PromotionStatus::showed, CanUnlockAnyExpansionCondition());
    AddTrigger(PromotionStatus::finished, platform::New<AllExpansionsUnlockedTrigger>());
  }
};

}  // namespace Ostrel
