#pragma once

#include <exception>

#include "city/tutorials/tutorial_lock.h"
#include "core/results/callback.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class BaseWindow;
class Hole;

ENUM(TutorialStartEvent, Immediately, OnLocationLoaded, OnFriendCityLoaded);
// A step of the last two kinds is also finished by any window that closes.
ENUM(EndCallbackType, individually, onClick, onWindowOpen);
// Tells a window which of several things a step wants of it.
ENUM(TutorialStepInfo, none, alternative, shopInsideCategory, productionOutcoming, showBot, showQuest,
     helpFriendWithEnergy, bingoRewardQuest, bingoShowReward, bingoShowChooseCard, bingoShowRule,
     showFirstRecommendedFriend, use, botCity, shopBuy, showFirstSeaOrderBoard, clickSeaOrderBoardItem,
     clickSeaOrderBoardFind, shopSeaOrderBoard);

struct TutorialStepOptions {
  Vestra::Callback<> callbackFinished = {}, callbackStart = {};
  bool canPass = true;  // a tap beside the target skips the tutorial
  TutorialStartEvent startEvent = TutorialStartEvent::Immediately;
  EndCallbackType endCallbackType = EndCallbackType::individually;
};

// One thing that the player is shown, or has to do. It ends itself with Finish or Cancel.
class TutorialStep : public platform::Counted {
 public:
  explicit TutorialStep(const TutorialStepOptions& options = {});

  const TutorialStartEvent StartEvent;
  const Ostrel::EndCallbackType EndCallbackType;
  const bool CanPass;
  bool IsFinished = false;

  platform::Event<> OnStart, OnFinished, OnCancelled;
  platform::SignalStream EndStepObservable() const { return endStepSubject; }

  // --- For the controller
  void Start();
  void EndStep();
  virtual bool SurvivesTravel() const { return false; }  // else a location that loads ends the tutorial

  void Finish();
  void Cancel() { OnCancelled(); }
  Hole& CreateHole();  // ready for a new target
  void DeactivateHole();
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

  platform::Ptr<TutorialLock> UILock;

 private:
  platform::Subject<platform::Nothing> endStepSubject;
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
  platform::Ptr<platform::Tie> anyClick_;
};

// Its steps, in the order in which they are played. It is played once.
class BaseTutorial : public platform::Counted {
 public:
  // Tutorials share such lists, and add to them while they play.
  struct Steps final : platform::Counted, std::vector<platform::Ptr<TutorialStep>> {};

  bool CloseWindowsAutomaticly = true;  // before its first step
  bool IsEnded = false;
  platform::Event<> OnEnd;

  platform::Ptr<Steps> CurrentSteps = platform::New<Steps>();  // may be empty: nothing was found to show
  bool IsEmpty() const { return !CurrentSteps || CurrentSteps->empty(); }

  void Step(platform::Ptr<TutorialStep> step) { CurrentSteps->push_back(std::move(step)); }
  void AddSteps(const std::vector<platform::Ptr<TutorialStep>>& steps);
  void ReplaceTutorial(const BaseTutorial& other) { CurrentSteps = other.CurrentSteps; }
  void ReplaceTutorial(const std::vector<platform::Ptr<TutorialStep>>& steps);

  virtual void OnStart() {}
  virtual void Skip() {}  // before End, when the player has had enough
  virtual void End();
};

}  // namespace Ostrel
