#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class BuildingEntity;

// Locks all on a location but the building that lifts it.
class Curse : public platform::Counted {
 public:
  int CurseBuilding = 0;

  virtual void CleanUp() {}
};

// A fog over the valley, until its keeper is built.
class ValleyCurse final : public Curse {
 public:
  void Init(platform::SceneObject& parent, bool isFriend);
  void CleanUp() override;

  platform::Event<> OnNeedRemove;  // it has blown away

 private:
  void OnBuildingStep();
  platform::Task<> RemoveCurse();

  platform::Ref<platform::SceneObject> fog_;
  platform::Ref<BuildingEntity> valleyKeeperEntity;
};

}  // namespace Ostrel
