/*
 * Lays a curse on the valley while its lock building is missing, in the player's own city or a
 * friend's, and lifts it again. Init chooses between the curse and the clouds, so a cursed
 * location gets no clouds and any other location does. The curse asks for its own removal through
 * OnNeedRemove, which leads to CleanUp.
 */
#include "city/profile/locations/location_curse_controller.h"

#include "city/map/expeditions/valley_curse.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

void LocationCurseController::Init(SceneObject& parent, bool isFriend) {
  const LocationData& location = *TheMap().CurrentLocation;
  NeedClouds = !IsLocked(location, isFriend);
  // An unlocked location leaves the field as it is, so an earlier curse has to be cleaned up
  // before.
  if (!NeedClouds) curse = MakeCurse(parent, location, isFriend);
}

bool LocationCurseController::IsLocked(const LocationData& location, bool isFriend) {
  if (location.Id != LocationData::valley) return false;
  if (isFriend)
    return !FriendProfileController::Instance->LocationsController->GetLocationModel(location.Id)
                .KeeperUnlocked();
  return TheProfile().LocationsController->GetLocationModel(location.Id).LockObject().has_value();
}

Ptr<Curse> LocationCurseController::MakeCurse(SceneObject& parent, const LocationData& location,
                                              bool isFriend) {
  if (location.Id != LocationData::valley) return {};
  const auto made = New<ValleyCurse>();
  made->Init(parent, isFriend);
  made->OnNeedRemove.Add(this, &LocationCurseController::CleanUp);
  return made;
}

void LocationCurseController::CleanUp() {
  // The field is emptied first, so a call that comes back here during the clean-up finds nothing,
  // while the local pointer keeps the curse alive.
  if (const Ptr<Curse> lifted = std::exchange(curse, nullptr)) lifted->CleanUp();
}

bool LocationCurseController::IsLocked(int entityId) const {
  return curse && entityId != curse->CurseBuilding;
}

}  // namespace Ostrel
