#pragma once

#include <string>

#include "core/results/singletons.h"
#include "core/time/time_manager.h"
#include "core/time/timer_manager.h"
#include "platform/stream/stream.h"

namespace Vestra {

// One load of both games, as the code that lives in it sees it. The main controller makes it and moves it on.
class GameLoad : public SingletonBehaviour<GameLoad> {
 public:
  platform::Event<> OnGameLoaded;  // once a load, when the player can begin
  platform::Event<> OnUpdate;      // every frame, after the timers
  platform::SignalStream GameFullyLoadedObservable() const { return gameFullyLoadedSubject; }
  bool IsLoading = false;
  bool IsGameLoaded = false;
  std::string PlatformId;  // of the player, as the city's server knows him

  platform::Ptr<Vestra::TimeManager> TimeManager;  // empty until a session is open
  const platform::Ptr<Vestra::TimerManager> TimerManager = platform::New<Vestra::TimerManager>();

 protected:
  platform::Subject<platform::Nothing> gameFullyLoadedSubject;
};

}  // namespace Vestra
