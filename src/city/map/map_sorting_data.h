#pragma once

#include <array>
#include <string_view>

#include "city/entities/direction.h"
#include "city/map/sorting_layers.h"
#include "core/geometry/vector2i.h"

namespace Ostrel {

class Entity;

// Where the bands of a location end, in cells. Each band has a layer of its own.
struct SortingLayerData {
  std::array<int, 2> x_positions, y_positions;
};

// What is drawn over what: the layer of its band, and within it what stands lower on the screen.
namespace MapSortingData {

inline constexpr int SHADOW_SORTING_ORDER = 65535;

const SortingLayerData& GetSortingsData(std::string_view location);
SortingLayers GetOrder(Vestra::Vector2i pos, std::string_view loc);

int GetSortingOrder(const Entity& entity);
int GetSortingOrder(Vestra::Vector2i isometricPosition, Vestra::Vector2i isometricSize, Direction dir);
// Of what stands on one point.
int GetSimpleSortingOrder(platform::Vector2 isometricPosition);
int GetSimpleZOrder(float x, float y);

}  // namespace MapSortingData
}  // namespace Ostrel
