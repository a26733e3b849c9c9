#pragma once

#include <algorithm>
#include <vector>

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

struct Term {
  platform::DateTime start, end;
};

// The same for what runs from one time to another. But the device's clock may as well have been right then
// and stand back only now. So a start that lies ahead is kept in `ahead`, and counts again when it has come.
inline Term BegunByNow(Term stored, std::vector<platform::DateTime>& ahead) {
  const platform::DateTime now = GetGameTime();
  platform::DateTime start = stored.start;
  if (start > now) {
    ahead.push_back(start);
    start = now;
  }
  for (; !ahead.empty() && ahead.back() <= now; ahead.pop_back()) start = ahead.back();
  return {start, stored.end + (start - stored.start)};
}

}  // namespace Vestra::AppUtils
