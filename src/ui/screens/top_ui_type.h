#pragma once

#include "platform/object/enum.h"

namespace Vestra {

// The parts of the bar at the top of a board; a sum stands for several.
ENUM(TopUIType, Empty = 0, Level = 2, Energy = 4, Coin = 8, Jewel = 16, Shop = 32, All = 62);

constexpr TopUIType operator|(TopUIType a, TopUIType b) {
  return static_cast<TopUIType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool Has(TopUIType set, TopUIType part) {
  return (static_cast<int>(set) & static_cast<int>(part)) != 0;
}

}  // namespace Vestra
