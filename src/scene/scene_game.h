#pragma once

#include "platform/object/component.h"

namespace Vestra {

struct SceneGameInitialized {};  // a new scene root has been found for the first time

// The root of the merge game's scene.
class SceneGame final : public platform::Component {
 public:
  static void Describe(platform::Description<SceneGame>);

  // Looked up by its name until there is one.
  static platform::Ref<SceneGame> Instance();
  static bool Exist() { return static_cast<bool>(_instance); }

  // Developers move the clock of the game with these.
  bool test_dateTime_enabled = false;
  double test_deltaTimeHour = 0;
  double test_deltaTimeMinute = 0;

 private:
  static void SetInstance();
  static inline platform::Ref<SceneGame> _instance;
};

}  // namespace Vestra
