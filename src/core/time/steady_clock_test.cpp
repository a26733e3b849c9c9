/*
 * Moves the device's clock by hours, forward and back, and checks how far the steady one has come
 * since the start.
 */
#include "core/time/steady_clock.h"

#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

TEST_CASE_FIXTURE(World, "a steady clock runs on whatever is done to the device's") {
  SteadyClock steady;
  const DateTime start = steady.Now();
  const auto hoursAfter = [&](double moved) {
    clock.Move(TimeSpan::Hours(moved));
    return (steady.Now() - start).TotalHours();
  };
  CHECK(hoursAfter(1) == 1);
  SUBCASE("it was ahead once") {
    CHECK(hoursAfter(1000) == 1001);
    // The way back adds nothing, and the next two hours count from 1001.
    CHECK(hoursAfter(-1000) == 1001);
    CHECK(hoursAfter(2) == 1003);
    CHECK(hoursAfter(2000) == 2003);
  }
  SUBCASE("it stood back for a moment") {
    CHECK(hoursAfter(-5000) == 1);
    CHECK(hoursAfter(2) == 3);
    // The device goes from -4997 to 3, just where the steady clock stands, so the leap is not
    // added.
    CHECK(hoursAfter(5000) == 3);
    CHECK(hoursAfter(1) == 4);
  }
}
