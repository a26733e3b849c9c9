#pragma once

#include <exception>

#include "city/tutorials/tutorial_assist_data.h"
#include "city/tutorials/tutorial_lock.h"
#include "core/results/callback.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class BaseWindow;
class Hole;

ENUM(TutorialStartEvent, Immediately, OnScreenModeChanged, OnLocationLoaded, OnFriendCityLoaded);
// A step of the last two kinds is also finished by any window that closes.
ENUM(EndCallbackType, individually, onClick, onWindowOpen);
// Tells a window which of several things a step wants of it.
ENUM(TutorialStepInfo, none, alternative, shopInsideCategory, productionOutcoming, showBot, showQuest,
     helpFriendWithEnergy, bingoRewardQuest, bingoShowReward, bingoShowChooseCard, bingoShowRule,
     showFirstRecommendedFriend, use, botCity, shopBuy, showFirstSeaOrderBoard, clickSeaOrderBoardItem,
     clickSeaOrderBoardFind, shopSeaOrderBoard);

// A callback for a step. Steps outlive the tutorial that has made them when another one takes them over.
template <class F>
Vestra::Callback<> Doing(F action) {
  return {platform::Process(), std::move(action)};
}

struct TutorialStepOptions {
  Vestra::Callback<> callbackFinished = {}, callbackStart = {};
  bool canPass = true;  // a tap beside the target skips the tutorial
  TutorialStartEvent startEvent = TutorialStartEvent::Immediately;
  EndCallbackType endCallbackType = EndCallbackType::individually;
};

// One thing that the player is shown, or has to do. It ends itself with Finish or Cancel. All that is
// tied to it ends when the tutorial leaves it.
class TutorialStep : public platform::Counted {
 public:
  explicit TutorialStep(const TutorialStepOptions& options = {});

  const TutorialStartEvent StartEvent;
  const Ostrel::EndCallbackType EndCallbackType;
  const bool CanPass;
  bool IsFinished = false;
  platform::Ptr<TutorialAssistData> AssitData;  // none: an arrow, and no bubble

  platform::Event<> OnStart, OnFinished, OnCancelled;
  platform::Event<bool> OnUserAssistVisibilityChanged;
  platform::SignalStream EndStepObservable() const { return endStepSubject; }

  // --- For the controller
  void Start();
  void EndStep();
  virtual bool SurvivesTravel() const { return false; }  // else a location that loads ends the tutorial

  void Finish();
  void Cancel() { OnCancelled(); }
  Hole& CreateHole();     // ready for a new target
  void DeactivateHole();  // and the guide's hand
  virtual void ShowUserAssist(bool show) { OnUserAssistVisibilityChanged(show); }
  void EndCurrentTutorial();
  void AssertAndEnd(std::string_view message);
  void AssertAndEnd(const std::exception_ptr& exception);

 protected:
  virtual void OnStartStep() = 0;
  virtual void OnEndStep() {}

  static void SetBlockInput(bool block);  // of the map
  static void SetTooltipInteractable(bool interactable);
  void LockUI(bool lockVisual = false);
  void UnlockUI();
  bool IsLeft() const { return isLeft_; }  // it can come to that within its own start

  platform::Ptr<TutorialLock> UILock;

 private:
  platform::Subject<platform::Nothing> endStepSubject;
  bool isLeft_ = false;
};

// Played inside a window that is open or waiting. What the id means is up to that window.
class WindowedTutorialStep : public TutorialStep {
 public:
  explicit WindowedTutorialStep(std::string_view windowName, const TutorialStepOptions& options = {},
                                int id = 0, TutorialStepInfo alternative = TutorialStepInfo::none,
                                bool lockVisual = false);

  const std::string WindowName;
  const TutorialStepInfo Alternative;

  void UnlockChildren(const std::vector<platform::Ref<platform::SceneObject>>& objects);
  void WaitAnyClickToFinish();

 protected:
  void OnStartStep() override;
  void OnEndStep() override;
  virtual void OnStartWindowStep();
  virtual void OnStepInterruptedByWindowClose() { EndCurrentTutorial(); }

  platform::Ref<BaseWindow> window;

 private:
  void OnWindowOpened();
  void OnWindowClosed();

  const int id;
  const bool lockVisual;
  bool isInside_ = false;  // the window has opened
};

// Tutorials share such lists, and add to them while they play.
struct TutorialSteps final : platform::Counted, std::vector<platform::Ptr<TutorialStep>> {};

// Its steps, in the order in which they are played. It is played once.
class BaseTutorial : public platform::Counted {
 public:
  using Steps = TutorialSteps;

  bool CloseWindowsAutomaticly = true;  // before its first step
  bool IsEnded = false;
  platform::Event<> OnEnd;

  platform::Ptr<Steps> CurrentSteps = platform::New<Steps>();  // may be empty: nothing was found to show
  bool IsEmpty() const { return !CurrentSteps || CurrentSteps->empty(); }

  static void AddStepWithAssist(Steps& list, platform::Ptr<TutorialStep> step,
                                platform::Ptr<TutorialAssistData> assistData);
  void Step(platform::Ptr<TutorialStep> step, platform::Ptr<TutorialAssistData> assistData = {}) {
    AddStepWithAssist(*CurrentSteps, std::move(step), std::move(assistData));
  }
  void AddSteps(const std::vector<platform::Ptr<TutorialStep>>& steps);
  void ReplaceTutorial(const BaseTutorial& other) { CurrentSteps = other.CurrentSteps; }
  void ReplaceTutorial(const std::vector<platform::Ptr<TutorialStep>>& steps);

  virtual void OnStart() {}
  virtual void Skip() {}  // before End, when the player has had enough
  virtual void End();
};

}  // namespace Ostrel
