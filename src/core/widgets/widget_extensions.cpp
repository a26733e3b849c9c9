/*
 * Changes pivots and works out where a scroll view has to stand to show an item. ImmediateScrollTo
 * moves the content itself, while GetNormalizedPosition only returns a value for the caller to
 * set.
 */
#include "core/widgets/widget_extensions.h"

#include <algorithm>

#include "telemetry/report.h"

namespace Vestra {

using namespace platform;

void RectTransformExtensions::SetPivot(RectTransform& rectTransform, Vector2 pivot, bool savePosition) {
  // The distance from the old pivot to the new one: for a size of 100 by 50, going from (0, 0) to
  // (1, 1) gives (100, 50).
  const Vector2 way = rectTransform.Size() * (pivot - rectTransform.Pivot());
  rectTransform.SetPivot(pivot);
  if (savePosition) return;
  SceneObject& object = rectTransform.Object();
  object.SetLocalPosition(object.LocalPosition() + Vector3(way));
}

void ScrollRectExt::ImmediateScrollTo(ScrollView& scrollRect, const RectTransform& itemToScrollTo) {
  const Ref<RectTransform> content = scrollRect.Content();
  if (!content) return Report::Error("ImmediateScrollTo failed, reason: content is null", 1);
  const bool vertical = scrollRect.IsVertical();
  const Axis axis = vertical ? Axis::Vertical : Axis::Horizontal;
  const Rect view = RectTransform::In(scrollRect.Object())->LocalRect();
  const float length = Along(content->Size() - view.Size(), axis);
  if (length <= 0) return;

  const Rect item = itemToScrollTo.RectIn(scrollRect.Object());
  // How far the content must move, measured from where the item stands now, so a repeated call
  // gives 0.
  const float way = vertical ? view.Top() - item.Top() : view.x - item.x;
  const float pivot = Along(content->Pivot(), axis);
  Vector2 position = content->AnchoredPosition();
  float& place = Along(position, axis);
  // The pivot decides where the range lies: with 400 hidden it is 0 to 400 for pivot 1, and -400
  // to 0 for pivot 0.
  place = std::clamp(place + way, -length * (1 - pivot), length * pivot);
  content->SetAnchoredPosition(position);
}

float ScrollRectExt::GetNormalizedPosition(const ScrollView& scrollRect, const RectTransform& item,
                                           float contentPadding, Axis axis) {
  const float hidden = Along(scrollRect.Content()->Size() - scrollRect.Viewport().Size(), axis);
  if (hidden <= 0) return listStartNormalizedPosition;
  // From the content's own edge: one that is read from the right has its origin there.
  const Rect content = scrollRect.Content()->LocalRect();
  const Rect place = item.RectIn(scrollRect.Content()->Object());
  // Vertically 1 is the top. An item 150 below it, with 400 hidden and no padding, gives 1 - 150 /
  // 400 = 0.625.
  return axis == Axis::Vertical ? 1 - (content.Top() - place.Top() - contentPadding) / hidden
                                : (place.x - content.x - contentPadding) / hidden;
}

}  // namespace Vestra
