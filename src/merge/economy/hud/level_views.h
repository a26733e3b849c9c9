#pragma once

#include "platform/container/need.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/effects.h"

namespace Ostrel {
class AvatarBehaviour;
}

namespace Vestra {

class LevelController;

// Something that follows the player's level and experience.
class LevelView : public platform::Component {
 public:
  static void Describe(platform::Description<LevelView>);

 protected:
  virtual void Refresh() = 0;
  platform::Need<LevelController> level_;

 private:
  void OnInjected() override;
};

class LevelText final : public LevelView {
 public:
  static void Describe(platform::Description<LevelText>);

 private:
  void Refresh() override;
};

// The face that the player has chosen in the city.
class LevelAvatarView final : public platform::Component {
 public:
  static void Describe(platform::Description<LevelAvatarView>);

 private:
  void OnStart() override;
  void ShowAvatar();
  platform::Ref<Ostrel::AvatarBehaviour> avatar;
};

class LevelExpProgressBar final : public LevelView {
 public:
  static void Describe(platform::Description<LevelExpProgressBar>);

 private:
  void Refresh() override;
};

class LevelUpExpText final : public LevelView {
 public:
  static void Describe(platform::Description<LevelUpExpText>);

 private:
  void Refresh() override;
};

// Glows and breathes while a level waits to be taken.
class LevelUpEffectView final : public platform::Component {
 public:
  static void Describe(platform::Description<LevelUpEffectView>);

 private:
  void OnInjected() override;
  void OnDisable() override;

  platform::Ref<platform::SceneObject> _goEffect, _trIcon;
  platform::Ref<platform::ShineEffect> _uiShiny;
  platform::Need<LevelController> level_;
};

}  // namespace Vestra
