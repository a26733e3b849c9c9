#include "savedata/shop/time_skip_reward_ad_local.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TimeSkipRewardAdLocal) {
  FIELD(DayOfYear).Named("1");
  FIELD(LastWatchTime).Named("2");
  FIELD(WatchCnt).Named("3");
  FIELD(BubbleDayOfYear).Named("4");
  FIELD(BubbleLastWatchTime).Named("5");
  FIELD(BubbleWatchCnt).Named("6");
  AFTER_READING(BeginDay);
}

namespace {

// What was watched has its date: the day of the year comes again, and a journey to the west leads back to
// yesterday.
bool IsToday(int dayOfYear, DateTime lastWatch) {
  const DateTime today = DateTime::Now().Date();
  return lastWatch == DateTime() ? dayOfYear == today.DayOfYear() : lastWatch.Date() == today;
}

void StartDay(Property<int>& dayOfYear, Property<DateTime>& lastWatch, Property<int>& count) {
  dayOfYear.Set(DateTime::Now().DayOfYear());
  lastWatch.Set({});
  count.Set(0);
}

}  // namespace

TimeSkipRewardAdLocal::TimeSkipRewardAdLocal() {
  Reset();
  BubbleReset();
}

void TimeSkipRewardAdLocal::Reset() { StartDay(DayOfYear, LastWatchTime, WatchCnt); }
void TimeSkipRewardAdLocal::BubbleReset() { StartDay(BubbleDayOfYear, BubbleLastWatchTime, BubbleWatchCnt); }

void TimeSkipRewardAdLocal::BeginDay() {
  if (!IsToday(DayOfYear.Get(), LastWatchTime.Get())) Reset();
  if (!IsToday(BubbleDayOfYear.Get(), BubbleLastWatchTime.Get())) BubbleReset();
}

}  // namespace Vestra
