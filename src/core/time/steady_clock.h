#pragma once

#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace Vestra {

// By less than this, clocks are put right every day.
inline constexpr platform::TimeSpan ClockCorrection = platform::TimeSpan::Minutes(1);

// The device's clock may have been ahead once, or stand back for a moment. This one never goes back: it runs
// on from the latest moment that it has shown, until the device's has come there, too. For what is counted
// out in time, which would otherwise wait for a date that is years away. It is kept together with that.
struct SteadyClock {
  static void Describe(platform::Description<SteadyClock>);

  platform::DateTime Shown, Device;  // at the last look; in UTC

  platform::DateTime UtcNow();
  platform::DateTime Now() { return UtcNow().ToLocal(); }
};

// There was no game before this moment: a clock that shows less is dead.
platform::DateTime FirstTrueTime();

}  // namespace Vestra
