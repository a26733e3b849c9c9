#pragma once

#include "city/offer_windows/widgets/promotion_window.h"
#include "platform/object/math.h"

namespace platform {
class Image;
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityHintButton;
class OfferContents;
class TotalPayGiftPromotion;
class TotalPayOfferData;
class WaitingButton;

// One gift with its target. It follows the gift's state by itself.
class TotalPayGiftItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<TotalPayGiftItemView>);

  void Init(TotalPayOfferData& offer, TotalPayGiftPromotion& promotion, bool isLastStageEntity);
  void GotoShop();

 private:
  void InitProgress();

  platform::Ref<platform::Text> targetPriceText;
  platform::Ref<OfferContents> contents;
  platform::Ref<WaitingButton> awardButton;
  platform::Ref<platform::SceneObject> unreached, taken;
  platform::Ref<platform::SceneObject> lastStageBg;  // it holds the best building; may be missing
  std::vector<platform::Ref<platform::SceneObject>> reachObjs;
  platform::Color targetPriceGreen, targetPricePurple;
  platform::Color mainCountGreenOutline, mainCountPurpleOutline;
  platform::Ptr<TotalPayOfferData> offer_;
};

// Both forms: the template either unfolds its rules in place, or has the best building on top and a popup for
// them.
class TotalPayGiftWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<TotalPayGiftWindow>);

  void ShopButtonOnClick();
  void ShowHintPanel();
  void OpenRulePopup();
  void ShowBlueprintHint();

 private:
  void Fill() override;
  platform::Ptr<TotalPayOfferData> SetMainEntityImg();  // gives the gift that holds it
  void OnTotalPaySumChanged();

  platform::Ref<platform::Text> PriceText, nextField;  // how much he has spent, and what is missing now
  platform::Ref<platform::Slider> ProgressBar;
  platform::Ref<TotalPayGiftItemView> stageAwardView;
  platform::Ref<platform::SceneObject> itemsLayout;
  platform::Ref<WaitingButton> ShopButton;
  // Each may be missing.
  platform::Ref<platform::SceneObject> HintPanel;
  platform::Ref<platform::Image> MainEntityImg;
  platform::Ref<EntityHintButton> entityHintButton;
  platform::Ref<platform::SceneObject> blueprintHintButton;
};

class TotalPayGiftRulePopup final : public BaseWindow {
 public:
  static void Describe(platform::Description<TotalPayGiftRulePopup>);
  void GotoShop();
};

}  // namespace Ostrel
