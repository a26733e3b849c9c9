#pragma once

#include "app/main_controller.h"
#include "app/start_hooks.h"
#include "city/feature_windows/system/system_screens.h"
#include "local/local_servers.h"
#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "platform/net/wire/network_thread.h"
#include "scene/scene_game.h"

namespace Vestra {

// The whole program with its own servers.
struct StartedGame : platform::World {
  ~StartedGame() { SceneGame::ReloadDomain(); }
  void Start() { platform::Application::Start("StartScene", StartHooks()); }

  template <class Test>
  bool RunUntil(Test test, float seconds = 10) {
    for (int frame = 0; frame < seconds * 60; ++frame) {
      if (test()) return true;
      platform::internal::FinishNetworkDeeds();  // it reads files, for which frames would be too fast
      Frame();
    }
    return false;
  }
  bool Arrives() {
    return RunUntil([] { return MainController::Instance && MainController::Instance->IsGameLoaded; });
  }
  platform::Ref<Ostrel::ErrorScreen> WaitForErrorScreen() {
    RunUntil([] { return static_cast<bool>(platform::Scenes::Find<Ostrel::ErrorScreen>()); }, 60);
    return platform::Scenes::Find<Ostrel::ErrorScreen>();
  }
  static std::string TitleOf(const Ostrel::ErrorScreen& screen) {
    return screen.Object().FindChild("Panel/Title")->Find<platform::Text>()->GetText();
  }

  const platform::Ptr<platform::Services> services = platform::New<platform::Services>();
  const platform::Ptr<LocalServers> servers = platform::New<LocalServers>("US");
};

}  // namespace Vestra
