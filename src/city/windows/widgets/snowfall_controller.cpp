#include "city/windows/widgets/snowfall_controller.h"

#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SnowfallController) { BASE(Component); }

bool SnowfallController::IsSnowOn() { return Preferences().GetInt(PREF_SNOW, 1) == 1; }

void SnowfallController::ToggleSnowfall() {
  Preferences().Set(PREF_SNOW, IsSnowOn() ? 0 : 1);
  CheckForSnow();
}

void SnowfallController::CheckForSnow() {
  const Ref<Background> ground = TheMap().Background;
  if (const auto snow = ground ? ground->Object().FindBelow<SnowfallController>(Inactive::Include) : nullptr)
    snow->Object().SetActive(IsSnowOn() && TheProfile().IsWinter);
}

void SnowfallController::OnLateUpdate() {
  if (CameraToFollow) Object().SetPosition(CameraToFollow->Position());
}

}  // namespace Ostrel
