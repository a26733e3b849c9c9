#pragma once

#include <vector>

#include "platform/object/math.h"

namespace platform {

using Path = std::vector<Vector2>;  // a closed line; the last point leads back to the first

// Closed lines and what lies between them: a path inside another one cuts a hole.
class Outline {
 public:
  Outline() = default;
  explicit Outline(std::vector<Path> paths);
  static Outline Circle(Vector2 center, float radius);

  const std::vector<Path>& Paths() const { return paths_; }
  const Rect& Bounds() const { return bounds_; }  // without size when there is no point
  bool IsEmpty() const { return paths_.empty(); }
  bool Contains(Vector2 point) const;
  bool Touches(const Outline& other) const;  // a common point is enough

 private:
  std::vector<Path> paths_;
  Rect bounds_;
};

}  // namespace platform
