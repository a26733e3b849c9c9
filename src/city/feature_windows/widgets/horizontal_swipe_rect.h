#pragma once

#include "core/widgets/lists/smooth_scroller.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// Makes pages of the children of the scroll view beside it: a swipe turns one, and it never rests between
// two.
class HorizontalSwipeRect final : public platform::Component, public platform::IDrag {
 public:
  static void Describe(platform::Description<HorizontalSwipeRect>);
  static constexpr float MIN_SWIPE_VELOCITY_UNITS = 284;  // a second

  platform::Stream<int> CurrentItemChangeObservable() const { return currentItemChangeSubject; }
  platform::RectTransform& Content() const { return *scrollRect->Content(); }
  void SmoothScrollTo(int index);

 private:
  void OnWake() override;
  void OnBeginDrag(const platform::PointerEvent&) override { atDragStart_ = scroller->GetScrollState(); }
  void OnDrag(const platform::PointerEvent&) override {}
  void OnEndDrag(const platform::PointerEvent&) override;

  platform::Ref<platform::ScrollView> scrollRect;
  platform::Ref<TwoDirectionsSmoothScroller> scroller;
  TwoDirectionsSmoothScroller::ScrollState atDragStart_;
  platform::Subject<int> currentItemChangeSubject;
};

}  // namespace Ostrel
