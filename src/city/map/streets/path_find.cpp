/*
 * Searches breadth first from a cell and leaves in each cell it reaches the step that led there.
 * FindPathPoint collects the pedestrians it meets, and GetPedestrianPath then reads those steps
 * backwards. The marks belong to the last search only, so paths have to be read before the next
 * one.
 */
#include "city/map/streets/path_find.h"

#include "city/map/streets/path_map.h"
#include "city/map/units/ai/pedestrian_ai.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;
using Vestra::Vector2i;

Vector2i PathStep::Way() const { return DeltaPos[direction] * (isCrossing ? kCrossingSteps : 1); }

PathFind::PathFind(PathMap& map) : pathMap(map) {}

std::vector<Ref<PathMapAIPedestrian>> PathFind::FindPathPoint(Vector2i cell, int dir, int maxRange) {
  if (marks.Side() != pathMap->Size()) marks = CellArray<Mark>(pathMap->Size());
  ++currentPathFind;
  lastLayers = maxRange;
  nextCells.clear();
  AddPoint(cell + pathMap->Indent(), {dir});

  std::vector<Ref<PathMapAIPedestrian>> found;
  for (int layer = 0; layer < maxRange && !nextCells.empty(); ++layer) {
    // One pass is one step of the wave, and a crossing counts as one step although it spans
    // several cells.
    currentCells.swap(nextCells);
    nextCells.clear();
    for (auto here = currentCells.rbegin(); here != currentCells.rend(); ++here) {
      PathMapAI* const unit = pathMap->GetInteraction(here->pos).Get();
      if (auto* const pedestrian = dynamic_cast<PathMapAIPedestrian*>(unit)) found.emplace_back(pedestrian);
      Spread(*here);
    }
  }
  return found;
}

void PathFind::Spread(const PathCell& from) {
  const PathValue value = (*pathMap)[from.pos];
  const Directions onward = (value.Pavements() | value.Crossings()) & ~Only(Opposite(from.dir));
  for (int direction = 0; direction < kDirections; ++direction) {
    if (!Has(onward, direction)) continue;
    // Pavement wins where both lead the same way; a crossing jumps over the cells between without
    // marking them.
    const PathStep step{direction, !Has(value.Pavements(), direction)};
    AddPoint(from.pos + step.Way(), step);
  }
}

void PathFind::AddPoint(Vector2i pos, PathStep step) {
  // The bounds come first, as GetDebugData indexes the marks. Marking a cell when it is queued
  // keeps it from being queued twice.
  if (!marks.Contains(pos) || GetDebugData(pos)) return;
  marks.Set(pos, {currentPathFind, step});
  nextCells.push_back({pos, step.direction});
}

std::vector<PathStep> PathFind::GetPedestrianPath(const PathMapAIPedestrian& pedestrian) const {
  std::vector<PathStep> path;
  Vector2i pos = pedestrian.nextPosition();
  while (std::ssize(path) < lastLayers) {
    const std::optional<PathStep> came = GetDebugData(pos);
    if (!came) break;
    // The start cell carries a mark as well, so the path goes one step beyond it, against the
    // direction given to the search.
    path.push_back({Opposite(came->direction), came->isCrossing});
    pos += path.back().Way();
  }
  return path;
}

std::optional<PathStep> PathFind::GetDebugData(Vector2i pos) const {
  const Mark& mark = marks[pos];
  // Fresh marks hold search 0, which would match before the first search.
  if (currentPathFind == 0 || mark.search != currentPathFind) return {};
  return mark.step;
}

}  // namespace Ostrel
