#pragma once

#include <deque>

#include "city/tutorials/tutorial_step.h"
#include "core/results/singletons.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class Hole;

// Plays the city's tutorials, one at a time and step by step.
// TODO(tutorials): an entry for each kind (EntityShow, StartProduction ...), and InTimeTutorialController
// TODO(tutorials): the bubble that explains a step
class TutorialController final : public Vestra::SingletonBehaviour<TutorialController> {
 public:
  static void Describe(platform::Description<TutorialController>);
  using Tutorial = platform::Ptr<BaseTutorial>;

  void Init();  // when the city has loaded
  void Dispose();

  bool IsActive() const { return isActive_; }
  // One that meets another is lost, unless it can be queued.
  void StartTutorial(Tutorial tutor, bool canBeQueried = false, bool waitWindowClose = false);
  void StartTutorialAfterWindowsShown(Tutorial tutorial);
  void QueueTutorial(Tutorial tutor) { queue.push_back(std::move(tutor)); }
  void EndCurrentTutorial(bool skip = false);
  void CheckQueue();
  const platform::Ptr<TutorialStep>& CurrentStep() const { return currentStep; }

  bool IsThisNextWindow(std::string_view windowName) const;  // the only kind that may open meanwhile
  bool IsTutorsInQuery() const { return !queue.empty(); }
  template <class Kind>
  bool IsTutorialInQueueOrActive() const {
    for (const Tutorial& waiting : queue)
      if (dynamic_cast<const Kind*>(waiting.Get())) return true;
    return dynamic_cast<const Kind*>(currentTutorial.Get());
  }

  platform::Event<> OnStartTutorial, OnTutorialFinished;
  platform::Event<> OnInactive;  // one has ended, and none has followed it
  platform::SignalStream LastTutorialClosed() const { return LastTutorialClosedSubject; }
  platform::SignalStream NoTutorialInQueueOrOpenObservable();  // once; at once when it is so

  // --- The first one of a new player
  bool IsFirstStartTutorialFinished() const { return firstStartTutorialFinished; }
  void SetFirstStartTutorialFinished(bool finished);
  bool firstStartTutorialFinished = false;
  platform::Event<> OnStartTutorFinished;
  platform::SignalStream StartTutorFinishedObservable();  // once; at once when it is so
  void StartFirstStartTutorialIfNotFinished();

  bool IsInitRequestCompleted = false;
  platform::Event<> OnInitRequestCompleted;
  void InitRequestCompleted();

  platform::Ref<Ostrel::Hole> Hole;  // there from Init on

 private:
  struct Ties final : platform::Counted {};

  void StartFirstStep();
  void ActivateStep();
  void StartCurrentStep();
  void LeaveStep();
  void OnWindowClosed();
  void OnLocationStartLoad();

  bool isActive_ = false;
  Tutorial currentTutorial;
  platform::Ptr<TutorialStep> currentStep;
  std::size_t step = 0;  // the next one
  std::deque<Tutorial> queue;
  platform::Ptr<platform::Counted> duringStep_;  // owns what is heard of the current one
  platform::Ptr<platform::Counted> watchingWindows_;
  platform::Subject<platform::Nothing> LastTutorialClosedSubject;
};

}  // namespace Ostrel
