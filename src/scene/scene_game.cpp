#include "scene/scene_game.h"

#include "platform/object/described.h"
#include "platform/object/scene.h"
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

}  // namespace Vestra
