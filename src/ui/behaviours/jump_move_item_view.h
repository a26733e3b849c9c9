#pragma once

#include "core/results/callback.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

// Throws the icon of an item to a place, in a high arc with a bounce: the farther, the longer and higher.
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
