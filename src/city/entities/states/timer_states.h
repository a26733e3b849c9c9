#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "city/config/entities/entity_data.h"
#include "city/entities/states/entity_state.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"

// The states that end with a time of the device's local clock.
namespace Ostrel {

class ClubEvent;
class DisasterContainer;

class TimerState : public EntityState {
 public:
  explicit TimerState(EntityStateType stateType) : EntityState(stateType) {}
  TimerState(platform::DateTime endTime, EntityStateType stateType);
  TimerState(platform::TimeSpan spanTime, EntityStateType stateType);

  platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // empty once the time is over
  platform::Event<> OnTimer;

  platform::TimeSpan TimeLeft() const;  // never negative; it stands still during a pause
  void FinishTimer();
  void SpeedUpTimer(platform::TimeSpan offset);
  void Pause();
  void Resume(platform::DateTime since);

  // When its time was over: perhaps long ago, while the game was in the background. What follows it begins
  // there. Now, when anything else ends it.
  platform::DateTime EndedAt() const;

  void OnDestroy() override;
  std::string ToString() const override;

 protected:
  void MakeTimer(platform::DateTime endTime);
  void MakeTimer(platform::TimeSpan duration);
  virtual void OnEnd();
  // What follows it begins with the answer of the server, if that came later.
  void EndNoEarlierThan(platform::DateTime time) { endedAt = std::max(EndedAt(), time); }

 private:
  void Listen(platform::Ptr<Vestra::TimerManager::ITimer> timer);

  std::optional<platform::DateTime> endedAt;
  std::optional<platform::TimeSpan> pauseTimerLeft;
};

ENUM(BuildingStateType, NoCooldown, Cooldown, CooldownComplete);

// Under construction.
class BuildingState : public TimerState {
 public:
  BuildingState(Ostrel::BuildingStateType type, const BuildingStep& buildStep)
      : TimerState(EntityStateType::Building), BuildStep(buildStep), BuildingStateType(type) {}

  BuildingStep BuildStep;
  Ostrel::BuildingStateType BuildingStateType;
};

// The workers are busy with a step.
class CooldownState final : public BuildingState {
 public:
  CooldownState(const BuildingStep& buildStep, Vestra::Callback<> onComplete);
  CooldownState(const BuildingStep& buildStep, platform::DateTime endTime, Vestra::Callback<> onComplete);

  platform::TimeSpan CooldownTime() const { return Timer ? Timer->Duration() : platform::TimeSpan(); }

 private:
  void OnEnd() override;

  Vestra::Callback<> onComplete;
};

class ProductionState final : public TimerState {
 public:
  ProductionState(int currentProductionId, platform::DateTime endTime)
      : TimerState(endTime, EntityStateType::Timer), CurrentProductionId(currentProductionId) {}

  int CurrentProductionId;
  platform::Event<int> OnProductionEnd;

  void ProductionFinished() { OnProductionEnd.Raise(CurrentProductionId); }

 private:
  void OnEnd() override;
};

// A party in a club. The player is its first guest.
class EventState final : public TimerState {
 public:
  static constexpr int MAX_EVENT_MEMBERS = 5;

  EventState(platform::Ptr<Ostrel::ClubEvent> clubEvent, platform::DateTime endTime,
             std::vector<int> members);

  const platform::Ptr<Ostrel::ClubEvent> ClubEvent;
  platform::Event<std::vector<int>> OnMembersChanged;

  void AddNewMember(int playerId, bool toBeginning);
  void HireBot();
  int FreePlacesCount() const { return MAX_EVENT_MEMBERS - static_cast<int>(members.size()); }
  std::vector<int> GetMembersList() const { return members; }

 private:
  std::vector<int> members;
};

// A building burns. What it did before waits for the end of the fire.
class DisasteringState final : public TimerState {
 public:
  DisasteringState(platform::DateTime endTime, platform::Ptr<EntityState> prevState,
                   platform::Ptr<DisasterContainer> data)
      : TimerState(endTime, EntityStateType::Disastering),
        prevState(std::move(prevState)),
        data(std::move(data)) {}

  // Lets the player pay. Only then the callback hears of the state that follows, which is still paused.
  void Resolve(int sceneId, Vestra::Callback<platform::Ptr<EntityState>> callback);
  platform::Ptr<EntityState> ResolveByTimeOut(int sceneId);
  platform::Ptr<EntityState> StopTimerAndGetState(platform::DateTime since);  // the earlier, running again
  const EntityState& Interrupted() const { return *prevState; }
  DisasterContainer& GetData() const { return *data; }

  void OnDestroy() override;  // the fire ends with it

 private:
  void OnEnd() override;

  platform::Ptr<EntityState> prevState;
  platform::Ptr<DisasterContainer> data;
};

}  // namespace Ostrel
