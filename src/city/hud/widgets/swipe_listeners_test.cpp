/*
 * Presses, holds and releases a simulated mouse, then checks which direction the listener reports,
 * if any.
 */
#include "city/hud/widgets/swipe_listeners.h"

#include <optional>

#include "platform/input/input.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "swipes: the mouse sweeps in four directions, from 25 pixels on") {
  auto& listener = SceneObject::Make().Add<ScreenSwipeListener>();
  std::optional<SwipeDir> heard;
  listener.OnSwipe.Add(listener, [&](SwipeDir dir) { heard = dir; });
  const auto sweep = [&](Vector2 way, bool isInterrupted = false) {
    const Vector2 start(200, 200);
    heard.reset();
    InputQueue::PressMouse(start);
    Run(0.1f);
    // An interrupted sweep is switched off and on again while the mouse is down, which must cancel
    // the swipe.
    listener.SetInteractable(!isInterrupted);
    listener.SetInteractable(true);
    InputQueue::ReleaseMouse(start + way);
    Run(0.1f);
    return heard;
  };
  CHECK(sweep({24, 0}) == std::nullopt);
  CHECK(sweep({-25, 0}) == SwipeDir::Left);
  // Equal parts count as vertical; one pixel more across, 31 against 30, makes it Right.
  CHECK(sweep({30, 30}) == SwipeDir::Up);
  CHECK(sweep({-30, -30}) == SwipeDir::Down);
  CHECK(sweep({31, -30}) == SwipeDir::Right);
  CHECK(sweep({90, 0}, true) == std::nullopt);
}
