/*
 * Turns presses, selection and interactability into one visible state. Each change ends in
 * FollowState, where disabled beats pressed and pressed beats selected, and Show passes on only a
 * state that differs from the last, so FollowState may be called as often as needed.
 */
#include "platform/ui/input/selectable.h"

#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {

DESCRIBE(Selectable) {
  BASE(Component);
  FIELDS(interactable, targetGraphic);
}

void Selectable::SetInteractable(bool value) {
  interactable = value;
  if (HasObject()) FollowState();
}

bool Selectable::IsInteractable() const { return interactable && CanvasGroup::AllowsInteraction(Object()); }

Ref<Graphic> Selectable::TargetGraphic() const {
  return targetGraphic ? targetGraphic : Object().Find<Graphic>();
}

void Selectable::Select() { EventSystem::Select(Object()); }

void Selectable::OnPointerDown(const PointerEvent&) {
  pressed_ = IsInteractable();
  FollowState();
}

// A pressed look is taken back first, also when the control stays selected.
void Selectable::OnPointerUp(const PointerEvent&) {
  // The exit takes the press away, so a later release of the same finger finds nothing to do.
  if (!std::exchange(pressed_, false)) return;
  // Skipped when the control was disabled during the press, so that it goes straight to its
  // disabled look.
  if (IsInteractable()) Show(ControlState::Normal, false);
  FollowState();
}

// A finger that has slid off a button no longer presses it.
void Selectable::OnPointerExit(const PointerEvent& event) { OnPointerUp(event); }

void Selectable::OnDisable() {
  pressed_ = false;
  // Shown directly, because FollowState does nothing for an inactive control.
  if (state_ == ControlState::Pressed) Show(ControlState::Normal, true);
}

void Selectable::FollowState(bool instantly) {
  if (!IsActive()) return;
  if (!IsInteractable()) {
    Show(ControlState::Disabled, instantly);
  } else if (pressed_) {
    Show(ControlState::Pressed, instantly);
  } else {
    Show(EventSystem::Selected() == &Object() ? ControlState::Selected : ControlState::Normal, instantly);
  }
}

void Selectable::Show(ControlState state, bool instantly) {
  if (state_ == state) return;
  state_ = state;
  OnStateChange(state, instantly);
}

void Selectable::OnStateChange(ControlState state, bool instantly) {
  if (const Ref<Graphic> target = TargetGraphic()) target->ShowControlState(state, instantly);
}

}  // namespace platform
