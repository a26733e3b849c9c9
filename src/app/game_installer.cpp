#include "app/game_installer.h"

#include "app/controller_installer.h"
#include "app/title/game_focus_checker.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/constants/merge_game.h"
#include "core/reactive/disposables.h"
#include "core/resources/atlas_config.h"
#include "core/resources/prefab_config.h"
#include "core/time/time_util.h"
#include "devtools/debug_hud.h"
#include "lobby/map/map_controller.h"
#include "merge/board/mission_game_installer.h"
#include "platform/content/settings.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "savedata/tables/data_load.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/game_messages.h"
#include "ui/title/title_views.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GameInstaller) { BASE(Component); }
DESCRIBE(BoardEditorInstaller) { BASE(Component); }

namespace {

// Where pictures and effects come from. It stays for the scenes that follow.
void InstallConfigurations() {
  if (AtlasConfig::Instance) return;
  New<AtlasConfig>()->InstallBindings(ProcessContainer());
  LoadSettings<PrefabConfig>("Prefabs")->InstallBindings(ProcessContainer());
}

// A game that began on the title, or without the backend, does not say yet whose it is. The next start would
// take it for somebody else's and clear it.
Ptr<UserData> LoadSave() {
  const Ptr<UserData> save = UserProfileSaveController::Load(true);
  const auto player = Ostrel::ProfileController::Instance;
  if (player && !save->UDID) save->UDID = player->MergeUdid;
  return save;
}

}  // namespace

void GameInstaller::InstallBindings(Container& container) {
  InstallConfigurations();
  FollowActivation();
  container.Bind<SceneDisposable>();
  container.Give(LoadSave());
  container.Bind<UserProfileSaveController>().AtOnce();
  container.Bind<UserProfileSaveServerController>();
  container.Bind<GameFocusChecker>();
  ControllerInstaller::Install(container);
  MissionGameInstaller::Install(container);
  Ostrel::DebugHUD::MergeServices = container;
  Publish(ManagerInitialized{"All"});
  InNextFrame(this, [] { ReleaseUnusedPictures(); });  // those of the loading screen
  TimeUtil::IntervalHour().SamplePerFrame().Subscribe(this,
                                                      [] { AnalyticsController::LogEvent_STATE_INFO(0); });
  AnalyticsController::LogEvent_AppLaunched();
}

// The root of the scene is made in it once it is the active one.
void GameInstaller::FollowActivation() {
  const auto isGame = [](const Scene& scene) { return scene.Name() == SceneName::GameScene; };
  Scenes::OnActiveChanged().Add(this, [isGame](Scene& scene) {
    if (isGame(scene)) CheckSceneGame();
  });
  Scenes::OnLoaded().Add(this, [isGame](Scene& scene) {
    if (!isGame(scene)) return;
    if (&Scenes::Active() == &scene) return CheckSceneGame();  // it has taken the place of the title
    Scenes::SetActive(scene);
  });
}

void GameInstaller::CheckSceneGame() {
  if (SceneGame::Exist()) return;
  SceneGame::InstantiateSceneGame();
  SceneGame::Instance()->Init();
  MapController::LayOut(SceneGame::Instance()->Object());
}

void BoardEditorInstaller::InstallBindings(Container&) {
  if (Scenes::Active().Name() != "BoardEditor") return;
  GlobalVars::BoardEditor = true;
  DataLoad::InitFromResources();
}

}  // namespace Vestra
