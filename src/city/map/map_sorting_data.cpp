/*
 * Works out what is drawn over what on the isometric map. GetOrder picks a layer by holding a cell
 * against the band limits of its location, while the other functions give a number within a layer
 * that grows with x + y, 240 for a cell. GetSimpleZOrder runs the opposite way, so a greater x + y
 * gives a smaller depth.
 */
#include "city/map/map_sorting_data.h"

#include <algorithm>
#include <cmath>

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"

namespace Ostrel::MapSortingData {

using Vestra::Vector2i;

namespace {

constexpr int kLowestOrder = -32767, kFarthestDepth = 65534;
constexpr int kNoLimit = INT32_MAX;

constexpr SortingLayerData DefaultSortingLayerData{{1000, kNoLimit}, {1000, kNoLimit}};
constexpr std::pair<std::string_view, SortingLayerData> SortingsData[] = {
    {"def", {{102, 1000}, {40, 1000}}},
    {"winter", {{800, 1000}, {-12, 1000}}},
    {"valley", {{1000, kNoLimit}, {6, 1000}}},
};

int DepthOfPoint(float x, float y) { return static_cast<int>(std::lrint((x + y + 1) * 240)); }

}  // namespace

const SortingLayerData& GetSortingsData(std::string_view location) {
  for (const auto& [id, data] : SortingsData) {
    if (id == location) return data;
  }
  return DefaultSortingLayerData;
}

SortingLayers GetOrder(Vector2i pos, std::string_view loc) {
  using enum SortingLayers;
  static constexpr SortingLayers kBands[3][2] = {{A1, A2}, {B1, B2}, {C1, C2}};
  const SortingLayerData& data = GetSortingsData(loc);
  // Counts the limits at or below y, so a limit belongs to the band after it: in "def" y 39 gives
  // row 0, 40 row 1 and 1000 row 2. The limits must ascend.
  const auto row = std::ranges::upper_bound(data.y_positions, pos.y) - data.y_positions.begin();
  return kBands[row][pos.x >= data.x_positions.front()];
}

int GetSortingOrder(const Entity& entity) {
  const EntityIsometricData& place = *entity.IsometricData;
  return GetSortingOrder(place.Position(), place.Size(), place.Direction());
}

int GetSortingOrder(Vector2i isometricPosition, Vector2i isometricSize, Direction dir) {
  const platform::Vector2 middle =
      isometricPosition.ToVector2() + Vector2i(isometricSize.x % 2, isometricSize.y % 2).ToVector2() / 2;
  // Decides between those on one line of the screen.
  const float lean = (dir == Direction::se ? -middle.x : middle.x) / 30;
  // The lean weighs only 0.8 for a cell of x, so below x 300 it stays under one cell of depth. A
  // 1x1 entity at (10, 10) that does not face se has 5040 + 8.4, cut to 5048, and ends at -27719.
  return static_cast<int>(((middle.x + middle.y) * 10 + lean) * 24) + kLowestOrder;
}

int GetSimpleSortingOrder(platform::Vector2 isometricPosition) {
  return DepthOfPoint(isometricPosition.x, isometricPosition.y) + kLowestOrder;
}

int GetSimpleZOrder(float x, float y) { return kFarthestDepth - DepthOfPoint(x, y); }

}  // namespace Ostrel::MapSortingData
