/*
 * Works out which rewards of a pass can be taken, and hands them out. A slot is a step together
 * with its free or bought side, and a side's received list records what was taken. Accept takes
 * one slot with a popup, Settle takes a range without one, and Preview only shows what is waiting.
 * Accept and Settle write a slot into its list before they pay, so it can't be paid twice.
 */
#include "lobby/events/pass_track.h"

#include "core/collections/sequences.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "savedata/tables/event_tables.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

namespace {

// The key is taken by value because the task outlives its caller. The lobby is entered only after
// the reward popup has closed, and the decoration is placed only once that screen is there.
Task<> LeadToDecoration(std::string key, Callback<> afterPlacing) {
  co_await UIViewController::Instance->WaitUntilHide("GetReward");
  UIViewController::Instance->HideAll();
  ScreenController::Instance->Transition(ScreenState::Lobby);
  co_await ScreenController::Instance->WaitUntilScreen(ScreenState::Lobby);
  co_await LobbyObjectController::Instance->TrySetLobbyObject(LobbyObjectController::IsLobbyObject(key),
                                                              afterPlacing);
}

// The first gift of a bought pass is its showpiece.
std::string_view ShowpieceOf(std::string_view eventKey) {
  if (eventKey == NameOf(LobbyEvent::Christmas_0)) return "Christmas_0_FlowerGardenEvent_MerryGoRound";
  if (eventKey == NameOf(LobbyEvent::Spring_0)) return "Spring_0_FlowerGardenEvent_FlowerDancer";
  return {};
}

}  // namespace

std::optional<RewardData> PassTrack::Reward(PassSlot slot) const {
  // An empty dataKey stands for the season pass, any other for the pass of an event. A reward with
  // no content counts as none.
  const auto reward = dataKey.empty() ? SeasonPassStepData::GetReward(slot.step, slot.isVip)
                                      : LobbyEventPassStepData::GetReward(dataKey, slot.step, slot.isVip);
  return reward && !reward->GetRewardStr().empty() ? reward : std::nullopt;
}

SeasonPassStepState PassTrack::StateOf(int step) const {
  using enum SeasonPassStepState;
  if (!LobbyEventPassStepData::GetData(dataKey, step)) return Lock;
  // With step 3 reached, step 3 is unlocked, step 4 is the current lock and step 5 is plainly
  // locked.
  if (step <= reachedStep) return Unlock;
  return step == reachedStep + 1 ? CurrentLock : Lock;
}

bool PassTrack::IsReceived(PassSlot slot) const {
  // An entry beyond the reached step doesn't count as received.
  return slot.step <= reachedStep && ListOf(slot).Contains(slot.step);
}

bool PassTrack::CanReceive(PassSlot slot) const {
  return slot.step <= reachedStep && Contains(Open(slot.step, slot.step), slot);
}

// Both ends are included, and a first step above the last gives nothing. The reached step isn't
// checked here, so callers must keep the range within it.
std::vector<PassSlot> PassTrack::Open(int firstStep, int lastStep) const {
  std::vector<PassSlot> slots;
  for (int step = firstStep; step <= lastStep; ++step) {
    if (!received.Contains(step)) slots.push_back({step, false});
    if (isVip && !receivedVip.Contains(step)) slots.push_back({step, true});
  }
  return slots;
}

std::vector<PassSlot> PassTrack::WithGift(std::vector<PassSlot> slots) const {
  std::erase_if(slots, [&](PassSlot slot) { return !Reward(slot); });
  return slots;
}

std::optional<int> PassTrack::HighestIncomplete(int lastStep) const {
  for (int step = lastStep; step >= 0; --step) {
    // Both sides must be taken, even if the pass isn't bought; a step not reached yet is
    // incomplete too.
    if (!IsReceived({step, false}) || !IsReceived({step, true})) return step;
  }
  return {};
}

void PassTrack::Grant(PassSlot slot, const RewardData& reward) const {
  RewardController::Instance->GetReward(reward, AnalyticsController::EarnedBy::SeasonPassStepReward);
  AnalyticsController::LogEvent_SEASON_PASS_GET_ITEM(eventKey, reward.GetRewardStr(), slot.step, slot.isVip,
                                                     passIndex);
}

bool PassTrack::Accept(PassSlot slot, Callback<> afterPlacing) const {
  if (!CanReceive(slot)) return false;
  // From here on a second press fails CanReceive.
  ListOf(slot).Add(slot.step);
  const auto reward = Reward(slot);
  // The slot is taken even if there is nothing to show. The purchase slot is only marked, not
  // granted.
  if (!reward || slot == Purchase) return true;

  PlaySfx(SFX::xu_shiming_wanquande);
  UIViewController::GetView<GetRewardPopup>("GetReward")
      ->SetView(RewardDataAssistant::ToRewardsInfoData(*reward));
  Grant(slot, *reward);
  if (reward->RewardType == RewardType::LobbyItem)
    LeadToDecoration(reward->LobbyItem, std::move(afterPlacing)).OwnedBy(UIViewController::Instance);
  return true;
}

std::vector<RewardData> PassTrack::Settle(int firstStep, int lastStep) const {
  std::vector<RewardData> granted;
  // Open has returned a finished list, so marking slots inside the loop doesn't disturb it.
  for (const PassSlot slot : Open(firstStep, lastStep)) {
    ListOf(slot).Add(slot.step);
    if (const auto reward = Reward(slot)) Grant(slot, granted.emplace_back(*reward));
  }
  return granted;
}

UnreceivedPassRewards PassTrack::Preview(std::vector<PassSlot> slots) const {
  std::string decoration;
  for (const PassSlot slot : slots) {
    const auto reward = Reward(slot);
    if (!reward || reward->RewardType != RewardType::LobbyItem) continue;
    decoration = reward->LobbyItem;
    // Each decoration is prepared in the lobby, but only the last one's name is kept.
    LobbyObjectController::Instance->StartChange(decoration);
  }
  // With the first bought slot among them, the showpiece's name replaces whichever decoration was
  // found above.
  if (Contains(slots, PassSlot{1, true}) && !ShowpieceOf(eventKey).empty())
    decoration = ShowpieceOf(eventKey);
  return {std::move(slots), std::move(decoration)};
}

}  // namespace Vestra
