#include "app/hide_application_controller.h"
#include "app/main_controller.h"
#include "app/start_controller.h"
#include "city/config/localization.h"
#include "city/hud/ui_controller.h"
#include "core/constants/environment.h"
#include "core/resources/resources_manager.h"
#include "telemetry/city/analytics.h"

// How the city is loaded, and within it the merge game. Each feature has its own step here.
namespace Vestra {

using namespace platform;
using Ostrel::Analytics, Ostrel::Localization, Ostrel::LoadingPoint, Ostrel::UIController;
namespace GameLoadEvent = Ostrel::GameLoadEvent;

Task<> MainController::StartGameRoutine(std::string platformId) {
  const auto track = [this](std::string_view step) {
    Analytics::Instance->MergeTrackForLoad(step, PlatformId, "");
  };

  BeginLoading(platformId);
  co_await Tag("m1", LoadingPoint::MainController1, 3);
  if (!KnowPlayer(platformId)) co_return;
  co_await Tag("m1.1");
  co_await Tag("m1.2");
  co_await Tag("m1.3");
  co_await Tag("m2", LoadingPoint::MainController2, 2);
  co_await Tag("m3");
  UIController::Instance->Init();
  co_await Tag("m10");
  TimeManager =
      New<Vestra::TimeManager>(DateTime::Now(), TimeManager::DateTimeToTimestamp(DateTime::Now()), true);
  co_await Tag("m10.1");
  track(GameLoadEvent::LoadDatabaseStart);
  co_await Tag("m10.2");
  co_await Tag("m10.3");
  track(GameLoadEvent::LoadDatabaseComplete);
  co_await Tag("m10.7");
  co_await Localization::SyncLanguage();
  track(GameLoadEvent::LoadLanguageComplete);
  co_await Tag("m11");
  co_await Tag("m16", LoadingPoint::MainController3, 1);
  co_await Tag("m20");
  co_await StoryGameLoad();
  Finish();
  co_await Tag("m100");
  gameFullyLoadedSubject.Send({});
}

RowWait MainController::Tag(std::string_view tag) {
  LoaderManager->SetTag(tag);
  return NextFrame();
}

RowWait MainController::Tag(std::string_view tag, LoadingPoint point, float seconds) {
  LoaderManager->SetTag(tag);
  LoaderManager->SetProgress(point, seconds);
  return NextFrame();
}

void MainController::BeginLoading(const std::string& platformId) {
  IsLoading = true;
  Analytics::Instance->Init();
  Analytics::Instance->MergeTrackForLoad(GameLoadEvent::Initialize, platformId, "");
  WatchErrors();
  Ostrel::ResourcesManager::Instance->Init();
  LoaderManager->ShowFirstLoadScreen();
}

// False when nobody has ever played here and no id was given.
bool MainController::KnowPlayer(const std::string& platformId) {
  if (platformId.empty() && PlatformId.empty()) return false;
  if (!platformId.empty()) PlatformId = platformId;
  LoaderManager->CurrentLoader->SetPlayerId(PlatformId, "", "");
  LoaderManager->CurrentLoader->SetVersionNumber(GlobalVars::Version());
  return true;
}

void MainController::Finish() {
  IgnoreErrors();
  startRoutine = nullptr;
  StartController::Instance->IsLoaded = true;
  IsLoading = false;
  IsGameLoaded = true;
  OnGameLoaded.RaiseFenced();
  Analytics::Instance->MergeTrackForLoad(GameLoadEvent::LoadComplete, PlatformId, "");
  HideApplicationController->Init();
}

}  // namespace Vestra
