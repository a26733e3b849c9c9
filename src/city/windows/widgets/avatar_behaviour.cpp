/*
 * Shows the avatar that was set last, loading it first if necessary, on enabling or when it is set
 * on an active object.
 */
#include "city/windows/widgets/avatar_behaviour.h"

#include "city/hud/sprites/loadable_sprite.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AvatarBehaviour) { BASE(Component); }

void AvatarBehaviour::SetAvatar(Ptr<LoadableSprite> value) {
  avatar = std::move(value);
  if (IsActive()) OnEnable();
}

void AvatarBehaviour::OnEnable() {
  if (avatar) Load(avatar).WhileActive(this);
}

Task<> AvatarBehaviour::Load(Ptr<LoadableSprite> wanted) {
  const Ref<Animator> waiting = Object().Find<Animator>();
  if (!wanted->IsLoaded()) {
    if (waiting) waiting->SetEnabled(true);
    co_await wanted->Load();
  }
  // SetAvatar may have put another picture in place during the wait; image and animator then
  // belong to that one's load.
  if (wanted != avatar) co_return;
  if (waiting) waiting->SetEnabled(false);
  Object().Find<Image>()->SetSprite(wanted->Sprite());
}

}  // namespace Ostrel
