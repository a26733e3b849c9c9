#pragma once

#include "city/net/objects/quest_data.h"
#include "city/quests/exercises/exercise.h"

namespace Ostrel {

// A short quest that the server has made up for one slot. Its owner listens to it, and then calls Init and
// StartTracking.
class RandomQuest : public platform::Counted {
 public:
  explicit RandomQuest(const RandomQuestData& data);  // a task of a type that cannot come this way raises

  const int Id;
  RandomQuestsState State;
  const std::vector<platform::Ptr<Exercise>> Exercises;  // the server knows them by their places

  platform::Event<bool> OnCompleted;  // all of it can be handed in, or no longer
  platform::Event<Exercise&, bool> OnExerciseChanged;
  platform::Event<bool> OnDropped;  // whether the player has done it
  platform::Event<bool> OnCanRemoveChanged;
  platform::Stream<bool> DroppedObservable() { return ValuesOf(OnDropped, *this); }

  bool IsOpen() const { return State == RandomQuestsState::Started || State == RandomQuestsState::Completed; }
  bool CanComplete() const;

  void Init();
  virtual void StartTracking();
  void StopTracking();
  virtual void FinishQuest() = 0;  // the player hands it in
  void Drop(bool manually);

 protected:
  virtual void ExerciseChanged(Exercise& exercise, bool finished) { OnExerciseChanged(exercise, finished); }
  virtual void OnStartedTracking() {}
  virtual void HandleOnDropped(bool) {}

 private:
  void CheckOnComplete();
  void OnCanRemoveExercise();
};

// How the quests of one owner tell the server what the player has done with them.
class IQuestApi : public platform::Counted {
 public:
  virtual void UnitCostExercise(int slotId, int exerciseId, float itemPrice) = 0;
  virtual void RemoveQuest(int slotId) = 0;
  virtual void CollectExercise(int slotId, int exerciseIndex, int collected, int total) = 0;
  virtual void CompleteQuest(int slotId) = 0;
  virtual void SkipExercise(int slotId, int exerciseInd, int skipCost, std::optional<int> boosterId) = 0;
};

struct ExerciseSkippedEvent {
  int QuestId = 0, ExerciseInd = 0;
  platform::Ptr<Ostrel::Exercise> Exercise;
  int SkipCost = 0;
  std::optional<int> BoosterId;
};

// The quest of promotions, pass cards and order boards. Its award is for its owner to give.
class RandomPromotionQuest final : public RandomQuest {
 public:
  RandomPromotionQuest(const RandomPromotionQuestData& data, platform::Ptr<IQuestApi> api);

  const int SlotId;                       // as its owner numbers his slots
  const platform::DateTime CooldownTime;  // since when its slot rests, if it had ended before this session
  const QuestCooldowns Cooldowns;
  const Resources Award;
  const bool CanRemove;  // the player may drop it

  platform::Event<> OnFinished;
  platform::SignalStream FinishedObservable() { return ValuesOf(OnFinished, *this); }
  platform::Stream<ExerciseSkippedEvent> ExerciseSkippedObservable() const { return exerciseSkipped; }

  void StartTracking() override;
  void FinishQuest() override;  // raises at the first task that cannot be handed in

 private:
  void ExerciseChanged(Exercise& exercise, bool finished) override;
  void OnStartedTracking() override { FinishIfAllAreDone(); }
  void HandleOnDropped(bool manually) override;
  void ReportOn(int index);
  void FinishIfAllAreDone();

  const platform::Ptr<IQuestApi> api;
  platform::Subject<ExerciseSkippedEvent> exerciseSkipped;
};

}  // namespace Ostrel
