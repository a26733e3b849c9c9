/*
 * Advances the loop by one frame at a time and lets whatever waits on it take part. RunFrame first
 * moves the clocks, then runs what other threads have posted, then goes through the phases in
 * order: the handlers added by During come first in each, then the components, scene operations or
 * waiting rows that RunPhase picks. Fixed steps repeat that pattern inside their one phase.
 * Clocks, rows and handlers share a single Loop, of which the lock guards the posted deeds alone.
 */
#include "platform/loop/frame.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <mutex>
#include <vector>

#include "platform/loop/time.h"
#include "platform/loop/waits.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/turns.h"

namespace platform {

namespace {

// EndOfFrame must stay the last phase, as phases is indexed by the enumerator.
constexpr std::size_t phaseCount = static_cast<std::size_t>(Phase::EndOfFrame) + 1;

// Never destroyed: objects that end with the process may still leave their rows.
struct Loop {
  std::array<Event<>, phaseCount> phases;
  Row frame, endOfFrame, fixed;
  TimeRow gameTimes, unscaledTimes;
  float step = 0, unscaledStep = 0, scale = 1;
  double time = 0, unscaledTime = 0, owedFixedTime = 0;
  long number = 0;
  bool running = false;

  std::mutex lock;
  std::vector<Posted*> posted;
};

Loop& TheLoop() {
  static auto& loop = *new Loop;
  return loop;
}

const auto processStart = std::chrono::steady_clock::now();

void RunPosted(Loop& loop) {
  std::vector<Posted*> deeds;
  {
    // The lock covers the swap alone: a deed that posts another takes the same lock, and would
    // hang if it were held while deeds run. What it posts waits for the next frame.
    const std::lock_guard guard(loop.lock);
    deeds.swap(loop.posted);
  }
  for (Posted* deed : deeds) {
    Fence([deed] { deed->Run(); });
    delete deed;
  }
}

void RunFixedSteps(Loop& loop) {
  loop.owedFixedTime += loop.unscaledStep;
  // A hair less than a whole step counts: steps of 1/50 s must not come out uneven.
  int due = static_cast<int>(loop.owedFixedTime / fixedStep + 1e-3);
  // All due steps are taken off before the cap, so time beyond it is not owed later: a step of 2 s
  // makes 100 due, of which 50 run.
  loop.owedFixedTime -= due * static_cast<double>(fixedStep);
  due = std::min(due, mostFixedStepsPerFrame);
  for (int i = 0; i < due; ++i) {
    During(Phase::FixedStep).RaiseFenced();
    CallComponents(Turn::FixedStep);
    loop.fixed.Pass();
  }
}

// What takes part in a phase after those who joined it by During.
void RunPhase(Loop& loop, Phase phase) {
  switch (phase) {
    case Phase::Begin:
      return Scenes::MoveOperations();
    case Phase::Start:
      return CallComponents(Turn::Start);
    case Phase::Update:
      return CallComponents(Turn::Update);
    case Phase::LateUpdate:
      return CallComponents(Turn::LateUpdate);
    case Phase::Tasks:
      loop.frame.Run();
      loop.gameTimes.Run(loop.time);
      loop.unscaledTimes.Run(loop.unscaledTime);
      return;
    case Phase::EndOfFrame:
      // Waits run before the doomed objects go, so a task at the end of the frame still finds
      // them.
      loop.endOfFrame.Pass();
      return DestroyDoomed();
    default:
      return;
  }
}

}  // namespace

Event<>& During(Phase phase) { return TheLoop().phases[static_cast<std::size_t>(phase)]; }

Counted& Platform() {
  struct Owner final : Counted {};
  static auto& owner = *new Ptr<Counted>(MakeForGood([] { return New<Owner>(); }));
  return *owner;
}

void RunFrame(float step) {
  Loop& loop = TheLoop();
  if (loop.running) Raise("a frame inside a frame would free what its callers still use");
  loop.running = true;
  ++loop.number;
  loop.unscaledStep = step;
  loop.step = step * loop.scale;
  loop.unscaledTime += step;
  loop.time += loop.step;
  loop.frame.Open();
  NoticeTimeZone();

  RunPosted(loop);
  for (std::size_t i = 0; i < phaseCount; ++i) {
    const auto phase = static_cast<Phase>(i);
    if (phase == Phase::FixedStep) {
      RunFixedSteps(loop);
      continue;
    }
    During(phase).RaiseFenced();
    RunPhase(loop, phase);
  }
  Sweep();
  loop.running = false;
}

float FrameStep() { return TheLoop().step; }
float UnscaledFrameStep() { return TheLoop().unscaledStep; }
double GameTime() { return TheLoop().time; }
double UnscaledGameTime() { return TheLoop().unscaledTime; }
long FrameNumber() { return TheLoop().number; }
float TimeScale() { return TheLoop().scale; }
// RunFrame reads the scale once, so a change within a frame shows in FrameStep from the next one
// on.
void SetTimeScale(float scale) { TheLoop().scale = scale; }

double RealTime() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - processStart).count();
}

Row& FrameRow() { return TheLoop().frame; }
Row& EndOfFrameRow() { return TheLoop().endOfFrame; }
Row& FixedStepRow() { return TheLoop().fixed; }
TimeRow& GameTimeRow() { return TheLoop().gameTimes; }
TimeRow& UnscaledTimeRow() { return TheLoop().unscaledTimes; }

// Takes over the deed, which must come from new since RunPosted deletes it.
void PostToMainThread(Posted* deed) {
  Loop& loop = TheLoop();
  const std::lock_guard guard(loop.lock);
  loop.posted.push_back(deed);
}

}  // namespace platform
