/*
 * Starts scene loads: the two awaited forms share LoadHeld and differ in their mode, while
 * LoadScene starts a load and holds nothing back.
 */
#include "core/resources/scene_load.h"

namespace Vestra {

using namespace platform;

namespace {

Task<Ptr<SceneOperation>> LoadHeld(std::string sceneName, LoadMode mode) {
  const Ptr<SceneOperation> load = Scenes::Load(sceneName, mode);
  load->HoldActivation();
  // Ready means 0.9 here, not 1, for the load is still held; the waking is left to the caller.
  co_await Until([load] { return load->Progress() >= 0.9f; });
  co_return load;
}

}  // namespace

Task<Ptr<SceneOperation>> SceneLoad::LoadSceneAsync(std::string sceneName) {
  return LoadHeld(std::move(sceneName), LoadMode::Single);
}
Task<Ptr<SceneOperation>> SceneLoad::LoadSceneAdditiveAsync(std::string sceneName) {
  return LoadHeld(std::move(sceneName), LoadMode::Additive);
}

void SceneLoad::LoadScene(std::string_view sceneName) { Scenes::Load(sceneName, LoadMode::Single); }

}  // namespace Vestra
