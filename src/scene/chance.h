#pragma once

#include <numeric>
#include <vector>

#include "platform/object/random.h"

namespace Vestra::AppUtils {

// The place of one of the weights: the larger, the likelier. The last one when all are 0.
inline int RandomWeightedList(const std::vector<int>& weights) {
  int left = platform::RandomInt(0, std::accumulate(weights.begin(), weights.end(), 0));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    left -= weights[i];
    if (left < 0) return static_cast<int>(i);
  }
  return static_cast<int>(weights.size()) - 1;
}

}  // namespace Vestra::AppUtils
