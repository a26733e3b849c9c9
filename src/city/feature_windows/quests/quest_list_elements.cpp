/*
 * Fills the entries of the quest list: a cell with rows of tasks, the main quest's header, and a
 * note for the time between main quests. QuestItemCellView::SetData gathers progress, deadline,
 * icon and rows, and leaves each row to QuestExerciseElement. MainQuestElement shows the first
 * task of its quest and, while the quest runs, follows it through ExerciseView::Bind; otherwise it
 * draws the task without progress. NextChapterNote looks through the quest table for the level at
 * which the story goes on.
 */
#include "city/feature_windows/quests/quest_list_elements.h"

#include <algorithm>
#include <ranges>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/quests_db.h"
#include "city/feature_windows/quests/quest_mini_elements.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest.h"
#include "city/quests/quest_help.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/main_quest_tutorials.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// The number in the row of a location's quest is no entity.
Ptr<EntityData> EntityOfQuest(const QuestDescription& quest) {
  if (!quest.EventId || quest.EventType == QuestEventType::OpenLocation) return {};
  return TheDataBase().GetEntityData(*quest.EventId);
}

std::vector<Ptr<EntityData>> EntitiesUnlockedBy(int questId) {
  // Filters a local list, so the database keeps its own.
  std::vector<Ptr<EntityData>> entities = TheDataBase().Entities();
  std::erase_if(entities, [&](const auto& entity) { return entity->UnlockData.Quest != questId; });
  return entities;
}

}  // namespace

// --- QuestItemCellView

DESCRIBE(QuestItemCellView) {
  BASE(ListCell);
  FIELDS(_cellViewContainer, _posButton, pendingNote, _title, _progressGaugeText, _icon, _progressGauge,
         timer);
  OPERATIONS(OnPosClick, OnDetailsClick);
}

void QuestItemCellView::SetData(const QuestInfo& entry) {
  _questDescription = TheGlobalQuests().GetQuestDescription(entry.Id);
  _title->SetText(TheGlobalQuests().GetQuestName(entry.Id));

  const auto [done, total] = TheGlobalQuests().GetQuestProgress(entry.Id);
  _progressGauge->Object().SetActive(total > 0);
  // 1 of 4 gives 0.25. Without tasks to count the division is left out and the gauge hidden,
  // though the text still reads 0/0.
  if (total > 0) _progressGauge->SetValue(static_cast<float>(done) / static_cast<float>(total));
  _progressGaugeText->SetText(Format("{}/{}", done, total));
  ShowDeadline(*timer, TheGlobalQuests().GetQuestFromManager(entry.Id));
  // Has to follow ShowDeadline, because it puts the notice that time is up in the timer's place.
  if (TheQuests().IsQuestFailed(entry.Id)) {
    timer->Object().SetActive(true);
    timer->TimeField->SetText(Localization::Loc("#QUESTS_TIME_UP"));
  }

  const Ptr<EntityData> entity = EntityOfQuest(*_questDescription);
  // OnPosClick reads EventId without a test, so the button is shown only if the quest has an
  // entity.
  _posButton->SetActive(static_cast<bool>(entity));
  // The entity's picture is tried first. Without an entity, or if its picture cannot be set, the
  // quest's own icon is used.
  if (!entity || !IconsManager::Instance->SetEntityThumbToImage(*_icon, entity->Id))
    IconsManager::Instance->SetItemIconToImage(*_icon, _questDescription->Icon);

  pendingNote->SetActive(entry.IsPending);
  // A pending quest gets zero rows and shows the note instead.
  const int tasks = entry.IsPending ? 0 : static_cast<int>(_questDescription->Exercises.size());
  rows_->SetData(std::views::iota(0, tasks),
                 [&](QuestExerciseElement& row, int i) { row.Show(*_questDescription, i); });
}

void QuestItemCellView::OnPosClick() { ShowEntity(*_questDescription->EventId); }
void QuestItemCellView::OnDetailsClick() {
  // The cell has to sit somewhere below a QuestsWindow, which is searched for upwards from here.
  Object().FindAbove<QuestsWindow>()->ShowDetails(_questDescription->Id);
}

// --- MainQuestItem

DESCRIBE(MainQuestItem) {
  BASE(Component);
  FIELDS(_icon, _text);
}

void MainQuestItem::Set(const Resource& resource) {
  IconsManager::Instance->SetResourceToIcon(*_icon, resource);
  _text->SetText(Format("+{}", resource.Count()));
}

void MainQuestItem::Set(const EntityData& entityData, const std::string& text) {
  IconsManager::Instance->SetEntityThumbToImage(*_icon, entityData.Id);
  _text->SetText(text);
}

// --- MainQuestElement

DESCRIBE(MainQuestElement) {
  BASE(ExerciseView);
  FIELDS(_cellViewContainer, _progressBar, _countField, _descText, title, icon);
  OPERATIONS(OnDetailsClick);
}

void MainQuestElement::SetData(const QuestInfo& entry) {
  _questDescription = TheGlobalQuests().GetQuestDescription(entry.Id);
  if (const Ptr<Quest> quest = TheGlobalQuests().GetQuestFromManager(entry.Id)) {
    // Bind draws at once through UpdateData, so the state of the buttons can be read on the next
    // line.
    Bind(*quest->Exercises.front());
    // An active UseButton means that the task can be handed in, and the tutorial is tried only
    // then.
    if (!UseButton->Object().IsActive()) return;
    return InTimeTutorialController::TryStartOneShotTutorial<FirstQuestCompleteTutorial>(
        InTimeTutorialController::FIRST_QUEST_COMPLETE);
  }
  // It has failed, or waits to be started: only its details offer a way on.
  Reset();
  ShowTask();
}

// Serves both a followed task and one that is only shown, so exercise may be empty here. The
// progress bar therefore needs both a task and a Value.
void MainQuestElement::ShowTask() {
  const ExerciseDescription& task = *_questDescription->Exercises.front();
  const std::vector<Ptr<EntityData>> unlocked = EntitiesUnlockedBy(_questDescription->Id);
  HideButtons();
  _progressBar->Object().SetActive(exercise && task.Value);
  title->SetText(TheGlobalQuests().GetQuestName(_questDescription->Id));
  IconsManager::Instance->SetIconByExerciseDescription(*icon, task);
  ShowItems(unlocked);
  // A money task that unlocks something names the first such entity as the thing to save for.
  // Other tasks, or one that unlocks nothing, keep their usual text.
  if (task.Type != ExerciseType::HaveMoney || unlocked.empty())
    return _descText->SetText(task.GetDescriptionText());
  const JsonObject goal{{"count", task.Value},
                        {"object", Localization::GetEntityNameTag(unlocked.front()->Id)}};
  _descText->SetText(Localization::LocEx("#EXERCISE_COLLECT_MONEY_2", goal));
}

void MainQuestElement::ShowItems(const std::vector<Ptr<EntityData>>& unlocked) {
  const Resources& awards = _questDescription->Awards;
  // One run of indices covers both lists, awards first. With 2 awards and 3 entities, 0 and 1 are
  // awards and 2 to 4 entities, so index 3 shows unlocked[1].
  items_->SetData(std::views::iota(0uz, awards.size() + unlocked.size()),
                  [&](MainQuestItem& item, std::size_t i) {
                    if (i < awards.size()) return item.Set(*awards[i]);
                    item.Set(*unlocked[i - awards.size()], Localization::Loc("#UNLOCK_BUTTON"));
                  });
}

void MainQuestElement::UpdateData() {
  // ShowTask hides the buttons, so OfferNextStep has to come after it.
  ShowTask();
  UpdateCount();
  OfferNextStep();
}

void MainQuestElement::UpdateCount() {
  _countField->SetText(CountText(*exercise));
  // At 3 of 5 the bar stands at 0.6, and for a finished task at 1, since ShownCount then gives the
  // full need.
  _progressBar->SetValue(static_cast<float>(ShownCount(*exercise)) / static_cast<float>(exercise->Need()));
}

void MainQuestElement::TutorialClickHelp() {
  if (exercise) exercise->GetHelpButtonAction()();
}

void MainQuestElement::OnDetailsClick() {
  Object().FindAbove<QuestsWindow>()->ShowDetails(_questDescription->Id);
}

// --- Between two main quests

DESCRIBE(NextChapterNote) {
  BASE(Component);
  FIELDS(text);
}

// Finds the lowest level among the main quests that can be added and whose parents are finished. A
// quest without parents passes the test, and one without a level counts as 0. Empty means that
// there is no such quest.
static std::optional<int> LevelOfNextChapter() {
  const QuestManager& quests = TheQuests();
  const auto isFinished = [&](int id) { return quests.IsQuestFinished(id); };
  std::optional<int> next;
  for (const auto& [id, row] : TheDataBase().QuestsDB->Quests) {
    if (row->QuestGroupType != "main" || !quests.CanBeAdded(id) ||
        !std::ranges::all_of(row->Parents, isFinished))
      continue;
    const int level = row->Level.value_or(0);
    // The first match is compared with itself; with levels 12 and then 9, next goes from 12 to 9.
    next = std::min(next.value_or(level), level);
  }
  return next;
}

// Without room the search is skipped and the note hidden. The result tells the caller whether the
// note is showing.
bool NextChapterNote::Show(bool hasRoom) {
  const auto level = hasRoom ? LevelOfNextChapter() : std::nullopt;
  Object().SetActive(level.has_value());
  if (level) text->SetText(Localization::LocEx("#QUESTS_STORY_RESTS", *level));
  return level.has_value();
}

}  // namespace Ostrel
