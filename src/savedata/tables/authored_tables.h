#pragma once

#include <string>

#include "platform/loop/time.h"

namespace Vestra {

inline constexpr int DaysOfYear = 91;  // in town and garden

// The files of content/tables as one text. Where they say "day 3", it has the date that lies three days after
// the first day, as a number such as 20240131. "day 3 of Summer_0" comes every year: all days of that season
// move on together, shortly before its first one comes again. A season that is longer than a year comes again
// after as many years as it needs. Today is counted from the first day.
std::string AuthoredTables(platform::DateTime firstDay, int today = 0);
std::string WithDates(std::string text, platform::DateTime firstDay,
                      int today = 0);  // the same for one of them

}  // namespace Vestra
