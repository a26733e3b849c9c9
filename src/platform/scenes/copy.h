#pragma once

#include "platform/scenes/scene_object.h"

namespace platform {

// Copies the object with its components and everything below it. The copy is stored, until Enter.
Ptr<SceneObject> CopyTree(const SceneObject& original);

// Makes a copy that lives: everything in it wakes before the call returns. It is named after the original,
// with "(Clone)". Without a parent it belongs to the active scene. For a component: copies its whole object
// and gives the same component of the copy.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr, Keep keep = Keep::Local);
SceneObject& Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                         SceneObject* parent = nullptr);
Component& InCopy(const Component& original, const SceneObject& copy);

template <class T, class... Place>
  requires std::is_base_of_v<Component, T>
T& Instantiate(const T& original, const Place&... place) {
  return static_cast<T&>(InCopy(original, Instantiate(original.Object(), place...)));
}

}  // namespace platform
