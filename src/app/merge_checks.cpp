/*
 * Holds the steps on the way into the merge game, as coroutines that the caller awaits one after
 * the other. They report progress, set the language, load the tables, settle which save goes on
 * and start the loading of the scene. A step that has to stop the player gives no error back: it
 * shows a popup and then waits for something that does not come, so nothing behind it runs.
 * LoadCloudSave and KeepLatest both tell the storage through GoOnFrom which cloud save was last
 * seen.
 */
#include "app/merge_checks.h"

#include "backend/api/country_code_utils.h"
#include "backend/api/mail_packets.h"
#include "backend/api/net_work_controller.h"
#include "backend/api/version_packets.h"
#include "backend/mail/mail_box_controller.h"
#include "backend/session/nakama_session_api.h"
#include "city/config/languages/language.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/time/step_timing.h"
#include "platform/content/terms.h"
#include "platform/files/key_value_file.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/tables/data_load.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/title/develop_account.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::FirstProgress, AnalyticsController::FirstProgress_V2;

namespace {

// The condition stays false, so whoever awaits this is held here and the code behind the await is
// not reached.
Task<> WaitForGood() {
  co_await Until([] { return false; });
}

// In place of the choice between saves. It ends when the player puts the update off, so a forced one never.
Task<> ShowUpdate(Ref<UpdateTitlePopup> update, Ref<UserProfileSelectPopup> userDataDiff,
                  bool isForceUpdate) {
  // The popup with the two saves may be missing, but the update popup is used unchecked and has to
  // be there.
  if (userDataDiff) userDataDiff->Hide();
  update->Show(isForceUpdate);
  if (isForceUpdate) co_await WaitForGood();
  // Only a hidden value of true ends the wait. Without the filter, a false that arrives while the
  // popup is open would let the player through.
  co_await NextOf(update->IsHiden().Values().Filter([](bool hidden) { return hidden; }));
}

Task<> GetMails() {
  const GetMailsRequest question;
  MailBoxController::SetMailList(co_await NetWorkController::AsyncPost<GetMailsResponse>(question));
}

void MoveHere(UserData& save) { UserProfileAssistant::MoveToCity(save, Ostrel::TheProfile().MergeUdid); }

}  // namespace

void MergeChecks::ReportLaunch() {
  AnalyticsController::ReportProgress(FirstProgress::App_Launched);
  AnalyticsController::ReportProgressV2(FirstProgress_V2::App_Launched);
  AnalyticsController::LogAppEvent_Ea_FirstLaunch();
}

void MergeChecks::ReportTitleScreen() { AnalyticsController::ReportProgress(FirstProgress::Title_Screen); }

void MergeChecks::ReportLoaded() {
  AnalyticsController::ReportProgress(FirstProgress::Loading_Resources_Finished);
  AnalyticsController::ReportProgressV2(FirstProgress_V2::Loading_Resources_Finished);
}

void MergeChecks::ApplyStoredLanguage() {
  // An empty text counts as no choice. Then the device's language is first translated into one
  // that the merge game has.
  const std::string language = Preferences().GetText("Localize");
  Terms::SetLanguage(!language.empty() ? language : Ostrel::GetMergeLanguage(Ostrel::GetDeviceLanguage()));
}

Task<Ptr<UserData>> MergeChecks::KeepLatest(Ptr<UserData> device, Ptr<UserData> cloud,
                                            Ref<UserProfileSelectPopup> userDataDiff) {
  // With this switch on nothing is compared or written, and the caller gets null.
  if (DevelopAccount::UnloadServerData) co_return nullptr;
  // Either save may win outright. When isDecided is false the player is asked, and for that both
  // saves have to exist, because both are dereferenced below.
  auto [latest, isDecided] = UserProfileAssistant::LatestComparison(device, cloud);
  if (!isDecided) {
    latest = co_await userDataDiff->Show(device, cloud);
    // He may have gone on elsewhere while the question lay open.
    const auto present = co_await NakamaStorageApi::Instance->LoadUserData();
    if (present.save && NakamaStorageApi::Instance->GoOnFrom(present)) {
      MoveHere(*present.save);
      // The answer stands only if the player took the cloud's save and the one that lies there now
      // still holds the visits of the one he was shown. If he was shown visits A and B and the
      // cloud now has A, B and C, the present save simply takes its place. In every other case,
      // also when he chose the device's, the comparison starts again with the present save.
      const bool isChosen = latest == cloud && present.save->Visits->Hold(*cloud->Visits);
      if (!isChosen) co_return co_await KeepLatest(device, present.save, userDataDiff);
      latest = cloud = present.save;
    }
    latest->Visits->Replace(*(latest == device ? cloud : device)->Visits);
  }
  // The saves are told apart by pointer, not by content. With just one save given, the other is
  // null and there are no purchases to take over.
  const Ptr<UserData>& other = latest == device ? cloud : device;
  if (other) UserProfileAssistant::TakeOverPurchases(*latest, *other, isDecided);
  // What this device's city has not booked yet is due there, whichever copy goes on.
  if (device) latest->RewardHistory->Purse = device->RewardHistory->Purse;
  // A device save that wins without a question is not written here. After a question the winner is
  // written even if it is the device's, since its Visits were changed above.
  if (latest != device || !isDecided) UserProfileSaveController::Save(*latest, false);
  co_return latest;
}

Task<> MergeChecks::VersionCheckAndTable(Ref<UpdateTitlePopup> update,
                                         Ref<UserProfileSelectPopup> userDataDiff) {
  DeltaTimeLogger timing("VersionCheckAndTable");
  co_await NextFrame();
  const std::string country = co_await CountryCodeUtils::AsyncCountryCodeUtils();
  timing.Check("CountryCodeUtils.AsyncCountryCodeUtils()");
  const VersionRequest question(country);
  const auto version = co_await NetWorkController::AsyncPost<VersionResponse>(question);
  timing.Check("NetWorkController.AsyncPost<VersionResponse>()");
  // Without a result there is no version to compare, so the tables are loaded without a version
  // name and no update is offered.
  if (!version.result()) {
    co_await DataLoad::InitFromWeb({});
    timing.Check("await InitTable(null)");
    co_return;
  }
  // The tables come before the update popup, so a player who puts the update off goes on with
  // tables that are ready.
  co_await DataLoad::InitFromWeb(std::to_string(version.specVersion));
  timing.Check("await InitTable(tableFilename)");
  timing.Check("Complete");

  using enum VersionResponse::VersionCheckResult;
  const auto result = version.GetVersionCheckResult(GlobalVars::VersionNumber());
  // None passes straight on and ForceUpdate holds the player for good. Any other result shows a
  // popup that he can put off.
  if (result != None) co_await ShowUpdate(update, userDataDiff, result == ForceUpdate);
}

Task<> MergeChecks::CheckUserSaveVersion(Ref<UpdateTitlePopup> update,
                                         Ref<UserProfileSelectPopup> userDataDiff) {
  // An equal version passes: if 5 is the compatible one, a save of version 5 goes on and one of
  // version 6 stops here.
  if (UserProfileSaveController::GetSaveUserDataVersion() <= UserData::CompatibleDataVersion) co_return;
  co_await ShowUpdate(update, userDataDiff, true);
}

Task<NakamaStorageApi::Loaded> MergeChecks::LoadCloudSave(Ref<UpdateTitlePopup> update,
                                                          Ref<UserProfileSelectPopup> userDataDiff) {
  co_await CheckUserSaveVersion(update, userDataDiff);
  const auto cloud = co_await NakamaStorageApi::Instance->LoadUserData();
  if (cloud.isTooNew) co_await ShowUpdate(update, userDataDiff, true);
  // This is called even if the cloud holds no save. The answer is not needed here, as there is no
  // choice yet that it could overturn.
  NakamaStorageApi::Instance->GoOnFrom(cloud);
  if (cloud.save) MoveHere(*cloud.save);
  co_return cloud;
}

Task<> MergeChecks::CheckUserIsBanned(Ref<BannedTitlePopup> bannedPopup) {
  if (!NakamaSessionApi::Instance->IsBanned()) co_return;
  bannedPopup->Show();
  co_await WaitForGood();
}

Task<Ptr<SceneOperation>> MergeChecks::LoadWithScene(Task<Ptr<SceneOperation>> scene) {
  constexpr float MinLoadDuration = 1;  // seconds
  // Both tasks are made before the first await, so they run beside the scene and the minimum time.
  // The awaits below only collect them, and the whole lasts as long as its slowest part: with
  // parts of 0.4, 0.7 and 2 seconds it takes 2, and if all are quicker than 1 second it still
  // takes 1.
  Task<> root = SceneGame::AsyncLoadSceneGame();
  Task<> mails = GetMails();
  co_await Seconds(MinLoadDuration);
  co_await root;
  co_await mails;
  co_return co_await scene;
}

}  // namespace Vestra
