/*
 * Wipes a sprite in or out by growing a mask over it. Show and Hide run the same sweep and differ
 * just in which side of the mask is visible. The sweep hangs its own object below the sprite as
 * the mask, places it on the starting edge, scales it up and finally gives it back to the pool.
 */
#include "lobby/map/effects/sprite_gradation.h"

#include "platform/motion/tweens/object_tweens.h"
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

bool Has(GradationType type, GradationType edge) {
  // Edges are bits, so 9 holds both Up and Right, and SideOf gives (1, 1) for it.
  return (static_cast<int>(type) & static_cast<int>(edge)) != 0;
}

// Where the mask begins, seen from the middle of the sprite.
Vector2 SideOf(GradationType type) {
  using enum GradationType;
  const auto along = [type](GradationType less, GradationType more) {
    return Has(type, more) ? 1.0f : Has(type, less) ? -1.0f : 0.0f;
  };
  return {along(Left, Right), along(Down, Up)};
}

// How the particles are turned there.
float AngleOf(Vector2 side) {
  // A corner is turned like its left or right edge; up and down count just when there is neither.
  if (side.x != 0) return side.x * -90;
  return side.y < 0 ? 180 : 0;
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
  const Vector2 side = SideOf(gradationType);
  const Vector2 size = spriteRenderer->DrawnSize(), whole = size * localValue;
  const bool growsWide = side.x != 0, growsHigh = side.y != 0;

  // A sprite takes its mask from below itself.
  SceneObject& mask = Object();
  mask.SetParent(&spriteRenderer->Object(), Keep::World);
  spriteRenderer->SetMasked(masked);
  mask.SetPosition(Vector3(spriteRenderer->Bounds().Center()));
  mask.SetLocalPosition(mask.LocalPosition() + Vector3(side * size / 2));
  // The middle of the mask lies on the edge, so half of its growth falls outside the sprite. That
  // axis therefore ends at the full size, while the other stays at half. For a sprite of 2 by 1
  // wiped from the left with localValue 3.4, the scale goes from (0, 1.7) to (6.8, 1.7).
  mask.SetLocalScale({growsWide ? 0 : whole.x / 2, growsHigh ? 0 : whole.y / 2, 1});
  if (effectPos) effectPos->SetLocalAngle(AngleOf(side));
  if (_particleSystem) _particleSystem->SetRadius((growsHigh ? whole.x : whole.y) / 4);

  const Vector3 end{growsWide ? whole.x : whole.x / 2, growsHigh ? whole.y : whole.y / 2, 1};
  co_await ScaleTo(mask, end, duration).Eased(Ease::Linear).Ended();
  // Called while the mask still holds, so that a sprite wiped away can be switched off here before
  // None would show it whole again.
  onComplete();
  if (spriteRenderer) spriteRenderer->SetMasked(MaskInteraction::None);
  if (UIPoolsManager::Instance) UIPoolsManager::Instance->Despawn(Object());
}

}  // namespace Vestra
