/*
 * Offers random draws, ranges of numbers, a countdown and helpers for UTC stamps. A Timer does not
 * run by itself: its owner passes the elapsed seconds to Update and asks Done. If it was made from
 * a range, Reset draws a new length from it. The times in Date are static and thus shared by the
 * whole program, and they hold nothing useful until their setters have been called.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "platform/loop/time.h"

// Chance, ranges, countdowns and days, as the social features count them.
namespace Vestra::Social {

namespace RangeCommon {
float RandomFloat();  // from 0 to below 1
// A share of 0.25 between 2 and 6 gives 3.
inline float Random(float min, float max) { return (max - min) * RandomFloat() + min; }
inline float Random(float max) { return Random(0, max); }
// A chance of 1 always succeeds, because the draw stays below 1. One of 0.25 succeeds in about a
// quarter of the draws.
inline bool Chance(float chanceOfSuccess) { return chanceOfSuccess >= RandomFloat(); }
int RandomInt(int min, int max);  // both included
}  // namespace RangeCommon

// Nothing puts the bounds in order. Span and Random cope with Min above Max, but Contains and
// ClampF need Min to be the smaller one.
struct RangeF {
  float Min = 0, Max = 0;

  float Span() const { return std::abs(Max - Min); }
  float Midpoint() const { return GetValueAtPercentOfRange(0.5f); }
  float Random() const { return RangeCommon::Random(Min, Max); }
  // The percent is a share where 1 means the whole range, and it is not limited: in 10 to 20, 0.25
  // gives 12.5 and 1.5 gives 25.
  float GetValueAtPercentOfRange(float percent) const { return Min + (Max - Min) * percent; }
  // The reverse of the method above: 12.5 in 10 to 20 gives 0.25. The bounds must differ, as their
  // distance is the divisor.
  float GetPercentOfRangeAtValue(float value) const { return (value - Min) / Span(); }
  void ClampMinAt(float clamp) { Min = std::max(Min, clamp); }
  bool Contains(float f) const { return Min <= f && f <= Max; }
  float ClampF(float f) const { return f < Min ? Min : std::min(f, Max); }
  std::string ToString() const;
};

struct RangeI {
  int Min = 0, Max = 0;

  // The sum is halved as a float, so 1 and 4 give 2.5.
  float Midpoint() const { return static_cast<float>(Min + Max) / 2; }
  int GetValueAtPercentOfRange(float percent) const {
    // The fraction of the step is cut off: 0.37 of 10 to 20 gives 13.
    return Min + static_cast<int>(static_cast<float>(Max - Min) * percent);
  }
  // Leaves out Max, while IsContains includes it. Random can return Max, so its results are to be
  // checked with IsContains.
  bool Contains(int val) const { return Min <= val && val < Max; }
  bool IsContains(int val) const { return Min <= val && val <= Max; }
  int Random() const { return RangeCommon::RandomInt(Min, Max); }
  std::string ToString() const;
  std::string ToReadableString() const;
};

// Seconds that its owner counts down by hand.
class Timer {
 public:
  static constexpr float k_defaultTimerTime = 1;

  explicit Timer(float seconds = k_defaultTimerTime) { Set(seconds); }
  Timer(int hours, int minutes, int seconds)
      : Timer(static_cast<float>(GetSeconds(hours, minutes, seconds))) {}
  // Two numbers are the bounds of a random length, whereas three whole numbers are hours, minutes
  // and seconds.
  Timer(float min, float max) : Timer(RangeF{min, max}) {}
  // The range is kept for Reset, and a first length is drawn from it at once.
  explicit Timer(const RangeF& lifeRange) : m_timeRange(lifeRange) { Set(lifeRange); }

  float OriginalTime() const { return m_originalTime; }
  float TimeLeft() const { return m_timeLeft; }  // it goes on below 0
  float Time() const { return TimeLeft(); }
  // Exactly 0 counts as done.
  bool Done() const { return m_timeLeft <= 0; }
  bool Going() const { return !Done(); }
  // With 3 of 12 seconds left it is 0.25. It passes 1 when time was added and falls below 0 when
  // the timer runs over. The original time must not be 0.
  float PercentLeft() const { return m_timeLeft / m_originalTime; }
  float PercentElapsed() const { return 1 - PercentLeft(); }

  // The range from the constructor stays, so a later Reset draws from it again and not from this
  // length.
  void Set(float newLifetime) { m_timeLeft = m_originalTime = newLifetime; }
  void Set(const RangeF& newLifetimeRange) { Set(newLifetimeRange.Random()); }
  void SetOriginalTime(float newLifetime);
  void Update(float deltaTime, bool clamp = false);
  // Changes only the time left, without bounds, so PercentLeft can rise above 1.
  void AddTime(float deltaTime) { m_timeLeft += deltaTime; }
  void ResetToPercent(float percentLeft) { m_timeLeft = m_originalTime * percentLeft; }
  void Reset() { Set(m_timeRange ? m_timeRange->Random() : m_originalTime); }
  // Swaps what is left with what has passed: 3 of 10 seconds become 7.
  void Invert() { m_timeLeft = m_originalTime - m_timeLeft; }
  void TimeTravelTo(float updatedTime) { m_timeLeft = updatedTime; }

  std::string ToString() const;
  static int GetSeconds(int hours, int minutes, int seconds) { return hours * 3600 + minutes * 60 + seconds; }
  std::string GetDisplayString() const { return GetDisplayString(m_timeLeft, false); }
  // With a number, the hours are left out below one hour: 125 seconds give "02:05" here, and
  // "00:02:05" without it.
  std::string GetDisplayString(int /*numberOfSignificantSections*/) const {
    return GetEnergyCountDownString(m_timeLeft);
  }
  // Always "01:02:05", without a sign.
  static std::string GetDisplayString(double totalSeconds, bool addLeadingZeros,
                                      int numberOfSignificantSections = 3);
  static std::string GetEnergyCountDownString(double totalSeconds);  // below an hour "02:05"

 private:
  float m_timeLeft = 0, m_originalTime = 0;
  // Empty for a timer of fixed length, which Reset sets back to its original time.
  std::optional<RangeF> m_timeRange;
};

// Stamps are Unix seconds, and days are those of UTC.
struct Date {
  using DateTime = platform::DateTime;

  static inline DateTime PlayerLastLoginTime;  // in local time
  // These stay in UTC. FirstChargeDuration is made from a stamp too, so it holds a point in time
  // and not a length.
  static inline DateTime NextDayLoginTime, FirstChargeClaimTime, FirstChargeDuration, SevenDayTaskTime;

  static DateTime Epoch() { return FromUnixTime(0); }
  static DateTime FromUnixTime(std::int64_t seconds) {
    return DateTime::FromUnixSeconds(static_cast<double>(seconds));
  }
  static DateTime GetUtcTimeBySeconds(std::int64_t seconds) { return FromUnixTime(seconds); }
  static DateTime ServiceUtcTime() { return DateTime::UtcNow(); }
  static DateTime GetLocalTimeFromUtc() { return DateTime::UtcNow().ToLocal(); }
  static bool IsTheSameDayWithUtc(DateTime time) {
    // Compares calendar days, not distances: 23:59 and 00:01 are two days. The time must be in
    // UTC, so PlayerLastLoginTime does not fit here.
    return time.Date().Ticks() == DateTime::UtcNow().Date().Ticks();
  }
  static bool IsTheSameDayWithUtc(std::int64_t seconds) { return IsTheSameDayWithUtc(FromUnixTime(seconds)); }

  static std::int64_t ServiceUtcStamp() {
    return static_cast<std::int64_t>(DateTime::UtcNow().ToUnixSeconds());
  }
  // The LL makes the product 64 bits wide, so many hours cannot overflow an int.
  static std::int64_t GetServiceUtcStamp(int hours) { return ServiceUtcStamp() + hours * 3600LL; }
  static std::int64_t GetServiceUtcStamp_Minutes(int minutes) { return ServiceUtcStamp() + minutes * 60LL; }
  static std::int64_t GetServiceUtcStamp_Seconds(int seconds) { return ServiceUtcStamp() + seconds; }
  static int GetRemainingSecondsByStamp(std::int64_t stamp) {
    // Negative once the stamp has passed. An int holds about 68 years of seconds, so the stamp
    // must not lie further away.
    return static_cast<int>(stamp - ServiceUtcStamp());
  }

  static void SetLastPlayerLoginTime(std::int64_t stamp) {
    PlayerLastLoginTime = FromUnixTime(stamp).ToLocal();
  }
  static void SetNextDayLoginCanClaim(std::int64_t stamp) { NextDayLoginTime = FromUnixTime(stamp); }
  static void SetFirstChargeClaimTime(std::int64_t stamp) { FirstChargeClaimTime = FromUnixTime(stamp); }
  static void SetFirstChargeDuration(std::int64_t stamp) { FirstChargeDuration = FromUnixTime(stamp); }
  static void SetSevenDayTaskTime(std::int64_t stamp) { SevenDayTaskTime = FromUnixTime(stamp); }

  // --- Under keys of the device's preferences
  static bool IsNextDay(std::string_view key);  // true once a day
  static void UpdateNextDayTime(std::string_view key);
  static std::int64_t ReadNumber(std::string_view key);  // 0 for what is none
};

}  // namespace Vestra::Social
