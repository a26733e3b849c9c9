#include "savedata/events/periodical_event_local.h"

#include "platform/object/described.h"
#include "savedata/events/left_behind.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PeriodicalEventPassLocal) {
  FIELDS(Index, Exp, IsVip, GetRewardStep, GetRewardStepVip, CheckStart, CheckEnd, IsRebalancingReserved);
  FIELDS(CheckPassStart);
}

DESCRIBE(PeriodicalEventLocal) {
  FIELDS(EventKey, PassData, CheckStart, IsEventStarted, LatestPlayingPassIndex, LatestPayingPassEndTime);
  FIELDS(IsEndPopupShown, IsEventCompleteCheck, EventCompletedPassIndex, ExpAhead, Left);
}

void PeriodicalEventPassLocal::DeepCopyFrom(const Ptr<PeriodicalEventPassLocal>& saved) {
  Dispose();
  const auto follow = [&](auto member) {
    auto& mine = this->*member;
    mine.Set(((*saved).*member).Get());
    subscriptions_.push_back(
        mine.Subscribe(this, [saved, member](const auto& value) { ((*saved).*member).Set(value); }));
  };
  const auto followList = [&](ReactiveList<int> PeriodicalEventPassLocal::* member) {
    auto& mine = this->*member;
    mine.Clear();
    for (const int step : (*saved).*member) mine.Add(step);
    subscriptions_.push_back(mine.Changes().Subscribe(this, [this, saved, member] {
      auto& theirs = (*saved).*member;
      if (theirs.Get() == (this->*member).Get()) return;
      theirs.Clear();
      for (const int step : this->*member) theirs.Add(step);
    }));
  };
  follow(&PeriodicalEventPassLocal::Index);
  follow(&PeriodicalEventPassLocal::Exp);
  follow(&PeriodicalEventPassLocal::IsVip);
  follow(&PeriodicalEventPassLocal::CheckStart);
  follow(&PeriodicalEventPassLocal::CheckEnd);
  follow(&PeriodicalEventPassLocal::IsRebalancingReserved);
  follow(&PeriodicalEventPassLocal::CheckPassStart);
  followList(&PeriodicalEventPassLocal::GetRewardStep);
  followList(&PeriodicalEventPassLocal::GetRewardStepVip);
}

void PeriodicalEventPassLocal::Dispose() {
  for (const auto& subscription : subscriptions_) subscription->Cut();
  subscriptions_.clear();
}

void PeriodicalEventPassLocal::Clear() {
  Dispose();
  Index.Set(0);
  Exp.Set(0);
  for (auto* flag : {&IsVip, &CheckStart, &CheckEnd, &IsRebalancingReserved, &CheckPassStart})
    flag->Set(false);
  GetRewardStep.Clear();
  GetRewardStepVip.Clear();
}

Record<PeriodicalEventPassLocal> PeriodicalEventLocal::GetPass(int index, DateTime endTime) {
  LatestPlayingPassIndex = index;
  LatestPayingPassEndTime = endTime;
  return FindOrAddPass(index);
}

Record<PeriodicalEventPassLocal> PeriodicalEventLocal::GetPassInitialize() {
  return FindOrAddPass(LatestPlayingPassIndex);
}

Record<PeriodicalEventPassLocal> PeriodicalEventLocal::FindOrAddPass(int index) {
  const bool isNew = !PassData.contains(index);
  const auto pass = PassData[index];
  if (isNew) pass->Index.Set(index);
  return pass;
}

void PeriodicalEventLocal::Clear() {
  EventKey.Set("");
  CheckStart.Set(false);
  IsEventStarted.Set(false);
  LatestPlayingPassIndex = 0;
  IsEndPopupShown = false;
  IsEventCompleteCheck = false;
  EventCompletedPassIndex = -1;
  ExpAhead = 0;
  LatestPayingPassEndTime = {};
  for (auto& [index, pass] : PassData) pass->Clear();
}

void PeriodicalEventLocal::GoOnTo(const std::string& eventKey) {
  const auto left = LeftBehind(*this, [&](const PeriodicalEventLocal& before) {
    return before.EventKey.Get() == eventKey && AppUtils::GetGameTime() < before.LatestPayingPassEndTime;
  });
  std::string now = TextToLeave(*this);
  Clear();
  if (left) FromJson(ToJson(*left), *this);
  EventKey.Set(eventKey);
  Left = std::move(now);
}

}  // namespace Vestra
