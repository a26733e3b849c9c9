#include "app/main_controller.h"
#include "app/start_controller.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/quest_manager.h"
#include "core/time/time_manager.h"
#include "devtools/console/console_debug.h"
#include "devtools/debug_controller.h"
#include "devtools/debug_timer_logger.h"
#include "journeys/kit/board.h"
#include "merge/board/merge_board_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/scenes/scene.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct Developer : Player {
  ~Developer() { DebugController::IsForDevelopers = false; }

  static int Cash() { return TheProfile().GetCurrencyCount(AwardType::cash); }
  void OpensConsole() {
    DebugController::Instance->SetDebugOptions();
    Taps("Console");
  }
  void Fills(std::string field, std::string text) {
    Taps(Named(std::move(field)));
    Types(std::move(text));
  }
  void Enters(std::string line) {
    Fills("Console/Line", std::move(line));
    Taps("Enter");
  }
  void ReturnsToChooser() {
    Taps("Restart");
    Sees("Who plays?", 30);
  }
  void LogsInBy(const Target& button) {
    Taps(button);
    WaitsUntil("the game has loaded", [] { return Vestra::MainController::Instance->IsGameLoaded; }, 60);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Developer, "console: what the commands change outlasts a restart, like their history") {
  Begins({.level = 3});
  CHECK(!CanSee("Console"));
  OpensConsole();
  Enters("setCash(10)");
  Sees("wrong cheat");
  ExpectsError("WTF");
  Enters("$setCash()");
  Enters("/setcash(10)");
  Sees("OK:setcash");
  CHECK(Cash() == 10);
  Taps("+1000 diamonds");
  Taps("Missing sprites (object)");
  Taps("About the player");
  Taps("Set the country");
  Taps("Console");
  Taps("Help");
  Taps("exp");
  Sees("$exp()");
  Enters("$setLevel(5)");
  Taps("Console");
  Waits(3);

  Restarts();
  CHECK((TheProfile().Level->Value.Get() == 5 && Cash() >= 1010));
  OpensConsole();
  Taps("<");
  Sees("$setLevel(5)");
  Enters("$doublewindow()");
  Taps("Console");
  for (const char* task : {"Lunch in the shade", "Standing room"}) {
    Sees(task);
    Looks("task done");
    Waits(2);  // its rewards appear
    PressesBack();
  }
  Taps("Console");

  ExpectsError("Test Exception");
  Enters("$exception(2)");
  Sees("Test Exception");
  Taps("Hide");
  Taps("Console");
  Enters("$testtext(true)");
  Taps("Console");
  Taps(Named("TopPanel/Money"));
  Sees("path UI/");
}

TEST_CASE_FIXTURE(Developer, "console: quests, and the commands that only change a setting") {
  Begins({.level = 7, .promotions = {{"lottery"}}});
  OpensConsole();
  Enters("$addQuest(7)");
  Sees("can't find quest 7");
  Enters("$addQuest(9311)");
  Sees("need building");
  const int quest = TheQuests().ActiveQuests.begin()->first;
  Enters(Format("$finishQuest({})", quest));
  for (const char* line : {"$resetQuestTimer()",
                           "$setMoney(5)",
                           "$exp(1)",
                           "$设置道具数量(103)",
                           "$dropOnMap(101)",
                           "$通行证引导()",
                           "$flushDisaster()",
                           "$blackShop()",
                           "$累充加钱(5)",
                           "$重置免费抽奖()",
                           "$设置每日登录建筑奖励(1)",
                           "$好友请求上限(3)",
                           "$设置用户支付类型(TRUE)",
                           "$enableLog(Quest)",
                           "$测试推送 2MIN()",
                           "$endTutor()",
                           "$entitiesList()",
                           "$addFriend()",
                           "$添加好友(99)",
                           "$zombie(2)",
                           "$PushNotificationsWindow()",
                           "$clearAll()"}) {
    Scenes::Find<ConsoleDebug>()->ConvertCheat(line);
    Waits(0.3f);
    CHECK_MESSAGE(!CanSee("wrong cheat"), line);
  }
  Waits(5);
  Restarts();
  CHECK(TheInventory().GetItemCount(103) >= 200);
  CHECK(TheQuests().IsQuestFinished(quest));
}

TEST_CASE_FIXTURE(Developer, "console: the server knows of a bingo card that a command has completed") {
  Begins({.level = 5});
  Taps(Named("BingoButton"));
  Waits(1);
  Taps(Named("Cards/Right"));
  Waits(4);
  OpensConsole();
  Enters("$completeBingo()");
  Waits(3);
  Restarts();
  CHECK(TheBingo().MainBingoStatus() == MainBingoStatus::ReadyToReward);
}

TEST_CASE_FIXTURE(Developer, "console: the black market sells at the ordinary price") {
  Begins({.level = 5, .diamonds = 500});
  OpensConsole();
  Enters("$blackMarket(Drop)");
  Fills("Content/Wanted", "(103)");
  Taps("Search");
  Fills("Count", "0");
  Taps("Buy");
  Fills("Count", "3");
  Taps("Buy");
  WaitsUntil("they have come", [] { return TheInventory().GetItemCount(103) == 3; });
  CHECK(Cash() == 491);
  Taps("Console");
  Taps("Buy buildings");
  Sees("Black market");
  Taps("Buy");
  SeesNo("Black market");
}

TEST_CASE_FIXTURE(Developer, "chooser: each id has its own city, also on another day") {
  Begins({.level = 4, .ordersUpTo = 1040, .diamonds = 77});
  const auto deviceOwner = TheProfile().PlayerId;
  DebugController::IsForDevelopers = true;
  Vestra::StartController::Instance->LoadMainScene();
  Sees("Who plays?", 30);
  Taps("Log");
  Sees("Clear");
  Looks("log");
  Taps("Log");
  Fills("Form/Id", "anna");
  Taps(Named("Form/Add"));
  Fills("Form/Date", "soon");
  Taps("Log in");
  Fills("Form/Date", "2027-03-12 10:00");
  LogsInBy("Log in");
  CHECK(TheProfile().PlayerId != deviceOwner);
  CHECK(Vestra::TheTime().ServerNowUtc().Day() == 12);
  Taps("Console");
  Taps("+1 diamond");
  Waits(3);

  ReturnsToChooser();
  Sees(Named("Favorite(Clone)"));
  Fills("Form/Date", " ");
  LogsInBy("This device");
  CHECK(Cash() == 77);
  CHECK(Vestra::TheOrders().IsQuestClear(1040));

  ReturnsToChooser();
  CHECK(Reads(Named("Form/History")) == "DEVICE ID anna");
  LogsInBy("DEVICE ID");
}

TEST_CASE_FIXTURE(Developer,
                  "test panels: the way to the summer, and the tools for those who lay out the garden") {
  using namespace Vestra;
  Begins({.level = 4, .ordersUpTo = 1020});
  DebugController::Instance->SetDebugOptions();
  Taps("Story");
  Taps("Get summer event date");
  CHECK(AppUtils::GetGameTime().Hour() == 0);  // it began at the midnight before his first day
  Looks("summer");
  for (const char* tool :
       {"Clear the quest required for the lobby event", "Get Pearl (10000)", "Write area (area)",
        "Number the areas", "Stack a seed bag", "Count an ad", "Forget fake friends", "Reset energy booster"})
    Taps(tool);
  CHECK(ReadFile(Folders().data + "/Prefabs/Resources/SceneGame/defaultAreas.text")
            .contains(SceneGame::newMap));
  Fills("Argument", "UI:City");
  Taps("Angle (object:object)");
  Taps("Order (object:5)");
  Taps("Until the summer event quest");
  Waits(8);
  CHECK(Vestra::TheOrders().IsQuestClear(1040));
  Restarts();  // forced orders are saved with the next change
}

TEST_CASE_FIXTURE(Developer, "timer log: only what was not over in time is sent, with its notes") {
  Begins({.level = 3});
  DebugTimerLogger& timers = DebugTimerLogger::Instance();
  constexpr auto tag = DebugTimerLogger::Tags::billing;
  std::string said;
  const LogListener listener = [](void* text, const LogLine& line) {
    static_cast<std::string*>(text)->append(line.text);
  };
  AddLogListener(listener, &said);
  const auto runs = [&](std::string note) {
    timers.StartTimer(tag, DateTime::Now() + TimeSpan::Seconds(2));
    timers.AddLog(tag, note);
  };
  timers.AddLog(tag, "early");
  runs("in time");
  timers.AbortTimer(tag, false);
  runs("given up");
  timers.AbortTimer(tag, true);
  runs("replaced");
  runs("too late");
  Waits(4);
  RemoveLogListener(listener, &said);
  for (const char* sent : {"billing given up", "billing too late"}) CHECK(said.contains(sent));
  for (const char* kept : {"early", "in time", "replaced"}) CHECK(!said.contains(kept));
}

TEST_CASE_FIXTURE(Developer, "test panels: the merge game's clock, orders and boards") {
  using namespace Vestra;
  Begins({.level = 4, .ordersUpTo = 1040, .energy = 10});
  DebugController::Instance->SetDebugOptions();
  Taps("Story");
  Taps("+2 h 30 min");
  Taps("+2 h 30 min");
  CHECK(std::lround((AppUtils::GetGameTime() - DateTime::Now()).TotalHours()) == 5);
  Taps("Back to now");
  CHECK(std::lround((AppUtils::GetGameTime() - DateTime::Now()).TotalHours()) == 0);
  const int next = *TheOrders().GetOpenedIds().begin();
  Taps("Pass a quest");
  CHECK(TheOrders().IsQuestClear(next));
  Waits(5);
  Taps("Roll a quest back");
  CHECK(!TheOrders().IsQuestClear(next));
  for (const char* tool :
       {"Clear the guide", "Get Piggybank Points", "Log all quests", "Guide lines", "Newest area"})
    Taps(tool);
  CHECK(!SceneGame::newMap.empty());

  Taps(Named("SwitchBoardTools"));
  WaitsUntil("the board is there", [] { return MergeBoardController::Current() == MergeBoardIdent::Test; });
  Taps("Fill the board");
  CHECK(TypeAt({6, 7}) == Vestra::ItemType::huoli_01);
  Taps("Fill at random");
  Taps("Stack at random");
  Taps(Named("Boards"));
  Taps("Main");
  Taps("Empty the board");
  Taps("Add 100 energy");
  Taps("Load");
  CHECK(MergeBoardController::Current() == MergeBoardIdent::Main);
  Restarts();  // forced orders are saved with the next change
}
