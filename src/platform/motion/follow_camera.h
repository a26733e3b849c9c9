#pragma once

#include <vector>

#include "platform/draw/world/camera.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace platform {

ENUM(CameraUpdate, Automatic, Manual);

// Keeps the camera beside it over the middle of its targets.
class FollowCamera : public Component {
 public:
  static void Describe(Description<FollowCamera>);

  std::vector<Ref<SceneObject>>& Targets() { return targets; }
  Camera& GetCamera() const { return *Object().Find<Camera>(); }

  // How many seconds the camera lags behind; 0: it is there at once.
  float HorizontalSmoothness() const { return horizontalSmoothness; }
  void SetHorizontalSmoothness(float seconds) { horizontalSmoothness = seconds; }
  void SetVerticalSmoothness(float seconds) { verticalSmoothness = seconds; }

  CameraUpdate UpdateMode() const { return update; }
  bool IgnoresTimeScale() const { return ignoreTimeScale; }

  void Move(float seconds);             // one step; only for the manual mode
  void Shift(Vector2 way);              // targets and camera together
  Vector2 Inside(Vector2 place) const;  // the nearest place from which it sees nothing beyond its bounds
  void UpdateScreenSize(float size, float seconds = 0, Ease ease = kDefaultEase);

 private:
  void OnLateUpdate() override;
  int CallOrder() const override { return 10; }  // after those who move its targets

  std::vector<Ref<SceneObject>> targets;
  float horizontalSmoothness = 0, verticalSmoothness = 0;
  CameraUpdate update = CameraUpdate::Automatic;
  bool ignoreTimeScale = false;

  Tween sizing_;
};

// What the camera beside it may show, as long as it is enabled.
class CameraBounds final : public Component {
 public:
  static void Describe(Description<CameraBounds>);
  const Rect& Area() const { return area; }
  void SetArea(const Rect& value) { area = value; }

 private:
  Rect area;
};

// Dark bars above and below; the amount is the share of the height that each of them covers.
class CameraLetterbox final : public Component {
 public:
  static void Describe(Description<CameraLetterbox>);
  float Amount() const { return amount; }
  void SetAmount(float value) { amount = value; }

 private:
  void OnWake() override;

  float amount = 0;
};

}  // namespace platform
