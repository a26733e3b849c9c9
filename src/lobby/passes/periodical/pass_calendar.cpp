/*
 * Cuts a periodical event into weekly passes and finds the one for a given moment. A single walk
 * over the days opens a pass on one weekday and closes it on another, then derives the times
 * around it and marks it if it touches a break.
 */
#include "lobby/passes/periodical/pass_calendar.h"

#include "core/time/time_util.h"
#include "savedata/tables/rows/events.h"

namespace Vestra {

using namespace platform;

static bool TouchesBreak(const GDEPeriodicalEventData& event, const PassDates& pass) {
  for (std::size_t i = 0; i < event.PassSkipStartDate.size(); ++i) {
    // Both ends count, so a shared day is enough. The two lists are read in pairs and need the
    // same length.
    if (FirstMomentOf(event.PassSkipStartDate[i]) <= pass.end &&
        pass.start <= LastSecondOf(event.PassSkipEndDate.at(i)))
      return true;
  }
  return false;
}

std::vector<PassDates> GetPassDateList(const GDEPeriodicalEventData& event) {
  constexpr TimeSpan second = TimeSpan::Seconds(1);
  // Both end days count: from 5 to 1 gives -3, and adding 7 makes 4 days.
  int length = event.PassEndDayOfWeek - event.PassStartDayOfWeek + 1;
  if (length < 0) length += 7;

  const DateTime first = FirstMomentOf(event.StartDate);
  const DateTime last = std::min(LastSecondOf(event.EndDate), first.AddDays(364));
  std::vector<PassDates> passes;
  std::optional<DateTime> opened;
  for (DateTime day = first; day <= last; day = day.AddDays(1)) {
    if (!opened) {
      if (day.DayOfWeek() == event.PassStartDayOfWeek) opened = day;
    } else if (day.DayOfWeek() == event.PassEndDayOfWeek) {
      PassDates pass{opened->AddDays(-1), *opened, day.AddDays(1) - second, day.AddDays(7 - length) - second};
      pass.isSkipped = TouchesBreak(event, pass);
      passes.push_back(pass);
      opened.reset();
    }
  }
  // A pass still open when the days run out is left out.
  return passes;
}

int GetCurrentPassIndex(const std::vector<PassDates>& passes, DateTime now) {
  const auto found = std::ranges::find_if(
      passes, [now](const PassDates& pass) { return TimeUtil::IsInside(now, pass.comingSoon, pass.expire); });
  return found == passes.end() ? 0 : static_cast<int>(found - passes.begin());
}

}  // namespace Vestra
