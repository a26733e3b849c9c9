#pragma once

#include <cmath>

namespace Vestra {

// Whether two rectangles of whole numbers, from min to max, have more than an edge in common.
template <class MinMax>
bool Overlap(const MinMax& a, const MinMax& b) {
  const auto onAxis = [](int aMin, int aMax, int bMin, int bMax) {
    const float aCenter = static_cast<float>(aMin + aMax) * 0.5f,
                bCenter = static_cast<float>(bMin + bMax) * 0.5f;
    return std::abs(aCenter - bCenter) <
           (static_cast<float>(aMax) - aCenter) + (static_cast<float>(bMax) - bCenter);
  };
  return onAxis(a.min.x, a.max.x, b.min.x, b.max.x) && onAxis(a.min.y, a.max.y, b.min.y, b.max.y);
}

// Above 0 when x is drawn over y.
template <class MapObject>
int CompareSorting(const MapObject& x, const MapObject& y) {
  if (y.SortingLayerName() < x.SortingLayerName()) return 1;
  if (x.SortingLayerName() < y.SortingLayerName()) return -1;
  return x.SortingOrder() - y.SortingOrder();
}

}  // namespace Vestra
