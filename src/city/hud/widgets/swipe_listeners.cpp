/*
 * Turns touches into swipe directions. The start of each touch is kept by its id until it ends, is
 * cancelled or the listener is disabled, and the screen listener feeds in pointer events while
 * enabled.
 */
#include "city/hud/widgets/swipe_listeners.h"

#include <cmath>

#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

SwipeDir DirectionOfSwipe(Vector2 move) {
  // The longer axis decides, and a tie counts as vertical: (30, -30) is Down.
  if (std::abs(move.x) > std::abs(move.y)) return move.x > 0 ? SwipeDir::Right : SwipeDir::Left;
  return move.y > 0 ? SwipeDir::Up : SwipeDir::Down;
}

}  // namespace

DESCRIBE(SwipeListener) {
  BASE(Component);
  FIELD(swipeThreshold);
}

void SwipeListener::SetInteractable(bool value) {
  if (std::exchange(interactable, value) != value) positionsById.clear();
}

void SwipeListener::BeginTouch(int id, Vector2 position) {
  if (!interactable) return;
  if (!positionsById.emplace(id, position).second) Raise("Swipe {} already began", id);
  OnTouchBegan();
}

void SwipeListener::EndTouch(int id, Vector2 position) {
  // Touches with no stored start, such as those begun while not interactable, are ignored.
  const auto start = positionsById.extract(id);
  if (!start) return;
  // Comes before the distance check, so a touch too short for a swipe is reported as ended too.
  OnTouchEnded(positionsById.empty());

  const Vector2 move = position - start.mapped();
  if (move.Length() < swipeThreshold || UnscaledGameTime() - lastSwipeTime < SWIPE_COOLDOWN) return;
  lastSwipeTime = UnscaledGameTime();
  OnSwipe(DirectionOfSwipe(move));
}

DESCRIBE(ScreenSwipeListener) { BASE(SwipeListener); }

void ScreenSwipeListener::OnEnable() {
  Input::OnPointer().Add(TiesWhileActive(), [self = Ref(*this)](const Touch& touch) {
    if (touch.phase == TouchPhase::Began) self->BeginTouch(touch.finger, touch.position);
    if (touch.phase == TouchPhase::Ended) self->EndTouch(touch.finger, touch.position);
    if (touch.phase == TouchPhase::Cancelled) self->CancelTouch(touch.finger);
  });
}

DESCRIBE(UISwipeListener) { BASE(SwipeListener); }

}  // namespace Ostrel
