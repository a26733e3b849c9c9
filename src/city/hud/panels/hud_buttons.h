#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace Ostrel {

// Buttons of the HUD that look after their own badges.

class ShopButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopButton>);

 private:
  void OnEnable() override;

  platform::Ref<platform::SceneObject> Notifier;  // something new can be built
};

class SocialButton final : public platform::Component {
 public:
  static void Describe(platform::Description<SocialButton>);

 private:
  void OnWake() override;
  void UpdateHelpBadge();
  void UpdateNewsBadge();

  platform::Ref<platform::SceneObject> energyIcon, newsIcon;
};

class SettingsButton final : public platform::Component {
 public:
  static void Describe(platform::Description<SettingsButton>);

 private:
  void OnWake() override;
};

class StickerbookButton final : public platform::Component {
 public:
  static void Describe(platform::Description<StickerbookButton>);
  static bool HasNews();  // a sticker to paste or to find, or an award to take

 private:
  static constexpr float SHAKE_DURATION = 1, SHAKE_STRENGTH = 0.3f;

  void OnWake() override;
  void OnEnable() override { UpdateBadge(); }
  void UpdateBadge();
  void Shake();

  platform::Ref<platform::SceneObject> notifierContainer;
  platform::Tween shakeTween;
};

}  // namespace Ostrel
