#include "core/time/steady_clock.h"

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

#include "core/time/timer_manager.h"
#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

namespace {

// Where the clocks are put forward at 2 o'clock on 28 March 2027.
struct Berlin : World {
  Berlin() { Move("CET-1CEST,M3.5.0,M10.5.0/3"); }
  ~Berlin() { Move(before_); }
  static void Move(const std::optional<std::string>& zone) {
    zone ? setenv("TZ", zone->c_str(), 1) : unsetenv("TZ");
    tzset();
  }

 private:
  const std::optional<std::string> before_ =
      std::getenv("TZ") ? std::optional<std::string>(std::getenv("TZ")) : std::nullopt;
};

}  // namespace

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
    CHECK(hoursAfter(-1000) == 1001);
    CHECK(hoursAfter(2) == 1003);
    CHECK(hoursAfter(2000) == 2003);
  }
  SUBCASE("it stood back for a moment") {
    CHECK(hoursAfter(-5000) == 1);
    CHECK(hoursAfter(2) == 3);
    CHECK(hoursAfter(5000) == 3);
    CHECK(hoursAfter(1) == 4);
  }
}

TEST_CASE_FIXTURE(Berlin, "a timer takes as long as it says when summer time begins") {
  clock.Set(DateTime(2027, 3, 28, 1, 30));
  const auto timers = New<TimerManager>();
  const auto byLength = timers->MakeTimer(TimeSpan::Hours(2));
  const auto byEnd = timers->MakeTimer(LocalTimeAfter(TimeSpan::Hours(2)));
  CHECK(byEnd->EndTime() == DateTime(2027, 3, 28, 4, 30));
  clock.Move(TimeSpan::Minutes(90));
  timers->Update();
  for (const auto& timer : {byLength, byEnd}) {
    CHECK(timer->IsActive());
    CHECK(timer->TimeLeft() == TimeSpan::Minutes(30));
  }
}
