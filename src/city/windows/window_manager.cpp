#include "city/windows/window_manager.h"

#include <algorithm>
#include <ranges>

#include "city/config/languages/localization.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/tooltips/tooltip_panel_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/map_freeze.h"
#include "city/windows/merge_buttons.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/window_back.h"
#include "core/behaviours/game_load.h"
#include "core/resources/resources_manager_ext.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "platform/draw/window.h"
#include "platform/object/described.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "telemetry/analytics/player_properties.h"
#include "ui/popups/back_button_controller.h"
#include "ui/screens/more_button.h"
#include "ui/screens/pingmu_guodu.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::BackButtonController;

namespace {

bool IsCityLoading() { return Vestra::GameLoad::Instance->IsLoading; }

bool IsGuided() {
  const Ref<TutorialController> tutorials = TutorialController::Instance;
  return tutorials && tutorials->IsActive();
}

// The town and the boards each have a place of their own for windows. One that opens as the curtain falls
// would stay behind the board.
bool IsChangingScreens() {
  using Vestra::pingmu_guodu;
  const auto screens = Vestra::ScreenController::Instance;
  return pingmu_guodu::IsLeaving() ||
         (screens && screens->ScreenState().Get() != pingmu_guodu::ScreenState());
}

// A window would take a building out of his hand that is not paid for yet, or lie over a conversation.
bool IsPlayerBusy() {
  const auto map = MapController::Instance;
  return (map && map->EntityActionManager && map->EntityActionManager->IsEndedByWindows()) ||
         Vestra::DialogueController::IsProgress() || IsChangingScreens();
}

bool TutorialAllows(std::string_view path) {
  const TutorialController& tutorials = TheTutorials();
  return !tutorials.IsActive() || tutorials.IsThisNextWindow(path);
}

// Looks each frame, so that nothing has to tell when he is free again.
Task<> OpenWhenHeIsFree(Ref<WindowManager> windows) {
  while (true) {
    co_await NextFrame();
    if (windows->IsAnyWindowInQueue() && !windows->IsAnyWindowOpen() && !IsCityLoading() && !IsGuided())
      Fence([&] { windows->TryOpenNextWindow(true); });
  }
}

void AskWhetherToLeave() {
  MessageWindow::MakeMessage(Localization::Loc("#GAME_EXIT"), MessageButtons::YES_NO,
                             {Process(), [](bool isYes) {
                                if (!isYes) return;
                                Vestra::AnalyticsController::OnQuitUpdatePlayerInfo_EventAnalytics();
                                Application::Quit();
                              }});
}

}  // namespace

void WindowRequest::RaiseWrongKind(const BaseWindow& window, const char* wanted) const {
  Raise("window '{}': {} can't be cast to {}", PrefabPath, ReadableName(typeid(window).name()),
        ReadableName(wanted));
}

DESCRIBE(WindowManager) { BASE(Component); }

void WindowManager::OnWake() { Instance = *this; }

void WindowManager::Dispose() { windowsQueue.clear(); }

// --- The back key

void WindowManager::Init() {
  OpenWhenHeIsFree(*this).OwnedBy(this);
  UIView::ListenToBackKey();
  Receive<ViewButtonMessage>()
      .Filter([](const ViewButtonMessage& message) { return message.button == "Back"; })
      .Subscribe(this, [this] { OnBackKey(); });

  // A still picture does not fit a screen of another shape. The camera needs a frame to find its new view.
  const auto renewScreenshot = [this] {
    const bool wasStill = static_cast<bool>(screenshot);
    StartCamera();
    for (const OpenedWindowData& entry : std::views::reverse(windowsStack))
      if (wasStill && entry.Window->StopScene) return StopCamera(entry.Window->SceneBlurRadius);
  };
  for (Event<>* const event : {&Window::OnResize(), &Window::OnLost()})
    event->Add(this, [this, renewScreenshot] { InSeconds(0, this, renewScreenshot); });
}

bool WindowManager::IsPopLastByBackButton() {
  return BackButtonController::Instance && BackButtonController::Instance->PopLastByBackButton();
}

bool WindowManager::IsAnyScreenTransition() {
  return BackButtonController::Instance && BackButtonController::Instance->IsAnyScreenTransition();
}

void WindowManager::OnBackKey() {
  const Ref<TooltipPanel> bubble = TooltipPanelController::Instance->ActiveTooltip();
  if (bubble && bubble->ClickOutsideClosesTooltip() && !IsGuided()) return bubble->Close();
  if (IsPopLastByBackButton()) return;
  if (IsAnyWindowInQueueOrOpen()) {
    if (IsAnyWindowOpen() && IsGuided()) {
      GoBackInLesson();
      if (!IsGuided()) return;  // the next press closes the window
    }
    const std::vector<OpenedWindowData> open = windowsStack;
    OnBackButton();
    for (const OpenedWindowData& entry : open) entry.Window->TryClose();
    return;
  }
  if (Vestra::MoreButton::CloseOpen()) return;
  if (IsAnyScreenTransition() || IsCityLoading() || TheLoader().CurrentLoader) return;
  if (IsGuided()) return GoBackInLesson();
  if (!GoBackInCity()) AskWhetherToLeave();
}

void WindowManager::OnClickFreeZone() {
  if (const Ref<BaseWindow> front = CurrentWindow(); front && front->CloseOnClickFree) front->Close();
}

// --- Questions

Ref<BaseWindow> WindowManager::CurrentWindow() const {
  return windowsStack.empty() ? nullptr : windowsStack.back().Window;
}

Ref<BaseWindow> WindowManager::FindOpenWindow(std::string_view path) const {
  const auto found = std::ranges::find(windowsStack, path, &OpenedWindowData::PrefabPath);
  return found == windowsStack.end() ? nullptr : found->Window;
}

WindowManager::Request WindowManager::FindQueued(std::string_view path) const {
  const auto found =
      std::ranges::find_if(windowsQueue, [&](const Request& one) { return one->PrefabPath == path; });
  return found == windowsQueue.end() ? nullptr : *found;
}

bool WindowManager::IsEntityWindowInQueueOrOpen(std::string_view path, int entityId) const {
  if (const Request queued = FindQueued(path); queued && queued->EntityId == entityId) return true;
  const auto* open = dynamic_cast<const IEntityWindow*>(FindOpenWindow(path).Get());
  return open && open->EntityId() == entityId;
}

Stream<Ref<BaseWindow>> WindowManager::Observe(Event<BaseWindow&>& event) {
  return Stream<Ref<BaseWindow>>::Make([event = &event, manager = Ref(*this)](Receiver<Ref<BaseWindow>>& to) {
    if (!manager) return to.Complete();
    event->Add(to, [to = &to](BaseWindow& window) { to->Next(window); });
  });
}

Stream<Ref<BaseWindow>> WindowManager::ObserveOpen(Request request, bool closeCurrent) {
  return Stream<Ref<BaseWindow>>::Make(
      [manager = Ref(*this), request, closeCurrent](Receiver<Ref<BaseWindow>>& to) {
        manager->WindowOpenedObservable()
            .First([manager, request](const Ref<BaseWindow>& window) {
              return manager->PathOf(*window) == request->PrefabPath;
            })
            .Start(to);
        manager->Open(request, closeCurrent);
      });
}

std::string WindowManager::PathOf(const BaseWindow& window) const {
  for (const OpenedWindowData& entry : windowsStack)
    if (entry.Window == &window) return entry.PrefabPath;
  return {};
}

SignalStream WindowManager::NoWindowsInQueueOrOpenObservable() {
  return SignalStream::Make([manager = Ref(*this)](Receiver<Nothing>& to) {
    (manager->IsAnyWindowInQueueOrOpen() ? manager->LastWindowClosedObservable().First()
                                         : Constant(Nothing()))
        .Start(to);
  });
}

Stream<std::string> WindowManager::OnWindowOpenObservable() {
  return Stream<std::string>::Make([manager = Ref(*this)](Receiver<std::string>& to) {
    std::vector<std::string> open;
    for (const OpenedWindowData& entry : manager->windowsStack) open.push_back(entry.PrefabPath);
    const auto pathOf = [manager](const Ref<BaseWindow>& window) { return manager->PathOf(*window); };
    Merge(Constant(open), manager->OnStartOpenObservable().Map(pathOf)).Start(to);
  });
}

// --- Those that wait

void WindowManager::Enqueue(Request request) {
  if (!IsAnyWindowOpen() && !TheTutorials().IsActive() && !IsCityLoading() && !IsPlayerBusy())
    return Open(request, false);
  windowsQueue.push_back(request);
  enqueuedWindowSubject.Send(request->PrefabPath);
}

// Tutorials that wait go first, and a tutorial that plays knows what he holds.
bool WindowManager::MayNextWindowOpen() const {
  if (windowsQueue.empty() || UIController::IsApplicationQuitting()) return false;
  const TutorialController& tutorials = TheTutorials();
  return tutorials.IsActive() ? tutorials.IsThisNextWindow(windowsQueue.front()->PrefabPath)
                              : !tutorials.IsTutorsInQuery() && !IsPlayerBusy();
}

bool WindowManager::TryOpenNextWindow(bool shouldOpen) {
  if (!MayNextWindowOpen()) return false;
  if (shouldOpen) OpenFirstInQueue();
  return true;
}

void WindowManager::ShowWindowsInQueue() {
  if (!windowsQueue.empty() && TutorialAllows(windowsQueue.front()->PrefabPath)) OpenFirstInQueue();
}

void WindowManager::OpenFirstInQueue() {
  const Request first = windowsQueue.front();
  windowsQueue.pop_front();
  Open(first, false);
}

Ref<BaseWindow> WindowManager::OpenWindowFromStackOrQueue(std::string_view path) {
  if (IsAnyWindowOpen() && windowsStack.back().PrefabPath == path) return CurrentWindow();
  if (const auto open = std::ranges::find(windowsStack, path, &OpenedWindowData::PrefabPath);
      open != windowsStack.end()) {
    CurrentWindow()->Object().SetActive(false);
    std::rotate(open, open + 1, windowsStack.end());
    CurrentWindow()->Object().SetActive(true);
    return CurrentWindow();
  }
  const Request queued = FindQueued(path);
  if (!queued) return {};
  std::erase(windowsQueue, queued);
  Open(queued, false);
  return CurrentWindow();
}

// --- Opening

void WindowManager::Open(Request request, bool closeCurrent) {
  if (IsCityLoading() || !TutorialAllows(request->PrefabPath)) return Enqueue(request);
  SceneObject& parent = UIController::FrontUI();
  const bool isOverBoard = &parent != &UIController::Instance->UI();
  if (isOverBoard && IsWindowOpen(request->PrefabPath)) return request->OnDropped();

  SceneObject& object =
      ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, request->PrefabPath, &parent);
  const Ref<BaseWindow> window = object.Find<BaseWindow>();
  if (!window) {
    object.Destroy();
    Raise("The template {} is no window", request->PrefabPath);
  }

  const Ref<BaseWindow> front = CurrentWindow();
  if (!front || !closeCurrent) {
    if (front) front->WindowComeDown();
    return SubOpen(*window, request);
  }
  object.SetActive(false);
  replaced_ = front;
  front->OnStartClose.Add(this, [this, window, request] {
    PutBackdropBehindTopmost();
    SubOpen(*window, request);
  });
  front->Close();
}

void WindowManager::SubOpen(BaseWindow& window, Request request) {
  if (window.BackgroundFade) PutBackdropBehind(window);
  if (!IsAnyWindowOpen()) TakeAwayMergeButtons();
  windowsStack.push_back({request->PrefabPath, window});
  const Ref<BaseWindow> opened = window;
  window.OnStartOpen.Add(this, [this, opened] { OnWindowOpeningStart(*opened); });
  window.OnOpened.Add(this, [this, opened] { OnWindowOpened(*opened); });
  window.OnStartClose.Add(this, [this, opened] { OnStartClose(*opened); });
  window.OnClosed.Add(this, [this, opened] { OnClosed(*opened); });
  try {
    SetActiveWindow(window);
    window.Open(
        *this, {request, [request = Ref<WindowRequest>(request)](BaseWindow& made) { request->Init(made); }});
  } catch (...) {
    Vestra::Report::Error(std::current_exception());
    if (window.State() != WindowState::Closed) return window.Object().DestroyNow();
    OnStartClose(window);  // it has not begun to open, so it can't tell of its end
    OnClosed(window);
  }
}

void WindowManager::SetActiveWindow(BaseWindow& window) {
  window.Object().SetActive(true);
  if (window.StopScene) {
    StopCamera(window.SceneBlurRadius);
  } else if (windowsStack.size() == 1) {
    StartCamera();
  }
  if (window.BackgroundFade) {
    PutBackdropBehind(window);
    WindowBack->Show(window.CustomBackgroundSprite);
  } else if (WindowBack) {
    WindowBack->Hide();
  }
  // Two windows without a veil between them would be seen through each other.
  for (const OpenedWindowData& below : windowsStack) {
    if (below.Window == &window) continue;
    if (below.Window->BackgroundFade) break;
    below.Window->Object().SetActive(window.BackgroundFade);
  }
  OnActiveWindowChanged(window);
}

// The veil goes with the merge game's scene when it stood there, and is made anew then.
void WindowManager::PutBackdropBehind(BaseWindow& window) {
  SceneObject* parent = window.Object().Parent();
  if (!WindowBack) {
    WindowBack = ResourcesManagerExt::InstantiatePrefab<Ostrel::WindowBack>(*ResourcesManager::Instance,
                                                                            WindowBack::PREFAB_PATH, parent);
  }
  SceneObject& veil = WindowBack->Object();
  veil.SetParent(parent, Keep::Local);
  veil.MoveLast();
  veil.SetSiblingIndex(window.Object().SiblingIndex());
}

void WindowManager::PutBackdropBehindTopmost() {
  for (const OpenedWindowData& entry : std::views::reverse(windowsStack))
    if (entry.Window->BackgroundFade) return PutBackdropBehind(*entry.Window);
}

// --- Closing

void WindowManager::OnStartClose(BaseWindow& window) {
  const bool wasInFront = CurrentWindow() == &window;
  std::erase_if(windowsStack, [&](const OpenedWindowData& entry) { return entry.Window == &window; });
  if (!wasInFront || replaced_ == &window) return;
  if (const Ref<BaseWindow> front = CurrentWindow()) {
    PutBackdropBehindTopmost();
    front->WindowComeOnTop();
    return SetActiveWindow(*front);
  }
  Fence([this] { TryOpenNextWindow(true); });
  if (IsAnyWindowOpen()) return;
  if (WindowBack) WindowBack->Hide();
  OnActiveWindowChanged({});
}

void WindowManager::OnClosed(BaseWindow& window) {
  window.Object().Destroy();
  if (!IsAnyWindowInQueueOrOpen()) StartCamera();
  OnWindowClosed(window);
  if (!IsAnyWindowOpen()) OnLastWindowClosed();
}

// From the front to the rear. One that is still opening, also out of the queue, is waited for.
void WindowManager::CloseAllWindows(Vestra::Callback<> callback) {
  if (!IsAnyWindowOpen()) return callback();
  const Ref<Tie> next = OnWindowClosed.Add(this, &WindowManager::CloseTopWindow);
  LastWindowClosedObservable().First().Subscribe(this, [next, callback] {
    if (next) next->Cut();
    callback();
  });
  CloseTopWindow();
}

void WindowManager::CloseTopWindow() {
  if (const Ref<BaseWindow> front = CurrentWindow()) front->Close(true);
}

// --- The map behind them

void WindowManager::StopCamera(float blurRadius) {
  const bool wasLive = !screenshot;
  if (wasLive) screenshot = New<MapFreeze>();
  screenshot->SetBlurRadius(blurRadius);
  if (wasLive) OnCameraStop();
}

void WindowManager::StartCamera() {
  if (!screenshot) return;
  std::exchange(screenshot, nullptr)->Remove();
  OnCameraStart();
}

void WindowManager::HideWhileMapIsStill(Component& floating) {
  floating.Object().SetActive(!screenshot);
  OnCameraStop.Add(floating, [&floating] { floating.Object().SetActive(false); });
  OnCameraStart.Add(floating, [&floating] { floating.Object().SetActive(true); });
}

WindowManager& TheWindows() { return *WindowManager::Instance; }

}  // namespace Ostrel
