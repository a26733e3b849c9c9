#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/device/event_values.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"

namespace platform {

ENUM(ServiceAnswer, Ok, Fail, Never);

// How a service of the device behaves for once.
struct Outcome {
  static void Describe(Description<Outcome>);

  ServiceAnswer answer = ServiceAnswer::Ok;
  std::string reason;  // why it fails, or which of several ways it goes well
  float seconds = 0;   // on top of the one frame that every answer takes

  bool IsOk() const { return answer == ServiceAnswer::Ok; }
};

// What a person is asked when a service would show a screen of its own: the store, an advertisement, a
// log-in.
class ServiceQuestion final : public Counted {
 public:
  static void Describe(Description<ServiceQuestion>);
  struct Choice {
    static void Describe(Description<Choice>);
    std::string text;
    Outcome outcome;
  };

  std::string call;  // whose answer it is, such as "store.buy"
  std::string title;
  std::string text;
  std::vector<Choice> choices;
  float secondsToWait = 0;  // before the first choice can be taken, as in an advertisement

  void Choose(int index);  // only the first one counts
  const Completion<Outcome>& Chosen() const { return chosen_; }

 private:
  Completion<Outcome> chosen_;
};

// The store, the advertisements, the log-ins and all others of their kind do not exist on a desktop. Here
// stands how they answer, and everything that the game told them.
class ServiceScript final : public Counted {
 public:
  // The next answer to a call, such as "store.buy"; several wait in their order. Without any a call goes
  // well.
  void Plan(std::string_view call, Outcome next);
  // {"store.buy": [{"answer": "Fail", "reason": "UserCancelled", "seconds": 2}]}
  void ReadPlans(std::string_view json);

  // While somebody listens, a person is asked instead. Nobody does in unattended runs.
  Event<Ptr<ServiceQuestion>> Asked;

  // Waits for the planned answer. One that never comes ends with the task that waits for it.
  Task<Outcome> Answer(std::string call, Outcome otherwise = {});
  Task<Outcome> AnswerOrAsk(std::string call, Ptr<ServiceQuestion> question, Outcome otherwise = {});

  // The journal: the newest few thousand calls, in order.
  struct Entry {
    std::string call;
    EventValues values;
  };
  void Note(std::string_view call, EventValues values = {});
  const std::deque<Entry>& Journal() const { return journal_; }
  std::vector<std::string>
  TakeJournal();  // as lines "call name=value, other=value"; the journal is empty afterwards
  void WriteJournalTo(std::string path) { journalFile_ = std::move(path); }

 private:
  std::optional<Outcome> TakePlan(std::string_view call);
  Task<Outcome> Deliver(Outcome outcome);

  std::map<std::string, std::deque<Outcome>, std::less<>> plans_;
  std::deque<Entry> journal_;
  std::string journalFile_;
  Row never_;
};

}  // namespace platform
