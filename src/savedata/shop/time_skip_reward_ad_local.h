#pragma once

#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/stream/property.h"

namespace Vestra {

// The ads that the player watched today to skip waiting times: those of timers, and those of bubbles.
class TimeSkipRewardAdLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<TimeSkipRewardAdLocal>);
  TimeSkipRewardAdLocal();

  platform::Property<int> DayOfYear;
  platform::Property<platform::DateTime> LastWatchTime;
  platform::Property<int> WatchCnt;
  platform::Property<int> BubbleDayOfYear;
  platform::Property<platform::DateTime> BubbleLastWatchTime;
  platform::Property<int> BubbleWatchCnt;

  void Reset();
  void BubbleReset();
  void BeginDay();  // when it is a new one; also after reading
};

}  // namespace Vestra
