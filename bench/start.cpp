#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/frame.h"
#include "platform/text/format.h"

using namespace platform;

namespace {

struct Start {
  double seconds = 0;
  double longestFrame = 0, mostWork = 0;  // milliseconds
};

// The game itself, in a process of its own and in real time; in its window, where there is a display.
std::optional<Start> RunGame(const std::string& home) {
  const std::string program = std::filesystem::path(ShippedFolder()).replace_filename("town").string();
  const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
  const std::string command =
      Format("'{}' --time-start {} --data '{}' 2>/dev/null", program, hasDisplay ? "" : "--no-window", home);
  const double began = RealTime();
  FILE* const game = popen(command.c_str(), "r");
  if (!game) return {};
  Start start;
  const int figures =
      std::fscanf(game, "loaded, longest frame %lf ms, %lf", &start.longestFrame, &start.mostWork);
  start.seconds = RealTime() - began;
  pclose(game);
  return figures == 2 ? std::optional(start) : std::nullopt;
}

// From the start of the process to the merge game's scene. The time holds the second that the loading screen
// stays at least, and a frame for each step. The frames are the worst of all runs.
void StartOfTheGame(benchmark::State& state, bool isFirst) {
  const std::string home = InFolder(Folders().home, "started");
  if (!isFirst) RunGame(home);
  double longestFrame = 0, mostWork = 0;
  for (auto _ : state) {
    if (isFirst) DeleteFolder(home);
    const std::optional<Start> start = RunGame(home);
    if (!start) return state.SkipWithError("the game has not started");
    state.SetIterationTime(start->seconds);
    longestFrame = std::max(longestFrame, start->longestFrame);
    mostWork = std::max(mostWork, start->mostWork);
  }
  state.counters["longest_frame_ms"] = longestFrame;
  state.counters["most_work_in_a_frame_ms"] = mostWork;
}
BENCHMARK_CAPTURE(StartOfTheGame, first, true)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StartOfTheGame, later, false)
    ->UseManualTime()
    ->Iterations(3)
    ->Unit(benchmark::kMillisecond);

}  // namespace
