#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"

// Short ways to do things with controls.
namespace Vestra {

// The scroll view that recycling lists stand on.
using ExtScrollRect = platform::ScrollView;

namespace CanvasGroupExt {
inline void SetVisible(platform::CanvasGroup& canvasGroup, bool visible) {
  canvasGroup.SetAlpha(visible ? 1 : 0);
  canvasGroup.SetBlocksTouches(visible);
}
}  // namespace CanvasGroupExt

namespace ButtonClickedEventExt {
// In place of what code listened with before; the calls of the template stay.
template <class Owner, class F>
void SetListener(platform::Button& button, Owner&& owner, F onClick) {
  button.OnClick.Clear();
  button.OnClick.Add(owner, std::move(onClick));
}
}  // namespace ButtonClickedEventExt

namespace RectTransformExtensions {
// Its place stays, so it shifts on the screen; or it stays where it is seen, and its place changes.
void SetPivot(platform::RectTransform& rectTransform, platform::Vector2 pivot, bool savePosition = true);
}  // namespace RectTransformExtensions

namespace ScrollRectExt {
// Puts the beginning of the item to that of the view, at once and as far as the list can be scrolled.
void ImmediateScrollTo(platform::ScrollView& scrollRect, const platform::RectTransform& itemToScrollTo);

// The normalized position that shows an item of the content.
inline constexpr float listStartNormalizedPosition = 1;
float GetNormalizedPosition(const platform::ScrollView& scrollRect, const platform::RectTransform& item,
                            float contentPadding, platform::Axis axis);
}  // namespace ScrollRectExt

}  // namespace Vestra
