#pragma once

#include <optional>

#include "core/results/singletons.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace Ostrel {

ENUM(LocationsType, def, valley, test, sands, bay1, bay2, bay3);

// What must not reach a player, with the values that he plays with.
struct ReleaseOptions {
  bool AutoExceptionWindow = false;    // opens without being asked
  bool ForceSkipDailyCashDay = false;  // for the daily sale every look is a new day
  bool SetNewPlayerLevel = false, SetNewPlayerCash = false;
  bool DisableSuperBucksConfirmation = false;
  bool SkipAllPromo = false;
  bool CheckPayerTypeByDebug = false;  // IsPayerByDebug counts instead of the store
  bool ShowHoleColor = false;          // of the panels around a tutorial's highlight
  // From the loose files on this machine.
  bool LoadDataLocal = false, LoadBundlesLocal = false, LoadExpeditionLocal = false;
  bool DebugUtils = false;  // the account menu opens at the start, and names show their ids
  bool ShowDebugHUD = false;
  bool HideStartWindows = false, HideDailyBonus = false;
  bool SkipTutorial = false, IgnoreBingoTutorial = false;
  bool LogCashMonthCardByCurrentTime = false, LoadAdsFailed = false, CopyPlayerIdToClipboard = false;
  bool Analytics = true;
};

// What developers can set.
class DebugController final : public Vestra::SingletonBehaviour<DebugController>, public ReleaseOptions {
 public:
  static void Describe(platform::Description<DebugController>);

  void Init();  // at every start of the city
  void SetReleaseOptions();
  void SetDebugOptions();
  static inline bool IsForDevelopers = false;  // every start goes on to the debug options
  void SetAnalytics(bool value);

  void ShowDebugHud();
  void OpenAccountMenu();
  platform::Ref<platform::SceneObject> debugHud;
  bool IsTextTestActive() const { return static_cast<bool>(textTestObject); }
  void SetTextTestActive(bool value);

  LocationsType StartLocation = LocationsType::def;
  bool setStartLocation = false;
  int NewPlayerLevel = 0, NewPlayerCash = 0;
  bool NoExpeditionZones = false;  // no clouds over those that are closed
  bool ProductionServerDebug = false;
  bool HiddenShopOnly = false;                     // the shop shows what it hides otherwise, and only that
  std::optional<platform::DateTime> TestDateTime;  // the server plays as if it were then
  bool CheckMinutesForRestart = false, ShowAllPromoInAnyLocation = false, NetworkDebug = false;
  bool VerboseLogging = false, LoadResourceCacheDisabled = false;
  int LoadResourceAsyncDelayMs = 0;
  bool SaveLogsOnExitPlay = false;  // into a folder that is there already
  std::string SaveLogsDirectoryPath;

  bool IsPayerByDebug = false;
  void SetPayerType(bool value);
  std::optional<std::string> Country;  // instead of the device's
  void SetCountry(std::string value) { Country = std::move(value); }

 private:
  void OnDestroy() override;
  void OnGameLoaded();
  void OnStartTutorFinished();
  void SaveLogsOnQuit();

  platform::Ref<platform::SceneObject> DebugCanvas, LogConsoleObject, accountMenu, textTestObject;
};

}  // namespace Ostrel
