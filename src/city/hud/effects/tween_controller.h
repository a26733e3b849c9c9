#pragma once

#include "core/results/singletons.h"
#include "platform/motion/tweens/tween.h"

namespace Ostrel {

// Ties tweens to the object that they move: they end with it, or all at once on request.
class TweenController final : public Vestra::SingletonBehaviour<TweenController> {
 public:
  static void Describe(platform::Description<TweenController>);

  platform::Tween AddTween(
      const platform::Tween& tween,
      const platform::Ref<platform::SceneObject>& go);  // without an object it ends at once
  void AbortAllTweens(platform::SceneObject& go);
};

}  // namespace Ostrel
