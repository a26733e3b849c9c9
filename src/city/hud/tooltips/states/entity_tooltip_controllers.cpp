/*
 * Chooses the tooltip of a building and reports each change through OnSetTooltip. Init waits for
 * the construction to finish, or goes on at once if it has, and InitBuiltBuilding then subscribes
 * the derived controller to its own sources. Their handlers end in SetTooltip, which holds the
 * current choice.
 */
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"

#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/states/production_queue_state.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/slots/random_quest_manager.h"
#include "city/tutorials/tutorial_controller.h"
#include "platform/files/key_value_file.h"

namespace Ostrel {

using namespace platform;

BuildingEntityTooltipController::BuildingEntityTooltipController(BuildingEntity& entity) : entity(entity) {}

// Kept out of the constructor because it can reach the virtual InitBuiltBuilding, which needs the
// derived object complete. The direct call at the end covers a building that is already finished.
void BuildingEntityTooltipController::Init() {
  entity->OnDestroyEventView.Add(this, [this] { Untie(); });
  entity->OnBuildStepFinished.Add(this, &BuildingEntityTooltipController::OnBuildStepFinished);
  OnBuildStepFinished();
}

void BuildingEntityTooltipController::OnBuildStepFinished() {
  if (!entity->IsBuildingFinished()) return;
  // Removed first, so a later step cannot subscribe the derived controller a second time.
  entity->OnBuildStepFinished.Remove(this, &BuildingEntityTooltipController::OnBuildStepFinished);
  InitBuiltBuilding();
}

// Stores the value before raising the event, so a listener that asks Tooltip() gets the new one.
// Setting zzz over zzz raises nothing; without an EntityBehaviour the value is kept silently.
void BuildingEntityTooltipController::SetTooltip(std::optional<TooltipType> value) {
  if (std::exchange(tooltip, value) != value && entity->EntityBehaviour)
    OnSetTooltip(*entity->EntityBehaviour);
}

void AdministrationTooltipController::InitBuiltBuilding() {
  TutorialController& tutorials = TheTutorials();
  if (tutorials.firstStartTutorialFinished) return FollowStickerbook();
  // Until the tutorial ends no tooltip is chosen; Take(1) keeps FollowStickerbook from subscribing
  // twice.
  tutorials.StartTutorFinishedObservable().Take(1).Subscribe(
      this, &AdministrationTooltipController::FollowStickerbook);
}

void AdministrationTooltipController::FollowStickerbook() {
  TheStickerbook().HaveNotification().Subscribe(this, [this](bool haveNotification) {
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

// Finished goods are tested first and so win over the custom picture. With neither, the choice is
// cleared.
void CraftTooltipController::Evaluate() {
  const auto* queue = entity->StateAs<ProductionQueueState>();
  if (queue && queue->IsAnyComplete()) return SetTooltip(TooltipType::productionQueueComplete);
  if (customTooltipEnabled && entity->IsIn(EntityStateType::Waiting))
    return SetTooltip(TooltipType::customForEntity);
  SetTooltip({});
}

OrderboardTooltipController::OrderboardTooltipController(BuildingEntity& entity,
                                                         RandomQuestManager& orderManager)
    : BuildingEntityTooltipController(entity), orderManager(orderManager) {}

void OrderboardTooltipController::InitBuiltBuilding() {
  RandomQuestManager& orders = *orderManager;
  orders.OnQuestStarted.Add(this, [this] { SetUserSawQuestStarted(false); });
  orders.OnQuestViewed.Add(this, [this] { SetUserSawQuestStarted(true); });
  // A slot that is already free at the start resets the flag to not seen.
  if (!orders.FreeSlotIndexes().empty()) SetUserSawQuestStarted(false);
  // StartWith makes Evaluate run once on subscribing, before any of the four signals has come.
  Merge(orders.QuestStartedObservable().Signal(), orders.QuestFinishedObservable().Signal(),
        orders.QuestDroppedObservable().Signal(), orders.CanRemoveChangedObservable().Signal())
      .StartWith(Nothing())
      .Subscribe(this, &OrderboardTooltipController::Evaluate);
}

void OrderboardTooltipController::Evaluate() {
  // With no slots any_of gives false, so the board shows zzz.
  const bool isAnyReady =
      std::ranges::any_of(orderManager->Slots(), [](const auto& slot) { return slot->CanComplete(); });
  SetTooltip(isAnyReady ? TooltipType::checkmark : TooltipType::zzz);
}

// The building's id is part of the key, so each board keeps its own flag.
void OrderboardTooltipController::SetUserSawQuestStarted(bool saw) const {
  Preferences().Set(Format("userSawQuestStarted{}", entity->Id()), saw ? 1 : 0);
}

}  // namespace Ostrel
