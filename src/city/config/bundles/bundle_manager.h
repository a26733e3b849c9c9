#pragma once

#include <map>
#include <optional>

#include "city/config/bundles/bundle_preparer.h"
#include "core/resources/asset_load_request.h"
#include "core/results/singletons.h"

namespace Ostrel {

// What the city keeps in bundles: pictures, templates and sounds beyond those that ship with the program. It
// knows all of them from the map of bundles, and fetches each when it is needed.
class BundleManager final : public Vestra::Singleton<BundleManager> {
 public:
  // All assets whose path begins alike: "Assets/Resources/Entity/house" and what it is part of.
  struct AssetItem {
    std::string AddressName;                       // the whole path; empty when there are several
    platform::Ref<Ostrel::BundleItem> BundleItem;  // empty when they lie in several bundles
    int RefCount = 1;
  };

  platform::Event<> OnFailDownloadBundle;  // no server has delivered a bundle
  std::optional<int> BundlesVersion;       // none before the start
  const platform::Ptr<Ostrel::BundlePreparer> BundlePreparer = platform::New<Ostrel::BundlePreparer>();

  // --- Start and end

  // Loads the map. Gives the reason when that fails, and none when all is well.
  platform::Task<std::optional<std::string>> InitResources();
  void Dispose();  // until the next start there are no bundles

  platform::Ref<BundleItem> FindBundleItem(std::string_view bundleName) const;
  // By the beginning of its path; "Assets/Resources/" may be left out.
  const AssetItem* FindAssetItem(std::string_view prefixName) const;
  bool IsAssetExistsName(std::string_view assetName) const { return FindAssetItem(assetName); }

  // --- Preparation: on the device and open, with all that it needs

  // The queue, for the one who waits until it is empty. None for an unknown bundle.
  platform::Ptr<Ostrel::BundlePreparer> PrepareBundle(std::string_view bundleName);
  platform::Ptr<Ostrel::BundlePreparer> PrepareBundles(
      const std::vector<platform::Ptr<BundleItem>>& bundleItems);
  // Also calls back when it could not be had.
  void PrepareBundle(BundleItem& bundleItem, const Vestra::Callback<>& onPrepare = {});
  void CancelPreparations();

  // It will be needed soon: its size counts as still to come.
  void PreorderPrepareBundle(std::string_view bundleName);
  void PreorderPrepareBundle(const BundleItem& bundleItem);
  void PreorderPrepareBundleInternal(const BundleItem& bundleItem);

  platform::Task<> PrepareBundleInternal(platform::Ptr<BundleItem> item);  // for the queue

  // --- Assets

  // None when no bundle has it, or when its bundle is not prepared.
  template <class T>
  platform::Ptr<T> TryLoadAsset(std::string_view assetName) {
    return AssetAs<T>(TryLoadAsset(assetName, assetType<T>));
  }
  platform::Ptr<platform::Counted> TryLoadAsset(std::string_view assetName, const AssetType& type);
  // Prepares the bundle first where that is needed. None when no bundle has it.
  platform::Ptr<IAssetLoadRequest> TryLoadAssetAsync(std::string_view assetName, const AssetType& type);

  // Closes it; it can be prepared again. With `unloadAllLoadedObjects` its assets leave the cache of
  // resources too, and end when their last user lets go of them.
  void NeglectBundle(std::string_view bundleName, bool unloadAllLoadedObjects);
  void UnregisterBundleAssets(const BundleItem& bundleItem);

  // --- The cache

  // Tells in the log what there is; with `cleanup` all is deleted that no known bundle needs.
  void CheckCache(bool cleanup);
  static void ClearCache();

 private:
  platform::Task<platform::Ptr<platform::ContentPack>> LoadMap();
  void RegisterBundle(BundleDescr descr);
  template <class F>
  static void ProcessBundleAssets(const BundleItem& item, F use);
  void CacheRegisteredBundlesDeps();
  // The log names the operation that has asked for it.
  platform::Task<platform::Ptr<platform::ContentPack>> Download(std::string operation, std::string hashedName,
                                                                std::string hash, std::uint32_t size);
  static void UnloadLoadedObjects(const BundleItem& item);

  std::map<std::string, platform::Ptr<BundleItem>, std::less<>> bundleMap;
  std::map<std::string, AssetItem, std::less<>> assetMap;
  int currentRootUrlIdx = 0;  // of the root that served last

  struct CacheCheck;
};

}  // namespace Ostrel
