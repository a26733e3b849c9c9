/*
 * Prices the wait of a building in cash and ends it once that is paid. Running picks the timer
 * that counts, and the time left and the price follow from it. TryToSpeedUp hands price and
 * callback to the currency manager, and the callback from FinishingThen finishes the timer before
 * it tells the caller.
 */
#include "city/entities/buildings/speed_up_helpers.h"

#include "city/config/prices/speed_up_cost_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/level.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/tutorials/tutorial_controller.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

Ptr<Resource> CashFor(TimeSpan time, SpeedUpCostType type) {
  return New<Resource>(AwardType::cash, TheDataBase().SpeedUpCostDB->GetSpeedUpCost(time, type));
}

// The question falls away when the building moves on by itself.
PayData PaymentFor(BuildingEntity& building, PayConfirmType payConfirmType) {
  return {payConfirmType, PaymentPurpose::Quest, building.EntityStateChangedObservable().Signal()};
}

}  // namespace

CommonSpeedUpHelper::CommonSpeedUpHelper(BuildingEntity& entity) : entity(entity) {}

TimerState* CommonSpeedUpHelper::Running() const { return entity->StateAs<TimerState>(); }
TimeSpan CommonSpeedUpHelper::TimeLeft() const { return IsActive() ? Running()->TimeLeft() : TimeSpan(); }
Ptr<Resource> CommonSpeedUpHelper::Cost() const { return CashFor(TimeLeft(), SpeedUpCostType::production); }

// The callback holds the building and the timer, not this helper. If that timer runs out while the
// player is still paying and another begins, State() is no longer paidFor, and the new timer is
// left alone. The caller gets the result either way.
Vestra::Callback<PayResult> CommonSpeedUpHelper::FinishingThen(Vestra::Callback<PayResult> callback) const {
  return {*entity,
          [building = entity.Get(), paidFor = Ref<TimerState>(Running()), callback](PayResult result) {
            if (result == PayResult::Success && paidFor && building->State() == paidFor.Get())
              paidFor->FinishTimer();
            callback(result);
          }};
}

void CommonSpeedUpHelper::TryToSpeedUp(PayConfirmType payConfirmType, Vestra::Callback<PayResult> callback) {
  // Until the first tutorial is finished the speed-up is free; the price is passed all the same.
  const bool isFree = !TheTutorials().firstStartTutorialFinished;
  TheCurrencies().TryToBuySpeedUpProduction(*entity, Cost()->Count(), {*entity, FinishingThen(callback)},
                                            PaymentFor(*entity, payConfirmType), isFree);
}

FactorySpeedUpHelper::FactorySpeedUpHelper(ProductionEntity& entity) : CommonSpeedUpHelper(entity) {}
TimerState* FactorySpeedUpHelper::Running() const { return entity->StateAs<ProductionState>(); }

TimerState* CooldownSpeedUpHelper::Running() const { return entity->StateAs<CooldownState>(); }
bool CooldownSpeedUpHelper::IsPreparing() const { return entity->IsIn(EntityStateType::Preparing); }
Ptr<Resource> CooldownSpeedUpHelper::Cost() const {
  return CashFor(TimeLeft(), SpeedUpCostType::building_steps);
}

// Zero when no cooldown runs, so a caller that divides by it has to ask IsActive first.
TimeSpan CooldownSpeedUpHelper::TimeTotal() const {
  return IsActive() ? entity->StateAs<CooldownState>()->CooldownTime() : TimeSpan();
}

// Depends on the player's level alone, not on the building or the time left.
bool CooldownSpeedUpHelper::IsFree() const {
  return TheDataBase().SpeedUpCostDB->IsBuildingSpeedUpFree(TheProfile().Level->Value.Get());
}

void CooldownSpeedUpHelper::TryToSpeedUp(PayConfirmType payConfirmType,
                                         Vestra::Callback<PayResult> callback) {
  // With no cooldown there is nothing to sell: the caller hears Cancelled before this returns.
  if (!IsActive()) return callback(PayResult::Cancelled);
  TheCurrencies().TryToSpeedUpCooldown(entity->SceneId, Cost()->Count(), FinishingThen(callback),
                                       PaymentFor(*entity, payConfirmType));
}

}  // namespace Ostrel
