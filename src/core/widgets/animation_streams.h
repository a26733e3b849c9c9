#pragma once

#include <vector>

#include "platform/motion/animator.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

// Movements as streams. Who stops listening stops the movement.
namespace Vestra {

namespace AnimatorExt {
// How far the present animation is, every frame until its end. Without `instantTransition` it first waits for
// a change to another animation.
platform::Stream<float> CurrentAnimationObservable(platform::Animator& animator,
                                                   bool instantTransition = false);
}  // namespace AnimatorExt

namespace TransformExt {
enum class PathType { Linear, CatmullRom };  // with corners, or as one curve
// Moves the target through these points and speaks once, when it has arrived.
platform::SignalStream ObservePath(platform::SceneObject& target, std::vector<platform::Vector3> path,
                                   float duration, PathType pathType = PathType::Linear);
}  // namespace TransformExt

}  // namespace Vestra
