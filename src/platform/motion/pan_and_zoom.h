#pragma once

#include "platform/motion/follow_camera.h"

namespace platform {

// Lets the player drag the world under the camera beside it, and pinch or wheel it larger and smaller.
// Touches that began over the user interface are left to that.
class PanAndZoom : public Component {
 public:
  static void Describe(Description<PanAndZoom>);

  bool AllowPan() const { return allowPan; }
  void SetAllowPan(bool value) { allowPan = value; }
  bool AllowZoom() const { return allowZoom; }
  void SetAllowZoom(bool value) { allowZoom = value; }
  // The closest view is the size at the start divided by the first, the widest one multiplied by the second.
  float MaxZoomInAmount() const { return maxZoomInAmount; }
  float MaxZoomOutAmount() const { return maxZoomOutAmount; }

  bool IsPanning() const { return isPanning_; }
  bool IsZooming() const { return isZooming_; }

 protected:
  // For those who add to it: each comes before the step goes on.
  virtual void OnPanStart() {}
  virtual void OnPanEnd() { panDelta = {}; }  // what is left of the delta keeps moving the camera
  virtual void OnZoomStart() {}
  virtual void OnZoomEnd() {}
  virtual void OnZoomStep(float /*amount*/) {}  // the camera's size has grown by so much
  virtual void TakeStartSize();                 // each time it is enabled

  void OnEnable() override;
  FollowCamera& Follower() const { return *Object().Find<FollowCamera>(); }

  Vector2 panDelta;      // of the present step, in units
  float zoomAmount = 0;  // of the present step
  float startSize = 0;

 private:
  void OnUpdate() override;
  void Pan();
  void Pinch(Vector2 first, Vector2 second);
  void ZoomTo(float size, Vector2 pixel);
  void SetPanning(bool on);
  void SetZooming(bool on);

  bool allowPan = true, allowZoom = true;
  float maxZoomInAmount = 2, maxZoomOutAmount = 1.5f;

  bool isPanning_ = false, isZooming_ = false, isIgnored_ = false;
  Vector2 lastPixel_;
  float lastSpread_ = 0;
};

}  // namespace platform
