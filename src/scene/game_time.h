#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "platform/loop/time.h"

namespace platform {
template <class T>
class Stream;
}

// The time by which the merge game plays: the local time of the device, which developers can move.
namespace Vestra::AppUtils {

platform::DateTime GetGameTime();
platform::DateTime GetGameTimeAddedSecond(double seconds);
platform::DateTime GetGameTimeAddedHourMinute(std::pair<double, double> hoursAndMinutes);
platform::DateTime GetGameTimeAddedDayHour(std::pair<double, double> daysAndHours);
int GetServerTimeMin();  // since the year 1, like the next two
std::int64_t GetServerTimeSec();
std::int64_t GetServerTimeMs();
int SecToMin(int seconds);
bool IsBiggerThanGameTime(platform::DateTime time);

// --- Days, weeks and months that have begun

platform::DateTime GetFlooredTime_Day(platform::DateTime time);
platform::DateTime GetFlooredGameTime_Day();
platform::DateTime GetFlooredGameTime_Day_LocalTime();  // and the difference of local time to UTC
double GetFlooredDiffDays(platform::DateTime target);   // positive for earlier days
// A week begins on Sunday and is known by its Monday: saves hold these dates.
platform::DateTime GetFlooredTime_Week(platform::DateTime time);
platform::DateTime GetFlooredGameTime_Week();
double GetFlooredDiffWeeks(platform::DateTime target);  // in days: 7 for the week before
platform::DateTime GetFlooredTime_Month(platform::DateTime time);
platform::DateTime GetFlooredGameTime_Month();
int GetGameTimeOfWeek();  // the week of the year; the first one has the 1st of January

// --- How long until a time, or since it. Parts of what lies on the other side of now are 0.

struct DaysHoursMinutes {
  int days = 0, hours = 0, minutes = 0;
  bool operator==(const DaysHoursMinutes&) const = default;
};
DaysHoursMinutes GetCompareTimeTuple(std::int64_t ticks);            // all 0 for 0
std::pair<int, int> GetCompareTime(platform::DateTime time);         // days, hours
std::pair<int, int> GetCompareTimeMinutes(platform::DateTime time);  // hours, minutes
int GetCompareTimeSeconds(platform::DateTime time);
double GetCompareTimeTotalSeconds(platform::DateTime time);
std::pair<int, int> GetCompareBeforeTime(platform::DateTime time);
std::pair<int, int> GetCompareBeforeTimeMinutes(platform::DateTime time);
int GetCompareBeforeTimeSeconds(platform::DateTime time);
std::int64_t GetCompareBeforeTimeTotalSeconds(platform::DateTime time);

// --- Dates that content holds as numbers. What is no date raises.

platform::DateTime GetDateParse(std::string_view text);  // "20240131"
platform::DateTime GetDateParse(int number);
// Both days count, the last one only at its very beginning. Numbers like 240131.
bool CheckIsOnPeriod(platform::DateTime time, int start, int end);
bool CheckIsOnPeriod(int start, int end);
bool CheckIsOnPeriod(const std::vector<int>& period);

// --- Countdowns; with platform/stream/timing.h

// seconds, seconds - 1, ... 0: the first at once, then one every second.
platform::Stream<double> createCountDownObservable(double seconds);
platform::Stream<double> createCountDownObservable_Unscaled(double seconds);
// 0, 1, 2, ...: one every period, so many as fit into the duration, at its end.
platform::Stream<int> createCountDownObservable(double period, double duration);

}  // namespace Vestra::AppUtils
