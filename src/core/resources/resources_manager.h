#pragma once

#include <map>
#include <set>

#include "core/resources/asset_load_request.h"
#include "core/resources/models/materials_hash.h"
#include "core/results/singletons.h"

namespace Ostrel {

// Loads assets by their path: TryLoadAsset<platform::Sprite>("Sprite/Icons/gift").
class IResourcesManager {
 public:
  // The callback may run before the call returns: when the asset is at hand already, or the path is empty.
  template <class T>
  platform::Ptr<IAssetLoadRequest> LoadAssetAsync(std::string_view path, const AssetAction<T>& callback = {},
                                                  bool cache = false, Priority priority = Priority::Normal) {
    return LoadAsync(path, assetType<T>, callback, cache, priority);
  }
  // None when there is no such asset.
  template <class T>
  platform::Ptr<T> TryLoadAsset(std::string_view name, bool cache = false) {
    return AssetAs<T>(TryLoad(name, assetType<T>, cache));
  }

  virtual platform::Ptr<IAssetLoadRequest> LoadAsync(std::string_view path, const AssetType& type,
                                                     const AssetCallback& callback, bool cache,
                                                     Priority priority) = 0;
  virtual platform::Ptr<platform::Counted> TryLoad(std::string_view name, const AssetType& type,
                                                   bool cache) = 0;

 protected:
  ~IResourcesManager() = default;
};

// A view of the manager that knows its own pending loads: co_await *Animations->WaitCompletion().
class SubResourcesManager final : public AssetLoadRequestsBarrier, public IResourcesManager {
 public:
  SubResourcesManager(std::string managerName, platform::Ref<IResourcesManager> parentResourcesManager)
      : managerName(std::move(managerName)), parentResourcesManager(std::move(parentResourcesManager)) {}

  // Every load that was made through it has completed.
  platform::Ptr<SubResourcesManager> WaitCompletion();

  platform::Ptr<IAssetLoadRequest> LoadAsync(std::string_view path, const AssetType& type,
                                             const AssetCallback& callback, bool cache,
                                             Priority priority) override;
  platform::Ptr<platform::Counted> TryLoad(std::string_view name, const AssetType& type, bool cache) override;

 private:
  std::string managerName;
  platform::Ref<IResourcesManager> parentResourcesManager;
};

// The city's loader of templates, pictures, sounds and all other assets. Cached ones stay loaded until the
// next location; several loads of one path at the same time are one.
class ResourcesManager final : public Vestra::SingletonBehaviour<ResourcesManager>, public IResourcesManager {
 public:
  static void Describe(platform::Description<ResourcesManager>);

  platform::Ptr<SubResourcesManager> Entities, Animations;
  platform::Ptr<Ostrel::MaterialsHash> MaterialsHash;

  void Init();  // first of all

  // Raises when there is no such asset.
  template <class T>
  platform::Ptr<T> LoadAsset(std::string_view assetName, bool cache = false) {
    const platform::Ptr<T> asset = AssetAs<T>(TryLoadInternal(assetName, assetType<T>, cache));
    if (!asset) platform::Raise("ResourcesManager: LoadAsset: failed for {}", assetName);
    return asset;
  }
  // The component of the template itself, not of a copy.
  template <class T>
  T& LoadPrefabGetComponent(std::string_view prefabName) {
    const platform::Ptr<platform::Template> prefab = TryLoadAsset<platform::Template>(prefabName, true);
    if (!prefab) platform::Raise("no asset at path {}", prefabName);
    const platform::Ref<T> component = prefab->Root().template Find<T>();
    if (!component) {
      platform::Raise("prefab {} does not have requested component {}", prefabName,
                      platform::ReadableName(typeid(T).name()));
    }
    return *component;
  }
  platform::Ptr<platform::Template> TryLoadPrefab(std::string_view prefabName);

  bool IsAssetExist(std::string_view assetName) const;
  bool IsAssetCached(std::string_view assetName) const;
  platform::Ptr<platform::Counted> GetAssetCached(std::string_view assetName) const;
  void MakeAssetCached(std::string_view assetName, const platform::Ptr<platform::Counted>& asset);
  void AddResourcesAsset(std::string_view assetName);  // also known without its extension
  void ClearMaterialsHash();

  platform::Ptr<IAssetLoadRequest> LoadAsync(std::string_view path, const AssetType& type,
                                             const AssetCallback& callback, bool cache,
                                             Priority priority) override;
  platform::Ptr<platform::Counted> TryLoad(std::string_view name, const AssetType& type, bool cache) override;

 private:
  platform::Ptr<platform::Counted> TryLoadInternal(std::string_view name, const AssetType& type, bool cache);
  CompositeAssetLoadRequest& SharedLoad(std::string_view path, const AssetType& type, bool cache);
  void FillResourcesSet();

  std::set<std::string, std::less<>> resourcesSet;
  std::map<std::string, platform::Ptr<CompositeAssetLoadRequest>, std::less<>> currentRequests;
};

}  // namespace Ostrel
