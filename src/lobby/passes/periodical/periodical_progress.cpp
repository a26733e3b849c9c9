#include "core/reactive/uni_rx_assistant.h"
#include "lobby/events/story_waits.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/map/map_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/board/item_collection_controller.h"
#include "merge/economy/get_effect.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using Periodical = PeriodicalEventController;

// --- Steps

std::string Periodical::GetSeasonPassDataKeyFromUserData() const {
  return GetSeasonPassDataKeyFromUserData(GetEventLocalData().LatestPlayingPassIndex);
}

std::string Periodical::GetSeasonPassDataKeyFromUserData(int passIndex) const {
  const PeriodicalEventLocal& saved = GetEventLocalData();
  const auto event = GetPlayedEventData();
  if (!event) return "Botanical_0";
  if (IsEventComplete() && saved.EventCompletedPassIndex < saved.LatestPlayingPassIndex)
    return event->CompletePassKey;
  for (int index = passIndex - 1; index >= 0; --index) {
    if (const auto before = saved.PassData.find(index); before != saved.PassData.end())
      return before->second->IsRebalancingReserved.Get() ? event->EasyPassKey : event->Key;
  }
  return event->Key;
}

PassTrack Periodical::Track() const {
  const std::string steps = GetSeasonPassDataKeyFromUserData();
  return {.dataKey = steps,
          .eventKey = GetEventLocalData().EventKey.Get(),
          .passIndex = GetEventLocalData().LatestPlayingPassIndex,
          .reachedStep = LobbyEventPassStepData::GetDataByExp(steps, GetPassEXP().Get())->Step,
          .isVip = IsPassVip(),
          .received = passLocal_->GetRewardStep,
          .receivedVip = passLocal_->GetRewardStepVip};
}

int Periodical::GetPassStep(std::string_view dataKey) const {
  return seasonData ? LobbyEventPassStepData::GetDataByExp(dataKey, GetPassEXP().Get())->Step : 0;
}

Stream<int> Periodical::GetObservableCurrentPassStep() const {
  const auto stepNow = [](int) {
    return Instance->GetPassStep(Instance->GetSeasonPassDataKeyFromUserData());
  };
  return GetPassEXP().Values().Map(stepNow).OnlyChanges();
}

// Until the pass before is settled, its record is the one at hand: it must not grow any more. What he earns
// meanwhile waits for the new pass, which may also be that of another plant.
void Periodical::AddPassEXP(int exp) {
  if (!isPassEnabled_.Get()) return;
  if (IsPlayedPassOver()) {
    GetEventLocalData().ExpAhead += exp;
    return;
  }
  const int before = Track().reachedStep;
  SetLocalPassDataExp(exp);
  if (Track().reachedStep > before) AnalyticsController::LogAppEvent_PeriodicalEventPassStep(GetEventKey());
  CheckRebalancing();
}

void Periodical::AddPassEXP(int exp, const Vector3& fromPos) {
  const int before = GetPassEXP().Get();
  AddPassEXP(exp);
  if (const int after = GetPassEXP().Get(); after != before)
    GetEffectController::Instance->ShowSlider_PeriodicalEvent(GetEventKey(), before, after, fromPos);
}

bool Periodical::IsPassCompleted() const {
  return seasonData && Track().reachedStep >= LobbyEventPassStepData::GetMaxStep(Track().dataKey);
}

int Periodical::GetEventPassParticipatedCount() const {
  int count = 0;
  for (const auto& [index, pass] : GetEventLocalData().PassData) count += pass->Exp.Get() > 0;
  return count;
}

// --- Gifts. Step 0 has none.

SeasonPassStepState Periodical::GetStepState(int step) const {
  return seasonData ? Track().StateOf(step) : SeasonPassStepState::Lock;
}

bool Periodical::HasUnreceivedReward() const {
  return seasonData && !Track().Open(1, Track().reachedStep).empty();
}

bool Periodical::AcceptReward(int step, bool isVip) {
  const PassSlot slot{step, isVip};
  if (!seasonData || !Track().Accept(slot)) return false;
  if (const auto reward = Track().Reward(slot); reward && slot != PassTrack::Purchase)
    AnalyticsController::LogAppEvent_PeriodicalEventPassGetReward(GetEventKey(), step, isVip, *reward);
  return true;
}

SignalStream Periodical::GetObservablePassReceived() const {
  return Merge(passLocal_->GetRewardStep.Changes(), passLocal_->GetRewardStepVip.Changes()).GatherPerFrame();
}

bool Periodical::IsPlayedPassOver() const {
  return GetPlayedEventData() && AppUtils::GetGameTime() > GetEventLocalData().LatestPayingPassEndTime;
}

bool Periodical::HasUnreceivedRewardInPastPasses() const {
  return IsPlayedPassOver() && !Track().Open(1, Track().reachedStep).empty();
}

UnreceivedPassRewards Periodical::GetAllUnreceivedPassRewards() const {
  if (!HasUnreceivedRewardInPastPasses()) return {};
  const PassTrack track = Track();
  auto gifts = track.WithGift(track.Open(1, track.reachedStep));
  if (gifts.empty()) return {};
  AnalyticsController::LogAppEvent_PeriodicalEventPassSettlement(PassID(track.eventKey, track.passIndex),
                                                                 track.reachedStep, track.isVip);
  return track.Preview(std::move(gifts));
}

void Periodical::TryStartPastPassRewards() {
  if (IsPlayedPassOver()) Track().Settle(1, Track().reachedStep);
}

// --- The golden ticket

bool Periodical::IsInventoryAddable() const {
  const auto most = GDEDataManager::Get<GDEGame_BaseData>("PeriodicalEventInventoryAmountAddableCount");
  return _userData->InventoryAmountPeriodicalEvent.Get() < most->Var_1;
}

std::string Periodical::GetPassShopKey() const {
  if (!seasonData) return {};
  if (IsInventoryAddable()) return seasonData->PassShopKeyInventory;
  return IsEventComplete() ? seasonData->PassShopKeyComplete : seasonData->PassShopKeyNormal;
}

bool Periodical::IsInventoryPassShopKey(std::string_view key) const {
  return seasonData && key == seasonData->PassShopKeyInventory;
}

bool Periodical::IsVipPurchasable(std::string_view shopKey) const {
  return isPassEnabled_.Get() && !IsPlayedPassOver() && !IsPassVip() && shopKey == GetPassShopKey();
}

// A payment may come through only after the pass. Its ticket then serves the pass at hand.
void Periodical::CheckVipPurchase(std::string_view shopKey) {
  if (!seasonData) return;
  const bool hasPlace = IsInventoryPassShopKey(shopKey);
  if (!hasPlace && shopKey != seasonData->PassShopKeyNormal && shopKey != seasonData->PassShopKeyComplete)
    return;
  SetVip(hasPlace);
  AnalyticsController::LogEvent_SEASON_PASS_PURCHASED(shopKey, GetEventKey());
  if (hasPlace) AnalyticsController::LogAppEvent_PeriodicalEventPassBuyVIP(GetEventKey());
}

void Periodical::SetVip(bool addInventory) {
  passLocal_->IsVip.Set(true);
  if (addInventory) AddInventoryAmount();
  AcceptReward(PassTrack::Purchase.step, true);
  Invalidate::Publish(Invalidate::TargetType::All);
}

void Periodical::AddInventoryAmount() {
  auto& places = _userData->InventoryAmountPeriodicalEvent;
  places.Set(places.Get() + 1);
}

// --- The rare plant

bool Periodical::HasLastItem(const Row& event) const {
  return _itemCollectionManager->HasCollection(DataItem::GetItemType(event.LastItemType));
}

// One that he has from years ago changes nothing while the gifts of another plant are still to be taken.
void Periodical::CheckEventComplete() {
  PeriodicalEventLocal& saved = GetEventLocalData();
  if (isEventEnabled_.Get() && saved.EventKey.Get() == seasonData->Key && !IsEventComplete() &&
      HasLastItem(*seasonData))
    saved.EventCompletedPassIndex = passIndex_;
}

bool Periodical::GrantPlant(const Row& event) {
  if (!LobbyObjectController::Instance || _userData->LobbyObjectData->HaveObject(event.LobbyObjectItem))
    return false;
  LobbyObjectController::Instance->AddLobbyObject(event.LobbyObjectItem);
  return true;
}

void Periodical::AddPeriodicalEventCollection(ItemType type) {
  const Ref<Row> event = GetEventOf(DataItem::GetCategory(type));
  if (!event || event->LastItemType != NameOf(type)) return;
  if (GrantPlant(*event)) PresentPlant(event).OwnedBy(this);
  CheckEventComplete();
}

Task<> Periodical::PresentPlant(Ref<Row> event) {
  UIViewController::ShowView(BookView, GetEventIndex(event->Key), true);
  co_await UIViewController::Instance->WaitUntilHide(std::string(BookView));
  if (_userData->Quest->Completed.Contains(GardenQuest)) co_await LeadToPlant(event->LobbyObjectItem);
}

Task<> Periodical::LeadToPlant(std::string lobbyObject) {
  ScreenController::Instance->Transition(ScreenState::Lobby);
  co_await WaitForLobby();
  const auto plant = LobbyObjectController::IsLobbyObject(lobbyObject);
  if (!plant) co_return;
  if (const auto place = MapController::Instance->GetChangeable(plant->MapArea, plant->ChangeableIndex)) {
    CameraController::Instance->IsGardenShown.Set(true);
    CameraController::Instance->MoveTo(place->Object());
    ChangeObjectController::Instance->TryChange(*place, false);
  }
  co_await LobbyObjectController::Instance->TrySetLobbyObject(plant);
}

}  // namespace Vestra
