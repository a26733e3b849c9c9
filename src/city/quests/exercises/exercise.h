#pragma once

#include <optional>
#include <string>

#include "city/config/quests/exercise_description.h"
#include "city/config/resource.h"
#include "core/results/callback.h"
#include "platform/stream/stream.h"

namespace Ostrel {

enum class PayResult;

ENUM(ExerciseState, None, Started, Finished, Hidden, Suspended);

struct OnSkipEventArgs {
  int SkipCost = 0;              // in cash, when the skip was begun
  std::optional<int> BoosterId;  // the item that was given instead
};

// A task as it is taken up: its row, and what the server has kept of it.
struct ExerciseOrigin {
  platform::Ptr<ExerciseDescription> Description;
  ExerciseState State = ExerciseState::None;
  int ActualCount = 0;
  std::optional<float> ItemPrice = {};
  std::string_view Kind = "Exercise";  // for logs
};

// One task of a quest. Its kind says what it listens to and how it counts. It tells the server nothing: its
// owner listens to it, calls Init once, and has it tracked for as long as it is open.
class Exercise : public platform::Counted {
 public:
  // Some kinds count events and keep the sum; the others look at the city or wait for one event.
  enum class Tally { Kept, None };
  Exercise(const ExerciseOrigin& origin, Tally tally);

  const platform::Ptr<ExerciseDescription> Description;
  std::optional<float> ItemPrice;  // the cash that one missing unit costs
  ExerciseState State;

  platform::Event<platform::Ptr<Resource>> OnFinishedByRemove;  // what was handed in
  platform::Event<OnSkipEventArgs> OnSkip;
  platform::Event<> OnCountVusialChanged;
  platform::Event<bool> OnChanged;    // whether the need is met
  platform::Event<bool> OnCanRemove;  // what is to be handed in has come together, or is gone again
  platform::Event<float> OnItemPriceChanged;
  platform::Stream<OnSkipEventArgs> SkipObservable() { return ValuesOf(OnSkip, *this); }
  platform::Stream<bool> ChangedObservable() { return ValuesOf(OnChanged, *this); }
  platform::Stream<bool> CanRemoveObservable() { return ValuesOf(OnCanRemove, *this); }

  void Init();  // fixes the unit price, unless the server has one
  virtual void StartTracking() = 0;
  virtual void StopTracking() { tracking_->Untie(); }

  // --- Progress
  int Need() const { return Description->Value.value_or(1); }
  virtual std::optional<int> Count() const { return count; }
  virtual int ActualCount() const;  // what the server is told
  virtual bool IsFinished() const { return State == ExerciseState::Finished; }
  int GetStrictCount() const;  // at most the need
  int GetAndResetPrevCount();  // the progress since the last call
  int PrevActualCount() const { return prevActualCount; }
  void CheatFinish() { Changed(true); }

  // --- Handing in
  bool CanRemove() const;
  virtual void Remove() {}
  virtual void RemoveCurrentCount() {}
  virtual platform::Ptr<ItemResource> TryGetNeededItem() const { return {}; }

  // --- Skipping
  virtual std::optional<int> SkipCost() const;
  platform::SignalStream SkipCostChanges();  // from what it is now
  virtual bool DisableBoosterSkip() const { return true; }
  platform::Stream<PayResult> ObserveSkip(std::optional<int> boosterId = {});
  void Skip(std::optional<int> boosterId = {});
  virtual void ProcessSkip(std::optional<int> boosterId);
  void Skipped(const OnSkipEventArgs& paid);

  // --- Leading the player to where it is done, in quest_help.cpp. An empty action: there is no such place.
  Vestra::Callback<> GetHelpButtonAction();
  std::string GetHelpButtonText() const;

  virtual int AnaliticsItemId() const { return 0; }
  virtual int AnaliticsEntityId() const { return 0; }
  virtual std::string ToString() const;

 protected:
  int ItemId() const { return Description->ItemId; }
  // Until StopTracking.
  template <class... Arguments, class F>
  void Listen(platform::Event<Arguments...>& signal, F handler) {
    signal.Add(tracking_, std::move(handler));
  }

  void SetCount(int value);
  void CountOne() { SetCount(Count().value_or(0) + 1); }
  void Changed(bool isMet);
  void CountChanged(int oldValue);
  // For those that look at the city: finishes when it is so already. True when nothing is left to wait for.
  bool FinishIf(bool isMet);
  void HandIn(platform::Ptr<Resource> resource);
  virtual bool UseResources() const { return true; }
  virtual std::optional<float> CalculateItemPrice() const { return {}; }

 private:
  const std::string_view kind_;
  const Tally tally_;
  const bool finished;  // before it was taken up
  std::optional<int> count;
  int prevActualCount;
  const platform::Ptr<platform::Counted> tracking_;
};

// Asks for the price of a skip in the way that all quests do.
platform::Stream<PayResult> PayForSkip(platform::Ptr<Resource> price, platform::SignalStream priceEnds);
// Follows a payment of which only an error is of interest.
void FollowSkip(platform::Counted& owner, const platform::Stream<PayResult>& payment);

}  // namespace Ostrel
