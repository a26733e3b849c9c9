#pragma once

#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

// Throws an object to a place, in a high arc with a bounce: the farther, the longer and higher. The scale is
// the pixels of a unit. It has landed when the tween is complete.
platform::Tween JumpTo(platform::SceneObject& object, const platform::Vector3& place, float scale,
                       Callback<> nearlyThere);

// The icon of an item that jumps so.
class JumpMoveItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<JumpMoveItemView>);

  void JumpMove(const platform::Vector3& worldPos, float duration, Callback<> onComplete);
  void StopMove();  // nobody is told

 private:
  void OnMoveComplete();

  platform::Ref<platform::SceneObject> _goSpawnEffect;  // appears near the end
  Callback<> _onComplete;
};

}  // namespace Vestra
