#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// A length of time in ticks of 100 nanoseconds.
class TimeSpan {
 public:
  static constexpr std::int64_t ticksPerSecond = 10'000'000;

  constexpr TimeSpan() = default;
  explicit constexpr TimeSpan(std::int64_t ticks) : ticks_(ticks) {}
  static constexpr TimeSpan Milliseconds(double count) { return FromSeconds(count / 1000); }
  static constexpr TimeSpan Seconds(double count) { return FromSeconds(count); }
  static constexpr TimeSpan Minutes(double count) { return FromSeconds(count * 60); }
  static constexpr TimeSpan Hours(double count) { return FromSeconds(count * 3600); }
  static constexpr TimeSpan Days(double count) { return FromSeconds(count * 86400); }

  constexpr std::int64_t Ticks() const { return ticks_; }
  constexpr double TotalMilliseconds() const { return ticks_ / 1e4; }
  constexpr double TotalSeconds() const { return ticks_ / 1e7; }
  constexpr double TotalMinutes() const { return ticks_ / 6e8; }
  constexpr double TotalHours() const { return ticks_ / 3.6e10; }
  constexpr double TotalDays() const { return ticks_ / 8.64e11; }

  // The parts of a clock, each cut toward zero: of a negative span they are negative.
  constexpr int DaysPart() const { return static_cast<int>(ticks_ / (86400 * ticksPerSecond)); }
  constexpr int HoursPart() const { return static_cast<int>(ticks_ / (3600 * ticksPerSecond) % 24); }
  constexpr int MinutesPart() const { return static_cast<int>(ticks_ / (60 * ticksPerSecond) % 60); }
  constexpr int SecondsPart() const { return static_cast<int>(ticks_ / ticksPerSecond % 60); }
  constexpr int MillisecondsPart() const { return static_cast<int>(ticks_ / 10'000 % 1000); }

  constexpr auto operator<=>(const TimeSpan&) const = default;
  constexpr TimeSpan operator-() const { return TimeSpan(-ticks_); }
  constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(ticks_ + other.ticks_); }
  constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(ticks_ - other.ticks_); }
  constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
  constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

 private:
  static constexpr TimeSpan FromSeconds(double seconds) {
    // Beyond what ticks can count: as long as can be.
    if (seconds >= 9.2e11) return TimeSpan(INT64_MAX);
    if (seconds <= -9.2e11) return TimeSpan(INT64_MIN + 1);
    const double ticks = seconds * ticksPerSecond;
    return TimeSpan(static_cast<std::int64_t>(ticks + (ticks < 0 ? -0.5 : 0.5)));
  }

  std::int64_t ticks_ = 0;
};

enum class DateKind : std::uint8_t { Unspecified, Utc, Local };

// Local and UTC times are moments, which differ only in the clock that shows them: they compare, and their
// differences last, as they do in the world, whatever summer time or a journey does to the clocks. An
// unspecified time is one of the calendar, such as "the 24th at noon" or a midnight: it is a moment only on a
// clock, and is read on that of the moment with which it is compared. Ticks of 100 nanoseconds are counted
// from the beginning of year 1, which stands for "never" on every clock.
class DateTime {
 public:
  constexpr DateTime() = default;
  // So many ticks on the clock of its kind.
  explicit constexpr DateTime(std::int64_t ticks, DateKind kind = DateKind::Unspecified)
      : ticks_(kind == DateKind::Local ? MomentOf(ticks) : ticks), kind_(kind) {}
  // A date that does not exist raises.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           DateKind kind = DateKind::Unspecified);
  static bool Exists(int year, int month, int day);

  static DateTime Now();  // local time
  static DateTime UtcNow();
  static DateTime FromUnixSeconds(double seconds);  // in UTC

  // As its clock shows it.
  constexpr std::int64_t Ticks() const { return ticks_ + Offset().Ticks(); }
  constexpr DateKind Kind() const { return kind_; }
  // What its clock shows, on another one.
  constexpr DateTime OfKind(DateKind kind) const { return kind == kind_ ? *this : DateTime(Ticks(), kind); }
  // How far its clock is ahead of UTC at that time.
  constexpr TimeSpan Offset() const { return kind_ == DateKind::Local ? OffsetAt(ticks_) : TimeSpan(); }
  // An unspecified time counts as UTC when made local, and as local when made UTC.
  constexpr DateTime ToLocal() const { return Moment(ticks_, DateKind::Local); }
  constexpr DateTime ToUtc() const {
    return Moment(kind_ == DateKind::Unspecified ? MomentOf(ticks_) : ticks_, DateKind::Utc);
  }
  double ToUnixSeconds() const;  // converted to UTC first

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return TimeOfDay().HoursPart(); }
  int Minute() const { return TimeOfDay().MinutesPart(); }
  int Second() const { return TimeOfDay().SecondsPart(); }
  int DayOfWeek() const;  // Sunday is 0
  int DayOfYear() const;
  // The day's beginning. That of a local time is one of the calendar: a day after it is the next midnight,
  // also when the day has 23 hours.
  constexpr DateTime Date() const {
    const std::int64_t ticks = Ticks();
    return DateTime(ticks - ticks % ticksPerDay, kind_ == DateKind::Utc ? kind_ : DateKind::Unspecified);
  }
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(Ticks() % ticksPerDay); }

  DateTime AddDays(double days) const { return *this + TimeSpan::Days(days); }  // of 24 hours
  DateTime AddMonths(int months) const;  // the last day of the month where the day does not exist
  friend constexpr DateTime operator+(DateTime time, TimeSpan span) {
    return Moment(time.ticks_ + span.Ticks(), time.kind_);
  }
  friend constexpr DateTime operator-(DateTime time, TimeSpan span) { return time + -span; }
  friend constexpr TimeSpan operator-(DateTime a, DateTime b) {
    return TimeSpan(a.TicksBeside(b) - b.TicksBeside(a));
  }
  friend constexpr bool operator==(DateTime a, DateTime b) { return a.TicksBeside(b) == b.TicksBeside(a); }
  friend constexpr auto operator<=>(DateTime a, DateTime b) { return a.TicksBeside(b) <=> b.TicksBeside(a); }

  // "2024-01-31T12:00:00", with up to 7 digits of a second; then "Z" in UTC, the offset for local times, or
  // nothing.
  void Spell(std::string& text) const;
  bool Unspell(std::string_view text);
  // For what holds times as numbers: ticks, with the kind in the two upper bits. Those of a moment are in
  // UTC.
  constexpr std::int64_t ToNumber() const {
    return ticks_ ? ticks_ | static_cast<std::int64_t>(kind_) << kindBits : 0;
  }
  static constexpr DateTime FromNumber(std::int64_t number) {
    constexpr DateKind kinds[] = {DateKind::Unspecified, DateKind::Utc, DateKind::Local, DateKind::Local};
    return Moment(number & ((std::int64_t{1} << kindBits) - 1),
                  kinds[static_cast<std::uint64_t>(number) >> kindBits]);
  }

 private:
  static constexpr std::int64_t ticksPerDay = 86400 * TimeSpan::ticksPerSecond;
  static constexpr int kindBits = 62;

  static constexpr DateTime Moment(std::int64_t ticks, DateKind kind) {
    DateTime time;
    time.ticks_ = ticks;
    time.kind_ = kind;
    return time;
  }
  static TimeSpan OffsetAt(std::int64_t moment);          // of local time
  static std::int64_t MomentOf(std::int64_t localTicks);  // the first one at which local clocks show this
  constexpr std::int64_t TicksBeside(DateTime other) const {
    return kind_ == DateKind::Unspecified && other.kind_ == DateKind::Local ? MomentOf(ticks_) : ticks_;
  }

  std::int64_t ticks_ = 0;  // of a moment in UTC
  DateKind kind_ = DateKind::Unspecified;
};

// For people and logs: "1.02:03:04.5", the days and the parts of a second only where there are any.
std::string ToText(TimeSpan span);
std::string ToText(DateTime time);

// The player may travel while the game runs: to be called in each frame.
void NoticeTimeZone();

// Replaces the device's clock while it lives: it stands still until it is moved. For tests.
class HandDrivenClock {
 public:
  HandDrivenClock();
  ~HandDrivenClock() { Stop(); }
  HandDrivenClock(const HandDrivenClock&) = delete;
  HandDrivenClock& operator=(const HandDrivenClock&) = delete;

  void Set(DateTime time);  // local unless the kind says otherwise
  void Move(TimeSpan span);
  void TravelTo(const char* zone);  // "America/New_York", until the clock ends
  void Stop();
  static bool IsInUse();

 private:
  std::optional<std::string> home_;
};

}  // namespace platform
