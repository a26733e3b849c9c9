#pragma once

#include "core/results/callback.h"
#include "platform/stream/property.h"
#include "telemetry/ads/rewarded_ad_stock.h"
#include "telemetry/analytics/events/ad_events.h"

namespace Vestra {

// Shows the merge game's advertisements to players who want the reward.
class AdsController final : public platform::Counted {
 public:
  using RewardAdsType = AnalyticsController::RewardAdsType;

  static platform::Ref<AdsController> Instance();  // made at its first use

  void Init();                              // once, when the first scene stands
  platform::Property<bool> IsLoadedReward;  // one can be shown

  // True when one begins: the callback hears a frame after its end whether the reward was earned. Else a
  // toast says that there is none.
  bool ShowRewardAd(Callback<bool> rewardCallBack, RewardAdsType type);
  platform::Task<bool> AsyncShowRewardAd(RewardAdsType rewardAdsType);
  static void ShowNotReadyReward();

 private:
  struct Show {
    Callback<bool> rewardCallBack;
    RewardAdsType type;
  };

  platform::Task<> Run();
  void OnEnded(ShowResult result, bool isEarned);
  static void Finish(const Show& show, bool success);

  platform::Ptr<RewardedAdStock> stock_;
  std::optional<Show> running_;
};

}  // namespace Vestra
