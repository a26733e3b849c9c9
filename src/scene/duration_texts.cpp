/*
 * Builds duration texts in two ways. The worded ones split an amount by floating remainders and
 * let Pieces join the localized parts; the clock-like ones cut to whole seconds first and fill a
 * fixed pattern. Large amounts are handed on: GetTwoDuration_Sec gives an hour or more to
 * GetTwoDuration_Min, which also serves GetDuration_Min below one day.
 */
#include "scene/duration_texts.h"

#include <cmath>

#include "platform/content/terms.h"
#include "scene/localized_text.h"

namespace Vestra::AppUtils {

namespace {

constexpr double minutesPerDay = 1440;

// Pieces with a blank between them; what has no text is left out. Each is turned round already where one
// reads from the right, so the first stands last there.
class Pieces {
 public:
  Pieces& Add(std::string_view key, double amount) {
    const std::string piece = I2Format(key, static_cast<std::int64_t>(amount));
    const std::string blank = piece.empty() || text_.empty() ? "" : " ";
    // Units are added from the largest down. Where one reads from the right, each new piece goes
    // in front, so hours stand before days in the string.
    text_ = platform::Terms::IsRightToLeft() ? piece + blank + text_ : text_ + blank + piece;
    return *this;
  }
  // Below 1 the cast in Add would show a 0, so 0.9 is left out just like 0.
  Pieces& AddIfAny(std::string_view key, double amount) { return amount >= 1 ? Add(key, amount) : *this; }
  // Moves the text out, so a Pieces can be read only once; the functions below use it as a
  // temporary.
  operator std::string() { return std::move(text_); }

 private:
  std::string text_;
};

constexpr std::string_view days = "DurationInfo_Days", hours = "DurationInfo_Hours",
                           minutes = "DurationInfo_Minutes", seconds = "DurationInfo_Seconds";

// 1500 minutes are 25 hours, which leaves 1 beside the day.
double HoursOfDay(double inMinutes) { return std::fmod(inMinutes / 60, 24); }
double Within60(double amount) { return std::fmod(amount, 60); }

}  // namespace

std::string GetDuration_Min(double m) {
  if (m >= minutesPerDay) {
    return Pieces()
        .Add(days, m / minutesPerDay)
        .AddIfAny(hours, HoursOfDay(m))
        .AddIfAny(minutes, Within60(m));
  }
  return GetTwoDuration_Min(m);
}

std::string GetTwoDuration_Min(double m) {
  // The second unit is always hours: 1445 minutes give one day alone, while GetDuration_Min adds
  // the 5 minutes.
  if (m >= minutesPerDay) return Pieces().Add(days, m / minutesPerDay).AddIfAny(hours, HoursOfDay(m));
  if (m >= 60) return Pieces().Add(hours, HoursOfDay(m)).AddIfAny(minutes, Within60(m));
  return Pieces().Add(minutes, Within60(m));
}

std::string GetOneDuration_Min(double m) {
  if (m >= minutesPerDay) return Pieces().Add(days, m / minutesPerDay);
  if (m >= 60) return Pieces().Add(hours, HoursOfDay(m));
  return Pieces().Add(minutes, Within60(m));
}

std::string GetTwoDuration_Sec(double s) {
  const double m = s / 60;
  // From an hour on the seconds are dropped: 3725 seconds become 1 hour and 2 minutes.
  if (m >= 60) return GetTwoDuration_Min(m);
  return Pieces().AddIfAny(minutes, m).AddIfAny(seconds, Within60(s));
}

// Whole minutes are lost: 125 seconds give 5. Add also writes a 0, so this text keeps its unit.
std::string GetDuration_Sec(double s) { return Pieces().Add(seconds, Within60(s)); }

std::string GetSimpleDuration_Sec(double s) {
  const auto whole = static_cast<std::int64_t>(s);
  // Hours do not wrap at 24, and the leading number is not padded.
  if (whole >= 3600) return platform::Fill("{0}:{1:D2}:{2:D2}", whole / 3600, whole / 60 % 60, whole % 60);
  if (whole >= 60) return platform::Fill("{0}:{1:D2}", whole / 60, whole % 60);
  return std::to_string(whole);
}

std::string GetTimeStringFromSecond(double s) {
  const auto whole = static_cast<std::int64_t>(s);
  if (whole >= 3600) return platform::Fill("{0:D2}:{1:D2}:{2:D2}", whole / 3600, whole / 60 % 60, whole % 60);
  return platform::Fill("{0:D2}:{1:D2}", whole / 60, whole % 60);
}
// Ten million ticks make one second.
std::string GetTimeString(std::int64_t ticks) { return GetTimeStringFromSecond(ticks / 1e7); }

}  // namespace Vestra::AppUtils
