/*
 * Runs the life of a tutorial step and keeps the list of steps. Start prepares the hole, tells the
 * listeners and then lets the step act; Finish only reports success, while EndStep is the separate
 * call that takes down locks, hole and subscriptions. A windowed step puts a wait in between: it
 * locks the map and the UI, then plays once its window is open. Tutorials hold their steps in a
 * shared list that can grow or be exchanged.
 */
#include "city/tutorials/tutorial_step.h"

#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "merge/guide/guide_hand.h"
#include "platform/input/input.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

// --- TutorialStep

TutorialStep::TutorialStep(const TutorialStepOptions& options)
    : StartEvent(options.startEvent), EndCallbackType(options.endCallbackType), CanPass(options.canPass) {
  // The callback is copied into the handler, because the options are often a temporary that is
  // gone after construction.
  OnFinished.Add(this, [callback = options.callbackFinished] { callback(); });
  OnStart.Add(this, [callback = options.callbackStart] { callback(); });
}

void TutorialStep::Start() {
  TheTutorials().Hole->SetHoleType(AssitData ? AssitData->HoleType : HoleType::Arrow);
  SetTooltipInteractable(false);
  OnStart();
  // A listener of OnStart may already have made the tutorial leave this step. Acting after that
  // would put up locks that EndStep has already passed by.
  if (!isLeft_) OnStartStep();
}

void TutorialStep::EndStep() {
  // Set before anything is sent, so code that runs during the clean-up already sees the step as
  // left.
  isLeft_ = true;
  endStepSubject.Send({});
  Untie();
  OnEndStep();
  UnlockUI();
  SetBlockInput(false);
  DeactivateHole();
  SetTooltipInteractable(true);
}

void TutorialStep::Finish() {
  // The flag comes before the event, so listeners can rely on it.
  IsFinished = true;
  OnFinished();
}

Hole& TutorialStep::CreateHole() {
  Hole& hole = *TheTutorials().Hole;
  hole.Reuse();
  return hole;
}

void TutorialStep::DeactivateHole() {
  TheTutorials().DestroyCanvasHole();
  Vestra::GuideHandClick::Despawn();
}

void TutorialStep::EndCurrentTutorial() { TheTutorials().EndCurrentTutorial(); }

void TutorialStep::AssertAndEnd(std::string_view message) {
  Vestra::Report::Error(std::string(message));
  EndCurrentTutorial();
}

void TutorialStep::AssertAndEnd(const std::exception_ptr& exception) {
  Vestra::Report::Error(exception);
  EndCurrentTutorial();
}

void TutorialStep::SetBlockInput(bool block) { MapInput().SetBlockInput(block); }

void TutorialStep::SetTooltipInteractable(bool interactable) {
  const auto& tooltips = TheActionTooltips();
  const auto type = tooltips.CurrentTooltipType();
  // Only the tooltips for placing are touched. Their type also tells that one is open, which makes
  // the call on Tooltip() possible.
  if (type == ActionTooltipType::Place || type == ActionTooltipType::PlaceRotate)
    tooltips.Tooltip()->SetInteractable(interactable);
}

void TutorialStep::LockUI(bool lockVisual) {
  // A second call keeps the first lock with its list of exempted children, and its lockVisual is
  // ignored.
  if (UILock) return;
  UILock = New<TutorialLock>(UIController::Instance->Object(),
                             lockVisual ? TutorialLock::Type::Interactable : TutorialLock::Type::Raycast);
}

void TutorialStep::UnlockUI() {
  // The member is emptied first, so repeated calls are harmless and a later LockUI can make a new
  // lock.
  if (const auto lock = std::exchange(UILock, nullptr)) lock->UnlockAll();
}

// --- WindowedTutorialStep

WindowedTutorialStep::WindowedTutorialStep(std::string_view windowName, const TutorialStepOptions& options,
                                           int id, TutorialStepInfo alternative, bool lockVisual)
    : TutorialStep({options.callbackFinished, options.callbackStart, options.canPass, options.startEvent}),
      WindowName(windowName),
      Alternative(alternative),
      id(id),
      lockVisual(lockVisual) {}

void WindowedTutorialStep::OnStartStep() {
  window = TheWindows().OpenWindowFromStackOrQueue(WindowName);
  // Leaves before anything is locked, so no window means no lock to undo here.
  if (!window) return EndCurrentTutorial();
  SetBlockInput(true);
  LockUI(lockVisual);
  window->OnClosed.Add(this, &WindowedTutorialStep::OnWindowClosed);
  // A window that is open already has had its opening event, so the step would wait for it in
  // vain.
  if (window->State() == WindowState::Opened) return OnWindowOpened();
  window->OnOpened.Add(this, &WindowedTutorialStep::OnWindowOpened);
}

void WindowedTutorialStep::OnWindowOpened() {
  isInside_ = true;
  OnStartWindowStep();
}

void WindowedTutorialStep::OnWindowClosed() {
  // Closed before it ever opened, the window gave the player nothing to do, so the tutorial ends.
  // After opening, the derived step decides.
  if (!isInside_) return EndCurrentTutorial();
  OnStepInterruptedByWindowClose();
}

void WindowedTutorialStep::OnStartWindowStep() { window->SetTutorial(*this, id, Alternative); }

void WindowedTutorialStep::OnEndStep() {
  if (window) window->UnSetTutorial(*this, id, Alternative);
}

void WindowedTutorialStep::UnlockChildren(const std::vector<Ref<SceneObject>>& objects) {
  // Needs the lock that OnStartStep sets up, and objects that still exist.
  for (const Ref<SceneObject>& child : objects) UILock->UnlockChild(*child);
}

void WindowedTutorialStep::WaitAnyClickToFinish() {
  // Looks from the next frame on, so the press that led here does not count. It renews itself each
  // frame until a press comes, and is tied to the step.
  InNextFrame(this, [this] {
    if (!Input::PointerWentDown()) return WaitAnyClickToFinish();
    CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
    Finish();
  });
}

// --- BaseTutorial

void BaseTutorial::AddStepWithAssist(Steps& list, Ptr<TutorialStep> step,
                                     Ptr<TutorialAssistData> assistData) {
  if (assistData) step->AssitData = std::move(assistData);
  list.push_back(std::move(step));
}

void BaseTutorial::AddSteps(const std::vector<Ptr<TutorialStep>>& steps) {
  CurrentSteps->insert(CurrentSteps->end(), steps.begin(), steps.end());
}

void BaseTutorial::ReplaceTutorial(const std::vector<Ptr<TutorialStep>>& steps) {
  // A new list instead of a cleared one, since another tutorial may share the old one.
  CurrentSteps = New<Steps>();
  AddSteps(steps);
}

void BaseTutorial::End() {
  IsEnded = true;
  OnEnd();
}

}  // namespace Ostrel
