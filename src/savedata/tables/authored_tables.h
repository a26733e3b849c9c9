#pragma once

#include <string>

#include "platform/loop/time.h"

namespace Vestra {

// The files of content/tables as one text. Where they say "day 3", it has the date that lies three days after
// the first day, as a number such as 20240131.
std::string AuthoredTables(platform::DateTime firstDay);
std::string WithDates(std::string text, platform::DateTime firstDay);  // the same for one of them

}  // namespace Vestra
