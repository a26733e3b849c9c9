/*
 * Keeps a task's progress and ends it, by counting, by handing in or by a skip. Kinds report
 * through SetCount when they keep a sum, or through CountChanged and FinishIf when they look at
 * the city. The endings meet in Changed, which fills the count, stops the listeners and sets the
 * state before it tells OnChanged. A skip runs from SkipCost over the payment to Skipped, which
 * lets ProcessSkip settle the kind's own matters first.
 */
#include "city/quests/exercises/exercise.h"

#include <algorithm>
#include <cmath>

#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

namespace {

// Listeners are tied to this object and not to the task, so StopTracking can drop them while other
// subscriptions tied to the task live on.
struct Tracking final : Counted {};

int RoundedUp(float price) { return static_cast<int>(std::ceil(price)); }

}  // namespace

Exercise::Exercise(const ExerciseOrigin& origin, Tally tally)
    : Description(origin.Description),
      ItemPrice(origin.ItemPrice),
      State(origin.State),
      kind_(origin.Kind),
      tally_(tally),
      finished(origin.State == ExerciseState::Finished),
      prevActualCount(origin.ActualCount),
      tracking_(New<Tracking>()) {
  if (tally == Tally::Kept && Description->Value) count = origin.ActualCount;
}

// CalculateItemPrice is virtual and would not reach the kind's own version from the constructor,
// hence a separate step.
void Exercise::Init() {
  if (!Description->CanSkip || ItemPrice) return;
  ItemPrice = CalculateItemPrice();
  if (ItemPrice) OnItemPriceChanged(*ItemPrice);
}

// --- Progress

int Exercise::ActualCount() const {
  if (tally_ == Tally::Kept) return count.value_or(0);
  return State == ExerciseState::Finished ? Need() : 0;
}

int Exercise::GetStrictCount() const {
  // What was seen in the city may be gone again by the time that the task is told as done.
  return State == ExerciseState::Finished ? Need() : std::min(Count().value_or(0), Need());
}

int Exercise::GetAndResetPrevCount() {
  const int actual = ActualCount();
  if (finished || actual <= prevActualCount) return 0;
  // With a need of 10, 3 told before and 7 now, this gives 4 and remembers 7, so a second call
  // gives 0.
  return std::min(Need(), actual - std::exchange(prevActualCount, actual));
}

void Exercise::SetCount(int value) {
  const int old = count.value_or(0);
  if (old >= Need() || value == old) return;
  count = std::min(value, Need());
  Changed(!Description->Remove && Count() >= Need());
  CountChanged(old);
}

void Exercise::Changed(bool isMet) {
  // A trigger is not finished here: it tells that the need is met and goes on listening.
  if (isMet && !Description->IsTrigger) {
    count = Need();
    StopTracking();
    State = ExerciseState::Finished;
  }
  OnChanged(isMet);
}

void Exercise::CountChanged(int oldValue) {
  // Told only when the need is crossed: with a need of 5, going from 3 to 4 is silent, from 4 to 5
  // tells true and back to 4 tells false.
  if (Description->Remove && Description->Value && (oldValue >= Need()) != CanRemove())
    OnCanRemove(CanRemove());
  OnCountVusialChanged();
}

bool Exercise::FinishIf(bool isMet) {
  if (isMet) Changed(true);
  return isMet;
}

// --- Handing in

bool Exercise::CanRemove() const { return Description->Remove && Description->Value && Count() >= Need(); }

void Exercise::HandIn(Ptr<Resource> resource) {
  if (!CanRemove() || State == ExerciseState::Finished) return;
  // Before the payment, or the listeners would take the falling amount for lost progress.
  StopTracking();
  if (UseResources()) TheCurrencies().UseResource(*resource);
  OnFinishedByRemove(resource);
  Changed(true);
}

// --- Skipping

std::optional<int> Exercise::SkipCost() const {
  if (!Description->CanSkip) return {};
  // Each missing unit costs the unit price, and the sum is rounded up: 2 units at 1.2 cost 3. Cash
  // from the row is a flat price and serves only without a unit price.
  if (ItemPrice) return RoundedUp(*ItemPrice * static_cast<float>(Need() - Count().value_or(0)));
  if (Description->Cash) return RoundedUp(*Description->Cash);
  Report::Error("CanSkip = true and SkipCost == null");
  return {};
}

SignalStream Exercise::SkipCostChanges() {
  // Count changes are measured against the price at the call, so those that leave it alone do not
  // break off a payment under way.
  const auto isDifferent = [task = Ref(*this), told = SkipCost()](Nothing) {
    return task->SkipCost() != told;
  };
  return Merge(ChangedObservable().Signal(), CanRemoveObservable().Signal(),
               ValuesOf(OnCountVusialChanged, *this).Filter(isDifferent));
}

Stream<PayResult> Exercise::ObserveSkip(std::optional<int> boosterId) {
  const std::optional<int> cost = SkipCost();
  if (!cost) {
    Report::Error(Format("Exercise: ObserveSkip: trying to skip non-skipable exercise {}", kind_));
    return Empty<PayResult>();
  }
  const Ptr<Resource> price =
      boosterId ? Ptr<Resource>(New<ItemResource>(*boosterId, 1)) : New<Resource>(AwardType::cash, *cost);
  return PayForSkip(price, SkipCostChanges())
      .Also([exercise = Ref(*this), paid = OnSkipEventArgs{*cost, boosterId}](PayResult result) {
        if (result == PayResult::Success) exercise->Skipped(paid);
      });
}

void Exercise::Skip(std::optional<int> boosterId) { FollowSkip(*this, ObserveSkip(boosterId)); }

// What was skipped is not told a second time as collected.
void Exercise::ProcessSkip(std::optional<int>) { prevActualCount = Need(); }

void Exercise::Skipped(const OnSkipEventArgs& paid) {
  ProcessSkip(paid.BoosterId);
  OnSkip(paid);
  Changed(true);
}

std::string Exercise::ToString() const {
  const std::optional<int> current = Count();
  return Format("Type: {}; State:{}; Current:{}  ;", kind_, NameOf(State),
                current ? std::to_string(*current) : "");
}

Stream<PayResult> PayForSkip(Ptr<Resource> price, SignalStream priceEnds) {
  return TheCurrencies().ObserveTryToUseResources({std::move(price)},
                                                  {.CancelObservable = std::move(priceEnds)});
}

void FollowSkip(Counted& owner, const Stream<PayResult>& payment) {
  payment.Subscribe(owner, [] {}, nullptr, [](const std::exception_ptr& error) { Report::Error(error); });
}

}  // namespace Ostrel
