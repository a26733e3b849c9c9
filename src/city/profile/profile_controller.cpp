#include "city/profile/profile_controller.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(ProfileController) { BASE(platform::Component); }

}  // namespace Ostrel
