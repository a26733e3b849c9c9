#include "city/feature_windows/message_window.h"

#include "app/main_controller.h"
#include "city/config/languages/localization.h"
#include "city/hud/ui_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/windows/widgets/ui_screen_shot_maker.h"
#include "city/windows/window_manager.h"
#include "journeys/player.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

TEST_CASE_FIXTURE(Player, "city windows: one waits for the other, and the back key says no") {
  Begins();
  std::vector<bool> answers;
  const Vestra::Callback<bool> hear(WindowManager::Instance, [&](bool yes) { answers.push_back(yes); });
  for (const char* question : {"Shall it rain?", "Shall it snow?"})
    TheWindows().AddWindowToQueue(MessageWindow::Data(question, MessageWindow::Buttons::YES_NO, hear));
  Sees("Shall it rain?");
  CHECK(!CanSee("Shall it snow?"));
  Taps("Yes");
  Sees("Shall it snow?");
  Waits(1);
  Looks("question");
  PressesBack();
  WaitsUntil("both are answered", [&] { return answers.size() == 2; });
  CHECK(answers == std::vector{true, false});
}

TEST_CASE_FIXTURE(
    Player, "city windows: the back key closes all that are open, and only then asks whether to leave") {
  Begins();
  const std::string leave = Localization::Loc("#GAME_EXIT");
  Taps(Named("WarehouseButton"));
  Waits(1);
  MessageWindow::MakeOkMessage("It rains.");
  Waits(1);
  PressesBack();
  Waits(1);
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
  PressesBack();
  Sees(leave);
  Taps("No");
  SeesNo(leave);

  TapsAtOnce(Named("ButtonBoardMain"));
  PressesBack();  // the curtain is still falling
  Waits(2);
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
}

TEST_CASE_FIXTURE(Player,
                  "city windows: a still picture of the screen is made once for all who ask in a frame") {
  Begins();
  UIScreenShotMaker& maker = *UIController::Instance->UIScreenShotMaker;
  SceneObject& holder = UIController::Instance->UI();
  const auto made = maker.DoScreenshot(holder, 0);
  CHECK(maker.DoScreenshot(holder, 0) == made);
  WaitsUntil("it is made", [&] { return made->Done; });
  CHECK(holder.Child(0).Name() == "UIScreenShot");
  Looks("still");
  maker.DestroyScreenshot();
  CHECK_FALSE(maker.HaveScreenshot());
}

TEST_CASE_FIXTURE(Player, "system screens: the game comes back after a repair, and after another login") {
  constexpr int underRepair = 5, loggedInElsewhere = 1;
  Begins();
  ExpectsError("Network> ProcessError");
  const auto refuses = [&](int code, const JsonObject& data) {
    servers->cityServer->Plan(Vestra::LocalCityServer::Mishap::Refusal, 0, code, data);
    CityServer().Ping();
  };
  const auto isBack = [] {
    return Vestra::MainController::Instance && Vestra::MainController::Instance->IsGameLoaded;
  };
  const auto now = static_cast<std::int64_t>(DateTime::Now().ToUnixSeconds());
  refuses(underRepair, {{"date", now + 600}, {"serverTime", now}});
  Sees("Back in");
  Waits(2);
  Looks("repair");
  CHECK(Reads(Named("Panel/Timer")).starts_with("00:09:5"));
  CHECK_FALSE(isBack());
  LetsPass(TimeSpan::Minutes(5));
  WaitsUntil("the city is back", isBack, 60);

  refuses(loggedInElsewhere, {});
  Sees("Load again");
  Waits(1);
  Looks("elsewhere");
  Taps("Load again");
  WaitsUntil("the city is back", isBack, 60);
}
