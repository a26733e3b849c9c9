/*
 * Shows tooltips over citizens who carry event quests and keeps them in step with their quest
 * slots. The controller creates a tooltip for a unit and finds it again by that unit. The tooltip
 * listens to the quest manager and the promotion, picks one of its states from the slot and
 * follows the unit each frame until the unit or the quest is gone. The state for a running quest
 * cycles through the unfinished tasks, driven by its animation through UpdateNextExercise.
 */
#include "city/quests/events/citizens/civilian_tooltips.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/quests/characters_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/map_object.h"
#include "city/map/map_utils.h"
#include "city/map/units/unit_behaviour_base.h"
#include "city/quests/events/citizens/citizen_list.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/quests/exercises/exercise.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RandomQuestCivilianTooltipState) {
  BASE(Component);
  FIELDS(type, animator, back, completed, iconImages, checkmarks);
  OPERATIONS(UpdateNextExercise);
}

void RandomQuestCivilianTooltipState::UpdateState(std::vector<Ptr<Exercise>> open) {
  // With no open task the last look is kept. The return also protects size() - 1 below, which
  // would wrap around for an empty list.
  if (open.empty()) return;
  exercises = std::move(open);
  // One task that is ready to be handed in is enough to switch the background to the completed
  // one.
  const bool isAnyReady = std::ranges::any_of(exercises, &Exercise::CanRemove);
  back->SetActive(!isAnyReady);
  completed->SetActive(isAnyReady);
  if (exercises.size() < 2) imageIndex = 0;
  // The list may have shrunk since the last turn: index 2 in a list that now has 2 tasks becomes
  // 1. The place in the cycle is otherwise kept, so updates do not restart it.
  exerciseIndex = std::min(exerciseIndex, exercises.size() - 1);
  ShowExercise();
  animator->SetFlag("animationEnabled", exercises.size() > 1);
}

void RandomQuestCivilianTooltipState::UpdateNextExercise() {
  // Icons and tasks wrap separately. With 2 icons and 3 tasks the pairs run (0,0), (1,1), (0,2),
  // (1,0), so the icon being brought in gets the next task while the other keeps its own.
  imageIndex = (imageIndex + 1) % iconImages.size();
  exerciseIndex = (exerciseIndex + 1) % exercises.size();
  ShowExercise();
}

void RandomQuestCivilianTooltipState::ShowExercise() {
  checkmarks[imageIndex]->SetActive(exercises[exerciseIndex]->CanRemove());
  IconsManager::Instance->SetIconByExerciseDescription(*iconImages[imageIndex],
                                                       *exercises[exerciseIndex]->Description);
}

// --- The tooltip

DESCRIBE(CivilianTooltip) {
  BASE(AnimatedTooltip);
  FIELDS(button, states);
}

Ref<CivilianTooltip> CivilianTooltip::Of(const RandomQuestSlotBase& slot) {
  // A slot may have no character, or a character without a unit on the map, and an empty reference
  // is returned for both.
  if (!slot.Character || !slot.Character->Unit) return {};
  return TooltipController::Instance->CivilianTooltipController->GetTooltip(*slot.Character->Unit);
}

void CivilianTooltip::Init(UnitBehaviourBase& unit, RandomQuestPromotion& event, PromotionQuestSlot& slot) {
  AnimatedTooltip::Init();
  Civilian = unit;
  promotion = event;
  questSlot = slot;
  tooltipPivot = TheDataBase().CharactersDB->GetCharacterData(slot.Character->Id())->TooltipPivot;
  button->OnClick.Add(this, &CivilianTooltip::OnClick);
  unit.OnDestroyed.Add(this, [this] { Close(); });
  FollowQuest();
  UpdateState();
  // Called at once so that the tooltip is already in place before its first frame update.
  OnLateUpdate();
}

void CivilianTooltip::FollowQuest() {
  RandomQuestManager& quests = *promotion->QuestManager;
  quests.OnQuestStarted.Add(this, &CivilianTooltip::UpdateState);
  quests.OnQuestExerciseChanged.Add(this, &CivilianTooltip::UpdateState);
  promotion->OnQuestProgress.Add(this, &CivilianTooltip::UpdateState);
  const auto closeWithQuest = [this](const QuestEventData& ended) {
    // The manager reports the end of quests in other slots too, so the slot is compared first.
    if (ended.Slot == questSlot) Close();
  };
  quests.OnQuestFinished.Add(this, closeWithQuest);
  quests.OnQuestDropped.Add(this, closeWithQuest);
  promotion->OnStartGettingAward.Add(this, [this] {
    if (promotion->IsLastNonRepeatableStage()) Close();
  });
}

void CivilianTooltip::OnLateUpdate() {
  // A closing tooltip stays where it is. One whose unit is gone starts to close instead of reading
  // a position.
  if (ClosingStarted()) return;
  if (!Civilian) return Close();
  // The pivot raises the point in world units before the conversion to the canvas, so the height
  // over the citizen follows the map's view.
  Object().SetPosition(
      MapUtils::MakeCanvasFromWorld(Civilian->Object().Position() + Vector3{0, tooltipPivot, 0}));
}

void CivilianTooltip::UpdateState() {
  using enum RandomQuestCivilianTooltipState::Type;
  if (ClosingStarted()) return;
  // Activation is checked first: a slot waiting for its quest shows the loader, then one with a
  // quest shows its tasks, and an empty one the unknown look.
  const auto wanted = questSlot->IsActivatingQuest ? Loader : questSlot->Quest ? Quest : Unknown;
  for (const auto& state : states) {
    SetShown(*state, state->type == wanted);
    if (state->type != wanted || wanted != Quest) continue;
    std::vector<Ptr<Exercise>> open = questSlot->Quest->Exercises;
    // Works on a copy of the list, so finished tasks disappear from the tooltip and stay in the
    // quest.
    std::erase_if(open, [](const Ptr<Exercise>& task) { return task->IsFinished(); });
    state->UpdateState(open);
  }
}

void CivilianTooltip::OnClick() {
  // While the event is merely showed, a tap leads to the event's window and no quest is activated.
  if (promotion->Status() == PromotionStatus::showed) return promotion->ShowWindow();
  if (!questSlot->Quest) promotion->ActivateQuestInFreeSlot(questSlot->Id);
  UpdateState();
  TheWindows().OpenWindowOnTop(promotion->QuestWindowPrefabPath(), CitizenExerciseData{questSlot, promotion});
}

// --- All of them

void CivilianTooltipController::CreateTooltip(UnitBehaviourBase& civilian, RandomQuestPromotion& promotion,
                                              PromotionQuestSlot& slot) {
  // GetTooltip passes over tooltips that are closing, so a new one may be made for the same unit
  // while the old one fades.
  if (GetTooltip(civilian))
    return Vestra::Report::Error(
        Format("Tooltip for character with id {} already exists", slot.Character->Id()));
  if (slot.IsCooldown())
    return Vestra::Report::Error("trying to create civilian tooltip for quest on cooldown");
  // References to destroyed tooltips turn false, and they are dropped here so that the list does
  // not grow with every citizen.
  std::erase_if(tooltips_, [](const Ref<CivilianTooltip>& tooltip) { return !tooltip; });
  tooltips_.push_back(ResourcesManagerExt::InstantiatePrefab<CivilianTooltip>(
      *ResourcesManager::Instance, CivilianTooltip::PREFAB_PATH, &UIController::Instance->ActionTooltips()));
  tooltips_.back()->Init(civilian, promotion, slot);
}

Ref<CivilianTooltip> CivilianTooltipController::GetTooltip(const UnitBehaviourBase& civilian) const {
  for (const Ref<CivilianTooltip>& tooltip : tooltips_) {
    if (tooltip && !tooltip->ClosingStarted() && tooltip->Civilian.Get() == &civilian) return tooltip;
  }
  return {};
}

void CivilianTooltipController::OnInputModeChanged(InputMode inputMode) {
  for (const Ref<CivilianTooltip>& tooltip : tooltips_) {
    // Tooltips are hidden while the player is building and come back with any other mode.
    if (tooltip) SetShown(*tooltip, inputMode != InputMode::Building);
  }
}

}  // namespace Ostrel
