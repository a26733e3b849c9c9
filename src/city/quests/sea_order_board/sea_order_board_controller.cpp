#include "city/quests/sea_order_board/sea_order_board_controller.h"

#include "city/net/network_controller.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "core/collections/sequences.h"
#include "core/resources/resources_manager.h"
#include "platform/scenes/template.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
namespace SeaCalls = NetworkRequests::SeaJourneys;

namespace {

constexpr std::string_view seaLogPrefix = "SeaOrderBoardController: Get Sea Orderboard: ";

// An order is delivered whole: the server hears nothing of its single tasks.
class SeaOrderBoardQuestApi final : public IQuestApi {
 public:
  void CompleteQuest(int slotId) override {
    NetworkController::Instance->SendRequest(SeaCalls::SeaJourneysCompleteQuestRequest(slotId));
  }
  void RemoveQuest(int slotId) override {
    NetworkController::Instance->SendRequest(SeaCalls::SeaJourneysRemoveQuestRequest(slotId));
  }
  void CollectExercise(int, int, int, int) override {}
  void UnitCostExercise(int, int, float) override {}
  void SkipExercise(int, int, int, std::optional<int>) override {
    Raise("The tasks of a sea order cannot be skipped");
  }
};

class SeaOrderBoardApi final : public IRandomQuestsApi {
 public:
  SeaOrderBoardApi() : IRandomQuestsApi(New<SeaOrderBoardQuestApi>()) {}

  static Stream<SeaCalls::State> GetState() {
    return NetworkController::Instance->ObserveRequest(SeaCalls::SeaJourneysGetStateRequest());
  }
  void GiveQuest(int slotId, int stage, bool speedUp, Given callback) override {
    NetworkController::Instance->ObserveRequest(SeaCalls::SeaJourneysGiveQuestRequest(slotId, stage, speedUp))
        .Subscribe(this, [this, callback](const RandomPromotionQuestData& order) {
          callback(New<RandomPromotionQuest>(order, QuestApi));
        });
  }
  void SpeedUpQuest(int slotId, int) override {
    NetworkController::Instance->SendRequest(SeaCalls::SeaJourneysSkipQuestCooldownRequest(slotId));
  }
};

void TrackSeaSpeedUp(const QuestSkippedEvent& skip) {
  Analytics::Instance->TrackBuyQuestSpeedUp(skip.Cost, QuestType::SeaOrderBoard, 0);
  Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
      skip.Cost, "", Vestra::AnalyticsController::JewelSpent::SeaOrderQuestCooldownSpeedUp);
}

}  // namespace

void SeaOrderBoardController::Log(std::string_view message) { platform::Log("{}{}", seaLogPrefix, message); }
void SeaOrderBoardController::LogError(std::string_view message) {
  platform::LogError("{}{}", seaLogPrefix, message);
}

Task<Ptr<SeaOrderBoardController>> SeaOrderBoardController::Create() {
  if (!ResourcesManager::Instance->TryLoadAsset<Template>(SeaOrderBoardWindow::PREFAB_PATH, true))
    LogError(Format("failed to load window async: {}", SeaOrderBoardWindow::PREFAB_PATH));
  Log("get state");
  const SeaCalls::State state = co_await NextOf(SeaOrderBoardApi::GetState());
  co_return New<SeaOrderBoardController>(state, New<SeaOrderBoardApi>());
}

SeaOrderBoardController::SeaOrderBoardController(const SeaCalls::State& state, Ptr<IRandomQuestsApi> api)
    : SlotsCountPerLevels(state.SlotsCountPerLevel) {
  const ProfileController& profile = TheProfile();
  const auto consumer = New<NeedItemsConsumer>(QuestType::Orderboard);
  Log("create random quest manager");
  const RandomQuestManagerState orders(state.Quests, *api);
  CooldownDataProvider = New<Ostrel::CooldownDataProvider>(orders.Quests);
  OrdersManager =
      New<RandomQuestManager>(orders, api, GetSlotCount(SlotsCountPerLevels, profile.Level->Value.Get()),
                              CooldownDataProvider, consumer);
  OrdersManager->OnQuestCooldownSkipped.Add(OrdersManager, TrackSeaSpeedUp);
  profile.ConsumersManager->AddConsumers({consumer});
  OrdersManager->InitSlots();
  for (const int item : state.AwardItemsToShow) awardItemsToShow.push_back(ItemResourceType(item));
}

int SeaOrderBoardController::GetSlotCount(const SlotTable& table, int level) {
  const SlotsCountPerLevel* highest = nullptr;
  for (const SlotsCountPerLevel& row : table)
    if (row.Level <= level && (!highest || row.Level > highest->Level)) highest = &row;
  return highest ? highest->SlotsCount : 0;
}

void SeaOrderBoardController::Start() {
  const int level = TheProfile().Level->Value.Get();
  const int count = GetSlotCount(SlotsCountPerLevels, level);
  if (count < 1 && OrdersManager->ActiveSlotsCount() == 0) {
    Raise("SeaOrderBoardController: ActivateQuests: trying to activate with {} slots available for level {}",
          count, level);
  }
  // Nobody has listened to the levels that were reached before the first start.
  if (count > OrdersManager->SlotsCount()) OrdersManager->SetSlotsCount(count);
  FillFreeSlots();
  if (!std::exchange(activated, true)) Subscribe();
}

void SeaOrderBoardController::FillFreeSlots() const {
  for (const int slot : OrdersManager->FreeSlotIndexes()) OrdersManager->ActivateQuestInFreeSlot(slot, 0);
}

void SeaOrderBoardController::Subscribe() {
  Log("Subscribe");
  OrdersManager->OnFreeSlot.Add(this, [this](int slot) { OrdersManager->ActivateQuestInFreeSlot(slot, 0); });
  TheProfile().Level->OnLevelChanged.Add(this, &SeaOrderBoardController::OnLevelChanged);
  OrdersManager->OnQuestStarted.Add(this,
                                    [this](const Ptr<RandomPromotionQuest>& quest) { SetQuestData(*quest); });
}

void SeaOrderBoardController::OnLevelChanged(int level) {
  const int now = GetSlotCount(SlotsCountPerLevels, level), before = OrdersManager->SlotsCount();
  if (now < before) {
    return Vestra::Report::Error(
        Format("decreasing slots count not implemented: was: {} got: {} on level: {}", before, now, level));
  }
  if (now == before) return Log("OnLevelChanged: no new slots available");
  Log(Format("OnLevelChanged: adding slots up to {} was: {}", now, before));
  OrdersManager->SetSlotsCount(now);
  FillFreeSlots();
}

void SeaOrderBoardController::SetQuestData(const RandomPromotionQuest& quest) {
  for (const auto& award : quest.Award)
    if (award->Type == AwardType::item) Vestra::AddIfNotContained(awardItemsToShow, award->ResourceType());
}

RandomQuestManager& TheSeaOrders() { return *ProfileController::Instance->SeaOrderBoard->OrdersManager; }

}  // namespace Ostrel
