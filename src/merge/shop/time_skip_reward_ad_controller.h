#pragma once

#include "core/constants/items.h"
#include "core/results/callback.h"
#include "platform/container/need.h"

namespace Vestra {

class UserData;

// Lets a player who has never paid end some waits on the board by watching an advertisement.
class TimeSkipRewardAdController final : public platform::Counted {
 public:
  static inline platform::Ref<TimeSkipRewardAdController> Instance;
  static constexpr int NonPayDay = 7, MaxWatchCntOfDay = 3, MaxBubbleWatchCntOfDay = 5;
  static constexpr int DelayWatchTime = 200, DelayBubbleWatchTime = 5;  // minutes
  static constexpr double MinTimeSecond = 60;
  static constexpr int MinJewel = 10, MaxJewel = 34;
  TimeSkipRewardAdController();

  bool IsPossible(int totalJewel, double progressTime, double totalTime, bool ignoreWatchDelay) const;
  bool IsPossibleBubble(bool ignoreWatchDelay) const;
  void TrySpeedUpAd(Callback<> successCallback, ItemType itemType, bool IsBubble);
  bool IsFilmRunning() const { return isFilmRunning_; }

 private:
  void CheckDay();
  void WatchAd(bool IsBubble);

  platform::Need<UserData> userData_;
  const bool PossibleNonPayDay;  // as at the start
  bool isFilmRunning_ = false;
};

}  // namespace Vestra
