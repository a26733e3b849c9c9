#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Button;
}

namespace Ostrel {

class CornerSignView;
class LevelPackSalePromotion;
class OfferBuyButton;
class OfferContents;

// The pack of a new level, in a window of its own or in that of the level. It hides when the sale ends.
class LevelPackSaleItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<LevelPackSaleItemView>);

  void Init(LevelPackSalePromotion& sale, BaseWindow& parentWindow);  // which closes with the purchase
  platform::Event<bool> OnBuyingChanged;

 private:
  platform::Ref<LocalizationComponent> windowTitle;  // may be missing, as may the timer
  platform::Ref<BaseTimer> timer;
  platform::Ref<OfferContents> contents;
  platform::Ref<CornerSignView> cornerSign;
  platform::Ref<OfferBuyButton> buyButton;
};

class LevelPackSaleWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<LevelPackSaleWindow>);
  static void Open();  // while there is a sale

 private:
  void Fill() override;

  platform::Ref<LevelPackSaleItemView> pack;
  platform::Ref<platform::Button> closeButton;
};

}  // namespace Ostrel
