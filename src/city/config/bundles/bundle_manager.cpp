/*
 * Loads the map of bundles, registers what it lists, and brings single bundles onto the device
 * when they are needed. InitResources must succeed first, since lookups and preparations rely on
 * bundleMap and assetMap, which it fills. PrepareBundle puts a bundle and its dependencies into
 * the queue; PrepareBundleInternal does the work for one of them, trying the kept file before a
 * download. The end of each preparation comes back through OnSelfPrepared, and the last one marks
 * the bundle as prepared. Downloads share currentRootUrlIdx, so each starts at the root where the
 * last one ended.
 */
#include "city/config/bundles/bundle_manager.h"

#include "city/config/bundles/bundle_files.h"
#include "city/config/download/haul_progressor.h"
#include "city/config/download/outer_site.h"
#include "city/config/download/request_helper.h"
#include "city/config/resources_hash.h"
#include "core/constants/city_game.h"
#include "core/constants/settings.h"
#include "core/resources/atlas_config.h"
#include "devtools/debug_controller.h"
#include "platform/content/delivery.h"
#include "platform/data/json.h"
#include "platform/files/folders.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view Target = "Android", buildType = "release/";
constexpr std::string_view AssetsMapBundleName = BundlesAssetsMap::AssetsMapBundleName;

// The name under which a bundle is requested, kept on the device and known to HaulProgressor.
// These places must all use it, or they would not find each other's entries; bundleMap alone goes
// by the plain name.
std::string HashedNameOf(std::string_view bundleName) {
  return HashedName(bundleName, Vestra::Settings::Get().contentNameSalt);
}

// What developers have built on this machine.
std::vector<std::string> LocalDevelopAssetsRootUrls() {
  const std::string& data = Folders().data;
  return {"file://" + data.substr(0, data.rfind('/')) + "/Build/bundles/"};
}

// The copies that ship with the program come first.
std::vector<std::string> RootUrls() {
  const bool isLocal = DebugController::Instance && DebugController::Instance->LoadBundlesLocal;
  std::vector<std::string> roots{BundleFiles::GetBundlesStreamingPath("")};
  for (std::string root :
       isLocal ? LocalDevelopAssetsRootUrls() : OuterSite::Instance().BundlesData.RootUrls) {
    // A root "x/" becomes "x/Android/", and one that starts with "http" gets "release/" after
    // that. The shipped copies, already in the list, stay without either. currentRootUrlIdx counts
    // in the order of this list.
    root.append(Target) += '/';
    if (root.starts_with("http")) root += buildType;
    roots.push_back(std::move(root));
  }
  return roots;
}

// Keeps what comes as a file, and opens it from there.
class BundleRequest final : public RequestHelper {
 public:
  BundleRequest(std::string operation, const std::string& hashedName, std::string hash, std::uint32_t size,
                int startIdx)
      : RequestHelper(hashedName, size, RootUrls(), startIdx),
        operation_(std::move(operation)),
        hash_(std::move(hash)) {}

  Ptr<ContentPack> Bundle;

 protected:
  // Succeeds only when the content could be kept, has the wanted hash and opens as a pack.
  bool ProcessDoneRequest(const HttpRequest& request) override {
    const std::string* const data = GetData(request);
    if (!data) {
      ErrorLog(request, Format("PrepareBundleInternal->GetData[{}]", request.Address()), "content",
               "rh.GetData(request) == null");
      return false;
    }
    const std::string path = BundleFiles::GetBundlesCachePath(_requestName);
    // The hash file must be renewed after the write, because GetCachedBundle would believe the one
    // of an earlier version. If the write fails, GetCachedBundle still decides by `hash_` whether
    // what lies there will do.
    if (BundleFiles::SafeWriteFile(path, *data)) BundleFiles::UpdateHashFile(path);
    Bundle = BundleFiles::GetCachedBundle(path, hash_);
    if (Bundle) return true;
    LogError("[{}][GetCachedBundle] get {}, {}, {} null.", operation_, request.Address(), path, hash_);
    ErrorLog(request, operation_, "content", "not the bundle that was asked for, or no room for it");
    return false;
  }

 private:
  std::string operation_, hash_;
};

}  // namespace

// --- Start and end

Task<std::optional<std::string>> BundleManager::InitResources() {
  const BundlesData& bundlesData = OuterSite::Instance().BundlesData;
  BundlesVersion = bundlesData.BundlesVersion;
  Log("BundleManager: InitResources({})", *BundlesVersion);
  BundlePreparer->Init(bundlesData);
  const Ptr<ContentPack> map = co_await LoadMap();
  if (!map) {
    LogError("BundleManager: InitResources: failed - cannot access bundles");
    co_return "init bundles failed - servers aren't available";
  }
  try {
    const auto descrs = FromJson<BundlesAssetsMap>(map->Archive().Read(BundlesAssetsMap::FileName));
    // The map does not list itself, so it is registered by hand. Its hash is the version as 32
    // hexadecimal digits: 26 becomes thirty zeros and "1a".
    RegisterBundle({.Name = std::string(AssetsMapBundleName), .Hash = Format("{:032x}", *BundlesVersion)});
    for (const BundleDescr& descr : descrs.BundleDescrs) RegisterBundle(descr);
    // Only after all bundles are registered, as one may need another that comes later in the map.
    CacheRegisteredBundlesDeps();
  } catch (const Error& error) {
    // Ends here for a map that cannot be read, and also for a bundle listed twice or a dependency
    // that does not exist.
    LogError("BundleManager: InitResources: {}", error.what());
    // Else every further start would fail at the same copy.
    BundleFiles::DeleteBundle(BundleFiles::GetBundlesCachePath(HashedNameOf(AssetsMapBundleName)));
    co_return "wrong bundles";
  }
  CheckCache(false);
  co_return std::nullopt;
}

Task<Ptr<ContentPack>> BundleManager::LoadMap() {
  Log("BundleManager: requesting assets map: {}", AssetsMapBundleName);
  const std::string name = HashedNameOf(AssetsMapBundleName);
  // The hash comes from the configuration, since the map's own description is not known before it
  // is loaded.
  const std::string hash = OuterSite::Instance().BundlesData.ItemByName(Target, name).Hash;
  if (const auto cached = BundleFiles::GetCachedBundle(BundleFiles::GetBundlesCachePath(name), hash)) {
    co_return cached;
  }
  // The size is not known here, so 0 is passed.
  co_return co_await Download("InitResources", name, hash, 0);
}

Task<Ptr<ContentPack>> BundleManager::Download(std::string operation, std::string hashedName,
                                               std::string hash, std::uint32_t size) {
  const auto request = New<BundleRequest>(operation, hashedName, hash, size, currentRootUrlIdx);
  co_await request->WaitRequest();
  // Kept also after a failure, so the next download starts from wherever this one stopped.
  currentRootUrlIdx = request->CurrentIndex();
  co_return request->Bundle;
}

// Gives all beginnings of an asset's path: the path itself, without its extension, and its folders.
template <class F>
void BundleManager::ProcessBundleAssets(const BundleItem& item, F use) {
  for (const std::string& path : item.BundleDescr.AddressNames) {
    use(std::string_view(path), path);
    // "Assets/Resources/Entity/house.json" gives itself, then "Assets/Resources/Entity/house",
    // "Assets/Resources/Entity", "Assets/Resources" and "Assets". A path without a dot gives only
    // itself. The check for `end > 0` keeps `end - 1` from wrapping round.
    for (std::size_t end = path.rfind('.'); end != std::string::npos && end > 0;
         end = path.rfind('/', end - 1)) {
      use(std::string_view(path).substr(0, end), path);
    }
  }
}

// Enters the bundle under its name and its assets under all their beginnings. If house.json and
// house.png lie in one bundle, the entry ending in "house" has RefCount 2, no AddressName, and
// still its BundleItem.
void BundleManager::RegisterBundle(BundleDescr descr) {
  const Ptr<BundleItem> item = New<BundleItem>(std::move(descr));
  const std::string& name = item->BundleDescr.Name;
  if (!bundleMap.emplace(name, item).second) Raise("there are two bundles {}", name);
  ProcessBundleAssets(*item, [&](std::string_view prefix, const std::string& path) {
    const auto known = assetMap.find(prefix);
    if (known == assetMap.end()) {
      assetMap.emplace(prefix, AssetItem{path, item});
      return;
    }
    AssetItem& asset = known->second;
    asset.AddressName.clear();
    ++asset.RefCount;
    // Once emptied it stays empty, because no later item equals an empty reference.
    if (asset.BundleItem != item) asset.BundleItem = nullptr;
  });
}

// Takes back the counts of RegisterBundle by walking over the same beginnings. An entry goes when
// the last path that shares it has been unregistered.
void BundleManager::UnregisterBundleAssets(const BundleItem& bundleItem) {
  ProcessBundleAssets(bundleItem, [this](std::string_view prefix, const std::string&) {
    const auto known = assetMap.find(prefix);
    if (known == assetMap.end()) {
      Vestra::Report::Error(
          Format("BundleManager: strange to unregister not registered asset/prefix: {}", prefix));
    } else if (--known->second.RefCount == 0) {
      assetMap.erase(known);
    }
  });
}

// An asset is cached under the name by which it was asked for, which can be any of its beginnings.
void BundleManager::UnloadLoadedObjects(const BundleItem& item) {
  ResourcesHash& cache = *ResourcesHash::Instance;
  const auto unload = [&](std::string_view name) {
    if (const Ptr<Counted> asset = cache.FindResource(name)) cache.UnregisterResource(*asset);
  };
  ProcessBundleAssets(item, [&](std::string_view prefix, const std::string&) {
    unload(prefix);
    // The same asset may have been asked for as "Assets/Resources/Entity/house" or as
    // "Entity/house", so both names are tried.
    if (prefix.starts_with(Consts::ASSETRESOURCES)) unload(prefix.substr(Consts::ASSETRESOURCES.size()));
  });
}

void BundleManager::CacheRegisteredBundlesDeps() {
  // Turns names into references, so that preparing needs no lookups. An unknown name raises, which
  // makes InitResources fail as a whole.
  const auto find = [this](const std::vector<std::string>& names) {
    std::vector<Ref<BundleItem>> items;
    for (const std::string& name : names) {
      items.push_back(FindBundleItem(name));
      if (!items.back()) Raise("a bundle needs {}, which does not exist", name);
    }
    return items;
  };
  for (const auto& [name, item] : bundleMap) {
    // Without direct dependencies there can be no indirect ones, so AllDeps may stay empty too.
    if (item->BundleDescr.DirectDeps.empty()) continue;
    item->DirectDeps = find(item->BundleDescr.DirectDeps);
    item->AllDeps = find(item->BundleDescr.AllDeps);
  }
}

// Listeners go first and running preparations are cancelled before the bundles are closed.
// Unloading walks over each bundle's own AddressNames, so it still works after assetMap has been
// cleared.
void BundleManager::Dispose() {
  Log("BundleManager: disposing");
  OnFailDownloadBundle.Clear();
  CancelPreparations();
  assetMap.clear();
  for (const auto& [name, item] : bundleMap) {
    if (item->Bundle) UnloadLoadedObjects(*item);
    item->Bundle = nullptr;
  }
  bundleMap.clear();
  if (Vestra::AtlasConfig::Instance) Vestra::AtlasConfig::Instance->Dispose();
}

Ref<BundleItem> BundleManager::FindBundleItem(std::string_view bundleName) const {
  const auto found = bundleMap.find(bundleName);
  return found == bundleMap.end() ? Ref<BundleItem>() : Ref<BundleItem>(found->second);
}

// --- Preparation

Task<> BundleManager::PrepareBundleInternal(Ptr<BundleItem> item) {
  const BundleDescr& descr = item->BundleDescr;
  Log("BundleManager: PrepareBundleInternal: preparing bundle: {}", descr.Name);
  const std::string hashedName = HashedNameOf(descr.Name);
  item->Bundle = BundleFiles::GetCachedBundle(BundleFiles::GetBundlesCachePath(hashedName), descr.Hash);
  if (item->Bundle) {
    // The bundle was on the device already, so its preordered size is no longer to be waited for.
    if (HaulProgressor::Instance) HaulProgressor::Instance->StopPreorderRequest(hashedName);
    co_return;
  }
  item->Bundle = co_await Download("PrepareBundleInternal", hashedName, descr.Hash, descr.Size);
  if (item->Bundle) co_return;
  Logger::LogError("BundleManager: PrepareBundleInternal: failed to prepare bundle: " + descr.Name);
  OnFailDownloadBundle.RaiseFenced();
}

Ptr<BundlePreparer> BundleManager::PrepareBundle(std::string_view bundleName) {
  const Ref<BundleItem> item = FindBundleItem(bundleName);
  if (!item) {
    LogError("BundleManager: PrepareBundle: failed to find bundle: {}", bundleName);
    return {};
  }
  PrepareBundle(*item);
  return BundlePreparer;
}

Ptr<BundlePreparer> BundleManager::PrepareBundles(const std::vector<Ptr<BundleItem>>& bundleItems) {
  for (const Ptr<BundleItem>& item : bundleItems) PrepareBundle(*item);
  return BundlePreparer;
}

// Counts how many preparations are outstanding and finishes with the last one. With two
// dependencies, one of them prepared already, the count is 2: the other dependency and the bundle
// itself. The state becomes Prepared even if a download has failed, so users must look at Bundle
// as well.
void BundleManager::PrepareBundle(BundleItem& bundleItem, const Vestra::Callback<>& onPrepare) {
  if (bundleItem.State == BundleState::Prepared) {
    Log("BundleManager: PrepareBundle: already: {}", bundleItem.BundleDescr.Name);
    return onPrepare();
  }
  struct Pending final : Counted {
    int count = 0;
  };
  // Shared by the callbacks, which run after this method has returned.
  const auto pending = New<Pending>();
  const auto enqueue = [&](BundleItem& needed) {
    ++pending->count;
    // The listener is added before the bundle enters the queue, so that the end of its preparation
    // cannot be missed.
    needed.OnSelfPrepared.Add(this, [pending, onPrepare, item = Ref(bundleItem)] {
      if (--pending->count > 0 || !item) return;
      item->State = BundleState::Prepared;
      for (const Ref<BundleItem>& dependency : item->AllDeps) dependency->State = BundleState::Prepared;
      onPrepare();
    });
    BundlePreparer->EnqueuePrepareBundle(needed);
  };
  for (const Ref<BundleItem>& dependency : bundleItem.AllDeps) {
    if (dependency->State != BundleState::Prepared) enqueue(*dependency);
  }
  enqueue(bundleItem);
}

void BundleManager::CancelPreparations() {
  Log("BundleManager: CancelPreparations");
  BundlePreparer->Clear();
  if (HaulProgressor::Instance) HaulProgressor::Instance->CancelAllRequests();
}

void BundleManager::PreorderPrepareBundle(std::string_view bundleName) {
  if (const Ref<BundleItem> item = FindBundleItem(bundleName)) return PreorderPrepareBundle(*item);
  LogError("[bundle progress] BundleManager: PreorderPrepareBundle: failed to find bundle: {}", bundleName);
}

void BundleManager::PreorderPrepareBundle(const BundleItem& bundleItem) {
  for (const Ref<BundleItem>& dependency : bundleItem.DirectDeps) PreorderPrepareBundleInternal(*dependency);
  PreorderPrepareBundleInternal(bundleItem);
}

void BundleManager::PreorderPrepareBundleInternal(const BundleItem& bundleItem) {
  const Ref<HaulProgressor> progressor = HaulProgressor::Instance;
  // Only a bundle that is not thought to be on the device counts as a coming download.
  if (!progressor || bundleItem.State != BundleState::DoesntExists) return;
  const std::string name = HashedNameOf(bundleItem.BundleDescr.Name);
  // A dependency that several bundles share must be counted once, not once for each of them.
  if (!progressor->IsPreordered(name)) progressor->PreorderRequest(name, bundleItem.BundleDescr.Size);
}

}  // namespace Ostrel
