#pragma once

#include "city/tutorials/tutorial_step.h"

// The tutorials that teach the map itself. One that finds nothing to show has no steps.
namespace Ostrel {

class CivilianTooltip;
class UnitBehaviourBase;
struct EntitySearchEngine;

struct ZoomTutorial final : BaseTutorial {
  ZoomTutorial();
};

struct MoveEntityTutorial final : BaseTutorial {
  MoveEntityTutorial();
};

struct RotateEntityTutorial final : BaseTutorial {
  RotateEntityTutorial();
};

// For one that stands on land which is not the player's, it starts the tutorial of that land instead.
struct ObstacleTutorial final : BaseTutorial {
  ObstacleTutorial();
  explicit ObstacleTutorial(int obstacleEntityId);
  explicit ObstacleTutorial(EntitySearchEngine filter);
};

struct RemoveSpecificObstacleTutorial final : BaseTutorial {
  explicit RemoveSpecificObstacleTutorial(int obstacleEditorId);
};

struct ShowExpansionTutorial final : BaseTutorial {
  explicit ShowExpansionTutorial(int id);
};

class ShowManyExpansionsTutorial final : public BaseTutorial {
 public:
  explicit ShowManyExpansionsTutorial(int needExpansionsCount);

 private:
  std::vector<int> GetExpansionsToUnlock(std::string_view location);
  void CheckNeighbors(int id, std::vector<int>& listed);
  void ShowLandHere();
  bool TravelTo(std::string_view location);  // and shows its land
  bool TravelToLand(bool evenIfLocked);

  const int needExpansionsCount;
  std::optional<int> expansionLockedByLevelOrBuilding;  // the last that was met
};

class OpenExpeditionZoneTutorial final : public BaseTutorial {
 public:
  OpenExpeditionZoneTutorial(std::string_view locationId, int zoneId);

 private:
  void FindEntity(int zoneId);
};

// The citizen stands still meanwhile.
class ShowCivilianTooltipTutorial final : public BaseTutorial {
 public:
  ShowCivilianTooltipTutorial(CivilianTooltip& tooltip, bool canPass);
  void End() override;

 private:
  void OnTooltipClosed();

  platform::Ref<CivilianTooltip> tooltip;
  platform::Ref<UnitBehaviourBase> citizen_;
};

struct TravelTutorial final : BaseTutorial {
  explicit TravelTutorial(std::string_view location);
  explicit TravelTutorial(std::vector<std::string> locations);  // to another one, if possible no expedition
};

}  // namespace Ostrel
