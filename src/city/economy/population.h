#pragma once

#include "platform/stream/event.h"

namespace Ostrel {

class BuildingEntity;
class Entity;
class EntityData;
struct EntityFinishMoveData;
struct PlayerInfoData;

// How many live in the player's city, and how many may. It follows the buildings by itself.
class Population final : public platform::Counted {
 public:
  explicit Population(const PlayerInfoData& playerInfo);  // the entities and the map must be there
  void Dispose() { Untie(); }

  int Current() const { return current; }
  int Max() const { return max; }
  int Delta() const { return max - current; }
  int CurrentAndUnfinished() const { return currentAndUnfinished; }  // with the houses being built
  platform::Event<int> OnCurrentPopulationChange, OnMaxPopulationChange;

  bool HavePopulation(int count) const { return current >= count; }
  static int GetNeedLimit(const EntityData& entityData);  // the room that it takes under the limit
  bool CheckMaxPopulationIsEnoughFor(const EntityData& entityData) const;
  // These also give the number that is needed; 0 when it needs none.
  bool CheckMaxPopulationIsEnoughFor(const EntityData& entityData, int& needLimit) const;
  bool CheckPopulationIsEnoughFor(const EntityData& entityData, int& needCount) const;
  void Recount();

 private:
  void OnMoveFinished(const EntityFinishMoveData& move);
  void OnBuildingFinished(BuildingEntity& building);
  void OnStored(Entity& entity);
  void AddMax(int change);

  int current = 0, max = 0, currentAndUnfinished = 0;
};

}  // namespace Ostrel
