#pragma once

#include "platform/draw/draw_list.h"

namespace platform {

// Triangles that are built by the program and shared by renderers.
class Mesh : public Counted {
 public:
  std::vector<Vector3> vertices;  // in units
  std::vector<Vector2> texturePlaces;
  std::vector<Color> colors;  // none: white
  std::vector<int> triangles;

  void Clear();
  void RecalculateBounds();  // after a change; vertices that no triangle uses don't count
  const Rect& Bounds() const { return bounds_; }

 private:
  Rect bounds_;
};

}  // namespace platform
