#pragma once

#include <deque>

#include "city/config/bundles/bundle_item.h"
#include "core/results/callback.h"

namespace Ostrel {

struct BundlesData;

// The bundles that are being prepared, some of them side by side. To wait until none is left:
// co_await *preparer.
class BundlePreparer final : public Vestra::CustomWait {
 public:
  void Init(const BundlesData& bundlesData);

  void EnqueuePrepareBundle(BundleItem& bundleItem);
  int EnqueuedItemsCount() const { return static_cast<int>(enqueuedItems.size()); }
  // Tells how many are left, now and after each one, until none is.
  platform::Ptr<BundlePreparer> WaitWithProgress(Vestra::Callback<int> progressHandler);
  void Clear();  // nobody hears of those that are dropped

  bool KeepWaiting() const override { return !enqueuedItems.empty(); }

 private:
  platform::Task<> HandlePreparingBundles();
  void NotifyProgress();

  std::vector<platform::Ptr<BundleItem>> enqueuedItems;
  std::deque<platform::Ptr<BundleItem>> itemsQueue;  // of those, the ones that wait for a handler
  std::vector<platform::Ptr<platform::Job>> parallelHandlers;
  int maxParallelHandlersCount = 0;
  Vestra::Callback<int> _progressHandler;
};

}  // namespace Ostrel
