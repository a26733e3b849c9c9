/*
 * Fits the height of a window to its lists each late update. The first opening records the
 * template's height and place, which bound every later size and position.
 */
#include "platform/ui/layout/height_of_lists.h"

#include <algorithm>

#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(HeightOfLists) {
  BASE(Component);
  FIELDS(lists, least);
}

void HeightOfLists::OnEnable() {
  RectTransform& window = RectTransform::Of(Object());
  const Vector2 place = window.AnchoredPosition();
  if (most_ == 0) most_ = window.Height(), middle_ = place.y;
  window.SetAnchoredPosition({place.x, middle_});
  openedAt_ = UnscaledGameTime();
}

// The lists of pages that were swiped aside are as active as the one before the player, and one that may not
// be scrolled for a while still shows its rows.
bool HeightOfLists::IsBeforePlayer(const ScrollView& list) const {
  const Rect window = RectTransform::Of(Object()).LocalRect();
  const float middle = list.Viewport().RectIn(Object()).Center().x;
  return list.Object().IsActive() && middle > window.x && middle < window.Right();
}

float HeightOfLists::NeededHeight() const {
  float needed = 0;
  for (const Ref<ScrollView>& list : lists) {
    if (!list || !list->Content() || !IsBeforePlayer(*list)) continue;
    // Whatever the window has besides the list stays: a window of 1000 with a view of 700 keeps
    // 300, so content of 500 needs 800.
    const float others = RectTransform::Of(Object()).Height() - list->Viewport().Height();
    needed = std::max(needed, others + list->Content()->Height());
  }
  // The lower bound may not exceed the upper one in a clamp, hence the smaller of `least` and
  // `most_`.
  return needed == 0 ? most_ : std::clamp(needed, std::min(least, most_), most_);
}

void HeightOfLists::OnLateUpdate() {
  RebuildLayout();
  const float height = NeededHeight();
  if (height != RectTransform::Of(Object()).Height()) Resize(height);
}

void HeightOfLists::Resize(float height) {
  constexpr float opening = 0.5f;
  RectTransform& window = RectTransform::Of(Object());
  const Vector2 place = window.AnchoredPosition();
  const float above = 1 - window.Pivot().y, spare = most_ - height;
  // Holds the top edge still: shrinking from 1000 to 800 with the pivot in the middle lifts the
  // window by 100. The clamp below keeps both edges within the template's rectangle.
  const float kept = place.y + (window.Height() - height) * above - middle_;
  const bool opens = UnscaledGameTime() - openedAt_ < opening;
  window.SetLength(Axis::Vertical, height);
  window.SetAnchoredPosition(
      {place.x, middle_ + (opens ? 0 : std::clamp(kept, -spare * window.Pivot().y, spare * above))});
}

}  // namespace platform
