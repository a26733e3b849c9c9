#include "app/hide_application_controller.h"

#include <cstdlib>
#include <utility>

#include "app/main_controller.h"
#include "app/start_controller.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HideApplicationController) { BASE(Component); }

namespace {

DateTime ServerNow() { return TheTime().ServerNowUtc(); }

bool IsSameDay(DateTime opened, DateTime now) {
  return now.Day() == opened.Day() && now.Month() == opened.Month();
}

// Hours count as a clock shows them.
bool IsFresh(DateTime opened, DateTime now) {
  return IsSameDay(opened, now) && std::abs(now.Hour() - opened.Hour()) < 2;
}

}  // namespace

void HideApplicationController::Init() {
  openTime = ServerNow();
  lastSign_ = UnscaledGameTime();
  Input::OnPointer().Add(this, &HideApplicationController::OnSignOfPlayer);
}

void HideApplicationController::OnPause(bool paused) {
  if (!paused && openTime && !IsFresh(*openTime, ServerNow())) LoadAnew();
}

// The mouse moves before it presses anything, so no touch is lost.
void HideApplicationController::OnSignOfPlayer() {
  const bool wasAway = UnscaledGameTime() - std::exchange(lastSign_, UnscaledGameTime()) > LeftAlone;
  if (wasAway && openTime && !IsSameDay(*openTime, ServerNow())) LoadAnew();
}

void HideApplicationController::LoadAnew() {
  openTime.reset();
  StartController::Instance->LoadMainScene();
}

}  // namespace Vestra
