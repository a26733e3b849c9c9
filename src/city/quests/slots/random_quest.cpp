/*
 * Follows a quest through its exercises and reports what happens to it. Handlers attached in
 * StartTracking turn changes of single exercises into changes of the quest's State and into its
 * own events. RandomPromotionQuest adds the calls to the server, naming an exercise by its index,
 * and finishes by itself once its exercises are all finished. State is set before OnCompleted,
 * OnFinished and OnDropped go out, so listeners can rely on it.
 */
#include "city/quests/slots/random_quest.h"

#include <algorithm>

#include "city/quests/exercises/exercise_factory.h"

namespace Ostrel {

using namespace platform;

RandomQuest::RandomQuest(const RandomQuestData& data)
    : Id(data.Id), State(data.State), Exercises(ExerciseFactory::ParseExercises(data.Exercises, true)) {
  // Checked once here, so that the other methods can use the pointers without asking.
  if (!std::ranges::all_of(Exercises, [](const auto& exercise) { return static_cast<bool>(exercise); }))
    Raise("The quest {} has a task that no slot can hold", Id);
}

bool RandomQuest::CanComplete() const {
  // An empty list of exercises also gives true.
  return std::ranges::all_of(Exercises, [](const auto& exercise) { return exercise->CanRemove(); });
}

void RandomQuest::Init() {
  if (State == RandomQuestsState::Skipped) return;
  for (const auto& exercise : Exercises) exercise->Init();
}

void RandomQuest::StartTracking() {
  for (const auto& exercise : Exercises) {
    exercise->OnCanRemove.Add(this, &RandomQuest::OnCanRemoveExercise);
    // The event says only whether the exercise has finished, so the handler carries along which
    // one it was.
    exercise->OnChanged.Add(
        this, [this, changed = Ref(*exercise)](bool finished) { ExerciseChanged(*changed, finished); });
  }
  if (State != RandomQuestsState::Skipped) {
    for (const auto& exercise : Exercises)
      if (!exercise->IsFinished()) exercise->StartTracking();
    // The saved State may not match what the exercises say now, so it is worked out again once
    // they are tracked.
    CheckOnComplete();
  }
  OnStartedTracking();
}

void RandomQuest::StopTracking() {
  for (const auto& exercise : Exercises) exercise->StopTracking();
}

void RandomQuest::CheckOnComplete() {
  // A quest that is finished, skipped or deleted must not be turned back into Started or
  // Completed.
  if (!IsOpen()) return;
  const auto now = CanComplete() ? RandomQuestsState::Completed : RandomQuestsState::Started;
  // Listeners hear of a change only. If the last exercise becomes removable, Started turns to
  // Completed and true is sent; if one stops being so, the State goes back and false is sent.
  if (std::exchange(State, now) != now) OnCompleted(now == RandomQuestsState::Completed);
}

void RandomQuest::OnCanRemoveExercise() {
  OnCanRemoveChanged(CanComplete());
  CheckOnComplete();
}

void RandomQuest::Drop(bool manually) {
  StopTracking();
  // The subclass sets its State before the listeners are told, because the length of the slot's
  // rest is looked up by that State.
  HandleOnDropped(manually);
  OnDropped(manually);
}

// --- RandomPromotionQuest

RandomPromotionQuest::RandomPromotionQuest(const RandomPromotionQuestData& data, Ptr<IQuestApi> api)
    : RandomQuest(data),
      SlotId(data.SlotId),
      CooldownTime(data.CooldownStartedTime.value_or(DateTime())),
      Cooldowns(data.Cooldowns),
      Award(data.Award),
      CanRemove(data.CanRemove),
      api(std::move(api)) {
  // Prices are fixed in Init, before the tracking begins.
  for (int i = 0; i < std::ssize(Exercises); ++i) {
    Exercises[i]->OnItemPriceChanged.Add(
        this, [this, i](float price) { this->api->UnitCostExercise(SlotId, i, price); });
  }
}

void RandomPromotionQuest::StartTracking() {
  // The server's handlers are attached before the base starts tracking, which may already set off
  // events.
  for (int i = 0; i < std::ssize(Exercises); ++i) ReportOn(i);
  RandomQuest::StartTracking();
}

void RandomPromotionQuest::ReportOn(int index) {
  Exercise& exercise = *Exercises[index];
  exercise.OnSkip.Add(this, [this, index](const OnSkipEventArgs& skip) {
    api->SkipExercise(SlotId, index, skip.SkipCost, skip.BoosterId);
    exerciseSkipped.Send({Id, index, Exercises[index], skip.SkipCost, skip.BoosterId});
  });
  // Need is read now, when the handler is attached, and the same number is sent as both collected
  // and total.
  exercise.OnFinishedByRemove.Add(
      this, [this, index, need = exercise.Need()] { api->CollectExercise(SlotId, index, need, need); });
}

void RandomPromotionQuest::ExerciseChanged(Exercise& exercise, bool finished) {
  // Listeners hear of the exercise first, and only then may the whole quest finish.
  RandomQuest::ExerciseChanged(exercise, finished);
  FinishIfAllAreDone();
}

void RandomPromotionQuest::FinishIfAllAreDone() {
  if (!IsOpen() || !std::ranges::all_of(Exercises, [](const auto& task) { return task->IsFinished(); }))
    return;
  api->CompleteQuest(SlotId);
  // Leaving the open states makes the check above stop any later call, so OnFinished is not sent
  // twice.
  State = RandomQuestsState::Finished;
  OnFinished();
}

void RandomPromotionQuest::FinishQuest() {
  for (const auto& exercise : Exercises) {
    // An exercise that is already finished passes even when CanRemove is false. State is not
    // touched here; that is left to FinishIfAllAreDone.
    if (exercise->State != ExerciseState::Finished && !exercise->CanRemove()) {
      Raise("RandomPromotionQuest: FinishQuest ({}:{}): exercise can't be removed: {}", SlotId, Id,
            exercise->ToString());
    }
    exercise->Remove();
  }
}

void RandomPromotionQuest::HandleOnDropped(bool) {
  api->RemoveQuest(SlotId);
  State = RandomQuestsState::Deleted;
}

}  // namespace Ostrel
