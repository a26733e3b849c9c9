#pragma once

#include "city/config/bundles/bundle_descr.h"
#include "core/results/request_result.h"
#include "platform/content/content_pack.h"

namespace Ostrel {

ENUM(BundleState, DoesntExists, PossiblyCached, Prepared);

// A bundle that the game knows. To wait until it is prepared: co_await *item.
class BundleItem final : public Vestra::CustomWait {
 public:
  explicit BundleItem(Ostrel::BundleDescr descr) : BundleDescr(std::move(descr)) {}

  const Ostrel::BundleDescr BundleDescr;
  std::vector<platform::Ref<BundleItem>> DirectDeps, AllDeps;
  BundleState State = BundleState::DoesntExists;
  // Its files are read like all others as long as it is here. None in a prepared one that could not be had.
  platform::Ptr<platform::ContentPack> Bundle;

  platform::Event<> OnSelfPrepared;  // the end of the present preparation, however it ended
  void InvokePrepared() {
    OnSelfPrepared.RaiseFenced();
    OnSelfPrepared.Clear();
  }

  bool KeepWaiting() const override { return State != BundleState::Prepared; }
};

}  // namespace Ostrel
