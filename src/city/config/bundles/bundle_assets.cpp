/*
 * Turns the name of an asset into a load from its bundle. Names are looked up in assetMap; when
 * the bundle is open, the load goes through the ordinary resource loader by resource path. A
 * direct load from a closed bundle gives none, while an asynchronous one hands out a postponed
 * request and has the bundle prepared first. Neglecting a bundle closes it but leaves its entries
 * in assetMap, so a later asynchronous load can prepare it again.
 */
#include "city/config/bundles/bundle_manager.h"
#include "core/constants/city_game.h"
#include "telemetry/report.h"

// The assets that lie in bundles.
namespace Ostrel {

using namespace platform;
using Vestra::Report;

namespace {

// Stands in for the load of an asset whose bundle is still on its way.
class PostponedAssetLoadRequest final : public IAssetLoadRequest {
 public:
  using IAssetLoadRequest::IAssetLoadRequest;
  PostponedAssetLoadRequest(std::string path, const AssetType& type)
      : IAssetLoadRequest(std::move(path), type) {}

  void SetChildRequest(const Ptr<IAssetLoadRequest>& request) {
    _childRequest = request;
    // A priority set while there was no child has only been remembered in `_priority`, so it is
    // handed on here.
    _childRequest->SetPriority(_priority);
    _childRequest->AddCompleted(this, &PostponedAssetLoadRequest::Complete);
  }
  void SetPriority(Priority priority) override {
    _priority = priority;
    if (_childRequest) _childRequest->SetPriority(priority);
  }

 private:
  Ptr<IAssetLoadRequest> _childRequest;
  Priority _priority = Priority::Normal;
};

// "Assets/Resources/Entity/house.json" is read as "Entity/house", like what ships with the program. Where
// several assets begin like that, the type decides.
std::string ResourcePath(const BundleManager::AssetItem& item, std::string_view assetName) {
  std::string_view path = item.AddressName.empty() ? assetName : std::string_view(item.AddressName);
  if (path.starts_with(Consts::ASSETRESOURCES)) path.remove_prefix(Consts::ASSETRESOURCES.size());
  // Only a whole path loses its extension. When AddressName is empty the asked name is used as it
  // came, apart from the prefix.
  if (!item.AddressName.empty()) path = path.substr(0, path.rfind('.'));
  return std::string(path);
}

// A request without an asset, for a load that has failed. It keeps failure apart from an empty
// pointer, which tells the caller of TryLoadAssetAsync that no bundle has the name.
Ptr<IAssetLoadRequest> NoAsset(std::string_view name, const AssetType& type) {
  return New<TrivialAssetLoadRequest>(std::string(name), type, Ptr<Counted>(), AssetCallback());
}

void ReportNotLoaded(std::string_view operation, std::string_view asset, std::string_view what,
                     const BundleItem& bundle) {
  Report::Error(Format("BundleManager: {}: failed to load: '{}' - bundle {}: '{}' ({})", operation, asset,
                       what, bundle.BundleDescr.Name, ToText(bundle.State)));
}

}  // namespace

// The keys of assetMap are beginnings of full paths, so "Entity/house" is looked up as
// "Assets/Resources/Entity/house". The result points into the map and holds only until that entry
// is erased.
const BundleManager::AssetItem* BundleManager::FindAssetItem(std::string_view prefixName) const {
  if (assetMap.empty()) return nullptr;
  const auto found = prefixName.starts_with(Consts::ASSETRESOURCES)
                         ? assetMap.find(prefixName)
                         : assetMap.find(std::string(Consts::ASSETRESOURCES).append(prefixName));
  return found == assetMap.end() ? nullptr : &found->second;
}

Ptr<Counted> BundleManager::TryLoadAsset(std::string_view assetName, const AssetType& type) {
  const AssetItem* const item = FindAssetItem(assetName);
  // A name shared by several bundles has an empty BundleItem, and gives none here without a
  // report.
  if (!item || !item->BundleItem) return {};
  if (item->BundleItem->Bundle) return type.load(ResourcePath(*item, assetName));
  ReportNotLoaded("TryLoadAsset", assetName, "is not loaded", *item->BundleItem);
  return {};
}

Ptr<IAssetLoadRequest> BundleManager::TryLoadAssetAsync(std::string_view assetName, const AssetType& type) {
  const AssetItem* const item = FindAssetItem(assetName);
  if (!item) return {};
  // There is no single bundle to prepare when assets of several bundles share this beginning.
  if (!item->BundleItem) {
    Report::Error(
        Format("BundleManager: TryLoadAssetAsync: failed to load {} (possibly because of duplication "
               "in bundles!)",
               assetName));
    return NoAsset(assetName, type);
  }
  BundleItem& bundle = *item->BundleItem;
  const std::string path = ResourcePath(*item, assetName);
  if (bundle.Bundle) return New<ResourcesAssetLoadRequest>(path, type);
  // Prepared without an open Bundle means that the attempt has ended in failure. PrepareBundle
  // would call back at once for this state, without another attempt.
  if (bundle.State == BundleState::Prepared) {
    ReportNotLoaded("TryLoadAssetAsync", assetName, "was not prepared", bundle);
    return NoAsset(assetName, type);
  }
  const auto postponed = New<PostponedAssetLoadRequest>(std::string(assetName), type);
  // The callback holds the postponed request and its own copy of the path, and copes with a Ref
  // that has become empty. Each way through it sets a child, with an asset or without, because the
  // postponed request completes only through its child.
  PrepareBundle(bundle,
                {this, [postponed, path, bundle = Ref(bundle)] {
                   if (bundle && bundle->Bundle) {
                     return postponed->SetChildRequest(New<ResourcesAssetLoadRequest>(path, postponed->Type));
                   }
                   if (bundle)
                     ReportNotLoaded("TryLoadAssetAsync", postponed->Path, "is not loaded", *bundle);
                   postponed->SetChildRequest(NoAsset(postponed->Path, postponed->Type));
                 }});
  return postponed;
}

void BundleManager::NeglectBundle(std::string_view bundleName, bool unloadAllLoadedObjects) {
  Log("BundleManager: NeglectBundle: neglecting bundle: {}", bundleName);
  const Ref<BundleItem> item = FindBundleItem(bundleName);
  if (!item) return LogError("BundleManager: NeglectBundle: bundle '{}' isn't registered", bundleName);
  if (!item->Bundle) {
    LogWarning("BundleManager: NeglectBundle: bundle '{}' isn't loaded", bundleName);
  } else if (unloadAllLoadedObjects) {
    UnloadLoadedObjects(*item);
  }
  item->Bundle = nullptr;
  // PrepareBundle returns at once for a Prepared bundle, so the state must be taken back before it
  // can be opened again.
  item->State = BundleState::PossiblyCached;
}

}  // namespace Ostrel
