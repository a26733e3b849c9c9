#pragma once

#include "platform/object/enum.h"
#include "platform/ui/input/event_system.h"

namespace platform {

class Graphic;

ENUM(ControlState, Normal, Highlighted, Pressed, Selected, Disabled);

// The base of all controls: what can be pressed, selected and switched off. By itself it can only be
// selected.
class Selectable : public Component, public IPointerDown, public IPointerUp, public IPointerExit {
 public:
  static void Describe(Description<Selectable>);

  bool Interactable() const { return interactable; }
  void SetInteractable(bool value);
  // Its own flag says so, and all groups above.
  bool IsInteractable() const;

  ControlState State() const { return state_; }
  Ref<Graphic> TargetGraphic() const;  // the first of its object when the template names none
  void Select();
  void FollowState(bool instantly = false);  // after a change of the selection or of a group above

 protected:
  // The control looks different now. The base tells its target graphic.
  virtual void OnStateChange(ControlState state, bool instantly);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnEnable() override { FollowState(true); }
  void OnDisable() override;
  void OnParentChange(Keep) override { FollowState(true); }

 private:
  void Show(ControlState state, bool instantly);

  bool interactable = true;
  Ref<Graphic> targetGraphic;
  bool pressed_ = false;
  ControlState state_ = ControlState::Normal;
};

}  // namespace platform
