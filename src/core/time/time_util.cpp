/*
 * Gives the game its time signals, its texts for spans and its conversions to and from Unix time,
 * along with a simple stopwatch. The signals for days and hours look at the clock each second and
 * compare with the last look; they are made on first use and kept for good. The conversions differ
 * in unit, in rounding and in whether they convert a local time or only read it as UTC, so they
 * cannot be exchanged freely.
 */
#include "core/time/time_util.h"

#include <cmath>
#include <map>

#include "platform/object/places.h"
#include "platform/stream/timing.h"
#include "scene/duration_texts.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr DateTime Epoch(621'355'968'000'000'000, DateKind::Utc);  // the beginning of 1970

// By the clock, which shows one hour twice when summer time ends.
DateTime Cut(DateTime time, std::int64_t ticks) { return time - TimeSpan(time.Ticks() % ticks); }
DateTime WholeHour(DateTime time) { return Cut(time, TimeSpan::Hours(1).Ticks()); }

// Speaks when it differs from what it was a second before; also when the game has slept for a week.
SignalStream& WhenChanged(DateTime (*part)()) {
  // The last value sits behind a pointer because the lambda is not mutable and could not change a
  // captured copy.
  return *MakeForGood([part] {
    return new SignalStream(
        Every(1, 1)
            .Signal()
            .Filter([part, last = New<platform::internal::Shared<DateTime>>(part())](Nothing) {
              // The new value is stored at every look, so one change speaks once: 11:00:00 after
              // 10:59:59 does, 11:00:01 does not.
              const DateTime now = part();
              return std::exchange(last->value, now) != now;
            })
            .Shared());
  });
}

}  // namespace

SignalStream TimeUtil::IntervalDay() {
  // The static reference makes the stream at the first call; later callers get the same one.
  static const SignalStream& days = WhenChanged([] { return TimeUtil::Now().Date(); });
  return days;
}

SignalStream TimeUtil::IntervalHour() {
  static const SignalStream& hours = WhenChanged([] { return WholeHour(TimeUtil::Now()); });
  return hours;
}

SignalStream TimeUtil::IntervalRemainTime() {
  static const SignalStream& ticks =
      *MakeForGood([] { return new SignalStream(Every(1, 0).Signal().Shared()); });
  // A new listener gets a signal at once instead of waiting for the next shared tick.
  return ticks.StartWith(Nothing());
}

Stream<int> TimeUtil::CountDown(int CountTime, bool ignoreTimeScale) {
  return Every(1, 0, ignoreTimeScale ? Clock::Unscaled : Clock::Game)
      .Map([CountTime](int passed) { return CountTime - passed; })
      .While([](int left) { return left > 0; });
}

DateTime TimeUtil::Midnight(DateTime date, int addDays) {
  // The result carries no kind, whatever that of the date was; a negative addDays goes back.
  return date.Date().OfKind(DateKind::Unspecified).AddDays(addDays);
}
DateTime TimeUtil::MidnightFromToday(int addDays) { return Midnight(Now(), addDays); }

std::string TimeUtil::ToDayTimeString(TimeSpan time) {
  // From a minute on, the seconds left over are dropped: 1:59 counts as 1 minute.
  const auto minutes = static_cast<std::int64_t>(time.TotalMinutes());
  if (minutes >= 1) return AppUtils::GetTwoDuration_Min(static_cast<double>(minutes));
  // The last second of a minute counts as the full minute.
  const auto seconds = static_cast<std::int64_t>(time.TotalSeconds()) + 1;
  // 59.2 seconds give 59 + 1 = 60 and so a minute, 58.9 give 59, and a span of zero still shows 1
  // second.
  return seconds == 60 ? AppUtils::GetTwoDuration_Min(1)
                       : AppUtils::GetDuration_Sec(static_cast<double>(seconds));
}

std::string TimeUtil::ToTimeString(TimeSpan time) {
  if (time <= TimeSpan()) return "00s";
  // The hours are the total and not the part of a day, so two days show as 48h.
  const int hours = static_cast<int>(time.TotalHours()), minutes = time.MinutesPart(),
            seconds = time.SecondsPart();
  // Zeros at the end are left out below a day: 2:00:00 is "02h". With hours and seconds the
  // minutes must stay, as in "01h 00m 05s", and from 24 hours on all three are written.
  if (hours >= 24 || (hours > 0 && seconds > 0))
    return Fill("{0:D2}h {1:D2}m {2:D2}s", hours, minutes, seconds);
  if (hours > 0) return minutes > 0 ? Fill("{0:D2}h {1:D2}m", hours, minutes) : Fill("{0:D2}h", hours);
  if (minutes > 0) return seconds > 0 ? Fill("{0:D2}m {1:D2}s", minutes, seconds) : Fill("{0:D2}m", minutes);
  return Fill("{0:D2}s", seconds);
}

// Both ends belong to the range.
bool TimeUtil::IsInside(DateTime date, DateTime min, DateTime max) { return min <= date && date <= max; }

// Ranges that touch in a single moment count as overlapping. Each start must not lie after its
// end.
bool TimeUtil::IsCollapsed(DateTime aStart, DateTime aEnd, DateTime bStart, DateTime bEnd) {
  // The last two tests are for a range that surrounds the first: 8 to 12 has neither end inside 9
  // to 10, but 9 lies inside 8 to 12.
  return IsInside(bStart, aStart, aEnd) || IsInside(bEnd, aStart, aEnd) || IsInside(aStart, bStart, bEnd) ||
         IsInside(aEnd, bStart, bEnd);
}

bool TimeUtil::IsCollapsedAny(DateTime start, DateTime end, const std::vector<DateTime>& startList,
                              const std::vector<DateTime>& endList) {
  // Starts and ends belong together by index; what one list has beyond the other is passed over.
  for (std::size_t i = 0; i < startList.size() && i < endList.size(); ++i) {
    if (IsCollapsed(start, end, startList[i], endList[i])) return true;
  }
  return false;
}

DateTime TimeUtil::ParseIntToDateTime(int date) {
  // 20260314 gives 2026, 3 and 14.
  const int year = date / 10000, month = date / 100 % 100, day = date % 100;
  // What is no date, such as a 30th of February or a year below 1000, gives the default DateTime
  // and raises nothing.
  const bool isDate = year >= 1000 && DateTime::Exists(year, month, day);
  return isDate ? DateTime(year, month, day) : DateTime();
}

std::int64_t TimeUtil::GetEpochTimestamp() { return ToEpochSeconds(DateTime::UtcNow()); }
std::int64_t TimeUtil::ToEpochSeconds(DateTime timestamp) {
  // Rounds down also before 1970, where half a second earlier is -1. The clock reading is taken as
  // UTC, whatever its kind.
  return static_cast<std::int64_t>(std::floor((timestamp.OfKind(DateKind::Utc) - Epoch).TotalSeconds()));
}
DateTime TimeUtil::FromEpochSeconds(std::int64_t totalSeconds) {
  return Epoch + TimeSpan(totalSeconds * TimeSpan::ticksPerSecond);
}

namespace {

// There is one start and one stop for the whole program, so a measurement begun while another runs
// takes its place. Only the maps are kept by name.
struct Stopwatch {
  double started = 0, stopped = 0;
  bool isRunning = false;
  std::string measureName;
  std::map<std::string, DateTime> dictTime;
  std::map<std::string, std::string> dictMessage;
} stopwatch;

}  // namespace

// The assignments run from right to left. The name and the maps stay as they are.
void TimeUtils::Init() { stopwatch.isRunning = stopwatch.started = stopwatch.stopped = 0; }

void TimeUtils::StartMeasure(const std::string& name, const std::string& message) {
  stopwatch.measureName = name;
  stopwatch.dictTime[name] = DateTime::Now();
  stopwatch.dictMessage[name] = message;
  stopwatch.started = RealTime();
  stopwatch.isRunning = true;
}

std::int64_t TimeUtils::EndMeasure() {
  // Only the first call after a start stops the watch; further calls give the same milliseconds
  // again.
  if (std::exchange(stopwatch.isRunning, false)) stopwatch.stopped = RealTime();
  return static_cast<std::int64_t>((stopwatch.stopped - stopwatch.started) * 1000);
}

// Forgets the entries of that name; the watch itself runs on.
void TimeUtils::EndMeasure(const std::string& name, const std::string&) {
  stopwatch.dictTime.erase(name);
  stopwatch.dictMessage.erase(name);
}

DateTime DateTimeAssistant::UnixTimeToDateTime(std::int64_t unixtime) {
  // Takes milliseconds, of 10'000 ticks each, so the way back is ToUnixTimeMilliseconds and not
  // ToUnixTime, which gives seconds.
  return (Epoch + TimeSpan(unixtime * 10'000)).ToLocal();
}
std::int64_t DateTimeAssistant::ToUnixTime(DateTime date) {
  // Converts a local time to UTC first and rounds to the nearest second: 10.7 gives 11, where
  // ToEpochSeconds gives 10.
  return std::llrint((date.ToUtc() - Epoch).TotalSeconds());
}
std::int64_t DateTimeAssistant::ToUnixTimeMilliseconds(DateTime date) {
  return std::llrint((date.ToUtc() - Epoch).TotalMilliseconds());
}

// The result is later than d even on the full hour: 14:00 gives 15:00.
DateTime DateTimeAssistant::GetNextWholeHour(DateTime d) { return WholeHour(d) + TimeSpan::Hours(1); }
DateTime DateTimeAssistant::GetNextWholeMinute(DateTime d) {
  return Cut(d, TimeSpan::Minutes(1).Ticks()) + TimeSpan::Minutes(1);
}

}  // namespace Vestra

namespace Ostrel {

using namespace platform;

std::int64_t DateTimeExt::MillisecondsFromEpoch(DateTime dateTime) {
  // No conversion from local time: the clock reading itself is counted, and parts of a millisecond
  // are dropped.
  return (dateTime.OfKind(DateKind::Utc) - Vestra::Epoch).Ticks() / 10'000;
}
DateTime DateTimeExt::DateTimeFromMilliseconds(std::int64_t msec, DateKind kind) {
  // The kind is only put on at the end and does not move the reading, so MillisecondsFromEpoch
  // gives msec back for each kind.
  return (Vestra::Epoch + TimeSpan(msec * 10'000)).OfKind(kind);
}

}  // namespace Ostrel
