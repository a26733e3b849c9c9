#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

class LoadableSprite;

// A player's picture, in the image beside it. An animator beside it plays until the picture has come.
class AvatarBehaviour final : public platform::Component {
 public:
  static void Describe(platform::Description<AvatarBehaviour>);

  void SetAvatar(platform::Ptr<LoadableSprite> value);

 private:
  void OnEnable() override;
  platform::Task<> Load(platform::Ptr<LoadableSprite> wanted);

  platform::Ptr<LoadableSprite> avatar;
};

}  // namespace Ostrel
