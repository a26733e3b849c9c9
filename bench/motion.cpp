/*
 * Measures what a frame costs with a thousand running tweens or a thousand idle animators, and
 * what it costs to start and stop tweens. The first two leave the frames to MeasureFrames; all
 * three end in Finish, which reports the time per object or tween and clears the scene for the
 * next run.
 */
#include <benchmark/benchmark.h>

#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/scenes/scene.h"

using namespace platform;

namespace {

constexpr int kObjects = 1000;

void Finish(benchmark::State& state, const char* what) {
  using benchmark::Counter;
  state.counters[what] = Counter(kObjects, Counter::kIsIterationInvariantRate | Counter::kInvert);
  Scenes::DestroyAll();
  RunFrame(0);
  RunFrame(0);
}

void MeasureFrames(benchmark::State& state, const char* what) {
  // Two frames run before the clock, so the work of starting up doesn't enter the result.
  RunFrame(0.001f);
  RunFrame(0.001f);
  for (auto _ : state) RunFrame(0.0001f);
  Finish(state, what);
}

void RunningTweens(benchmark::State& state) {
  // A tween of a million seconds can't end during the measurement, whose frames last a
  // ten-thousandth of a second.
  for (int i = 0; i < kObjects; ++i) MoveTo(SceneObject::Make(), {1, 1}, 1e6f);
  MeasureFrames(state, "tween");
}
BENCHMARK(RunningTweens);

void AnimatorsAtRest(benchmark::State& state) {
  for (int i = 0; i < kObjects; ++i) SceneObject::Make().Add<Animator>();
  MeasureFrames(state, "animator");
}
BENCHMARK(AnimatorsAtRest);

void StartingTweens(benchmark::State& state) {
  SceneObject& object = SceneObject::Make();
  for (auto _ : state) {
    // All the tweens move one object and are stopped before a frame has run, so none gets through
    // its duration of 1.
    for (int i = 0; i < kObjects; ++i) MoveTo(object, {1, 1}, 1);
    StopTweens(object);
    RunFrame(0.001f);
  }
  Finish(state, "start and end");
}
BENCHMARK(StartingTweens);

}  // namespace
