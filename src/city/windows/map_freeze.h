#pragma once

#include "platform/scenes/scene_object.h"

namespace platform {
class Material;
}

namespace Ostrel {

// A still picture of the map, in front of the map.
class MapFreeze final : public platform::Counted {
 public:
  static constexpr std::string_view SCREENSHOT_SHADER = "Custom/BackgroundNoAlpha";
  static constexpr std::string_view SCREENSHOT_BLUR_SHADER = "Custom/BackgroundBlur";

  MapFreeze();
  void SetBlurRadius(float blurRadius);  // 0: sharp
  void Remove();

 private:
  void MakeScreenShot();

  const platform::Ptr<platform::Material> screenshotMaterial;
  platform::Ref<platform::SceneObject> screenshot;
};

}  // namespace Ostrel
