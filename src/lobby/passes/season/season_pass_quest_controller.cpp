/*
 * Moves the season's orders from opened to completed within the saved season record, and answers
 * which of them can be handed in or want an item. Completing an order takes its items, pays its
 * rewards and opens its followers, so the tables alone shape the chain. A new season clears the
 * record first and then calls CheckDefault to open the first orders again.
 */
#include "lobby/passes/season/season_pass_quest_controller.h"

#include "core/constants/environment.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_collection_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/event_tables.h"

namespace Vestra {

using namespace platform;
using QuestStatus = QuestPassRateController::QuestStatus;

static QuestNeeds NeedsOfSeasonQuest(int id) {
  const auto row = SeasonPassSQuestData::GetData(id);
  // An unknown id gives empty needs rather than an error; IsQuestComplete and GetSortProgresses
  // both leave out orders without needs.
  return row ? QuestNeeds(*row, MergeBoardIdent::Season) : QuestNeeds({}, {}, MergeBoardIdent::Season);
}

SeasonPassLocal& SeasonPassQuestController::Saved() const { return *_userData->SeasonPass; }

void SeasonPassQuestController::Initialize() {
  if (GlobalVars::BoardEditor) return;
  CheckDefault();
  CheckOpen();
}

void SeasonPassQuestController::CheckDefault() {
  // The first orders have the ids 1000 to 1009, and gaps among them are allowed. Repeating this
  // does no harm, as OpenQuest passes over orders already opened or completed.
  for (int id = 1000; id < 1010; ++id) {
    if (SeasonPassSQuestData::GetData(id)) OpenQuest(id);
  }
}

// The tables may have got followers for an order since it was done.
void SeasonPassQuestController::CheckOpen() {
  // OpenQuest adds only to QuestOpened, so the list being walked here does not change under the
  // loop.
  for (const int id : Saved().QuestCompleted) {
    const auto row = SeasonPassSQuestData::GetData(id);
    if (!row) continue;
    for (const int next : row->CompleteOpenQuest) OpenQuest(next);
  }
}

void SeasonPassQuestController::OpenQuest(int id) {
  if (Saved().QuestCompleted.Contains(id) || Saved().QuestOpened.Contains(id)) return;
  Saved().QuestOpened.Add(id);
  _questPassRateManager->SetStatus(MergeBoardIdent::Season, id, QuestStatus::Start);
  for (const QuestItem& need : NeedsOfSeasonQuest(id).Items())
    _itemCollectionManager->AddCollectionQuest(need.Type);
}

bool SeasonPassQuestController::CompleteQuest(int id) {
  const auto row = SeasonPassSQuestData::GetData(id);
  // Remove doubles as the guard against paying twice: a second call finds the order no longer open
  // and returns false. Whether the needs are met is not checked here, so ask IsQuestComplete
  // first.
  if (!row || !Saved().QuestOpened.Remove(id)) return false;
  PlaySfx(SFX::xu_shiming_wanquande);
  if (!Saved().QuestCompleted.Contains(id)) Saved().QuestCompleted.Add(id);
  // The items are taken before the rewards are paid, so that a reward of the same kind is not used
  // up by this order.
  NeedsOfSeasonQuest(id).Take();
  for (const RewardData& reward : SeasonPassSQuestData::GetRewards(id)) Pay(reward);
  _questPassRateManager->SetStatus(MergeBoardIdent::Season, id, QuestStatus::Clear);
  for (const int next : row->CompleteOpenQuest) OpenQuest(next);
  return true;
}

void SeasonPassQuestController::Pay(const RewardData& reward) {
  if (reward.RewardType == RewardType::Currency)
    _rewardManager->GetReward(reward.Currency, reward.Count,
                              RewardController::EarnedBy::SeasonPassQuestReward);
  if (reward.RewardType != RewardType::MissionGameItem) return;
  // Items are handed out one by one, so a Count of 3 makes three calls, while a currency is paid
  // as one sum.
  for (int i = 0; i < reward.Count; ++i)
    _rewardManager->GetReward(reward.Item, RewardOptions{.isCurrentBoardItemForce = true});
}

bool SeasonPassQuestController::IsQuestComplete(int id) {
  if (!SeasonPassController::Instance->IsEnableSeasonPass().Get()) return false;  // nobody waits for it
  const QuestItems needs{NeedsOfSeasonQuest(id).Items()};
  // Without the check for empty needs, an order that asks for nothing could pass as complete.
  return !needs.Items.empty() && needs.AreAllMet();
}

int SeasonPassQuestController::CompleteCount() const {
  return static_cast<int>(std::ranges::count_if(Saved().QuestOpened, IsQuestComplete));
}

bool SeasonPassQuestController::IsQuestItem(ItemType type) const {
  return std::ranges::any_of(Saved().QuestOpened,
                             [type](int id) { return NeedsOfSeasonQuest(id).AsksFor(type); });
}

std::vector<SeasonQuestProgress> SeasonPassQuestController::GetSortProgresses() const {
  std::vector<SeasonQuestProgress> quests;
  for (const int id : Saved().QuestOpened) {
    auto items = NeedsOfSeasonQuest(id).Items();
    if (!items.empty()) quests.push_back({{std::move(items)}, id, SeasonPassSQuestData::GetRewards(id)});
  }
  // Highest SortOrder first, and equals keep the order in which they were opened: 1, 3, 1 becomes
  // 3, then the first 1, then the second.
  std::ranges::stable_sort(quests, std::greater(), &SeasonQuestProgress::SortOrder);
  return quests;
}

SignalStream SeasonPassQuestController::ObservableCheckQuest() const {
  // A merge removes and spawns items within one frame; gathering turns that into a single signal.
  return Merge(Saved().QuestOpened.SizeChanges(true).Signal(), Receive<ItemSpawn>().Signal(),
               Receive<ItemRemove>().Signal())
      .GatherPerFrame();
}

Stream<bool> SeasonPassQuestController::ObservableIsQuestItem(ItemType type) const {
  // Looks up Instance at each signal instead of holding this, so a stream that outlives the
  // controller yields false.
  return ObservableCheckQuest().Map([type](Nothing) { return Instance && Instance->IsQuestItem(type); });
}

}  // namespace Vestra
