#include "devtools/debug_controller.h"

#include "app/main_controller.h"
#include "city/profile/profile_controller.h"
#include "core/time/time_util.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DebugController) {
  BASE(Component);
  FIELDS(setStartLocation, NewPlayerLevel, NewPlayerCash, NoExpeditionZones, ProductionServerDebug);
  FIELDS(HiddenShopOnly, TestDateTime, CheckMinutesForRestart, ShowAllPromoInAnyLocation, NetworkDebug);
  FIELDS(VerboseLogging, LoadResourceCacheDisabled, LoadResourceAsyncDelayMs, DebugCanvas);
}

void DebugController::Init() {
  SetReleaseOptions();
  Vestra::TimeUtils::Init();
  Vestra::MainController::Instance->OnGameLoaded.Add(this, &DebugController::OnGameLoaded);
}

void DebugController::SetReleaseOptions() {
  static_cast<ReleaseOptions&>(*this) = {};
  StartLocation = LocationsType::def;
}

void DebugController::SetDebugOptions() {
  static_cast<ReleaseOptions&>(*this) = {};
  AutoExceptionWindow = DebugUtils = ShowDebugHUD = true;
  Analytics = false;
  // TODO(devtools): ShowDebugHud, OpenAccountMenu and IsTextTestActive, with the views that they make
}

void DebugController::SetPayerType(bool value) {
  CheckPayerTypeByDebug = true;
  IsPayerByDebug = value;
}

void DebugController::OnGameLoaded() {
  Vestra::MainController::Instance->OnGameLoaded.Remove(this, &DebugController::OnGameLoaded);
  ClientSettings& settings = *ProfileController::Instance->ClientSettings;
  if (DisableSuperBucksConfirmation && settings.SuperBucksConfirmation())
    settings.SetSuperBucksConfirmation(false);
  // TODO(devtools): once the first tutorial is over, the cheats give a new player NewPlayerCash,
  // NewPlayerLevel
}

}  // namespace Ostrel
