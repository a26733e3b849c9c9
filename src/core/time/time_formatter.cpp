/*
 * Turns a time span into words or into the digits of a clock. For words the span is rounded up,
 * split into units and put together by Localization from a key for each unit; the running clock
 * passes spans of a day or more on to the words. The forms with a locKey make the time first and
 * then set it into the text of that key.
 */
#include "core/time/time_formatter.h"

#include "city/config/languages/localization.h"
#include "platform/object/places.h"

namespace Ostrel {

using namespace platform;

namespace {

// Days, hours, minutes, seconds: the first ones only where there are any.
struct ShownTime {
  int units[4];
};

// Carries from the smallest unit to the largest, so that one carry can set off the next: 23:59:30
// becomes 23 hours 60 minutes, then 24 hours, then 1 day. Another order would leave 60 minutes or
// 24 hours standing.
ShownTime Rounded(TimeSpan time) {
  int days = time.DaysPart(), hours = time.HoursPart(), minutes = time.MinutesPart(),
      seconds = time.SecondsPart();
  if (seconds >= 1 && (days != 0 || hours != 0)) {
    seconds = 0;
    ++minutes;
  }
  // From a day on, minutes are not shown, and a single one makes the hour full: 1 day 3:20 is 1
  // day 4 hours.
  if (minutes >= 60 || (days != 0 && minutes >= 1)) {
    minutes = 0;
    ++hours;
  }
  if (hours > 23) {
    hours = 0;
    ++days;
  }
  return {{days, hours, minutes, seconds}};
}

// The rows stand in the order of StaticTimeFormat and the columns in that of ShownTime's units;
// both are used as indices.
constexpr std::string_view unitKeys[][4] = {
    {"#SHORT_TIMER_DAYS", "#SHORT_TIMER_HOURS", "#SHORT_TIMER_MINUTES", "#SHORT_TIMER_SECONDS"},
    {"#DAYS", "#HOURS", "#MINUTES", "#SECONDS"},
    {"#MIN_TIMER_DAYS", "#MIN_TIMER_HOURS", "#MIN_TIMER_MINUTES", "#MIN_TIMER_SECONDS"},
    {"#MINEST_TIMER_DAYS", "#MINEST_TIMER_HOURS", "#MINEST_TIMER_MINUTES", "#MINEST_TIMER_SECONDS"},
};

std::string InText(std::string time, std::string_view locKey) {
  return Localization::LocEx(locKey, JsonObject{{"time", std::move(time)}});
}

}  // namespace

std::string TimeFormatter::StaticTimeToString(TimeSpan time, StaticTimeFormat format) {
  const auto index = static_cast<std::size_t>(format);
  // A format outside the table falls back to NORMAL.
  const auto& keys = unitKeys[index < std::size(unitKeys) ? index : 1];
  const ShownTime shown = Rounded(time);
  const JsonObject parts;
  for (int unit = 0; unit < 4; ++unit) {
    // Units at zero are left out, but a span with nothing to show still gives "0 seconds".
    const bool isNothing = unit == 3 && parts.IsEmpty();
    if (shown.units[unit] >= 1 || isNothing) parts.Set(keys[unit], shown.units[unit]);
  }
  return Localization::LocEx("[time]", parts);  // in one look-up, which turns Arabic round as a whole
}

std::string TimeFormatter::StaticTimeToString(TimeSpan time, std::string_view locKey,
                                              StaticTimeFormat format) {
  return InText(StaticTimeToString(time, format), locKey);
}

std::string TimeFormatter::RunningTimeToString(TimeSpan time, RunningTimeFormat running,
                                               StaticTimeFormat format) {
  // Below this line the span is under a day, so HoursPart holds all of its hours.
  if (time.TotalDays() >= 1) return StaticTimeToString(time, format);
  const int hours = time.HoursPart(), minutes = time.MinutesPart(), seconds = time.SecondsPart();
  // MMSS, too, gets hours once there are any; otherwise 01:05:07 would read 05:07.
  if (running == RunningTimeFormat::HHMMSS || hours > 0) {
    return Fill("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);
  }
  return Fill("{0:00}:{1:00}", minutes, seconds);
}

std::string TimeFormatter::RunningTimeToString(TimeSpan time, std::string_view locKey,
                                               RunningTimeFormat running, StaticTimeFormat format) {
  return InText(RunningTimeToString(time, running, format), locKey);
}

std::string TimeFormatter::RunningTime2String(TimeSpan time, std::string_view sperator) {
  const int hours = time.HoursPart(), minutes = time.MinutesPart();
  // Cut, not rounded: 2 days 5:59 is still "02D 05H". The separator matters only here.
  if (time.DaysPart() > 0) return Fill("{0:00}D{1}{2:00}H", time.DaysPart(), sperator, hours);
  return hours > 0 ? Fill("{0:00}:{1:00}", hours, minutes)
                   : Fill("{0:00}:{1:00}", minutes, time.SecondsPart());
}

}  // namespace Ostrel
