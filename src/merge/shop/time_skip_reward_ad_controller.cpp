#include "merge/shop/time_skip_reward_ad_controller.h"

#include "core/time/time_util.h"
#include "merge/board/calculators.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "savedata/shop/time_skip_reward_ad_local.h"
#include "telemetry/ads/ads_controller.h"

namespace Vestra {

using namespace platform;

static bool IsLongerAgo(const Property<DateTime>& last, int minutes) {
  return last.Get() + TimeSpan::Minutes(minutes) <= DateTime::Now();
}

TimeSkipRewardAdController::TimeSkipRewardAdController()
    : PossibleNonPayDay(!userData_->Shop->IsPayUser() &&
                        DateTime::Now() - userData_->FirstAccessDate >= TimeSpan::Days(NonPayDay)) {
  Instance = *this;
  CheckDay();
  TimeUtil::IntervalDay().Subscribe(this, &TimeSkipRewardAdController::CheckDay);
}

void TimeSkipRewardAdController::CheckDay() { userData_->TimeSkipRewardAdLocal->BeginDay(); }

bool TimeSkipRewardAdController::IsPossible(int totalJewel, double progressTime, double totalTime,
                                            bool ignoreWatchDelay) const {
  const TimeSkipRewardAdLocal& watched = *userData_->TimeSkipRewardAdLocal;
  const bool isWorthIt = totalTime - progressTime > MinTimeSecond && totalJewel <= MaxJewel &&
                         CalcFund::CalcJewelProgressTime(totalJewel, progressTime, totalTime) >= MinJewel;
  return PossibleNonPayDay && isWorthIt && watched.WatchCnt.Get() < MaxWatchCntOfDay &&
         (ignoreWatchDelay || IsLongerAgo(watched.LastWatchTime, DelayWatchTime));
}

bool TimeSkipRewardAdController::IsPossibleBubble(bool ignoreWatchDelay) const {
  const TimeSkipRewardAdLocal& watched = *userData_->TimeSkipRewardAdLocal;
  return PossibleNonPayDay && watched.BubbleWatchCnt.Get() < MaxBubbleWatchCntOfDay &&
         (ignoreWatchDelay || IsLongerAgo(watched.BubbleLastWatchTime, DelayBubbleWatchTime));
}

void TimeSkipRewardAdController::TrySpeedUpAd(Callback<> successCallback, ItemType itemType, bool IsBubble) {
  const auto onEnded = [this, successCallback, itemType, IsBubble](bool isEarned) {
    isFilmRunning_ = false;
    if (!isEarned) return;
    successCallback();
    WatchAd(IsBubble);
    AnalyticsController::LogEvent_REWARD_AD_WATCHING_COMPLETED_TIME_SKIP(itemType);
  };
  isFilmRunning_ = AdsController::Instance()->ShowRewardAd(
      {this, onEnded}, AnalyticsController::RewardAdsType::Missiongame_TimeSkip);
}

void TimeSkipRewardAdController::WatchAd(bool IsBubble) {
  TimeSkipRewardAdLocal& watched = *userData_->TimeSkipRewardAdLocal;
  Property<int>& count = IsBubble ? watched.BubbleWatchCnt : watched.WatchCnt;
  count.Set(count.Get() + 1);
  (IsBubble ? watched.BubbleLastWatchTime : watched.LastWatchTime).Set(DateTime::Now());
}

}  // namespace Vestra
