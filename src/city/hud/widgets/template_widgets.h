#pragma once

#include <vector>

#include "platform/loop/task.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"

namespace platform {
class Animator;
class Button;
}  // namespace platform

namespace Ostrel {

// What the templates of the city's windows put on their objects to have one small thing done.

// A button that shows a spinner and takes no taps while its request runs.
class WaitingSpinner final : public platform::Component {
 public:
  static void Describe(platform::Description<WaitingSpinner>);
  void SetWaiting(bool isWaiting);

 private:
  void OnWake() override { SetWaiting(false); }

  platform::Ref<platform::Button> button;
  std::vector<platform::Ref<platform::SceneObject>> buttonContent;
  platform::Ref<platform::SceneObject> spinner;
};

class Closable final : public platform::Component {
 public:
  static void Describe(platform::Description<Closable>);
  static constexpr std::string_view KEY_CLOSE = "close";
  void Close();  // by the animator beside it
};

// Steps aside when its place on the map comes near the edge of the screen, and leaves only with that place.
class StaysOnScreen final : public platform::Component {
 public:
  static void Describe(platform::Description<StaysOnScreen>);

 private:
  void OnLateUpdate() override;

  platform::Vector2 aside_;
};

// Switches on what a template keeps hidden until it is used.
class ActivateWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<ActivateWidget>);

 private:
  void OnWake() override;

  std::vector<platform::Ref<platform::SceneObject>> targets;
};

// Its component works only on a screen with a notch.
class IPhoneXEnabler final : public platform::Component {
 public:
  static void Describe(platform::Description<IPhoneXEnabler>);

 private:
  void OnEnable() override;
  void OnDisable() override;

  platform::Ref<platform::Component> component;
  bool prevValue = false;
};

// Moves its object out of the way of a notch.
class IPhoneXShift final : public platform::Component {
 public:
  static void Describe(platform::Description<IPhoneXShift>);

 private:
  void OnStart() override;

  float xShift = 0, yShift = 0;
};

// Shows a fixed tooltip from a tap until something else is selected.
class SimpleTooltipButton final : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleTooltipButton>);

 private:
  void OnWake() override;
  void OnUpdate() override;

  platform::Ref<platform::SceneObject> content, keepAliveLayout;
};

// Shows an animated tooltip from a tap until the screen behind it is tapped.
class SimpleTooltipController final : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleTooltipController>);

 private:
  void OnWake() override;
  void Open();
  platform::Task<> Close();

  std::vector<platform::Ref<platform::Button>> openingButtons;
  platform::Ref<platform::Button> blockingBackground;
  platform::Ref<platform::Animator> tooltip;
  platform::Ptr<platform::Job> closing_;
};

}  // namespace Ostrel
