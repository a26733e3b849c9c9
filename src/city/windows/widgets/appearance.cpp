/*
 * Starts an element's Open clip and holds the callback until End runs it; the callback is stored
 * first, before the clip can report back.
 */
#include "city/windows/widgets/appearance.h"

#include "platform/motion/animator.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

void Appearance::Play(platform::SceneObject& element, Vestra::Callback<> complete) {
  const platform::Ref<platform::Animator> animator = element.Find<platform::Animator>();
  if (!animator) return;
  complete_ = std::move(complete);
  animator->SetEnabled(true);
  animator->SetCall("Open", "OnAppeared");
  animator->Play("Open");
}

}  // namespace Ostrel
