/*
 * Shows developers the state of the running game: frame rate, version, a lost connection, the
 * first unread exception, and panels for the merge game. Log lines reach DebugHUD through a
 * listener that lives from OnWake to OnDestroy; an exception is stored at once and shown in the
 * next frame. LocalizationTest works apart from the HUD and reports the text under the pointer
 * through the message controller.
 */
#include "devtools/debug_hud.h"

#include <numeric>

#include "app/start_controller.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/hud/map_places.h"
#include "city/hud/messages/message_controller.h"
#include "city/hud/messages/messages.h"
#include "city/map/map_controller.h"
#include "city/net/vorsk_messenger.h"
#include "core/constants/environment.h"
#include "core/helpers/scene_objects.h"
#include "devtools/console/console_debug.h"
#include "devtools/debug_controller.h"
#include "platform/container/container.h"
#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/scenes/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/event_system.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(Fps) {
  BASE(Component);
  FIELDS(fpsField);
}

DESCRIBE(DebugHUD) {
  BASE(Component);
  FIELDS(ConsoleDebug, Version, FPSField, ExceptionWindowButton, VorskDown, ExceptionWindow, ExceptionText,
         warningsToggle, panelPlace);
  OPERATIONS(OnConsole, SwitchFPS, Restart, SwitchLobbyTools, SwitchBoardTools, HideExceptionWindow);
}

DESCRIBE(LocalizationTest) { BASE(Component); }

void Fps::OnUpdate() {
  const DateTime now = DateTime::UtcNow();
  // Puts now into t while it reads the old value. OnEnable sets t afresh, so the time that the
  // counter was hidden does not count as one long frame.
  const double duration = (now - std::exchange(t, now)).TotalSeconds() * 1000;
  m_fpsQueue.push_back(duration);
  if (m_fpsQueue.size() > counted) m_fpsQueue.pop_front();
  secondTime += duration;
  if (secondTime >= 1000) {
    secondTime = 0;
    ShowRate();
  }
  if (m_everyFrame) Log("time = {}", duration);
}

void Fps::ShowRate() {
  const auto rate = std::lround(1000 * counted / std::reduce(m_fpsQueue.begin(), m_fpsQueue.end()));
  if (!fpsField) return Log("fps = {}", rate);
  std::string text = Format("!fps = {}", rate);
  if (MapController::Instance && MapController::Instance->Map && Input::IsPointerHeld()) {
    const Vector3 point = MapCamera().ScreenToWorld(Input::PointerPosition());
    // A logic unit is two world units, and Y runs the other way: the world point (10, -6) reads
    // X:5 Y:3.
    text += Format(" logic X:{} logic Y:{}", point.x * 0.5f, point.y * -0.5f);
  }
  fpsField->SetText(text);
}

// --- The HUD

void DebugHUD::OnWake() {
  UpdateVersionText();
  // OnDestroy must pass the same function and pointer, or the log would go on calling a HUD that
  // is gone.
  AddLogListener(&HandleException, this);
  ExceptionWindowButton->OnClick.Add(this, &DebugHUD::ShowException);
  if (Logger::Instance) warningsToggle->SetOnSilently(!Logger::Instance->DisableWarningLogs);
  warningsToggle->OnValueChanged.Add(this, &DumpWarningsToConsole);
  VorskMessenger::DEBUG_OnConnectionFail.Add(this, [this] { VorskDown->SetActive(true); });
  VorskMessenger::DEBUG_OnConnected.Add(this, [this] { VorskDown->SetActive(false); });
}

void DebugHUD::OnDestroy() { RemoveLogListener(&HandleException, this); }

void DebugHUD::UpdateVersionText(std::string_view additionalMessage) {
  // Without a message the text ends in " - ", and AppendVersionText writes on from there. Another
  // call here drops what was appended.
  Version->SetText(Format("{} - {}", Vestra::GlobalVars::Version(), additionalMessage));
}

void DebugHUD::AppendVersionText(std::string_view appendMessage) {
  Version->SetText(Format("{}{}", Version->GetText(), appendMessage));
}

void DebugHUD::OnConsole() { ConsoleDebug->Switch(); }

void DebugHUD::DumpWarningsToConsole(bool isOn) {
  Logger::Instance->DisableWarningLogs = !isOn;
  Logger::Instance->InvalidateFilteredMessages();
}

void DebugHUD::SwitchFPS() { FPSField->Object().SetActive(!FPSField->Object().IsSwitchedOn()); }

void DebugHUD::Restart() {
  if (const auto screen = Scenes::Find<ErrorScreen>()) screen->Object().Destroy();
  Vestra::StartController::Instance->LoadMainScene();
}

void DebugHUD::SwitchPanel(std::string_view path) {
  // Taken before DestroyNow, while the Ref still tells whether a panel is open; panelPath alone
  // cannot, as it stays after closing. With the lobby tools open, their own button only closes
  // them, while the board's button puts the board tools in their place.
  const bool wasOpen = panel && panelPath == path;
  if (panel) panel->DestroyNow();
  const Ref<Container> services = MergeServices;
  if (wasOpen || !services) return;
  panelPath = path;
  panel = services->Instantiate(*Template::Load(path), panelPlace.Get());
}

// The views wait for the next frame: nobody knows in whose middle the error was logged.
void DebugHUD::HandleException(void* self, const LogLine& line) {
  auto& hud = *static_cast<DebugHUD*>(self);
  if (line.kind != LogKind::Exception || hud.unread) return;
  // Filled at once, so further exceptions in the same frame are dropped by the test above. The
  // text is copied because the line need not live until the next frame.
  hud.unread = line.text + "\n" + line.stack;
  InNextFrame(hud, [&hud] {
    if (DebugController::Instance->AutoExceptionWindow) return hud.ShowException();
    hud.ExceptionWindowButton->Object().SetActive(true);
  });
}

void DebugHUD::ShowException() {
  ExceptionWindowButton->Object().SetActive(false);
  // Needs unread to hold a text: HandleException fills it before it calls this or shows the
  // button.
  ExceptionText->SetText(*unread);
  ExceptionWindow->SetActive(true);
}

void DebugHUD::HideExceptionWindow() {
  // Only now can HandleException take another exception; those logged since the first were
  // dropped.
  unread.reset();
  ExceptionWindow->SetActive(false);
}

// --- The text test

namespace {

constexpr Color red{1, 0, 0, 1};

void Tell(const Vector3& where, std::string words, const Color& color) {
  if (!MessageController::Instance) return;
  const auto message = MessageController::Instance->DoCanvasMessage(where);
  if (!message) return;
  message->SetText(std::move(words), color);
  // The message needs an outline below it, though an inactive one will do.
  message->Object().FindBelow<OutlineEffect>(Inactive::Include)->SetColor(Color::White);
}

}  // namespace

void LocalizationTest::MarkCropped(const SceneObject& text, int characters) {
  Tell(text.Position(), Format("=================\n==Cropped=={}===\n=================\n", characters), red);
}

void LocalizationTest::OnUpdate() {
  // An empty oldTouchPosition equals no position, so the first touch passes. A pointer held still
  // is handled once.
  if (!Input::IsPointerHeld() || oldTouchPosition == Input::PointerPosition()) return;
  oldTouchPosition = Input::PointerPosition();
  std::vector<Graphic*> hits;
  EventSystem::HitAll(*oldTouchPosition, hits);
  for (Graphic* hit : hits) {
    const Ref<Text> text = hit->Object().FindBelow<Text>();
    if (!text) continue;
    const std::string path = Vestra::TransformExt::GetPath(text->Object());
    if (path.starts_with("Debug")) continue;
    text->SetColor(red);
    // The first fitting hit ends the search, so at most one text is marked for each new position.
    // Nothing here gives it back its old colour.
    return Tell({}, Format("path {}\nvalue {}\n", path, text->GetText()), Color::Black);
  }
}

}  // namespace Ostrel
