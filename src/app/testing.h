#pragma once

#include "app/main_controller.h"
#include "app/start_hooks.h"
#include "city/tutorials/testing.h"
#include "local/local_servers.h"
#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "platform/net/wire/network_thread.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/event_system.h"
#include "platform/ui/ui_view.h"
#include "scene/scene_game.h"

namespace Vestra {

// The whole program with its own servers.
struct StartedGame : platform::World {
  StartedGame() { platform::Canvas::SetScreen({1080, 1920}); }
  const platform::GivenContent city{"local/city.json", Ostrel::StartCityWithoutTutorials()};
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
  // After something has begun a full restart.
  bool ArrivesAgain() {
    return RunUntil([] { return !MainController::Instance; }) && Arrives();
  }

  // For finding leaks. Pictures do not count: which walkers have been seen is a matter of chance.
  static std::size_t ObjectsBesidePictures() {
    std::vector<std::string> names = platform::YoungestObjects(platform::LivingObjects());
    std::erase(names, "platform::Sprite");
    std::erase(names, "platform::Texture");
    return names.size();
  }

  // --- The player

  static platform::Ref<platform::Text> FindText(std::string_view words) {
    for (const auto& text : platform::Scenes::FindAll<platform::Text>()) {
      const auto view = text->Object().FindAbove<platform::UIView>();
      if (text->IsActive() && (!view || view->IsVisible()) && text->GetText().contains(words)) return text;
    }
    return {};
  }
  bool Sees(std::string_view words) {
    return RunUntil([&] { return static_cast<bool>(FindText(words)); }, 60);
  }
  // With a finger: what lies over the words takes it.
  void Taps(std::string_view words) {
    Run(0.5f);  // it may still be opening
    const auto text = FindText(words);
    REQUIRE(text);
    const auto corners = platform::RectTransform::In(text->Object())->WorldCorners();
    const platform::Vector2 middle = ((corners.bottomLeft + corners.topRight) / 2).XY();
    platform::EventSystem::Press(0, middle);
    platform::EventSystem::Release(0, middle);
    platform::EventSystem::Select({});
  }

  const platform::Ptr<platform::Services> services = platform::New<platform::Services>();
  const platform::Ptr<LocalServers> servers = platform::New<LocalServers>("US");
};

}  // namespace Vestra
