#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/shapes/collider.h"

// What is in the way of something, and what is near it.
namespace Vestra::AppUtils {

// Whether one of the colliders belongs to a T that the checker accepts: on its own object or on one above it.
template <class T, class Checker>
bool ComponentHitCheck(const std::vector<platform::Ref<platform::Collider>>& colliders, Checker checker) {
  for (const platform::Ref<platform::Collider>& collider : colliders) {
    if (!collider) continue;
    for (const platform::Ref<T>& component : collider->Object().FindAllAbove<T>()) {
      if (checker(*component)) return true;
    }
  }
  return false;
}
template <class T>
bool ComponentHitCheck(const std::vector<platform::Ref<platform::Collider>>& colliders) {
  return ComponentHitCheck<T>(colliders, [](const T&) { return true; });
}

template <class T>
bool SphereOverlapedOther(platform::Vector2 position, float radius) {
  return ComponentHitCheck<T>(platform::CollidersTouching(platform::Outline::Circle(position, radius)));
}
template <class T>
bool AheadOther2D(platform::Vector2 position, platform::Vector2 direction, float distance) {
  const platform::Vector2 end = position + direction.Normalized() * distance;
  return ComponentHitCheck<T>(platform::CollidersTouching(platform::Outline({{position, end}})));
}

inline bool IsPointWithinCollider(const platform::Collider& collider, platform::Vector2 point) {
  return collider.Contains(point);
}

// Nearer than the range; the first one of equally near ones. Objects, or components for their objects.
template <class T>
platform::Ref<platform::SceneObject> FindNearestObject(const std::vector<platform::Ref<T>>& objects,
                                                       const platform::SceneObject& target, float range) {
  platform::Ref<platform::SceneObject> nearest;
  for (const platform::Ref<T>& one : objects) {
    if (!one) continue;
    platform::SceneObject* object;
    if constexpr (std::is_same_v<T, platform::SceneObject>) {
      object = one.Get();
    } else {
      object = &one->Object();
    }
    const float distance = platform::Distance(object->Position(), target.Position());
    if (object == &target || distance >= range) continue;
    nearest = object;
    range = distance;
  }
  return nearest;
}

// The threshold is the square of a distance.
inline bool IsFarFrom(const platform::Vector3& from, const platform::Vector3& to, float threshold) {
  return (to - from).SquaredLength() > threshold;
}
inline bool IsFarFrom2D(const platform::Vector3& from, const platform::Vector3& to, float threshold) {
  return (to - from).XY().SquaredLength() > threshold;
}
inline bool IsFarFrom(const platform::SceneObject& from, const platform::SceneObject& to, float threshold) {
  return IsFarFrom(from.Position(), to.Position(), threshold);
}
inline bool IsFarFrom2D(const platform::SceneObject& from, const platform::SceneObject& to, float threshold) {
  return IsFarFrom2D(from.Position(), to.Position(), threshold);
}

}  // namespace Vestra::AppUtils
