/*
 * Names the functions that the platform runs around the first scene. Sounds, the scene's clean
 * state and the analytics come before it; the pace of the window, the ads and Facebook come after
 * it. Coroutines started here belong to the program, so they do not depend on a scene.
 */
#include "app/start_hooks.h"

#include "platform/device/services.h"
#include "platform/draw/window.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/task.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/template.h"
#include "platform/sound/sound_items.h"
#include "platform/stream/broker.h"
#include "scene/scene_game.h"
#include "telemetry/ads/ads_controller.h"
#include "telemetry/analytics/events/session_events.h"
#include "telemetry/analytics/player_properties.h"
#include "ui/sound/sounds.h"

namespace Vestra {

using namespace platform;

namespace {

void RuntimeInitApp() {
  Window::SetPace({.framesPerSecond = 60, .waitsForScreen = true, .keepsScreenAwake = true});
}

// Facebook counts each start and each return to the game.
Task<> InitActivateApp() {
  Facebook& facebook = *Services::Instance()->facebook;
  if (!facebook.IsStarted()) {
    co_await facebook.Start();
    // Tracking is set before the first activation, and only a stored 1 switches it on. The message
    // follows once Facebook has started and been activated.
    facebook.SetAdvertiserTracking(Preferences().GetInt("ApplePermission_ATE") == 1);
    facebook.Activate();
    Publish(MsgFaceBookInitialized());
  } else {
    facebook.Activate();
  }
}

void RuntimeInitFB() {
  InitActivateApp().OwnedBy(Program());
  // The callback also comes when the game is left, and only the return counts.
  Application::OnPause().Add(Program(), [](bool paused) {
    if (!paused) InitActivateApp().OwnedBy(Program());
  });
}

// One object carries all sounds of the merge game, over every restart.
void InstallAudioController() {
  if (SoundItems::Instance()) return;
  const Ptr<Template> original = Template::Load("Audio/AudioController");
  // Without the template the game goes on without this object.
  if (!original) return;
  Instantiate(*original).SurviveLoads();
  // The instance is used unchecked, so the template has to bring the SoundItems with it.
  SoundItems::Instance()->Prepare(NameOf(BGM::xu_datang_huanjing));  // of the lobby
}

}  // namespace

// The ads are wrapped in a lambda, so their instance is asked for when the hook runs and not when
// the list is made.
std::vector<Application::StartHook> StartHooks() {
  using enum Application::Moment;
  return {
      {BeforeFirstScene, &InstallAudioController},
      {BeforeFirstScene, &SceneGame::Cleanup},
      {BeforeFirstScene, &SceneGame::ReloadDomain},
      {BeforeFirstScene, &AnalyticsController::Initialize},
      {AfterFirstScene, &RuntimeInitApp},
      {AfterFirstScene, [] { AdsController::Instance()->Init(); }},
      {AfterFirstScene, &RuntimeInitFB},
  };
}

}  // namespace Vestra
