/*
 * Hands awards to the controller that is present, and raises if there is none.
 */
#include "city/profile/pending_awards.h"

#include "platform/object/errors.h"

namespace Ostrel {

IAwardController& IAwardController::Present() {
  if (!Instance) platform::Raise("Awards came while nobody can give them");
  return *Instance;
}

void GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend) {
  // An empty list passes even without a controller, as Present is not asked.
  if (!awards.empty()) IAwardController::Present().GiveBuildingAwards(awards, sceneId, ofFriend);
}

}  // namespace Ostrel
