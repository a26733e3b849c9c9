/*
 * Wraps the platform's scene operations as tasks that poll until an operation is done, and moves
 * objects between scenes.
 */
#include "scene/stage/game_scene_controller.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GameSceneController) { BASE(Component); }

Task<> GameSceneController::LoadScene(std::string sceneName, LoadMode loadSceneMode) {
  const Ptr<SceneOperation> load = Scenes::Load(sceneName, loadSceneMode);
  co_await Until([load] { return load->IsDone(); });
  // Being done does not mean success, so the result is checked by looking for the scene itself.
  if (!Scenes::IsLoaded(sceneName)) Raise("the scene {} could not be loaded", sceneName);
}

Task<> GameSceneController::UnloadScene(std::string sceneName) {
  const Ptr<SceneOperation> unload = Scenes::Unload(sceneName);
  co_await Until([unload] { return unload->IsDone(); });
}

void GameSceneController::MovePrefabToScene(SceneObject& obj, std::string_view sceneName) {
  // The scene must be loaded already, because the result of the lookup is dereferenced directly.
  obj.MoveTo(*Scenes::Find(sceneName));
}

Task<> GameSceneController::AsynchronousLoad(std::string sceneName, LoadMode loadSceneMode) {
  co_await NextFrame();
  co_await LoadScene(std::move(sceneName), loadSceneMode);
}

}  // namespace Vestra
