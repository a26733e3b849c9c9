#pragma once

#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

class EntityRenderer;

// A strong blinking: it dims first, and then pulses until it is killed.
class ExtraBlinking final : public platform::Counted {
 public:
  platform::Tween dimming, pulsing;

  void Kill() const {
    dimming.Kill();
    pulsing.Kill();
  }
};

// The short effects of an entity. One that scales and one that brightens can run at a time.
class EntityTweens final : public platform::Counted {
 public:
  explicit EntityTweens(platform::SceneObject& gameObject);

  void Destroy();  // cancels both
  void Down();
  void MoveActionStart(EntityRenderer& renderer);
  void ActionFinished();
  void NextBuildStep();

  platform::Tween SetBrightness(EntityRenderer& renderer);
  platform::Ptr<ExtraBlinking> SetExtraBrightness(EntityRenderer& renderer);
  void Select(EntityRenderer& renderer) { SetBrightness(renderer); }
  void UnSelect(EntityRenderer& renderer);
  platform::Tween HideInAlpha(Vestra::Callback<> action, float duration, EntityRenderer& renderer);

 private:
  platform::Tween Brighten(EntityRenderer& renderer, float from, float to, float seconds) const;

  platform::Tween entityScaleTween, entityColorTween;
  platform::Ref<platform::SceneObject> gameObject;
};

}  // namespace Ostrel
