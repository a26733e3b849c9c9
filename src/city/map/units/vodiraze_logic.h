#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

class BuildingEntity;
class Entity;
class UnitBehaviourBase;

// While its quest is open, enough knocking on the buildings at home brings the monster out of one of them.
class VodirazeLogic final : public platform::Counted {
 public:
  static constexpr int kQuest = 1448, kQuestBuilding = 3014;
  static constexpr int MIN_BUILDING_CLICKS = 5, MAX_BUILDING_CLICKS = 15;  // the latter is never reached

  VodirazeLogic();
  void Dispose();

  void CheckShowDuzid();
  void RndClicks();
  void StopShowDuzid();

 private:
  bool FindBuilding();
  bool NeedShowVodiraze() const;
  void CountKnocks();

  void OnQuestStarted(int questId);
  void OnEntityInteract(Entity& entity, bool isBuildingMode);
  void OnBuildStepFinished();
  void OnDuzidDestroyed();

  bool showDuzid = false;
  platform::Ref<UnitBehaviourBase> duzid;
  int buildingClicks = 0;  // never reset: once it has been out, any knock may bring it again
  int needBuildingClicks = 0;
  platform::Ref<BuildingEntity> buildingEntity;
};

}  // namespace Ostrel
