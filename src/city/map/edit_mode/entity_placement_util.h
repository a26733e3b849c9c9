#pragma once

#include <vector>

#include "core/geometry/vector2i.h"
#include "platform/object/counted.h"

namespace platform {
class Mesh;
class SceneObject;
}  // namespace platform

namespace Ostrel {

// Where a piece has others of its kind. Left and bottom are toward the smaller x and y.
struct PlacementData {
  bool HasLeftTopNeighbour = false, HasLeftNeighbour = false, HasLeftBottomNeighbour = false;
  bool HasBottomNeighbour = false, HasRightBottomNeighbour = false, HasRightNeighbour = false;
  bool HasRightTopNeighbour = false, HasTopNeighbour = false;
};

// The flat shape of a footprint, in pixels around the entity's place. It keeps a little away from its edges,
// but for those where it joins a neighbour.
namespace EntityPlacementUtil {

inline constexpr PlacementData STANDALONE_PLACEMENT;
inline constexpr float BORDER_OFFSET_TILES = .05f;

using Line = std::vector<platform::Vector3>;
platform::Ptr<platform::Mesh> CreatePlacementMesh(Vestra::Vector2i size, const PlacementData& data);
std::vector<Line> CreateOutline(Vestra::Vector2i size, const PlacementData& data);

}  // namespace EntityPlacementUtil
}  // namespace Ostrel
