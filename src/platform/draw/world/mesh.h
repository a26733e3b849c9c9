#pragma once

#include "platform/draw/draw_list.h"
#include "platform/object/enum.h"

namespace platform {

// Triangles that renderers share: built by the program, or read from content/settings/NAME.json.
class Mesh : public Counted {
 public:
  static void Describe(Description<Mesh>);
  static Ptr<Mesh> Load(std::string_view name);  // empty when there is no such file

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
