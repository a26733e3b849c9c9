#pragma once

#include "platform/content/content_load.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

// Objects of the scene by their names, whole trees at once, and what is made from templates.
namespace Vestra::AppUtils {

// The first one below the parent, each child before its own children.
platform::Ref<platform::SceneObject> FindGameObjectNameIndex(const platform::SceneObject& parent,
                                                             std::string_view part);
platform::Ref<platform::SceneObject> FindGameObjectNameEquals(const platform::SceneObject& parent,
                                                              std::string_view name);

inline void SetLayerRecursively(platform::SceneObject& object, int layer) { object.SetLayerOfAll(layer); }
void SetTagRecursively(platform::SceneObject& object, std::string_view tag);
void SetSpriteOrderinLayer(platform::SceneObject& root, int order);

// The content of the loads are sprites.
platform::Ptr<platform::ContentLoad> GetItemBGAsync(int grade);
platform::Ptr<platform::ContentLoad> GetItemIconFromTypeAsync(std::string_view type);

// A new object from the template. Without a template it raises.
platform::Task<platform::Ref<platform::SceneObject>> GetResource(std::string path);
template <class T>
platform::Task<platform::Ref<T>> GetResource(std::string path) {
  const platform::Ref<platform::SceneObject> object = co_await GetResource(std::move(path));
  co_return object->Find<T>();
}

}  // namespace Vestra::AppUtils
