/*
 * Drives a highlight's growth by one tween between 0 and 1, whose end decides whether the object
 * stays on. Subclasses only translate that size into a transform or particle scale.
 */
#include "merge/board_views/board/in_out_effect.h"

#include "platform/draw/world/particles.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/effects.h"

namespace Vestra {

using namespace platform;

DESCRIBE(InOutEffect) {
  BASE(Component);
  FIELDS(_durationIn, _durationOut);
}
DESCRIBE(ScaleInOutEffect) { BASE(InOutEffect); }
DESCRIBE(UIParticleScaleInOutEffect) {
  BASE(InOutEffect);
  FIELDS(_scale);
}
DESCRIBE(ParticleDeactive) { BASE(Component); }

void InOutEffect::OnEnable() {
  SetSize(0);
  GrowTo(1, _durationIn);
}

// Switching on an inactive object runs OnEnable, which starts from 0; one already on grows from
// its present size.
void InOutEffect::In() {
  Object().SetActive(true);
  GrowTo(1, _durationIn);
}

void InOutEffect::Out() {
  if (Object().IsSwitchedOn()) GrowTo(0, _durationOut);
}

void InOutEffect::GrowTo(float size, float seconds) {
  // A shrink still running would otherwise end by switching off an object that has begun to grow.
  StopTweens(*this);
  Animate(*this, Size(), size, seconds, [this](float now) { SetSize(now); }).OnCompleted(this, [this, size] {
    Object().SetActive(size > 0);
  });
}

float ScaleInOutEffect::Size() const { return Object().LocalScale().x; }
void ScaleInOutEffect::SetSize(float size) { Object().SetLocalScale(Vector3::One * size); }

// At a _scale of 100, a particle scale of 50 reads as 0.5.
float UIParticleScaleInOutEffect::Size() const { return Object().Find<ParticleGraphic>()->Scale() / _scale; }
void UIParticleScaleInOutEffect::SetSize(float size) {
  Object().Find<ParticleGraphic>()->SetScale(size * _scale);
}

void ParticleDeactive::OnEnable() { Object().Find<Particles>()->Restart(); }

void ParticleDeactive::OnLateUpdate() {
  if (!Object().Find<Particles>()->IsAlive()) Object().SetActive(false);
}

}  // namespace Vestra
