#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

namespace TweenTemplates {

// A short wobble for what has been tapped. It ends with its target.
platform::Tween CreateSqueeze(platform::SceneObject& target);

}  // namespace TweenTemplates

}  // namespace Ostrel
