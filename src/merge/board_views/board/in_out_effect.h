#pragma once

#include "platform/scenes/component.h"

namespace Vestra {

// A highlight that grows in, and shrinks until it is switched off.
class InOutEffect : public platform::Component {
 public:
  static void Describe(platform::Description<InOutEffect>);

  void In();
  void Out();

 private:
  virtual float Size() const = 0;  // 1 when it is in
  virtual void SetSize(float size) = 0;
  void OnEnable() final;
  void GrowTo(float size, float seconds);

  float _durationIn = 0.2f, _durationOut = 0.2f;
};

class ScaleInOutEffect final : public InOutEffect {
 public:
  static void Describe(platform::Description<ScaleInOutEffect>);

 private:
  float Size() const override;
  void SetSize(float size) override;
};

class UIParticleScaleInOutEffect final : public InOutEffect {
 public:
  static void Describe(platform::Description<UIParticleScaleInOutEffect>);

 private:
  float Size() const override;
  void SetSize(float size) override;

  float _scale = 100;
};

// Switches its object off when its particles have played.
class ParticleDeactive final : public platform::Component {
 public:
  static void Describe(platform::Description<ParticleDeactive>);

 private:
  void OnEnable() override;
  void OnLateUpdate() override;
};

}  // namespace Vestra
