#pragma once

#include <algorithm>

#include "scene/game_time.h"

namespace Vestra::AppUtils {

// What was begun while the device's clock was ahead would wait for that date. To be stored again with this, it
// begins now instead: its end lies no further ahead than the whole wait, its beginning not at all.
inline platform::DateTime NoFurtherAhead(platform::DateTime stored, platform::TimeSpan wait = {}) {
  return std::min(stored, GetGameTime() + wait);
}

}  // namespace Vestra::AppUtils
