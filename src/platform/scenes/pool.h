#pragma once

#include "platform/scenes/template.h"

namespace platform {

// Copies that are used again. A copy wakes and starts once; each time it is taken it is switched on and each
// time it is given back it is switched off, so it sets itself up in OnEnable. Placement as in Instantiate.
SceneObject& TakeCopy(const SceneObject& original, SceneObject* parent = nullptr, Keep keep = Keep::Local);
SceneObject& TakeCopy(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                      SceneObject* parent = nullptr);
void GiveBack(SceneObject& copy);

template <class... Place>
SceneObject& TakeCopy(const Template& original, const Place&... place) {
  return TakeCopy(original.Root(), place...);
}
template <class T, class... Place>
  requires std::is_base_of_v<Component, T>
T& TakeCopy(const T& original, const Place&... place) {
  return static_cast<T&>(InCopy(original, TakeCopy(original.Object(), place...)));
}

}  // namespace platform
