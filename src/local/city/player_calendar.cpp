/*
 * Counts the days of a player's own year from the day his city was founded and tells whether a
 * season holds today.
 */
#include "local/city/player_calendar.h"

#include <algorithm>

#include "local/city/city.h"
#include "savedata/tables/authored_tables.h"

namespace Vestra {

using namespace platform;

PlayerCalendar::PlayerCalendar(const LocalCity& city) {
  constexpr int day = 86400;
  // Both times are cut to whole days before the subtraction, so the count steps at the clock's day
  // boundary and not 24 hours after the founding.
  today_ = static_cast<int>(ServerSeconds() / day - city.Player().GetLong("creationTime", 0) / day);
}

int PlayerCalendar::DayOfYear() const {
  // A founding day that lies ahead counts as day 0.
  return std::max(today_, 0) % DaysOfYear;
}

bool PlayerCalendar::IsWithin(const JsonObject& season) const {
  const int day = DayOfYear();
  return day >= season.GetNonNullInt("from") && day <= season.GetNonNullInt("until");
}

bool PlayerCalendar::HasSnow() const { return IsWithin(SectionOf(ServerContent("calendar.json"), "snow")); }

}  // namespace Vestra
