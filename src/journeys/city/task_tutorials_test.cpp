#include "city/config/database/data_base_controller.h"
#include "city/config/quests/quest_description.h"
#include "city/config/quests/quests_db.h"
#include "city/config/resource.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/locations/map_window.h"
#include "city/map/map.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/exercises/exercise_factory.h"
#include "city/quests/exercises/exercise_kinds.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/pupil.h"
#include "journeys/kit/windows.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TheTutorials;

namespace {

Ostrel::Exercise& Task(int quest, int index) {
  return *Ostrel::TheQuests().FindActiveQuest(quest)->Exercises[index];
}

struct Asker : Pupil {
  void IsShownHow(int quest, int task, std::string_view picture) {
    Task(quest, task).GetHelpButtonAction()();
    WaitsForHole(picture);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Asker, "tutorials: every task is shown where it is done, until a tap beside it") {
  Begins({.level = 5, .coins = 5000, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {104, 118, 401, 402, 406});
            Owns(city, 21);
            Owns(city, 22, true);
          }});
  constexpr int pinwheel = 605;  // its workshop is never for sale
  CHECK_FALSE(Ostrel::ResourceTutorial::HasSource(*New<Ostrel::ItemResource>(pinwheel, 1)));
  IsShownHow(401, 0, "house");
  PressesBack();
  IsLetGo();
  for (const auto& [quest, picture] : {std::pair(401, "house again"), {402, "obstacle"}, {104, "land"}}) {
    IsShownHow(quest, 0, picture);
    HasHadEnough();
  }
  IsShownHow(118, 0, "idle factory");
  Taps(Footprint(Owned(21)));
  WaitsForHole("its product");
  PressesBack();
  IsLetGo();
  CHECK(Ostrel::TheWindows().IsAnyWindowOpen());
  PressesBack();
  WaitsUntil("the window is closed", [] { return !Ostrel::TheWindows().IsAnyWindowOpen(); });
  IsShownHow(118, 0, "idle factory again");
  Taps(Footprint(Owned(21)));
  Waits(1);
  TapsIntoHole("its product again");
  IsLetGo();
  PressesBack();

  TheTutorials().StartShowBuilding(22);
  TapsIntoHole("warehouse button");
  Waits(1);
  TapsIntoHole("warehouse");
  IsLetGo();
  PressesBack();

  Task(406, 0).GetHelpButtonAction()();
  Waits(1);
  Looks("zoom out");
  TurnsWheel(Vector2{270, 480}, -8);
  Waits(1);
  Looks("zoom in");
  TurnsWheel(Vector2{270, 480}, 16);
  IsLetGo();
  Task(406, 1).GetHelpButtonAction()();
  TapsIntoHole("settings button");
  Waits(1);
  TapsIntoHole("music");
  IsLetGo();
  PressesBack();
  Taps("Collect");
  Waits(4);
}

TEST_CASE_FIXTURE(Asker,
                  "tutorials: the wheel's lesson lets go, and takes slow turns as well as quick ones") {
  constexpr int lookAround = 406;
  constexpr Vector2 middle{270, 480}, button{60, 60};
  Begins({.level = 5, .city = [](const JsonObject& city) { IsPastAllBut(city, {lookAround}); }});
  const auto asks = [] { Task(lookAround, 0).GetHelpButtonAction()(); };
  for (const Vector2 beside : {middle, button}) {
    asks();
    Waits(1);
    Taps(beside);
    IsLetGo();
  }
  asks();
  PressesBack();
  IsLetGo();
  CHECK_FALSE(Ostrel::TheWindows().IsAnyWindowOpen());
  asks();
  TurnsWheel(middle, 3);  // the wrong way
  for (const float notch : {-1.f, 1.f}) {
    for (int turn = 0; turn < 12 && IsGuided(); ++turn) {
      TurnsWheel(middle, notch);
      Waits(1);
    }
  }
  IsLetGo();
  CHECK(Task(lookAround, 0).IsFinished());
}

TEST_CASE_FIXTURE(Asker, "tutorials: where a factory makes two things, the one asked for can be tapped") {
  constexpr int bricks = 123, brickworks = 24;
  Begins({.level = 10, .coins = 9000, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {bricks});
            Owns(city, brickworks);
          }});
  IsShownHow(bricks, 0, "brickworks");
  Taps(Footprint(Owned(brickworks)));
  WaitsForHole("bricks");
  Taps("140");
  WaitsUntil("he has chosen", [] { return !Ostrel::TheWindows().CurrentWindow(); });
  IsLetGo();
}

TEST_CASE_FIXTURE(Asker,
                  "tutorials: who lacks the coins to clear what he is led to is shown where they are") {
  Begins({.level = 5, .coins = 0, .city = [](const JsonObject& city) { IsPastAllBut(city, {402}); }});
  IsShownHow(402, 0, "obstacle");
  Taps(MiddleOfHole());
  Sees("Earn");
  IsLetGo();
  PressesBack();
  Waits(2);
  CHECK_FALSE(Ostrel::TheWindows().IsAnyWindowInQueueOrOpen());
}

TEST_CASE_FIXTURE(Asker, "tutorials: a place that opens is shown on the map") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {});
            IsPast(city, {9300, 9301, 9302, 9320});
          }});
  constexpr int keeper = 3037;  // of a valley in which he has never been
  TheTutorials().EntityShow(keeper, false);
  WaitsForHole("the way to the valley");
  HasHadEnough();
  Task(9321, 0).CheatFinish();
  Taps("Collect");
  TapsIntoHole("map button");
  Waits(2);
  TapsIntoHole("island");
  TapsIntoHole("go there");
  WaitsUntil("he has arrived", [] { return Ostrel::TheMap().CurrentLocation->Id == "sands"; }, 20);
  IsLetGo();
  Waits(3);

  constexpr int boulder = 17;
  for (const char* picture : {"boulder", "boulder again"}) {
    TheTutorials().StartTutorial(New<Ostrel::RemoveSpecificObstacleTutorial>(boulder));
    WaitsForHole(picture);
    HasHadEnough();
  }
  Waits(4);
  CHECK(Ostrel::RemoveSpecificObstacle::GetEntity(boulder));  // only shown

  constexpr int compass = 113;
  for (const char* words : {"A compass!", "With this we can walk a little further."}) {
    Ostrel::TheInventory().AddItem(compass, 1);
    Waits(2);  // it is written letter by letter
    Sees(words);
    Looks(words);
    SeesNo(words);
  }
  Ostrel::TheInventory().AddItem(compass, -2);
}

TEST_CASE_FIXTURE(Asker, "tutorials: an order for a ship begins with the harbour office") {
  Begins({.level = 6, .coins = 5000, .city = [](const JsonObject& city) { IsPastAllBut(city, {420}); }});
  IsShownHow(420, 1, "harbour office");
  Sees("Harbour office");
  HasHadEnough();
}

TEST_CASE_FIXTURE(Asker, "tutorials: a task of another place is shown there") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {431, 432});
            IsPast(city, {9300, 9301, 9302, 9320, 9321});
          }});
  CHECK(Ostrel::TheGlobalQuests().GetCurrentExpeditionQuests().empty());
  IsShownHow(431, 1, "way to the map");
  TapsIntoHole("map");
  TapsIntoHole("sands");
  WaitsForHole("journey");
  const Vector2 journey = MiddleOfHole(), atSea = journey - Vector2(140, 0);
  Taps(atSea);
  WaitsUntil("he is shown the island again", [&] { return MiddleOfHole() != journey; });
  TapsIntoHole("sands again");
  TapsIntoHole("journey again");
  WaitsUntil("he has arrived", [] { return Ostrel::TheMap().IsExpedition(); }, 20);
  WaitsForHole("its stone");
  HasHadEnough();
  Taps(Named("QuestButton"));
  Sees("Behind the boulder");
}

namespace {

using Way = Ostrel::ExerciseHelp::Way;

// One task of the quests for each way to lead him. What is done wherever he is stays out.
std::map<Way*, Ptr<Ostrel::ExerciseDescription>> TasksByWay() {
  namespace Help = Ostrel::ExerciseHelp;
  const std::set<Way*> everywhere{Help::MainBoard,   Help::Zoom,         Help::Music,
                                  Help::HelpFriends, Help::VisitFriends, Help::AddFriend};
  std::map<Way*, Ptr<Ostrel::ExerciseDescription>> tasks;
  for (const auto& [id, quest] : Ostrel::TheDataBase().QuestsDB->Quests) {
    for (const auto& task : quest->Exercises) {
      const auto kind = Ostrel::ExerciseKind::Of(task->Type);
      if (kind && kind->help && !everywhere.contains(kind->help)) tasks.emplace(kind->help, task);
    }
  }
  return tasks;
}

struct Globetrotter : Asker {
  static const std::string& Place() { return Ostrel::TheMap().CurrentLocation->Id; }

  void GoesTo(const std::string& place) {
    TheTutorials().EndCurrentTutorial(true);
    ClosesAllWindows(*this);
    if (Place() == place) return;
    Ostrel::TheLoader().LoadLocationAsync(place);
    WaitsUntil("he has arrived", [&] { return Ostrel::TheMap().IsLoaded && Place() == place; }, 20);
    Waits(1);
  }

  static bool IsOnHisWay() {
    const Ostrel::TutorialStep* step = TheTutorials().CurrentStep().Get();
    return dynamic_cast<const Ostrel::HudTutorialStep*>(step) ||
           dynamic_cast<const Ostrel::MapWindow::Step*>(step) ||
           dynamic_cast<const Ostrel::WaitLocationLoadStep*>(step);
  }

  // Where he is when there is no further way to go.
  std::string IsLedTo(const Ptr<Ostrel::ExerciseDescription>& task) {
    Ostrel::ExerciseFactory::MakeExercise(task)->GetHelpButtonAction()();
    for (Waits(0.5f); IsOnHisWay(); Waits(0.5f))
      if (TheTutorials().Hole->Object().IsActive()) TapsAtOnce(MiddleOfHole());
    return Place();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Globetrotter,
                  "tutorials: from a place where nothing can be done a task leads to where it can") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {});
            IsPast(city, {9300, 9301, 9302, 9320, 9321});
          }});
  const auto tasks = TasksByWay();
  std::map<Way*, std::string> goals;
  for (const std::string from : {"sands", "valley", "def"}) {
    for (const auto& [way, task] : tasks) {
      CAPTURE(from);
      CAPTURE(ToText(task->Type));
      GoesTo(from);
      const std::string goal = IsLedTo(task);
      const bool isShownMore = IsGuided() || Ostrel::TheWindows().IsAnyWindowOpen();
      CHECK((goal != from || isShownMore || goal == task->LocationId));
      CHECK(goal == goals.try_emplace(way, goal).first->second);
    }
  }
}

TEST_CASE_FIXTURE(Globetrotter, "tutorials: from the sands the way to the ships leads home") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            constexpr int harbourOffice = 58;
            IsPastAllBut(city, {});
            IsPast(city, {9300, 9301, 9302, 9320, 9321});
            Mayor::Add(city, harbourOffice, {146, 97});
          }});
  GoesTo("sands");
  CHECK(IsLedTo(TasksByWay().at(Ostrel::ExerciseHelp::Order)) == "def");
  CHECK(IsGuided());
}
