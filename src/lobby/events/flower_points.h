#pragma once

#include <optional>

#include "core/constants/items.h"
#include "platform/object/counted.h"

namespace Vestra {

// What the running event of the lobby gives for flowers.
struct IFlowerPoints {
  static inline platform::Ref<IFlowerPoints> Instance;  // empty without the lobby

  virtual std::optional<int> IsBoosterFlower(ItemType itemType) = 0;  // the points of its own flower
};

}  // namespace Vestra
