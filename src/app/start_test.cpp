#include "app/messages.h"
#include "app/start_controller.h"
#include "app/testing.h"
#include "city/config/languages/localization.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "core/constants/merge_game.h"
#include "core/resources/prefab_config.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/content/content.h"
#include "platform/content/terms.h"
#include "platform/stream/broker.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "scene/scene_game.h"
#include "ui/popups/back_button_controller.h"
#include "ui/popups/base_popup.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

using namespace platform;
using namespace Vestra;
using Ostrel::CityServer;
using Ostrel::NetworkController;

TEST_CASE_FIXTURE(StartedGame, "start: the program arrives in the merge game") {
  Start();
  REQUIRE(Arrives());
  CHECK(Scenes::Active().Name() == SceneName::GameScene);
  CHECK(SceneGame::Exist());
  CHECK(BubbleupNoticeView::Instance);
  const Ref<SceneObject> effect = PrefabConfig::Instance->SpawnPool(PrefabType::Effect_DestroyMergeItem,
                                                                    &LobbyUIController::Instance->Object());
  RunUntil([&] { return !effect->IsActive(); });
  CHECK_FALSE(effect->IsActive());
}

TEST_CASE_FIXTURE(StartedGame, "start: the bar only goes forward, without leaps, and reaches its end") {
  Start();
  float shown = 0, longestStep = 0;
  RunUntil([&] {
    const auto loader = Scenes::Find<Ostrel::LoaderBehaviour>();
    if (!loader) return shown > 0;
    const float value = loader->Object().FindBelow<Slider>()->Value();
    CHECK(value >= shown);
    longestStep = std::max(longestStep, value - std::exchange(shown, value));
    return false;
  });
  CHECK(MainController::Instance->IsGameLoaded);
  CHECK(shown == 1);
  CHECK(longestStep < 0.15f);
}

TEST_CASE_FIXTURE(StartedGame, "start: however often the game begins anew, nothing of the old one stays") {
  const GivenContent german("texts/terms_german.json", R"({"German": {"Dialog_OK": "OK"}})");
  Start();
  REQUIRE(Arrives());
  void (*restart)(StartedGame&) = nullptr;
  SUBCASE("a full restart") {
    restart = [](StartedGame&) {
      Publish(ReloadMain());
      Publish(ReloadMain());  // joins the first
      CHECK(StartController::Instance->IsUnloading());
    };
  }
  SUBCASE("another language") {
    restart = [](StartedGame& game) {
      const bool isEnglish = Ostrel::Localization::CurrentLanguage() == Ostrel::Language::English;
      CHECK(Terms::Language() == (isEnglish ? "English" : "German"));
      UIViewController::ShowView("Language");
      game.Taps(isEnglish ? "Deutsch" : "English");
      game.Taps("OK");
      CHECK(Terms::Language() == (isEnglish ? "German" : "English"));
    };
  }
  SUBCASE("a lost session") {
    restart = [](StartedGame& game) {
      game.servers->cityServer->Plan(LocalCityServer::Mishap::Refusal, 0, Ostrel::NetEnums::ERROR_SESSION);
      CityServer().Ping();
      REQUIRE(game.Sees("Playing elsewhere"));
      game.Taps("Load again");
      game.TakeErrors();
    };
  }
  const auto objectsAtRest = [this] {  // at other moments a question to the server is on its way
    std::size_t least = ObjectsBesidePictures();
    for (int i = 0; i < 5; ++i) {
      Run(0.1f);
      least = std::min(least, ObjectsBesidePictures());
    }
    return least;
  };
  std::size_t objects = 0;
  for (int round = 0; round < 6; ++round) {
    const Ptr<Tie> beyondScenes = Receive<SceneGameInitialized>().Subscribe(Process(), [] {});
    restart(*this);
    REQUIRE(ArrivesAgain());
    CHECK(beyondScenes->IsCut());
    Ostrel::TheMap().ForceClearMap();  // its walkers and cars come and go by chance
    Run(3);
    if (round == 1) objects = objectsAtRest();
  }
  CHECK(objectsAtRest() <= objects + 1);  // a timer may just be running; a leak would add one each round
  CHECK(Scenes::FindAll<MainController>().size() == 1);
}

TEST_CASE_FIXTURE(StartedGame, "start: a restart loses nothing that the player has just done") {
  Start();
  REQUIRE(Arrives());
  const int money = servers->city->Player()["money"].ToInt();
  const auto earn = [] { CityServer().DoMerge(Ostrel::CheatType::money, 1); };
  earn();
  SUBCASE("all wait in the batch") {}
  SUBCASE("one is on its way") {
    servers->cityServer->Plan(LocalCityServer::Mishap::Late, 2);
    NetworkController::Instance->SendCurrentBatch();
  }
  for (int i = 1; i < 30; ++i) earn();
  TheSave().Quest->Completed.Add(1000);
  Publish(ReloadMain());
  REQUIRE(ArrivesAgain());
  CHECK(servers->city->Player()["money"].ToInt() == money + 30);
  CHECK(TheSave().Quest->Completed.Size() == 1);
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
