#include "scene/scene_game.h"

#include "core/time/step_timing.h"
#include "platform/object/described.h"
#include "platform/object/scene.h"
#include "platform/object/template.h"
#include "platform/stream/broker.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SceneGame) { BASE(Component); }

Ref<SceneGame> SceneGame::Instance() {
  SetInstance();
  return _instance;
}

void SceneGame::SetInstance() {
  if (_instance) return;
  const Ref<SceneObject> object = Scenes::FindObject("SceneGame");
  if (!object) return;
  _instance = object->Find<SceneGame>();
  if (!_instance) return AppUtils::Error("SceneGame Instance Null");
  Publish(SceneGameInitialized());
}

namespace {

constexpr std::string_view PathPrefab = "SceneGame/SceneGame";

Ref<Template> Prefab;  // loaded ahead

}  // namespace

Task<> SceneGame::AsyncLoadSceneGame() {
  DeltaTimeLogger timing("SceneGameLoad");
  co_await NextFrame();
  timing.Check("NextFrame");
  if (Prefab) co_return;
  const Ptr<Template> loaded = Template::Load(PathPrefab);
  if (loaded) KeepWith(Program(), loaded);
  Prefab = loaded;
  timing.Check("Template::Load");
}

void SceneGame::InstantiateSceneGame() {
  const Ptr<Template> original = Prefab ? Ptr<Template>(Prefab) : Template::Load(PathPrefab);
  if (!original) Raise("there is no template {}", PathPrefab);
  Instantiate(*original).SetName("SceneGame");
}

Task<> SceneGame::DestroySelf() {
  const Ref<SceneGame> root = Instance();
  if (!root) co_return;
  root->Object().Destroy();
  co_await NextFrame();
}

void SceneGame::Reset() {
  for (const Callback<>& action : std::vector(resetEvent)) action();
  resetEvent.clear();
}

}  // namespace Vestra
