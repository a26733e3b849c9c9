#include "platform/stream/timing.h"

namespace platform {

SignalStream EveryFrame(Phase phase) {
  return SignalStream::Make(
      [phase](Receiver<Nothing>& to) { During(phase).Add(to, [to = &to] { to->Next({}); }); });
}

SignalStream After(float seconds) {
  return SignalStream::Make([seconds](Receiver<Nothing>& to) {
    const auto speak = [to = &to] {
      to->Next({});
      to->Complete();
    };
    if (seconds <= 0) return speak();
    InSeconds(seconds, to, speak);
  });
}

namespace {

// Counted from the first tick, so that the ticks do not drift with the frames.
void Tick(Receiver<int>& to, float period, double start, int count) {
  to.Next(count);
  if (to.IsCut()) return;
  const double next = start + (count + 1.0) * period;
  InSeconds(static_cast<float>(next - GameTime()), to,
            [to = &to, period, start, count] { Tick(*to, period, start, count + 1); });
}

}  // namespace

Stream<int> Every(float period, float first) {
  if (period <= 0) Raise("a period of {} seconds", period);
  return Stream<int>::Make([period, first](Receiver<int>& to) {
    const double start = GameTime() + first;
    if (first <= 0) return Tick(to, period, start, 0);
    InSeconds(first, to, [to = &to, period, start] { Tick(*to, period, start, 0); });
  });
}

}  // namespace platform
