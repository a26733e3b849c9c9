#pragma once

#include "city/tutorials/steps/map_steps.h"

// Steps that show something on the map instead of asking for a tap on an entity.
namespace Ostrel {

class Quest;
class SwitchZoom;

class MoveCameraStep final : public MapTutorialStep {
 public:
  explicit MoveCameraStep(Vestra::Vector2i position)
      : MapTutorialStep({.canPass = false}), position(position) {}

 private:
  void OnStartStep() override;

  const Vestra::Vector2i position;
};

// Teaches one direction of the pinch.
class ZoomStep final : public MapTutorialStep {
 public:
  ZoomStep(bool upScale, SwitchZoom& switchZoom, Quest& zoomQuest);

 private:
  void OnStartStep() override;
  void OnEndStep() override;

  const bool upScale;
  const platform::Ptr<SwitchZoom> switchZoom;
  const platform::Ptr<Quest> zoomQuest;
  platform::Ref<platform::SceneObject> handAnimation;
};

// Shows land that is not for sale yet. Any tap goes on.
class ClickLockedExpansionStep final : public MapTutorialStep {
 public:
  explicit ClickLockedExpansionStep(int expansionId) : expansionId(expansionId) {}

 private:
  void OnStartStep() override;
  void OnEndStep() override;

  const int expansionId;
  bool hasBorder_ = false;
};

// An arrow beside the traveller of an expedition, which stays until the tutorial ends.
class ShowEntityDirectionStep final : public MapTutorialStep {
 public:
  struct Arrow {
    std::string_view name;
    float angle;
    bool isMirrored;
  };
  static Arrow ArrowAlong(platform::Vector2 cells);

  explicit ShowEntityDirectionStep(EntityGetter target) : target_(std::move(target)) {}
  static void AdShowEntityDirection(TutorialSteps& steps, Entity& obstacleEntity);

 private:
  void OnStartStep() override;

  const EntityGetter target_;
};

}  // namespace Ostrel
