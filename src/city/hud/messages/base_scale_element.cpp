/*
 * Rescales its object on each change of the map's zoom, by a factor that progress blends between 1
 * and the full zoom. CollectCoroutine waits, may jump, and then flies to a target while progress
 * runs from 0 to 1, so the size changes along the way. Init comes first, as it takes the base
 * scale and listens to the zoom.
 */
#include "city/hud/messages/base_scale_element.h"

#include <cmath>

#include "city/hud/map_places.h"
#include "city/hud/ui_controller.h"
#include "platform/draw/world/camera.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BaseScaleElement) {
  BASE(Component);
  FIELD(progress);
}

void BaseScaleElement::Init(float value) {
  // A later Init must not take a scale that has the zoom in it already as the base.
  if (!zooming_) {
    baseScale = Object().LocalScale();
    zooming_ = MapZoomChanges().Add(this, &BaseScaleElement::OnZoom);
  }
  SetProgress(value);
}

void BaseScaleElement::OnDestroy() {
  flyTween.Kill();
  jumpTween.Kill();
}

void BaseScaleElement::SetProgress(float value) {
  progress = value;
  ApplyScale();
}

void BaseScaleElement::OnZoom(float) { ApplyScale(); }

void BaseScaleElement::ApplyScale() { Object().SetLocalScale(baseScale * CurrentScale()); }

float BaseScaleElement::CurrentScale() const {
  // If zoom times canvas scale is 3, a progress of 0.5 gives 2.
  return LerpFree(1.0f, MapZoom() * UIController::Instance->Canvas->ScaleFactor(), progress);
}

Task<> BaseScaleElement::CollectCoroutine(Vestra::Callback<> onStartReleaseNextAward,
                                          Vestra::Callback<> onEndFly, Vector3 dest, bool withJump) {
  co_await Seconds(WAIT_DURATION);
  // Called before the jump, so the next award can start while this one is still under way.
  onStartReleaseNextAward();
  if (withJump) {
    jumpTween = CreateJumpTween(Object());
    co_await jumpTween.Ended();
  }

  // The camera may move meanwhile, and the target stays where it is on the screen.
  const auto move = [this, start = Object().LocalPosition().XY(),
                     pixel = UIController::Instance->Canvas->ToScreen(dest)](float share) {
    SetProgress(share);
    Object().SetLocalPosition(FlightPoint(start, MapCamera().ScreenToWorld(pixel).XY(), share));
  };
  flyTween = Animate(this, 0.0f, 1.0f, GetRandomFlyDuration(false), move).Eased(Ease::InQuad);
  co_await flyTween.Ended();
  onEndFly();
}

Tween BaseScaleElement::CreateJumpTween(SceneObject& transform) {
  const float ground = transform.LocalPosition().y;
  return Sequence()
      .Append(MoveLocalYTo(transform, ground + 116, 0.198f))
      .Append(MoveLocalYTo(transform, ground, 0.429f).Eased(Ease::OutBounce));
}

float BaseScaleElement::GetRandomFlyDuration(bool slow) {
  // Between 0.315 and 0.585 seconds, or 0.81 and 0.99 when slow.
  return FLY_DURATION * (slow ? RandomFloat(1.8f, 2.2f) : RandomFloat(0.7f, 1.3f));
}

Vector3 BaseScaleElement::FlightPoint(const Vector3& from, const Vector3& to, float share) {
  Vector3 point = Lerp(from, to, share);
  // From (0, 0) to (100, 100), half the time gives x 50 but y about 29.
  point.y = to.y + (from.y - to.y) * std::cos(share * kPi / 2);
  return point;
}

}  // namespace Ostrel
