/*
 * Compares two points axis by axis; both coordinates must be near each other.
 */
#pragma once

#include "platform/object/math.h"

namespace Vestra::MathfExt {

inline bool Approximately(const platform::Vector2& a, const platform::Vector2& b) {
  return platform::Near(a.x, b.x) && platform::Near(a.y, b.y);
}

}  // namespace Vestra::MathfExt
