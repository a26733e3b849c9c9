/*
 * Moves a content rectangle behind a viewport by finger, by wheel and by its own momentum. A drag
 * notes where pointer and content stood at its start and places the content from there, while the
 * late update measures its speed; once the finger is gone, the same update lets that speed run out
 * or pulls the content back to its edge. The late update also compares what it sees with the last
 * frame and, after a change, sets the scroll bars and raises the event. Code that measures the
 * content rebuilds the layout first, since sizes may still be due.
 */
#include "platform/ui/input/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "platform/loop/frame.h"
#include "platform/motion/smoothing.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(ScrollView) {
  BASE(Component);
  FIELDS(content, viewport, horizontalThumb, verticalThumb, horizontal, vertical, inertia, movement,
         elasticity, decelerationRate, scrollSensitivity);
}

namespace {
constexpr Axis axes[] = {Axis::Horizontal, Axis::Vertical};
}

RectTransform& ScrollView::Viewport() const { return viewport ? *viewport : *RectTransform::In(Object()); }

Rect ScrollView::ContentArea() const { return content ? content->RectIn(Viewport().Object()) : Rect{}; }

// The answer is what to add after a move by `moved`, so a caller can test a step before it takes
// it. An axis that does not scroll gets 0.
Vector2 ScrollView::WayBack(Vector2 moved) const {
  if (movement == ScrollMovement::Unrestricted || !content) return {};
  const Rect area = ContentArea().Moved(moved), view = Viewport().LocalRect();
  Vector2 way;
  if (horizontal) way.x = WayBackIntoView(area.x, area.Right(), view.x, view.Right(), false);
  if (vertical) way.y = WayBackIntoView(area.y, area.Top(), view.y, view.Top(), true);
  return way;
}

// Drag, wheel and glide all move the content through here, so an axis that is switched off keeps
// its place whatever they ask for. Needs content to be set.
void ScrollView::SetContentPosition(Vector2 position) {
  const Vector2 now = content->AnchoredPosition();
  if (!horizontal) position.x = now.x;
  if (!vertical) position.y = now.y;
  if (position != now) content->SetAnchoredPosition(position);
}

// --- By finger and wheel

Vector2 ScrollView::PointIn(Vector2 pixel) const {
  const Ref<Canvas> canvas = Canvas::Around(Object());
  return canvas ? Viewport().Object().ToLocal(canvas->FromScreen(pixel)).XY() : pixel;
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!content) return;
  RebuildLayout();
  dragged_ = true;
  pointAtStart_ = PointIn(event.pressPosition);  // a flick has gone most of its way by now
  positionAtStart_ = content->AnchoredPosition();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!dragged_ || !content) return;
  // Reckoned from the start of the drag and not from the last event, so nothing adds up over many
  // events and a finger that returns finds the content where it was.
  Vector2 position = positionAtStart_ + PointIn(event.position) - pointAtStart_;
  const Vector2 way = WayBack(position - content->AnchoredPosition());
  position += way;
  if (movement == ScrollMovement::Elastic) {
    const Vector2 view = Viewport().Size();
    // The full way back was added just before; this takes a part of it off again, so the content
    // sticks out a little past its end.
    position -= {PullBeyondEnd(way.x, view.x), PullBeyondEnd(way.y, view.y)};
  }
  SetContentPosition(position);
}

void ScrollView::OnEndDrag(const PointerEvent&) { dragged_ = false; }

void ScrollView::ScrollBy(Vector2 delta) {
  if (!IsActive() || !content) return;
  RebuildLayout();
  // A mouse has one wheel for both kinds of lists. Pages find their place by themselves.
  if (!vertical && delta.x == 0 && movement != ScrollMovement::Unrestricted) delta = {delta.y, 0};
  constexpr float notch = 200;  // of the wheel: about a row
  // A turn of 1 upwards gives {0, -200}: the content sinks and shows what is above. Adding the
  // whole way back stops the wheel at the edge, in elastic views too.
  const Vector2 by = Vector2{delta.x, -delta.y} * notch * scrollSensitivity;
  SetContentPosition(content->AnchoredPosition() + by + WayBack(by));
}

void ScrollView::OnDisable() {
  dragged_ = false;
  velocity_ = {};
}

// --- By itself

void ScrollView::OnLateUpdate() {
  if (!content) return;
  RebuildLayout();
  const float step = UnscaledFrameStep();
  // The speed of a drag is divided by the step, so a frame without time must not get there.
  if (step > 0) Glide(step);
  const Seen now = Look();
  if (now == before_ && velocity_ == Vector2::Zero) return;
  before_ = now;
  UpdateScrollBars();
  OnValueChanged.RaiseFenced(NormalizedPosition());
}

ScrollView::Seen ScrollView::Look() const {
  return {Viewport().LocalRect(), ContentArea(), content->AnchoredPosition()};
}

void ScrollView::Glide(float step) {
  const Vector2 start = content->AnchoredPosition();
  if (dragged_) {
    const Vector2 speed = (start - before_.position) / step;
    // Blends the speeds of several frames: with a step of 0.02 s the newest counts for a fifth.
    // One jerky frame thus does not decide how the content flies on after the release.
    velocity_ = Lerp(velocity_, speed, step * 10);
    return;
  }
  const Vector2 way = WayBack();
  if (way == Vector2::Zero && velocity_ == Vector2::Zero) return;

  constexpr float still = 1;
  Vector2 position = start;
  for (const Axis axis : axes) {
    float& speed = Along(velocity_, axis);
    float& place = Along(position, axis);
    if (movement == ScrollMovement::Elastic && Along(way, axis) != 0) {
      const float target = place + Along(way, axis);
      place = SmoothDamp(place, target, speed, elasticity, step);
      if (std::abs(speed) < still) speed = 0;
      if (std::abs(target - place) < 0.01f) place = target;
    } else if (inertia) {
      // The power makes the slowing independent of the frame rate: at 0.135, a speed of 1000 is
      // down to 135 after one second.
      speed *= std::pow(decelerationRate, step);
      if (std::abs(speed) < still) speed = 0;
      place += speed * step;
    } else {
      speed = 0;
    }
  }
  if (movement == ScrollMovement::Clamped) position += WayBack(position - start);
  SetContentPosition(position);
}

// Start of the drag and last seen place shift along, or the next drag event would undo the move
// and the next frame would take it for speed. Needs content to be set.
void ScrollView::ChangePosition(Vector2 by) {
  positionAtStart_ += by;
  before_.position += by;
  before_.area = before_.area.Moved(by);
  content->SetAnchoredPosition(content->AnchoredPosition() + by);
}

// --- Positions

Vector2 ScrollView::NormalizedPosition() const {
  const Rect area = ContentArea(), view = Viewport().LocalRect();
  const auto share = [](float hidden, float more) {
    // Content of 1000 in a view of 400 with 300 hidden before it gives 300 / 600 = 0.5. Content
    // that fits has nothing to divide by and counts as one end or the other.
    return more <= 0 ? (hidden > 0 ? 1.0f : 0.0f) : hidden / more;
  };
  return {share(view.x - area.x, area.width - view.width), share(view.y - area.y, area.height - view.height)};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  SetNormalizedPosition(position.x, Axis::Horizontal);
  SetNormalizedPosition(position.y, Axis::Vertical);
}

void ScrollView::SetNormalizedPosition(float value, Axis axis) {
  if (!content) return;
  RebuildLayout();
  const Rect area = ContentArea(), view = Viewport().LocalRect();
  const float more = Along(area.Size() - view.Size(), axis);
  const float start = Along(view.Min(), axis) - value * more;
  Vector2 position = content->AnchoredPosition();
  Along(position, axis) += start - Along(area.Min(), axis);
  content->SetAnchoredPosition(position);
  Along(velocity_, axis) = 0;
}

void ScrollView::UpdateScrollBars() {
  ShowThumb(horizontalThumb, Axis::Horizontal);
  ShowThumb(verticalThumb, Axis::Vertical);
}

void ScrollView::ShowThumb(const Ref<RectTransform>& thumb, Axis axis) const {
  if (!thumb) return;
  const Rect area = ContentArea(), view = Viewport().LocalRect();
  const float length = Along(area.Size(), axis), visible = Along(view.Size(), axis);
  const bool more = (axis == Axis::Vertical ? vertical : horizontal) && length > visible + 0.5f;
  if (SceneObject* bar = thumb->Object().Parent()) bar->SetActive(more);
  if (!more) return;
  const float share = visible / length;
  // With 400 of 1000 visible and a position of 0.5, the thumb reaches from 0.3 to 0.7 of its bar.
  // The clamp keeps it inside while elastic content is pulled past its end.
  const float start = Clamp01(Along(NormalizedPosition(), axis)) * (1 - share);
  Vector2 min = thumb->AnchorMin(), max = thumb->AnchorMax();
  Along(min, axis) = start;
  Along(max, axis) = start + share;
  thumb->SetAnchors(min, max);
}

}  // namespace platform
