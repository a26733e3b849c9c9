#pragma once

#include "core/results/singletons.h"
#include "core/time/time_manager.h"
#include "core/time/timer_manager.h"

namespace Vestra {

// The root of the main scene: what lives as long as one load of it.
class MainController final : public SingletonBehaviour<MainController> {
 public:
  static void Describe(platform::Description<MainController>);

  platform::Event<> OnGameLoaded;  // once a load, when the player can begin
  bool IsLoading = false;
  std::string PlatformId;  // of the player, as the city's server knows him

  platform::Ptr<Vestra::TimeManager> TimeManager;  // empty until a session is open
  const platform::Ptr<Vestra::TimerManager> TimerManager = platform::New<Vestra::TimerManager>();

 private:
  void OnUpdate() override { TimerManager->Update(); }
};

}  // namespace Vestra
