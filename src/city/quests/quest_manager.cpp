/*
 * Holds the quests of the story and of buildings by id and moves them between waiting, active,
 * failed and finished. AddActiveQuest() is the common entrance: it hooks the events of a quest to
 * handlers that change the collections, send requests to the server and raise the manager's own
 * events. The constructor just restores saved quests with these hooks; their Init() and
 * StartTracking() come later, from the manager's StartTracking(). A finished quest hands out its
 * awards when its window closes, and that same moment looks for the quests that follow.
 */
#include "city/quests/quest_manager.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/stickers/stickers_db.h"
#include "city/economy/currency_manager.h"
#include "city/feature_windows/quests/quest_complete_window.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_buildings.h"
#include "core/collections/sequences.h"
#include "telemetry/analytics/events/quest_events.h"
#include "telemetry/analytics/player_properties.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
namespace Tell = NetworkRequests::Quest;

namespace {

void SendAboutQuest(Ptr<Request> request) { NetworkController::Instance->SendRequest(std::move(request)); }

// Gives null for an id that the table no longer has, so that a saved quest without a row is
// skipped. Row() raises in that case.
Ptr<QuestDescription> SavedQuestRow(const JsonObject& saved) {
  return TheDataBase().QuestsDB->GetQuestDescription(saved.GetInt("id", 0));
}

bool IsOfStory(const QuestDescription& row) { return row.QuestGroupType == "main"; }

Ptr<StickerData> StickerOfQuest(int id) { return TheDataBase().StickersDB->TryGetStickerForQuest(id); }

}  // namespace

QuestDescription& QuestManager::Row(int id) { return TheDataBase().QuestsDB->Quests.Get(id); }

// The order decides which entry wins when an id stands in more than one list: the finished ones
// are read first, and CanBeAdded() then turns away the same id among the active or failed ones. A
// list that is absent reads as empty.
QuestManager::QuestManager(const std::optional<JsonObject>& quests) {
  const auto list = [&](std::string_view name) {
    return quests.value_or(JsonObject()).GetArray(name).value_or(JsonArray());
  };
  for (const JsonValue& id : list("complete")) FinishedQuests.insert(id.ToInt());
  for (const JsonValue& saved : list("active")) RestoreActive(saved.AsObject());
  for (const JsonValue& saved : list("failed")) RestoreFailed(saved.AsObject());
}

void QuestManager::RestoreActive(const JsonObject& saved) {
  const Ptr<QuestDescription> row = SavedQuestRow(saved);
  if (!row || !CanBeAdded(row->Id)) return;
  // A holder that was saved as not started goes back to waiting for the player. Another quest in
  // that state is reported as in progress and restored as active.
  if (saved.GetInt("state") == static_cast<int>(QuestState::NotStarted)) {
    if (row->IsQuestHolder) return questHoldersCanActivate.push_back(row->Id);
    SendAboutQuest(Tell::SetQuestStateRequest(row->Id, QuestState::InProgress));
  }
  AddActiveQuest(New<Quest>(row, Quest::GetExercises(saved), Quest::GetExpiresDateTime(saved)));
}

void QuestManager::RestoreFailed(const JsonObject& saved) {
  const Ptr<QuestDescription> row = SavedQuestRow(saved);
  // Only a row with a time limit can come back as failed; if the row has lost its limit, the entry
  // is ignored.
  if (row && row->Time && CanBeAdded(row->Id)) AddFailedQuest(New<FailedQuest>(row, saved));
}

bool QuestManager::CanActivateQuestHolder(int id) const {
  return Vestra::Contains(questHoldersCanActivate, id);
}

bool QuestManager::CanBeAdded(int id) const {
  // Keeps an id in at most one of four places: finished, failed, active or waiting as a holder.
  // Code that adds a quest from saved data or from a trigger asks this first.
  return !IsQuestFinished(id) && !IsQuestFailed(id) && !IsQuestActiveOrCanActivateQuestHolder(id);
}

std::optional<int> QuestManager::CheckOnTicketExercise(const Productions& productions) const {
  // The filter leaves the needed items that are tickets and that some consumer still waits for.
  // The first matching drop decides the result; it is empty if no production yields such a ticket.
  const std::set<int> tickets = GetNeededItemsIds([](int item) {
    return TheProfile().ConsumersManager->IsWaitingForItem(item) &&
           TheDataBase().GetItemData(item)->Source == ItemSource::Ticket;
  });
  for (const auto& [id, production] : productions) {
    for (const Loot& drop : production->Outcoming) {
      const ResourceType type = drop.Resource->ResourceType();
      if (type.Type == AwardType::item && tickets.contains(*type.Id)) return type.Id;
    }
  }
  return {};
}

// --- A quest begins

void QuestManager::AddActiveQuest(Ptr<Quest> quest) {
  const int id = quest->Id();
  ActiveQuests[id] = quest;
  // The handlers capture the id and look the quest up again, so the quest's own events hold no
  // pointer back to it. An id that has left ActiveQuests in the meantime is then simply not found.
  quest->OnChanged.Add(this, [this, id](QuestState state) { QuestChanged(id, state); });
  quest->OnExerciseFinishedByRemove.Add(
      this, [this, id](int index, const Ptr<Resource>& handedIn) { FinishQuestStep(id, index, *handedIn); });
  quest->OnExerciseBought.Add(
      this, [this, id](int index, const OnSkipEventArgs& skip) { OnExerciseBought(id, index, skip); });
  quest->OnQuestBought.Add(this, [this, id](const std::vector<int>& indexes, const std::vector<int>& prices) {
    OnQuestBought(id, indexes, prices);
  });
  quest->OnFailed.Add(this, [this, id] { QuestFailed(id); });
  quest->OnDrop.Add(this, [this, id] { QuestDropped(id); });
  quest->OnPreFinished.Add(this, [this, id](bool isPreFinished) { OnQuestPreFinished(id, isPreFinished); });
  // The position in Exercises is also the index by which the server is told about a task, so the
  // order of the tasks matters.
  for (int i = 0; i < std::ssize(quest->Exercises); ++i) {
    quest->Exercises[i]->OnCanRemove.Add(this, &QuestManager::UpdateNeeds);
    quest->Exercises[i]->OnItemPriceChanged.Add(
        this, [id, i](float price) { SendAboutQuest(Tell::UnitCostExerciseRequest(id, i, price)); });
  }
  OnQuestChanged(id);
}

void QuestManager::StartNewQuest(Ptr<QuestDescription> row) {
  const Ptr<Quest> quest = New<Quest>(row);
  // The hooks and the begin request come before Init(), because a task may already be fulfilled
  // and Init() can then finish the quest at once. Otherwise that end would go unheard, or reach
  // the server ahead of the beginning.
  AddActiveQuest(quest);
  SendNetworkBeginQuest(row->Id);
  quest->Init();
  UpdateNeeds();
  OnQuestStarted(row->Id);
  if (IsOfStory(*row)) {
    Vestra::AnalyticsController::LogEvent_Ea_CityQuest_Trigger(row->Id);
    Vestra::AnalyticsController::UpdatePlayerQuest_EventAnalytics(row->Id);
  }
  quest->StartTracking();
}

// The server knows a holder already, from the time when it began to wait.
void QuestManager::SendNetworkBeginQuest(int id) {
  SendAboutQuest(IsQuestHolder(id) ? Tell::SetQuestStateRequest(id, QuestState::InProgress)
                                   : Tell::GiveQuestRequest(id, true));
}

// First half of a holder's start. Holder 7 sends GiveQuestRequest(7, false) here when it begins to
// wait, and SetQuestStateRequest(7, InProgress) once the player starts it.
void QuestManager::BeginQuestHolder(int id) { SendAboutQuest(Tell::GiveQuestRequest(id, false)); }

// --- It moves on

void QuestManager::UpdateActiveQuest(int id) {
  const Ptr<Quest> quest = FindActiveQuest(id);
  for (int i = 0; quest && i < std::ssize(quest->Exercises); ++i) {
    Exercise& exercise = *quest->Exercises[i];
    // Tasks in which something is handed over are reported by FinishQuestStep(), so reporting them
    // here as well would count them twice.
    if (exercise.Description->Remove) continue;
    // Reading the progress also resets it, so it is read once and kept. Zero means nothing new,
    // and no request goes out.
    if (const int progress = exercise.GetAndResetPrevCount())
      SendAboutQuest(Tell::CollectExerciseRequest(id, i, progress, exercise.GetStrictCount()));
  }
}

void QuestManager::QuestChanged(int id, QuestState state) {
  // Must run while the quest is still in ActiveQuests, since it finds it there. It also puts the
  // last progress on its way before the request that completes the quest.
  UpdateActiveQuest(id);
  if (state == QuestState::Finished) {
    ActiveQuests.erase(id);
    SendAboutQuest(Tell::CompleteQuestRequest(id));
    QuestFinished(id);
  }
  UpdateNeeds();
  OnQuestChanged(id);
}

void QuestManager::FinishQuestStep(int id, int index, const Resource& handedIn) {
  const Ptr<Quest> quest = FindActiveQuest(id);
  if (!quest) return;
  // The request carries both the part not yet reported and the total. With 10 handed in and
  // PrevActualCount() at 4, it sends 6 and 10.
  const int untold = handedIn.Count() - quest->Exercises[index]->PrevActualCount();
  SendAboutQuest(Tell::CollectExerciseRequest(id, index, untold, handedIn.Count()));
}

void QuestManager::TrackBuyExercise(int id, int index, const OnSkipEventArgs& skip) const {
  // The lookup is not checked for null: callers must come here while the quest is active.
  const Quest& quest = *FindActiveQuest(id);
  Analytics::Instance->TrackBuyExercise(*quest.Exercises[index], skip.SkipCost, QuestType(), id, index,
                                        quest.PromotionId, skip.BoosterId);
}

void QuestManager::OnExerciseBought(int id, int index, const OnSkipEventArgs& skip) {
  TrackBuyExercise(id, index, skip);
  SendAboutQuest(Tell::SkipExerciseRequest(id, index, skip.SkipCost, skip.BoosterId));
}

void QuestManager::OnQuestBought(int id, const std::vector<int>& indexes, const std::vector<int>& prices) {
  Analytics::Instance->TrackOneKeyCompleteQuest();
  // The two lists run in parallel, prices[i] belonging to task indexes[i]. Analytics hears of the
  // tasks one by one, while the server gets a single request for the whole quest.
  for (std::size_t i = 0; i < indexes.size(); ++i) TrackBuyExercise(id, indexes[i], {prices[i], {}});
  SendAboutQuest(Tell::SkipQuestRequest(id, indexes, prices));
}

// --- It is finished

void QuestManager::QuestFinished(int id) {
  // Entered before any window, event or upgrade, so that whoever reacts to the end already sees
  // the quest as finished, for example when parents are checked.
  FinishedQuests.insert(id);
  // Told now, with the other awards: the player may quit before he closes the window.
  if (const Ptr<StickerData> sticker = StickerOfQuest(id);
      sticker && Row(id).CompleteWindowType == QuestCompleteWindowType::Default) {
    SendAboutQuest(NetworkRequests::AchieveStickerRequest(sticker->Id));
  }
  ShowQuestCompleteWindow(id);
  OnQuestFinished(id);
  UpdateNeeds();
  CheckUpgradeByQuest(id, UpgradeType::end);
  CityAudioController::Instance->PlaySound(AudioClipType::QuestComplete);
  if (IsOfStory(Row(id))) Vestra::AnalyticsController::LogEvent_Ea_CityQuest_Completed(id);
}

void QuestManager::ShowQuestCompleteWindow(int id) {
  const QuestDescription& row = Row(id);
  if (row.CompleteWindowType != QuestCompleteWindowType::FullScreenAward)
    return QuestCompleteWindow::AddWindowToQueue(
        {id, {this, [this, id] { OnQuestCompleteWindowClose(id); }}, true});

  // This route passes on just Awards.front(), so none or several cannot be shown. It also skips
  // OnQuestCompleteWindowClose(), where the player is led to a waiting building, hence the refusal
  // of building steps.
  if (row.Awards.size() != 1 || row.EventType == QuestEventType::Special)
    Raise("Quest {}: a full-screen award is not supported for a building's step, or without one award", id);
  AwardController::Instance->FullScreenAwardController->AddAward(New<FullScreenResourceAward>(
      row.Awards.front(), OnFullScreenAwardCompleteHandler(this, [this] { CheckNewQuests(); })));
}

void QuestManager::OnQuestCompleteWindowClose(int id) {
  const QuestDescription& row = Row(id);
  if (const Ptr<BuildingEntity> building = BuildingWaitingFor(row)) GoAndBuild(*building);
  // The award is held back so that the sticker can join it, and Release() then lets both go
  // together. The awards are given here, on closing, not when the quest finishes.
  const Ptr<MapAward> award = AwardController::Instance->GiveAwards(row.Awards, /*release=*/false);
  if (const Ptr<StickerData> sticker = StickerOfQuest(id)) award->AddSticker(sticker->Id);
  award->Release();
  CheckNewQuests();
}

// --- It ends in another way

void QuestManager::QuestDropped(int id) {
  // Progress made so far is still reported, which needs the quest to be in ActiveQuests. No
  // request is sent for the drop itself.
  UpdateActiveQuest(id);
  ActiveQuests.erase(id);
  UpdateNeeds();
  OnQuestDroped(id);
}

void QuestManager::QuestFailed(int id) {
  // The pointer is taken before the erase, because the failed quest is built from the active one
  // afterwards.
  const Ptr<Quest> quest = FindActiveQuest(id);
  ActiveQuests.erase(id);
  SendAboutQuest(Tell::FailQuestRequest(id));
  AddFailedQuest(New<FailedQuest>(*quest));
  OnQuestFailed(id);
}

void QuestManager::AddFailedQuest(Ptr<FailedQuest> quest) {
  const int id = quest->Description->Id;
  FailedQuests[id] = quest;
  quest->OnDropped.Add(this, [this, id] {
    FailedQuests.erase(id);
    OnQuestDroped(id);
  });
}

void QuestManager::RestartFailedQuest(int id) {
  // The erase doubles as the check: a quest that has not failed, or was already restarted, changes
  // nothing. The new Quest is built from the row and carries over no progress.
  if (!FailedQuests.erase(id)) return;
  SendNetworkBeginQuest(id);
  const Ptr<Quest> quest = New<Quest>(Row(id));
  AddActiveQuest(quest);
  UpdateNeeds();
  quest->Init();
  OnQuestRestarted(id);
  quest->StartTracking();
}

void QuestManager::BuyFailedQuest(int id, int cash) {
  if (!IsQuestFailed(id)) return;
  const auto onPaid = [this, id, cash](PayResult result) {
    if (result == PayResult::Success) BuyQuest(id, cash);
  };
  const auto isThis = [id](int other) { return other == id; };
  // While the payment is open, the quest may be dropped or restarted. Either event for this id
  // cancels the payment, so the player does not pay for a quest that is no longer failed.
  TheCurrencies().TryToUseResources(
      {New<Resource>(AwardType::cash, cash)}, {this, onPaid},
      {.CancelObservable =
           Merge(ValuesOf(OnQuestDroped, *this), ValuesOf(OnQuestRestarted, *this)).Filter(isThis).Signal()});
}

void QuestManager::BuyQuest(int id, int cash) {
  // The erase happens whatever the price. A failed quest bought for 5 is given again and then
  // completed with 5; at a price of 0 just the completion is sent.
  if (FailedQuests.erase(id) && cash > 0) SendAboutQuest(Tell::GiveQuestRequest(id, false));
  SendAboutQuest(Tell::CompleteQuestRequest(id, cash));
  QuestFinished(id);
}

void QuestManager::RestartAllTimersCheat() {
  // Stopping a timer can fail the quest and take it out of ActiveQuests, so the loop runs over a
  // separate list.
  for (const Ptr<Quest>& quest : ActiveQuestsNow())
    if (quest->Timer) quest->Timer->Stop(true);
}

QuestManager& TheQuests() { return *ProfileController::Instance->QuestManager; }

}  // namespace Ostrel
