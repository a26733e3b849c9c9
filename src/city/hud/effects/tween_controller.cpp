/*
 * Keeps tweens in a TweenKiller on their object, added with the first one, which is where
 * AbortAllTweens looks for them; an object without a killer has nothing to abort.
 */
#include "city/hud/effects/tween_controller.h"

#include "core/widgets/tweens.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(TweenController) { BASE(Component); }

Tween TweenController::AddTween(const Tween& tween, const Ref<SceneObject>& go) {
  if (go) {
    go->FindOrAdd<Vestra::TweenKiller>().AddTween(tween);
  } else {
    tween.Kill();
  }
  return tween;
}

void TweenController::AbortAllTweens(SceneObject& go) {
  if (const auto killer = go.Find<Vestra::TweenKiller>()) killer->AbortAllTweens();
}

}  // namespace Ostrel
