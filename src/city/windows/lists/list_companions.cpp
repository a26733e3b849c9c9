/*
 * Fits what surrounds a list to the list's state. One component runs each time the list reports
 * that its items are set up: it sizes the frame to the content and turns scrolling off when the
 * items are few. The other listens to the scroll view and fades the bars in on movement, while a
 * clock advanced every late update fades them out again.
 */
#include "city/windows/lists/list_companions.h"

#include <cmath>

#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExtListViewConstrainer) {
  BASE(Component);
  FIELDS(ListView, constrainMax, sizeMaskStandart, Mask, Axis, HideElements);
}
DESCRIBE(ScrollRectBarHider) {
  BASE(Component);
  FIELDS(bars);
}

void ExtListViewConstrainer::OnWake() {
  ListView->OnSetupItems.Add(this, &ExtListViewConstrainer::Constrain);
}

void ExtListViewConstrainer::Constrain() {
  const Ref<SceneObject> first = ListView->GetItem(0);
  if (!first) return;
  const auto along = Axis == AxisToMove::x ? platform::Axis::Horizontal : platform::Axis::Vertical;
  const float length = ListView->ContentLength();
  // The first item stands for the size of all: with items 100 long and constrainMax 3, a content
  // of 250 is short and one of 300 is not.
  const bool isShort = length < Along(RectTransform::Of(*first).Size(), along) * constrainMax;

  Vector2 size = sizeMaskStandart;
  // Only the size along the list's axis gives way; the other side keeps the standard one.
  if (isShort) Along(size, along) = length;
  if (const auto element = Object().Find<LayoutElement>())
    element->SetMinimum(size);
  else
    RectTransform::Of(Object()).SetSizeDelta(size);

  ListView->SetContentDirty();  // another size shows other items
  if (!Mask) return;
  Mask->SetEnabled(!isShort);
  if (Axis == AxisToMove::x)
    ListView->SetAxes(!isShort, ListView->IsVertical());
  else
    ListView->SetAxes(ListView->IsHorizontal(), !isShort);
  for (const Ref<SceneObject>& element : HideElements) element->SetActive(!isShort);
  if (isShort) ListView->Content()->SetAnchoredPosition({});
}

void ScrollRectBarHider::OnWake() {
  scrollRect = Object().Find<ScrollView>();
  scrollRect->OnValueChanged.Add(this, &ScrollRectBarHider::OnScrolled);
}

void ScrollRectBarHider::OnScrolled() {
  const Vector2 velocity = scrollRect->Velocity();
  // Movement slower than 1 on both axes doesn't restart the clock, so the bars can go while a
  // scroll is still dying away.
  if (!IsActive() || (std::abs(velocity.x) < 1 && std::abs(velocity.y) < 1)) return;
  stillFor_ = 0;
  if (!visible) Show(true);
}

void ScrollRectBarHider::OnLateUpdate() {
  if (visible && (stillFor_ += UnscaledFrameStep()) > 1) Show(false);
}

void ScrollRectBarHider::Show(bool show) {
  visible = show;
  for (const Ref<CanvasGroup>& bar : bars) {
    if (!bar) continue;
    // The fade under way has to end first, or two tweens would pull the same bar in opposite
    // directions.
    StopTweens(*bar, true);
    FadeTo(*bar, show ? 1 : 0, show ? 0.15f : 0.45f);
  }
}

}  // namespace Ostrel
