/*
 * Keeps a time that never goes back, from the device's clock and the two moments stored at the
 * last look.
 */
#include "core/time/steady_clock.h"

#include <algorithm>
#include <utility>

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SteadyClock) { FIELDS(Shown, Device); }

DateTime SteadyClock::UtcNow() {
  const DateTime device = DateTime::UtcNow(), before = std::exchange(Device, device);
  // Up to a minute behind, the time stands still until the device catches up.
  if (device + ClockCorrection >= Shown) return Shown = std::max(Shown, device);
  // Further behind, only the device's progress is added: shown 12:00, device from 10:00 to 10:05,
  // gives 12:05. A step back adds nothing.
  return Shown = Shown + std::max(device - before, TimeSpan());
}

DateTime FirstTrueTime() { return DateTime(2026, 1, 1, 0, 0, 0, DateKind::Utc); }

}  // namespace Vestra
