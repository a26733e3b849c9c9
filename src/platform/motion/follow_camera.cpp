/*
 * Moves a camera towards the middle of its targets, limits what it may show and draws bars over
 * the picture. Move smooths each axis first and then passes the result through Inside, so the
 * bounds win over the smoothing. Shift moves by hand under the same bounds and takes the targets
 * along. The bounds are a separate component that is looked up at each call, so switching it off
 * works at once.
 */
#include "platform/motion/follow_camera.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/window.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"

namespace platform {

DESCRIBE(FollowCamera) {
  BASE(Component);
  FIELDS(targets, horizontalSmoothness, verticalSmoothness, update, ignoreTimeScale);
}
DESCRIBE(CameraBounds) {
  BASE(Component);
  FIELDS(area);
}
DESCRIBE(CameraLetterbox) {
  BASE(Component);
  FIELDS(amount);
}

namespace {

float Follow(float from, float to, float smoothness, float seconds) {
  // The gap shrinks exponentially, so two short steps lead as far as one long one: with a
  // smoothness of 1, about 37 % of the gap is left after a second. Zero has to be caught before
  // the division.
  return smoothness <= 0 ? to : std::lerp(to, from, std::exp(-seconds / smoothness));
}

// Between both ends, or in their middle when the view is larger than what lies between.
float KeepBetween(float place, float half, float low, float high) {
  // With a half of 7, the ends -10 and 8 allow -3 to 1, while -1 and 1 lie too close and give 0.
  // The test also keeps the limits of std::clamp in order.
  return high - low < 2 * half ? (low + high) / 2 : std::clamp(place, low + half, high - half);
}

}  // namespace

void FollowCamera::OnLateUpdate() {
  if (update == CameraUpdate::Automatic) Move(ignoreTimeScale ? UnscaledFrameStep() : FrameStep());
}

void FollowCamera::Move(float seconds) {
  Vector2 sum;
  int count = 0;
  for (const Ref<SceneObject>& target : targets) {
    // The comma puts the count under the same condition as the sum, so targets that have ended do
    // not weigh on the middle.
    if (target) sum += target->Position().XY(), ++count;
  }
  const Vector3 place = Object().Position();
  // Without targets the camera aims at its own place, but still has to stay inside its bounds.
  const Vector2 aim = count > 0 ? sum / static_cast<float>(count) : place.XY();
  const Vector2 next = Inside({Follow(place.x, aim.x, horizontalSmoothness, seconds),
                               Follow(place.y, aim.y, verticalSmoothness, seconds)});
  Object().SetPosition({next.x, next.y, place.z});
}

void FollowCamera::Shift(Vector2 way) {
  const Vector3 place = Object().Position();
  const Vector2 allowed = Inside(place.XY() + way) - place.XY();
  Object().SetPosition(place + allowed);
  // The targets move by what the bounds allowed, not by the whole way; otherwise the next Move
  // would pull the camera after them.
  for (const Ref<SceneObject>& target : targets) {
    if (target) target->SetPosition(target->Position() + allowed);
  }
}

Vector2 FollowCamera::Inside(Vector2 place) const {
  const auto bounds = Object().Find<CameraBounds>();
  if (!bounds || !bounds->IsActive()) return place;
  const Rect& area = bounds->Area();
  const Vector2 half = GetCamera().VisibleWorld().Size() / 2;
  return {KeepBetween(place.x, half.x, area.x, area.Right()), KeepBetween(place.y, half.y, area.y, area.Top())};
}

void FollowCamera::UpdateScreenSize(float size, float seconds, Ease ease) {
  // An earlier resize that still runs would go on writing its own sizes over this one.
  sizing_.Kill();
  if (seconds <= 0) return GetCamera().SetSize(size);
  sizing_ = Animate(
                this, [this] { return GetCamera().Size(); }, size, seconds,
                [this](float s) { GetCamera().SetSize(s); })
                .Eased(ease);
}

void CameraLetterbox::OnWake() {
  // Added once, and reads the amount and the enabled state at each draw, so changes to either need
  // no new handler.
  Window::OnDraw().Add(this, [this](DrawList& list) {
    const Vector2 screen = Window::Size();
    const float height = screen.y * amount;
    if (!IsActive() || height <= 0) return;
    list.Fill({0, 0, screen.x, height}, Color::Black);
    list.Fill({0, screen.y - height, screen.x, height}, Color::Black);
  });
}

}  // namespace platform
