#pragma once

#include <string>

#include "platform/object/counted.h"

namespace Vestra {

// What the season of the botanical garden answers to other features.
struct IPeriodicalEvents {
  static inline platform::Ref<IPeriodicalEvents> Instance;  // empty until the merge game's managers stand

  virtual std::string GetEventKey() = 0;  // empty: there is none now
  virtual bool IsVipPurchasable(std::string_view shopKey) = 0;
};

}  // namespace Vestra
