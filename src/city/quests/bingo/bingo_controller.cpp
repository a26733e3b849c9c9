#include "city/quests/bingo/bingo_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/pay/pay_data.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/hud/notifications/rate_app_controller.h"
#include "city/hud/ways_out.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo/bingo_button.h"
#include "city/quests/bingo/bingo_tutorials.h"
#include "city/quests/bingo/bingo_window.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;
using Vestra::AnalyticsController::JewelSpent;

namespace {

void LogBingoEarnings(const Resources& awards) {
  using namespace Vestra::AnalyticsController;
  for (const auto& award : awards) {
    if (award->Type == AwardType::cash)
      LogEvent_Currency_JewelEarned(award->Count(), true, JewelEarnedBy::Bingo);
    if (award->Type == AwardType::money)
      LogEvent_Currency_CoinEarned(award->Count(), CoinEarnedBy::Bingo, true);
  }
}

}  // namespace

Ref<BingoShopPromotion> BingoController::BingoShop() {
  const Ref<BingoShopPromotion> shop = BingoShopPromotion::Started();
  return shop && shop->HasEventBingo ? shop : nullptr;
}

int BingoController::SpeedUpCost(Vestra::TimerManager::IReadOnlyTimer& wait) {
  return TheDataBase().SpeedUpCostDB->GetSpeedUpCost(wait.TimeLeft(), SpeedUpCostType::bingo);
}

void BingoController::SetState(Status status, bool init) {
  mainBingoStatus = status;
  if (!init) OnMainStatusChanged(status);
}

void BingoController::Expect(Status status, std::string_view operation) const {
  if (mainBingoStatus != status)
    Raise("BingoController: {} is not possible in the status {}", operation, NameOf(mainBingoStatus));
}

void BingoController::ShowWindow(Ref<SceneObject> button) {
  using enum Ostrel::MainBingoStatus;
  if (mainBingoStatus == Playing || mainBingoStatus == ReadyToReward || mainBingoStatus == Choosing)
    return BingoWindow::CreateAndShow();
  if (mainBingoStatus == Waiting && button) HUDBingoWaitingObject::Create(*Timer, *button);
}

bool BingoController::HaveCompletedQuests() const {
  return std::ranges::any_of(SlotsController->Quests(),
                             [](const auto& quest) { return quest->State == RandomQuestsState::Completed; });
}

void BingoController::SetQuestsViewed(bool value) {
  if (std::exchange(questsViewed, value) == value) return;
  TheClientVars().SaveVar(BINGO_QUEST_VIEWED, value);
  if (value) OnQuestsViewed();
}

// --- What the server has kept

Task<> BingoController::Init() {
  questsViewed = TheClientVars().GetBool(BINGO_QUEST_VIEWED);
  co_await UpdateData(true);
}

void BingoController::UpdateData() { UpdateData(false).OwnedBy(this); }

Task<> BingoController::UpdateData(bool init) {
  SetState(init ? Status::Unknown : Status::UpdatingData, init);
  SlotsController->Clear();
  if (Timer) std::exchange(Timer, nullptr)->Cancel();

  Completion<JsonObject> answered;
  CityServer().GetBingo({this, [answered](const JsonObject& answer) mutable { answered.Set(answer); }});
  const JsonObject data = co_await answered;

  SetState(data.IsEmpty() ? Status::Unknown : Restore(data), init);
  UpdateNeeds();
  if (mainBingoStatus == Status::Playing) FillFreeSlots();
}

void BingoController::ReadSettings(const JsonObject& data) {
  const JsonObject settings = data["settings"].AsObject();
  unlockLevel = settings.GetNonNullInt("UNLOCK_LEVEL");
  finishCardTimeout = TimeSpan::Seconds(settings.GetNonNullInt("FINISH_CARD_TIMEOUT"));
  finishQuestTimeout = TimeSpan::Seconds(settings.GetNonNullInt("FINISH_QUEST_TIMEOUT"));
  DeleteQuestTimeout = TimeSpan::Seconds(settings.GetNonNullInt("DELETE_QUEST_TIMEOUT"));
  QuestAwards = Resource::DeserializeFromJsonArray(data["questAwards"].AsArray());
  if (const auto awards = data.GetArray("awards")) {
    Awards.clear();
    for (const JsonValue& award : *awards) Awards.push_back(ResourceRate::FromJsonObject(award.AsObject()));
  }
}

MainBingoStatus BingoController::Restore(const JsonObject& data) {
  ReadSettings(data);
  Level& level = *TheProfile().Level;
  level.OnLevelChanged.Remove(this, &BingoController::OnLevelChanged);
  if (level.Value.Get() < unlockLevel) {
    level.OnLevelChanged.Add(this, &BingoController::OnLevelChanged);
    return Status::NotEnoughLevel;
  }
  if (data.GetObject("card")) return RestoreCard(data);
  const std::optional<DateTime> nextCard = ReadServerTime(data["timeouts"].AsObject(), "card");
  if (!nextCard) return Status::Choosing;
  WaitForCard(*nextCard);
  return Status::Waiting;
}

MainBingoStatus BingoController::RestoreCard(const JsonObject& data) {
  SetTable(New<BingoTable>(data["card"].AsObject()["data"].AsObject()));
  if (Table->CheckIsBingo()) return Status::ReadyToReward;

  const JsonArray waits = data["timeouts"].AsObject()["quests"].AsArray();
  for (int slot = 0; slot < static_cast<int>(waits.Size()); ++slot) {
    if (waits[slot].IsNull()) continue;
    const DateTime end = Vestra::TheTime().ServerTimestampToClientTime(waits[slot].ToLong());
    if (end > DateTime::Now()) SetTimeout(slot, end);
  }
  for (const JsonValue& saved : data["quests"].AsArray()) {
    const auto quest = New<BingoQuest>(saved.AsObject());
    if (!quest->IsOpen()) continue;
    Place(quest, quest->Id);
    quest->StartTracking();
  }
  return Status::Playing;
}

void BingoController::OnLevelChanged(int level) {
  if (level < unlockLevel) return;
  TheProfile().Level->OnLevelChanged.Remove(this, &BingoController::OnLevelChanged);
  if (mainBingoStatus == Status::NotEnoughLevel) SetState(Status::Choosing);
}

// --- The card

void BingoController::SetTable(Ptr<BingoTable> table) {
  Table = std::move(table);
  Table->OnComplete.Add(this, &BingoController::OnTableComplete);
}

void BingoController::GetNewTable(Vestra::Callback<> callBack) {
  Expect(Status::Choosing, "GetNewTable");
  SlotsController->Clear();
  SetTable(New<BingoTable>());
  SetState(Status::ChoosingWait);
  const auto begin = [this, callBack](const JsonObject& answer) {
    if (!answer.Contains("card") || mainBingoStatus != Status::ChoosingWait) return;
    SetState(Status::Playing);
    FillFreeSlots();
    callBack();
  };
  CityServer().GetBingoTable(false, Table->ToJson(), {this, begin});
}

void BingoController::OnTableComplete() {
  SlotsController->DropAll();
  if (mainBingoStatus == Status::ReadyToReward) return;
  SetState(Status::ReadyToReward);
  OnBingoTableCompleted();
}

void BingoController::CheatComplete() {
  Expect(Status::Playing, "CheatComplete");
  CityServer().DoCheat(CheatType::bingo, 1);
  Table->Cheat();
  UpdateNeeds();
}

void BingoController::TakeReward() {
  Expect(Status::ReadyToReward, "TakeReward");
  SlotsController->Clear();
  SetState(Status::WatingReward);
  CityServer().CompleteBingo({this, [this](const JsonObject& answer) {
                                OnRewardTaken(Resource::MergeResources(NetworkRequests::AwardsOf(answer)));
                              }});
}

void BingoController::OnRewardTaken(const Resources& awards) {
  const Ref<BingoShopPromotion> shop = BingoShop();
  TheWindows().OpenWindowOnTop(shop ? RewardWindow::BingoShopBingoData(shop->PrefabsPrefix, awards)
                                    : RewardWindow::BingoData(awards));
  RateAppController::Instance->Check(awards);
  WaitForCard(DateTime::Now() + finishCardTimeout);
  SetState(Status::Waiting);
  LogBingoEarnings(awards);
}

void BingoController::WaitForCard(DateTime end) {
  if (Timer) Timer->Cancel();
  Timer = Vestra::GameLoad::Instance->TimerManager->MakeTimer(end);
  Timer->OnTimer.Add(this, [this] { SetState(Status::Choosing); });
}

void BingoController::SpeedUpGetTable() {
  if (!Timer || !Timer->IsActive()) Raise("BingoController: SpeedUpGetTable: no card is waited for");
  const int cost = SpeedUpCost(*Timer);
  // A fair that begins or ends has the card's wait made anew.
  const SignalStream cancel = Merge(OnMainStatusChangedObservable().Signal(), Timer->TimerObservable());
  FollowSkip(
      *this,
      PayInBingo(New<Resource>(AwardType::cash, cost), cancel).Also([wait = Timer, cost](PayResult result) {
        if (result != PayResult::Success) return;
        CityServer().BingoDropTableTimer(cost);
        wait->Stop(true);
        Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(cost, "",
                                                                  JewelSpent::BingoQuestGetTableSpeedUp);
      }));
}

// --- The quests

void BingoController::FillFreeSlots() {
  for (const int slot : SlotsController->FreeSlotIndexes()) TryActivateNextQuest(slot);
}

void BingoController::TryActivateNextQuest(int slotIndex, std::optional<int> speedUpCost) {
  Expect(Status::Playing, "TryActivateNextQuest");
  const auto begin = [this, slotIndex](const JsonObject& answer) {
    if (mainBingoStatus != Status::Playing) return;
    const auto quest = New<BingoQuest>(answer["quest"].AsObject());
    Place(quest, slotIndex);
    SetQuestsViewed(false);
    OnQuestStarted(*quest);
    quest->StartTracking();
    UpdateNeeds();
  };
  CityServer().GetBingoQuest(slotIndex, speedUpCost, {this, begin});
}

void BingoController::Place(Ptr<BingoQuest> quest, int slotIndex) {
  const Ref<BingoQuest> held = quest;
  quest->OnCompleted.Add(this, [this, held](bool completed) { OnQuestCompleted(*held, completed); });
  quest->OnFinished.Add(this, [this, held](int number) { OnNumberDrawn(*held, number); });
  quest->OnDropped.Add(this, [this, held](bool manually) { OnDropped(*held, manually); });
  quest->OnCanRemoveChanged.Add(this, &BingoController::UpdateNeeds);
  quest->OnGetAward.Add(this, [this, held] { OnQuestGetAward(*held); });
  SlotsController->SetQuest(quest, slotIndex);
  quest->Init();
}

void BingoController::OnQuestCompleted(BingoQuest& quest, bool completed) {
  using OneShots = InTimeTutorialController;
  OnQuestReady(quest, completed);
  if (!completed || !Vestra::GameLoad::Instance->IsGameLoaded ||
      OneShots::IsCompleted(OneShots::KEY_BINGO_COLLECT_TUTOR) ||
      TheTutorials().IsTutorialInQueueOrActive<BingoTutorialCollect>())
    return;
  TheWindows().NoWindowsInQueueOrOpenObservable().Subscribe(quest, [held = Ref(quest)] {
    if (held->State == RandomQuestsState::Completed)
      OneShots::TryStartOneShotTutorial<BingoTutorialCollect>(OneShots::KEY_BINGO_COLLECT_TUTOR);
  });
}

void BingoController::OnNumberDrawn(BingoQuest& quest, int number) {
  // Another quest may have won the card while this one was on its way.
  if (mainBingoStatus != Status::Playing) return;
  BingoSlot& slot = SlotsController->GetSlot(quest.Id);
  SetTimeout(slot.Id, DateTime::Now() + finishQuestTimeout);
  Table->CompleteNumber(quest.Letter, number);
  OnQuestFinished(slot, number, *Table, quest);
  UpdateNeeds();
}

void BingoController::OnDropped(BingoQuest& quest, bool manually) {
  if (manually) SetTimeout(quest.Id, DateTime::Now() + DeleteQuestTimeout);
  OnQuestDropped(SlotsController->GetSlot(quest.Id), quest, manually);
  UpdateNeeds();
}

void BingoController::SetTimeout(int slotId, DateTime end) {
  const auto timer = TheProfile().TimerManager->MakeTimer(end);
  timer->OnTimer.Add(this, [this, slotId] { TryActivateNextQuest(slotId); });
  SlotsController->SetTimer(timer, slotId);
}

void BingoController::SpeedUpGetQuest(int id, Vestra::Callback<PayResult> callback) {
  const BingoSlot& slot = SlotsController->GetSlot(id);
  if (!slot.IsResting()) Raise("BingoController: SpeedUpGetQuest: the slot {} does not wait", id);
  const int cost = SpeedUpCost(*slot.Timer);
  const SignalStream cancel = Merge(OnMainStatusChangedObservable().Signal(), slot.Timer->TimerObservable());
  const auto onResult = [this, id, cost, callback](PayResult result) {
    if (result == PayResult::Success) {
      Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(cost, std::to_string(id),
                                                                JewelSpent::BingoQuestCooldownSpeedUp);
      SlotsController->StopTimer(id);
      TryActivateNextQuest(id, cost);
    }
    callback(result);
  };
  FollowSkip(*this, PayInBingo(New<Resource>(AwardType::cash, cost), cancel).Also(onResult));
}

void BingoController::UpdateNeeds() {
  needs_ = {};
  for (const auto& quest : SlotsController->Quests())
    needs_.Add(quest->Exercises, {.QuestType = QuestType::RandomBingo, .QuestId = quest->Id});
  onNeedsUpdated_();
}

BingoController& TheBingo() { return *ProfileController::Instance->BingoController; }

}  // namespace Ostrel
