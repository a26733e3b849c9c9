#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/constants/items.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace Vestra {

// What the events of the lobby answer to other features.
struct ILobbyEvents {
  static inline platform::Ref<ILobbyEvents> Instance;  // empty until the merge game's managers stand

  virtual std::optional<int> IsBoosterFlower(ItemType itemType) = 0;  // the points for the event's own flower
  virtual bool CanEarnEventPoint(std::string_view eventKey) = 0;      // now
  virtual std::vector<std::string> GetCurrentEvents() = 0;
  virtual platform::TimeSpan GetRemainTime(std::string_view eventKey) = 0;  // none when it does not run
};

}  // namespace Vestra
