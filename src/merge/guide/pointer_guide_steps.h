#pragma once

#include "merge/guide/guide_steps.h"

// Small lessons that only point at a button when its moment has come.
namespace Vestra {

class ItemStackController;
class LevelController;

class GuideStepShowCityBuildingTips final : public GuideStep {
 private:
  void Register() override;
  void Run();

  bool _enable = false;  // the panel is open
};

// The book's button in the lobby, once it has faded in.
class GuideStepShowClickBook final : public GuideStep {
 private:
  void Register() override;
  platform::Task<> Run();
};

// An item waits on the stack.
class GuideStepStackItem final : public GuideStep {
 public:
  explicit GuideStepStackItem(ItemType itemType) : itemType_(itemType) {}

 private:
  void Register() override;

  const ItemType itemType_;
  platform::Need<ItemStackController> stack_;
};

// The first level waits to be taken.
class GuideStepLevelUp final : public GuideStep {
 public:
  static constexpr char ClickPointId[] = "GuideStepLevelUp_ClickPoint";

 private:
  void Register() override;
  static void HideClickPoint();

  platform::Need<LevelController> level_;
};

// These two follow a conversation. Nothing is saved of them.
class GuideStepShowClickDialogueAfter final : public platform::Counted {
 public:
  // Without groups it does not wait for one.
  void Initialize(platform::Stream<bool> isDue, platform::Ref<platform::SceneObject> target,
                  std::string msg = {}, std::vector<int> dialogueGroups = {});
};

class GuideStepDialogueAfterOpenBoard final : public platform::Counted {
 public:
  using Funnel = AnalyticsController::FirstProgress_V2;
  void Initialize(int dialogueGroup, std::optional<Funnel> appEventV2 = {});

 private:
  platform::Task<> Run(std::optional<Funnel> appEventV2);
};

}  // namespace Vestra
