#pragma once

#include "city/windows/tooltips/tooltip_message.h"
#include "platform/loop/task.h"

namespace platform {
class Button;
class ScrollView;
}  // namespace platform

namespace Ostrel {

class PromotionButton;
class TwoDirectionsSmoothScroller;

// A drawer for a row of promotion buttons. It starts folded.
class PromotionsUIController final : public platform::Component {
 public:
  static void Describe(platform::Description<PromotionsUIController>);

  void OnButtonDownClick() { SetOpen(false); }
  void ClearTooltips() { OnClearTooltips(); }
  void FitTo(int buttons);
  platform::Task<> SmoothScrollTo(platform::Ref<platform::RectTransform> item);  // if the row is too long

  platform::Event<> OnClearTooltips;

 private:
  void OnWake() override;
  void SetOpen(bool open);
  bool IsScrollEnabled() const;

  platform::Ref<platform::Button> buttonUp, Close, IconButton;
  platform::Ref<platform::ScrollView> scrollRect;
  platform::Ref<platform::SceneObject> background;
  platform::Ref<TwoDirectionsSmoothScroller> scrollController;
  float duration = 0.1f;
  int PromotionMaxCount = 4, PromotionButtonWith = 230, PromotionButtonEtrWith = 75;
  bool Show = false;
};

// Brings its button into the drawer's view before each message.
class PromotionTooltipMessageController final : public TooltipMessageController {
 public:
  static void Describe(platform::Description<PromotionTooltipMessageController>);

  void Init(PromotionButton& button, platform::Ref<PromotionsUIController> drawer);
  void ClearActive(bool showNext) override;

 private:
  bool CanShow() const override { return !IsScrolling() && TooltipMessageController::CanShow(); }
  void ShowNext(const TooltipMessage::Data& data) override;
  platform::Task<> ScrollAndShowNext(TooltipMessage::Data data);
  bool IsScrolling() const { return scrolling_ && scrolling_->Running(); }

  platform::Ref<PromotionButton> promotionButton;
  platform::Ref<PromotionsUIController> promotionsUiController;
  platform::Ptr<platform::Job> scrolling_;
};

}  // namespace Ostrel
