#pragma once

#include "platform/object/counted.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

class Curse;
class LocationData;

// Whether the location on the screen lies under a curse, which locks all but its lock building.
class LocationCurseController final : public platform::Counted {
 public:
  void Init(platform::SceneObject& parent, bool isFriend);  // when the map has loaded a location
  void CleanUp();

  bool NeedClouds = false;
  static bool IsLocked(const LocationData& location, bool isFriend);
  bool IsLocked(int entityId) const;

 private:
  platform::Ptr<Curse> MakeCurse(platform::SceneObject& parent, const LocationData& location, bool isFriend);

  platform::Ptr<Curse> curse;
};

}  // namespace Ostrel
