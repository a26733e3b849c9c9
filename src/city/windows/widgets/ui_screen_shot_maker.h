#pragma once

#include "core/results/request_result.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

// Makes the whole screen into a still picture, for a window to stand on.
class UIScreenShotMaker final : public platform::Component {
 public:
  static void Describe(platform::Description<UIScreenShotMaker>);

  // At the end of this frame, as that child of the holder. Whoever asks meanwhile gets the same picture.
  platform::Ptr<Vestra::RequestResult<>> DoScreenshot(platform::SceneObject& holder, int index);
  void DestroyScreenshot();
  bool HaveScreenshot() const { return static_cast<bool>(screenshot); }

 private:
  platform::Task<> Capture(platform::Ref<platform::SceneObject> holder, int index);

  platform::Ref<platform::SceneObject> screenshot;
  platform::Ptr<Vestra::RequestResult<>> result;  // while it is being made
};

}  // namespace Ostrel
