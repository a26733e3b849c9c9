#pragma once

#include "platform/draw/sprite.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

// The one veil behind the windows. A tap on it is a tap beside the window in front.
class WindowBack final : public platform::Component {
 public:
  static void Describe(platform::Description<WindowBack>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/WindowBack";

  void Show(platform::Ptr<platform::Sprite> customSprite);
  void Hide();
  void Interactable(bool interactable);
  void OnClick();

 private:
  void Fade(float alpha);

  bool showed = false;
  platform::Tween fading_;
};

// Makes the back key press the button beside it, while its window is in front.
class CloseButtonBehaviour final : public platform::Component {
 public:
  static void Describe(platform::Description<CloseButtonBehaviour>);

 private:
  void OnEnable() override;
  void TryClose();
};

}  // namespace Ostrel
