/*
 * Turns a drag into a scroll to one page: the pages around the start are noted when it begins, and
 * the speed at its end picks among them.
 */
#include "city/feature_windows/widgets/horizontal_swipe_rect.h"

#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HorizontalSwipeRect) { BASE(Component); }

void HorizontalSwipeRect::OnWake() {
  scrollRect = Object().Find<ScrollView>();
  scrollRect->SetAxes(true, scrollRect->IsVertical());
  scrollRect->SetInertia(true);
  scroller = TwoDirectionsSmoothScroller::Create(*scrollRect, 0.12f, Axis::Horizontal);
}

void HorizontalSwipeRect::SmoothScrollTo(int index) {
  scroller->SmoothScrollTo(index);
  currentItemChangeSubject.Send(index);
}

void HorizontalSwipeRect::OnEndDrag(const PointerEvent&) {
  const float speed = scrollRect->Velocity().x;
  Ref<RectTransform> page;
  // At 300 units the previous page comes, at -300 the next, at 100 the one current at release.
  // Where there is no such neighbour, the current page serves too.
  if (speed > MIN_SWIPE_VELOCITY_UNITS) page = atDragStart_.previous;
  if (speed < -MIN_SWIPE_VELOCITY_UNITS) page = atDragStart_.next;
  if (!page) page = scroller->GetScrollState().current;
  if (page) SmoothScrollTo(page->Object().SiblingIndex());
}

}  // namespace Ostrel
