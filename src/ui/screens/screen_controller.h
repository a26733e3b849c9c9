#pragma once

#include "core/constants/merge_game.h"
#include "core/reactive/disposables.h"
#include "core/results/callback.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/stream/property.h"

namespace Vestra {

struct Ipingmu_guodu {
  virtual void TransitionScreen(ScreenState screen, Callback<> action) = 0;
};

// Knows whether the player is in the lobby or on a board, and takes him from one to the other.
class ScreenController final : public platform::Counted {
 public:
  static inline platform::Ref<ScreenController> Instance;
  ScreenController() { Instance = *this; }

  // Changes last of all, after the action of whoever asked for the way.
  const platform::Property<Vestra::ScreenState>& ScreenState() const { return _screenState; }

  // The action follows when the new screen is there; at once when it is there already.
  void Transition(Vestra::ScreenState screen, Callback<> action = {});
  void TransitionForce(Vestra::ScreenState screen, Callback<> action = {});  // also to the present one
  platform::Task<> WaitUntilScreen(Vestra::ScreenState state);

 private:
  platform::Need<Ipingmu_guodu> transition_;
  platform::Need<SceneDisposable> _sceneDisposable;
  platform::Property<Vestra::ScreenState> _screenState{Vestra::ScreenState::Lobby};
};

}  // namespace Vestra
