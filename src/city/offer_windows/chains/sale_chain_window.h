#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class CornerSignView;
class EntityHintButton;
class HorizontalSwipeRect;
class OfferBuyButton;
class OfferData;
class ResourceCounter;
class SwipeDotController;
class YieldList;

// One offer of a sale chain: its picture, its title and its price.
class SaleChainItemViewBase : public platform::Component {
 public:
  static void Describe(platform::Description<SaleChainItemViewBase>);

  virtual void Init(const OfferData& offer);
  virtual bool ShowsUnavailable() const { return true; }  // with a grey button

  platform::Ref<platform::SceneObject> imagePlaceHolder;
  platform::Ref<OfferBuyButton> buyButton;

 protected:
  // The one building of the offer, which also names it unless it has a title; empty for none or several.
  platform::Ptr<EntityData> NameAfterBuilding(const OfferData& offer);

 private:
  // Both may be missing.
  platform::Ref<LocalizationComponent> title;
  platform::Ref<CornerSignView> discount;
};

// How much of one currency an offer holds, beside what it held before.
struct SaleChainAwardBenefitView {
  static void Describe(platform::Description<SaleChainAwardBenefitView>);
  bool Show(const OfferData& offer) const;  // whether there is any

  AwardType awardType = AwardType::unknown;
  platform::Ref<platform::SceneObject> panel;
  platform::Ref<platform::Text> oldCount, count;
};

// Also what is in it: its currencies, else what its building brings, else its buildings.
class SaleChainItemView final : public SaleChainItemViewBase {
 public:
  static void Describe(platform::Description<SaleChainItemView>);

  void Init(const OfferData& offer) override;
  bool ShowsUnavailable() const override { return false; }
  void ToggleTooltip();

 private:
  void ListBuildings();

  std::vector<SaleChainAwardBenefitView> benefits;
  platform::Ref<YieldList> dropInfo;
  platform::Ref<platform::SceneObject> dropList, helpButton;
  platform::Ref<platform::Text> dropListItemOriginal;
  platform::Ptr<platform::Template> helpTooltipOriginal;  // of a ProfitTooltip
  std::vector<EntityResource> offeredEntities;
};

// Of a building: its page of the shop, and how many can be had.
class SaleChainEntitiesItemView final : public SaleChainItemViewBase {
 public:
  static void Describe(platform::Description<SaleChainEntitiesItemView>);

  void Init(const OfferData& offer) override;
  bool ShowsUnavailable() const override { return false; }

 private:
  platform::Ref<platform::Text> CategoryText;
  platform::Ref<LocalizationComponent> LimitText;  // may be missing
  platform::Ref<EntityHintButton> hintButton;
};

// The offers of a chain, as pages or in a plain layout. It closes with each purchase.
class SaleChainPromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<SaleChainPromotionWindow>);

 private:
  void Fill() override;
  void AddView(const OfferData& offer);
  void MakePages();

  platform::Ref<platform::SceneObject> itemsLayout;
  platform::Ref<SaleChainItemViewBase> itemOriginal;
  // Each may be missing.
  platform::Ref<platform::SceneObject> comingsoonItem;  // the last tile
  platform::Ref<HorizontalSwipeRect> swipeRect;
  platform::Ref<SwipeDotController> swipeDotController;
  platform::Ref<ResourceCounter> counter;  // of what the first offer sells
};

}  // namespace Ostrel
