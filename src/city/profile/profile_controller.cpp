#include "city/profile/profile_controller.h"

#include "city/economy/inventory.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ProfileController) { BASE(Component); }

void ProfileController::Init(const JsonObject& profile) {
  ClientSettings = New<Ostrel::ClientSettings>(profile.GetObject("settings"));
  Inventory = New<Ostrel::Inventory>(profile.GetObject("inventory"));
}

}  // namespace Ostrel
