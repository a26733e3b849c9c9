#include "local/city/city.h"
#include "local/city/player_calendar.h"

namespace Vestra {
namespace {

void FollowSeason(LocalCity& city) { city.Player().Set("isWinter", PlayerCalendar(city).HasSnow()); }

const SessionSteps seasonSteps{{"season", FollowSeason}};

}  // namespace
}  // namespace Vestra
