#pragma once

#include "city/entities/states/timer_states.h"

namespace Ostrel {

enum class DisasterType;

ENUM(PreparingType, Resolving, Building, BuildingFinish, Looting, Starting, Helping, Demolishing);

// An action is under way. It is done when its time is over and the server has answered, whichever comes last.
class PreparingState : public TimerState {
 public:
  static constexpr platform::TimeSpan PREPARE_STATE_TIME = platform::TimeSpan::Seconds(1.8);

  explicit PreparingState(Ostrel::PreparingType preparingType,
                          platform::TimeSpan duration = PREPARE_STATE_TIME)
      : TimerState(duration, EntityStateType::Preparing), PreparingType(preparingType) {}

  const Ostrel::PreparingType PreparingType;
  platform::Event<> OnPrepared;
  platform::SignalStream PreparedObservable() { return platform::ValuesOf(OnPrepared, *this); }

  void Prepare();  // the answer has come

 private:
  void OnEnd() override;

  void Finish();

  std::optional<platform::DateTime> answered;
};

class ProductionLootingState final : public PreparingState {
 public:
  ProductionLootingState(Ostrel::PreparingType type, int productionId)
      : PreparingState(type), ProductionId(productionId) {}

  const int ProductionId;
};

// A friend's help shortens what was running, or collects what was about to end.
class AcceptHelpSpeedUpState final : public PreparingState {
 public:
  AcceptHelpSpeedUpState(Ostrel::PreparingType type, platform::Ptr<TimerState> previousState)
      : PreparingState(type), PreviousState(std::move(previousState)) {}

  const platform::Ptr<TimerState> PreviousState;
  bool HasCollected = false;
};

class ResolvingDisasterState final : public PreparingState {
 public:
  ResolvingDisasterState(Ostrel::DisasterType type, int disasterId, platform::TimeSpan span)
      : PreparingState(PreparingType::Resolving, span),
        DisasterType(type),
        TimeSpan(span),
        DisasterId(disasterId) {}

  const Ostrel::DisasterType DisasterType;
  const platform::TimeSpan TimeSpan;
  const int DisasterId;
};

class DemolishingState final : public PreparingState {
 public:
  static constexpr platform::TimeSpan DURATION = platform::TimeSpan::Seconds(3.5);

  DemolishingState() : PreparingState(PreparingType::Demolishing, DURATION) {}
};

}  // namespace Ostrel
