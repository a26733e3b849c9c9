#pragma once

#include <optional>

#include "city/map/units/sprite_frames.h"
#include "city/map/units/unit_behaviour_base.h"

namespace platform {
class SpriteRenderer;
}

namespace Ostrel {

// Stands beside the animator of a model, whose clips call it.
class UnitAnimationHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<UnitAnimationHelper>);

  platform::Event<> OnAnimationComplete, OnAnimationMiddle, OnInterrupt;

  void AnimationComplete() { OnAnimationComplete(); }
  void AnimationMiddle() { OnAnimationMiddle(); }
  void Interrupt() { OnInterrupt(); }
};

// A flat picture cannot turn round the vertical axis. Below an object that does, this one keeps facing the
// eye and shows the model from the side that the turn calls for.
class TurningSprite final : public platform::Component {
 public:
  static void Describe(platform::Description<TurningSprite>);

 private:
  void OnLateUpdate() override;

  platform::Ref<platform::SpriteRenderer> renderer;
  SpriteFrames headings;  // a full turn: from +y over -x and -y to +x
  float yaw = 0;          // a further turn, for animations
};

// A unit with an animator, a shadow and a part that turns smoothly to where it goes.
class UnitBehaviourBase3D : public UnitBehaviourBase {
 public:
  static void Describe(platform::Description<UnitBehaviourBase3D>);

  platform::Ref<platform::Animator> UnitAnimator() const override { return Animator; }
  void SetAlpha(float alpha) override;
  void SetEnabled(bool value) override;

  static int RotationAngle(int dir);  // about the vertical axis; 0 looks towards -y

 protected:
  void OnWake() override;
  void Show() override;
  void UpdateDirection(int direction) override;

  platform::Ref<platform::SceneObject> RotationTransform;
  bool IsRotating = false;

 private:
  void ReloadTextures();
  void TurnFurther();

  platform::Ref<platform::Renderer> ShadowRenderer;
  platform::Ref<platform::SceneObject> ShadowTransform;
  platform::Ref<UnitAnimationHelper> AnimationHelper;
  platform::Ref<platform::Animator> Animator;
  std::optional<platform::Quaternion> currentRotation;  // where it turns to
};

class VodirazeBehaviour final : public UnitBehaviourBase3D {
 public:
  static void Describe(platform::Description<VodirazeBehaviour>);

  // Its toys, which the AI brings out.
  platform::Ref<platform::SceneObject> Butterfly, Plane;
  platform::Ref<platform::Animator> ButterflyAnimator;

 private:
  platform::Ptr<PathMapAI> CreateAI() override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;
};

}  // namespace Ostrel
