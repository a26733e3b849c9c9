/*
 * Switches, moves or animates objects in answer to waking, enabling, updates or calls from
 * outside. The components work alone and share no state with one another. Of the two tooltips, one
 * compares the current selection on every update to know when to close, while the other closes in
 * a task that waits for its animation.
 */
#include "city/hud/widgets/template_widgets.h"

#include <algorithm>

#include "core/helpers/device.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(WaitingSpinner) {
  BASE(Component);
  FIELDS(button, buttonContent, spinner);
}

void WaitingSpinner::SetWaiting(bool isWaiting) {
  button->SetInteractable(!isWaiting);
  for (const Ref<SceneObject>& content : buttonContent) content->SetActive(!isWaiting);
  spinner->SetActive(isWaiting);
}

DESCRIBE(Closable) {
  BASE(Component);
  OPERATIONS(Close);
}

void Closable::Close() { Object().Find<Animator>()->SetTrigger(KEY_CLOSE); }

DESCRIBE(StaysOnScreen) { BASE(Component); }

void StaysOnScreen::OnLateUpdate() {
  constexpr float border = 16;
  RectTransform& rect = RectTransform::Of(Object());
  SceneObject& canvas = Canvas::Around(Object())->Object();
  const Rect screen = RectTransform::Of(canvas).LocalRect().Grown(-border);
  // Measured as if the object had not been moved aside, so that the last correction does not feed
  // into the next.
  const Rect area = rect.RectIn(canvas).Moved(-aside_);
  const Vector2 place = canvas.ToLocal(Object().Parent()->Position()).XY();
  // The shift that brings low..high into least..most, limited so that the range never gets pushed
  // past the place it belongs to. With a screen of 0..100, a range of -130..-30 and its place at
  // -80, the wish is 130, but the limit is -80 + 130 = 50. The range ends at -80..20, its edge on
  // the place, and so goes off the screen together with it.
  const auto push = [](float low, float high, float least, float most, float at) {
    const float wished = std::max(least - low, 0.f) + std::min(most - high, 0.f);
    return std::clamp(wished, std::min(at - high, 0.f), std::max(at - low, 0.f));
  };
  const Vector2 aside(push(area.x, area.Right(), screen.x, screen.Right(), place.x),
                      push(area.y, area.Top(), screen.y, screen.Top(), place.y));
  if (Near(aside, aside_)) return;
  // Swaps the old shift for the new one; adding the new one alone would pile up over the frames.
  rect.SetAnchoredPosition(rect.AnchoredPosition() + aside - aside_);
  aside_ = aside;
}

DESCRIBE(ActivateWidget) {
  BASE(Component);
  FIELD(targets);
}

void ActivateWidget::OnWake() {
  for (const Ref<SceneObject>& target : targets) target->SetActive(true);
}

DESCRIBE(IPhoneXEnabler) {
  BASE(Component);
  FIELD(component);
}

void IPhoneXEnabler::OnEnable() {
  // Pointed at itself, it would switch itself off here on a screen without a notch.
  if (component == this) return;
  prevValue = component->IsEnabled();
  component->SetEnabled(Vestra::DeviceUtils::IsIphoneX);
}

void IPhoneXEnabler::OnDisable() {
  if (component && component != this) component->SetEnabled(prevValue);
}

DESCRIBE(IPhoneXShift) {
  BASE(Component);
  FIELDS(xShift, yShift);
}

void IPhoneXShift::OnStart() {
  if (!Vestra::DeviceUtils::IsIphoneX) return;
  RectTransform& rect = RectTransform::Of(Object());
  // Added to the position the template gave, so a second run would shift the object twice.
  rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(xShift, yShift));
}

DESCRIBE(SimpleTooltipButton) {
  BASE(Component);
  FIELDS(content, keepAliveLayout);
}

void SimpleTooltipButton::OnWake() {
  content->SetActive(false);
  Object().Find<Button>()->OnClick.Add(this, [this] { content->SetActive(true); });
}

void SimpleTooltipButton::OnUpdate() {
  // The tap has to leave the selection below keepAliveLayout, or the next update hides the content
  // again.
  const Ref<SceneObject> selected = EventSystem::Selected();
  if (!selected || !selected->IsBelow(*keepAliveLayout)) content->SetActive(false);
}

DESCRIBE(SimpleTooltipController) {
  BASE(Component);
  FIELDS(openingButtons, blockingBackground, tooltip);
}

void SimpleTooltipController::OnWake() {
  for (const Ref<Button>& button : openingButtons) button->OnClick.Add(this, &SimpleTooltipController::Open);
  blockingBackground->OnClick.Add(this, [this] { closing_ = Close().OwnedBy(this); });
}

void SimpleTooltipController::Open() {
  // A close still under way would otherwise reach its end and hide the tooltip just opened.
  if (closing_) closing_->Stop();
  tooltip->Object().SetActive(true);
  tooltip->SetTrigger("Open");
}

Task<> SimpleTooltipController::Close() {
  tooltip->SetTrigger("Close");
  // The state is tested first because the trigger may not have taken effect yet, and the time
  // would then belong to the state before.
  co_await Until([this] { return tooltip->IsIn("Close") && tooltip->NormalizedTime() >= 1; });
  tooltip->Object().SetActive(false);
}

}  // namespace Ostrel
