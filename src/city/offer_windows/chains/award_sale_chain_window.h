#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Slider;
}

namespace Ostrel {

class AwardSaleChainPromotion;
class CornerSignView;
class OfferBuyButton;
class OfferContents;
class WaitingButton;

// One stage: only the present one can be taken or bought.
class AwardSaleItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<AwardSaleItemView>);
  static constexpr std::string_view FREE_KEY = "#FREE", TAKE_KEY = "#TAKE", HAVE_BUY_KEY = "#HAVE_BUY";

  void Init(int index, AwardSaleChainPromotion& chain, BaseWindow& window);

 private:
  platform::Ref<OfferContents> contents;
  platform::Ref<OfferBuyButton> buyButton;
  platform::Ref<WaitingButton> FreeButton;
  platform::Ref<CornerSignView> cornerSign;
  platform::Ref<platform::SceneObject> taken;
};

// Its stages, and the gift that follows them. It closes with each step.
class AwardSaleChainPromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<AwardSaleChainPromotionWindow>);

 private:
  void Fill() override;

  std::vector<platform::Ref<AwardSaleItemView>> stageAwardViews;
  platform::Ref<OfferContents> giftView;
  platform::Ref<platform::Slider> progressSlider;
  platform::Ref<WaitingButton> AwardButton;
};

}  // namespace Ostrel
