/*
 * Adapts the platform's buttons, touch areas and dropdown for windows. The buttons hang on
 * OnStateChange: each class does its own part and passes the state on to its base, so colours and
 * linked objects follow one call.
 */
#include "city/windows/controls/buttons.h"

#include "core/graphics/color_matrix.h"
#include "platform/object/described.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExtButton) {
  BASE(Button);
  FIELDS(greyOnDisabled);
}

void ExtButton::SetGreyOnDisabled(bool value) {
  // Replays Disabled only where the flag matters now, on a shown button that is off. Clearing the
  // flag takes the same path and ends in the default colour.
  if (std::exchange(greyOnDisabled, value) != value && IsActive() && !IsInteractable())
    OnStateChange(ControlState::Disabled, true);
}

void ExtButton::OnStateChange(ControlState state, bool instantly) {
  Button::OnStateChange(state, instantly);
  if (state == ControlState::Pressed) return ColorMatrixUtils::SetColor(Object(), Color{0.1f, 0.1f, 0.1f, 0});
  if (state == ControlState::Disabled && greyOnDisabled) return ColorMatrixUtils::SetGray(Object());
  // Every remaining state resets the colour, which also removes the look of a press or of grey.
  ColorMatrixUtils::SetDefColor(Object());
}

DESCRIBE(ExtButtonWithLinks) {
  BASE(ExtButton);
  FIELDS(objectsOn, objectsOff);
}

void ExtButtonWithLinks::OnStateChange(ControlState state, bool instantly) {
  // Other states, such as Pressed, leave the objects alone, so they do not change during a touch.
  if (state == ControlState::Normal || state == ControlState::Disabled) {
    // objectsOn are shown while the button is disabled, objectsOff while it is normal.
    for (const auto& object : objectsOn) object->SetActive(state == ControlState::Disabled);
    for (const auto& object : objectsOff) object->SetActive(state == ControlState::Normal);
  }
  ExtButton::OnStateChange(state, instantly);
}

DESCRIBE(ColliderButtonBehaviour) { BASE(Component); }

bool ColliderButtonBehaviour::TakesTouch(Vector2 screen) const {
  // The collider is tested in the space of the surrounding canvas, so both a Collider beside it
  // and a Canvas around it are required.
  return Object().Find<Collider>()->Contains(Canvas::Around(Object())->FromScreen(screen).XY());
}

DESCRIBE(ColliderDownAndUpBehaviour) { BASE(ColliderButtonBehaviour); }

DESCRIBE(ImprovedDropdown) { BASE(Dropdown); }

SceneObject& ImprovedDropdown::CreateList(const SceneObject& original) {
  SceneObject& made = Dropdown::CreateList(original);
  // Inactive canvases are included, or one shown later would still have its own order.
  for (const auto& canvas : made.FindAllBelow<Canvas>(Inactive::Include)) canvas->SetOverridesOrder(false);
  return made;
}

}  // namespace Ostrel
