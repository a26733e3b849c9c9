#pragma once

#include <algorithm>

#include "core/time/steady_clock.h"
#include "scene/game_time.h"

namespace Vestra::AppUtils {

// It stands before this game was made, and tells nothing: whatever has a time of its own waits for a true
// one.
inline bool IsClockDead() { return GetGameTime() < FirstTrueTime(); }

// What was begun while the device's clock was ahead would wait for that date. To be stored again with this,
// it begins now instead: its end lies no further ahead than the whole wait, its beginning not at all.
inline platform::DateTime NoFurtherAhead(platform::DateTime stored, platform::TimeSpan wait = {}) {
  return std::min(stored, GetGameTime() + wait);
}

}  // namespace Vestra::AppUtils
