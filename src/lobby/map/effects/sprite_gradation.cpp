#include "lobby/map/effects/sprite_gradation.h"

#include "platform/motion/object_tweens.h"
#include "platform/object/described.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SpriteGradation) {
  BASE(Component);
  FIELDS(effectPos, _particleSystem, localValue);
}

namespace {

using GradationType = SpriteGradation::GradationType;

// Where the mask begins, seen from the middle of the sprite, and how the particles are turned there.
struct Edge {
  Vector2 side;
  float angle;
};
Edge EdgeOf(GradationType type) {
  switch (type) {
    case GradationType::Up:
      return {Vector2::Up, 0};
    case GradationType::Down:
      return {Vector2::Down, 180};
    case GradationType::Left:
      return {Vector2::Left, 90};
    default:
      return {Vector2::Right, -90};
  }
}

}  // namespace

Task<> SpriteGradation::StartGradation_Show(Ref<SpriteRenderer> spriteRenderer, GradationType gradationType,
                                            float duration, Callback<> onComplete) {
  return Sweep(std::move(spriteRenderer), MaskInteraction::VisibleInsideMask, gradationType, duration,
               std::move(onComplete));
}
Task<> SpriteGradation::StartGradation_Hide(Ref<SpriteRenderer> spriteRenderer, GradationType gradationType,
                                            float duration, Callback<> onComplete) {
  return Sweep(std::move(spriteRenderer), MaskInteraction::VisibleOutsideMask, gradationType, duration,
               std::move(onComplete));
}

Task<> SpriteGradation::Sweep(Ref<SpriteRenderer> spriteRenderer, MaskInteraction masked,
                              GradationType gradationType, float duration, Callback<> onComplete) {
  const Edge edge = EdgeOf(gradationType);
  const bool isUpright = edge.side.x == 0;
  const Vector2 size = spriteRenderer->DrawnSize(), whole = size * localValue;

  // A sprite takes its mask from below itself.
  SceneObject& mask = Object();
  mask.SetParent(&spriteRenderer->Object(), Keep::World);
  spriteRenderer->SetMasked(masked);
  mask.SetPosition(Vector3(spriteRenderer->Bounds().Center()));
  mask.SetLocalPosition(mask.LocalPosition() + Vector3(edge.side * size / 2));
  mask.SetLocalScale(isUpright ? Vector3(whole.x / 2, 0, 1) : Vector3(0, whole.y / 2, 1));
  if (effectPos) effectPos->SetLocalAngle(edge.angle);
  if (_particleSystem) _particleSystem->SetRadius((isUpright ? whole.x : whole.y) / 4);

  const Vector3 end = isUpright ? Vector3(whole.x / 2, whole.y, 1) : Vector3(whole.x, whole.y / 2, 1);
  co_await ScaleTo(mask, end, duration).Eased(Ease::Linear).Ended();
  onComplete();
  if (spriteRenderer) spriteRenderer->SetMasked(MaskInteraction::None);
  if (UIPoolsManager::Instance) UIPoolsManager::Instance->Despawn(Object());
}

}  // namespace Vestra
