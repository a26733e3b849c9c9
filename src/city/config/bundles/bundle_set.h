#pragma once

#include <set>

#include "city/config/bundles/bundle_manager.h"
#include "city/config/resource.h"
#include "core/time/step_timing.h"

namespace Ostrel {

class CraftData;
enum class LoadingPoint;

// The bundles that one moment of the game needs before it can be shown. The log tells how long the set was
// there.
class BundleSet {
 public:
  // It begins with what every icon needs.
  static BundleSet Prepare(std::string logNaming) { return BundleSet(std::move(logNaming)); }

  void Add(platform::Ref<BundleItem> item);  // none, and one that is in it, change nothing
  static platform::Ref<BundleItem> FindBundleByAssetPrefix(std::string_view assetPrefix);

  // --- What lies in no bundle adds nothing

  void FillByAsset(std::string_view assetName) { Add(FindBundleByAssetPrefix(assetName)); }
  void FillByEntityId(int entityId);
  void FillByEntityData(const EntityData& entityData);  // of a workshop also all that it makes and uses
  void FillByItemId(int itemId);                        // its icon, and the entity that it places
  void FillByResources(const Resources& resources);
  void FillByResource(const Resource& resource);  // only items have pictures of their own
  void FillByCraftData(const CraftData& craftData);

  // Prepares them all; the loading screen shows how far they are. To wait for it: co_await *set.Finish(...).
  platform::Ptr<BundlePreparer> Finish(LoadingPoint loadingPoint);

  // Before the player's city is shown for the first time.
  static platform::Task<> PrepareBundlesForProfile(platform::JsonObject profile);
  // Before a map is shown, with the ids of the kinds of entities that stand on it.
  static platform::Task<> PrepareBundlesForEntities(std::vector<int> entityIds);

 private:
  explicit BundleSet(std::string logNaming);

  void FillProfileBundles(const platform::JsonObject& profile);
  void FillByExteriorItems();
  void FillByLeaderboards();
  void FillByForcedNames(const platform::JsonObject& profile);

  Vestra::SimpleLogProfiler _profiler;
  std::vector<platform::Ptr<BundleItem>> _bundleItems;
  std::set<int> filledEntityIds_;  // a workshop can make the item that places it
};

}  // namespace Ostrel
