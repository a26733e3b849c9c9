#pragma once

#include "city/map/units/sprite_frames.h"
#include "city/map/units/unit_behaviour_base.h"

namespace platform {
class Job;
class Material;
class SpriteRenderer;
}  // namespace platform

namespace Ostrel {

// A unit that is one sprite, picked by the progress of its AI.
class UnitBehaviourBase2D : public UnitBehaviourBase {
 public:
  static void Describe(platform::Description<UnitBehaviourBase2D>);

  // From behind and from the front, along y; mirrored they serve along x.
  struct AnimPair {
    static void Describe(platform::Description<AnimPair>);

    platform::Ptr<platform::Material> NorthMaterial, SouthMaterial;  // none: it keeps the one that it has
    SpriteFrames North, South, Idle;
  };

  void SetAlpha(float alpha) override;

 protected:
  void OnWake() override;
  void Show() override;
  float SetPosAndSort();  // gives the progress
  void SetCurrentAnim(const AnimPair& animation, int direction);

  platform::Ref<platform::SpriteRenderer> spriteRenderer;
  const SpriteFrames* currentAnim = nullptr;  // one of its own fields
};

class CarBehaviour final : public UnitBehaviourBase2D {
 public:
  static void Describe(platform::Description<CarBehaviour>);

 private:
  platform::Ptr<PathMapAI> CreateAI() override;

  SpriteFrames RotationAnim;  // a full turn: from +y over -x and -y to +x
};

class PedestrianBehaviour final : public UnitBehaviourBase2D {
 public:
  static void Describe(platform::Description<PedestrianBehaviour>);

  bool AllowEnteringBuildings() const { return allowEnteringBuildings; }
  void SetAllowEnteringBuildings(bool value);
  void SetEnabled(bool value) override;  // off: he stands and waves

 private:
  platform::Ptr<PathMapAI> CreateAI() override;
  void UpdateDirection(int direction) override { SetCurrentAnim(Walk, direction); }
  platform::Task<void> PlayIdleAnim();

  AnimPair Walk;
  bool allowCrossingRoad = true, allowEnteringBuildings = true, allowOffRoadMovement = true;
  platform::Ptr<platform::Job> idleAnimCoroutine;
};

}  // namespace Ostrel
