#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene.h"

namespace Vestra {

// Lets a scene load and unload others. Each operation comes back when it is done, and raises when it fails.
class GameSceneController final : public platform::Component {
 public:
  static void Describe(platform::Description<GameSceneController>);

  platform::Task<> LoadScene(std::string sceneName, platform::LoadMode loadSceneMode);
  platform::Task<> UnloadScene(std::string sceneName);
  void MovePrefabToScene(platform::SceneObject& obj, std::string_view sceneName);  // one without a parent
  platform::Task<> AsynchronousLoad(std::string sceneName,
                                    platform::LoadMode loadSceneMode);  // a frame later
};

}  // namespace Vestra
