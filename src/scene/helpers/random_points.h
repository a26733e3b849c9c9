#pragma once

#include "platform/object/math.h"
#include "scene/helpers/collisions.h"

// Places by chance. A collider that is switched off is switched on for it and stays so.
namespace Vestra::AppUtils {

platform::Vector2 RandomPointInBox2D(platform::Collider& collider2D);
inline platform::Vector2 RandomPointInBox(platform::Collider& boxCollider2D) {
  return RandomPointInBox2D(boxCollider2D);
}
// Counted from the middle of its bounds; zero without a collider.
platform::Vector2 RandomPointInBox2DFromCenter(const platform::Ref<platform::Collider>& collider2D);

// On x and z, around zero.
platform::Vector3 RandomPositionInCircle(float radius);
platform::Vector3 RandomPositionInBox(int offset);  // whole numbers

// More often near the middle than at the edge.
platform::Vector3 RandomCircle(const platform::Vector3& center, float radius);    // on x and z
platform::Vector3 RandomCircle2D(const platform::Vector3& center, float radius);  // on x and y
platform::Vector3 RandomCircleOutline2D(const platform::Vector3& center, float radius);

// Away from what carries a T, as far as 32 tries can find such a point.
template <class T>
platform::Vector2 RandomPosition2DInBoxExceptCollision(platform::Collider& boxCollider2D, float radius) {
  platform::Vector2 point = RandomPointInBox2D(boxCollider2D);
  for (int again = 0; again < 31 && SphereOverlapedOther<T>(point, radius); ++again) {
    point = RandomPointInBox2D(boxCollider2D);
  }
  return point;
}

}  // namespace Vestra::AppUtils
