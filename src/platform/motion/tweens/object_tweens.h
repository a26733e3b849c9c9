#pragma once

#include <vector>

#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

// Tweens of where an object stands, how large it is and how it is turned. StopTweens(object) stops them.
namespace platform {

Tween MoveTo(SceneObject& object, const Vector3& place, float seconds);
Tween MoveXTo(SceneObject& object, float x, float seconds);
Tween MoveYTo(SceneObject& object, float y, float seconds);
Tween MoveLocalTo(SceneObject& object, const Vector3& place, float seconds);
Tween MoveLocalXTo(SceneObject& object, float x, float seconds);
Tween MoveLocalYTo(SceneObject& object, float y, float seconds);
// Adds its own way to the present place at every step, so that several of them move one object at once.
Tween MoveBy(SceneObject& object, const Vector3& way, float seconds);
Tween MoveLocalBy(SceneObject& object, const Vector3& way, float seconds);
// From where it is through all these places in a smooth curve.
Tween MoveThrough(SceneObject& object, std::vector<Vector3> places, float seconds);

Tween ScaleTo(SceneObject& object, float scale, float seconds);
Tween ScaleTo(SceneObject& object, const Vector3& scale, float seconds);
Tween ScaleXTo(SceneObject& object, float x, float seconds);
Tween ScaleYTo(SceneObject& object, float y, float seconds);
Tween TurnTo(SceneObject& object, float angle, float seconds);

// Trembles and comes to rest where it began. The vibrato is the number of swings a second, and the randomness
// the most degrees by which a swing misses the opposite side.
struct Shaking {
  int vibrato = 10;
  float randomness = 90;
};
Tween Shake(SceneObject& object, const Vector3& strength, float seconds, Shaking shaking = {});
Tween ShakeScale(SceneObject& object, const Vector3& strength, float seconds, Shaking shaking = {});
// Grows by the blow and swings back. With an elasticity of 0 it never gets smaller than it was, with 1 by as
// much.
Tween PunchScale(SceneObject& object, const Vector3& blow, float seconds, int vibrato = 10,
                 float elasticity = 1);

}  // namespace platform
