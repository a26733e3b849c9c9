#pragma once

#include "core/results/callback.h"
#include "platform/draw/world/particles.h"
#include "platform/loop/task.h"

namespace Vestra {

// Wipes a sprite into view or out of it, from one edge to the other, with particles along the front. A mask
// grows over the sprite. Afterwards it goes back to the pool of the scene.
class SpriteGradation final : public platform::Component {
 public:
  static void Describe(platform::Description<SpriteGradation>);

  // The edge where it begins; the sum of two is a corner.
  enum class GradationType { Up = 1, Down = 2, Left = 4, Right = 8 };

  platform::Task<> StartGradation_Show(platform::Ref<platform::SpriteRenderer> spriteRenderer,
                                       GradationType gradationType, float duration, Callback<> onComplete);
  platform::Task<> StartGradation_Hide(platform::Ref<platform::SpriteRenderer> spriteRenderer,
                                       GradationType gradationType, float duration, Callback<> onComplete);

 private:
  platform::Task<> Sweep(platform::Ref<platform::SpriteRenderer> spriteRenderer,
                         platform::MaskInteraction masked, GradationType gradationType, float duration,
                         Callback<> onComplete);

  platform::Ref<platform::SceneObject> effectPos;  // turns with the direction; carries the particles
  platform::Ref<platform::Particles> _particleSystem;
  float localValue = 3.4f;  // size of the mask, as part of the sprite's
};

}  // namespace Vestra
