#include <set>

#include "merge/board/board_messages.h"
#include "platform/device/services.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/pingmu_guodu.h"
#include "ui/screens/top_hud_controller.h"
#include "ui/sound/game_sound_controller.h"
#include "ui/testing.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Screens : PopupStage {
  Screens() {
    container->Bind<UserData>();
    container->Bind<GameSoundController>();
    container->Bind<ScreenController>();
    container->Give(*Place("Transition").Find<pingmu_guodu>());
    screens = container->Resolve<ScreenController>();
    Frame();
  }
  SceneObject& Place(std::string_view name) { return container->Instantiate(*Template::Load(name)); }

  GivenContent transition{"templates/Transition.json", R"({"RectTransform": {}, "Canvas": {},
      "Vestra::pingmu_guodu": {"animation": "Disc"}, "/Disc": {"Animator": {"controller": "transition"}}})"};
  const Ptr<Services> services = New<Services>();
  Ref<ScreenController> screens;
};

// The counters would need the whole game behind them.
Ptr<Template> TopHudWithoutCounters() {
  const std::set<std::string> counters = {"Vestra::LevelExpProgressBar",
                                          "Vestra::LevelText",
                                          "Vestra::EnergyText",
                                          "Vestra::TextGold",
                                          "Vestra::JewelText",
                                          "Vestra::EnergyChargeTimeText",
                                          "Vestra::EnergyBoosterView",
                                          "Vestra::TopHudEnergyBoosterView",
                                          "Vestra::Recthuoli_wuqiong",
                                          "Vestra::FreeEnergyRedBadget",
                                          "Vestra::ShopButton",
                                          "Vestra::BuyEnergyButton",
                                          "Vestra::ObjectShopTutorialOnOff"};
  const auto hud = New<Template>("TopHud", CopyTree(Template::Load("Merge/TopHud")->Root()));
  for (const Ref<Component>& part : hud->Root().FindAllBelow<Component>(Inactive::Include)) {
    if (counters.contains(ClassNameOf(*part))) part->DestroyNow();
  }
  return hud;
}

// So would most buttons of the lobby.
Ptr<Template> LobbyHudWithoutFeatures() {
  const auto hud = New<Template>("LobbyHud", CopyTree(Template::Load("Merge/LobbyHud")->Root()));
  for (const Ref<LobbyHUDButton>& button : hud->Root().FindAllBelow<LobbyHUDButton>(Inactive::Include)) {
    const std::string& name = button->Object().Name();
    if (name != "Settings" && name != "Download") button->Object().DestroyNow();
  }
  for (const Ref<Component>& part : hud->Root().FindAllBelow<Component>(Inactive::Include)) {
    if (ClassNameOf(*part) == "Vestra::ObjectShopTutorialOnOff") part->DestroyNow();
  }
  return hud;
}

}  // namespace

TEST_CASE_FIXTURE(Screens, "transition: first the objects change, then the caller acts, then the state") {
  std::string told;
  Receive<ClearLobby>().Subscribe(container, [&] { told += "clear "; });
  Receive<EnterScreen>().Subscribe(container, [&] { told += "enter "; });
  screens->ScreenState().Subscribe(container, [&](ScreenState now) { told += Format("{} ", NameOf(now)); });
  const Callback<> action(container, [&] { told += "action "; });
  screens->Transition(ScreenState::Lobby, action);
  CHECK(std::exchange(told, {}) == "Lobby action ");

  const auto cover = pingmu_guodu::Instance->Object().Find<Canvas>();
  screens->Transition(ScreenState::MissionGame, action);
  Task<> arrival = screens->WaitUntilScreen(ScreenState::MissionGame);
  Run(0.9f);
  CHECK((told.empty() && cover->IsEnabled() && !arrival.IsDone()));
  Run(0.9f);
  CHECK(told == "clear enter action MissionGame ");
  CHECK((!cover->IsEnabled() && arrival.IsDone()));
}

TEST_CASE_FIXTURE(Screens, "top HUD: the newest key counts, and the lobby has no bar") {
  const SceneObject& parts = *container->Instantiate(*TopHudWithoutCounters()).FindChild("Bar/Parts");
  TopHudController& hud = *TopHudController::Instance;
  const auto shown = [&] {
    Run(1);
    std::string names;
    for (const Ptr<SceneObject>& part : parts.Children()) names += part->IsActive() ? part->Name() + " " : "";
    return names;
  };
  hud.Push("A", TopUIType::Coin);
  CHECK(shown() == "");
  hud.Pop("A");
  screens->Transition(ScreenState::MissionGame);
  Run(1);
  CHECK(shown() == "Level Energy Coin Jewel Shop ");

  hud.Push("A", TopUIType::Coin);
  hud.Push("B", TopUIType::Energy | TopUIType::Jewel);
  hud.Push("A", TopUIType::Level);  // keeps its place
  hud.Pop("never pushed");
  CHECK(shown() == "Level ");
  hud.Pop("A");
  CHECK(shown() == "Energy Jewel ");
  CHECK(parts.FindChild("Jewel/Text")->IsActive());
  hud.Pop("B");
  CHECK(shown() == "Level Energy Coin Jewel Shop ");
}

TEST_CASE_FIXTURE(Screens, "lobby HUD: the buttons leave for popups, and come back to their places") {
  const SceneObject& settings =
      *container->Instantiate(*LobbyHudWithoutFeatures()).FindChild("Buttons/Lower/Left/Settings");
  Run(0.1f);
  const Vector3 place = settings.Position();
  Open("A");
  Task<> free = LobbyUIController::Instance->WaitUntilShow();
  Run(0.15f);
  CHECK(settings.Position().x > place.x + 100);
  Run(0.5f);
  views->PopLastByBackButton();
  CHECK(free.IsDone());
  Run(0.1f);
  Open("B");  // before they are back
  Run(0.5f);
  CHECK_FALSE(settings.IsActive());
  views->PopLastByBackButton();
  Run(0.3f);
  CHECK(settings.Position() == place);
  CHECK(settings.FindChild("Icon")->IsActive());
}

TEST_CASE_FIXTURE(Screens, "lobby HUD: a button that comes under a window of the town waits for its end") {
  SceneObject& settings =
      *container->Instantiate(*LobbyHudWithoutFeatures()).FindChild("Buttons/Lower/Left/Settings");
  Run(0.1f);
  const Vector3 place = settings.Position();
  LobbyUIController& lobby = *LobbyUIController::Instance;
  const Ref<LobbyHUDButton> button = settings.Find<LobbyHUDButton>();
  lobby.RemoveLobbyHUDButton(button);
  lobby.Hide(0);
  Run(0.1f);
  CHECK(settings.Position() == place);
  lobby.AddLobbyHUDButton(button);
  Run(0.1f);
  CHECK_FALSE(settings.IsActive());
  lobby.GiveBack();
  Run(0.1f);
  CHECK(settings.Position() == place);
}

TEST_CASE_FIXTURE(Screens,
                  "lobby HUD: the button of a closed feature stays away, but is whole when it opens") {
  SceneObject& download =
      *container->Instantiate(*LobbyHudWithoutFeatures()).FindChild("Buttons/Social/Download");
  for (const float covered : {1.0f, 0.05f}) {  // the short one ends while the buttons still fade
    LobbyUIController::Instance->Push("A", LobbyBtnType::Default);
    Run(covered);
    LobbyUIController::Instance->Pop("A");
    Run(1);
    CHECK_FALSE(download.IsActive());
    for (const Ref<Graphic>& graphic : download.FindAllBelow<Graphic>(Inactive::Include)) {
      CHECK(graphic->GetColor().a == 1);
      CHECK((graphic->Object().IsSwitchedOn() || &graphic->Object() == &download));
    }
  }
}
