/*
 * Builds the exercises of a quest from its table row and the saved progress, and turns their
 * events into those of the quest. Each ending calls StopTrack, sets State and only then raises its
 * event: OnChanged for a finish, OnFailed or OnDrop for the others. Skipping a quest fixes a
 * quote, pays for it and completes just the exercises in that quote. A failed quest holds its
 * exercises without tracking them, so that buying it back can be priced.
 */
#include "city/quests/quest.h"

#include <algorithm>
#include <cmath>

#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/discount_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/exercises/exercise_factory.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

// Saved progress is matched to the table by place, so the order of the rows must stay that of the
// save. A row beyond the end of the save, or whose entry is not an object, starts without
// progress.
std::vector<Ptr<Exercise>> MakeExercises(const QuestDescription& quest, const JsonArray& saved) {
  std::vector<Ptr<Exercise>> exercises;
  for (const Ptr<ExerciseDescription>& row : quest.Exercises) {
    const std::size_t i = exercises.size();
    const bool isSaved = i < saved.Size() && saved[i].Kind() == JsonKind::Object;
    exercises.push_back(
        ExerciseFactory::MakeExercise(row, isSaved ? std::optional(saved[i].AsObject()) : std::nullopt));
    if (!exercises.back()) Raise("Quest {} has a task of the retired type {}", quest.Id, NameOf(row->Type));
  }
  return exercises;
}

}  // namespace

// Three costs of 3 at a discount of 0.5 become 2 each, 6 together, while the full 9 becomes 5. The
// total is the smaller, 5, and the excess of 1 comes off the first price above 1, which leaves 1,
// 2, 2.
OnSkipQuestArgs OnSkipQuestArgs::Quote(std::vector<int> exerciseIds, const std::vector<int>& costs,
                                       float discount) {
  const auto discounted = [&](int cost) {
    return static_cast<int>(std::ceil(discount * static_cast<float>(cost)));
  };
  std::vector<int> prices;
  int sum = 0, fullSum = 0;
  for (const int cost : costs) {
    sum += prices.emplace_back(discounted(cost));
    fullSum += cost;
  }
  const int total = std::min(sum, discounted(fullSum)), excess = sum - total;
  // Only a price greater than the excess gives way, so it stays at 1 or more.
  const auto givingWay = std::ranges::find_if(prices, [&](int price) { return price > excess; });
  if (givingWay != prices.end()) *givingWay -= excess;
  return {total, std::move(prices), std::move(exerciseIds)};
}

// Members are initialised in the order of their declaration, so Exercises can read Description and
// IsPreFinished can read Exercises. That first result is only stored; OnPreFinished tells of later
// changes from it.
Quest::Quest(Ptr<QuestDescription> description, const JsonArray& savedExercises,
             std::optional<DateTime> endTime)
    : Description(std::move(description)),
      Exercises(MakeExercises(*Description, savedExercises)),
      endTime(endTime),
      isPreFinished(IsPreFinished()) {
  for (int i = 0; i < std::ssize(Exercises); ++i) ListenTo(i);
}

// The lambdas add the index because the exercise's own events do not carry its place.
void Quest::ListenTo(int index) {
  Exercise& exercise = *Exercises[index];
  exercise.OnChanged.Add(this, &Quest::OnExerciseChanged);
  exercise.OnCanRemove.Add(this, &Quest::CheckPreFinished);
  exercise.OnFinishedByRemove.Add(
      this, [this, index](const Ptr<Resource>& handedIn) { OnExerciseFinishedByRemove(index, handedIn); });
  exercise.OnSkip.Add(this, [this, index](const OnSkipEventArgs& skip) { OnExerciseBought(index, skip); });
}

void Quest::Init() {
  PromotionId = ThePromotions().GetPromotionIdWithQuest(Id());
  InitTimer(endTime);
  for (const auto& exercise : Exercises) exercise->Init();
}

// A saved end time wins over the duration in the table, so a restored quest does not get its full
// time again.
void Quest::InitTimer(std::optional<DateTime> end) {
  if (!Description->Time) return;
  Vestra::TimerManager& timers = *TheProfile().TimerManager;
  Timer = end ? timers.MakeTimer(*end) : timers.MakeTimer(*Description->Time);
  Timer->OnTimer.Add(this, &Quest::FailQuest);
}

void Quest::StartTracking() {
  // Also true of a quest without exercises, which therefore finishes as soon as it is tracked.
  if (AreAllFinished()) return Finish();
  for (const auto& exercise : Exercises)
    if (!exercise->IsFinished()) exercise->StartTracking();
  for (const auto& row : Description->Exercises)
    if (row->Type == ExerciseType::FindTickets) TheEvents().FindTicketStarts(row->ItemId);
}

void Quest::StopTrack() {
  for (const auto& exercise : Exercises) exercise->StopTracking();
  if (Timer && Timer->IsActive()) Timer->Cancel();
}

bool Quest::AreAllFinished() const {
  return std::ranges::all_of(Exercises, [](const auto& exercise) { return exercise->IsFinished(); });
}

bool Quest::IsPreFinished() const {
  return std::ranges::all_of(
      Exercises, [](const auto& exercise) { return exercise->IsFinished() || exercise->CanRemove(); });
}

// Raises OnPreFinished only when the answer differs from the last one. It can go back to false,
// when an exercise can no longer be handed in.
void Quest::CheckPreFinished() {
  const bool now = IsPreFinished();
  if (std::exchange(isPreFinished, now) != now) OnPreFinished(now);
}

void Quest::OnExerciseChanged(bool finished) {
  if (State != QuestState::InProgress) return;
  // This comes before Finish, so listeners hear that the quest is pre-finished before they hear
  // that it is finished.
  if (finished) CheckPreFinished();
  if (AreAllFinished()) return Finish();
  OnChanged(State);
}

// StopTrack also cancels the timer, so the deadline cannot fail a quest that is already finished.
void Quest::Finish() {
  StopTrack();
  State = QuestState::Finished;
  OnChanged(State);
}

void Quest::FailQuest() {
  StopTrack();
  State = QuestState::Failed;
  OnFailed();
}

void Quest::Drop() {
  StopTrack();
  State = QuestState::Dropped;
  OnDrop();
}

// --- Skipping all of it

std::optional<float> Quest::Discount() {
  const auto sale = ThePromotions().GetActivePromotion<QuestDiscountPromotion>();
  return sale ? std::optional(sale->Discount) : std::nullopt;
}

SignalStream Quest::DiscountChanges() { return ThePromotions().Changes(PromotionType::quest_discount); }

OnSkipQuestArgs Quest::SkipQuestArgs() const {
  std::vector<int> indexes, costs;
  for (int i = 0; i < std::ssize(Exercises); ++i) {
    const Exercise& exercise = *Exercises[i];
    const int cost = exercise.IsFinished() || exercise.CanRemove() ? 0 : exercise.SkipCost().value_or(0);
    // Finished exercises, those ready to hand in and those without a skip cost are left out, which
    // keeps indexes and costs side by side.
    if (cost == 0) continue;
    indexes.push_back(i);
    costs.push_back(cost);
  }
  return OnSkipQuestArgs::Quote(std::move(indexes), costs, Discount().value_or(1));
}

Stream<PayResult> Quest::ObserveSkip() {
  const OnSkipQuestArgs quote = SkipQuestArgs();
  if (quote.SkipTotalCost == 0) {
    Vestra::Report::Error("Quest: ObserveSkip: trying to skip non-skipable quest Quest");
    return Empty<PayResult>();
  }
  // Whatever can make the quote out of date: progress or the end of the quest, a change of the
  // discount, or a new skip cost of a quoted exercise.
  std::vector<SignalStream> changes{ValuesOf(OnChanged, *this).Signal(), ValuesOf(OnFailed, *this),
                                    ValuesOf(OnDrop, *this), DiscountChanges()};
  for (const int index : quote.ExerciseIds) changes.push_back(Exercises[index]->SkipCostChanges());
  // The callback holds a reference to the quest and a copy of the quote, so what is completed is
  // what was priced, even if the costs have moved since.
  return PayForSkip(New<Resource>(AwardType::cash, quote.SkipTotalCost), Merge(changes))
      .Also([quest = Ref(*this), quote](PayResult result) {
        if (result == PayResult::Success) quest->SkipAll(quote);
      });
}

void Quest::SkipAll(const OnSkipQuestArgs& quote) {
  // Raised before any exercise is touched, so listeners learn of the purchase ahead of the
  // completions it causes.
  OnQuestBought(quote.ExerciseIds, quote.SkipCostList);
  for (const int index : quote.ExerciseIds) {
    Exercises[index]->ProcessSkip({});
    Exercises[index]->CheatFinish();
  }
}

void Quest::Skip() { FollowSkip(*this, ObserveSkip()); }

std::optional<DateTime> Quest::GetExpiresDateTime(const JsonObject& saved) {
  return ReadServerTime(saved, "expires");
}

JsonArray Quest::GetExercises(const JsonObject& saved) {
  return JsonArray::From(saved.GetArray("exercises").value_or(JsonArray()));
}

// --- FailedQuest

FailedQuest::FailedQuest(Ptr<QuestDescription> description, const JsonObject& saved)
    : Description(std::move(description)),
      exercises(MakeExercises(*Description, Quest::GetExercises(saved))) {
  for (const auto& exercise : exercises) exercise->Init();
}

Ptr<Exercise> FailedQuest::GetExercise(int index) const {
  return index >= 0 && index < std::ssize(exercises) ? exercises[index] : nullptr;
}

bool FailedQuest::CanSkip() const {
  return std::ranges::all_of(exercises, [](const auto& exercise) {
    return exercise->IsFinished() || exercise->Description->CanSkip;
  });
}

// Call it only after CanSkip, since each unfinished exercise must have a skip cost. Unlike
// SkipQuestArgs it applies no discount and also charges for exercises that could be handed in. The
// result is at least 1, even when nothing is left to pay for.
int FailedQuest::GetCost() const {
  int cost = 0;
  for (const auto& exercise : exercises)
    if (!exercise->IsFinished()) cost += exercise->SkipCost().value();
  return std::max(cost, 1);
}

QuestEventType QuestEvent::GetTypeFromString(std::string_view text) {
  const auto* entry = NamesOf<QuestEventType>().FindInXml(text);
  const auto type = entry ? static_cast<QuestEventType>(entry->value) : QuestEventType::Unknown;
  if (type == QuestEventType::Unknown || type == QuestEventType::None)
    Raise("Unknown quest event type: '{}'", text);
  return type;
}

}  // namespace Ostrel
