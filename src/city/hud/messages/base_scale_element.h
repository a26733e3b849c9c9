#pragma once

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace Ostrel {

// Something on the map that keeps its size on the screen while the camera zooms, and can fly to the HUD.
class BaseScaleElement : public platform::Component {
 public:
  static void Describe(platform::Description<BaseScaleElement>);
  static constexpr float FLY_DURATION = 0.45f, WAIT_DURATION = 0.099f;

  // How far it follows the zoom: at 0 it scales with the map.
  virtual void Init(float progress);
  float Progress() const { return progress; }
  void SetProgress(float value);

  // dest: the place of something on the city's canvas.
  platform::Task<> CollectCoroutine(Vestra::Callback<> onStartReleaseNextAward, Vestra::Callback<> onEndFly,
                                    platform::Vector3 dest, bool withJump);

  static platform::Tween CreateJumpTween(platform::SceneObject& transform);
  static float GetRandomFlyDuration(bool slow);
  // Evenly across, and in a swing onto the height of the target.
  static platform::Vector3 FlightPoint(const platform::Vector3& from, const platform::Vector3& to,
                                       float share);

 protected:
  void OnDestroy() override;
  virtual void OnZoom(float zoom);
  virtual float CurrentScale() const;

 private:
  void ApplyScale();

  platform::Vector3 baseScale = platform::Vector3::One;
  float progress = 1;
  platform::Tween flyTween, jumpTween;
  platform::Ptr<platform::Tie> zooming_;
};

}  // namespace Ostrel
