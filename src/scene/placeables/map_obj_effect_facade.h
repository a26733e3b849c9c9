#pragma once

#include "scene/placeables/appearing_object.h"

namespace Vestra {

// One part of a changeable object of the map, with times of its own.
class MapObjEffectFacade final : public AppearingObject {
 public:
  static void Describe(platform::Description<MapObjEffectFacade>);

 private:
  const AppearSettings& Settings() const override { return settings; }

  AppearSettings settings;
};

}  // namespace Vestra
