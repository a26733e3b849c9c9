#pragma once

#include "city/map/streets/path_find.h"
#include "city/map/units/ai/path_map_ai.h"

namespace Ostrel {

class Entity;

// Strolls over pavements and round what stands on the map, crosses roads, and visits buildings.
class PathMapAIPedestrian : public PathMapAI {
 public:
  static constexpr float kUsualEnterChance = .3f;

  bool allowOffRoadMovement = true, allowCrossingRoad = true, allowEnteringBuildings = true;
  float enterBuildingChance = kUsualEnterChance;  // at each door that it passes, until its next spawn

  UnitProcess Decide(UnitProcess requestStop) override;

  // After its present step it walks to where the last search of the path map began.
  void MoveOnFoundPath(bool respawnAfter, float speedModifier);

 protected:
  void Spawn(bool initial) override;
  bool TrySpawnFromBuilding(const Entity& e);
  bool HasWalkedIn() const;

 private:
  Streets::Directions DrawnToDoor(Streets::Directions allowed) const;
  UnitProcess MoveCrossRoad(int direction, UnitProcess requestStop = {});
  UnitProcess MoveOnPath(std::vector<PathStep> path, bool respawnAfter, float speedModifier);
  UnitProcess CheckMove(PathStep step);  // none when the way is gone
};

}  // namespace Ostrel
