/*
 * Shows or hides a busy sign by counting those who wait. Whoever waits calls Inc and Dec in pairs,
 * or holds a ScopeLockIndicator, which does both by its lifetime.
 */
#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/object/implements.h"
#include "platform/scenes/component.h"
#include "platform/stream/property.h"

namespace Vestra {

class ScopeLockIndicator;

// Shows the player that a server is being waited for, as long as somebody says so.
struct IIndicator {
  virtual void Inc() = 0;
  virtual void Dec() = 0;
  virtual void Clear() = 0;
  [[nodiscard]] ScopeLockIndicator ScopeLock();
};

class ScopeLockIndicator {
 public:
  explicit ScopeLockIndicator(IIndicator& indicator) : indicator_(indicator) { indicator.Inc(); }
  ScopeLockIndicator(ScopeLockIndicator&& other) noexcept
      : indicator_(std::exchange(other.indicator_, nullptr)) {}
  ~ScopeLockIndicator() { Dispose(); }
  // Emptying the reference before Dec makes a second call do nothing. So the destructor is
  // harmless after an early Dispose, and a moved-from lock gives nothing back.
  void Dispose() {
    if (const auto indicator = std::exchange(indicator_, nullptr)) indicator->Dec();
  }

 private:
  platform::Ref<IIndicator> indicator_;
};

// It returns the lock by value, so its body has to wait until that class is complete.
inline ScopeLockIndicator IIndicator::ScopeLock() { return ScopeLockIndicator(*this); }

class Indicator final : public platform::Extends<platform::Component, IIndicator> {
 public:
  static void Describe(platform::Description<Indicator>);

  void Inc() override { _count.Set(_count.Get() + 1); }
  void Dec() override { _count.Set(_count.Get() - 1); }
  void Clear() override { _count.Set(0); }

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { fade_.Kill(); }

  platform::Property<int> _count;
  platform::Tween fade_;
};

}  // namespace Vestra
