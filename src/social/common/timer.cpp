/*
 * Carries out the longer parts of the ranges, countdowns and day stamps. Random numbers all start
 * from RandomFloat, times are written out by GetDisplayString, and the day check keeps its stamps
 * as text in the device's preferences.
 */
#include "social/common/timer.h"

#include <charconv>

#include "core/helpers/debug.h"
#include "platform/files/key_value_file.h"
#include "platform/object/random.h"

namespace Vestra::Social {

using namespace platform;

// A share of exactly 1 is lowered to the largest float below it.
float RangeCommon::RandomFloat() { return std::min(RandomShare(), std::nextafter(1.0f, 0.0f)); }
int RangeCommon::RandomInt(int min, int max) {
  // Cutting off the fraction gives each number nearly the same chance: 1 to 3 draws from 1 to
  // 3.9999.
  const int number = static_cast<int>(Random(static_cast<float>(min), static_cast<float>(max) + 0.9999f));
  // With large numbers the float sum can round up past max, as 8388608 + 0.9999 does.
  if (number <= max) return number;
  Debug::LogError("Error in RandomInt()");
  return max;
}

std::string RangeF::ToString() const { return Format("RangeF: ({}, {})", Min, Max); }
std::string RangeI::ToString() const { return Format("RangeI: [{}, {}]", Min, Max); }
std::string RangeI::ToReadableString() const {
  return Min == Max ? std::to_string(Min) : Format("{}-{}", Min, Max);
}

void Timer::SetOriginalTime(float newLifetime) {
  m_originalTime = newLifetime;
  // With 8 seconds left, a new time of 5 cuts them to 5, but one of 20 leaves them at 8.
  m_timeLeft = std::min(m_timeLeft, newLifetime);
}

void Timer::Update(float deltaTime, bool clamp) {
  m_timeLeft -= deltaTime;
  // Each direction has its own bound: counting down stops at 0, counting back up at the original
  // time.
  if (clamp && deltaTime > 0) m_timeLeft = std::max(m_timeLeft, 0.0f);
  if (clamp && deltaTime < 0) m_timeLeft = std::min(m_timeLeft, m_originalTime);
}

std::string Timer::ToString() const { return Format("Timer: {}", m_timeLeft); }

std::string Timer::GetDisplayString(double totalSeconds, bool, int numberOfSignificantSections) {
  if (numberOfSignificantSections < 1 || numberOfSignificantSections > 3) {
    Debug::LogErrorFormat(
        "Timer.GetDisplayString() only handles 1-3 significant sections. You are asking for: {}",
        numberOfSignificantSections);
  }
  // Fractions are dropped, and hours run on past a day: 90000 seconds give "25:00:00".
  const auto seconds = static_cast<std::int64_t>(std::abs(totalSeconds));
  return Format("{:02}:{:02}:{:02}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

std::string Timer::GetEnergyCountDownString(double totalSeconds) {
  const std::string whole = GetDisplayString(totalSeconds, false);
  // Below an hour the text begins with "00:", and these three characters are cut off.
  return std::abs(totalSeconds) < 3600 ? whole.substr(3) : whole;
}

std::int64_t Date::ReadNumber(std::string_view key) {
  const std::string text = Preferences().GetText(key);
  std::int64_t number = 0;
  // Text that does not begin with a number leaves the 0, which stands for the first day of 1970.
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

bool Date::IsNextDay(std::string_view key) {
  if (IsTheSameDayWithUtc(ReadNumber(key))) return false;
  // Asking has an effect: today is stored before the answer, so a second call on the same day
  // gives false.
  UpdateNextDayTime(key);
  return true;
}

void Date::UpdateNextDayTime(std::string_view key) {
  Preferences().Set(key,
                    std::to_string(static_cast<std::int64_t>(DateTime::UtcNow().Date().ToUnixSeconds())));
  Preferences().Flush();
}

}  // namespace Vestra::Social
