/*
 * Sets the developers' options at each start and builds the debug tools on demand. Init puts the
 * release values in place and waits for the game to load; OnGameLoaded in turn waits for the end
 * of the start tutorial, where a new player may get a set cash and level. SetDebugOptions replaces
 * the release values and brings up the HUD.
 */
#include "devtools/debug_controller.h"

#include "app/main_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_util.h"
#include "devtools/console/console_debug.h"
#include "devtools/debug_hud.h"
#include "platform/files/files.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"
#include "telemetry/save_logs_on_exit.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DebugController) {
  BASE(Component);
  // No member of ReleaseOptions is listed: Init resets those at every start, so a value set
  // beforehand would be lost.
  FIELDS(setStartLocation, NewPlayerLevel, NewPlayerCash, NoExpeditionZones, ProductionServerDebug);
  FIELDS(HiddenShopOnly, TestDateTime, CheckMinutesForRestart, ShowAllPromoInAnyLocation, NetworkDebug);
  FIELDS(VerboseLogging, LoadResourceCacheDisabled, LoadResourceAsyncDelayMs, DebugCanvas, LogConsoleObject,
         SaveLogsOnExitPlay, SaveLogsDirectoryPath);
}

void DebugController::Init() {
  if (LogConsoleObject) {
    IsForDevelopers ? LogConsoleObject->SetActive(true) : LogConsoleObject->DestroyNow();
  }
  SetReleaseOptions();
  Vestra::TimeUtils::Init();
  Vestra::MainController::Instance->OnGameLoaded.Add(this, &DebugController::OnGameLoaded);
  if (IsForDevelopers && SaveLogsOnExitPlay) SaveLogsOnQuit();
}

void DebugController::SaveLogsOnQuit() {
  if (FolderExists(SaveLogsDirectoryPath))
    return Object().Add<SaveLogsToDirectoryOnExitPlay>().Init(SaveLogsDirectoryPath);
  LogError("DebugController: SaveLogsToDirectoryOnQuit: your logs wount be saved, directory not exist: {}",
           SaveLogsDirectoryPath);
}

void DebugController::SetReleaseOptions() {
  // Assigns the base part alone, so its members return to their defaults while TestDateTime,
  // Country and the like stay. StartLocation lies outside that part and needs its own line.
  static_cast<ReleaseOptions&>(*this) = {};
  StartLocation = LocationsType::def;
  SetAnalytics(true);
}

void DebugController::SetDebugOptions() {
  static_cast<ReleaseOptions&>(*this) = {};
  AutoExceptionWindow = DebugUtils = ShowDebugHUD = true;
  SetAnalytics(false);
  ShowDebugHud();
}

void DebugController::SetAnalytics(bool value) { Analytics = Ostrel::Analytics::DeveloperOption = value; }

void DebugController::OnDestroy() {
  // DeveloperOption is not part of this object and would keep its value after it.
  SetAnalytics(false);
  SingletonBehaviour::OnDestroy();
}

void DebugController::ShowDebugHud() {
  if (debugHud) return;
  debugHud = ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, "Prefabs/UI/HUD/DebugHUD",
                                                    DebugCanvas.Get());
  debugHud->Find<DebugHUD>()->ConsoleDebug->Init();
}

void DebugController::OpenAccountMenu() {
  if (accountMenu) accountMenu->DestroyNow();
  accountMenu = ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance,
                                                       "Prefabs/Other/AccountMenu", DebugCanvas.Get());
  accountMenu->MoveFirst();
}

void DebugController::SetTextTestActive(bool value) {
  if (value == IsTextTestActive()) return;
  // The Ref is not reset here; IsTextTestActive counts on it turning empty with its object.
  if (!value) return textTestObject->DestroyNow();
  textTestObject = SceneObject::Make("LocalizationTest", DebugCanvas.Get());
  textTestObject->Add<LocalizationTest>();
}

void DebugController::SetPayerType(bool value) {
  // SetPayerType(false) makes the player a non-payer; it does not hand the question back to the
  // store.
  CheckPayerTypeByDebug = true;
  IsPayerByDebug = value;
}

void DebugController::OnGameLoaded() {
  // Init adds this handler at every start, so it removes itself to keep the calls from piling up.
  Vestra::MainController::Instance->OnGameLoaded.Remove(this, &DebugController::OnGameLoaded);
  ClientSettings& settings = TheClientSettings();
  if (DisableSuperBucksConfirmation && settings.SuperBucksConfirmation())
    settings.SetSuperBucksConfirmation(false);
  TheTutorials().StartTutorFinishedObservable().Subscribe(this, &DebugController::OnStartTutorFinished);
}

void DebugController::OnStartTutorFinished() {
  if (!TheProfile().IsNewPlayer) return;
  // The flags are apart from the amounts, so that 0 can be set on purpose.
  if (SetNewPlayerCash) ConsoleDebug::SetCash(NewPlayerCash);
  if (SetNewPlayerLevel) ConsoleDebug::SetLevel(NewPlayerLevel);
}

}  // namespace Ostrel
