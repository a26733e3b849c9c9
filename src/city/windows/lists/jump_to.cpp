/*
 * Rebuilds the layout so that the rectangles it reads are current, then turns the item's place in
 * the list's content into a vertical scroll position.
 */
#include "city/windows/lists/jump_to.h"

#include "platform/scenes/scene_object.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

void JumpTo(SceneObject& item) {
  const Ref<ScrollView> list = item.FindAbove<ScrollView>();
  RebuildLayout();
  const RectTransform& content = *list->Content();
  const Rect all = content.LocalRect(), place = RectTransform::Of(item).RectIn(content.Object());
  const float way = all.height - place.height;
  // An item 100 high that lies 300 from the start of a content 500 high gives 300 / 400 = 0.75;
  // one that leaves no way to scroll gives 1.
  list->SetNormalizedPosition(way > 0 ? (place.y - all.y) / way : 1, Axis::Vertical);
}

}  // namespace Ostrel
