#pragma once

#include <string>

#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace Ostrel {

ENUM(StaticTimeFormat, SHORT, NORMAL, MIN, MINEST);
ENUM(RunningTimeFormat, MMSS, HHMMSS);

// How long something takes, in the language of the city: as words, or as a clock that runs.
namespace TimeFormatter {

// Rounded up to whole minutes from an hour on, and to whole hours from a day on.
std::string StaticTimeToString(platform::TimeSpan time, StaticTimeFormat format = StaticTimeFormat::NORMAL);
// With locKey: the text of that key, in which the time has the place "time".
std::string StaticTimeToString(platform::TimeSpan time, std::string_view locKey, StaticTimeFormat format);

// 05:07, 01:05:07; as words from a day on.
std::string RunningTimeToString(platform::TimeSpan time, RunningTimeFormat running, StaticTimeFormat format);
std::string RunningTimeToString(platform::TimeSpan time, std::string_view locKey, RunningTimeFormat running,
                                StaticTimeFormat format);

// 02D 05H, 05:20 (hours and minutes), 20:07 (minutes and seconds)
std::string RunningTime2String(platform::TimeSpan time, std::string_view sperator);

}  // namespace TimeFormatter

}  // namespace Ostrel
