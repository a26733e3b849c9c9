/*
 * Turns the state of the pointer, frame by frame, into calls on the components beside a collider.
 * A press picks the front collider and remembers it; later frames deal with that one alone, until
 * the release or until it is switched off. Where the pointer is matters at the press and at the
 * release, not in between.
 */
#include "platform/shapes/collider_touch.h"

#include <limits>
#include <tuple>

#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene_object.h"
#include "platform/shapes/collider.h"

namespace platform {

namespace {

Ref<Collider>& Pressed() {
  static auto& pressed = *new Ref<Collider>;
  return pressed;
}

Vector3 PointerInWorld(const Camera& camera) {
  const Vector2 pixel = Input::PointerPosition();
  return camera.ScreenToWorld({pixel.x, pixel.y, 0});
}

// What is drawn later is larger: by layer, order, and nearness to the eye.
std::tuple<int, int, float> DrawingOrder(const Collider& collider) {
  const SceneObject& object = collider.Object();
  const auto renderer = object.FindBelow<Renderer>(Inactive::Include);
  const Sorting sorting = renderer ? renderer->GetSorting() : Sorting();
  // Tuples compare from left to right, so depth decides only within the same layer and order: z =
  // 2 gives -2, which beats the -5 of z = 5.
  return {sorting.layer, sorting.order, -object.Position().z};
}

Ref<Collider> FrontCollider(const Vector3& place) {
  Ref<Collider> front;
  for (const Ref<Collider>& hit : CollidersAt({place.x, place.y, -std::numeric_limits<float>::infinity()})) {
    // A collider without a receiver is passed over, so it does not block one behind it.
    if (!hit->Object().Find<IColliderTouch>()) continue;
    if (!front || DrawingOrder(*hit) > DrawingOrder(*front)) front = hit;
  }
  return front;
}

void Tell(const Collider& collider, void (IColliderTouch::*what)()) {
  for (const Ref<IColliderTouch>& receiver : collider.Object().FindAll<IColliderTouch>()) {
    if (receiver) Fence([&] { ((*receiver).*what)(); });
  }
}

void FollowPointer() {
  Ref<Collider>& pressed = Pressed();
  const bool isHeld = Input::IsPointerHeld();
  if (!isHeld && !pressed) return;
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  if (Input::PointerWentDown()) {
    pressed = FrontCollider(PointerInWorld(*camera));
    if (pressed) Tell(*pressed, &IColliderTouch::TouchDown);
    return;
  }
  // When the collider is switched off during a press, the press is dropped without a last call.
  if (pressed && !pressed->IsActive()) pressed = {};
  if (!pressed) return;
  if (isHeld) return Tell(*pressed, &IColliderTouch::TouchDrag);
  // The press is cleared before anyone is told, so it is over whatever the receivers do.
  const Ref<Collider> released = std::exchange(pressed, {});
  const bool isClick = released->Contains(PointerInWorld(*camera).XY());
  Tell(*released, isClick ? &IColliderTouch::TouchUpAsClick : &IColliderTouch::TouchDrag);
}

}  // namespace

void internal::FollowColliderTouches() {
  Input::IsPointerHeld();  // it is sampled before
  During(Phase::Input).Add(Platform(), FollowPointer);
}

}  // namespace platform
