/*
 * Plays one tutorial at a time and keeps others in a queue. StartTutorial takes one on,
 * ActivateStep moves to its next step, and StartCurrentStep listens to that step, so that its
 * finish leads back to ActivateStep and its cancelling to EndCurrentTutorial, which lets
 * CheckQueue start the next one. Whatever is heard of a step hangs on duringStep_, which is untied
 * before the step is left. Init has to run first, since it makes the mask and the subscriptions
 * that wake the queue.
 */
#include "city/tutorials/tutorial_controller.h"

#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/tutorial_assist_element.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(TutorialController) { BASE(Component); }

void TutorialController::Init() {
  Hole = ResourcesManagerExt::InstantiatePrefab<Ostrel::Hole>(
      *ResourcesManager::Instance, Ostrel::Hole::PATH_PREFAB, &UIController::Instance->UI());
  Hole->Init();
  // A queued tutorial may have been held back by an open window or a full hand, so the end of
  // either is a moment to look again.
  TheWindows().OnLastWindowClosed.Add(this, [this] { CheckQueue(); });
  TheEntityActions().EntityEndMoveObservable().Subscribe(this, [this](const EntityFinishMoveData& end) {
    if (!end.IsContinuousSelecting) CheckQueue();
  });
  TheMap().OnLocationStartLoad.Add(this, [this] { OnLocationStartLoad(); });
  // The buttons of the merge game would stand above the mask.
  OnStartTutorial.Add(this, [] {
    if (const auto lobby = Vestra::LobbyUIController::Instance) lobby->Hide(0.3f);
  });
  OnInactive.Add(this, [] {
    const auto lobby = Vestra::LobbyUIController::Instance;
    if (lobby && !TheWindows().IsAnyWindowOpen()) lobby->Show(Vestra::LobbyBtnType::Default, 0);
  });
}

// Only cuts the listeners; the running tutorial gets neither Skip nor End, and no event is sent.
void TutorialController::Dispose() {
  if (duringStep_) duringStep_->Untie();
  if (currentStep) currentStep->Untie();
  if (InTimeTutorialController) InTimeTutorialController->Dispose();
}

// The mask is switched off, not destroyed, so that later steps can use the same one.
void TutorialController::DestroyCanvasHole() {
  if (Hole) Hole->Deactivate();
}

void TutorialController::SetHoleToMap(Vestra::Vector2i target, Vestra::Vector2i size) {
  DestroyCanvasHole();
  Hole->PlaceForEntityShow.SetTo(target, size);
}

// --- Starting

// The mask would cover the buttons under a building that he is placing, and the HUD is hidden meanwhile.
bool TutorialController::IsHandFull() { return TheEntityActions().EntityAction() != MoveEntityAction::None; }

void TutorialController::StartTutorial(Tutorial tutor, bool canBeQueried, bool waitWindowClose) {
  if (waitWindowClose) return StartTutorialAfterWindowsShown(std::move(tutor));
  // An empty tutorial is dropped without OnStart, End or any event.
  if (tutor->IsEmpty()) return;
  const bool isPlaying = currentTutorial && !currentTutorial->IsEmpty();
  // With a tutorial playing, a second one is queued if canBeQueried is set and lost otherwise. A
  // full hand alone delays only those that can be queued.
  if (canBeQueried && (isPlaying || IsHandFull())) return QueueTutorial(std::move(tutor));
  if (isPlaying) return;
  currentTutorial = std::move(tutor);
  isActive_ = true;
  step = 0;
  if (!currentTutorial->CloseWindowsAutomaticly) return StartFirstStep();
  watchingWindows_ = New<Ties>();
  // Both callbacks belong to watchingWindows_, so ending the tutorial while the windows are still
  // closing also calls off its first step. Until that step is there, OnWindowClosed finds no
  // current step and does nothing.
  TheWindows().OnWindowClosed.Add(watchingWindows_, [self = Ref(*this)] { self->OnWindowClosed(); });
  TheWindows().CloseAllWindows({watchingWindows_, [self = Ref(*this)] { self->StartFirstStep(); }});
}

void TutorialController::StartTutorialAfterWindowsShown(Tutorial tutorial) {
  // Passes canBeQueried as true whatever the caller of StartTutorial gave, so a tutorial that has
  // waited for the windows is not lost to another one.
  TheWindows().NoWindowsInQueueOrOpenObservable().Subscribe(
      this, [this, tutorial] { StartTutorial(tutorial, true); });
}

void TutorialController::CheckQueue() {
  while (!queue.empty() && queue.front()->IsEmpty()) queue.pop_front();  // there is nothing left to show
  if (queue.empty() || currentTutorial || TheWindows().IsAnyWindowOpen() || IsHandFull())
    return LastTutorialClosedSubject.Send({});
  const Tutorial first = queue.front();
  queue.pop_front();
  StartTutorial(first);
}

// --- Steps

void TutorialController::StartFirstStep() {
  OnStartTutorial();
  // A listener of OnStartTutorial may already have ended the tutorial.
  if (currentTutorial) currentTutorial->OnStart();
  ActivateStep();
}

void TutorialController::ActivateStep() {
  if (!currentTutorial) return;
  // The index is moved on before the step starts. With three steps the calls see 0, 1 and 2 and
  // play those, and the fourth sees 3 and ends the tutorial.
  if (step >= currentTutorial->CurrentSteps->size()) return EndCurrentTutorial();
  const Ptr<TutorialStep> next = (*currentTutorial->CurrentSteps)[step];
  // Compared by pointer: two steps keep one bubble only if they share the same data object, not
  // just equal contents.
  if (next->AssitData != oldAssistData) DestroyAssist();
  LeaveStep();
  currentStep = next;
  oldAssistData = next->AssitData;
  ++step;
  if (currentStep->StartEvent == TutorialStartEvent::Immediately) return StartCurrentStep();
  // The step is current but not yet started. These ties hold only the awaited event, and
  // StartCurrentStep cuts them, so a repeated event does not start the step twice.
  duringStep_ = New<Ties>();
  const auto start = [self = Ref(*this)] { self->StartCurrentStep(); };
  if (currentStep->StartEvent == TutorialStartEvent::OnScreenModeChanged)
    TheEvents().OnFullscreenChanged.Add(duringStep_, start);
  else if (currentStep->StartEvent == TutorialStartEvent::OnLocationLoaded)
    TheMap().OnLocationLoaded.Add(duringStep_, start);
  else
    FriendProfileController::Instance->OnFriendProfileLoaded.Add(duringStep_, start);
}

void TutorialController::StartCurrentStep() {
  if (duringStep_) duringStep_->Untie();
  duringStep_ = New<Ties>();
  const Ptr<TutorialStep> started = currentStep;  // it may end before it has started
  started->OnFinished.Add(duringStep_, [self = Ref(*this)] { self->ActivateStep(); });
  started->OnCancelled.Add(duringStep_, [self = Ref(*this)] { self->EndCurrentTutorial(); });
  started->OnUserAssistVisibilityChanged.Add(duringStep_, [self = Ref(*this)](bool show) {
    if (self->currentAssistElement) self->currentAssistElement->Show(show);
  });
  started->Start();
  // If Start has finished the step at once, ActivateStep has already run inside it and dealt with
  // the next step's bubble.
  if (currentStep == started) ShowAssist();
}

void TutorialController::ShowAssist() {
  // A bubble kept from the step before is reused; only the hint to tap is set anew for each step.
  if (!currentAssistElement && oldAssistData && oldAssistData->AssistDataType != AssistDataType::HoleOnly)
    currentAssistElement = TutorialAssistElement::Create(*oldAssistData);
  if (currentAssistElement)
    currentAssistElement->ShowTapToContinue(dynamic_cast<const ClickToContinueStep*>(currentStep.Get()));
}

void TutorialController::DestroyAssist() {
  if (const auto bubble = std::exchange(currentAssistElement, {})) bubble->Remove();
}

void TutorialController::LeaveStep() {
  // Untied before EndStep, so that nothing the step sends while ending can move the tutorial on a
  // second time.
  if (const auto heard = std::exchange(duringStep_, nullptr)) heard->Untie();
  if (const auto left = std::exchange(currentStep, nullptr)) left->EndStep();
}

void TutorialController::OnWindowClosed() {
  const Ptr<TutorialStep> played = currentStep;
  if (played && played->EndCallbackType != EndCallbackType::individually) played->Finish();
}

void TutorialController::OnLocationStartLoad() {
  // A tutorial still waiting for its first step has no current step and ends here too. Without any
  // tutorial the call returns at once.
  if (!currentStep || !currentStep->SurvivesTravel()) EndCurrentTutorial();
}

void TutorialController::EndCurrentTutorial(bool skip) {
  // Cleared first, so that a call from a listener or from the ending step does nothing.
  if (!std::exchange(isActive_, false)) return;
  LeaveStep();
  if (skip) currentTutorial->Skip();
  if (const auto watching = std::exchange(watchingWindows_, nullptr)) watching->Untie();
  DestroyAssist();
  oldAssistData = nullptr;
  // Comes before CheckQueue, which leaves the queue waiting if this has opened a window.
  if (!TheWindows().IsAnyWindowOpen()) TheWindows().TryOpenNextWindow(true);
  UIController::Instance->Object().Find<CanvasGroup>()->SetBlocksTouches(true);
  currentTutorial->End();
  // Must be empty before CheckQueue, which starts nothing while a tutorial is set.
  currentTutorial = nullptr;
  OnTutorialFinished();
  CheckQueue();
  // CheckQueue may have started the next tutorial, which sets the flag again.
  if (!isActive_) OnInactive();
}

// --- Questions

bool TutorialController::IsThisNextWindow(std::string_view windowName) const {
  const auto playsInIt = [&](const Ptr<TutorialStep>& one) {
    const auto* windowed = dynamic_cast<const WindowedTutorialStep*>(one.Get());
    return windowed && windowed->WindowName == windowName;
  };
  const BaseTutorial::Steps& steps = *currentTutorial->CurrentSteps;
  // The index already points past the current step: while steps[0] plays it is 1, so steps[0] and
  // steps[1] are asked. On the last step only the current one counts. A tutorial must be set when
  // this is called.
  return playsInIt(currentStep) || (step < steps.size() && playsInIt(steps[step]));
}

SignalStream TutorialController::NoTutorialInQueueOrOpenObservable() {
  if (!currentTutorial && queue.empty()) return Constant(Nothing());
  return LastTutorialClosed().First();
}

// --- The first one

void TutorialController::SetFirstStartTutorialFinished(bool finished) {
  firstStartTutorialFinished = finished;
  if (finished) OnStartTutorFinished();
}

SignalStream TutorialController::StartTutorFinishedObservable() {
  if (firstStartTutorialFinished) return Constant(Nothing());
  return ValuesOf(OnStartTutorFinished, *this).First();
}

void TutorialController::InitRequestCompleted() {
  // Set before the event, so that listeners who read the flag find it true.
  IsInitRequestCompleted = true;
  OnInitRequestCompleted();
}

TutorialController& TheTutorials() { return *TutorialController::Instance; }

}  // namespace Ostrel
