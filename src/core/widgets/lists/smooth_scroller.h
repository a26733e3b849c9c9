#pragma once

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

// Scrolls a list smoothly: item by item, to one of them, or to its start. A finger on the list takes over.
class TwoDirectionsSmoothScroller final : public platform::Component, public platform::IDrag {
 public:
  static void Describe(platform::Description<TwoDirectionsSmoothScroller>);
  INNER_ENUM(ScrollDirection, Backward, Forward);

  static TwoDirectionsSmoothScroller& Create(platform::ScrollView& scrollRect, float smoothScrollDuration,
                                             platform::Axis axis);

  void SmoothScrollContent(ScrollDirection direction);  // by one item
  // To an item of the content, or to its child of that number, inactive ones counted. The callback is for the
  // arrival: a scroll that something else has stopped doesn't call it, nor does an inactive scroller, which
  // jumps.
  void SmoothScrollTo(const platform::RectTransform& item, Vestra::Callback<> callback = {}) {
    GlideTo(PositionOf(item), std::move(callback));
  }
  void SmoothScrollTo(int index, Vestra::Callback<> callback = {}) {
    SmoothScrollTo(ItemAt(index), std::move(callback));
  }
  void SmoothScrollToTop() { GlideTo(1); }
  void ScrollToTop() { SetPosition(1); }
  void ScrollToPosition(int index) { SetPosition(PositionOf(ItemAt(index))); }
  void StopSmoothScroll();
  bool IsScrolling() const { return gliding_ && gliding_->Running(); }
  bool IsCanSmoothScroll(ScrollDirection direction) const;

  // The item at the start of the view and its neighbours, empty where there are none.
  struct ScrollState {
    platform::Ref<platform::RectTransform> previous, current, next;
    float offset = 0;  // of the current one from that place
  };
  ScrollState GetScrollState() const;

 private:
  static constexpr float NormalizedPositionEpsilon = 0.001f;

  void OnBeginDrag(const platform::PointerEvent&) override { StopSmoothScroll(); }
  void OnDrag(const platform::PointerEvent&) override {}

  void GlideTo(float normalized, Vestra::Callback<> arrived = {});
  platform::Task<> Glide(float target, Vestra::Callback<> arrived);
  float Position() const { return platform::Along(scrollRect->NormalizedPosition(), axis); }
  void SetPosition(float normalized) { scrollRect->SetNormalizedPosition(normalized, axis); }
  float PositionOf(const platform::RectTransform& item) const;
  const platform::RectTransform& ItemAt(int index) const;
  float Padding() const;

  platform::Ref<platform::ScrollView> scrollRect;
  float duration = 0.2f;
  platform::Axis axis = platform::Axis::Horizontal;

  platform::Ptr<platform::Job> gliding_;
};

}  // namespace Ostrel
