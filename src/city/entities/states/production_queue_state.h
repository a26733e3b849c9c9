#pragma once

#include "city/entities/states/timer_states.h"

namespace Ostrel {

class Request;
enum class SpeedUpCostType;

ENUM(ProductionSlotStateType, InQueue, Prepare, InProgress, Complete);

// One product in the queue of a building. A step that does not fit its type does nothing.
class ProductionSlotState final : public platform::Counted {
 public:
  ProductionSlotState(int productionId, platform::TimeSpan duration,
                      std::optional<platform::DateTime> endTime);

  std::optional<platform::DateTime> EndTime;  // none while it has no schedule
  const int ProductionId;
  const platform::TimeSpan Duration;

  ProductionSlotStateType Type() const { return type_; }
  void SetType(ProductionSlotStateType type);
  platform::SignalStream TypeChangedObservable() const { return typeChanged_; }

  void SetStartTime(platform::DateTime startTime);
  void StartPrepare();
  void CompletePrepare();
  bool StartProduction(platform::DateTime startTime);  // whether it has got its end time only now
  void CompleteProduction(bool isSpeedUp);

 private:
  ProductionSlotStateType type_;
  platform::Subject<platform::Nothing> typeChanged_;
};

// Products that are made one after the other and collected in any order.
class ProductionQueueState final : public TimerState {
 public:
  explicit ProductionQueueState(SpeedUpCostType speedUpType)
      : TimerState(EntityStateType::ProductionQueue), speedUpType(speedUpType) {}

  platform::Event<> OnPrepareComplete;
  platform::Event<bool> OnProductionComplete;  // whether it was sped up

  void AddProduction(int productionId, platform::TimeSpan duration,
                     std::optional<platform::DateTime> endTime);
  // The first waiting slot gets ready while the server answers the request.
  void StartPrepare(Request& request);
  void OnPrepareRequestComplete();
  std::optional<int> TryStartProduction();  // the product that was started
  bool TryLootProduction(int slotIndex);
  bool TrySpeedUpProduction();

  platform::Ptr<ProductionSlotState> GetSlotState(int index) const;  // empty beyond the last one
  int SlotsCount() const { return static_cast<int>(slotStates.size()); }
  bool InProgress() const { return static_cast<bool>(currentProductionSlot); }
  bool IsPreparing() const { return static_cast<bool>(currentPrepareSlot); }
  bool IsAnyComplete() const { return LastCompleteSlotIndex() >= 0; }
  std::optional<int> CurrentProductionId() const;
  std::optional<int> LastCompleteProductionId() const;
  int LastCompleteSlotIndex() const;  // -1: none
  std::vector<int> CompleteProductionIds() const;
  std::optional<platform::DateTime> LastEndTime() const;
  int SpeedUpCost() const;

  void OnDestroy() override;

 private:
  void OnEnd() override;
  void CompletePrepare();
  int FirstWaitingIndex() const;

  SpeedUpCostType speedUpType;
  platform::Subject<platform::Nothing> destroySubject;
  bool isSpeedUp = false;
  std::optional<platform::DateTime> answered;  // the request for which a slot gets ready
  platform::Ptr<ProductionSlotState> currentPrepareSlot, currentProductionSlot;
  std::vector<platform::Ptr<ProductionSlotState>> slotStates;
};

}  // namespace Ostrel
