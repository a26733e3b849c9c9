/*
 * Passes the changes of toggles on, either to objects that are shown and hidden or, as a number,
 * to one callback for a whole group. In a group the number goes from the ToggleEnum that was
 * switched on through ToggleGroupAssister to the owner's callback.
 */
#include "city/windows/controls/toggles.h"

#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ToggleHider) {
  BASE(Component);
  FIELDS(ActiveElements, InactiveElements);
}

void ToggleHider::OnWake() {
  Toggle = Object().FindBelow<platform::Toggle>(Inactive::Include);
  Toggle->OnValueChanged.Add(this, &ToggleHider::Apply);
  // The event tells only of changes, so the present value is applied by hand.
  if (AppliesAtOnce()) Apply(Toggle->IsOn());
}

void ToggleHider::Apply(bool isOn) {
  for (const auto& object : ActiveElements) object->SetActive(isOn);
  for (const auto& object : InactiveElements) object->SetActive(!isOn);
}

DESCRIBE(ToggleChildrenHider) { BASE(ToggleHider); }

DESCRIBE(ToggleEnum) { BASE(Component); }

void ToggleEnum::OnWake() {
  Object().Find<Toggle>()->OnValueChanged.Add(this, [this](bool isOn) {
    // When a choice moves from one toggle to another, only the one switched on reports.
    if (isOn) CallBack();
  });
}

void ToggleEnum::CallBack() { LogError("You Must override this method to callback(IConvertible);"); }

DESCRIBE(ToggleGroupAssister) { BASE(Component); }

void ToggleGroupAssister::OnWake() {
  // The lambda reads callback when a toggle fires, so SetCallback may come before or after this.
  for (const auto& toggle : Object().FindAllBelow<ToggleEnum>())
    toggle->SetListener({this, [this](int value) { callback(value); }});
}

DESCRIBE(ToggleExample) {
  BASE(ToggleEnum);
  FIELDS(rt);
}

DESCRIBE(ToggleGroupOwner) { BASE(Component); }

void ToggleGroupOwner::OnWake() {
  Object().Find<ToggleGroupAssister>()->SetCallback(
      {this, [](int value) { Log("switched to {}   RTY", NameOf(static_cast<RTY>(value))); }});
}

}  // namespace Ostrel
