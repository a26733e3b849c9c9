#pragma once

#include "city/tutorials/steps/map_steps.h"

namespace platform {
class Button;
}

// Steps that lead to a button of an action tooltip.
namespace Ostrel {

class ActionTooltip;

// The base of those whose tooltip is open already.
class MapTooltipTutorialStep : public MapEntityTutorialStep {
 public:
  using MapEntityTutorialStep::MapEntityTutorialStep;

 protected:
  virtual bool IsWanted(const ActionTooltip& open) const = 0;
  bool Validate() override;
  void Start(Ostrel::Entity& target) override;
  virtual void SetHoleInfo(platform::Button& button, float holeViewAngle);

  // The tooltip below the building then stands clear of the HUD's buttons.
  Vestra::Vector2i CameraPlace() const { return Cell() - Vestra::Vector2i(2, 2); }
  void SetHoleToTooltipButton(platform::Button& button, float angle);  // once the tooltip stands still

  platform::Ref<ActionTooltip> tooltip;

 private:
  platform::Task<> SetHoleToTooltipInternal(platform::Ref<platform::Button> button, float angle);
};

ENUM(MoveActionTutorialType, rotate, accept);

// Turns or puts down what the player has in his hand. With nothing there the tutorial goes on.
class TStepActionWithObject final : public MapTooltipTutorialStep {
 public:
  TStepActionWithObject(const TutorialStepOptions& options, EntityGetter gettingEntity,
                        MoveActionTutorialType moveAction, bool canDragCamera,
                        std::optional<Vestra::Vector2i> cameraPlace = {},
                        HolePreparation callbackInitHole = {})
      : MapTooltipTutorialStep(std::move(gettingEntity), options, canDragCamera),
        moveAction(moveAction),
        cameraPlace(cameraPlace),
        callbackInitHole(std::move(callbackInitHole)) {}

 private:
  bool IsWanted(const ActionTooltip& open) const override;
  void OnValidationFailed() override { Finish(); }
  void Start(Ostrel::Entity& target) override;
  void SetHoleInfo(platform::Button& button, float holeViewAngle) override;

  const MoveActionTutorialType moveAction;
  const std::optional<Vestra::Vector2i> cameraPlace;
  const HolePreparation callbackInitHole;
};

class ClickSpeedUpStep final : public MapTooltipTutorialStep {
 public:
  using MapTooltipTutorialStep::MapTooltipTutorialStep;

 private:
  bool IsWanted(const ActionTooltip& open) const override;
  void OnValidationFailed() override { Finish(); }
  void Start(Ostrel::Entity& target) override;
  void OnEndStep() override;

  platform::Ptr<TutorialLock> uiLockRaycast;
};

// When the pause runs out by itself, it leads to the building instead.
class CooldownSpeedUpStep final : public MapTooltipTutorialStep {
 public:
  using MapTooltipTutorialStep::MapTooltipTutorialStep;

 private:
  bool IsWanted(const ActionTooltip& open) const override;
  void Start(Ostrel::Entity& target) override;
  void OnStateChanged(const platform::Ptr<EntityState>& state);
};

class WaitActionTooltipStep final : public TutorialStep {
  void OnStartStep() override;
};

// Opens the obstacle's tooltip, and ends when the obstacle is let go. One that is out of reach is only shown.
class RemoveObstacleStep final : public MapTutorialStep {
 public:
  explicit RemoveObstacleStep(EntityGetter obstacle, bool showTooltip = true)
      : obstacle_(std::move(obstacle)), showTooltip(showTooltip) {}

  static void AddRemoveObstacleStep(TutorialSteps& steps, Entity& entity, bool showTooltip);
  static platform::Ptr<TutorialAssistData> DirectionHint();

 private:
  void OnStartStep() override;
  void OnCamArrived();

  const EntityGetter obstacle_;
  const bool showTooltip;
};

class UnlockExpansionStep final : public MapTutorialStep {
 public:
  explicit UnlockExpansionStep(int id, const TutorialStepOptions& options = {}, bool canDragCamera = false)
      : MapTutorialStep(options, canDragCamera), Id(id) {}

  const int Id;

 private:
  void OnStartStep() override;
  void OnTooltipOpened(ActionTooltip& tooltip);
};

}  // namespace Ostrel
