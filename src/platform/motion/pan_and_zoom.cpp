/*
 * Turns drags, pinches and the wheel into moves and zooms of the camera. Each update sorts the
 * input into at most one gesture, panning or zooming, and tells when either begins or ends. Moves
 * go through the follower's Shift, so its bounds hold and its targets come along. Both gestures
 * work on differences from the last frame, and the setters reset what these are measured from.
 */
#include "platform/motion/pan_and_zoom.h"

#include <algorithm>
#include <cmath>

#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/camera_picture.h"

namespace platform {

DESCRIBE(PanAndZoom) {
  BASE(Component);
  FIELDS(allowPan, allowZoom, maxZoomInAmount, maxZoomOutAmount);
}

void PanAndZoom::OnEnable() { TakeStartSize(); }

// The zoom limits are multiples of this size, so enabling the component again measures them from
// the size at that moment.
void PanAndZoom::TakeStartSize() { startSize = Follower().GetCamera().Size(); }

void PanAndZoom::OnUpdate() {
  zoomAmount = 0;
  std::vector<Vector2> fingers;
  for (const Touch& touch : Input::Touches()) {
    if (!touch.IsOver()) fingers.push_back(touch.position);
  }
  // Decided only as the pointer goes down and kept for the whole gesture, wherever it wanders.
  if (Input::PointerWentDown())
    isIgnored_ = !CameraPicture::Reaches(Follower().GetCamera(), Input::PointerPosition());

  const bool isPinch = fingers.size() >= 2 && allowZoom && !isIgnored_;
  const bool isDrag = Input::IsPointerHeld() && fingers.size() < 2 && allowPan && !isIgnored_;
  SetPanning(isDrag);
  SetZooming(isPinch);
  if (isPinch) Pinch(fingers[0], fingers[1]);
  if (isDrag) Pan();
  if (panDelta != Vector2()) Follower().Shift(panDelta);
  if (const float turned = Input::Wheel().y; turned != 0 && allowZoom) {
    const Vector2 pixel = Input::PointerPosition();
    // Each unit of the wheel scales by 0.9: from 10, one up gives 9 and one down about 11.1.
    if (CameraPicture::Reaches(Follower().GetCamera(), pixel))
      ZoomTo(Follower().GetCamera().Size() * std::pow(0.9f, turned), pixel);
  }
}

void PanAndZoom::Pan() {
  const Camera& camera = Follower().GetCamera();
  const Vector2 pixel = Input::PointerPosition();
  // Both pixels go through the camera as it stands now, so its own movement since the last frame
  // does not count as dragging.
  const Vector3 before = camera.ScreenToWorld(lastPixel_), now = camera.ScreenToWorld(pixel);
  panDelta = (before - now).XY();
  lastPixel_ = pixel;
}

void PanAndZoom::Pinch(Vector2 first, Vector2 second) {
  // At least one pixel, so that fingers in the same place do not divide by zero.
  const float spread = std::max(Distance(first, second), 1.0f);
  if (lastSpread_ > 0) ZoomTo(Follower().GetCamera().Size() * lastSpread_ / spread, (first + second) / 2);
  lastSpread_ = spread;
}

// What lies under the pixel stays there.
void PanAndZoom::ZoomTo(float size, Vector2 pixel) {
  Camera& camera = Follower().GetCamera();
  const float before = camera.Size();
  const float next = std::clamp(size, startSize / maxZoomInAmount, startSize * maxZoomOutAmount);
  zoomAmount = next - before;
  // The point is measured before and after the resize, and the camera moves by the difference; at
  // the bounds Shift may allow less.
  const Vector3 place = camera.ScreenToWorld(pixel);
  camera.SetSize(next);
  Follower().Shift((place - camera.ScreenToWorld(pixel)).XY());
  OnZoomStep(zoomAmount);
}

void PanAndZoom::SetPanning(bool on) {
  if (isPanning_ == on) return;
  isPanning_ = on;
  // The first step of a pan then measures no distance instead of jumping from where the last one
  // ended.
  lastPixel_ = Input::PointerPosition();
  on ? OnPanStart() : OnPanEnd();
}

void PanAndZoom::SetZooming(bool on) {
  if (isZooming_ == on) return;
  isZooming_ = on;
  // Zero makes the first Pinch only record its spread, so a new pinch does not go on from the old
  // one.
  lastSpread_ = 0;
  on ? OnZoomStart() : OnZoomEnd();
}

}  // namespace platform
