#pragma once

#include "core/resources/resources_manager.h"
#include "platform/scenes/template.h"
#include "telemetry/report.h"

namespace Ostrel {

// Copies of templates, and assets that are handed to who needs them. Who asks later than at once names the
// object that the answer is for: a scene object or a component. When it has gone, nothing happens.
//
//   ResourcesManagerExt::InstantiatePrefabAsync(resources, "Prefabs/Tip", *this, &Window::ShowTip);
//   ResourcesManagerExt::TrySetAssetToObjAsync<Sprite>(resources, *this, &Window::SetIcon,
//   "Sprite/Icons/gift");
namespace ResourcesManagerExt {

using platform::Ptr;
using platform::Ref;
using platform::SceneObject;
using platform::Template;

// None for a template that is not there.
Ref<SceneObject> TryInstantiatePrefab(const Ptr<Template>& prefab, SceneObject* parent);
Ref<SceneObject> TryInstantiatePrefab(IResourcesManager& rm, std::string_view prefabName, SceneObject* parent,
                                      bool cache = false);
// Raises when there is no such template.
SceneObject& InstantiatePrefab(IResourcesManager& rm, std::string_view prefabName,
                               SceneObject* parent = nullptr);

template <class T>
Ref<T> InstantiatePrefab(IResourcesManager& rm, std::string_view prefabName, SceneObject* parent = nullptr) {
  return InstantiatePrefab(rm, prefabName, parent).template Find<T>();
}
// The same, and a missing component is reported.
template <class T>
Ref<T> InstantiatePrefabByComponent(IResourcesManager& rm, std::string_view prefabName, SceneObject* parent) {
  const Ref<T> component = InstantiatePrefab<T>(rm, prefabName, parent);
  if (!component) {
    Vestra::Report::Error(
        platform::Format(
            "ResourcesManagerExt: InstantiatePrefabByComponent: missing component: {} prefab: {}",
            platform::ReadableName(typeid(T).name()), prefabName),
        1);
  }
  return component;
}
// The template is given by one of its components.
template <class T>
T& InstantiatePrefab(const T& prefab, SceneObject* parent = nullptr) {
  return platform::Instantiate(prefab, parent);
}

namespace internal {

inline SceneObject& ObjectOf(SceneObject& object) { return object; }
inline SceneObject& ObjectOf(platform::Component& component) { return component.Object(); }

// Makes the copy under the supplicant and tells it.
template <class Supplicant, class F>
AssetAction<Template> CopyFor(Supplicant& supplicant, F action, std::string neededName) {
  return {supplicant, [supplicant = &supplicant, action, neededName](const Ptr<Template>& prefab) mutable {
            if (!prefab && !neededName.empty()) {
              platform::Raise("ResourcesManagerExt: InstantiatePrefabAsync: no file {}", neededName);
            }
            Vestra::Tell(*supplicant, action, TryInstantiatePrefab(prefab, &ObjectOf(*supplicant)));
          }};
}

}  // namespace internal

// A missing template is an error; the action is not called.
template <class Supplicant, class F>
Ptr<IAssetLoadRequest> InstantiatePrefabAsync(IResourcesManager& rm, std::string_view prefabName,
                                              Supplicant& supplicant, F action, bool cache = false,
                                              Priority priority = Priority::Normal) {
  return rm.LoadAssetAsync<Template>(
      prefabName, internal::CopyFor(supplicant, std::move(action), std::string(prefabName)), cache, priority);
}
// The action is told none when there is no such template.
template <class Supplicant, class F>
Ptr<IAssetLoadRequest> TryInstantiatePrefabAsync(IResourcesManager& rm, std::string_view prefabName,
                                                 Supplicant& supplicant, F action, bool cache = false,
                                                 Priority priority = Priority::Normal) {
  return rm.LoadAssetAsync<Template>(prefabName, internal::CopyFor(supplicant, std::move(action), {}), cache,
                                     priority);
}
// At once or later, as one likes.
template <class Supplicant, class F>
void TryInstantiatePrefabA(IResourcesManager& rm, std::string_view prefabName, Supplicant& supplicant,
                           F subAction, bool async, bool cache = false,
                           Priority priority = Priority::Normal) {
  if (async) {
    TryInstantiatePrefabAsync(rm, prefabName, supplicant, std::move(subAction), cache, priority);
  } else {
    internal::CopyFor(supplicant, std::move(subAction), {})(rm.TryLoadAsset<Template>(prefabName, cache));
  }
}

// An empty name gives none, without loading.
template <class T, class Holder, class F>
void TrySetAssetToObj(IResourcesManager& rm, Holder& holder, F action, std::string_view name,
                      bool cache = false) {
  const AssetAction<T> tell(holder, std::move(action));
  tell(name.empty() ? Ptr<T>() : rm.TryLoadAsset<T>(name, cache));
}
template <class T, class Holder, class F>
Ptr<IAssetLoadRequest> TrySetAssetToObjAsync(IResourcesManager& rm, Holder& holder, F action,
                                             std::string_view name, bool cache = false,
                                             Priority priority = Priority::Normal) {
  return rm.LoadAssetAsync<T>(name, {holder, std::move(action)}, cache, priority);
}
template <class T, class Holder, class F>
void TrySetAssetToObjA(IResourcesManager& rm, Holder& holder, F action, std::string_view name, bool async,
                       bool cache = false, Priority priority = Priority::Normal) {
  if (async) {
    TrySetAssetToObjAsync<T>(rm, holder, std::move(action), name, cache, priority);
  } else {
    TrySetAssetToObj<T>(rm, holder, std::move(action), name, cache);
  }
}

}  // namespace ResourcesManagerExt

}  // namespace Ostrel
