/*
 * Opens the season's steps one after another and pays out their gifts. Two saved numbers drive it:
 * the experience, which the step table turns into the step reached, and UnlockStep, which tells
 * how far the steps are open. States and needs are worked out from these and the board's items on
 * each call, so no copy has to be kept up to date. Gift questions go to a PassTrack built for the
 * moment.
 */
#include "lobby/passes/season/season_pass_step_controller.h"

#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_messages.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/event_tables.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

SeasonPassLocal& SeasonPassStepController::Saved() const { return *_userData->SeasonPass; }

PassTrack SeasonPassStepController::Track() const {
  return {.eventKey = LobbyEventKey(LobbyEvent::Christmas_0),
          .reachedStep = RewardStep(),
          .isVip = Saved().IsVip.Get(),
          .received = Saved().GetRewardStep,
          .receivedVip = Saved().GetRewardStepVip};
}

int SeasonPassStepController::UnlockStep() const { return Saved().UnlockStep.Get(); }
int SeasonPassStepController::MaxStep() { return SeasonPassStepData::GetMaxStep(); }

int SeasonPassStepController::RewardStep() const {
  return SeasonPassStepData::GetDataByExp(Saved().Exp.Get())->Step;
}

// With UnlockStep at 4, steps 1 to 4 are Unlock, 5 is one of the two Current states, and 6 is
// Lock, as is a step without a row.
SeasonPassStepState SeasonPassStepController::GetStepState(int step) const {
  using enum SeasonPassStepState;
  if (!SeasonPassStepData::GetData(step) || step > UnlockStep() + 1) return Lock;
  if (IsUnlocked(step)) return Unlock;
  // Just the next step gets this far. GetProgresses is empty once MaxStep is open, but the step
  // after it has no row and has already returned Lock, so there is a value to dereference.
  return GetProgresses()->IsComplete() ? CurrentPossibleUnlock : CurrentLock;
}

bool SeasonPassStepController::CanUnlockNext() const {
  return GetStepState(UnlockStep() + 1) == SeasonPassStepState::CurrentPossibleUnlock;
}

bool SeasonPassStepController::TryUnlockStep(int step) {
  // The state is checked before anything is taken, because nothing here gives items back. A second
  // call for the same step finds it Unlock and takes nothing.
  if (GetStepState(step) != SeasonPassStepState::CurrentPossibleUnlock) return false;
  for (const auto& [type, count] : SeasonPassStepData::GetNeedItem(step))
    TakeUsableItems(MergeBoardIdent::Season, type, count);
  Saved().UnlockStep.Set(step);
  return true;
}

void SeasonPassStepController::ForceUnlockStep() {
  // Takes no items and asks for no experience; the cap keeps a finished pass at MaxStep.
  Saved().UnlockStep.Set(std::min(UnlockStep() + 1, MaxStep()));
}

void SeasonPassStepController::ForceUnlockAllStep() { Saved().UnlockStep.Set(MaxStep()); }

// --- What unlocks a step

int SeasonPassStepController::HasItemCount(ItemType item) {
  return CountUsableItems(MergeBoardIdent::Season, item);
}

std::vector<QuestItem> SeasonPassStepController::GetNeedItemInfos(int step) {
  std::vector<QuestItem> items;
  for (const auto& [type, count] : SeasonPassStepData::GetNeedItem(step))
    items.push_back({.Type = type, .Cur = HasItemCount(type), .Goal = count});
  return items;
}

std::optional<SeasonQuestProgressUnlockStep> SeasonPassStepController::GetProgresses() const {
  if (IsUnlockMaxStep()) return {};
  const int next = UnlockStep() + 1;
  return SeasonQuestProgressUnlockStep{{GetNeedItemInfos(next)}, next, RewardStep()};
}

bool SeasonPassStepController::IsNeedItem(ItemType type) const {
  return !IsUnlockMaxStep() && std::ranges::any_of(SeasonPassStepData::GetNeedItem(UnlockStep() + 1),
                                                   [type](const auto& need) { return need.first == type; });
}

SignalStream SeasonPassStepController::ObservableCheckQuest() const {
  // Experience is no source here, so whoever depends on it must merge it in, as
  // SeasonPassSource::Sources does.
  return Merge(Saved().UnlockStep.Values().Signal(), Receive<ItemSpawn>().Signal(),
               Receive<ItemRemove>().Signal())
      .GatherPerFrame();
}

Stream<bool> SeasonPassStepController::ObservableIsNeedItem(ItemType type) const {
  // Asks Instance instead of capturing this, so the stream yields false when there is no
  // controller.
  return ObservableCheckQuest().Map([type](Nothing) { return Instance && Instance->IsNeedItem(type); });
}

// --- Gifts

bool SeasonPassStepController::RewardAvailable() const {
  return HaveUnreceivedRewardsWithoutVip().has_value();
}

bool SeasonPassStepController::AcceptReward(int step, bool isVip) {
  return Track().Accept({step, isVip}, {this, [] { UIViewController::ShowView(ViewName); }});
}

std::optional<int> SeasonPassStepController::HaveUnreceivedRewardsWithoutVip() const {
  const auto waiting = Track().Open(0, UnlockStep());
  // The last slot is the highest step as long as Open lists them in rising order.
  return waiting.empty() ? std::nullopt : std::optional(waiting.back().step);
}

bool SeasonPassStepController::HaveUnreceivedRewards(int step) const {
  // Goes by the experience, not by UnlockStep: with step 6 reached and 4 open, step 5 counts too.
  return step <= RewardStep() && !(IsAlreadyAcceptReward(step, false) && IsAlreadyAcceptReward(step, true));
}

UnreceivedPassRewards SeasonPassStepController::GetAllUnreceivedRewards() const {
  return Track().Preview(Track().Open(0, UnlockStep()));
}

void SeasonPassStepController::TryStartPastRewards() {
  const auto season = GDEDataManager::Get<GDESeasonPassData>(Saved().Name);
  if (season && season->LobbyEvent && !LobbyEventController::CanEarnEventPoint(season->LobbyEvent->Key))
    AcceptAllRewards();
}

}  // namespace Vestra
