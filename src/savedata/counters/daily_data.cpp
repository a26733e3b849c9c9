/*
 * Decides when a day, a week or a span of minutes is over, and keeps counts that start again with
 * each period. There is no timer: a period changes when someone asks, and the start time then
 * moves to the current game time. The TryChange methods return the old start, which lets callers
 * report the finished period under its own time.
 */
#include "savedata/counters/daily_data.h"

#include "platform/object/described.h"
#include "scene/game_time.h"
#include "scene/wrong_clock.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DailyDataLocal) { FIELDS(DailyTime, DailyCount); }
DESCRIBE(WeeklyDataLocal) { FIELDS(WeeklyTime, WeeklyCount); }

// A time that was never set counts as a new day, so a fresh record starts its first period at
// once.
bool IsNewDay(DateTime since) { return since == DateTime() || AppUtils::GetFlooredDiffDays(since) >= 1; }
bool IsNewWeek(DateTime since) { return since == DateTime() || AppUtils::GetFlooredDiffWeeks(since) >= 1; }

std::optional<DateTime> DailyData::TryChangeDay() { return ChangeIf(IsNewDay(DailyTime)); }
// Shares DailyTime with the day and minute checks, so a change by any of them restarts the period
// for all.
std::optional<DateTime> DailyData::TryChangeWeek() { return ChangeIf(IsNewWeek(DailyTime)); }
std::optional<DateTime> DailyData::TryChangeMin(double min) {
  return ChangeIf(DailyTime == DateTime() || (AppUtils::GetGameTime() - DailyTime).TotalMinutes() >= min);
}

// The caller has worked out due from DailyTime as it was before the adjustment here. The adjusted
// time is kept even when nothing is due and the result is empty.
std::optional<DateTime> DailyData::ChangeIf(bool due) {
  DailyTime = AppUtils::NoFurtherAhead(DailyTime);
  if (!due) return {};
  return std::exchange(DailyTime, AppUtils::GetGameTime());
}

// Reading may also write: a count of 7 from yesterday is set to 0 and today's period begins.
int DailyDataLocal::GetDailyCount() {
  if (IsNeedToChange()) {
    DailyCount = 0;
    DailyTime = AppUtils::GetGameTime();
  }
  DailyTime = AppUtils::NoFurtherAhead(DailyTime);
  return DailyCount;
}

// Goes through the getter, so the first addition of a new day gives 1 instead of continuing the
// old count.
int DailyDataLocal::AddDailyCount() { return DailyCount = GetDailyCount() + 1; }

int WeeklyDataLocal::GetWeeklyCount() {
  if (IsNewWeek(WeeklyTime)) {
    WeeklyCount = 0;
    WeeklyTime = AppUtils::GetGameTime();
  }
  WeeklyTime = AppUtils::NoFurtherAhead(WeeklyTime);
  return WeeklyCount;
}

int WeeklyDataLocal::AddWeeklyCount() { return WeeklyCount = GetWeeklyCount() + 1; }

}  // namespace Vestra
