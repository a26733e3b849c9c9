#pragma once

#include "platform/stream/event.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

// A button that brightens all it carries under a finger, and may turn it grey while it is off.
class ExtButton : public platform::Button {
 public:
  static void Describe(platform::Description<ExtButton>);

  bool GreyOnDisabled() const { return greyOnDisabled; }
  void SetGreyOnDisabled(bool value);

 protected:
  void OnStateChange(platform::ControlState state, bool instantly) override;

 private:
  bool greyOnDisabled = false;
};

// It also changes what is shown while it is off.
class ExtButtonWithLinks final : public ExtButton {
 public:
  static void Describe(platform::Description<ExtButtonWithLinks>);

 private:
  void OnStateChange(platform::ControlState state, bool instantly) override;

  std::vector<platform::Ref<platform::SceneObject>> objectsOn, objectsOff;
};

// Touches outside the collider beside it pass through.
class ColliderButtonBehaviour : public platform::Component, public platform::ITouchFilter {
 public:
  static void Describe(platform::Description<ColliderButtonBehaviour>);

  bool TakesTouch(platform::Vector2 screen) const override;
};

class ColliderDownAndUpBehaviour final : public ColliderButtonBehaviour,
                                         public platform::IPointerDown,
                                         public platform::IPointerUp {
 public:
  static void Describe(platform::Description<ColliderDownAndUpBehaviour>);

  platform::Event<> OnDown, OnUp;

 private:
  void OnPointerDown(const platform::PointerEvent&) override { OnDown(); }
  void OnPointerUp(const platform::PointerEvent&) override { OnUp(); }
};

// Its list is drawn in the order of the canvas that it stands on.
class ImprovedDropdown final : public platform::Dropdown {
 public:
  static void Describe(platform::Description<ImprovedDropdown>);

 private:
  platform::SceneObject& CreateList(const platform::SceneObject& original) override;
};

}  // namespace Ostrel
