/*
 * Gives states a limited life through a timer from the profile's TimerManager. When it fires,
 * Listen notes the planned end and calls the virtual OnEnd, whose base version drops Timer and
 * raises OnTimer; derived states add their own steps before or after that. FinishTimer calls OnEnd
 * without noting an end. A pause keeps the remaining span until Resume turns it into a new end
 * time.
 */
#include "city/entities/states/timer_states.h"

#include <algorithm>

#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/states/preparing_states.h"
#include "city/net/network_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "core/behaviours/game_load.h"

namespace Ostrel {

using namespace platform;

std::string EntityState::ToString() const {
  return Format("type:{}, stateType:{}", ClassNameOf(*this), ToText(StateType));
}

TimerState::TimerState(DateTime endTime, EntityStateType stateType) : EntityState(stateType) {
  MakeTimer(endTime);
}

TimerState::TimerState(TimeSpan spanTime, EntityStateType stateType) : EntityState(stateType) {
  MakeTimer(spanTime);
}

void TimerState::MakeTimer(DateTime endTime) { Listen(TheProfile().TimerManager->MakeTimer(endTime)); }

void TimerState::MakeTimer(TimeSpan duration) { Listen(TheProfile().TimerManager->MakeTimer(duration)); }

void TimerState::Listen(Ptr<Vestra::TimerManager::ITimer> timer) {
  Timer = std::move(timer);
  endedAt.reset();
  Timer->OnTimer.Add(this, [this] {
    // Read before OnEnd, which drops Timer.
    endedAt = Timer->EndTime();
    OnEnd();
  });
}

TimeSpan TimerState::TimeLeft() const {
  // A paused state still holds its cancelled timer, so the stored span takes precedence.
  return std::max(pauseTimerLeft.value_or(Timer ? Timer->TimeLeft() : TimeSpan()), TimeSpan());
}

void TimerState::OnEnd() {
  Timer = nullptr;
  OnTimer.Raise();
}

void TimerState::FinishTimer() {
  if (!Timer || !Vestra::GameLoad::Instance) return;
  Timer->Cancel();
  OnEnd();
}

void TimerState::SpeedUpTimer(TimeSpan offset) {
  if (!Timer) return;
  const TimeSpan left = Timer->TimeLeft();
  // With 10 minutes left, an offset of 12 ends the state now, while one of 4 leads to a new timer
  // of 6.
  if (offset > left) return FinishTimer();
  Timer->Cancel();
  MakeTimer(left - offset);
}

void TimerState::Pause() {
  if (!Timer) return;
  pauseTimerLeft = Timer->TimeLeft();
  Timer->Cancel();
}

void TimerState::Resume(DateTime since) {
  if (!pauseTimerLeft) return Vestra::Report::Error(Format("Timer was not paused! \n{}", ToString()));
  MakeTimer(since + *std::exchange(pauseTimerLeft, std::nullopt));
}

DateTime TimerState::EndedAt() const { return endedAt.value_or(DateTime::Now()); }

void TimerState::OnDestroy() {
  if (Timer && Timer->IsActive()) std::exchange(Timer, nullptr)->Cancel();
}

std::string TimerState::ToString() const {
  return Format("{}, pauseTimerLeft:{}, timer:[{}]", EntityState::ToString(),
                pauseTimerLeft ? ToText(*pauseTimerLeft) : "", Timer ? Timer->ToString() : "");
}

// --- The kinds

CooldownState::CooldownState(const BuildingStep& buildStep, Vestra::Callback<> onComplete)
    : CooldownState(buildStep, DateTime::Now() + buildStep.Cooldown.value(), std::move(onComplete)) {}

CooldownState::CooldownState(const BuildingStep& buildStep, DateTime endTime, Vestra::Callback<> onComplete)
    : BuildingState(BuildingStateType::Cooldown, buildStep), onComplete(std::move(onComplete)) {
  MakeTimer(endTime);
}

void CooldownState::OnEnd() {
  // Called while Timer is still set, so CooldownTime keeps its value for the callback; OnTimer
  // follows.
  onComplete();
  TimerState::OnEnd();
}

void ProductionState::OnEnd() {
  TimerState::OnEnd();
  ProductionFinished();
}

EventState::EventState(Ptr<Ostrel::ClubEvent> clubEvent, DateTime endTime, std::vector<int> members)
    : TimerState(endTime, EntityStateType::Timer),
      ClubEvent(std::move(clubEvent)),
      members(std::move(members)) {
  // The player goes in front of the given members, so they must not include the player's id. Three
  // of them leave one free place.
  AddNewMember(TheProfile().PlayerId.value(), true);
}

void EventState::AddNewMember(int playerId, bool toBeginning) {
  members.insert(toBeginning ? members.begin() : members.end(), playerId);
  OnMembersChanged.Raise(members);
}

void EventState::HireBot() { AddNewMember(TheSocial().Bot()->PlayerId, false); }

void DisasteringState::Resolve(int sceneId, Vestra::Callback<Ptr<EntityState>> callback) {
  data->Deactivation(sceneId, {this, [this, callback] { callback(prevState); }});
}

Ptr<EntityState> DisasteringState::ResolveByTimeOut(int) {
  data->OutOfTime();
  // The interrupted work goes on from the end of the fire: with 15 minutes left and a fire that
  // ended at 12:00, it is due at 12:15 even if this runs at 12:10.
  return StopTimerAndGetState(EndedAt());
}

Ptr<EntityState> DisasteringState::StopTimerAndGetState(DateTime since) {
  // A state that is no TimerState, such as waiting loot, has nothing to resume and is returned as
  // it is.
  if (auto* paused = dynamic_cast<TimerState*>(prevState.Get())) paused->Resume(since);
  return prevState;
}

void DisasteringState::OnEnd() {
  if (data->LastTarget) data->LastTarget->DisasterEndBySelf();
  TimerState::OnEnd();
}

void DisasteringState::OnDestroy() {
  TimerState::OnDestroy();
  data->OutOfTime();
}

void PreparingState::Prepare() {
  if (answered) return;
  answered = NetworkController::AnswerTime();
  // Without a timer the answer came last and finishes the state; otherwise OnEnd will.
  if (!Timer) Finish();
}

void PreparingState::OnEnd() {
  TimerState::OnEnd();
  if (answered) Finish();
}

void PreparingState::Finish() {
  // Both callers have made sure of the answer. A timer that ended at 12:00:02 and an answer at
  // 12:00:05 make EndedAt 12:00:05.
  EndNoEarlierThan(*answered);
  OnPrepared.Raise();
}

}  // namespace Ostrel
