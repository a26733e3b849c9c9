#pragma once

#include "platform/scenes/copy.h"

// Short ways through the trees of a scene.
namespace Vestra {

namespace TransformExt {
// Also when it is the object itself.
inline bool Contains(const platform::SceneObject& self, const platform::SceneObject* someGameObject) {
  return someGameObject && someGameObject->IsBelow(self);
}
inline void SetPositionX(platform::SceneObject& transform, float x) {
  const platform::Vector3 position = transform.Position();
  transform.SetPosition({x, position.y, position.z});
}
// Not of itself, nor of what lies deeper.
template <class T>
platform::Ref<T> GetComponentInDirectChildren(const platform::SceneObject& transform) {
  for (const platform::Ptr<platform::SceneObject>& child : transform.Children()) {
    if (const platform::Ref<T> found = child->Find<T>()) return found;
  }
  return {};
}
// "Parent/Name", with at most so many names.
std::string GetPath(const platform::SceneObject& transform, int maxDepth = 50);
}  // namespace TransformExt

namespace GameObjectExt {
inline void TrySetActive(platform::SceneObject& gameObject, bool value) {
  if (gameObject.IsSwitchedOn() != value) gameObject.SetActive(value);
}
template <class T>
T& GetOrAddComponent(platform::SceneObject& gameObject) {
  return gameObject.FindOrAdd<T>();
}
}  // namespace GameObjectExt

namespace ComponentExt {
template <class T>
T& GetOrAddComponent(const platform::Component& component) {
  return component.Object().FindOrAdd<T>();
}
// Inactive ones too, but none of its own object.
template <class T>
platform::Ref<T> GetComponentInParentIncludingInactive(const platform::Component& component) {
  const platform::SceneObject* parent = component.Object().Parent();
  return parent ? parent->FindAbove<T>(platform::Inactive::Include) : platform::Ref<T>();
}
}  // namespace ComponentExt

}  // namespace Vestra

namespace platform {
class Button;
}

namespace Ostrel::Utils {

inline std::string GetGameObjectPath(const platform::SceneObject& transform) { return transform.PathText(); }

// They keep their place in the world.
void MoveAllChildren(platform::SceneObject& t, platform::SceneObject& target, bool resetScale);

// They leave their parent at once.
void DestroyAllChildren(platform::SceneObject& t);
void DestroyImmediateAllChildren(platform::SceneObject& t);
template <class T>
void DestroyChildrenByType(platform::SceneObject& t) {
  for (const platform::Ptr<platform::SceneObject>& child : std::vector(t.Children())) {
    if (!child->Find<T>()) continue;
    child->Destroy();
    child->SetParent(nullptr, platform::Keep::Local);
  }
}

// Of everything below it, each before those in its own object.
std::vector<platform::Ref<platform::Button>> GetAllButtons(const platform::SceneObject& tr);

// With the name and the place in the world of the original.
template <class T>
T& CopyTo(const T& component, platform::SceneObject& target) {
  T& copy = platform::Instantiate(component, &target);
  copy.Object().SetName(component.Object().Name());
  copy.Object().SetPosition(component.Object().Position());
  return copy;
}

}  // namespace Ostrel::Utils
