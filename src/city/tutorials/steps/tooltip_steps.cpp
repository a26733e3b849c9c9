#include "city/tutorials/steps/tooltip_steps.h"

#include "city/economy/currency_manager.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/move_tooltips.h"
#include "city/hud/tooltips/actions/timer_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- MapTooltipTutorialStep

bool MapTooltipTutorialStep::Validate() {
  tooltip = TheActionTooltips().Tooltip();
  return MapEntityTutorialStep::Validate() && tooltip && IsWanted(*tooltip);
}

void MapTooltipTutorialStep::Start(Ostrel::Entity&) {
  SetBlockInput(true);
  SetTooltipInteractable(true);
}

void MapTooltipTutorialStep::SetHoleToTooltipButton(Button& button, float angle) {
  SetHoleToTooltipInternal(button, angle).OwnedBy(this);
}

Task<> MapTooltipTutorialStep::SetHoleToTooltipInternal(Ref<Button> button, float angle) {
  do co_await NextFrame();
  while (tooltip && !tooltip->Opened());
  if (!button) co_return;
  UILock->UnlockChild(button->Object());
  SetHoleInfo(*button, angle);
}

void MapTooltipTutorialStep::SetHoleInfo(Button& button, float holeViewAngle) {
  CreateHole().SetTo(button, {.side = holeViewAngle, .canPass = CanPass});
}

// --- TStepActionWithObject

bool TStepActionWithObject::IsWanted(const ActionTooltip& open) const {
  return dynamic_cast<const MapActionTooltip*>(&open);
}

void TStepActionWithObject::Start(Ostrel::Entity& target) {
  MapTooltipTutorialStep::Start(target);
  MapStepAbility = MapStepAbility::None;
  const bool turns = moveAction == MoveActionTutorialType::rotate;
  if (turns) target.IsometricData->OnDirectionChanged.Add(this, &TutorialStep::Finish);
  target.IsometricData->OnMoveActionFinish.Add(this, &TutorialStep::Finish);
  const auto& buttons = static_cast<const MapActionTooltip&>(*tooltip);
  // Its buttons hang below it, and further down the HUD would cover them.
  ScrollTo(cameraPlace.value_or(Cell()),
           {this, [this, button = turns ? buttons.RotateButton : buttons.OkButton] {
              if (button) SetHoleToTooltipButton(*button, 0);
            }});
}

void TStepActionWithObject::SetHoleInfo(Button& button, float holeViewAngle) {
  Hole& hole = CreateHole();
  callbackInitHole(hole, button.Object());
  hole.SetTo(button, {.side = holeViewAngle, .canPass = CanPass});
}

// --- Speeding up

bool ClickSpeedUpStep::IsWanted(const ActionTooltip& open) const {
  return dynamic_cast<const SpeedUpTooltip*>(&open);
}

void ClickSpeedUpStep::Start(Ostrel::Entity& target) {
  MapTooltipTutorialStep::Start(target);
  if (!target.IsIn(EntityStateType::Timer)) return Finish();
  const Ref<Button> button = static_cast<const SpeedUpTooltip&>(*tooltip).SpeedUpButton;
  tooltip->OnClosed.Add(this, &TutorialStep::Finish);
  button->OnClick.Add(this, &TutorialStep::Finish);
  uiLockRaycast = New<TutorialLock>(UIController::Instance->Object(), TutorialLock::Type::Raycast);
  uiLockRaycast->UnlockChild(button->Object());
  ScrollTo(CameraPlace(), {this, [this, button] { SetHoleToTooltipButton(*button, -90); }});
}

void ClickSpeedUpStep::OnEndStep() {
  if (uiLockRaycast) uiLockRaycast->UnlockAll();
  MapTooltipTutorialStep::OnEndStep();
}

bool CooldownSpeedUpStep::IsWanted(const ActionTooltip& open) const {
  return dynamic_cast<const CooldownSpeedUpTooltip*>(&open);
}

void CooldownSpeedUpStep::Start(Ostrel::Entity& target) {
  MapTooltipTutorialStep::Start(target);
  const Ref<Button> button = static_cast<const CooldownSpeedUpTooltip&>(*tooltip).SpeedUpButton();
  button->OnClick.Add(this, &TutorialStep::Finish);
  target.OnEntityStateChanged.Add(this, &CooldownSpeedUpStep::OnStateChanged);
  ScrollTo(CameraPlace(), {this, [this, button] {
                             if (button) SetHoleToTooltipButton(*button, -90);
                           }});
}

void CooldownSpeedUpStep::OnStateChanged(const Ptr<EntityState>& state) {
  const auto* site = dynamic_cast<const BuildingState*>(state.Get());
  if (!site || site->BuildingStateType != BuildingStateType::CooldownComplete) return;
  SetBlockInput(false);
  FinishOnTap();
  PointAtEntity();
}

void WaitActionTooltipStep::OnStartStep() {
  LockUI();
  SetBlockInput(true);
  TheActionTooltips().OnTooltipOpened.Add(this, &TutorialStep::Finish);
}

// --- RemoveObstacleStep

Ptr<TutorialAssistData> RemoveObstacleStep::DirectionHint() {
  return Bubble("#MOBILE_LEE_EXPEDITION_DIRECTION_HINT", {.Portrait = "luna"});
}

void RemoveObstacleStep::AddRemoveObstacleStep(TutorialSteps& steps, Entity& entity, bool showTooltip) {
  if (entity.As<ObstacleEntity>())
    steps.push_back(New<RemoveObstacleStep>(Always(entity), showTooltip));
  else
    steps.push_back(New<TStepToClickBuilding>(entity));
  if (!showTooltip) steps.back()->AssitData = DirectionHint();
}

void RemoveObstacleStep::OnStartStep() {
  MapTutorialStep::OnStartStep();
  const Ptr<Entity> obstacle = obstacle_();
  if (!obstacle || !obstacle->EntityBehaviour) return Finish();
  EntityBeh = obstacle->EntityBehaviour;
  // To select it a second time would be to clear it.
  MapInput().SelectObject({});
  SetBlockInput(true);
  if (auto* selectable = dynamic_cast<ISelectable*>(EntityBeh->InputHandler().Get()))
    selectable->OnUnSelected.Add(this, &TutorialStep::Finish);
  ScrollTo(obstacle->IsometricData->Position(), {this, &RemoveObstacleStep::OnCamArrived});
}

void RemoveObstacleStep::OnCamArrived() {
  if (!EntityBeh) return Finish();
  SetBlockInput(false);
  if (!showTooltip) {
    Hole& hole = CreateHole();
    hole.SetTo(*EntityBeh, 0, CanPass);
    return hole.SkipByAnyClick(true);
  }
  MapInput().SelectObject(dynamic_cast<ObstacleInputHandler&>(*EntityBeh->InputHandler()));
  if (IsLeft()) return;
  const Ref<ActionTooltip> tooltip = EntityBeh->TooltipHelper->ActiveTooltip;
  const Ref<Button> button = tooltip ? tooltip->Object().FindBelow<Button>() : nullptr;
  if (!button) return EndCurrentTutorial();
  // What he lacks is offered only when the lesson is over.
  button->OnClick.Add(this, [this] {
    if (!IsLeft()) Finish();
  });
  UILock->UnlockChild(tooltip->Object());
  constexpr float fromLowerRight = -135;  // between the price and what is cleared
  const auto point = [this, button] {
    CreateHole().SetTo(*button, {.side = fromLowerRight, .canPass = CanPass});
  };
  if (tooltip->Opened()) return point();
  tooltip->OnOpened.Add(this, point);
}

// --- UnlockExpansionStep

void UnlockExpansionStep::OnStartStep() {
  MapTutorialStep::OnStartStep();
  const ProfileController& player = TheProfile();
  if (player.ExpansionsManager->IsExpansionUnlocked(Id)) return Finish();
  if (!player.ExpansionsManager->CanUnlock(Id)) return EndCurrentTutorial();
  SetBlockInput(true);
  player.ExpansionsManager->OnExpansionUnlocked.Add(this, [this](int unlocked) {
    if (unlocked == Id) Finish();
  });
  player.CurrencyManager->OnNotEnoughToBuy.Add(this, &TutorialStep::EndCurrentTutorial);
  TheActionTooltips().OnBuyExpansionTooltipOpened.Add(this, &UnlockExpansionStep::OnTooltipOpened);
  const Vector3 corner = MapUtils::MakePixelsFromIsometric(Expansions::GetExpansionPosition(Id));
  TheActionTooltips().CreateTooltip(ActionTooltipType::BuyExpansion,
                                    *New<ExpansionTooltipTarget>(Id, corner));
}

void UnlockExpansionStep::OnTooltipOpened(ActionTooltip& tooltip) {
  UILock->UnlockChild(tooltip.Object());
  // Over the middle of the land. Until that is in view it keeps to the edge of the screen.
  constexpr int half = Expansions::EXPANSION_SIZE / 2;
  ScrollTo(Expansions::GetExpansionPosition(Id) + Vestra::Vector2i(half, half),
           {this, [this, shown = Ref(tooltip)] {
              if (!shown) return EndCurrentTutorial();
              CreateHole().SetTo(RectTransform::Of(shown->Object()), {.canPass = CanPass, .sizeScale = 2});
            }});
}

}  // namespace Ostrel
