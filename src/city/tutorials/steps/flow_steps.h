/*
 * Declares steps that do their work through callbacks and tasks. Getters and closures are stored
 * when the tutorial is built and called when the step starts, so they see the game as it is at
 * that moment. Steps whose SurvivesTravel returns true are meant to outlast a change of location.
 */
#pragma once

#include "city/tutorials/tutorial_step.h"
#include "platform/loop/task.h"

namespace platform {
class Animator;
}

// Steps that point at nothing, and only pace a tutorial.
namespace Ostrel {

enum class QuestState;

// Ends with a tap anywhere that begins while it runs.
class ClickToContinueStep final : public TutorialStep {
 public:
  // Takes effect only for steps built with automaticallyContinueAfterSeconds; the others wait for
  // a tap without limit.
  static constexpr float CONTINUE_AFTER_SECONDS = 2.5f;
  explicit ClickToContinueStep(Vestra::Callback<> callbackFinished = {},
                               bool automaticallyContinueAfterSeconds = false)
      : TutorialStep({std::move(callbackFinished)}), continuesByItself_(automaticallyContinueAfterSeconds) {}

 private:
  void OnStartStep() override;
  platform::Task<> WaitForTap();

  const bool continuesByItself_;
};

// Runs the task that the getter starts.
class CoroutineStep final : public TutorialStep {
 public:
  // The routine is copied into start_ and called in OnStartStep, so no task exists before the
  // step's turn. Its task is awaited inside Run, which belongs to the step and finishes it
  // afterwards.
  template <class F>
  explicit CoroutineStep(F routine, const TutorialStepOptions& options = {})
      : TutorialStep(options), start_(this, [this, routine] { Run(routine()).OwnedBy(this); }) {}

 private:
  void OnStartStep() override;
  platform::Task<> Run(platform::Task<> routine);

  const Vestra::Callback<> start_;
};

// Does something exactly when the steps before it are done.
class TStepDelayed final : public TutorialStep {
 public:
  template <class F>
  explicit TStepDelayed(F action) : callback(this, std::move(action)) {}
  bool SurvivesTravel() const override { return true; }  // its own action may be to set out

 private:
  void OnStartStep() override;

  // Called once from OnStartStep, and the step finishes right after it, so work that goes on
  // beyond the call is not waited for.
  const Vestra::Callback<> callback;
};

// Takes a getter because the animator may not exist yet when the tutorial is put together.
class WaitAnimationEndStep final : public TutorialStep {
 public:
  explicit WaitAnimationEndStep(Getter<platform::Ref<platform::Animator>> animatorGetter,
                                Vestra::Callback<> callbackFinished = {},
                                Vestra::Callback<> callbackStart = {})
      : TutorialStep({std::move(callbackFinished), std::move(callbackStart), false}),
        animatorGetter(std::move(animatorGetter)) {}

 private:
  void OnStartStep() override;
  platform::Task<> Wait(platform::Ref<platform::Animator> animator);

  const Getter<platform::Ref<platform::Animator>> animatorGetter;
};

class WaitLocationLoadStep final : public TutorialStep {
 public:
  explicit WaitLocationLoadStep(bool canPass, bool isFriendLocation = false,
                                Vestra::Callback<> onFinished = {})
      : TutorialStep({std::move(onFinished), {}, canPass}), isFriendLocation(isFriendLocation) {}
  // The change of location is the very thing this step waits for, so it must not be dropped by it.
  bool SurvivesTravel() const override { return true; }

 private:
  void OnStartStep() override;
  void OnEndStep() override;
  void OnLocationLoaded(const std::string& location, bool isFriend);

  const bool isFriendLocation;
  // Stays null if no loader is on when the step starts or if the step can be passed, so OnEndStep
  // tests it before unlocking.
  platform::Ptr<TutorialLock> loaderLock;
};

// These two end the tutorial when the quest is not active.
class WaitQuestStateStep final : public TutorialStep {
 public:
  // Waits for exactly this state: if the quest moves past it without OnChanged reporting it, the
  // step goes on waiting.
  WaitQuestStateStep(int questId, QuestState state) : questId(questId), state(state) {}

 private:
  void OnStartStep() override;
  void Check(QuestState reached);

  const int questId;
  const QuestState state;
};

// Waits until the exercise at exerciseIndex, counted from 0, reports that it can be removed.
class WaitUseAvailableStep final : public TutorialStep {
 public:
  WaitUseAvailableStep(int questId, int exerciseIndex) : questId(questId), exerciseIndex(exerciseIndex) {}

 private:
  void OnStartStep() override;
  void Check(bool canRemove);

  const int questId, exerciseIndex;
};

}  // namespace Ostrel
