/*
 * Answers for services from plans made beforehand and keeps a journal of what they were told. Plan
 * and ReadPlans fill one queue for each call, Answer and AnswerOrAsk take from its front, and
 * Deliver adds the waiting. Note works apart from this and touches no plan.
 */
#include "platform/device/service_script.h"

#include <fstream>

#include "platform/data/json.h"

namespace platform {

namespace {
constexpr std::size_t mostEntries = 4000;
}

DESCRIBE(Outcome) { FIELDS(answer, reason, seconds); }
DESCRIBE(ServiceQuestion::Choice) { FIELDS(text, outcome); }
DESCRIBE(ServiceQuestion) {
  FIELDS(title, text, choices, secondsToWait);
  OPERATIONS(Choose);
}

void ServiceQuestion::Choose(int index) {
  if (index < 0 || index >= static_cast<int>(choices.size()))
    Raise("There is no choice {} for \"{}\"", index, title);
  chosen_.Set(choices[index].outcome);
}

void ServiceScript::Plan(std::string_view call, Outcome next) {
  // try_emplace gives the queue that is already there or a new empty one, so later plans line up
  // behind earlier ones.
  plans_.try_emplace(std::string(call)).first->second.push_back(std::move(next));
}

void ServiceScript::ReadPlans(std::string_view json) {
  for (auto& [call, outcomes] : FromJson<std::map<std::string, std::vector<Outcome>>>(json)) {
    for (Outcome& outcome : outcomes) Plan(call, std::move(outcome));
  }
}

std::optional<Outcome> ServiceScript::TakePlan(std::string_view call) {
  const auto found = plans_.find(call);
  // A queue that has been used up stays in the map, so an empty one must count as no plan.
  if (found == plans_.end() || found->second.empty()) return {};
  Outcome next = std::move(found->second.front());
  found->second.pop_front();
  return next;
}

Task<Outcome> ServiceScript::Deliver(Outcome outcome) {
  // Nothing in this class wakes the row, so the task stays here until it is itself ended.
  if (outcome.answer == ServiceAnswer::Never) co_await never_.Next();
  // This frame passes even with 0 seconds, so the caller gets no answer before its own call has
  // returned.
  co_await NextFrame();
  co_await UnscaledSeconds(outcome.seconds);
  co_return outcome;
}

Task<Outcome> ServiceScript::Answer(std::string call, Outcome otherwise) {
  // Not a coroutine itself, so the plan is taken at the moment of the call and answers match the
  // order of the calls.
  return Deliver(TakePlan(call).value_or(std::move(otherwise)));
}

Task<Outcome> ServiceScript::AnswerOrAsk(std::string call, Ptr<ServiceQuestion> question, Outcome otherwise) {
  const auto planned = TakePlan(call);
  // A plan goes before the person, so a scripted answer holds even while somebody listens.
  if (planned || Asked.IsEmpty()) co_return co_await Deliver(planned.value_or(otherwise));
  co_await NextFrame();
  question->call = std::move(call);
  Asked(question);
  // The choice comes back without Deliver, so its seconds add no further wait.
  co_return co_await question->Chosen();
}

void ServiceScript::Note(std::string_view call, EventValues values) {
  journal_.push_back({std::string(call), std::move(values)});
  // The new entry is already at the back, so entry 4001 pushes out the oldest and back() below is
  // still the new one.
  if (journal_.size() > mostEntries) journal_.pop_front();
  if (journalFile_.empty()) return;
  std::ofstream(journalFile_, std::ios::app)
      << journal_.back().call << ' ' << journal_.back().values.Text() << '\n';
}

std::vector<std::string> ServiceScript::TakeJournal() {
  std::vector<std::string> lines;
  // The exchange empties the journal before the first line is made, and the loop keeps the old
  // entries alive.
  for (const Entry& entry : std::exchange(journal_, {})) {
    lines.push_back(entry.values.IsEmpty() ? entry.call : entry.call + " " + entry.values.Text());
  }
  return lines;
}

}  // namespace platform
