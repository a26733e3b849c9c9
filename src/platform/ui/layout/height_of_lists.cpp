#include "platform/ui/layout/height_of_lists.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(HeightOfLists) {
  BASE(Component);
  FIELDS(lists, least);
}

void HeightOfLists::OnLateUpdate() {
  RebuildLayout();
  RectTransform& window = RectTransform::Of(Object());
  if (most_ == 0) most_ = window.Height();
  float needed = 0;
  for (const Ref<ScrollView>& list : lists) {
    if (!list || !list->IsActive() || !list->Content()) continue;
    needed = std::max(needed, window.Height() - list->Viewport().Height() + list->Content()->Height());
  }
  window.SetLength(Axis::Vertical, needed == 0 ? most_ : std::clamp(needed, std::min(least, most_), most_));
}

}  // namespace platform
