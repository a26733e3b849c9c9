#include "city/promotions/hud/promotions_ui_controller.h"

#include "city/promotions/hud/promotion_button.h"
#include "city/windows/window_parts.h"
#include "core/widgets/lists/smooth_scroller.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PromotionsUIController) {
  BASE(Component);
  FIELDS(buttonUp, Close, IconButton, scrollRect, background, duration);
  FIELDS(PromotionMaxCount, PromotionButtonWith, PromotionButtonEtrWith);
}

void PromotionsUIController::OnWake() {
  scrollController = TwoDirectionsSmoothScroller::Create(*scrollRect, duration, Axis::Horizontal);
  buttonUp->OnClick.Add(this, [this] { SetOpen(true); });
  IconButton->OnClick.Add(this, [this] { SetOpen(!Show); });
  Close->OnClick.Add(this, &PromotionsUIController::OnButtonDownClick);
  SetOpen(false);
}

void PromotionsUIController::SetOpen(bool open) {
  Show = open;
  OnClearTooltips();
  SetShown(*buttonUp, !open);
  SetShown(*Close, open);
  SetShown(*scrollRect, open);
  background->SetActive(open);
}

// Of too many the last one in view is cut in half, which tells that there are more.
void PromotionsUIController::FitTo(int buttons) {
  const double inView = buttons <= PromotionMaxCount ? buttons : PromotionMaxCount - 0.5;
  const auto width = static_cast<float>(std::nearbyint(inView * PromotionButtonWith));
  RectTransform& row = RectTransform::Of(scrollRect->Object());
  row.SetLength(Axis::Horizontal, width);
  RectTransform::Of(*background).SetSize({width + PromotionButtonEtrWith, row.Height()});
}

bool PromotionsUIController::IsScrollEnabled() const {
  return scrollRect->Content()->Width() >= scrollRect->Viewport().Width();
}

Task<> PromotionsUIController::SmoothScrollTo(Ref<RectTransform> item) {
  if (!scrollController || !IsScrollEnabled()) co_return;
  scrollController->SmoothScrollTo(*item);
  co_await Until([scroller = scrollController] { return !scroller || !scroller->IsScrolling(); });
}

// --- Its messages

DESCRIBE(PromotionTooltipMessageController) { BASE(TooltipMessageController); }

void PromotionTooltipMessageController::Init(PromotionButton& button, Ref<PromotionsUIController> drawer) {
  promotionButton = button;
  promotionsUiController = drawer;
}

void PromotionTooltipMessageController::ShowNext(const TooltipMessage::Data& data) {
  scrolling_ = ScrollAndShowNext(data).OwnedBy(this);
}

Task<> PromotionTooltipMessageController::ScrollAndShowNext(TooltipMessage::Data data) {
  if (promotionsUiController) {
    co_await promotionsUiController->SmoothScrollTo(RectTransform::Of(promotionButton->Object()));
  } else {
    co_await NextFrame();
  }
  TooltipMessageController::ShowNext(data);
}

void PromotionTooltipMessageController::ClearActive(bool showNext) {
  if (!IsScrolling()) return TooltipMessageController::ClearActive(showNext);
  std::exchange(scrolling_, nullptr)->Stop();
  if (!showNext) return;
  KeepIfCovered();
  TryShowNext();
}

}  // namespace Ostrel
