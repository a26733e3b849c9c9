/*
 * Passes the start, pause, focus and end of the program on to components and then to the handlers
 * of the events. Each component and each hook is called inside a Fence of its own, so an error
 * does not keep the rest from being called. The flags for pausing and quitting are only kept here;
 * the code that runs the frames has to ask for them.
 */
#include "platform/scenes/application.h"

#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/net/http_hosts.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene.h"

namespace platform {

namespace {

struct State {
  Event<bool> pause, focus;
  Event<> quit;
  bool paused = false;
  bool quitting = false;
};

State& TheState() {
  static auto& state = *new State;
  return state;
}

template <class Deed>
void ForActiveComponents(Deed deed) {
  for (const Ref<Component>& component : Scenes::FindAll<Component>()) {
    // The list was made before the first call, and an earlier callback may have destroyed or
    // switched off this component since.
    if (component && component->IsActive()) Fence([&] { deed(*component); });
  }
}

// The last chance, after the handlers: many set preferences and never write them.
void KeepFiles() {
  // Fenced on its own, so that waiting files are written even when the preferences fail.
  Fence([] { Preferences().Flush(); });
  WriteWaitingFiles();
}

void RunHooks(const std::vector<Application::StartHook>& hooks, Application::Moment moment) {
  for (const Application::StartHook& hook : hooks) {
    if (hook.moment == moment) Fence(hook.run);
  }
}

}  // namespace

void Application::Start(std::string_view firstScene, std::vector<StartHook> hooks) {
  // Both flags are reset, so the program can be started again after an end.
  TheState().quitting = TheState().paused = false;
  RunHooks(hooks, Moment::Earliest);
  RunHooks(hooks, Moment::BeforeFirstScene);
  const Ptr<SceneOperation> load = Scenes::Load(firstScene, LoadMode::Single);
  // The callback owns the hooks, since the vector of Start is gone when it returns. They are moved
  // last, after the two earlier moments have used them.
  load->OnDone.Add(load, [hooks = std::move(hooks)] { RunHooks(hooks, Moment::AfterFirstScene); });
}

void Application::Pause(bool paused) {
  // Set before anybody is called, so callbacks that ask IsPaused get the new answer.
  TheState().paused = paused;
  ForActiveComponents([&](Component& component) { component.OnPause(paused); });
  if (paused) internal::AskServicesInside();
  OnPause().RaiseFenced(paused);
  if (paused) KeepFiles();
}

void Application::Focus(bool focused) {
  ForActiveComponents([&](Component& component) { component.OnFocus(focused); });
  OnFocus().RaiseFenced(focused);
}

bool Application::IsPaused() { return TheState().paused; }

void Application::Quit() { TheState().quitting = true; }
bool Application::IsQuitting() { return TheState().quitting; }

// The order matters: OnQuit comes while all objects still stand, and files are written last, so
// that preferences set in OnQuit or OnDestroy are kept too.
void Application::End() {
  ForActiveComponents([](Component& component) { component.OnQuit(); });
  OnQuit().RaiseFenced();
  Scenes::DestroyAll();
  internal::AskServicesInside();  // what the scenes have sent at last
  Process().Untie();
  Program().Untie();
  Sweep();
  KeepFiles();
}

Event<bool>& Application::OnPause() { return TheState().pause; }
Event<bool>& Application::OnFocus() { return TheState().focus; }
Event<>& Application::OnQuit() { return TheState().quit; }

}  // namespace platform
