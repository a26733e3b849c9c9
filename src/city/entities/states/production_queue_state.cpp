/*
 * Runs a building's queue on the one timer inherited from TimerState, which first measures the
 * preparation of a slot and then its production. StartPrepare takes the first waiting slot, and
 * OnPrepareComplete is raised once both timer and request are done. TryStartProduction is a
 * separate call that must follow. OnEnd tells the two phases apart by which current slot is set,
 * and finished products stay in the list until looted.
 */
#include "city/entities/states/production_queue_state.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/entities/states/preparing_states.h"
#include "city/net/base_request.h"
#include "city/net/network_controller.h"

namespace Ostrel {

using namespace platform;
using SlotType = ProductionSlotStateType;

// A slot whose end time has passed is Complete at once; with a later one it waits, and
// StartProduction will keep that time.
ProductionSlotState::ProductionSlotState(int productionId, TimeSpan duration, std::optional<DateTime> endTime)
    : EndTime(endTime),
      ProductionId(productionId),
      Duration(duration),
      type_(endTime && *endTime <= DateTime::Now() ? SlotType::Complete : SlotType::InQueue) {}

void ProductionSlotState::SetType(SlotType type) {
  type_ = type;
  typeChanged_.Send({});
}

void ProductionSlotState::SetStartTime(DateTime startTime) {
  if (type_ == SlotType::InQueue) EndTime = startTime + Duration;
}

void ProductionSlotState::StartPrepare() {
  if (type_ != SlotType::InQueue) return;
  // Without an end time StartProduction counts from the start it is given and tells the queue to
  // reschedule the slots behind.
  EndTime.reset();
  SetType(SlotType::Prepare);
}

void ProductionSlotState::CompletePrepare() {
  if (type_ == SlotType::Prepare) SetType(SlotType::InQueue);
}

bool ProductionSlotState::StartProduction(DateTime startTime) {
  if (type_ != SlotType::InQueue) return false;
  const bool newEndTime = !EndTime;
  if (newEndTime) SetStartTime(startTime);
  SetType(SlotType::InProgress);
  return newEndTime;
}

void ProductionSlotState::CompleteProduction(bool isSpeedUp) {
  if (type_ != SlotType::InProgress) return;
  if (isSpeedUp) EndTime = DateTime::Now();
  SetType(SlotType::Complete);
}

// --- The queue

void ProductionQueueState::AddProduction(int productionId, TimeSpan duration,
                                         std::optional<DateTime> endTime) {
  slotStates.push_back(New<ProductionSlotState>(productionId, duration, endTime));
}

// Of the slot that may begin now; -1 while another one is busy, or none waits.
int ProductionQueueState::FirstWaitingIndex() const {
  if (IsPreparing() || InProgress()) return -1;
  const auto found =
      std::ranges::find(slotStates, SlotType::InQueue, [](auto& slot) { return slot->Type(); });
  return found == slotStates.end() ? -1 : static_cast<int>(found - slotStates.begin());
}

void ProductionQueueState::StartPrepare(Request& request) {
  const Ptr<ProductionSlotState> next = GetSlotState(FirstWaitingIndex());
  if (!next) return;
  currentPrepareSlot = next;
  next->StartPrepare();
  MakeTimer(PreparingState::PREPARE_STATE_TIME);
  answered.reset();
  if (request.Result) answered = NetworkController::AnswerTime();
  request.Observe().Until(destroySubject.Values()).Subscribe(this, [this] { OnPrepareRequestComplete(); });
}

void ProductionQueueState::OnPrepareRequestComplete() {
  if (!IsPreparing()) return;
  answered = NetworkController::AnswerTime();
  CompletePrepare();
}

void ProductionQueueState::CompletePrepare() {
  // Both the timer and the answer lead here, and the later one gets through. If the answer comes
  // after 0.5 s of the 1.8 s, this call stops at the running Timer and OnEnd makes the next.
  if (Timer || !answered) return;
  EndNoEarlierThan(*answered);
  currentPrepareSlot->CompletePrepare();
  // Emptied before the event, since a listener that calls TryStartProduction would otherwise find
  // the queue still preparing and start nothing.
  currentPrepareSlot = nullptr;
  OnPrepareComplete.Raise();
}

std::optional<int> ProductionQueueState::TryStartProduction() {
  const int index = FirstWaitingIndex();
  if (index < 0) return {};
  currentProductionSlot = GetSlotState(index);
  // EndedAt has to be read before MakeTimer, which clears the noted end.
  if (currentProductionSlot->StartProduction(EndedAt())) {
    // Each waiting slot starts when the one before it ends: from 12:00, durations of 10, 5 and 20
    // minutes end at 12:10, 12:15 and 12:35.
    for (int later = index + 1; later < SlotsCount(); ++later)
      GetSlotState(later)->SetStartTime(GetSlotState(later - 1)->EndTime.value());
  }
  MakeTimer(*currentProductionSlot->EndTime);
  return currentProductionSlot->ProductionId;
}

bool ProductionQueueState::TryLootProduction(int slotIndex) {
  const Ptr<ProductionSlotState> slot = GetSlotState(slotIndex);
  if (!slot || slot->Type() != SlotType::Complete) return false;
  // The slots behind move down by one index; the current slots are held by pointer and so are not
  // affected.
  slotStates.erase(slotStates.begin() + slotIndex);
  return true;
}

bool ProductionQueueState::TrySpeedUpProduction() {
  if (!InProgress()) return false;
  // Set first, because FinishTimer calls OnEnd directly, and that reads the flag.
  isSpeedUp = true;
  FinishTimer();
  return true;
}

void ProductionQueueState::OnEnd() {
  // Empties Timer, without which CompletePrepare would turn back.
  TimerState::OnEnd();
  if (IsPreparing()) return CompletePrepare();
  currentProductionSlot->CompleteProduction(isSpeedUp);
  currentProductionSlot = nullptr;
  // The slot is released and the flag reset before listeners run, so they may start the next
  // product.
  OnProductionComplete.Raise(std::exchange(isSpeedUp, false));
}

void ProductionQueueState::OnDestroy() {
  // Ends the subscription to the request, so a late answer no longer reaches this state.
  destroySubject.Send({});
  TimerState::OnDestroy();
}

Ptr<ProductionSlotState> ProductionQueueState::GetSlotState(int index) const {
  return index >= 0 && index < SlotsCount() ? slotStates[static_cast<std::size_t>(index)] : nullptr;
}

std::optional<int> ProductionQueueState::CurrentProductionId() const {
  if (!InProgress()) return {};
  return currentProductionSlot->ProductionId;
}

int ProductionQueueState::LastCompleteSlotIndex() const {
  int index = SlotsCount() - 1;
  while (index >= 0 && GetSlotState(index)->Type() != SlotType::Complete) --index;
  return index;
}

std::optional<int> ProductionQueueState::LastCompleteProductionId() const {
  if (!IsAnyComplete()) return {};
  return GetSlotState(LastCompleteSlotIndex())->ProductionId;
}

std::vector<int> ProductionQueueState::CompleteProductionIds() const {
  std::vector<int> ids;
  for (const auto& slot : slotStates) {
    if (slot->Type() == SlotType::Complete) ids.push_back(slot->ProductionId);
  }
  return ids;
}

std::optional<DateTime> ProductionQueueState::LastEndTime() const {
  // Also empty when the last slot has no schedule yet.
  return slotStates.empty() ? std::nullopt : slotStates.back()->EndTime;
}

int ProductionQueueState::SpeedUpCost() const {
  if (!InProgress()) return 0;
  return TheDataBase().SpeedUpCostDB->GetSpeedUpCost(TimeLeft(), speedUpType);
}

}  // namespace Ostrel
