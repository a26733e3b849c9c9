#include "merge/quests/merge_quest_controller.h"

#include <algorithm>

#include "city/config/quests/quest_description.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "platform/stream/timing.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/tables/rows/quests.h"

namespace Vestra {

using namespace platform;

static Ref<GDEMergeQuestData> TaskRow(int id) { return GDEDataManager::Get<GDEMergeQuestData>(id); }

MergeQuestController::MergeQuestController()
    : _observableCheckQuest(
          Merge(_userData->MergeQuestCompleted.SizeChanges(true).Signal(), MainBoardChanges(*_userData))
              .GatherPerFrame()
              .Shared()) {
  Instance = *this;
}

bool MergeQuestController::IsQuestComplete(int id) const {
  const auto row = TaskRow(id);
  return row && QuestNeeds(*row).AreMet();
}

bool MergeQuestController::IsQuestClear(int id) const { return _userData->MergeQuestCompleted.Contains(id); }

bool MergeQuestController::CompleteQuest(int id) {
  if (IsQuestClear(id) || !IsQuestComplete(id)) return false;
  _userData->MergeQuestCompleted.Add(id);
  QuestNeeds(*TaskRow(id)).Take();
  SaveEverywhere();
  _userData->AppEventData->TrySendItemGeneratedCount();
  _userData->AppEventData->TrySendItemMergedCount();
  return true;
}

std::string MergeQuestController::GetQuestTitleKey(int id) {
  const auto row = TaskRow(id);
  return row ? row->Title : "";
}

std::vector<QuestItem> MergeQuestController::GetQuestItems(int id) const {
  const auto row = TaskRow(id);
  if (!row) return {};
  std::vector<QuestItem> items = QuestNeeds(*row).Items();
  for (QuestItem& need : items) {
    if (IsQuestClear(id)) need.Cur = need.Goal;
  }
  return items;
}

std::vector<Ptr<CityMergeQuestProgressItem>> MergeQuestController::GetProgressItems() const {
  std::vector<Ptr<CityMergeQuestProgressItem>> records;
  const auto city = Ostrel::ProfileController::Instance;
  if (!city || !city->GlobalQuestManager) return records;
  for (const auto& active : city->GlobalQuestManager->Quests()) {
    const auto quest =
        active->QuestGroupType.empty() ? city->GlobalQuestManager->GetQuestDescription(active->Id) : nullptr;
    if (!quest) continue;
    for (const auto& task : quest->Exercises) {
      if (task->Type != Ostrel::ExerciseType::MergeQuest || !task->Value || !TaskRow(*task->Value)) continue;
      CityMergeQuestProgressItem& record = *records.emplace_back(New<CityMergeQuestProgressItem>());
      record.Id = *task->Value;
      record.Type = "MergeQuest";
      record.Items = GetQuestItems(record.Id);
      record.CityQuestId = active->Id;
      record.CityEventId = quest->EventId;
      record.Icon = quest->Icon;
    }
  }
  return records;
}

std::vector<int> MergeQuestController::TasksAskingFor(ItemType type) const {
  std::vector<int> ids;
  for (const auto& task : GetProgressItems()) {
    if (std::ranges::count(task->Items, type, &QuestItem::Type) > 0) ids.push_back(task->Id);
  }
  return ids;
}

bool MergeQuestController::IsQuestItem(ItemType type) const { return !TasksAskingFor(type).empty(); }

bool MergeQuestController::IsQuestCompleteBySingleItem(ItemType type) const {
  return std::ranges::any_of(TasksAskingFor(type), [&](int id) { return IsQuestComplete(id); });
}

Stream<bool> MergeQuestController::ObservableIsQuestItem(ItemType type) const {
  return _observableCheckQuest.Map([self = Ref(*this), type](Nothing) { return self->IsQuestItem(type); });
}

Stream<bool> MergeQuestController::ObservableQuestCompleteBySingleItem(ItemType type) const {
  return _observableCheckQuest.Map(
      [self = Ref(*this), type](Nothing) { return self->IsQuestCompleteBySingleItem(type); });
}

}  // namespace Vestra
