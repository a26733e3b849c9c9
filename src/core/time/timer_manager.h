#pragma once

#include <map>
#include <optional>

#include "platform/loop/time.h"
#include "platform/stream/stream.h"

namespace Vestra {

// The timers of the city game. They count on the device's local clock and fire in Update, the earliest first,
// equal ones in the order in which they were started.
class TimerManager final : public platform::Counted {
 public:
  class Timer;
  using ITimer = Timer;
  using IReadOnlyTimer = const Timer;  // for those who may listen and look

  platform::Ptr<ITimer> MakeTimer(platform::DateTime endTime, platform::TimeSpan duration, bool isLopped);
  platform::Ptr<ITimer> MakeTimer(platform::TimeSpan duration, bool isLopped = false);
  platform::Ptr<ITimer> MakeTimer(platform::DateTime endTime);
  platform::Ptr<ITimer> MakeTimer();  // idle until it is restarted

  void StopAll();
  // Once a frame, by whoever owns the manager.
  void Update();

 private:
  // Keeps those that run. A timer that joins comes behind those with its end time.
  using Running = std::multimap<platform::DateTime, platform::Ptr<Timer>>;
  Running timers_;
};

class TimerManager::Timer final : public platform::Counted {
 public:
  explicit Timer(TimerManager& manager) : manager_(manager) {}

  mutable platform::Event<> OnTimer;
  platform::SignalStream TimerObservable() const;

  platform::TimeSpan Duration() const { return duration_; }  // the period of a looping one
  platform::DateTime EndTime() const;
  platform::TimeSpan TimeLeft() const;  // negative once the end time has passed
  bool IsLoopped() const { return isLoopped_; }
  bool IsActive() const { return isActive_; }
  bool IsPaused() const { return pauseTimeLeft_.has_value(); }
  // The time left at once and then every second, until the timer is not active.
  platform::Stream<platform::TimeSpan> ObserveTimeLeft() const;

  void Stop(bool shallFire);
  void Cancel() { Stop(false); }
  // The duration, and with it the further periods of a looping timer, stays as it was.
  void Restart(platform::DateTime endTime);
  void Restart(platform::TimeSpan newDuration) { Restart(platform::DateTime::UtcNow() + newDuration); }
  void Pause();
  void Resume();

  std::string ToString() const;

 private:
  friend class TimerManager;
  void Join();
  void Leave();
  void Fire();

  platform::Ref<TimerManager> manager_;
  std::optional<Running::iterator> place_;
  platform::DateTime endTime_;
  platform::TimeSpan duration_;
  std::optional<platform::TimeSpan> pauseTimeLeft_;
  bool isLoopped_ = false;
  bool isActive_ = false;
};

}  // namespace Vestra
