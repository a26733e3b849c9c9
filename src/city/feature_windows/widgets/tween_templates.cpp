/*
 * Builds a tween of about 0.23 seconds that squashes its target, stretches it the other way and
 * ends at scale 1.
 */
#include "city/feature_windows/widgets/tween_templates.h"

#include "platform/motion/tweens/object_tweens.h"

namespace Ostrel {

using namespace platform;

Tween TweenTemplates::CreateSqueeze(SceneObject& target) {
  return Sequence()
      .Append(ScaleTo(target, {1.02f, 0.96f, 1}, 0.066f))
      .Append(ScaleTo(target, {0.96f, 1.02f, 1}, 0.099f))
      .Append(ScaleTo(target, 1, 0.066f))
      .OwnedBy(target);
}

}  // namespace Ostrel
