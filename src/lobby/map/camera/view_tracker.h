#pragma once

#include "platform/stream/property.h"

namespace platform {
class Component;
}

namespace Vestra {

// Whether the player sees the collider beside a component. He sees nothing while the garden is not shown.
class ViewTracker {
 public:
  static bool IsSeen(const platform::Component& owner);

  // True when that is news.
  bool Follow(const platform::Component& owner) { return Set(IsSeen(owner)); }
  bool Leave() { return Set(false); }

  platform::Property<bool> IsView;

 private:
  bool Set(bool isSeen);
};

}  // namespace Vestra
