#include "app/main_controller.h"
#include "app/start_controller.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "devtools/debug_controller.h"
#include "journeys/kit/board.h"
#include "merge/board/merge_board_controller.h"
#include "merge/quests/quest_controller.h"
#include "scene/game_time.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct Developer : Player {
  ~Developer() { DebugController::IsForDevelopers = false; }

  static ProfileController& Mayor() { return *ProfileController::Instance; }
  static int Cash() { return Mayor().GetCurrencyCount(AwardType::cash); }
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
  CHECK((Mayor().Level->Value.Get() == 5 && Cash() >= 1010));
  OpensConsole();
  Taps("<");
  Sees("$setLevel(5)");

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
  WaitsUntil("they have come", [] { return Mayor().Inventory->GetItemCount(103) == 3; });
  CHECK(Cash() == 491);
  Taps("Console");
  Taps("Buy buildings");
  Sees("Black market");
  Taps("Buy");
  SeesNo("Black market");
}

TEST_CASE_FIXTURE(Developer, "chooser: each id has its own city, also on another day") {
  Begins({.level = 4, .ordersUpTo = 1040, .diamonds = 77});
  DebugController::IsForDevelopers = true;
  Vestra::StartController::Instance->LoadMainScene();
  Sees("Who plays?", 30);
  Fills("Form/Id", "anna");
  Taps(Named("Form/Add"));
  Fills("Form/Date", "soon");
  Taps("Log in");
  Fills("Form/Date", "2027-03-12 10:00");
  LogsInBy("Log in");
  CHECK(Mayor().Level->Value.Get() == 1);
  CHECK(Mayor().CreationTime->Day() == 12);

  ReturnsToChooser();
  Sees(Named("Favorite(Clone)"));
  Fills("Form/Date", " ");
  LogsInBy("This device");
  CHECK(Cash() == 77);
  CHECK(Vestra::QuestController::Instance->IsQuestClear(1040));

  ReturnsToChooser();
  CHECK(Reads(Named("Form/History")) == "DEVICE ID anna");
  LogsInBy("DEVICE ID");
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
  const int next = *QuestController::Instance->GetOpenedIds().begin();
  Taps("Pass a quest");
  CHECK(QuestController::Instance->IsQuestClear(next));
  Waits(5);
  Taps("Roll a quest back");
  CHECK(!QuestController::Instance->IsQuestClear(next));
  for (const char* tool : {"Clear the guide", "Get Piggybank Points", "Log all quests", "Guide lines"}) Taps(tool);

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
}
