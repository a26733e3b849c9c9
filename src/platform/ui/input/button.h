#pragma once

#include "platform/ui/input/selectable.h"
#include "platform/ui/layout/rect_transform.h"
#include "platform/ui/template_call.h"

namespace platform {

class Button : public Selectable, public IPointerClick {
 public:
  static void Describe(Description<Button>);

  // What code listens with. The calls of the template come before, and Clear leaves them alone.
  Event<> OnClick;

  void Click();  // as a tap does, but without asking whether it is interactable
  const TemplateCalls& Calls() const { return clicked; }

 protected:
  void OnPointerClick(const PointerEvent& event) override;

 private:
  TemplateCalls clicked;
};

// Tells with a value, after the calls of the template.
template <class Value>
class ChangeEvent {
 public:
  template <class Owner, class F>
  Ptr<Tie> Add(Owner&& owner, F f) {
    return event_.Add(owner, std::move(f));
  }
  template <class Owner, class F>
  void Remove(Owner&& owner, F f) {
    event_.Remove(owner, f);
  }
  void Clear() { event_.Clear(); }

  void Raise(const SceneObject& from, const TemplateCalls& calls, const Type& type, const Value& value) {
    for (const TemplateCall& call : TemplateCalls(calls)) Fence([&] { call.Run(from, &type, &value); });
    event_.RaiseFenced(value);
  }

 private:
  Event<Value> event_;
};

class ToggleGroup;

class Toggle : public Selectable, public IPointerClick {
 public:
  static void Describe(Description<Toggle>);

  bool IsOn() const { return isOn; }
  void SetOn(bool on);  // tells, when that is a change
  void SetOnSilently(bool on);
  Ref<ToggleGroup> Group() const { return group; }
  void SetGroup(Ref<ToggleGroup> newGroup);

  ChangeEvent<bool> OnValueChanged;

 protected:
  void OnPointerClick(const PointerEvent& event) override;
  void OnStateChange(ControlState state, bool instantly) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowMark();

  bool isOn = false;
  Ref<ToggleGroup> group;
  Ref<SceneObject> mark;     // shown while it is on
  Ref<SceneObject> offMark;  // and while it is off
  TemplateCalls changed;
};

// At most one of its toggles is on.
class ToggleGroup final : public Component {
 public:
  static void Describe(Description<ToggleGroup>);

  bool AnyOn() const { return static_cast<bool>(Active()); }
  Ref<Toggle> Active() const;
  bool AllowsNone() const { return allowNone; }
  std::vector<Ref<Toggle>> Toggles() const;

 private:
  friend class Toggle;
  void Join(Toggle& toggle);
  void Leave(Toggle& toggle);
  void TurnOthersOff(const Toggle& chosen);

  bool allowNone = false;
  std::vector<Ref<Toggle>> toggles_;
};

// Shows a value between two others. Nobody drags it.
class Slider : public Component {
 public:
  static void Describe(Description<Slider>);

  float Value() const { return value; }
  void SetValue(float newValue);
  float NormalizedValue() const;
  void SetNormalizedValue(float share);
  float Min() const { return minimum; }
  float Max() const { return maximum; }

  ChangeEvent<float> OnValueChanged;

 private:
  void OnEnable() override { ShowValue(); }
  void ShowValue();

  float value = 0, minimum = 0, maximum = 1;
  bool wholeNumbers = false;
  Ref<Graphic> fill;
  Ref<RectTransform> knob;
  TemplateCalls changed;
};

}  // namespace platform
