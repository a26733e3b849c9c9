#pragma once

#include <optional>
#include <vector>

#include "city/map/grid/cell_array.h"
#include "platform/object/counted.h"

namespace Ostrel {

class PathMap;
class PathMapAIPedestrian;

struct PathStep {
  int direction = 0;
  bool isCrossing = false;  // over a car road: three cells instead of one

  Vestra::Vector2i Way() const;
  bool operator==(const PathStep&) const = default;
};

// Draws pedestrians to a cell: a wave runs out from it over pavements and crossings, and whoever it meets can
// follow it back.
class PathFind final : public platform::Counted {
 public:
  explicit PathFind(PathMap& map);

  // From a map cell, as if it had been reached in this direction; the nearest come first.
  std::vector<platform::Ref<PathMapAIPedestrian>> FindPathPoint(Vestra::Vector2i cell, int dir, int maxRange);
  // Empty for one whom the last search has not met.
  std::vector<PathStep> GetPedestrianPath(const PathMapAIPedestrian& pedestrian) const;
  // How the last search came to an array cell.
  std::optional<PathStep> GetDebugData(Vestra::Vector2i pos) const;

 private:
  struct PathCell {
    Vestra::Vector2i pos;
    int dir;
  };

  void AddPoint(Vestra::Vector2i pos, PathStep step);
  void Spread(const PathCell& from);

  struct Mark {
    int search = 0;  // older ones count as not visited, so nothing is ever cleared
    PathStep step;
  };

  platform::Ref<PathMap> pathMap;
  CellArray<Mark> marks;  // anew only for a map of another size
  std::vector<PathCell> currentCells, nextCells;
  int currentPathFind = 0;
  int lastLayers = 0;
};

}  // namespace Ostrel
