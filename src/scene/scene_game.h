#pragma once

#include <vector>

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace Vestra {

struct SceneGameInitialized {};  // a new scene root has been found for the first time

// The root of the merge game's scene: the map of the lobby stands below it. It is switched off on a board.
class SceneGame final : public platform::Component {
 public:
  static void Describe(platform::Description<SceneGame>);

  // Looked up by its name until there is one.
  static platform::Ref<SceneGame> Instance();
  static bool Exist() { return static_cast<bool>(_instance); }

  static platform::Task<> AsyncLoadSceneGame();  // so that making it takes no time later
  static void InstantiateSceneGame();            // in the active scene
  static platform::Task<> DestroySelf();

  void Init() {}
  void Reset();  // the lobby is back: all who wait for it are called, once
  void AddResetEvent(Callback<> action) { resetEvent.push_back(std::move(action)); }

  // Developers move the clock of the game with these.
  bool test_dateTime_enabled = false;
  double test_deltaTimeHour = 0;
  double test_deltaTimeMinute = 0;

 private:
  static void SetInstance();
  static inline platform::Ref<SceneGame> _instance;

  std::vector<Callback<>> resetEvent;
};

}  // namespace Vestra
