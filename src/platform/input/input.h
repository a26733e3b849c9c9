#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"
#include "platform/object/math.h"
#include "platform/stream/event.h"

// What the player does, as it stands during this frame. Positions are pixels from the lower left corner.
namespace platform {

ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled);

struct Touch {
  int finger = 0;  // a small number, free again when the finger has left
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;

  bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

// For text fields. Composing shows the letters that an input method proposes until it writes them as a text.
ENUM(EditKey, Text, Composing, Backspace, Delete, Left, Right, Home, End, Confirm, Cancel, SelectAll, Copy,
     Cut, Paste, Next);
struct Keystroke {
  EditKey key = EditKey::Text;
  std::string text;  // what was typed, or is being composed
  bool shift = false;
};

class Input {
 public:
  static constexpr int kMouse = -1;  // its number among the pointers; fingers count from 0

  // The primary pointer: the mouse's first button, or the fingers. It is held as long as any finger is down,
  // and follows the one that landed first.
  static Vector2 PointerPosition();
  static bool IsPointerHeld();
  static bool PointerWentDown();
  static bool PointerWentUp();

  // Every change of a finger or of the mouse, before all updates. The mouse moves also while it is not held.
  static Event<Touch>& OnPointer();
  static Event<Vector2>& OnWheel();

  // In order of landing. One that has ended is still there in that one frame.
  static const std::vector<Touch>& Touches();
  static bool IsMultiTouch();
  static void SetMultiTouch(bool on);  // off: only the first finger counts

  // The back key of the device, or escape. The event comes first, before all updates.
  static Event<>& OnBack();
  static bool BackWentDown();
  static Event<>& OnBackInstead();  // while somebody listens here, nobody else learns of the key

  static Vector2 Wheel();  // how far it turned
  static const std::vector<Keystroke>& Keystrokes();

  // The player has done something that nobody has been told yet.
  static Event<>& OnNews();
};

// As long as there is one, what the player does waits. Then it is told: of several touches only the first,
// since who gets no answer tries again.
class InputHold {
 public:
  InputHold();
  InputHold(const InputHold&) = delete;
  InputHold& operator=(const InputHold&) = delete;
  ~InputHold();
};

// What devices report, from the next frame on. A press and its release are never told in the same frame.
class InputQueue {
 public:
  static void MoveMouse(Vector2 position);
  static void PressMouse(Vector2 position);
  static void ReleaseMouse(Vector2 position);
  static void TurnWheel(Vector2 turned);
  static void Land(long long device, Vector2 position);  // a finger, by the number that its device gives it
  static void Slide(long long device, Vector2 position);
  static void Lift(long long device, Vector2 position);
  static void CancelTouches();  // the window has lost the player
  static void PressBack();
  static void Type(Keystroke keystroke);
};

}  // namespace platform
