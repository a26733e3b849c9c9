#pragma once

#include "platform/loop/world.h"

namespace platform {

// Sockets take real time: runs frames until the condition holds, for ten seconds at most.
template <class F>
void FramesUntil(World& world, F condition) {
  const double end = RealTime() + 10;
  while (!condition() && RealTime() < end) world.Frame(0);
  REQUIRE(condition());
}

}  // namespace platform
