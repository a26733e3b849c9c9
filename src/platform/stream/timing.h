/*
 * Gives Stream its operators that depend on time or frames, and declares the streams that come
 * from the clock itself. An operator starts its source with a step placed before the final
 * receiver, and ties what has to wait to that receiver. State such as a running wait or a due time
 * is made inside the start, so each subscription has its own.
 */
#pragma once

#include "platform/loop/frame.h"
#include "platform/loop/waits.h"
#include "platform/stream/stream.h"

namespace platform {

template <class T>
Stream<T> Stream<T>::Delay(float seconds) const {
  return Stepped<T>([seconds](const T& value, Receiver<T>& to) {
    InSeconds(seconds, to, [to = &to, value] { to->Next(value); });
  });
}

namespace internal {
// Counts down by one per frame: 2 waits, comes back as 1, waits again and passes the value as 0.
// Zero or less passes it at once.
template <class T>
void PassAfterFrames(int frames, const T& value, Receiver<T>& to) {
  if (frames <= 0) return to.Next(value);
  InNextFrame(to, [frames, to = &to, value] { PassAfterFrames(frames - 1, value, *to); });
}
}  // namespace internal

template <class T>
Stream<T> Stream<T>::DelayFrames(int frames) const {
  return Stepped<T>(
      [frames](const T& value, Receiver<T>& to) { internal::PassAfterFrames(frames, value, to); });
}

template <class T>
Stream<T> Stream<T>::AfterQuiet(float seconds) const {
  return Stream::Make([source = source_, seconds](Receiver<T>& to) {
    source->Start(
        internal::Before<T>(to, [seconds, wait = Ptr<Tie>()](const T& value, Receiver<T>& to) mutable {
          // A new value cancels the wait of the one before, so only a value followed by enough
          // quiet gets through.
          if (wait) wait->Cut();
          wait = InSeconds(seconds, to, [to = &to, value] { to->Next(value); });
        }));
  });
}

template <class T>
Stream<T> Stream<T>::OncePer(float seconds) const {
  return Stream::Make([source = source_, seconds](Receiver<T>& to) {
    source->Start(internal::Before<T>(
        to, [seconds, open = std::optional<double>()](const T& value, Receiver<T>& to) mutable {
          // A dropped value does not move the due time: with 0.5 seconds, values at 0, 0.3 and 0.6
          // let the first and the last pass.
          if (open && GameTime() < *open) return;
          open = GameTime() + seconds;
          to.Next(value);
        }));
  });
}

template <class T>
Stream<Nothing> Stream<T>::GatherPerFrame() const {
  return Stream<Nothing>::Make([source = source_](Receiver<Nothing>& to) {
    auto armed = New<internal::Shared<bool>>(false);
    source->Start(internal::Before<T>(to, [armed](const T&, Receiver<Nothing>& to) {
      if (std::exchange(armed->value, true)) return;
      AtEndOfFrame(to, [armed, to = &to] {
        // Disarmed before Next, so that a value sent from within Next can ask for a signal of its
        // own.
        armed->value = false;
        to->Next({});
      });
    }));
  });
}

template <class T>
Stream<T> Stream<T>::SamplePerFrame() const {
  return Stream::Make([source = source_](Receiver<T>& to) {
    auto latest = New<internal::Shared<std::optional<T>>>();
    During(Phase::Update).Add(to, [latest, to = &to] {
      // Taking the value out leaves nothing behind, so a frame without a new value stays silent;
      // of several values the last one wins.
      if (auto value = std::exchange(latest->value, std::nullopt)) to->Next(*value);
    });
    source->Start(internal::Before<T>(to, [latest](const T& value, Receiver<T>&) { latest->value = value; }));
  });
}

// A signal in this phase of every frame.
SignalStream EveryFrame(Phase phase = Phase::Update);
// Once after so many seconds of game time, then the end. A due time in the past comes at once.
SignalStream After(float seconds);
enum class Clock { Game, Unscaled };
// 0, 1, 2 and on: the first after `first` seconds (at once when that is 0), then one every period.
Stream<int> Every(float period, float first, Clock clock = Clock::Game);

}  // namespace platform
