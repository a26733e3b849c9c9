#include "city/config/bundles/bundle_set.h"

#include <algorithm>

#include "app/main_controller.h"
#include "city/config/localization.h"
#include "city/windows/loading/loader_manager.h"

namespace Ostrel {

using namespace platform;
using Vestra::SimpleLogProfiler;

namespace {
constexpr std::string_view unknownAwardIcon = "Sprite/Icons/award_unknown_icon";
}

BundleSet::BundleSet(std::string logNaming) : _profiler(std::move(logNaming)) {
  FillByAsset(unknownAwardIcon);
}

void BundleSet::Add(Ref<BundleItem> item) {
  if (item && std::ranges::find(_bundleItems, item.Get(), &Ptr<BundleItem>::Get) == _bundleItems.end()) {
    _bundleItems.emplace_back(item);
  }
}

Ref<BundleItem> BundleSet::FindBundleByAssetPrefix(std::string_view assetPrefix) {
  const auto* const asset = BundleManager::Instance->FindAssetItem(assetPrefix);
  return asset ? asset->BundleItem : nullptr;
}

Ptr<BundlePreparer> BundleSet::Finish(LoadingPoint loadingPoint) {
  const Ptr<BundlePreparer> queue = BundleManager::Instance->PrepareBundles(_bundleItems);
  const Ref<LoaderManager> screen = Vestra::MainController::Instance->LoaderManager;
  return queue->WaitWithProgress(
      {screen, [screen, loadingPoint, all = queue->EnqueuedItemsCount()](int left) {
         if (left < 1) return screen->SetProgress(loadingPoint, 0);
         screen->SetProgressInLoop(loadingPoint, all, all - left);
       }});
}

Task<> BundleSet::PrepareBundlesForProfile(JsonObject profile) {
  Log("[bundle progress] PROMO");
  Vestra::MainController::Instance->LoaderManager->FireDownloadingTitleChanged(
      Localization::Loc("#MOBILE_DOWNLOADING") + " " + Localization::Loc("#MOBILE_DOWNLOADING_PROMO"));
  BundleSet set("bundles-profile");
  try {
    SimpleLogProfiler::Action("FillProfileBundles", [&] { set.FillByProfile(profile); });
  } catch (const std::exception& error) {
    LogError("Exception in preparing bundles for profile: {}", error.what());
    throw;
  }
  co_await *set.Finish(LoadingPoint::BundlesForProfile);
}

void BundleSet::FillByProfile(const JsonObject& profile) {
  const auto names = profile.GetArray("forceBundleNames");
  if (!names) return;
  Log("prepare special bungles");
  for (const JsonValue& name : *names) Add(BundleManager::Instance->FindBundleItem(name.AsText()));
}

}  // namespace Ostrel
