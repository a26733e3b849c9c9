/*
 * Writes commands to the standard output and then watches Input until the press or release has
 * come back through the window as an event. Drag thus ends only when the program itself has
 * noticed the release.
 */
#include "platform/input/real_mouse.h"

#include <cmath>
#include <cstdio>

#include "platform/draw/window.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/errors.h"

namespace platform::RealMouse {

namespace {

void Do(std::string_view deed) {
  std::printf("%.*s\n", int(deed.size()), deed.data());
  // Output into a pipe is buffered: without this the command would stay here while UntilHeld waits
  // for its effect.
  std::fflush(stdout);
}

std::string MoveTo(Vector2 pixel) {
  const Vector2 place = Window::OnDesktop(pixel);
  return Format("mousemove {} {}", std::lround(place.x), std::lround(place.y));
}

Task<> UntilHeld(bool held) {
  constexpr double kPatience = 10;
  for (const double end = RealTime() + kPatience; Input::IsPointerHeld() != held;) {
    if (RealTime() > end) Raise("the window hears nothing of the mouse");
    co_await NextFrame();
  }
}

}  // namespace

Task<> Drag(Vector2 from, Vector2 to, float seconds) {
  constexpr Vector2 kSwing(9, 4);
  const std::string letGo = Format("mouseup 1 {}", MoveTo(to + kSwing));
  Do(MoveTo(from - kSwing));
  if (from == to) {  // however slow the frames are, it takes no longer
    Do(Format("{} mousedown 1 sleep {} {}", MoveTo(from), seconds, letGo));
    // Neither wait can miss its moment, since a press and its release are told in different
    // frames.
    co_await UntilHeld(true);
    co_return co_await UntilHeld(false);
  }
  Do(Format("{} mousedown 1", MoveTo(from)));
  co_await UntilHeld(true);
  for (float passed = 0; passed < seconds; passed += UnscaledFrameStep()) {
    Do(MoveTo(Lerp(from, to, passed / seconds)));
    co_await NextFrame();
  }
  Do(Format("{} {}", MoveTo(to), letGo));
  co_await UntilHeld(false);
}

void Turn(float wheel) {
  // X11 reports the wheel as buttons 4 and 5. Parts of a notch are dropped: -2.7 gives two clicks
  // of 5.
  for (int i = 0; i < std::abs(int(wheel)); ++i) Do(wheel > 0 ? "click 4" : "click 5");
}

void PressKey(std::string_view name) { Do(Format("key {}", name)); }

void Type(std::string_view text) { Do(Format("type -- \"{}\"", text)); }

}  // namespace platform::RealMouse
