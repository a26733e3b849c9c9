#pragma once

#include "city/map/units/model_units.h"

namespace platform {
class Job;
class Template;
class TrailRenderer;
class Tween;
}  // namespace platform

namespace Ostrel {

// A saucer that hovers through the streets with a ribbon behind it. It comes and goes in a flash.
class UfoCarBehaviour final : public UnitBehaviourBase3D {
 public:
  static void Describe(platform::Description<UfoCarBehaviour>);

  void CellChanged(Vestra::Vector2i position, int moveDirection) override;
  void OnSpawn(Vestra::Vector2i position) override;
  UnitProcess OnFadeIn() override;
  UnitProcess OnFadeOut() override;
  void SetAlpha(float alpha) override;   // of the ribbon alone
  void SetEnabled(bool value) override;  // off: it spins where it is

 private:
  platform::Ptr<PathMapAI> CreateAI() override;
  void Show() override;
  void Hover();
  platform::Task<void> PlayIdleAnim();

  platform::Tween Glow(float from, float to, float seconds);
  void setGlowProgress(float progress);
  void BeginTeleportFX(bool internalFX);
  platform::Task<void> PlayTeleportFX(bool internalFX);

  platform::Ref<platform::TrailRenderer> TrailRenderer;
  platform::Ptr<platform::Template> TeleportFX;
  float flyOffset = 0;
  platform::Ptr<platform::Job> idleAnimCoroutine, teleportCoroutine;
};

}  // namespace Ostrel
