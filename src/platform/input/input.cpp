/*
 * Collects what the devices report and turns it, once a frame, into the state that Input shows.
 * InputQueue appends reports; Step, run in the input phase, takes them from the front, works out
 * the primary pointer and then raises the events. All of this is in the one State behind Now().
 * Reports that don't fit into a frame stay queued in their order, so a quick tap still shows its
 * press and its release in separate frames.
 */
#include "platform/input/input.h"

#include <algorithm>
#include <deque>
#include <optional>

#include "platform/loop/frame.h"

namespace platform {

namespace {

// Press, Move and Release must stay in front: Sample compares with <= Release to find the reports
// that carry a pointer's position.
enum class Kind { Press, Move, Release, Cancel, Wheel, Back, Key };

struct Report {
  Kind kind;
  int pointer = Input::kMouse;
  Vector2 position;  // of the wheel: how far it turned
  Keystroke keystroke;
};

// Ties the id a device gives to a finger to the small number that the touches show.
struct Finger {
  long long device;
  int number;
};

class State {
 public:
  void Add(Report report) { reports_.push_back(std::move(report)); }
  void Land(long long device, Vector2 position);
  void Follow(Kind kind, long long device, Vector2 position);
  void CancelFingers();
  void Hold() { ++holds_; }
  void LetGo();
  void Step();

  bool isMultiTouch = true;
  std::vector<Touch> touches;
  std::optional<Touch> mouse;  // while its button is down
  std::vector<Keystroke> keystrokes;
  Vector2 hover, pointer, wheel;
  bool isHeld = false, wentDown = false, wentUp = false, backWentDown = false;
  Event<> onBack, onBackInstead, onNews;
  Event<Touch> onPointer;
  Event<Vector2> onWheel;

 private:
  void Sample();
  // False when the report has to wait for the next frame; it then stays at the front of the queue.
  bool Take(const Report& report);
  bool TakePointer(const Report& report);
  Touch* FindPointer(int number);
  void FollowPrimary();
  void Tell();

  std::deque<Report> reports_;
  int holds_ = 0;
  std::vector<Finger> fingers_;  // that are down by what the devices have told
  bool hasHovered_ = false;
};

State& Now() {
  // The first use of any function here also adds Step to the input phase.
  static State& state = *MakeForGood([] {
    During(Phase::Input).Add(Platform(), [] { Now().Step(); });
    return new State;
  });
  return state;
}

// Gives the lowest free number: with 0 and 2 down, the next finger is 1. Without multi-touch a
// second finger is not even noted, so Follow ignores its moves and its release too.
void State::Land(long long device, Vector2 position) {
  if (!isMultiTouch && !fingers_.empty()) return;
  int number = 0;
  while (std::ranges::find(fingers_, number, &Finger::number) != fingers_.end()) ++number;
  fingers_.push_back({device, number});
  Add({Kind::Press, number, position});
}

void State::Follow(Kind kind, long long device, Vector2 position) {
  const auto finger = std::ranges::find(fingers_, device, &Finger::device);
  if (finger == fingers_.end()) return;
  Add({kind, finger->number, position});
  // The number is free again at once, though its release may still be queued. A new press with it
  // then waits in TakePointer until the old touch is gone.
  if (kind == Kind::Release) fingers_.erase(finger);
}

void State::CancelFingers() {
  for (const Finger& finger : fingers_) Add({Kind::Cancel, finger.number});
  fingers_.clear();
}

// When the last hold ends, only the first press or back of all that is queued stays, so that
// repeated taps don't all take effect at once. Press, release, press, release becomes press,
// release, release.
void State::LetGo() {
  if (--holds_ > 0) return;
  bool hasBegun = false;
  std::erase_if(reports_, [&hasBegun](const Report& report) {
    const bool begins = report.kind == Kind::Press || report.kind == Kind::Back;
    return begins && std::exchange(hasBegun, true);
  });
}

void State::Step() {
  // Handlers run before anything is taken. One that creates an InputHold here still stops this
  // frame's reports, because Sample asks for holds_ again.
  if (!reports_.empty() && holds_ == 0) onNews.RaiseFenced();
  Sample();
  FollowPrimary();
  Tell();
}

void State::Sample() {
  // A touch that is over was shown for one frame and goes now. The others start as Stationary
  // until a report says otherwise.
  std::erase_if(touches, &Touch::IsOver);
  for (Touch& touch : touches) touch.phase = TouchPhase::Stationary;
  if (mouse && mouse->IsOver()) mouse.reset();
  if (mouse) mouse->phase = TouchPhase::Stationary;
  keystrokes.clear();
  wheel = {};
  backWentDown = hasHovered_ = false;
  // What one pointer can't do twice in a frame waits for the next, and so does all that came after it.
  for (; holds_ == 0 && !reports_.empty() && Take(reports_.front()); reports_.pop_front()) {
    const Report& report = reports_.front();
    // Followed with the button up as well. A wheel report also names the mouse, but its position
    // is an amount turned.
    if (report.kind <= Kind::Release && report.pointer == Input::kMouse) hover = report.position;
  }
}

bool State::Take(const Report& report) {
  switch (report.kind) {
    case Kind::Wheel:
      wheel += report.position;
      return true;
    case Kind::Back:
      backWentDown = true;
      return true;
    case Kind::Key:
      keystrokes.push_back(report.keystroke);
      return true;
    default:
      return TakePointer(report);
  }
}

// Lets a pointer begin or end at most once a frame. Press, move and release queued together take
// two frames: Began in the first, while the move waits; in the second Moved, which Ended replaces
// at once.
bool State::TakePointer(const Report& report) {
  Touch* const touch = FindPointer(report.pointer);
  if (report.kind == Kind::Press) {
    if (touch)
      return !touch->IsOver();  // a release that was never reported must not block the others for good
    const Touch begun{report.pointer, TouchPhase::Began, report.position};
    report.pointer == Input::kMouse ? void(mouse = begun) : touches.push_back(begun);
    return true;
  }
  // A mouse moving with its button up comes here.
  if (!touch) {
    hasHovered_ = true;
    return true;
  }
  if (touch->phase == TouchPhase::Began || touch->IsOver()) return false;
  // CancelFingers gives no position, so the last known one stays.
  if (report.kind != Kind::Cancel) touch->position = report.position;
  touch->phase = report.kind == Kind::Move      ? TouchPhase::Moved
                 : report.kind == Kind::Release ? TouchPhase::Ended
                                                : TouchPhase::Cancelled;
  return true;
}

// The result points into touches or mouse, so it holds only until those change.
Touch* State::FindPointer(int number) {
  if (number == Input::kMouse) return mouse ? &*mouse : nullptr;
  const auto touch = std::ranges::find(touches, number, &Touch::finger);
  return touch == touches.end() ? nullptr : &*touch;
}

// Treats all pointers as one: a second finger is no new press, and wentUp comes only when the last
// pointer is up. The position is that of the first finger still down, else of one that has just
// ended, so that a release has its place too, and only without touches that of the mouse.
void State::FollowPrimary() {
  const auto finger = std::ranges::find_if_not(touches, &Touch::IsOver);
  const bool wasHeld = isHeld;
  isHeld = (mouse && !mouse->IsOver()) || finger != touches.end();
  wentDown = isHeld && !wasHeld;
  wentUp = !isHeld && wasHeld;
  if (finger != touches.end()) {
    pointer = finger->position;
  } else if (!touches.empty()) {
    pointer = touches.front().position;
  } else if (mouse || hasHovered_) {
    pointer = hover;
  }
}

void State::Tell() {
  std::vector<Touch> pointers = touches;  // handlers may run long flows
  if (mouse) {
    pointers.push_back(*mouse);
  } else if (hasHovered_) {
    pointers.push_back({Input::kMouse, TouchPhase::Moved, hover});
  }
  // With a handler here the flag is cleared before it runs, so onBack stays silent and
  // BackWentDown gives false afterwards.
  if (!onBackInstead.IsEmpty() && std::exchange(backWentDown, false)) onBackInstead.RaiseFenced();
  if (backWentDown) onBack.RaiseFenced();
  for (const Touch& touch : pointers) {
    if (touch.phase != TouchPhase::Stationary) onPointer.RaiseFenced(touch);
  }
  if (wheel != Vector2()) onWheel.RaiseFenced(wheel);
}

}  // namespace

Vector2 Input::PointerPosition() { return Now().pointer; }
bool Input::IsPointerHeld() { return Now().isHeld; }
bool Input::PointerWentDown() { return Now().wentDown; }
bool Input::PointerWentUp() { return Now().wentUp; }
const std::vector<Touch>& Input::Touches() { return Now().touches; }
bool Input::IsMultiTouch() { return Now().isMultiTouch; }
void Input::SetMultiTouch(bool on) { Now().isMultiTouch = on; }
Event<>& Input::OnBackInstead() { return Now().onBackInstead; }
Event<>& Input::OnBack() { return Now().onBack; }
Event<Touch>& Input::OnPointer() { return Now().onPointer; }
Event<Vector2>& Input::OnWheel() { return Now().onWheel; }
bool Input::BackWentDown() { return Now().backWentDown; }
Vector2 Input::Wheel() { return Now().wheel; }
const std::vector<Keystroke>& Input::Keystrokes() { return Now().keystrokes; }
Event<>& Input::OnNews() { return Now().onNews; }

// Holds are counted, so they may overlap: while one exists, reports pile up and none is taken.
InputHold::InputHold() { Now().Hold(); }
InputHold::~InputHold() { Now().LetGo(); }

void InputQueue::MoveMouse(Vector2 position) { Now().Add({Kind::Move, Input::kMouse, position}); }
void InputQueue::PressMouse(Vector2 position) { Now().Add({Kind::Press, Input::kMouse, position}); }
void InputQueue::ReleaseMouse(Vector2 position) { Now().Add({Kind::Release, Input::kMouse, position}); }
void InputQueue::TurnWheel(Vector2 turned) { Now().Add({Kind::Wheel, Input::kMouse, turned}); }
// Fingers go through Land and Follow, which turn device ids into numbers; the mouse has a fixed
// one and is queued directly.
void InputQueue::Land(long long device, Vector2 position) { Now().Land(device, position); }
void InputQueue::Slide(long long device, Vector2 position) { Now().Follow(Kind::Move, device, position); }
void InputQueue::Lift(long long device, Vector2 position) { Now().Follow(Kind::Release, device, position); }
void InputQueue::CancelTouches() { Now().CancelFingers(); }
void InputQueue::PressBack() { Now().Add({Kind::Back}); }
void InputQueue::Type(Keystroke keystroke) {
  Now().Add({Kind::Key, Input::kMouse, {}, std::move(keystroke)});
}

}  // namespace platform
