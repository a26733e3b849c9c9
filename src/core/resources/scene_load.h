#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene.h"

// Scenes of the merge game by their names.
namespace Vestra::SceneLoad {

// Come back when the scene is ready to wake. It does so when the caller allows it:
//   const Ptr<SceneOperation> load = co_await SceneLoad::LoadSceneAdditiveAsync(SceneName::GameScene);
//   load->AllowActivation();
platform::Task<platform::Ptr<platform::SceneOperation>> LoadSceneAsync(std::string sceneName);
platform::Task<platform::Ptr<platform::SceneOperation>> LoadSceneAdditiveAsync(std::string sceneName);

// In place of the present ones, without further ado.
void LoadScene(std::string_view sceneName);

}  // namespace Vestra::SceneLoad
