#pragma once

#include "platform/scenes/scene_object.h"

namespace Ostrel {

// The snow over the map in winter, which the player can switch off.
class SnowfallController final : public platform::Component {
 public:
  static void Describe(platform::Description<SnowfallController>);
  static constexpr std::string_view PREF_SNOW = "Snowfall";

  platform::Ref<platform::SceneObject> CameraToFollow;

  static void InitSnowfall() { CheckForSnow(); }
  static void CheckForSnow();
  static void ToggleSnowfall();
  static bool IsSnowOn();

 private:
  void OnLateUpdate() override;
};

}  // namespace Ostrel
