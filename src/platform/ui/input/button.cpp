/*
 * Turns taps into clicks and switched toggles, and shows a value on a slider. A change is stored
 * and shown before it is told, so listeners find the new state. Calls from the template run first,
 * then the listeners in code. A Toggle is in its group's list only while it is enabled, and it is
 * the toggle that joins, leaves and has the others turned off.
 */
#include "platform/ui/input/button.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {

DESCRIBE(Button) {
  BASE(Selectable);
  FIELDS(clicked);
}
DESCRIBE(Toggle) {
  BASE(Selectable);
  FIELDS(isOn, group, mark, offMark, changed);
}
DESCRIBE(ToggleGroup) {
  BASE(Component);
  FIELDS(allowNone);
}
DESCRIBE(Slider) {
  BASE(Component);
  FIELDS(value, minimum, maximum, wholeNumbers, fill, knob, changed);
}

// --- Button

void Button::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Click();
}

void Button::Click() {
  // The loop walks a copy, as a call may change the list. A call may also destroy the object, so
  // that is asked before each one.
  for (const TemplateCall& call : TemplateCalls(clicked)) {
    if (HasObject()) Fence([&] { call.Run(Object()); });
  }
  OnClick.RaiseFenced();
}

// --- Toggle

void Toggle::OnEnable() {
  Selectable::OnEnable();
  if (group) group->Join(*this);
  ShowMark();
}

void Toggle::OnDisable() {
  Selectable::OnDisable();
  if (group) group->Leave(*this);
}

void Toggle::SetGroup(Ref<ToggleGroup> newGroup) {
  if (group) group->Leave(*this);
  group = newGroup;
  // An inactive toggle joins later, in OnEnable.
  if (group && IsActive()) group->Join(*this);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  // In a group that doesn't allow none, a tap can't turn off the one that is on. SetOn from code
  // still can.
  if (isOn && group && !group->AllowsNone()) return;
  SetOn(!isOn);
}

// Its marks are all that is seen of it.
void Toggle::OnStateChange(ControlState state, bool instantly) {
  Selectable::OnStateChange(state, instantly);
  for (const Ref<SceneObject>& shown : {mark, offMark}) {
    if (!shown) continue;
    for (const Ref<Graphic>& graphic : shown->FindAllBelow<Graphic>(Inactive::Include))
      graphic->ShowControlState(state, instantly);
  }
}

// Neither the group nor the listeners hear of this, so the caller has to see to the other toggles.
void Toggle::SetOnSilently(bool on) {
  isOn = on;
  ShowMark();
}

// The new one is on already when the old one tells that it went off.
void Toggle::SetOn(bool on) {
  // With A on, B.SetOn(true) turns B on, then A.SetOn(false) tells false, then B tells true.
  // Turning off never asks the group, so this goes no deeper.
  if (isOn == on) return;
  SetOnSilently(on);
  if (on && group && IsActive()) group->TurnOthersOff(*this);
  if (HasObject()) OnValueChanged.Raise(Object(), changed, typeOf<bool>, isOn);
}

void Toggle::ShowMark() {
  if (mark) mark->SetActive(isOn);
  if (offMark) offMark->SetActive(!isOn);
  const Ref<Graphic> target = HasObject() ? TargetGraphic() : nullptr;
  if (target) target->ShowOn(isOn);
}

void ToggleGroup::Join(Toggle& toggle) {
  if (std::ranges::find(toggles_, Ref<Toggle>(toggle)) == toggles_.end()) toggles_.push_back(toggle);
  // Of several that are on, the last to join stays on. One that joins while off changes nothing,
  // so a group may have none on at first.
  if (toggle.IsOn()) TurnOthersOff(toggle);
}

void ToggleGroup::Leave(Toggle& toggle) { std::erase(toggles_, Ref<Toggle>(toggle)); }

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const { return toggles_; }

Ref<Toggle> ToggleGroup::Active() const {
  const auto on =
      std::ranges::find_if(toggles_, [](const Ref<Toggle>& toggle) { return toggle && toggle->IsOn(); });
  return on == toggles_.end() ? nullptr : *on;
}

void ToggleGroup::TurnOthersOff(const Toggle& chosen) {
  // Listeners of a toggle may join or leave the group meanwhile, hence the copy.
  for (const Ref<Toggle>& toggle : std::vector(toggles_)) {
    if (toggle && toggle.Get() != &chosen) toggle->SetOn(false);
  }
}

// --- Slider

void Slider::SetValue(float newValue) {
  // std::clamp needs its bounds in order, so a maximum below the minimum counts as the minimum.
  newValue = std::clamp(newValue, minimum, std::max(minimum, maximum));
  if (wholeNumbers) newValue = std::round(newValue);
  if (value == newValue) return;
  value = newValue;
  ShowValue();
  if (HasObject()) OnValueChanged.Raise(Object(), changed, typeOf<float>, value);
}

float Slider::NormalizedValue() const { return InverseLerp(minimum, maximum, value); }
void Slider::SetNormalizedValue(float share) { SetValue(Lerp(minimum, maximum, share)); }

void Slider::ShowValue() {
  const float share = NormalizedValue();
  if (fill) fill->ShowShare(share);
  if (knob) {
    // Both anchors get the share as x, so .25 puts the knob a quarter along its parent. Heights
    // stay as they were.
    knob->SetAnchors({share, knob->AnchorMin().y}, {share, knob->AnchorMax().y});
    knob->SetAnchoredPosition({0, knob->AnchoredPosition().y});
  }
}

}  // namespace platform
