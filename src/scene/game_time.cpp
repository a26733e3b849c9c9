/*
 * Answers questions about game time from one clock, GetGameTime, so that the offset set on
 * SceneGame moves days, weeks, remaining times and periods together. Until and Since measure
 * against that clock, and Clamped keeps parts of a span from going below zero. Dates from content
 * are checked for their digits before they are taken apart. The countdown streams run on the
 * clocks of the loop instead and do not follow the offset.
 */
#include "scene/game_time.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "platform/stream/timing.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"

namespace Vestra::AppUtils {

using namespace platform;

DateTime GetGameTime() {
  const DateTime now = DateTime::Now();
  // The offset lives on SceneGame, so without one the time of the device holds as it is.
  if (!SceneGame::Exist()) return now;
  const SceneGame& root = *SceneGame::Instance();
  if (!root.test_dateTime_enabled) return now;
  return now + TimeSpan::Hours(root.test_deltaTimeHour) + TimeSpan::Minutes(root.test_deltaTimeMinute);
}

DateTime GetGameTimeAddedSecond(double seconds) { return GetGameTime() + TimeSpan::Seconds(seconds); }
DateTime GetGameTimeAddedHourMinute(std::pair<double, double> time) {
  return GetGameTime() + TimeSpan::Hours(time.first) + TimeSpan::Minutes(time.second);
}
DateTime GetGameTimeAddedDayHour(std::pair<double, double> time) {
  return GetGameTime() + TimeSpan::Days(time.first) + TimeSpan::Hours(time.second);
}

// The minutes since the year 1 are a little over a billion in our time and fit an int; the seconds
// would not, so the cast comes after the division.
int GetServerTimeMin() { return static_cast<int>(GetServerTimeSec() / 60); }
std::int64_t GetServerTimeSec() { return GetGameTime().Ticks() / TimeSpan::ticksPerSecond; }
// 10,000 ticks make one millisecond.
std::int64_t GetServerTimeMs() { return GetGameTime().Ticks() / 10'000; }
int SecToMin(int seconds) { return seconds / 60; }
bool IsBiggerThanGameTime(DateTime time) { return GetGameTime() < time; }

DateTime GetFlooredTime_Day(DateTime time) { return time.Date(); }
DateTime GetFlooredGameTime_Day() { return GetFlooredTime_Day(GetGameTime()); }
// Nine hours ahead of UTC, this gives 09:00 of the current day rather than midnight.
DateTime GetFlooredGameTime_Day_LocalTime() { return GetFlooredGameTime_Day() + DateTime::Now().Offset(); }
// Both sides are midnights, so the hour does not matter: 23:59 of yesterday is already 1 day away.
double GetFlooredDiffDays(DateTime target) {
  return (GetFlooredGameTime_Day() - GetFlooredTime_Day(target)).TotalDays();
}

DateTime GetFlooredTime_Week(DateTime time) {
  if (time == DateTime()) return time;
  // Sunday is day 0 and moves forward by one to its Monday; Wednesday, day 3, moves back by two,
  // and Saturday, day 6, by five.
  return time.Date().AddDays(1 - time.DayOfWeek());
}
DateTime GetFlooredGameTime_Week() { return GetFlooredTime_Week(GetGameTime()); }
double GetFlooredDiffWeeks(DateTime target) {
  return (GetFlooredGameTime_Week() - GetFlooredTime_Week(target)).TotalDays();
}

// The 17th moves back by 16 days to the 1st.
DateTime GetFlooredTime_Month(DateTime time) { return time.Date().AddDays(1 - time.Day()); }
DateTime GetFlooredGameTime_Month() { return GetFlooredTime_Month(GetGameTime()); }

int GetGameTimeOfWeek() {
  const DateTime now = GetGameTime();
  const int daysBeforeIt = DateTime(now.Year(), 1, 1).DayOfWeek();
  // The days of the first week that lie before the 1st of January are counted in. If that is a
  // Wednesday (3), Saturday the 4th gives (3 + 3) / 7 + 1 = 1, and Sunday the 5th gives (4 + 3) /
  // 7 + 1 = 2.
  return (now.DayOfYear() - 1 + daysBeforeIt) / 7 + 1;
}

namespace {

TimeSpan Until(DateTime time) { return time - GetGameTime(); }
TimeSpan Since(DateTime time) { return GetGameTime() - time; }
TimeSpan Clamped(TimeSpan span) { return std::max(span, TimeSpan()); }

std::pair<int, int> DaysAndHours(TimeSpan span) { return {span.DaysPart(), Clamped(span).HoursPart()}; }
// Hours do not wrap into days and keep their sign, while the minutes are clamped: 26 hours and 10
// minutes give 26 and 10, the same span below zero gives -26 and 0.
std::pair<int, int> HoursAndMinutes(TimeSpan span) {
  return {static_cast<int>(span.TotalHours()), Clamped(span).MinutesPart()};
}

}  // namespace

DaysHoursMinutes GetCompareTimeTuple(std::int64_t ticks) {
  if (ticks == 0) return {};
  const TimeSpan left = Until(DateTime::FromNumber(ticks));
  return {left.DaysPart(), Clamped(left).HoursPart(), Clamped(left).MinutesPart()};
}
std::pair<int, int> GetCompareTime(DateTime time) { return DaysAndHours(Until(time)); }
std::pair<int, int> GetCompareTimeMinutes(DateTime time) { return HoursAndMinutes(Until(time)); }
// Only the seconds within the minute: 65 seconds left give 5 here and 65 from
// GetCompareTimeTotalSeconds.
int GetCompareTimeSeconds(DateTime time) { return Clamped(Until(time)).SecondsPart(); }
double GetCompareTimeTotalSeconds(DateTime time) { return Clamped(Until(time)).TotalSeconds(); }
std::pair<int, int> GetCompareBeforeTime(DateTime time) { return DaysAndHours(Since(time)); }
std::pair<int, int> GetCompareBeforeTimeMinutes(DateTime time) { return HoursAndMinutes(Since(time)); }
int GetCompareBeforeTimeSeconds(DateTime time) { return Clamped(Since(time)).SecondsPart(); }
std::int64_t GetCompareBeforeTimeTotalSeconds(DateTime time) {
  // Not clamped, so a time still to come gives a negative number.
  return Since(time).Ticks() / TimeSpan::ticksPerSecond;
}

namespace {

// A minus sign is no digit either, so negative numbers raise as well.
void CheckDigits(std::string_view text, std::size_t count) {
  if (text.size() == count && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; })) return;
  Raise("\"{}\" is no date of {} digits", text, count);
}

// 240131 is the 31st of January 2024.
DateTime ShortDate(int number) {
  const std::string text = std::to_string(number);
  CheckDigits(text, 6);
  const int year = number / 10000;
  // Two digits of the year are split at 30: 290101 lies in 2029, 300101 in 1930.
  return DateTime(year + (year < 30 ? 2000 : 1900), number / 100 % 100, number % 100);
}

}  // namespace

DateTime GetDateParse(std::string_view text) {
  CheckDigits(text, 8);
  const int number = std::stoi(std::string(text));
  // 20240131 gives 2024, then 202401 % 100 = 1 and at last 31.
  return DateTime(number / 10000, number / 100 % 100, number % 100);
}
DateTime GetDateParse(int number) { return GetDateParse(std::to_string(number)); }

bool CheckIsOnPeriod(DateTime time, int start, int end) {
  return ShortDate(start) <= time && ShortDate(end) >= time;
}
bool CheckIsOnPeriod(int start, int end) { return CheckIsOnPeriod(GetGameTime(), start, end); }
bool CheckIsOnPeriod(const std::vector<int>& period) {
  // A list with fewer than two numbers is no period and gives false; what follows the second is
  // not read.
  return period.size() >= 2 && CheckIsOnPeriod(period[0], period[1]);
}

namespace {

// A negative time is reported and then treated as 0, so the streams below never count from less
// than that.
double AtLeastZero(double seconds) {
  if (seconds >= 0) return seconds;
  Error("Timer contains less than 0 value!");
  return 0;
}

// Offers may be meant to last for ever.
int Ticks(double count) { return static_cast<int>(std::min(count, 2e9)); }

Stream<double> CountDown(double seconds, Clock clock) {
  seconds = AtLeastZero(seconds);
  // Both ends are sent, hence the extra one: 3 seconds give the four values 3, 2, 1, 0. A fraction
  // stays in each value: 2.5 gives 2.5, 1.5, 0.5.
  return Every(1, 0, clock).Take(Ticks(seconds) + 1).Map([seconds](int passed) { return seconds - passed; });
}

}  // namespace

Stream<double> createCountDownObservable(double seconds) { return CountDown(seconds, Clock::Game); }
Stream<double> createCountDownObservable_Unscaled(double seconds) {
  return CountDown(seconds, Clock::Unscaled);
}

Stream<int> createCountDownObservable(double period, double duration) {
  period = AtLeastZero(period);
  // Has to come before the division by the period; the stream then ends without a value.
  if (period == 0) return Empty<int>();
  const int count = Ticks(duration / period);
  return Every(static_cast<float>(period), static_cast<float>(duration - count)).Take(count);
}

}  // namespace Vestra::AppUtils
