/*
 * Makes copies of templates, given directly or by name. Each form leads to the first one, which
 * lets a missing template through as none; only InstantiatePrefab turns that into an error.
 */
#include "core/resources/resources_manager_ext.h"

namespace Ostrel {

using namespace platform;

Ref<SceneObject> ResourcesManagerExt::TryInstantiatePrefab(const Ptr<Template>& prefab, SceneObject* parent) {
  // Instantiate takes a reference, so none must be caught before it is dereferenced.
  if (!prefab) return {};
  return Instantiate(*prefab, parent);
}

Ref<SceneObject> ResourcesManagerExt::TryInstantiatePrefab(IResourcesManager& rm, std::string_view prefabName,
                                                           SceneObject* parent, bool cache) {
  return TryInstantiatePrefab(rm.TryLoadAsset<Template>(prefabName, cache), parent);
}

SceneObject& ResourcesManagerExt::InstantiatePrefab(IResourcesManager& rm, std::string_view prefabName,
                                                    SceneObject* parent) {
  // Loads without asking for the template to be cached, as that is the default of the call.
  const Ref<SceneObject> copy = TryInstantiatePrefab(rm, prefabName, parent);
  if (!copy) Raise("failed instantiating {}", prefabName);
  return *copy;
}

}  // namespace Ostrel
