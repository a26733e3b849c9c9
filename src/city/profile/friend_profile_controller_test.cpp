/*
 * Checks by example when HelpLimits refuses a friend's building, by its own counts and by the
 * whole city's, and what a second visit keeps.
 */
#include "city/profile/friend_profile_controller.h"

#include "platform/loop/world.h"

namespace Ostrel {

using namespace platform;

TEST_CASE_FIXTURE(World, "a friend's buildings take only so much help") {
  HelpLimits limits;
  limits.BeginVisit(JsonObject::Parse(R"({
      "limit": {"SCENE": 10, "SCENE_AVAILABLE": 5, "DAY": 100, "DAY_AVAILABLE": 12}, "player": [1],
      "friend": {"2": {"available": 5, "used": 0}, "3": {"available": 1, "used": 9},
                 "4": {"available": 4, "used": 0}}})"));
  // 1 is in the player's list, 2 has 5 of 5 waiting, and 3 has 9 used and 1 waiting, which makes
  // 10 of 10.
  for (const int full : {1, 2, 3}) CHECK_FALSE(limits.CanHelp(full));
  CHECK(limits.CanHelp(4));
  limits.Help(4);
  CHECK((limits.HelpedBuilding(4) && !limits.CanHelp(4) && limits.CanHelp(5)));
  limits.Help(5);
  CHECK_FALSE(limits.CanHelp(6));  // twelve are waiting in this city

  // The next city begins anew, under the same limits.
  limits.BeginVisit(JsonObject::Parse(R"({"friend": {"2": {"available": 0, "used": 10}}})"));
  // This answer brings no limits, yet 10 used still fill building 2.
  CHECK((limits.CanHelp(1) && !limits.CanHelp(2)));
}

}  // namespace Ostrel
