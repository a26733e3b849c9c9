#pragma once

#include <optional>

#include "city/config/bundles/bundle_manager.h"
#include "core/time/step_timing.h"
#include "platform/data/json_object.h"

namespace Ostrel {

enum class LoadingPoint;

// The bundles that one moment of the game needs before it can be shown. The log tells how long the set was
// there.
class BundleSet {
 public:
  explicit BundleSet(std::string logNaming);

  void Add(platform::Ref<BundleItem> item);  // none, and one that is in it, change nothing
  void FillByAsset(std::string_view assetName) { Add(FindBundleByAssetPrefix(assetName)); }
  static platform::Ref<BundleItem> FindBundleByAssetPrefix(std::string_view assetPrefix);

  // Prepares them all; the loading screen shows how far they are. To wait for it: co_await *set.Finish(...).
  platform::Ptr<BundlePreparer> Finish(LoadingPoint loadingPoint);

  // Before the player's city is shown for the first time.
  static platform::Task<> PrepareBundlesForProfile(platform::JsonObject profile);

 private:
  void FillByProfile(const platform::JsonObject& profile);

  Vestra::SimpleLogProfiler _profiler;
  std::vector<platform::Ptr<BundleItem>> _bundleItems;
};

}  // namespace Ostrel
