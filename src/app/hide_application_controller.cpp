#include "app/hide_application_controller.h"

#include <cstdlib>

#include "app/main_controller.h"
#include "app/start_controller.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HideApplicationController) { BASE(Component); }

namespace {

DateTime ServerNow() { return TheTime().ServerNowUtc(); }

// Hours count as a clock shows them.
bool IsFresh(DateTime opened, DateTime now) {
  return now.Day() == opened.Day() && now.Month() == opened.Month() &&
         std::abs(now.Hour() - opened.Hour()) < 2;
}

}  // namespace

void HideApplicationController::Init() { openTime = ServerNow(); }

void HideApplicationController::OnPause(bool paused) {
  if (paused || !openTime || IsFresh(*openTime, ServerNow())) return;
  openTime.reset();
  StartController::Instance->LoadMainScene();
}

}  // namespace Vestra
