#include "app/title/start_scene.h"

#include "app/downloads/addressable_controller.h"
#include "app/merge_checks.h"
#include "backend/logins/login_platform_controller.h"
#include "backend/session/nakama_session_api.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "core/constants/environment.h"
#include "core/constants/merge_game.h"
#include "core/resources/i2_loader.h"
#include "core/resources/scene_load.h"
#include "core/time/step_timing.h"
#include "platform/content/terms.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/scenes/application.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/settings_local.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/lobby_events.h"

namespace Vestra {

using namespace platform;

DESCRIBE(StartScene) {
  BASE(Component);
  FIELDS(_update, _userDataDiff, _applePermission, _downloadAssets, _loading, _bannedPopup);
}

void StartScene::OnStart() { ProcessOrTell().OwnedBy(this); }

// A title that goes no further offers to begin the whole game anew.
Task<> StartScene::ProcessOrTell() {
  std::string error;
  try {
    co_await Process();
    co_return;
  } catch (...) {
    LogCurrentError(LogKind::Error);
    error = CurrentErrorText();
  }
  const auto city = Ostrel::UIController::Instance;
  if (city) city->PingCanvas->SetStatus(Ostrel::NetStatus::ClientExceptionOnInit, error);
}

void StartScene::QuitGame() {
  SaveFile(Defines::OBSCURED_SAVE_FILE).Flush();
  Application::Quit();
}

Task<> StartScene::ShowStep(float progress) {
  _loading->OnDownloadProgress(progress);
  co_await NextFrame();
}

Task<> StartScene::Process() {
  DeltaTimeLogger timing("StartScene");
  _loading->OnDownloadProgress(0);
  MergeChecks::ReportLaunch();
  co_await NextFrame();
  timing.Check("AnalyticsController.ReportProgress(App_Launched)");
  _loading->OnDownloadProgress(0.05f);
  MergeChecks::ReportTitleScreen();
  MergeChecks::ApplyStoredLanguage();
  co_await NextFrame();
  timing.Check("AnalyticsController.ReportProgress(Title_Screen)");
  timing.Check(Format("Localize: {}", Terms::Language()));
  co_await ShowStep(0.3f);

  const bool isSignedIn = co_await NakamaSessionApi::Instance->Authenticate();
  timing.Check(Format("NakamaSessionApi.Instance.Authenticate() {}", isSignedIn ? "True" : "False"));
  if (isSignedIn) {
    UidController::Instance->SetId(NakamaSessionApi::Instance->Account->id);
    timing.Check("UidController.Instance.SetId()");
  }
  co_await MergeChecks::VersionCheckAndTable(_update, _userDataDiff);
  co_await NextFrame();
  timing.Check("VersionCheckAndTable");
  co_await ShowStep(0.7f);
  if (isSignedIn) {
    co_await Login();
    timing.Check("Login");
  }
  co_await NextFrame();
  co_await ShowStep(0.8f);

  const Ptr<SceneOperation> game = co_await MergeChecks::LoadWithScene(LoadGameScene());
  co_await NextFrame();
  timing.Check("LoadGameScene, WaitLoad, AsyncLoadSceneGame, GetMails");
  co_await ShowStep(0.9f);
  co_await MergeChecks::CheckUserSaveVersion(_update, _userDataDiff);
  co_await NextFrame();
  timing.Check("CheckUserSaveVersion");
  co_await MergeChecks::CheckUserIsBanned(_bannedPopup);
  timing.Check("CheckUserIsBanned");
  co_await _applePermission->CheckAndShow();
  timing.Check("_applePermission.CheckAndShow");
  const bool hasAssets = co_await DownloadAssets();
  timing.Check(Format("AddressableController.Instance.DownloadResourcesOnStartScene / success: {}",
                      hasAssets ? "True" : "False"));
  if (!hasAssets) {
    co_await _downloadAssets->WaitForComplete();
    timing.Check("_downloadAssets.WaitForComplete");
  }

  _loading->OnDownloadComplete();
  timing.Check("Complete");
  game->AllowActivation();
  MergeChecks::ReportLoaded();
  timing.Check("AnalyticsController.ReportProgress(Loading_Resources_Finished)");
  co_await NextFrame();
}

// --- The save

Task<> StartScene::Login() {
  DeltaTimeLogger timing("Login");
  co_await NextFrame();
  AnalyticsController::LogAdjustEvent("t4wqeb");
  timing.Check("LogAdjustEvent()");
  const Ptr<UserData> cloud = (co_await MergeChecks::LoadCloudSave(_update, _userDataDiff)).save;
  if (!cloud) co_return;

  if (!UserProfileSaveController::ExistSaveData()) {
    const Ptr<UserData> fresh = UserProfileSaveController::InitUserData();
    timing.Check("InitUserData()");
    co_await UserDataDiff(fresh, cloud, true);
    timing.Check("UserDataDiff()");
    co_return;
  }
  const Ptr<UserData> device = UserProfileSaveController::Load(false);
  timing.Check("UserProfileSaveController.Load()");
  _userData = co_await MergeChecks::KeepLatest(device, cloud, _userDataDiff);
}

// The player decides, in the language of the save that he knows.
Task<> StartScene::UserDataDiff(Ptr<UserData> localData, Ptr<UserData> serverData, bool initData) {
  if (_update->IsOpen()) co_return;
  const std::string language = (initData ? serverData : localData)->Settings->SelectedLanguage;
  if (!language.empty()) {
    Terms::SetLanguage(language);
    Preferences().Set("Localize", language);
  }
  I2Loader::LoadAsync(std::string(Terms::Language())).OwnedBy(this);

  if (initData) {
    _userData = co_await _userDataDiff->ShowFirst(localData, serverData);
  } else {
    _userData = co_await _userDataDiff->Show(localData, serverData);
  }
  UserProfileAssistant::TakeOverPurchases(*_userData, *(_userData == localData ? serverData : localData),
                                          false);
  UserProfileSaveController::Save(*_userData, false);
  AnalyticsController::LogEvent_ProfileSave_SelectProfile(TheLogins().CurrentPlarformType(),
                                                          _userData == localData);
}

// --- The game

Task<Ptr<SceneOperation>> StartScene::LoadGameScene() {
  DeltaTimeLogger timing("LoadGameScene");
  const Ptr<SceneOperation> load = co_await SceneLoad::LoadSceneAsync(std::string(SceneName::GameScene));
  timing.Check("SceneLoad.LoadSceneAsync(SceneName.GameScene)");
  co_return load;
}

// The last tenth of the bar.
Task<bool> StartScene::DownloadAssets() {
  return AddressableController::Instance->DownloadResourcesOnStartScene(
      _userData, {}, {this, [this](float share) { _loading->OnDownloadProgress(0.9f + 0.1f * share); }});
}

}  // namespace Vestra
