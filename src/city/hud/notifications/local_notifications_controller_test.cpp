/*
 * Checks the postponement at both edges of the night with the clock at 01:45.
 */
#include "city/hud/notifications/local_notifications_controller.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "notifications: nobody is woken between two and a quarter past six") {
  const auto at = [](int hour, int minute) { return DateTime(2025, 3, 4, hour, minute); };
  clock.Set(at(1, 45));
  // 14 minutes end just before the night and stay, 15 reach 02:00 and move. 240 give 05:45 and
  // move too, while 271 give 06:16 and stay.
  for (const auto& [minutes, time] :
       {std::pair(14, at(1, 59)), {15, at(6, 15)}, {240, at(6, 15)}, {271, at(6, 16)}}) {
    CHECK(LocalNotificationsController::GetDateTimePostponingIfAtNight(TimeSpan::Minutes(minutes)) == time);
  }
}
