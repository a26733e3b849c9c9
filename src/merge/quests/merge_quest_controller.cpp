#include "merge/quests/merge_quest_controller.h"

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
    : wishes_(Merge(_userData->MergeQuestCompleted.SizeChanges(true).Signal(), MainBoardChanges(*_userData))
                  .GatherPerFrame()
                  .Map([self = Ref(*this)](Nothing) { return self->Wishes(); })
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
        active->IsListed() ? city->GlobalQuestManager->GetQuestDescription(active->Id) : nullptr;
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

QuestWishes MergeQuestController::Wishes() const {
  QuestWishes wishes;
  for (const auto& task : GetProgressItems()) wishes.Add(task->Items, IsQuestComplete(task->Id));
  return wishes;
}

bool MergeQuestController::IsQuestItem(ItemType type) const { return Wishes().contains(type); }
bool MergeQuestController::IsQuestCompleteBySingleItem(ItemType type) const { return Wishes().AreMet(type); }

Stream<bool> MergeQuestController::ObservableIsQuestItem(ItemType type) const {
  return wishes_.Map([type](const QuestWishes& wishes) { return wishes.contains(type); });
}

Stream<bool> MergeQuestController::ObservableQuestCompleteBySingleItem(ItemType type) const {
  return wishes_.Map([type](const QuestWishes& wishes) { return wishes.AreMet(type); });
}

}  // namespace Vestra
