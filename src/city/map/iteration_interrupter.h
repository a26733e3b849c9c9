#pragma once

#include "platform/loop/frame.h"

namespace Ostrel {

// Cuts a long loop into slices of at least so many turns and so much time, one for each frame.
class IterationInterrupter {
 public:
  IterationInterrupter(double skipTimeMs, int skipIterCount)
      : seconds_(skipTimeMs / 1000), turns_(skipIterCount) {}

  // Whether the slice ends with this turn. The last one always ends it.
  bool Skip(int count, int index) {
    const bool isLast = index == count - 1;
    if (!isLast && (--turnsLeft_ >= 0 || platform::RealTime() - start_ < seconds_)) return false;
    turnsLeft_ = turns_;
    start_ = platform::RealTime();
    return true;
  }

 private:
  const double seconds_;
  const int turns_;
  int turnsLeft_ = turns_;
  double start_ = platform::RealTime();
};

}  // namespace Ostrel
