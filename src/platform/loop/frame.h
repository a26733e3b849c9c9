#pragma once

#include "platform/stream/event.h"

namespace platform {

// The phases of a frame, in their order.
enum class Phase {
  Begin,      // what other threads posted, application events
  Input,      // pointer, keys, the events of the user interface
  Start,      // components that are new
  FixedStep,  // none, one or several times
  Update,
  Tasks,  // those whose wait has ended
  Tweens,
  Animations,
  LateUpdate,
  LateTweens,
  Layout,
  Draw,
  EndOfFrame,  // waits for the end of the frame; after it goes what nobody keeps
};

// The platform's layers take part in a frame here. An error ends only the handler that raised it.
Event<>& During(Phase phase);

// Owns the platform's own subscriptions, which last as long as the program.
Counted& Platform();

// Runs one frame; step is the time since the one before, in seconds.
void RunFrame(float step);

float FrameStep();  // scaled by the time scale
float UnscaledFrameStep();
double GameTime();  // seconds of all steps so far, the same during a whole frame
double UnscaledGameTime();
double RealTime();  // seconds since the start of the process; moves on within a frame
long FrameNumber();
float TimeScale();
void SetTimeScale(float scale);

inline constexpr float fixedStep = 0.02f;
// So much of a long pause is made up for in steps; the rest is left out.
inline constexpr int mostFixedStepsPerFrame = 50;

// From any thread: runs the deed on the main thread at the beginning of the next frame, in the order of
// posting. Only numbers, texts and bytes may pass; what a callback belongs to waits on the main thread.
class Posted {
 public:
  virtual ~Posted() = default;
  virtual void Run() = 0;
};
void PostToMainThread(Posted* deed);
template <class F>
void PostToMainThread(F f) {
  struct Deed final : Posted {
    explicit Deed(F f) : f(std::move(f)) {}
    void Run() override { f(); }
    F f;
  };
  PostToMainThread(static_cast<Posted*>(new Deed(std::move(f))));
}

}  // namespace platform
