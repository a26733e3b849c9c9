#pragma once

#include <array>

#include "core/geometry/vector2i.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

// TODO(tutorials): the glowing fence along an entity's rear edges, and the diamond on an empty place
class EntityHighlighter {
 public:
  // The corners of a footprint around its cell, in pixels of the map: top, left, right and bottom.
  static std::array<platform::Vector3, 4> CalcPos(Vestra::Vector2i cellSize);
};

}  // namespace Ostrel
