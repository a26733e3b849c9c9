#pragma once

#include "city/config/quests/quest_description.h"
#include "city/net/objects/quest_data.h"
#include "city/quests/exercises/exercise.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

// What it costs to skip all that is left of a quest.
struct OnSkipQuestArgs {
  int SkipTotalCost = 0;
  std::vector<int> SkipCostList, ExerciseIds;  // side by side

  // Each price is rounded up, and so is the total; one price gives way so that they add up to it.
  static OnSkipQuestArgs Quote(std::vector<int> exerciseIds, const std::vector<int>& costs, float discount);
};

// A row of the quest table that the player is working on. It tells the server nothing: its owner listens to
// it, and then calls Init and StartTracking.
class Quest : public platform::Counted {
 public:
  explicit Quest(platform::Ptr<QuestDescription> description, const platform::JsonArray& savedExercises = {},
                 std::optional<platform::DateTime> endTime = {});

  const platform::Ptr<QuestDescription> Description;
  const std::vector<platform::Ptr<Exercise>> Exercises;  // the server knows them by their places
  platform::Ptr<Vestra::TimerManager::ITimer> Timer;     // of its deadline, if it has one
  QuestState State = QuestState::InProgress;
  int PromotionId = 0;
  int Id() const { return Description->Id; }

  platform::Event<QuestState> OnChanged;
  platform::Event<bool> OnPreFinished;
  platform::Event<int, platform::Ptr<Resource>> OnExerciseFinishedByRemove;
  platform::Event<int, OnSkipEventArgs> OnExerciseBought;
  platform::Event<std::vector<int>, std::vector<int>> OnQuestBought;  // the exercises, and their prices
  platform::Event<> OnFailed, OnDrop;

  virtual void Init();
  void StartTracking();
  void StopTrack();
  bool IsPreFinished() const;  // only handing in is left
  void Finish();
  void FailQuest();
  void Drop();

  // The factor on the price of a whole quest; none while no promotion offers that.
  static std::optional<float> Discount();
  static platform::SignalStream DiscountChanges();
  OnSkipQuestArgs SkipQuestArgs() const;
  platform::Stream<PayResult> ObserveSkip();
  void Skip();

  // Of a quest as the profile has it.
  static std::optional<platform::DateTime> GetExpiresDateTime(const platform::JsonObject& saved);
  static platform::JsonArray GetExercises(const platform::JsonObject& saved);

 protected:
  virtual void InitTimer(std::optional<platform::DateTime> end);

 private:
  void ListenTo(int index);
  void OnExerciseChanged(bool finished);
  void CheckPreFinished();
  bool AreAllFinished() const;
  void SkipAll(const OnSkipQuestArgs& quote);

  const std::optional<platform::DateTime> endTime;
  bool isPreFinished;
};

// What is left of a quest whose time has run out. It can be begun anew, or bought back.
class FailedQuest final : public platform::Counted {
 public:
  FailedQuest(platform::Ptr<QuestDescription> description, const platform::JsonObject& saved);
  explicit FailedQuest(const Quest& quest) : Description(quest.Description), exercises(quest.Exercises) {}

  const platform::Ptr<QuestDescription> Description;
  platform::Event<> OnDropped;

  platform::Ptr<Exercise> GetExercise(int index) const;  // empty beyond the last
  bool CanSkip() const;
  int GetCost() const;  // only when it can be skipped
  void Drop() { OnDropped.Raise(); }

 private:
  const std::vector<platform::Ptr<Exercise>> exercises;
};

// Something that happened, for which quests may be waiting.
struct QuestEvent {
  QuestEventType Type;
  std::optional<int> Id = {};  // the entity that it is about

  bool operator==(const QuestEvent&) const = default;
  static QuestEventType GetTypeFromString(std::string_view text);  // an unknown one raises
};

}  // namespace Ostrel
