/*
 * Takes a window from Closed through Opening, Opened and Closing back to Closed. Open and Close
 * start the two halves, and OnAppeared and OnCloseAnimationEvent finish them, called by the
 * animation or, without one, directly. Every end, also that by destruction, goes through
 * CloseInternal, which drops the listeners of all four events, so they have to be added again for
 * another opening. The state decides which calls count: those that come at the wrong time are
 * ignored or, for a Close during Opening, put off.
 */
#include "city/windows/base_window.h"

#include "app/start_controller.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/ui_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_lock.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/merge_buttons.h"
#include "city/windows/window_back.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BaseWindow) {
  BASE(Component);
  FIELDS(OpenSound, CloseSound, CloseOnClickFree, StopScene, SceneBlurRadius, BackgroundFade,
         CustomBackgroundSprite, HudState);
  // Close is overloaded, so the cast has to pick the one without arguments.
  described.AddOperation("Close", static_cast<void (BaseWindow::*)()>(&BaseWindow::Close));
  OPERATIONS(TryClose, OnAppeared, OnCloseAnimationEvent);
}

DESCRIBE(WindowAnimEvents) {
  BASE(Component);
  OPERATIONS(OnAppeared, OnCloseAnimationEvent);
}

void BaseWindow::OnWake() {
  // Added when missing, so the code below uses canvasGroup unchecked, while the animator may be
  // empty.
  canvasGroup = Object().FindOrAdd<CanvasGroup>();
  animator = Object().Find<Animator>();
  if (!animator) return;
  animator->SetCall(TriggerOpen(), "OnAppeared");
  animator->SetCall(TriggerClose(), "OnCloseAnimationEvent");
}

// One that is destroyed while it is open still tells of its closing.
void BaseWindow::OnDestroy() {
  const auto start = Vestra::StartController::Instance;
  if (state == WindowState::Closed || UIController::IsApplicationQuitting() || !start || start->IsUnloading())
    return;
  if (!WindowManager) return;  // it goes with the whole city
  // A window destroyed in the middle of its closing has already raised OnStartClose and must not
  // raise it twice.
  if (std::exchange(state, WindowState::Closing) != WindowState::Closing) OnStartClose();
  CloseInternal();
}

void BaseWindow::SetState(WindowState value) {
  // Stored first, because the test below may read the state of this very window. It asks the
  // current window, so a change in another one does not by itself free the back button.
  state = value;
  if (WindowManager && WindowManager->WindowBack)
    WindowManager->WindowBack->Interactable(WindowManager->CurrentWindow() &&
                                            WindowManager->CurrentWindow()->State() == WindowState::Opened);
}

SignalStream BaseWindow::StartCloseObservable() {
  // The check runs when somebody subscribes, not when the stream is made. A window that is gone by
  // then answers at once too.
  return SignalStream::Make([window = Ref(*this)](Receiver<Nothing>& to) {
    if (!window || window->state == WindowState::Closing) return Constant(Nothing()).Start(to);
    ValuesOf(window->OnStartClose, *window).Start(to);
  });
}

// --- Opening

void BaseWindow::Open(Ostrel::WindowManager& manager, const Vestra::Callback<BaseWindow&>& initAction) {
  WindowManager = manager;
  SetState(WindowState::Opening);
  OnStartOpen();
  // The state is already Opening here, so an initAction that calls Close only sets closeOnOpened,
  // and the window closes once it has appeared.
  initAction(*this);
  CityAudioController::Instance->PlaySound(OpenSound);
  // Without an animator all of OnAppeared runs inside Open, so the window may even be closed again
  // when Open returns.
  if (!animator) return OnAppeared();
  canvasGroup->SetAlpha(0);
  canvasGroup->SetBlocksTouches(false);
  animator->SetEnabled(true);
  animator->SetTrigger(TriggerOpen());
}

void BaseWindow::OnAppeared() {
  // Ignores an animation event that comes twice or after the window has moved on.
  if (state != WindowState::Opening) return;
  canvasGroup->SetBlocksTouches(true);
  // Opened has to be set before OnOpened is raised, or a listener that calls Close would only have
  // it put off.
  SetState(WindowState::Opened);
  OnOpened();
  if (std::exchange(closeOnOpened, false)) Close();
}

// --- Closing

bool BaseWindow::CanClose() const {
  // Binds only TryClose. Code that calls Close directly closes the window also during a tutorial.
  return CloseOnClickFree && state == WindowState::Opened && !TheTutorials().IsActive();
}

void BaseWindow::TryClose() {
  if (CanClose()) Close();
}

void BaseWindow::Close(bool tryCloseWithoutAnim) {
  // The call made later is the plain Close(), so tryCloseWithoutAnim is not remembered. In Closing
  // and Closed a call has no effect.
  if (state == WindowState::Opening) closeOnOpened = true;
  if (state != WindowState::Opened) return;
  PlayCloseSound();
  // Set before OnStartClose, so a listener that calls Close again is turned away by the check
  // above.
  SetState(WindowState::Closing);
  // The animator of a window that is hidden below another would never come to its end.
  const bool isAnimated = animator && !tryCloseWithoutAnim && Object().IsActive();
  if (isAnimated) {
    canvasGroup->SetBlocksTouches(false);
    animator->SetTrigger(TriggerClose());
  }
  OnStartClose();
  if (!isAnimated) CloseInternal();
}

void BaseWindow::OnCloseAnimationEvent() {
  if (state == WindowState::Closing) CloseInternal();
}

void BaseWindow::CloseInternal() {
  // OnClose still sees the state Closing and the tutorial lock in place; listeners of OnClosed
  // find the window Closed and unlocked.
  Fence([this] { OnClose(); });
  UnlockAll();
  SetState(WindowState::Closed);
  OnClosed.RaiseFenced();
  for (Event<>* event : {&OnStartOpen, &OnOpened, &OnStartClose, &OnClosed}) event->Clear();
  // Not before: they lie over the windows. A payment that stays unanswered closes its window also while the
  // whole game is being unloaded.
  if (WindowManager) GiveBackMergeButtons();
}

void BaseWindow::PlayCloseSound() { CityAudioController::Instance->PlaySound(CloseSound); }

void BaseWindow::SetCloseOnClickFreeDelayed(bool value) {
  // Until the 0.1 seconds are over, CanClose goes by the old value.
  InSeconds(0.1f, this, [this, value] { CloseOnClickFree = value; });
}

// --- Its controls

void BaseWindow::Preload() { Buttons = Object().FindAllBelow<Button>(); }

Ref<BaseWindow> BaseWindow::PreloadStatic(SceneObject& parent, std::string_view path) {
  const auto window =
      ResourcesManagerExt::InstantiatePrefab<BaseWindow>(*ResourcesManager::Instance, path, &parent);
  window->Preload();
  return window;
}

void BaseWindow::ClearListeners() {
  // Reaches only the buttons that Preload has collected; before that the list is empty and nothing
  // is cleared. Buttons destroyed since then are skipped.
  for (const Ref<Button>& button : Buttons)
    if (button) button->OnClick.Clear();
}

// Ends the step at once with a message, so a window that takes part in tutorials has to override
// this.
void BaseWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo) {
  step.AssertAndEnd("tutorial not implemented " + LogName());
}

void BaseWindow::LockAll() {
  // Releases an earlier lock before its pointer is overwritten, so two calls in a row leave one
  // lock.
  UnlockAll();
  tutorialLock = New<TutorialLock>(Object(), TutorialLock::Type::Interactable);
}

void BaseWindow::LockAllExcept(const std::vector<Ref<SceneObject>>& children) {
  LockAll();
  for (const Ref<SceneObject>& child : children) tutorialLock->UnlockChild(*child);
}

void BaseWindow::UnlockAll() {
  // Does nothing without a lock, which lets CloseInternal and LockAll call it unconditionally.
  if (tutorialLock) std::exchange(tutorialLock, nullptr)->UnlockAll();
}

}  // namespace Ostrel
