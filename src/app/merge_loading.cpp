/*
 * Takes the player from the loading screen into the merge game's scene. StoryGameLoad signs in,
 * loads the tables, lets Login settle which save lies on the device, and only then loads the
 * scene. The scene is held back before its activation until the last checks have passed, so a
 * player who is stopped there does not see the game begin. Failures leave through Raise, while a
 * popup that may not be closed simply keeps the coroutine waiting.
 */
#include "app/main_controller.h"
#include "app/merge_checks.h"
#include "backend/session/nakama_session_api.h"
#include "city/profile/profile_controller.h"
#include "core/constants/merge_game.h"
#include "core/resources/scene_load.h"
#include "core/time/step_timing.h"
#include "platform/content/terms.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/analytics_controller.h"

// How the merge game is loaded, while the loading screen of the city is shown.
namespace Vestra {

using namespace platform;

Task<> MainController::StoryGameLoad() {
  DeltaTimeLogger timing("StartScene");
  MergeChecks::ReportLaunch();
  co_await NextFrame();
  timing.Check("AnalyticsController.ReportProgress(App_Launched)");
  MergeChecks::ReportTitleScreen();
  MergeChecks::ApplyStoredLanguage();
  co_await NextFrame();
  timing.Check("AnalyticsController.ReportProgress(Title_Screen)");
  timing.Check(Format("Localize: {}", Terms::Language()));

  const bool isSignedIn = co_await NakamaSessionApi::Instance->Authenticate();
  timing.Check(Format("NakamaSessionApi.Instance.Authenticate() {}", isSignedIn ? "True" : "False"));
  // The task ends here without an error and without a scene, so its end alone does not mean that
  // the game is loaded.
  if (NakamaSessionApi::Instance->HasLostPlayers) co_return;  // the player hears of it first
  if (isSignedIn) {
    UidController::Instance->SetId(NakamaSessionApi::Instance->Account->id);
    timing.Check("UidController.Instance.SetId()");
  }
  // Without a sign-in this shows the id that UidController already had.
  ShowPlayer(UidController::Instance->Id);
  // A forced update holds the way here, before Login touches either save.
  co_await MergeChecks::VersionCheckAndTable(_update, _userDataDiff);
  co_await NextFrame();
  timing.Check("VersionCheckAndTable");
  if (isSignedIn) co_await Login();  // else the device's save will do
  co_await NextFrame();
  timing.Check("Login");

  // LoadGameScene is called for the argument, so the scene is on its way before the other loading
  // begins.
  const Ptr<SceneOperation> load = co_await MergeChecks::LoadWithScene(LoadGameScene());
  co_await NextFrame();
  timing.Check("LoadGameScene, WaitLoad, AsyncLoadSceneGame, GetMails");
  // Login makes this check too, but it is skipped without a sign-in. Here the device's save is
  // checked in both cases.
  co_await MergeChecks::CheckUserSaveVersion(_update, _userDataDiff);
  co_await NextFrame();
  timing.Check("CheckUserSaveVersion");
  co_await MergeChecks::CheckUserIsBanned(_bannedPopup);
  timing.Check("CheckUserIsBanned");

  load->AllowActivation();
  MergeChecks::ReportLoaded();
  timing.Check("AnalyticsController.ReportProgress(Loading_Resources_Finished)");
  // This wait has to come after AllowActivation, because the scene was handed over with its
  // activation still open.
  co_await Until([&load] { return load->IsDone(); });
  co_await Frames(2);
  if (!SceneGame::Exist()) Raise("the merge game's scene could not be made");
}

// The save to go on with: the device's, the cloud's, or a new one.
Task<> MainController::Login() {
  DeltaTimeLogger timing("Login");
  co_await NextFrame();
  AnalyticsController::LogAdjustEvent("t4wqeb");
  timing.Check("LogAdjustEvent()");
  const auto loaded = co_await MergeChecks::LoadCloudSave(_update, _userDataDiff);
  // A failed download is not the same as an empty cloud. If it passed for one, a player with a
  // save there could be given a new one below; an empty cloud comes with downloaded set and a null
  // save.
  if (!loaded.downloaded) Raise("[MainController] LoadUserData");
  const Ptr<UserData> cloud = loaded.save;

  const std::string& player = Ostrel::TheProfile().MergeUdid;
  // The device's save is read only now, after LoadCloudSave has made sure that its version is not
  // too new.
  Ptr<UserData> device =
      UserProfileSaveController::ExistSaveData() ? UserProfileSaveController::Load(false) : nullptr;
  if (device && device->UDID != player) {  // somebody else has played on this device
    // The stranger's save is put aside before anything is written over it. From here on the device
    // counts as having none, so the cloud's or a new one is taken.
    UserProfileSaveController::PutSaveAside();
    device = nullptr;
  }

  // KeepLatest does its own writing, so its result is not needed. If only the device has a save,
  // no branch runs and that save stays as it is.
  if (device && cloud) {
    timing.Check("UserProfileSaveController.Load()");
    co_await MergeChecks::KeepLatest(device, cloud, _userDataDiff);
  } else if (cloud) {
    UserProfileSaveController::Save(*cloud, false);
  } else if (!device) {
    const Ptr<UserData> fresh = UserProfileSaveController::InitUserData();
    // The save has to carry this player's id, or the check above would put it aside as somebody
    // else's at the next start.
    fresh->UDID = player;
    UserProfileSaveController::Save(*fresh, false);
  }
}

// All but its activation.
Task<Ptr<SceneOperation>> MainController::LoadGameScene() {
  DeltaTimeLogger timing("LoadGameScene");
  const Ptr<SceneOperation> load =
      co_await SceneLoad::LoadSceneAdditiveAsync(std::string(SceneName::GameScene));
  timing.Check("SceneLoad.LoadSceneAdditiveAsync(SceneName.GameScene)");
  co_return load;
}

}  // namespace Vestra
