/*
 * Loads the city in one long coroutine, from the first loading screen to the windows and tutorials
 * that wait for the end. StartGameRoutine runs the stages in order: session, screens, tables,
 * town, then the merge game. The profile that the server sends in the first stage is handed on to
 * the later ones, and a stage that returns nothing or false ends the routine early. Between the
 * steps Tag() names the place reached and gives a frame back. Downloads and animations run
 * alongside, and are awaited only where a later step needs them.
 */
#include "app/hide_application_controller.h"
#include "app/main_controller.h"
#include "app/start_controller.h"
#include "backend/session/nakama_session_api.h"
#include "city/config/bundles/bundle_manager.h"
#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/download/haul_processor.h"
#include "city/config/languages/localization.h"
#include "city/entities/views/view_helper.h"
#include "city/feature_windows/daily_bonus/daily_bonus_window.h"
#include "city/feature_windows/paying/cash_conversion_window.h"
#include "city/feature_windows/system/consent_windows.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/effects/particle_controller.h"
#include "city/hud/messages/message_controller.h"
#include "city/hud/notifications/deep_link_controller.h"
#include "city/hud/notifications/rate_app_controller.h"
#include "city/hud/sprites/sprite_cache.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/map_controller.h"
#include "city/net/network_controller.h"
#include "city/offer_windows/billing_controller.h"
#include "city/offer_windows/purchase_ui_controller.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/quest_manager.h"
#include "city/social/social_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/constants/environment.h"
#include "core/constants/own_servers.h"
#include "core/resources/resources_manager.h"
#include "devtools/debug_controller.h"
#include "platform/device/services.h"
#include "platform/net/reachability.h"
#include "platform/scenes/template.h"
#include "telemetry/ads/show_ad_manager.h"
#include "telemetry/city/analytics.h"
#include "telemetry/kibana_logger.h"
#include "telemetry/logger.h"

// How the city is loaded, and within it the merge game. Each feature has its own step here, and each tag ends
// one.
namespace Vestra {

using namespace platform;
using namespace Ostrel;

namespace {

// Keys for Localization, not the words themselves. The views don't own their text, so they must
// point at literals.
struct Loss {
  std::string_view header, text, button;
};
// The first is told when the city's server reports the loss in the profile, the second when the
// merge game's session does.
constexpr Loss lostCity{"#LOST_CITY_HEADER", "#LOST_CITY_TEXT", "#LOST_CITY_BUTTON"},
    lostFriends{"#LOST_FRIENDS_HEADER", "#LOST_FRIENDS_TEXT", "#LOST_FRIENDS_BUTTON"};

// The next load begins anew what was lost.
void TellOf(const Loss& loss) {
  ErrorScreen::Builder()
      .Image(NetStatus::ConfigsLoadError)
      .Title(Localization::Loc(loss.header))
      .Description(Localization::Loc(loss.text))
      .ReloadButton(Localization::Loc(loss.button))
      .Build();
  // Follows at once, without waiting for the player to press the button.
  UIController::Instance->PingCanvas->UnloadGame();
}

Task<> LogInToNetworks() {
  const Ptr<SocialController> social = TheProfile().SocialController;
  co_await social->OnGameLoad();
  // Asked only after OnGameLoad() has finished.
  if (social->HaveConflict()) co_await social->ResolveConflicts();
}

}  // namespace

// A stage that can't go on has told the player why.
Task<> MainController::StartGameRoutine(std::string platformId) {
  const std::optional<JsonObject> profile = co_await LoadSession(std::move(platformId));
  if (!profile) co_return;
  // A request that is still running, not its result. It is awaited below, once the town is loaded.
  const Ptr<RequestResult<>> animations = co_await LoadScreens();
  if (!co_await LoadTables(*profile)) co_return;
  co_await LoadTown(*profile);
  co_await *animations;
  co_await Tag("m20");

  co_await StoryGameLoad();
  // Known only after the merge game's load. Returning here skips Finish(), so OnGameLoaded isn't
  // raised and the queued windows stay hidden.
  if (NakamaSessionApi::Instance->HasLostPlayers) {
    IsLoading = false;
    co_return TellOf(lostFriends);
  }
  // Both windows must be queued before Finish(), which shows the queue.
  CashConversionWindow::AddToQueueIfDue(*profile);
  if (!DebugController::Instance->HideStartWindows) PrivacyPolicyWindow::AddToQueueIfDue(*profile);
  Finish();
  co_await Tag("m100");
  // Sent one frame after OnGameLoaded, which Finish() raises, so its listeners find the end of
  // loading already dealt with.
  gameFullyLoadedSubject.Send({});
  Logger::Report("MainController.StartGameRoutine: finished");
}

// What the city's server knows of the player, and the files that his device lacks.
Task<std::optional<JsonObject>> MainController::LoadSession(std::string platformId) {
  // Must come first: it puts up the loading screen on which KnowPlayer() then writes the ids.
  BeginLoading(platformId);
  co_await Tag("m1", LoadingPoint::MainController1, 3);
  // Also sets PlatformId, which the session below is opened with.
  if (!KnowPlayer(platformId)) co_return {};
  co_await Tag("m1.1");

  Track(GameLoadEvent::InitSessionStart);
  const auto session =
      NetworkController::Instance->InitSession(PlatformId, DebugController::Instance->TestDateTime);
  const std::optional<JsonObject> profile = co_await *session;
  if (!profile) co_return {};
  // A missing key counts as not lost. The check stands before ads, logs and downloads, so nothing
  // of them starts for a lost city.
  if (profile->GetBool("cityWasLost", false)) {
    IsLoading = false;
    TellOf(lostCity);
    co_return {};
  }
  InitAds();
  co_await Tag("m1.2");
  OpenSession(*profile);
  // The result is the reason of a failure, and empty on success.
  if (const std::optional<std::string> failure = co_await BundleManager::Instance->InitResources()) {
    ErrorDownload(*failure);
    co_return {};
  }
  // Only from here on: a failure of InitResources() itself is told by ErrorDownload(), that of a
  // later bundle by this handler.
  BundleManager::Instance->OnFailDownloadBundle.Add(this, &MainController::OnFailDownloadBundle);
  co_await Tag("m1.3");
  OrderDownloads();
  co_await Tag("m2", LoadingPoint::MainController2, 2);
  co_return profile;
}

// The buildings' animations go on loading until the town stands.
Task<Ptr<RequestResult<>>> MainController::LoadScreens() {
  // Sets the tag alone, without giving a frame back as Tag() does.
  LoaderManager->SetTag("m2.1");
  MapController::Instance->Init();
  co_await Tag("m3");
  co_await ViewHelper::PreparePreloadAnimations();

  UIController::Instance->Init();
  co_await Tag("m10");
  co_return ViewHelper::PreloadAnimations();
}

// The coroutines take their arguments by value, since a reference could dangle once they have been
// suspended. The plain steps further down run through without a wait and can take references.
Task<bool> MainController::LoadTables(JsonObject profile) {
  // The mere presence of disableStartSessionReport counts, even if its value is false. The type
  // needs its namespace because the member has the same name.
  TimeManager = New<Vestra::TimeManager>(DateTime::Now(), profile["serverTime"].ToLong(),
                                         !profile.Contains("disableStartSessionReport"));
  co_await Tag("m10.1");
  Track(GameLoadEvent::LoadDatabaseStart);
  // Started here and awaited after the next tag, so the loading screen gets a frame while the
  // tables load.
  const Ptr<RequestResult<bool>> database = TheDataBase().Init();
  co_await Tag("m10.2");
  const bool hasTables = co_await *database;
  co_await Tag("m10.3");
  if (!hasTables) {
    UIController::Instance->PingCanvas->SetStatus(NetStatus::ConfigsLoadError);
    co_return false;
  }
  Track(GameLoadEvent::LoadDatabaseComplete);
  co_await Tag("m10.7");
  co_await Localization::SyncLanguage();
  Track(GameLoadEvent::LoadLanguageComplete);
  co_await Tag("m11");
  co_return true;
}

Task<> MainController::LoadTown(JsonObject profile) {
  // Has to come before the purchase UI, which is built on this controller.
  BillingController::Instance->Init();
  co_await Tag("m11.1");
  purchaseUiController = New<PurchaseUiController>(*BillingController::Instance);
  co_await Tag("m12");
  // The steps below build on it: the bundles are chosen for this profile, and ShowPlayer() reads
  // the player's number from it.
  co_await TheProfile().Init(profile);
  co_await Tag("m12.05");
  co_await Tag("m12.1");
  co_await BundleSet::PrepareBundlesForProfile(profile);
  Track(GameLoadEvent::LoadResourceComplete);
  co_await Tag("m12.2");
  LogWarning("HelpShiftController.Instance.Init - is not implemented");
  co_await Tag("m13");
  // The merge game's id is left blank, as that game is loaded only after the town.
  ShowPlayer({});
  co_await Tag("m14");
  co_await CityAudioController::Instance->Init();
  co_await Tag("m14.1");
  TooltipController::Instance->Init();
  co_await Tag("m15");
  co_await MapController::Instance->InitialLoadLocation()->Returned();
  // The Hud is the sign that the location stands. Without it the load stops with an error here
  // instead of going on in an empty town.
  if (!UIController::Instance->Hud()) Raise("the first location could not be loaded");
  co_await Tag("m16", LoadingPoint::MainController3, 1);
  co_await Tag("m17");
  MessageController::Instance->Init();
  co_await Tag("m19");
}

// What waits for the end of loading, in its order.
void MainController::Finish() {
  startRoutine = nullptr;
  // The flags are set before the event is raised, so that its listeners already see a loaded game.
  StartController::Instance->IsLoaded = true;
  IsLoading = false;
  IsGameLoaded = true;
  OnGameLoaded.RaiseFenced();
  Track(GameLoadEvent::LoadComplete);
  // Shows what the stages have queued so far; the daily bonus joins the queue only below.
  TheWindows().ShowWindowsInQueue();
  HideApplicationController->Init();
  ParticleController::Instance->Init();
  RateAppController::Instance->Init();
  DeepLinkController::Instance->Init();
  const ProfileController& player = TheProfile();
  TutorialController& tutorials = TheTutorials();
  if (!DebugController::Instance->HideStartWindows) {
    if (player.DailyRoll && !DebugController::Instance->HideDailyBonus)
      DailyBonusWindow::AddWindowToQueue(*player.DailyRoll);
    // Before he knows the town they would only stand in its guide's way.
    if (tutorials.IsFirstStartTutorialFinished() && player.NewsController->AnyUpdateUnread())
      player.NewsController->ShowWindow();
    // Stands inside the condition, so HideStartWindows turns off the tracking too, not just the
    // windows.
    player.LeaderboardsController->StartTracking();
  }
  // Called in either case; the flag is passed on and decides there.
  player.PromotionsController->ShowWindows(DebugController::Instance->HideStartWindows);
  purchaseUiController->StartTracking();
  tutorials.Init();
  player.QuestManager->CheckPotentialUpgrades();
  tutorials.StartFirstStartTutorialIfNotFinished();
  // Must exist before the next two tutorials may start, but is initialised only after them.
  tutorials.InTimeTutorialController = New<InTimeTutorialController>();
  tutorials.StartMainQuestTutorialIfNotFinished();
  tutorials.StartSeaOrderBoardTutorialIfNotFinished();
  tutorials.InTimeTutorialController->Init();
  // The social networks wait for the start tutorial, and the loading doesn't wait for them.
  // Subscription and task are both tied to this controller.
  tutorials.StartTutorFinishedObservable().Subscribe(this, [this] { LogInToNetworks().OwnedBy(this); });
}

// --- The steps

void MainController::BeginLoading(const std::string& platformId) {
  IsLoading = true;
  Analytics::Instance->Init();
  // Track() would be too early: PlatformId is set only in KnowPlayer(), so the id from the caller
  // is sent, with no player number yet.
  Analytics::Instance->MergeTrackForLoad(GameLoadEvent::Initialize, platformId, "");
  constexpr int startEndAndInstallation = 35;
  const Ptr<Telemetry> telemetry = Services::Instance()->telemetry;
  telemetry->SetAutoTrack(startEndAndInstallation);
  // Without a network the start goes on uncalibrated, and the lack is told by a later step.
  if (IsNetworkReachable()) telemetry->CalibrateClock(Settings::Get().timeServer);
  LogWarning("HelpShiftController.Instance.SetPlatformId - is not implemented");
  SpriteCache::DeleteExpiredByTime(SpriteCacheType::Avatars);
  ResourcesManager::Instance->Init();
  LoaderManager->ShowFirstLoadScreen();
}

// False when nobody has ever played here and no id was given.
bool MainController::KnowPlayer(const std::string& platformId) {
  // An empty argument keeps the id of an earlier load: with "" and a stored "a1" the game goes on
  // as "a1", while a given "b2" replaces it.
  if (platformId.empty() && PlatformId.empty()) return false;
  if (!platformId.empty()) PlatformId = platformId;
  if (DebugController::Instance->DebugUtils) KibanaLogger::session.platformId = PlatformId;
  LoaderManager->CurrentLoader->SetPlayerId(PlatformId, "", "");
  const std::string advertisingId = ProfileController::getIDFA();
  LoaderManager->CurrentLoader->SetIDFA(advertisingId.empty() ? "-" : advertisingId);
  LoaderManager->CurrentLoader->SetVersionNumber(GlobalVars::Version());
  return true;
}

void MainController::ShowPlayer(const std::string& mergeId) {
  // Blank on the screen as long as the profile has no number.
  const std::optional<int> id = TheProfile().PlayerId;
  LoaderManager->CurrentLoader->SetPlayerId(PlatformId, id ? std::to_string(*id) : "", mergeId);
}

void MainController::InitAds() {
  platform::Log("[Init Ads] AttEnable: False");
  ShowAdManager->Init();
}

void MainController::OpenSession(const JsonObject& profile) {
  // Without a "player" entry an empty object stands in, so reportLogs falls back to false.
  const JsonObject player = profile.GetObject("player").value_or(JsonObject());
  Track(GameLoadEvent::InitSessionComplete);
  if (IsAnsweredInside(Settings::Get().CityHostUrl)) NetworkController::Instance->SendBatchesEveryFrame();
  // Set before the reports below, which depend on it.
  Logger::ReportingEnabled = player.GetBool("reportLogs", false);
  Logger::Report(Format("MainController.StartGameRoutine: reporting enabled: {}", Logger::ReportingEnabled));
  if (Logger::ReportingEnabled) Logger::Report(TheDevice().system);
  const JsonObject outerSite = profile.GetObject("outerSite").value_or(JsonObject());
  Logger::LogWarning("OuterSite Json: " + outerSite.ToJson());
  OuterSite::Init(outerSite);
  // Its counterpart, LoadResourceComplete, is tracked in LoadTown(), so the span between them also
  // holds the screens, the tables and the profile.
  Track(GameLoadEvent::LoadResourceStart);
}

// They come while the city goes on loading.
void MainController::OrderDownloads() {
  const auto strip = Template::Load("Prefabs/UI/Loaders/HaulProgressUi");
  // The strip is only for show: if its template is missing, the downloads are ordered all the
  // same.
  if (strip) Instantiate(*strip, &UIController::Instance->BundleLoadLayer());
  for (const char* bundle : {"Entity/building.asbd", "Entity/zuv_animations_tractor.asbd"}) {
    // A bundle that the manager doesn't list is passed over without an error.
    if (BundleManager::Instance->FindBundleItem(bundle))
      BundleManager::Instance->PreorderPrepareBundle(bundle);
  }
  HaulProcessor::PreorderPrepareConfig("configs.db");
  // Depends on the language set at this point; SyncLanguage() runs later, in LoadTables().
  HaulProcessor::PreorderPrepareConfig(GetAssetName(Localization::CurrentLanguage()));
  if (Localization::IsChinaDevice) HaulProcessor::PreorderPrepareConfig("ChinaStopList.txt.zip");
}

void MainController::Track(std::string_view step) {
  // The number comes with the session, so events before that carry an empty one.
  const std::optional<int> id = NetworkController::Instance->PlayerId;
  Analytics::Instance->MergeTrackForLoad(step, PlatformId, id ? std::to_string(*id) : "");
}

// The caller has to co_await the result, or no frame passes. The tag stays set until the next one,
// so an error can name the step it happened in.
RowWait MainController::Tag(std::string_view tag) {
  LoaderManager->SetTag(tag);
  return NextFrame();
}

RowWait MainController::Tag(std::string_view tag, LoadingPoint point, float seconds) {
  LoaderManager->SetTag(tag);
  LoaderManager->SetProgress(point, seconds);
  return NextFrame();
}

// --- What ends it

void MainController::ErrorDownload(const std::string& failMessage) {
  IsLoading = false;
  // Puts the last tag in front: a failure of InitResources() reads "m1.2: " and then the reason.
  UIController::Instance->PingCanvas->SetStatus(NetStatus::DownloadError,
                                                LoaderManager->GetTag() + ": " + failMessage);
}

void MainController::OnFailDownloadBundle() {
  // A bundle that fails after loading, or on a network that isn't slow, doesn't stop the game.
  if (!IsLoading || !NetworkController::Instance->IsSlowNetwork()) return;
  // Also keeps the message single: the next failed bundle finds IsLoading off and returns above.
  IsLoading = false;
  UIController::Instance->PingCanvas->SetStatus(NetStatus::Disconnect);
}

}  // namespace Vestra
