#pragma once

#include <vector>

#include "platform/loop/time.h"

namespace Vestra {

class GDEPeriodicalEventData;

// One week of a periodical event. Its pass is announced, played, and then waits to be settled.
struct PassDates {
  platform::DateTime comingSoon, start, end, expire;
  bool isSkipped = false;
};

// The passes that begin and end within the event's first year.
std::vector<PassDates> GetPassDateList(const GDEPeriodicalEventData& event);
int GetCurrentPassIndex(const std::vector<PassDates>& passes, platform::DateTime now);  // 0 outside of all

}  // namespace Vestra
