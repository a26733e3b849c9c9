#include "app/start_timing.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "app/main_controller.h"
#include "platform/loop/frame.h"
#include "platform/scenes/application.h"

namespace Vestra {

using namespace platform;

namespace {

double SecondsOfWork() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// A frame counts up to the next one, as the player sees it.
Task<> WatchFrames() {
  double longest = 0, mostWork = 0;
  while (!MainController::Instance || !MainController::Instance->IsGameLoaded) {
    const double began = RealTime(), worked = SecondsOfWork();
    co_await EndOfFrame();
    longest = std::max(longest, RealTime() - began);
    mostWork = std::max(mostWork, SecondsOfWork() - worked);
  }
  std::printf("loaded, longest frame %.1f ms, %.1f ms of work\n", longest * 1000, mostWork * 1000);
  std::fflush(stdout);
  Application::Quit();
}

}  // namespace

void TimeTheStart() { WatchFrames().OwnedBy(Program()); }

}  // namespace Vestra
