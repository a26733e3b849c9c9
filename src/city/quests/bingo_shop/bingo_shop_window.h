#pragma once

#include "city/hud/widgets/component_window.h"
#include "city/offer_windows/widgets/promotion_window.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/tutorial_step.h"

namespace platform {
class ScrollView;
class Template;
}  // namespace platform

namespace Ostrel {

class BingoShopHintTooltip;
namespace BingoShopItems {
class IBaseItem;
}

// The offers of the bingo shop, below what the player has to pay with.
class BingoShopPromotionWindow final : public PromotionWindow, public IOwner {
 public:
  static void Describe(platform::Description<BingoShopPromotionWindow>);

  // Leads to an offer that can be bought, or shows the hint about an item.
  class TutorialStep final : public WindowedTutorialStep {
   public:
    TutorialStep(std::string_view windowPrefabPath, OfferType offerType, std::optional<int> offerId)
        : WindowedTutorialStep(windowPrefabPath), offerType(offerType), offerId(offerId) {}
    TutorialStep(std::string_view windowPrefabPath, std::optional<int> tooltipItemId)
        : WindowedTutorialStep(windowPrefabPath), tooltipItemId(tooltipItemId) {}

   private:
    void OnStartWindowStep() override;
    void LeadToOffer(BingoShopPromotionWindow& shop);

    const std::optional<OfferType> offerType;
    const std::optional<int> offerId, tooltipItemId;
  };

  void UpdateItemsByCondition(OfferConditionType type);
  void ShowHintTooltip(bool firstOpen);

 private:
  void Fill() override;
  void OnClose() override;
  const platform::Counted& Model() const override { return *promotion; }
  void CloseOwner() override { Close(); }

  BingoShopPromotion& Shop() const { return promotion->As<BingoShopPromotion>(); }
  void TryCreateItem(const BingoShopOffer& offer);
  platform::Ptr<platform::Template> TemplateFor(const BingoShopOffer& offer) const;  // none: it is left out
  void CloseHintTooltip();

  platform::Ptr<platform::Template> entityItemPrefab, currencyItemPrefab, chestItemPrefab,
      blueprintItemPrefab, resourceCounterPrefab, hintTooltipPrefab;
  platform::Ref<platform::SceneObject> layout, resourcesLayout, hintTooltipPlace;
  platform::Ref<platform::Button> hintButton;
  platform::Ref<platform::ScrollView> scrollRect;

  std::vector<platform::Ref<BingoShopItems::IBaseItem>> items;
  platform::Ref<platform::SceneObject> blockPanel;
  platform::Ref<BingoShopHintTooltip> hintTooltip;
};

}  // namespace Ostrel
