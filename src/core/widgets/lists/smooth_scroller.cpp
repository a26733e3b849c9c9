/*
 * Moves a scroll view along one axis by its normalized position, at once or over several frames.
 * SmoothScrollContent asks GetScrollState which item stands nearest to the view's start and picks
 * that one or a neighbour. PositionOf turns an item into a normalized position, and GlideTo starts
 * Glide towards it. gliding_ holds the running job, so that a new scroll can stop the one before
 * it.
 */
#include "core/widgets/lists/smooth_scroller.h"

#include <algorithm>
#include <cmath>

#include "core/widgets/widget_extensions.h"
#include "platform/loop/frame.h"
#include "platform/motion/smoothing.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(TwoDirectionsSmoothScroller) {
  BASE(Component);
  FIELDS(scrollRect, duration, axis);
}

TwoDirectionsSmoothScroller& TwoDirectionsSmoothScroller::Create(ScrollView& scrollRect,
                                                                 float smoothScrollDuration, Axis axis) {
  auto& scroller = scrollRect.Object().Add<TwoDirectionsSmoothScroller>();
  scroller.scrollRect = scrollRect;
  scroller.duration = smoothScrollDuration;
  scroller.axis = axis;
  return scroller;
}

// --- Where the items are

float TwoDirectionsSmoothScroller::Padding() const {
  const Ref<LayoutGroup> layout = scrollRect->Content()->Object().Find<LayoutGroup>();
  if (!layout) return 0;
  return axis == Axis::Horizontal ? layout->Padding().left : layout->Padding().top;
}

const RectTransform& TwoDirectionsSmoothScroller::ItemAt(int index) const {
  return *RectTransform::In(scrollRect->Content()->Object().Child(index));
}

float TwoDirectionsSmoothScroller::PositionOf(const RectTransform& item) const {
  // An item nearer to the content's edge than the padding would come out below 0: one at 0, with a
  // padding of 10 and 400 hidden, gives -10 / 400.
  return std::max(0.0f, Vestra::ScrollRectExt::GetNormalizedPosition(*scrollRect, item, Padding(), axis));
}

TwoDirectionsSmoothScroller::ScrollState TwoDirectionsSmoothScroller::GetScrollState() const {
  std::vector<RectTransform*> items;
  for (const Ptr<SceneObject>& child : scrollRect->Content()->Object().Children()) {
    if (RectTransform* item = child->IsActive() ? RectTransform::In(*child) : nullptr) items.push_back(item);
  }
  if (items.empty()) return {};
  // The order is by place, not by child number. Values rise to the right or upwards, so next lies
  // on the side where Forward raises the normalized position.
  std::ranges::sort(items, {}, [this](const RectTransform* item) {
    return Along(item->Object().LocalPosition().XY(), axis);
  });

  // The view starts at the left or at the top.
  const RectTransform& viewport = scrollRect->Viewport();
  const Rect view = viewport.LocalRect();
  const auto offsetOf = [&](const RectTransform* item) {
    const Rect area = item->RectIn(viewport.Object());
    return axis == Axis::Horizontal ? area.x - view.x - Padding() : area.Top() - view.Top() + Padding();
  };
  const auto nearest = std::ranges::min_element(
      items, {}, [&](const RectTransform* item) { return std::abs(offsetOf(item)); });
  ScrollState state{.current = *nearest, .offset = offsetOf(*nearest)};
  if (nearest != items.begin()) state.previous = *std::prev(nearest);
  if (nearest + 1 != items.end()) state.next = *std::next(nearest);
  return state;
}

bool TwoDirectionsSmoothScroller::IsCanSmoothScroll(ScrollDirection direction) const {
  if (scrollRect->Content()->Object().ChildCount() < 2) return false;
  // The margin keeps a list that stands within 0.001 of its end from counting as scrollable.
  return direction == ScrollDirection::Forward ? Position() < 1 - NormalizedPositionEpsilon
                                               : Position() > NormalizedPositionEpsilon;
}

// --- The way there

void TwoDirectionsSmoothScroller::SmoothScrollContent(ScrollDirection direction) {
  const float length = Along(scrollRect->Content()->Size(), axis);
  if (length < Along(scrollRect->Viewport().Size(), axis)) return;
  const ScrollState state = GetScrollState();
  const auto& neighbour = direction == ScrollDirection::Forward ? state.next : state.previous;
  // One that stands partly scrolled is set right first.
  const bool isAligned = state.offset >= -NormalizedPositionEpsilon * length;
  // At the last item there is no neighbour, so the current one is the target. Without items both
  // are empty and nothing moves.
  const auto& target = neighbour && isAligned ? neighbour : state.current;
  if (target) SmoothScrollTo(*target);
}

void TwoDirectionsSmoothScroller::GlideTo(float normalized, Vestra::Callback<> arrived) {
  // The old job has to go first, or two of them would set the position in turn.
  StopSmoothScroll();
  if (!IsActive()) return SetPosition(normalized);
  // One that is there already ends at once, and whom it tells may have begun another.
  const Ptr<Job> gliding = Glide(normalized, std::move(arrived)).WhileActive(this);
  if (gliding->Running()) gliding_ = gliding;
}

void TwoDirectionsSmoothScroller::StopSmoothScroll() {
  if (gliding_) gliding_->Stop();
}

Task<> TwoDirectionsSmoothScroller::Glide(float target, Vestra::Callback<> arrived) {
  float velocity = 0;
  for (float position = Position(); std::abs(position - target) >= NormalizedPositionEpsilon;) {
    // Each step starts from the real position, so a shift from outside is taken into account. The
    // velocity carries over from step to step.
    position = SmoothDamp(Position(), target, velocity, duration, FrameStep());
    SetPosition(position);
    co_await NextFrame();
  }
  // Closes the last gap of less than 0.001 before the callback runs.
  SetPosition(target);
  arrived();
}

}  // namespace Ostrel
