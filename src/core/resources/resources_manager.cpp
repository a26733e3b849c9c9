/*
 * Finds assets by path for the whole city. Loading, at once or later, looks in the cache first,
 * then in the bundles, then among the game's own resources. Later loads of one path share an entry
 * in currentRequests until it completes. The sub-managers pass everything on to this one and only
 * keep count of their own requests. Init must come first, as it makes them and fills the set of
 * known names.
 */
#include "core/resources/resources_manager.h"

#include "city/config/bundles/bundle_manager.h"
#include "city/config/resources_assets_map.h"
#include "city/config/resources_hash.h"
#include "core/resources/models/model_templates.h"
#include "core/time/step_timing.h"
#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

DESCRIBE(ResourcesManager) { BASE(Component); }

// Does not wait by itself: it logs and returns the barrier, and the caller awaits that.
Ptr<SubResourcesManager> SubResourcesManager::WaitCompletion() {
  Log("SubResourcesManager({}): waiting for {} assets", managerName, RequestsCount());
  return *this;
}

Ptr<IAssetLoadRequest> SubResourcesManager::LoadAsync(std::string_view path, const AssetType& type,
                                                      const AssetCallback& callback, bool cache,
                                                      Priority priority) {
  const Ptr<IAssetLoadRequest> request =
      parentResourcesManager->LoadAsync(path, type, callback, cache, priority);
  // Joins the barrier, so that WaitCompletion covers this load; those made directly on the parent
  // are not counted.
  Add(*request);
  return request;
}

Ptr<Counted> SubResourcesManager::TryLoad(std::string_view name, const AssetType& type, bool cache) {
  return parentResourcesManager->TryLoad(name, type, cache);
}

// Starts afresh: pending loads are forgotten and new sub-managers replace the old, so pointers
// taken to those earlier no longer lead to the current ones.
void ResourcesManager::Init() {
  ClearMaterialsHash();
  currentRequests.clear();
  Entities = New<SubResourcesManager>("Entities", *this);
  Animations = New<SubResourcesManager>("Animations", *this);
  FillResourcesSet();
}

void ResourcesManager::FillResourcesSet() {
  const Vestra::SimpleLogProfiler profiler("ResourcesManager.Init: filling resources set");
  resourcesSet.clear();
  Log("\tvia built assets map loading");
  const auto text = ReadContent("resources/ResourcesAssetsMap.json");
  // Without the file the map is empty, and existence then rests on bundles, templates and
  // pictures.
  const ResourcesAssetsMap map = text ? FromJson<ResourcesAssetsMap>(*text) : ResourcesAssetsMap();
  Log("\tmap size: [{}]", map.Names.size());
  for (const std::string& name : map.Names) AddResourcesAsset(name);
  Log("\tentries count: [{}]", resourcesSet.size());
}

Ptr<Counted> ResourcesManager::TryLoad(std::string_view name, const AssetType& type, bool cache) {
  if (!name.empty()) return TryLoadInternal(name, type, cache);
  Report::Error("ResourcesManager: TryLoadAsset: assetName == null", 1);
  return {};
}

Ptr<Counted> ResourcesManager::TryLoadInternal(std::string_view name, const AssetType& type, bool cache) {
  // The cache is keyed by name alone. An asset of another type under the same name does not count,
  // and the right one is loaded.
  if (const Ptr<Counted> known = GetAssetCached(name); known && type.matches(*known)) return known;
  Ptr<Counted> asset = BundleManager::Instance->TryLoadAsset(name, type);
  if (!asset) asset = type.load(name);
  // A failed load leaves no trace, since MakeAssetCached passes over none; the next call tries
  // again.
  if (cache) MakeAssetCached(name, asset);
  return asset;
}

Ptr<Template> ResourcesManager::TryLoadPrefab(std::string_view prefabName) {
  return TryLoadAsset<Template>(prefabName);
}

Ptr<IAssetLoadRequest> ResourcesManager::LoadAsync(std::string_view path, const AssetType& type,
                                                   const AssetCallback& callback, bool cache,
                                                   Priority priority) {
  const auto atHand = [&](const Ptr<Counted>& asset) {
    return New<TrivialAssetLoadRequest>(std::string(path), type, asset, callback);
  };
  // An empty path is answered with none and is not reported, unlike in TryLoad.
  if (path.empty()) return atHand({});
  if (const Ptr<Counted> known = GetAssetCached(path); known && type.matches(*known)) return atHand(known);
  // Each caller gets a request with its own callback and priority on top of the load they share.
  const auto child = New<ChildAssetLoadRequest>(SharedLoad(path, type, cache), callback);
  child->SetPriority(priority);
  return child;
}

// The first one who asks decides whether the asset stays loaded.
CompositeAssetLoadRequest& ResourcesManager::SharedLoad(std::string_view path, const AssetType& type,
                                                        bool cache) {
  // The path alone decides: type and cache of a later caller are not looked at while the load is
  // pending.
  if (const auto pending = currentRequests.find(path); pending != currentRequests.end()) {
    return *pending->second;
  }
  Ptr<IAssetLoadRequest> realRequest = BundleManager::Instance->TryLoadAssetAsync(path, type);
  if (!realRequest) realRequest = New<ResourcesAssetLoadRequest>(std::string(path), type);
  const auto load = New<CompositeAssetLoadRequest>(std::move(realRequest));
  // Entered before the callback is added: if that ran at once, the entry would otherwise be put in
  // after its removal and stay for good.
  currentRequests.emplace(path, load);
  // The path is copied, since the caller's view of it may be gone by the time the load completes.
  load->AddCompleted(this, [this, path = std::string(path), cache](const Ptr<Counted>& asset) {
    currentRequests.erase(path);
    if (cache) MakeAssetCached(path, asset);
  });
  return *load;
}

// Loads nothing. Names with a model's ending are left to ModelTemplates, which knows those that
// are made without a file; the rest may be plain pictures.
bool ResourcesManager::IsAssetExist(std::string_view assetName) const {
  return BundleManager::Instance->IsAssetExistsName(assetName) || resourcesSet.contains(assetName) ||
         (ModelTemplates::IsModelName(assetName) ? ModelTemplates::Exists(assetName) : HasPicture(assetName));
}

bool ResourcesManager::IsAssetCached(std::string_view assetName) const {
  return static_cast<bool>(GetAssetCached(assetName));
}

Ptr<Counted> ResourcesManager::GetAssetCached(std::string_view assetName) const {
  return ResourcesHash::Instance->FindResource(assetName);
}

void ResourcesManager::MakeAssetCached(std::string_view assetName, const Ptr<Counted>& asset) {
  if (asset) ResourcesHash::Instance->RegisterResource(assetName, *asset);
}

// "Sprite/gift.png" is entered as "Sprite/gift" too. A name without a dot gives the same text
// twice, which the set keeps once.
void ResourcesManager::AddResourcesAsset(std::string_view assetName) {
  resourcesSet.emplace(assetName);
  resourcesSet.emplace(assetName.substr(0, assetName.rfind('.')));
}

// Puts a new hash in place of the old one instead of emptying it, so whoever still holds the old
// keeps its materials.
void ResourcesManager::ClearMaterialsHash() { MaterialsHash = New<Ostrel::MaterialsHash>(); }

}  // namespace Ostrel
