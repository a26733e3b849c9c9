#pragma once

#include "city/map/input/input_manager_middle_man.h"
#include "city/windows/loading/loader_manager.h"
#include "core/behaviours/game_load.h"
#include "core/results/request_result.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "telemetry/ads/advertising_manager.h"
#include "telemetry/crash_controller.h"

namespace Ostrel {
class PurchaseUiController;
class ShowAdManager;
}  // namespace Ostrel

namespace Vestra {

class BannedTitlePopup;
class HideApplicationController;
class UpdateTitlePopup;
class UserProfileSelectPopup;

// The root of the main scene: what lives as long as one load of it. It loads both games.
class MainController final : public GameLoad {
 public:
  static void Describe(platform::Description<MainController>);
  static inline platform::Ref<MainController> Instance;

  // Without an id it is the player of before the restart. While a game is being loaded nothing happens.
  void StartGame(std::string platformId);
  void Dispose();  // before the scene goes
  // "name=value&name=value", from whoever starts the program.
  void LaunchedWithCustomParams(std::string_view options);

  const platform::Ptr<Ostrel::LoaderManager> LoaderManager = platform::New<Ostrel::LoaderManager>();
  const platform::Ptr<Ostrel::InputManagerMiddleMan> InputManager =
      platform::New<Ostrel::InputManagerMiddleMan>();

  const platform::Ptr<Ostrel::AdvertisingManager> AdvertisingManager =
      platform::New<Ostrel::AdvertisingManager>();
  platform::Ptr<Ostrel::ShowAdManager> ShowAdManager;

  bool IsAllTutorialCompleted() const { return allTutorialCompleted; }
  void SetAllTutorialCompleted(bool value);

 private:
  void OnWake() override;
  void OnStart() override;
  void Advance();

  // --- The city, in city_loading.cpp

  platform::Task<> StartGameRoutine(std::string platformId);
  platform::Task<std::optional<platform::JsonObject>> LoadSession(std::string platformId);
  platform::Task<platform::Ptr<RequestResult<>>> LoadScreens();
  platform::Task<bool> LoadTables(platform::JsonObject profile);
  platform::Task<> LoadTown(platform::JsonObject profile);
  platform::RowWait Tag(std::string_view tag);  // a step has been done: the next one has a frame of its own
  platform::RowWait Tag(std::string_view tag, Ostrel::LoadingPoint point, float seconds);
  void BeginLoading(const std::string& platformId);
  bool KnowPlayer(const std::string& platformId);
  void ShowPlayer(const std::string& mergeId);  // on the loading screen
  void InitAds();
  void OpenSession(const platform::JsonObject& profile);
  void OrderDownloads();
  void Finish();
  void Track(std::string_view step);
  void ErrorDownload(const std::string& failMessage);
  void OnFailDownloadBundle();

  // --- The merge game, in merge_loading.cpp

  platform::Task<> StoryGameLoad();
  platform::Task<> Login();
  platform::Task<platform::Ptr<platform::SceneOperation>> LoadGameScene();

  platform::Ref<Vestra::HideApplicationController> HideApplicationController;
  platform::Ref<UpdateTitlePopup> _update;
  platform::Ref<BannedTitlePopup> _bannedPopup;
  platform::Ref<UserProfileSelectPopup> _userDataDiff;
  platform::Ptr<platform::Job> startRoutine;
  platform::Ptr<Ostrel::CrashController> crashController;
  platform::Ptr<Ostrel::PurchaseUiController> purchaseUiController;
  bool allTutorialCompleted = false;
  bool disposed = false;
};

}  // namespace Vestra
