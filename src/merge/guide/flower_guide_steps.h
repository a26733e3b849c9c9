#pragma once

#include "merge/guide/guide_steps.h"

// The first moments in the flower garden. Each waits for one thing to happen.
namespace Vestra {

class FlowerGardenInventoryController;

// He comes to its board, and is told what it is for.
class TutorialStepFlowerGardenFirstMissionGame final : public GuideStep {
 private:
  void Register() override;
};

// A hand points at a factory that can start,
class GuideStepFlowerGardenFactoryFirstQuestReady final : public GuideStep {
 private:
  void Register() override;
};

// until one does.
class GuideStepFlowerGardenFactoryFirstWork final : public GuideStep {
 private:
  void Register() override;
};

// What a grown flower is good for.
class GuideStepFlowerGardenSpawnMaxFlower final : public GuideStep {
 private:
  void Register() override;
};

// How a stored one comes back.
class GuideStepFlowerGardenFactoryFirstInventory final : public GuideStep {
 private:
  void Register() override;

  platform::Need<FlowerGardenInventoryController> inventory_;
};

}  // namespace Vestra
