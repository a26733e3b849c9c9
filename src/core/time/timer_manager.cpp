#include "core/time/timer_manager.h"

#include "platform/stream/timing.h"
#include "telemetry/report.h"

namespace Vestra {

using namespace platform;
using Timer = TimerManager::Timer;

Ptr<Timer> TimerManager::MakeTimer(DateTime endTime, TimeSpan duration, bool isLopped) {
  Ptr<Timer> timer = MakeTimer();
  timer->duration_ = duration;
  timer->isLoopped_ = isLopped;
  timer->Restart(endTime);
  return timer;
}

Ptr<Timer> TimerManager::MakeTimer(TimeSpan duration, bool isLopped) {
  return MakeTimer(DateTime::UtcNow() + duration, duration, isLopped);
}

Ptr<Timer> TimerManager::MakeTimer(DateTime endTime) {
  return MakeTimer(endTime, endTime - DateTime::Now(), false);
}

Ptr<Timer> TimerManager::MakeTimer() { return New<Timer>(*this); }

void TimerManager::StopAll() {
  while (!timers_.empty()) Ptr(timers_.begin()->second)->Stop(false);
}

void TimerManager::Update() {
  while (!timers_.empty()) {
    const Ptr<Timer> timer = timers_.begin()->second;
    if (DateTime::UtcNow() <= timer->endTime_) return;
    // It leaves its place before its handlers run, which may stop, restart or drop it. One that is several
    // periods behind fires for each of them; without a period it would do so for ever.
    if (timer->isLoopped_ && timer->duration_ > TimeSpan()) {
      timer->Restart(timer->endTime_ + timer->duration_);
    } else {
      timer->Stop(false);
    }
    timer->Fire();
  }
}

SignalStream Timer::TimerObservable() const { return ValuesOf(OnTimer, const_cast<Timer&>(*this)); }

DateTime Timer::EndTime() const { return DateTime::Now() + TimeLeft(); }

TimeSpan Timer::TimeLeft() const { return pauseTimeLeft_ ? *pauseTimeLeft_ : endTime_ - DateTime::UtcNow(); }

Stream<TimeSpan> Timer::ObserveTimeLeft() const {
  const Ptr<const Timer> timer(*this);
  return Every(1, 0).While([timer](int) { return timer->IsActive(); }).Map([timer](int) {
    return timer->TimeLeft();
  });
}

void Timer::Stop(bool shallFire) {
  Leave();
  isActive_ = false;
  pauseTimeLeft_.reset();
  if (shallFire) Fire();
}

void Timer::Restart(DateTime endTime) {
  Stop(false);
  endTime_ = endTime.ToUtc();  // also a midnight is a moment from now on
  isActive_ = true;
  Join();
}

void Timer::Pause() {
  if (!isActive_ || IsPaused()) return;
  pauseTimeLeft_ = TimeLeft();
  Leave();
}

void Timer::Resume() {
  if (!IsPaused()) return;
  endTime_ = DateTime::UtcNow() + TimeLeft();
  pauseTimeLeft_.reset();
  Join();
}

void Timer::Join() {
  if (manager_) place_ = manager_->timers_.emplace(endTime_, *this);
}

void Timer::Leave() {
  if (place_ && manager_) manager_->timers_.erase(*place_);
  place_.reset();
}

void Timer::Fire() {
  try {
    OnTimer.Raise();
  } catch (...) {
    if (isActive_) Stop(false);
    Report::Error(std::current_exception());
  }
}

std::string Timer::ToString() const {
  return Format("active:{}, looped:{}, duration:{}, endTime:{}, timeLeft:{}, pauseTimeLeft:{}, now:{}",
                isActive_, isLoopped_, ToText(duration_), ToText(EndTime()), ToText(TimeLeft()),
                pauseTimeLeft_ ? ToText(*pauseTimeLeft_) : "", ToText(DateTime::Now()));
}

}  // namespace Vestra
