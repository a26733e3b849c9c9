#pragma once

#include "platform/container/roles.h"
#include "platform/object/implements.h"
#include "platform/stream/property.h"

namespace Vestra {

// Counts who keeps the player from touching the interface, and from moving the map.
class InteractableController final : public platform::Implements<platform::IDispose> {
  struct Locks final : platform::Counted {
    void Change(int by) {
      taken += by;
      free.Set(taken == 0);  // one release too many locks as well
    }
    int taken = 0;
    platform::Property<bool> free{true};
  };

 public:
  static inline platform::Ref<InteractableController> Instance;

  InteractableController() { Instance = *this; }

  // Takes a lock when it is made, and releases it once.
  class ScopeLock {
   public:
    explicit ScopeLock(platform::Ptr<Locks> locks) : locks_(std::move(locks)) { locks_->Change(1); }
    ScopeLock(ScopeLock&&) noexcept = default;
    ~ScopeLock() { Dispose(); }
    void Dispose() {
      if (const auto locks = std::exchange(locks_, nullptr)) locks->Change(-1);
    }

   private:
    platform::Ptr<Locks> locks_;
  };
  using ScopeLockUI = ScopeLock;
  using ScopeLockPanAndZoom = ScopeLock;
  [[nodiscard]] ScopeLockUI LockUI() { return ScopeLock(ui_); }
  [[nodiscard]] ScopeLockPanAndZoom LockPanAndZoom() { return ScopeLock(panAndZoom_); }

  // Each false takes a lock, each true releases one.
  void SetInteractableUI(bool value) { ui_->Change(value ? -1 : 1); }
  void SetInteractablePanAndZoom(bool value) { panAndZoom_->Change(value ? -1 : 1); }
  bool IsInteractableUI() const { return ui_->free.Get(); }
  bool IsInteractablePanAndZoom() const { return panAndZoom_->free.Get(); }
  const platform::Property<bool>& InteractableUI() const { return ui_->free; }
  const platform::Property<bool>& InteractablePanAndZoom() const { return panAndZoom_->free; }

  void Dispose() override { Instance = nullptr; }

 private:
  const platform::Ptr<Locks> ui_ = platform::New<Locks>(), panAndZoom_ = platform::New<Locks>();
};

}  // namespace Vestra
