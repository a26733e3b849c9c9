/*
 * Runs a Hold coroutine from the press until the release, and each kind of button decides there
 * when its event fires. Release stops it after a pointer up, when the component is disabled, or
 * before a new press.
 */
#include "core/widgets/hold_buttons.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HoldButton) {
  BASE(Component);
  FIELDS(OnPressFirstDelay);
}
DESCRIBE(ButtonDelayedButton) { BASE(HoldButton); }
DESCRIBE(PressedButton) {
  BASE(HoldButton);
  FIELDS(OnPressDelay);
}
DESCRIBE(PressingButton) { BASE(HoldButton); }

void HoldButton::OnPointerDown(const PointerEvent&) {
  Release();
  buttonPressed = true;
  Task<> hold = Hold();
  if (buttonPressed) hold_ = hold.WhileActive(this);  // what it did at the press may have switched it off
}

void HoldButton::Release() {
  buttonPressed = false;
  if (const Ptr<Job> hold = std::exchange(hold_, nullptr)) hold->Stop();
}

Task<> ButtonDelayedButton::Hold() {
  co_await UnscaledSeconds(OnPressFirstDelay);
  DoWhenPressed();
}

Task<> PressedButton::Hold() {
  DoWhilePressed();
  co_await UnscaledSeconds(OnPressFirstDelay);
  while (true) {
    // The first repeat comes after both delays, by default at 0.5 s. The floor keeps a zero delay
    // from repeating without a pause.
    co_await UnscaledSeconds(std::max(OnPressDelay, 0.01f));
    DoWhilePressed();
  }
}

Task<> PressingButton::Hold() {
  co_await UnscaledSeconds(OnPressFirstDelay);
  DoWhenPressed(true);
}

void PressingButton::OnPointerUp(const PointerEvent& event) {
  // This must come before the base call, which clears buttonPressed.
  if (buttonPressed) DoWhenPressed(false);
  HoldButton::OnPointerUp(event);
}

}  // namespace Vestra
