#include "platform/stream/timing.h"

namespace platform {

SignalStream EveryFrame(Phase phase) {
  return SignalStream::Make(
      [phase](Receiver<Nothing>& to) { During(phase).Add(to, [to = &to] { to->Next({}); }); });
}

SignalStream After(float seconds) {
  return SignalStream::Make([seconds](Receiver<Nothing>& to) {
    const auto speak = [to = &to] {
      const Finally end([to] { to->Complete(); });
      to->Next({});
    };
    if (seconds <= 0) return speak();
    InSeconds(seconds, to, speak);
  });
}

namespace {

double Now(Clock clock) { return clock == Clock::Game ? GameTime() : UnscaledGameTime(); }

struct Ticks {
  Receiver<int>* to;
  float period;
  Clock clock;
  double start = 0;
  int count = 0;

  void WaitUntil(double time) const {
    internal::MakeLater(*to, *this, [this, time](Waiter& waiter) {
      (clock == Clock::Game ? GameTimeRow() : UnscaledTimeRow()).Join(waiter, time);
    });
  }
  // Counted from the first tick, so that the ticks do not drift with the frames.
  void operator()() {
    // A receiver that raises must not stop the clock, which many may share.
    const Finally goOn([this] {
      if (!to->IsCut()) WaitUntil(start + static_cast<double>(count) * period);
    });
    to->Next(count++);
  }
};

}  // namespace

Stream<int> Every(float period, float first, Clock clock) {
  if (period <= 0) Raise("a period of {} seconds", period);
  return Stream<int>::Make([period, first, clock](Receiver<int>& to) {
    Ticks ticks{&to, period, clock, Now(clock) + first};
    if (first <= 0) {
      ticks();
    } else {
      ticks.WaitUntil(ticks.start);
    }
  });
}

}  // namespace platform
