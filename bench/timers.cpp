/*
 * Times the timer manager with 1 and with 10,000 other timers, to show how an update and a restart
 * grow with their number.
 */
#include <benchmark/benchmark.h>

#include "core/time/timer_manager.h"

using namespace platform;
using namespace Vestra;

namespace {

void UpdateWithNothingDue(benchmark::State& state) {
  const auto timers = New<TimerManager>();
  // From 1 to 100 hours, so none falls due during the run.
  for (int i = 0; i < state.range(0); ++i) timers->MakeTimer(TimeSpan::Hours(1 + i % 100));
  for (auto _ : state) timers->Update();
}
BENCHMARK(UpdateWithNothingDue)->Arg(1)->Arg(10'000);

void StartAndStopAmongMany(benchmark::State& state) {
  const auto timers = New<TimerManager>();
  for (int i = 0; i < state.range(0); ++i) timers->MakeTimer(TimeSpan::Hours(1 + i % 100));
  const auto timer = timers->MakeTimer();
  // Among 10,000 timers, 50 hours lands in their midst, not at an end.
  for (auto _ : state) timer->Restart(TimeSpan::Hours(50));
}
BENCHMARK(StartAndStopAmongMany)->Arg(1)->Arg(10'000);

}  // namespace
