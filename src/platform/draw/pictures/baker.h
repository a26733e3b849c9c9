#pragma once

#include "platform/draw/draw_list.h"

namespace platform {

inline constexpr float kPixelsPerUnit = 2;  // of the pictures that stand on the map

// Draws a picture once, to be kept: three times as large and then reduced, so that all edges come out smooth.
class Baker {
 public:
  explicit Baker(float pixelsPerUnit);

  DrawList list;  // around (0, 0), in units

  struct Result {
    Bitmap image;
    Vector2 origin;  // where (0, 0) has come to, in pixels from the lower left corner
  };
  Result Bake() const;                  // as large as what was drawn
  Bitmap Bake(const Rect& area) const;  // exactly this part, in units

 private:
  Bitmap Drawn(const Rect& pixels) const;  // whole ones

  float pixelsPerUnit_;
};

}  // namespace platform
