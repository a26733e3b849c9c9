#pragma once

#include "core/results/callback.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
}

namespace Ostrel {

class Entity;

// Fills over an entity while a finger holds it. It goes in the first frame in which it has not moved.
class ProgressBar final : public platform::Component {
 public:
  static void Describe(platform::Description<ProgressBar>);
  static std::string_view GetPrefabPath(const Entity& entity);

  void Init(Vestra::Callback<> onComplete = {});  // told when it has gone
  void SetProgress(float share);
  void Dispose();

 private:
  void OnLateUpdate() override;

  platform::Ref<platform::Image> Image;
  Vestra::Callback<> onComplete;
  float lastFrame = 0;
  bool isClosing_ = false;
};

// The ring of experience.
class GradientRadialProgressBar final : public platform::Component {
 public:
  static void Describe(platform::Description<GradientRadialProgressBar>);

  void SetProgress(float share);

 private:
  platform::Ref<platform::Image> Mask;
};

}  // namespace Ostrel
