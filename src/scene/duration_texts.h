#pragma once

#include <cstdint>
#include <string>

// How long something takes, in the player's language: "1d 4h". Every number is cut to a whole one.
namespace Vestra::AppUtils {

std::string GetDuration_Min(double minutes);     // days, hours and minutes
std::string GetTwoDuration_Min(double minutes);  // the two largest of them
std::string GetOneDuration_Min(double minutes);
std::string GetTwoDuration_Sec(double seconds);  // the two largest units down to seconds; empty for 0
std::string GetDuration_Sec(double seconds);     // the seconds within the minute

std::string GetSimpleDuration_Sec(double seconds);    // 25:01:01, 1:05, 59
std::string GetTimeStringFromSecond(double seconds);  // 25:01:01, 01:05
std::string GetTimeString(std::int64_t ticks);

}  // namespace Vestra::AppUtils
