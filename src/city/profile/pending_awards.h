#pragma once

#include "city/config/resource.h"
#include "city/profile/award_controller.h"

namespace Ostrel {

// Shows awards to the player and adds them to what he has. Nobody else does, so an award that comes while
// there is no such controller is a fault.
struct IAwardController {
  static inline platform::Ref<IAwardController> Instance;
  static IAwardController& Present();  // raises when there is none

  // An award that drops can be handed over instead, to be dropped by hand.
  virtual void GiveAwards(const Resources& awards, ShowAwardType showWindow,
                          const Vestra::Callback<platform::Ref<MapAward>>& onManualDrop) = 0;
  // At the building, if it can be seen: one's own, or a friend's.
  virtual void GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend) = 0;
  // Large, in the middle of the screen. onComplete(whether a location began to load meanwhile).
  virtual void AddFullScreenAward(platform::Ptr<Resource> award,
                                  const Vestra::Callback<bool>& onComplete) = 0;

 protected:
  ~IAwardController() = default;
};

}  // namespace Ostrel
