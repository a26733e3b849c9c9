#include "platform/loop/time.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <ctime>

#include "platform/object/errors.h"

namespace platform {

namespace {

using namespace std::chrono;

constexpr std::int64_t unixEpochTicks = 621'355'968'000'000'000;
constexpr auto firstDay = sys_days(year(1) / 1 / 1);

constexpr std::int64_t notInUse = -1;
std::atomic<std::int64_t> handDriven = notInUse;  // ticks in UTC; read on all threads
std::atomic<int> looksAtZone;                     // what is known of offsets holds until the next one

sys_days DayOf(std::int64_t ticks) { return firstDay + days(ticks / (86400 * TimeSpan::ticksPerSecond)); }
year_month_day DateOf(std::int64_t ticks) { return year_month_day(DayOf(ticks)); }

std::int64_t UtcTicks() {
  if (const std::int64_t ticks = handDriven; ticks != notInUse) return ticks;
  const auto now = system_clock::now().time_since_epoch();
  return unixEpochTicks + duration_cast<nanoseconds>(now).count() / 100;
}

// Reads exactly so many digits.
bool TakeNumber(std::string_view& text, std::size_t digits, int& number) {
  if (text.size() < digits) return false;
  number = 0;
  for (std::size_t i = 0; i < digits; ++i) {
    if (text[i] < '0' || text[i] > '9') return false;
    number = number * 10 + (text[i] - '0');
  }
  text.remove_prefix(digits);
  return true;
}
bool Take(std::string_view& text, char letter) {
  if (text.empty() || text.front() != letter) return false;
  text.remove_prefix(1);
  return true;
}

}  // namespace

bool DateTime::Exists(int y, int m, int d) {
  return y >= 1 && y <= 9999 && m >= 1 && m <= 12 && d >= 1 && year_month_day(year(y), month(m), day(d)).ok();
}

DateTime::DateTime(int y, int m, int d, int hour, int minute, int second, DateKind kind) {
  if (!Exists(y, m, d) || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) {
    Raise("there is no date {}-{}-{} {}:{}:{}", y, m, d, hour, minute, second);
  }
  const std::int64_t wholeDays = (sys_days(year(y) / m / d) - firstDay).count();
  *this = DateTime((((wholeDays * 24 + hour) * 60 + minute) * 60 + second) * TimeSpan::ticksPerSecond, kind);
}

// The system takes 300 ns to find the offset of one moment, and comparing calendars asks for many, again and
// again. Clocks change only at whole quarters of an hour.
TimeSpan DateTime::OffsetAt(std::int64_t moment) {
  struct Known {
    std::int64_t quarter = -1;
    int look = 0;
    TimeSpan offset;
  };
  static thread_local std::array<Known, 61> known;

  if (moment <= 0) return {};
  const std::int64_t quarter = moment / (900 * TimeSpan::ticksPerSecond);
  Known& found = known[quarter % known.size()];
  if (const int look = looksAtZone; found.quarter != quarter || found.look != look) {
    const std::time_t seconds = (moment - unixEpochTicks) / TimeSpan::ticksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    found = {quarter, look, TimeSpan(local.tm_gmtoff * TimeSpan::ticksPerSecond)};
  }
  return found.offset;
}

// In the night in which summer time ends an hour is shown twice, and in that in which it begins one is left
// out: it counts on from the one before.
std::int64_t DateTime::MomentOf(std::int64_t localTicks) {
  if (localTicks <= 0) return localTicks;
  const auto moment = [localTicks](std::int64_t near) { return localTicks - OffsetAt(near).Ticks(); };
  const std::int64_t before = moment(localTicks - ticksPerDay), after = moment(localTicks + ticksPerDay);
  return moment(before) == before || moment(after) != after ? before : after;
}

DateTime DateTime::UtcNow() { return Moment(UtcTicks(), DateKind::Utc); }
DateTime DateTime::Now() { return Moment(UtcTicks(), DateKind::Local); }

DateTime DateTime::FromUnixSeconds(double seconds) {
  return DateTime(unixEpochTicks, DateKind::Utc) + TimeSpan::Seconds(seconds);
}
double DateTime::ToUnixSeconds() const { return (ToUtc().ticks_ - unixEpochTicks) / 1e7; }

int DateTime::Year() const { return static_cast<int>(DateOf(Ticks()).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(DateOf(Ticks()).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(DateOf(Ticks()).day())); }
int DateTime::DayOfWeek() const { return static_cast<int>(weekday(DayOf(Ticks())).c_encoding()); }
int DateTime::DayOfYear() const {
  return (DayOf(Ticks()) - sys_days(DateOf(Ticks()).year() / 1 / 1)).count() + 1;
}

DateTime DateTime::AddMonths(int count) const {
  const year_month_day date = DateOf(Ticks());
  const year_month target = date.year() / date.month() + months(count);
  const year_month_day last = target / std::chrono::last;
  const year_month_day moved = target / std::min(date.day(), last.day());
  return DateTime((sys_days(moved) - firstDay).count() * ticksPerDay + TimeOfDay().Ticks(), kind_);
}

namespace {

// Saves hold thousands of dates: no format is read for them.
// Exactly so many digits, with zeroes before them.
char* WriteDigits(char* at, int number, int digits) {
  unsigned rest = std::max(number, 0);  // a time before the first day has no digits of its own
  for (int place = digits; place-- > 0; rest /= 10) at[place] = static_cast<char>('0' + rest % 10);
  return at + digits;
}

}  // namespace

void DateTime::Spell(std::string& text) const {
  char spelled[sizeof("2000-01-01T00:00:00.0000000+00:00")];
  const year_month_day date = DateOf(Ticks());
  char* at = WriteDigits(spelled, static_cast<int>(date.year()), 4);
  const auto add = [&](char sign, int number, int digits = 2) {
    *at++ = sign;
    at = WriteDigits(at, number, digits);
  };
  add('-', static_cast<unsigned>(date.month()));
  add('-', static_cast<unsigned>(date.day()));
  add('T', Hour());
  add(':', Minute());
  add(':', Second());
  if (const int rest = static_cast<int>(ticks_ % TimeSpan::ticksPerSecond)) {
    add('.', rest, 7);
    while (at[-1] == '0') --at;
  }
  if (kind_ == DateKind::Utc) *at++ = 'Z';
  if (kind_ == DateKind::Local) {
    const int minutes = static_cast<int>(Offset().TotalMinutes());
    add(minutes < 0 ? '-' : '+', std::abs(minutes) / 60);
    add(':', std::abs(minutes) % 60);
  }
  text.append(spelled, at - spelled);
}

std::string ToText(DateTime time) {
  std::string text;
  time.Spell(text);
  return text;
}

std::string ToText(TimeSpan span) {
  std::string text = span < TimeSpan() ? "-" : "";
  if (const int days = std::abs(span.DaysPart())) text += Format("{}.", days);
  text += Format("{:02}:{:02}:{:02}", std::abs(span.HoursPart()), std::abs(span.MinutesPart()),
                 std::abs(span.SecondsPart()));
  if (const auto rest = std::abs(span.Ticks() % TimeSpan::ticksPerSecond)) {
    text += Format(".{:07}", rest);
    while (text.back() == '0') text.pop_back();
  }
  return text;
}

bool DateTime::Unspell(std::string_view text) {
  int year, month, day, hour = 0, minute = 0, second = 0;
  if (!TakeNumber(text, 4, year) || !Take(text, '-') || !TakeNumber(text, 2, month) || !Take(text, '-') ||
      !TakeNumber(text, 2, day)) {
    return false;
  }
  std::int64_t fraction = 0;
  if (Take(text, 'T') || Take(text, ' ')) {
    if (!TakeNumber(text, 2, hour) || !Take(text, ':') || !TakeNumber(text, 2, minute)) return false;
    if (Take(text, ':') && !TakeNumber(text, 2, second)) return false;
    if (Take(text, '.')) {
      std::int64_t unit = TimeSpan::ticksPerSecond / 10;
      if (text.empty()) return false;
      for (int digit; TakeNumber(text, 1, digit); unit /= 10) fraction += digit * unit;
    }
  }
  if (!Exists(year, month, day) || hour > 23 || minute > 59 || second > 59) return false;
  const DateTime read = DateTime(year, month, day, hour, minute, second) + TimeSpan(fraction);
  if (text.empty()) {
    *this = read;
    return true;
  }
  if (text == "Z") {
    *this = read.OfKind(DateKind::Utc);
    return true;
  }
  const bool behind = text.front() == '-';
  int offsetHours, offsetMinutes;
  if (!behind && text.front() != '+') return false;
  text.remove_prefix(1);
  if (!TakeNumber(text, 2, offsetHours) || !Take(text, ':') || !TakeNumber(text, 2, offsetMinutes) ||
      !text.empty()) {
    return false;
  }
  const TimeSpan offset = TimeSpan::Minutes(offsetHours * 60 + offsetMinutes);
  *this =
      read == DateTime() ? read : (behind ? read + offset : read - offset).OfKind(DateKind::Utc).ToLocal();
  return true;
}

void NoticeTimeZone() {
  tzset();
  ++looksAtZone;
}

bool HandDrivenClock::IsInUse() { return handDriven != notInUse; }

HandDrivenClock::HandDrivenClock() { handDriven = UtcTicks(); }
void HandDrivenClock::Set(DateTime time) { handDriven = time.ToUtc().Ticks(); }
void HandDrivenClock::Move(TimeSpan span) {
  if (IsInUse()) handDriven += span.Ticks();
}
void HandDrivenClock::TravelTo(const char* zone) {
  if (!home_) home_ = std::getenv("TZ") ? std::getenv("TZ") : "";
  zone && *zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
  NoticeTimeZone();
}
void HandDrivenClock::Stop() {
  handDriven = notInUse;
  if (home_) TravelTo(home_->c_str());
}

}  // namespace platform
