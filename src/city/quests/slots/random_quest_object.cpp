/*
 * Draws one quest slot and the exercise shown in it. Show picks one of three looks from the slot:
 * a quest, a rest with its timer, or a spinner when there is neither. BingoExerciseObject shows an
 * exercise's icon and count and refreshes the count through the exercise's events. Both objects
 * can be filled again, so handlers have to be removed from the old exercise or timer before the
 * pointer to it is replaced.
 */
#include "city/quests/slots/random_quest_object.h"

#include "city/hud/icons/icons_manager.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoExerciseObject) {
  BASE(Component);
  FIELDS(Icon, CountField);
}

BingoExerciseObject& BingoExerciseObject::Crete(SceneObject& layout, Exercise& shown,
                                                Vestra::Callback<> exerciseCountChange) {
  const auto line =
      ResourcesManagerExt::InstantiatePrefab<BingoExerciseObject>(*ResourcesManager::Instance, PATH, &layout);
  line->Init(shown, std::move(exerciseCountChange));
  return *line;
}

void BingoExerciseObject::Init(Exercise& shown, Vestra::Callback<> countChange) {
  // Must run while exercise still points to the old one, or that one would go on updating this
  // object.
  ClearSubscriptions();
  exercise = shown;
  exerciseCountChange = std::move(countChange);
  shown.OnChanged.Add(this, &BingoExerciseObject::UpdateCount);
  shown.OnCountVusialChanged.Add(this, &BingoExerciseObject::OnCountChanged);
  IconsManager::Instance->SetItemIconToImage(*Icon, shown.Description->Icon);
  // Called directly to fill in the first count, which means that the caller's callback already
  // runs during Init.
  OnCountChanged();
}

void BingoExerciseObject::ClearSubscriptions() {
  // Before the first Init there is nothing to detach from.
  if (!exercise) return;
  exercise->OnChanged.Remove(this, &BingoExerciseObject::UpdateCount);
  exercise->OnCountVusialChanged.Remove(this, &BingoExerciseObject::OnCountChanged);
}

void BingoExerciseObject::OnCountChanged() {
  exerciseCountChange();
  UpdateCount();
}

void BingoExerciseObject::UpdateCount() {
  // The count is hidden once the exercise has finished.
  CountField->Object().SetActive(exercise->State != ExerciseState::Finished);
  CountField->SetText(
      Format("{}/{}", exercise->Count().value_or(0), exercise->Description->Value.value_or(0)));
}

// --- RandomQuestObjectBase

DESCRIBE(RandomQuestObjectBase) {
  BASE(Component);
  FIELDS(MainProgressContainer, ExerciseElement, DescriptionField, CompleteContainer, ProcessContainer,
         WaitingContainer, Timer, WatingInfo, PriceCost, WaitCircle, ShowButton, RewardButton, HintButton,
         skipButton, checkMark);
  OPERATIONS(OnCompleteClick, OnSpeedUpClick, OnGetQuestClick, OnHelpClick, OnClickHint);
}

CanvasGroup& RandomQuestObjectBase::CanvasGroup() const { return *Object().Find<platform::CanvasGroup>(); }

void RandomQuestObjectBase::SetSlotId(int id) {
  slotId = id;
  // The slot number doubles as the place among siblings, so the objects stand in the order of the
  // row.
  Object().SetSiblingIndex(id);
}

void RandomQuestObjectBase::Show(const RandomQuestSlotBase& shown, int exerciseIndex) {
  exerciseInd = exerciseIndex;
  SetSlotId(shown.Id);
  timer = shown.Timer;
  // Only the presence of the timer is asked here, not whether it still runs. A slot with neither
  // quest nor timer shows the spinner and takes no clicks.
  const bool isPending = !shown.IsActive() && !timer;
  CanvasGroup().SetInteractable(!isPending);
  MainProgressContainer->SetActive(shown.IsActive());
  WaitingContainer->SetActive(!shown.IsActive() && !isPending);
  WaitCircle->SetActive(isPending);
  // Left to the subclass, which alone knows the type of quest.
  if (shown.IsActive()) CheckIsCompleted();
  if (!timer) return;
  Timer->SetTimer(*timer);
  // ClearSubscriptions takes this off again and needs the same timer pointer for it, so it has to
  // be called before the next Show.
  timer->OnTimer.Add(this, &RandomQuestObjectBase::OnTimer);
  WatingInfo->SetActive(true);
}

void RandomQuestObjectBase::ClearSubscriptions() {
  if (timer) timer->OnTimer.Remove(this, &RandomQuestObjectBase::OnTimer);
  ExerciseElement->ClearSubscriptions();
}

void RandomQuestObjectBase::UpdateSkip() {
  // Without a cost the exercise cannot be skipped, and the button is hidden.
  const std::optional<int> cost = exercise->SkipCost();
  skipButton->Object().SetActive(cost.has_value());
  if (cost) skipButton->UpdatePrice(*cost, false);
}

void RandomQuestObjectBase::OnTimer() {
  // The rest is over, so the spinner takes its place until the slot is shown anew.
  WaitingContainer->SetActive(false);
  WaitCircle->SetActive(true);
}

void RandomQuestObjectBase::OnGetQuestClick() {
  // A click counts only while the rest is running; after that there is nothing left to speed up.
  if (timer && timer->IsActive()) OnSpeedUpClick();
}

void RandomQuestObjectBase::OnHelpClick() {
  // The exercise returns an action, which is then run at once.
  if (exercise) exercise->GetHelpButtonAction()();
}

std::string RandomQuestObjectBase::HintText() const {
  const auto hint = exercise->Description->GetActionHintText();
  // Where the exercise has no hint of its own, its ordinary description is shown.
  return hint ? hint() : exercise->Description->GetDescriptionText();
}

void RandomQuestObjectBase::OnClickHint() { HintPanel::CreateExerciseHint(*HintButton, HintText()); }

}  // namespace Ostrel
