#include "lobby/events/lobby_event_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/invalidate.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/event_tables.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

std::optional<PassTrack> LobbyEventController::GetPassTrack(Key key) const {
  const auto saved = Saved().GetLobbyEventData(key);
  if (!saved || !saved->GetRewardStep || !saved->GetRewardStepVip) return {};
  return PassTrack{.dataKey = key,
                   .eventKey = key,
                   .reachedStep = saved->GetRewardPassStep(),
                   .isVip = IsVip(key),
                   .received = *saved->GetRewardStep,
                   .receivedVip = *saved->GetRewardStepVip};
}

int LobbyEventController::GetMaxStep(Key key) { return LobbyEventPassStepData::GetMaxStep(key); }

bool LobbyEventController::IsMaxStep(Key key) const {
  const auto track = GetPassTrack(key);
  return track && track->reachedStep >= GetMaxStep(key);
}

SeasonPassStepState LobbyEventController::GetStepState(Key key, int step) const {
  const auto track = GetPassTrack(key);
  return track ? track->StateOf(step) : SeasonPassStepState::Lock;
}

bool LobbyEventController::IsVip(Key key) const {
  const auto saved = Saved().GetLobbyEventData(key);
  return saved && saved->IsVip.Get().value_or(false);
}

void LobbyEventController::SetPassVip(Key key) {
  Saved().SetPassVip(key);
  AcceptReward(key, PassTrack::Purchase.step, true);
  if (key.Is(LobbyEvent::Spring_0)) {
    const DateTime now = AppUtils::GetGameTime(), end = GetEventEndTime(key);
    _energyManager->ProlongEnergyIncMax(now, end);
    _energyManager->FullCharge();
    _productBuffManager->ProlongBuff(now, end, 0.2f);
  }
  Invalidate::Publish(Invalidate::TargetType::All);
}

bool LobbyEventController::IsAlreadyAcceptReward(Key key, int step, bool isVip) {
  Saved().TryAddLobbyEventData(key);
  const auto track = GetPassTrack(key);
  return track && track->IsReceived({step, isVip});
}

bool LobbyEventController::AcceptReward(Key key, int step, bool isVip) {
  const auto track = GetPassTrack(key);
  return track && track->Accept({step, isVip});
}

std::optional<int> LobbyEventController::HaveUnreceivedRewardsWithoutVip(Key key) const {
  const auto track = GetPassTrack(key);
  if (!track) return {};
  const auto waiting = track->WithGift(track->Open(0, track->reachedStep));
  return waiting.empty() ? std::nullopt : std::optional(waiting.back().step);
}

std::optional<int> LobbyEventController::HaveUnreceivedRewards(Key key) const {
  const auto track = GetPassTrack(key);
  return track ? track->HighestIncomplete(track->reachedStep) : std::nullopt;
}

bool LobbyEventController::IsPassReminderDue(Key key) const {
  constexpr TimeSpan lateSale = TimeSpan::Hours(36);
  const bool canStillBuy = !IsVip(key) && AppUtils::GetGameTime() < TryGetEventEndTime(key) + lateSale;
  return GetPassTrack(key) && GetEventPoint(key) > 0 && (HaveUnreceivedRewardsWithoutVip(key) || canStillBuy);
}

void LobbyEventController::TryStartPastPassRewards(Key key) {
  const auto track = GetPassTrack(key);
  if (track && !CanEarnEventPoint(key)) track->Settle(0, track->reachedStep);
}

std::vector<RewardData> LobbyEventController::AcceptEveryRewards(Key key) {
  const auto track = GetPassTrack(key);
  return track ? track->Settle(0, GetMaxStep(key)) : std::vector<RewardData>();
}

UnreceivedPassRewards LobbyEventController::GetAllUnreceivedPassRewards(Key key) const {
  const auto track = GetPassTrack(key);
  return track ? track->Preview(track->WithGift(track->Open(0, track->reachedStep)))
               : UnreceivedPassRewards();
}

}  // namespace Vestra
