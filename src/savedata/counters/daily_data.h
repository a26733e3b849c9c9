#pragma once

#include <optional>
#include <string>

#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/object/ordered_map.h"

// Counters that begin anew with each day or week of the merge game's clock: when somebody reads or adds,
// never by themselves.
namespace Vestra {

// A time that was never stamped counts as long ago; one ahead of the clock begins nothing new.
bool IsNewDay(platform::DateTime since);
bool IsNewWeek(platform::DateTime since);

struct DailyData {
  platform::DateTime DailyTime;  // when the period began

  // Each begins a new period when it is due and tells when the former one began.
  std::optional<platform::DateTime> TryChangeDay();
  std::optional<platform::DateTime> TryChangeWeek();
  std::optional<platform::DateTime> TryChangeMin(double min);

 private:
  std::optional<platform::DateTime> ChangeIf(bool due);
};

struct DailyDataLocal {
  static void Describe(platform::Description<DailyDataLocal>);
  platform::DateTime DailyTime;
  int DailyCount = 0;

  int AddDailyCount();
  int GetDailyCount();
  bool IsNeedToChange() const { return IsNewDay(DailyTime); }
};

struct WeeklyDataLocal {
  static void Describe(platform::Description<WeeklyDataLocal>);
  platform::DateTime WeeklyTime;
  int WeeklyCount = 0;

  int AddWeeklyCount();
  int GetWeeklyCount();
};

}  // namespace Vestra
