/*
 * Prepares bundles in the order they were asked for, with a limited number of coroutines that
 * share one queue. A bundle stays in enqueuedItems from the request until it is prepared, but in
 * itemsQueue only until a handler takes it: the first list decides how long others wait, the
 * second when a handler ends. Init has to come first, since with the initial limit of 0 no handler
 * would start.
 */
#include "city/config/bundles/bundle_preparer.h"

#include <algorithm>

#include "city/config/bundles/bundle_manager.h"
#include "city/config/download/outer_site.h"

namespace Ostrel {

using namespace platform;

void BundlePreparer::Init(const BundlesData& bundlesData) {
  maxParallelHandlersCount = bundlesData.MaxParallelsOrDefault();
}

void BundlePreparer::EnqueuePrepareBundle(BundleItem& bundleItem) {
  if (std::ranges::find(enqueuedItems, &bundleItem, &Ptr<BundleItem>::Get) != enqueuedItems.end()) return;
  BundleManager::Instance->PreorderPrepareBundleInternal(bundleItem);
  enqueuedItems.push_back(bundleItem);
  itemsQueue.push_back(bundleItem);
  // Handlers that have ended are removed only here, so that their places count as free again.
  std::erase_if(parallelHandlers, [](const Ptr<Job>& handler) { return !handler->Running(); });
  if (static_cast<int>(parallelHandlers.size()) < maxParallelHandlersCount) {
    parallelHandlers.push_back(HandlePreparingBundles().OwnedBy(this));
  }
}

// The first bundle waits for the next frame: so all that are asked for together count from the beginning.
Task<> BundlePreparer::HandlePreparingBundles() {
  co_await NextFrame();
  while (!itemsQueue.empty()) {
    const Ptr<BundleItem> item = itemsQueue.front();
    itemsQueue.pop_front();
    co_await BundleManager::Instance->PrepareBundleInternal(item);
    item->InvokePrepared();
    std::erase(enqueuedItems, item);
    NotifyProgress();
  }
}

void BundlePreparer::NotifyProgress() {
  // The copy lets the last call, with 0, still go out after the member is emptied, and a handler
  // set during that call is kept.
  const Vestra::Callback<int> handler = _progressHandler;
  if (enqueuedItems.empty()) _progressHandler = {};
  handler(EnqueuedItemsCount());
}

Ptr<BundlePreparer> BundlePreparer::WaitWithProgress(Vestra::Callback<int> progressHandler) {
  _progressHandler = std::move(progressHandler);
  NotifyProgress();
  return *this;
}

void BundlePreparer::Clear() {
  for (const Ptr<BundleItem>& item : std::exchange(enqueuedItems, {})) item->OnSelfPrepared.Clear();
  itemsQueue.clear();
  _progressHandler = {};
  for (const Ptr<Job>& handler : std::exchange(parallelHandlers, {})) handler->Stop();
}

}  // namespace Ostrel
