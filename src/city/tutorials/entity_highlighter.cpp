#include "city/tutorials/entity_highlighter.h"

#include "city/map/map_utils.h"

namespace Ostrel {

std::array<platform::Vector3, 4> EntityHighlighter::CalcPos(Vestra::Vector2i cellSize) {
  const int backX = -(cellSize.x / 2), backY = -(cellSize.y / 2);
  const int frontX = cellSize.x + backX, frontY = cellSize.y + backY;
  const auto at = [](int x, int y) { return MapUtils::MakePixelsFromIsometric({x, y}); };
  return {at(backX, backY), at(backX, frontY), at(frontX, backY), at(frontX, frontY)};
}

}  // namespace Ostrel
