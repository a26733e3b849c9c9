#include "app/messages.h"
#include "app/start_controller.h"
#include "app/testing.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/net/net_response.h"
#include "core/constants/merge_game.h"
#include "core/resources/prefab_config.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/net/reachability.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_profile_save_controller.h"
#include "scene/scene_game.h"
#include "ui/popups/back_button_controller.h"
#include "ui/popups/base_popup.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

using namespace platform;
using namespace Vestra;
namespace NetEnums = Ostrel::NetEnums;
using Mishap = LocalCityServer::Mishap;

TEST_CASE_FIXTURE(StartedGame, "start: the program arrives in the merge game, and again after each restart") {
  Start();
  REQUIRE(Arrives());
  CHECK(Scenes::Active().Name() == SceneName::GameScene);
  CHECK(SceneGame::Exist());
  CHECK(BubbleupNoticeView::Instance);
  const Ref<SceneObject> effect = PrefabConfig::Instance->SpawnPool(PrefabType::Effect_DestroyMergeItem,
                                                                    &LobbyUIController::Instance->Object());
  RunUntil([&] { return !effect->IsActive(); });
  CHECK_FALSE(effect->IsActive());
  std::size_t objects = 0;
  for (int restart = 0; restart < 4; ++restart) {
    Publish(ReloadMain());
    Publish(ReloadMain());  // joins the first
    CHECK(StartController::Instance->IsUnloading());
    RunUntil([] { return !StartController::Instance->IsUnloading(); });
    REQUIRE(Arrives());
    Run(0.5f);
    if (restart == 1) objects = LivingObjects();
  }
  CHECK(LivingObjects() <= objects);
  CHECK(Scenes::FindAll<MainController>().size() == 1);
}

TEST_CASE_FIXTURE(StartedGame, "start: popups cover the lobby, and the back key uncovers it") {
  Start();
  REQUIRE(Arrives());
  Run(0.5f);
  const auto settings = UIViewController::ShowView<BasePopup>("Settings");
  REQUIRE(settings);
  CHECK(LobbyUIController::Instance->GetCount() == 1);
  UIViewController::ShowView("Language");
  CHECK(UIViewController::Instance->GetStackCount() == 2);
  Publish(ViewButtonMessage{"Back"});
  CHECK(settings->IsShown());
  Publish(ViewButtonMessage{"Back"});
  CHECK_FALSE(BackButtonController::Instance->PopLastByBackButton());
  CHECK(LobbyUIController::Instance->GetCount() == 0);

  ScreenController::Instance->Transition(ScreenState::MissionGame);
  Run(2);
  CHECK(ScreenController::Instance->ScreenState().Get() == ScreenState::MissionGame);
  CHECK_FALSE(SceneGame::Instance()->Object().IsActive());
  CHECK(Scenes::FindObject("TopHud")->FindChild("Bar/Parts/Coin")->IsActive());
  Publish(ViewButtonMessage{"Back"});
  Run(2);
  CHECK(SceneGame::Instance()->Object().IsActive());
}

TEST_CASE("start: a server that refuses the player tells him why") {
  const std::pair<int, const char*> refusals[] = {{NetEnums::ERROR_BANNED, "Your city is closed"},
                                                  {NetEnums::ERROR_SESSION, "Playing elsewhere"},
                                                  {99, "Under repair"}};
  for (const auto& [code, title] : refusals) {
    CAPTURE(title);
    StartedGame game;
    for (int i = 0; i < 4; ++i) game.servers->cityServer->Plan(Mishap::Refusal, 0, code);
    game.Start();
    const auto screen = game.WaitForErrorScreen();
    REQUIRE(screen);
    CHECK(game.TitleOf(*screen) == title);
    game.Run(0.2f);
    CHECK_FALSE(Scenes::IsLoaded(StartController::MAIN_SCENE));
    game.TakeErrors();
  }
}

TEST_CASE_FIXTURE(StartedGame, "start: without a network the player can try again") {
  SetNetworkReachable(false);
  Start();
  const auto screen = WaitForErrorScreen();
  REQUIRE(screen);
  SetNetworkReachable(true);
  screen->Object().FindChild("Panel/Reload")->Find<Button>()->Click();
  CHECK(Arrives());
  TakeErrors();
}

TEST_CASE_FIXTURE(StartedGame,
                  "start: a save of a newer version is left alone, and the player is sent to the store") {
  const JsonObject save{{"UDID", servers->city->Player()["merge_udid"]}, {"DataVersion", 26}};
  UserProfileSaveController::Save(save.ToJson(), true);
  Start();
  const auto update = [] { return UIView::FindVisible("Update"); };
  REQUIRE(RunUntil(update));
  Run(3);
  CHECK_FALSE(Scenes::IsLoaded(SceneName::GameScene));
  CHECK(UserProfileSaveController::GetSaveUserDataVersion() == 26);
}
