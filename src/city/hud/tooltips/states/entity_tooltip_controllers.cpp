#include "city/hud/tooltips/states/entity_tooltip_controllers.h"

#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/states/production_queue_state.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"

namespace Ostrel {

using namespace platform;

BuildingEntityTooltipController::BuildingEntityTooltipController(BuildingEntity& entity) : entity(entity) {}

void BuildingEntityTooltipController::Init() {
  entity->OnDestroyEventView.Add(this, [this] { Untie(); });
  entity->OnBuildStepFinished.Add(this, &BuildingEntityTooltipController::OnBuildStepFinished);
  OnBuildStepFinished();
}

void BuildingEntityTooltipController::OnBuildStepFinished() {
  if (!entity->IsBuildingFinished()) return;
  entity->OnBuildStepFinished.Remove(this, &BuildingEntityTooltipController::OnBuildStepFinished);
  InitBuiltBuilding();
}

void BuildingEntityTooltipController::SetTooltip(std::optional<TooltipType> value) {
  if (std::exchange(tooltip, value) != value && entity->EntityBehaviour)
    OnSetTooltip(*entity->EntityBehaviour);
}

void AdministrationTooltipController::InitBuiltBuilding() {
  TutorialController& tutorials = *TutorialController::Instance;
  if (tutorials.firstStartTutorialFinished) return FollowStickerbook();
  tutorials.StartTutorFinishedObservable().Take(1).Subscribe(
      this, &AdministrationTooltipController::FollowStickerbook);
}

void AdministrationTooltipController::FollowStickerbook() {
  ProfileController::Instance->StickerbookController->HaveNotification().Subscribe(
      this, [this](bool haveNotification) {
        SetTooltip(haveNotification && StickerbookButton::HasNews() ? std::optional(TooltipType::stickerbook)
                                                                    : std::nullopt);
      });
}

CraftTooltipController::CraftTooltipController(CraftEntity& entity, bool customTooltipEnabled)
    : BuildingEntityTooltipController(entity), customTooltipEnabled(customTooltipEnabled) {}

void CraftTooltipController::InitBuiltBuilding() {
  Evaluate();
  entity->As<CraftEntity>()->SlotsChangedObservable().Subscribe(this, &CraftTooltipController::Evaluate);
  entity->OnEntityStateChanged.Add(this, &CraftTooltipController::Evaluate);
}

void CraftTooltipController::Evaluate() {
  const auto* queue = entity->StateAs<ProductionQueueState>();
  if (queue && queue->IsAnyComplete()) return SetTooltip(TooltipType::productionQueueComplete);
  if (customTooltipEnabled && entity->IsIn(EntityStateType::Waiting))
    return SetTooltip(TooltipType::customForEntity);
  SetTooltip({});
}

}  // namespace Ostrel
