#pragma once

#include "platform/object/counted.h"

namespace Vestra {

struct IGuildChat {
  static inline platform::Ref<IGuildChat> Instance;  // empty until the player's guild has one

  virtual void Logout() = 0;  // closes its connection and forgets what was said
};

}  // namespace Vestra
