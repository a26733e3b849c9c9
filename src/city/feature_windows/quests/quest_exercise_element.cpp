/*
 * Draws a quest's tasks and offers the next step for each. ExerciseView follows a running task:
 * Bind subscribes to its events under one binding token, and Reset drops them together, also when
 * the view is disabled. QuestExerciseElement::Show picks among a running, a failed, a not yet
 * started and a plain task. These paths pass through ReuseInternal, which puts the row back to a
 * bare state before progress, buttons or colours are laid over it. MergeQuestItem shows a single
 * goal of a merge task and leads to the board.
 */
#include "city/feature_windows/quests/quest_exercise_element.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_help.h"
#include "city/quests/quest_manager.h"
#include "core/reactive/disposables.h"
#include "merge/board_views/widgets/item_widgets.h"
#include "merge/quests/merge_quest_controller.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- MergeQuestItem

DESCRIBE(MergeQuestItem) {
  BASE(Component);
  FIELDS(_itemIcon, _textCount, _goComplete, _button);
}

void MergeQuestItem::SetData(const Vestra::QuestItem& item) {
  // A default item type means that the goal is a currency, so the icon is made from the currencies
  // and the amount.
  if (item.Type != Vestra::ItemType{}) {
    _itemIcon->SetItem(item.Type);
  } else {
    _itemIcon->SetItem(item.Currencies, item.Goal);
  }
  for (const auto& mark : _goComplete) mark->SetActive(item.IsComplete());
  _textCount->SetText(Format("{}/{}", item.Cur, item.Goal));
  // The same tile is filled again and again; without Clear a tap would also run the handlers of
  // earlier items.
  _button->OnClick.Clear();
  _button->OnClick.Add(this, [type = item.Type] { LeadToMainBoard(type); });
}

// --- ExerciseView

DESCRIBE(ExerciseView) {
  BASE(Component);
  FIELDS(HelpButton, HelpButtonText, UseButton);
  OPERATIONS(Remove);
}

void ExerciseView::Bind(Exercise& shown) {
  // Lets an earlier task go first, so that its events no longer redraw this view.
  Reset();
  exercise = shown;
  binding = New<Vestra::ObjectDisposable>();
  UpdateData();
  const Ref<ExerciseView> view = *this;
  // A change of count alone redraws just the count. The other two events can change which buttons
  // apply, so they redraw the whole view.
  shown.OnCountVusialChanged.Add(binding, [view] { view->UpdateCount(); });
  shown.OnChanged.Add(binding, [view] { view->UpdateData(); });
  shown.OnCanRemove.Add(binding, [view] { view->UpdateData(); });
}

void ExerciseView::Reset() {
  if (binding) {
    // The exchange empties binding before Untie runs, so a Reset that comes in meanwhile does not
    // untie twice. OnReset still finds the exercise in place.
    std::exchange(binding, nullptr)->Untie();
    OnReset();
  }
  exercise = nullptr;
}

void ExerciseView::Remove() {
  CityAudioController::Instance->PlaySound(AudioClipType::UseButton);
  // The view may have been reset by the time of the tap, so the task is tested here.
  if (exercise) exercise->Remove();
}

void ExerciseView::HideButtons() {
  HelpButton->Object().SetActive(false);
  UseButton->Object().SetActive(false);
}

// Offers one button at most: none for a finished task, handing in before help. It switches buttons
// on but not off, so HideButtons has to come first.
void ExerciseView::OfferNextStep() {
  if (exercise->IsFinished()) return;
  if (exercise->CanRemove()) return UseButton->Object().SetActive(true);
  if (const auto action = exercise->GetHelpButtonAction()) OfferHelp(exercise->GetHelpButtonText(), action);
}

void ExerciseView::OfferHelp(const std::string& label, Vestra::Callback<> action) {
  HelpButton->Object().SetActive(true);
  HelpButtonText->SetText(label);
  // Rows are reused, so the previous task's action has to go before the new one is added.
  HelpButton->OnClick.Clear();
  HelpButton->OnClick.Add(this, [action] { action(); });
}

// A finished task shows the full need even if the strict count is lower: with a need of 5 and a
// count of 3 it shows 5 once finished, and 3 before.
int ExerciseView::ShownCount(const Exercise& shown) {
  return shown.IsFinished() ? shown.Need() : shown.GetStrictCount();
}

std::string ExerciseView::CountText(const Exercise& shown) {
  // There the number only names what the merge board is to bring.
  if (shown.Description->Type == ExerciseType::MergeQuest) return ShownCount(shown) > 0 ? "1/1" : "0/1";
  return Format("{}/{}", ShownCount(shown), shown.Need());
}

// --- QuestExerciseElement

DESCRIBE(QuestExerciseElement) {
  BASE(ExerciseView);
  FIELDS(IsOkImage, DefaultBg, ExpiredBg, FinishedBg, line, _singleItemGo, _itemsGo, _compelteBGGo, Icon,
         DescText, loneText, CountField, CanvasGroup, skipButton, _mergeQuestItems);
}

// Hands this row to the skip button as its IExerciseSkip.
void QuestExerciseElement::OnWake() { skipButton->Init(*this); }

// The order decides: a running quest wins over a failed record, and that over a quest holder,
// which can be started from here. A quest that is none of these shows its bare task.
void QuestExerciseElement::Show(const QuestDescription& quest, int index) {
  const ProfileController& profile = TheProfile();
  line->SetActive(index > 0);
  if (const Ptr<Quest> live = profile.GlobalQuestManager->GetQuestFromManager(quest.Id))
    return Bind(*live->Exercises[index]);
  if (const Ptr<FailedQuest> failed = FindOrEmpty(profile.QuestManager->FailedQuests, quest.Id))
    return ReuseFailed(*failed->GetExercise(index));
  if (const std::optional<int> target = TheDataBase().QuestsDB->GetQuestTargetIdByQuestHolder(quest.Id))
    return ReuseQuestHolder(*quest.Exercises[index], *target);
  // The other branches reset the row themselves; here it has to be done by hand, or an earlier
  // task would go on updating it.
  Reset();
  ReuseInternal(*quest.Exercises[index]);
}

void QuestExerciseElement::Skip(std::optional<int> boosterId) {
  // Needs a bound task, as both pointers are used. The skip is tied to the same token as the
  // subscriptions in Bind.
  FollowSkip(*binding, exercise->ObserveSkip(boosterId));
}

// The task alone, without progress or buttons.
void QuestExerciseElement::ReuseInternal(const ExerciseDescription& description) {
  // Every part is set here, on or off, because the row may come from another state: the alpha of
  // 1, for instance, undoes the 0.7 of ReuseFailed.
  HideButtons();
  CanvasGroup->SetAlpha(1);
  for (const auto& part : {IsOkImage, ExpiredBg, FinishedBg, _compelteBGGo}) part->SetActive(false);
  DefaultBg->SetActive(true);
  CountField->Object().SetActive(false);
  skipButton->Object().SetActive(false);

  DescText->SetText(description.GetDescriptionText());
  DescText->Object().SetActive(true);
  loneText->Object().SetActive(false);
  const bool isOfMergeGame = description.Type == ExerciseType::MergeQuest;
  _singleItemGo->SetActive(!isOfMergeGame);
  _itemsGo->SetActive(isOfMergeGame && description.Value);
  IconsManager::Instance->SetIconByExerciseDescription(*Icon, description);
  // The items part was switched on above only if Value is present, so reading it here is sound.
  if (_itemsGo->IsSwitchedOn()) ShowMergeItems(*description.Value);
}

void QuestExerciseElement::ShowMergeItems(int mergeQuest) {
  const auto items = Vestra::MergeQuestController::Instance->GetQuestItems(mergeQuest);
  if (items.empty())
    return Log("not found merge quest id:{} | item length:{}", mergeQuest, _mergeQuestItems.size());
  // With 4 tiles and 2 items, tiles 0 and 1 are filled and 2 and 3 hidden. Items beyond the number
  // of tiles are not shown.
  for (std::size_t i = 0; i < _mergeQuestItems.size(); ++i) {
    _mergeQuestItems[i]->Object().SetActive(i < items.size());
    if (i < items.size()) _mergeQuestItems[i]->SetData(items[i]);
  }
}

void QuestExerciseElement::ShowProgress(const Exercise& shown) {
  // Has to come first, since it switches off the marks and backgrounds that are set below.
  ReuseInternal(*shown.Description);
  CountField->Object().SetActive(shown.Description->Value.has_value());
  ShowCount(shown);
  DefaultBg->SetActive(!shown.IsFinished());
  FinishedBg->SetActive(shown.IsFinished());
  IsOkImage->SetActive(shown.IsFinished());
}

void QuestExerciseElement::ShowCount(const Exercise& shown) {
  CountField->SetText(CountText(shown));
  // A finished task passes this test as well, because ShownCount then equals the need.
  _compelteBGGo->SetActive(ShownCount(shown) >= shown.Need());
  // The price falls with every unit that is no longer missing.
  if (skipButton->Object().IsSwitchedOn() && !shown.IsFinished())
    skipButton->UpdatePrice(shown.SkipCost().value_or(0), shown.DisableBoosterSkip());
}

void QuestExerciseElement::UpdateData() {
  ShowProgress(*exercise);
  OfferNextStep();
  // ShowProgress has already hidden the skip button, so returning here leaves it off: nothing is
  // left to skip.
  if (exercise->IsFinished() || exercise->CanRemove()) return;
  if (const std::optional<int> cost = exercise->SkipCost()) {
    skipButton->Object().SetActive(true);
    skipButton->UpdatePrice(*cost, exercise->DisableBoosterSkip());
  }
}

// A failed task is shown once and not followed, so the row is reset and not bound. The expired
// background and the fading come after ShowProgress, which would undo them.
void QuestExerciseElement::ReuseFailed(const Exercise& failedExercise) {
  Reset();
  ShowProgress(failedExercise);
  ExpiredBg->SetActive(true);
  CanvasGroup->SetAlpha(0.7f);
}

void QuestExerciseElement::ReuseQuestHolder(const ExerciseDescription& description, int entityId) {
  Reset();
  ReuseInternal(description);
  DescText->Object().SetActive(false);
  loneText->Object().SetActive(true);
  loneText->SetText(description.GetDescriptionText());
  // A location is started by the ItemId of the task; entityId plays no part in that case.
  if (description.Type != ExerciseType::OpenLocation) return OfferEntityHolder(entityId);
  // The location is copied into a string of its own, because the action runs later, on a tap.
  OfferHelp(Localization::Loc("#START"),
            {this, [location = std::string(IntToLocationId(description.ItemId))] {
               TheQuests().StartLocationQuestHolder(location);
             }});
}

void QuestExerciseElement::OfferEntityHolder(int entityId) {
  const EntityBuildingData& target = TheDataBase().EntitiesDB.Get(entityId).BuildingData.value();
  // For an upgrade it looks for the building to be upgraded: if 12 upgrades from 11, it searches
  // for the player's 11. Otherwise it searches for the target itself.
  const Ptr<BuildingEntity> owned = FindPlayersBuilding(target.UpgradesFrom.value_or(entityId));
  // The player is sent to look at the target if the building is not owned, or if an upgrade
  // concerns a stored building or a new residence. In the remaining cases the task can start right
  // here.
  const bool beginsElsewhere =
      !owned || (target.UpgradesFrom && (owned->Stored() || target.Type == BuildingType::NewResidence));
  if (beginsElsewhere)
    return OfferHelp(Localization::Loc("#SHOW"), {this, [entityId] { ShowEntity(entityId); }});

  // If the owned building is not the target itself, it is the one to upgrade, and its scene id
  // says which. Otherwise the quest holder is started before the entity is shown.
  OfferHelp(Localization::Loc("#START"),
            {this, [entityId, isUpgrade = owned->Id() != entityId, old = owned->SceneId] {
               const ProfileController& profile = TheProfile();
               if (isUpgrade) return void(profile.EntityController->UpgradeEntity(old));
               profile.QuestManager->StartEntityQuestHolder(entityId);
               ShowEntity(entityId);
             }});
}

}  // namespace Ostrel
