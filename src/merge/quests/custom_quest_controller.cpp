#include "merge/quests/custom_quest_controller.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/map_controller.h"
#include "lobby/map/marks/quest_arrow_controller.h"

#include <algorithm>

#include "lobby/dialogues/dialogue_controller.h"
#include "merge/board/board_messages.h"
#include "merge/economy/reward_controller.h"
#include "merge/quests/popups/quest_info_popups.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/quests.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/analytics_controller.h"
#include "ui/game_messages.h"
#include "ui/popups/interactable_controller.h"

namespace Vestra {

using namespace platform;

static Ref<GDECustomQuestData> RowOf(int id) { return GDEDataManager::Get<GDECustomQuestData>(id); }
static QuestNeeds NeedsOf(const GDECustomQuestData& row) { return QuestNeeds(row, std::nullopt); }

CustomQuestController::CustomQuestController()
    : _observableCheckQuest(Merge(MainBoardChanges(*userData_), CurrentQuestProgresses.Changes().Signal())
                                .GatherPerFrame()
                                .Shared()) {
  Instance = *this;
  _observableCheckQuest.Subscribe(this, [this] {
    CompleteCount.Set(static_cast<int>(std::ranges::count_if(
        CurrentQuestProgresses, [&](const auto& open) { return IsQuestComplete(open.second.Id); })));
  });
  Publish(ManagerInitialized{"CustomQuestController"});
}

Task<Ref<CustomQuestController>> CustomQuestController::GetInstance() {
  if (!Instance)
    co_await NextOf(Receive<ManagerInitialized>().Filter(
        [](const auto& made) { return made.Key == "CustomQuestController"; }));
  co_return Instance;
}

std::string CustomQuestController::GetKey(const Quest& quest) {
  return Format("Changeable{}{}_{}", quest.MapArea, quest.Index, quest.Id);
}

Task<> CustomQuestController::OpenQuest(Quest quest) {
  const auto row = RowOf(quest.Id);
  if (!row || !SceneGame::Exist()) co_return;
  if (CurrentQuestProgresses.Contains(GetKey(quest))) Raise("The quest {} is open already", GetKey(quest));
  CurrentQuestProgresses.Set(GetKey(quest), quest);
  const auto lock = _interactableManager->LockUI();
  if (row->OpenDialogue != 0) {
    co_await TheDialogues().StartDiaglogue(row->OpenDialogue);
    co_await DialogueController::WaitUntilFinished();
  }
  if (const auto object = MapController::Instance->GetChangeable(quest.MapArea, quest.Index)) {
    SceneGame::Instance()->questMarkManager->SpawnCustomQuestArrow(
        *object, *row, ObservableQuestComplete(quest.Id), {this, [this, quest] { ShowQuestInfoView(quest); }},
        true);
  }
  Publish(QuestOpenEventEnd{quest.Id});
}

bool CustomQuestController::IsQuestComplete(int id) const {
  const auto row = RowOf(id);
  if (!row) {
    AppUtils::Error(Format("Quest ID error {}", id));
    return false;
  }
  return row->NeedItem.empty() ? userData_->Level.Get() >= row->NeedLevel || row->NeedLevel <= 1
                               : NeedsOf(*row).AreMet();
}

Stream<bool> CustomQuestController::ObservableQuestComplete(int id) const {
  return _observableCheckQuest.Map([self = Ref(*this), id](Nothing) { return self->IsQuestComplete(id); });
}

bool CustomQuestController::IsQuestItem(ItemType type) const {
  return std::ranges::any_of(CurrentQuestProgresses,
                             [&](const auto& open) { return NeedsOf(*RowOf(open.second.Id)).AsksFor(type); });
}

bool CustomQuestController::CompleteQuest(const Quest& quest, bool isAD) {
  if (!IsQuestComplete(quest.Id)) return false;
  NeedsOf(*RowOf(quest.Id)).Take();
  Conclude(quest, isAD);
  return true;
}

void CustomQuestController::Conclude(const Quest& quest, bool isAD) {
  for (const ItemType reward : GetReward(quest.Id)) _rewardManager->GetReward(reward, {.doubleAD = isAD});
  userData_->MapData->RemoveChangeable(quest.MapArea, quest.Index);
  Close(quest);
  SaveEverywhere();
  AnalyticsController::LogDBEvent(AnalyticsController::AppEventType::quest_clear);
}

// The object is free at once, and can give the same order again.
void CustomQuestController::Close(const Quest& quest) {
  CurrentQuestProgresses.Remove(GetKey(quest));
  if (!SceneGame::Exist()) return;
  SceneGame::Instance()->questMarkManager->DespawnQuestArrow(GetKey(quest));
  if (const auto object = MapController::Instance->GetChangeable(quest.MapArea, quest.Index))
    object->Rollback(true);
}

std::vector<ItemType> CustomQuestController::GetReward(int id) {
  std::vector<ItemType> rewards;
  if (const auto row = RowOf(id))
    std::ranges::transform(row->Reward, std::back_inserter(rewards), DataItem::GetItemType);
  return rewards;
}

int CustomQuestController::GetQuestEventPoints(int id) {
  const auto row = RowOf(id);
  return row ? NeedsOf(*row).EventPoints() : 0;
}

template <class Record>
static Ptr<Record> RecordOf(const GDECustomQuestData& row, const CustomChangeableQuestData& quest) {
  const Ptr<Record> record = New<Record>();
  record->Id = row.Id;
  record->Type = "Custom";
  record->Open.Dialogue = row.OpenDialogue;
  record->Complete.Dialogue = row.CompleteDialogue;
  record->AreaKey = quest.MapArea;
  record->ObjIndex = quest.Index;
  return record;
}

Ptr<IQuestProgress> CustomQuestController::GetQuestProgress(const Quest& quest) const {
  const GDECustomQuestData& row = *RowOf(quest.Id);
  if (!row.NeedItem.empty()) {
    const auto record = RecordOf<CustomQuestProgressItem>(row, quest);
    record->Items = NeedsOf(row).Items();
    return record;
  }
  if (row.NeedLevel < 2) return nullptr;
  const auto record = RecordOf<CustomQuestProgressLevel>(row, quest);
  record->LevelCur = userData_->Level.Get();
  record->LevelGoal = row.NeedLevel;
  return record;
}

QuestRecords CustomQuestController::GetCurrentQuestProgresses() const {
  QuestRecords records;
  for (const auto& [key, quest] : CurrentQuestProgresses) {
    if (const auto record = GetQuestProgress(quest)) records.push_back(record);
  }
  return records;
}

void CustomQuestController::ShowQuestInfoView(const Quest& quest) const {
  if (const auto record = GetQuestProgress(quest)) ShowQuestInfo(record);
}

}  // namespace Vestra
