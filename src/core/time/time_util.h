#pragma once

#include <vector>

#include "platform/loop/time.h"
#include "platform/stream/stream.h"

namespace Vestra {

// The merge game's clock: the local time of the device.
namespace TimeUtil {

inline platform::DateTime Now() { return platform::DateTime::Now(); }

// One tick a second for the whole program, however many listen.
platform::SignalStream IntervalDay();         // a new day has begun
platform::SignalStream IntervalHour();        // a new hour has begun
platform::SignalStream IntervalRemainTime();  // at once, then every second

// CountTime, CountTime - 1, ... 1: the first at once, then one every second. It ends where 0 would come.
platform::Stream<int> CountDown(int CountTime, bool ignoreTimeScale = false);

platform::DateTime Midnight(platform::DateTime date, int addDays = 0);
platform::DateTime MidnightFromToday(int addDays = 0);

std::string ToDayTimeString(platform::TimeSpan time);  // what is left, never 0: "1h 5m", "1s"
std::string ToTimeString(platform::TimeSpan time);     // "26h 03m 04s", "01h 00m 05s", "03m"

// Both ends belong to a span of time.
bool IsInside(platform::DateTime date, platform::DateTime min, platform::DateTime max);
bool IsCollapsed(platform::DateTime aStart, platform::DateTime aEnd, platform::DateTime bStart,
                 platform::DateTime bEnd);
bool IsCollapsedAny(platform::DateTime start, platform::DateTime end,
                    const std::vector<platform::DateTime>& startList,
                    const std::vector<platform::DateTime>& endList);

platform::DateTime ParseIntToDateTime(int date);  // 20240131; the year 1 when there is no such day

std::int64_t GetEpochTimestamp();
std::int64_t ToEpochSeconds(platform::DateTime timestamp);  // rounded down, whatever its kind
platform::DateTime FromEpochSeconds(std::int64_t totalSeconds);

}  // namespace TimeUtil

// A stopwatch for developers.
namespace TimeUtils {
void Init();
void StartMeasure(const std::string& name, const std::string& message);
std::int64_t EndMeasure();  // milliseconds
void EndMeasure(const std::string& name, const std::string& message);
}  // namespace TimeUtils

// Unix times and local ones.
namespace DateTimeAssistant {
platform::DateTime UnixTimeToDateTime(std::int64_t unixtime);  // milliseconds, to local time
std::int64_t ToUnixTime(platform::DateTime date);              // seconds, halves to even
std::int64_t ToUnixTimeMilliseconds(platform::DateTime date);
platform::DateTime GetNextWholeHour(platform::DateTime d);
platform::DateTime GetNextWholeMinute(platform::DateTime d);
}  // namespace DateTimeAssistant

}  // namespace Vestra

namespace Ostrel::DateTimeExt {
// Since 1970 in the same time zone.
std::int64_t MillisecondsFromEpoch(platform::DateTime dateTime);
platform::DateTime DateTimeFromMilliseconds(std::int64_t msec, platform::DateKind kind);
}  // namespace Ostrel::DateTimeExt
