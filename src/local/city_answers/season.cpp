#include "local/city/city.h"
#include "platform/loop/time.h"

namespace Vestra {

using namespace platform;

namespace {

// Snow lies on the city from December to February.
void FollowSeason(LocalCity& city) {
  const int month = DateTime::FromUnixSeconds(static_cast<double>(ServerSeconds())).Month();
  city.Player().Set("isWinter", month == 12 || month <= 2);
}

const SessionSteps seasonSteps{{"season", FollowSeason}};

}  // namespace
}  // namespace Vestra
