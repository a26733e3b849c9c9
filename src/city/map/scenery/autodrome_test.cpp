/*
 * Checks the side of a turn across the seam at 360 degrees, and that a crash counts as the first
 * wait, on a car without ride or animator.
 */
#include "city/map/scenery/autodrome.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE("a bumper car takes the shorter way round") {
  CHECK(AutodromeCar::GetRotateDirection(350, 20));
  CHECK(AutodromeCar::GetRotateDirection(0, 180));
  CHECK_FALSE(AutodromeCar::GetRotateDirection(20, 350));
}

TEST_CASE_FIXTURE(World, "a bumper car that has to wait twice is stuck") {
  AutodromeCar& car = SceneObject::Make("car").Add<AutodromeCar>();
  car.Crash();
  CHECK(car.IsWaiting);
  CHECK_FALSE(car.IsStuck);
  car.Wait();
  CHECK(car.IsStuck);
}
