/*
 * Plays through the guided lessons with taps, the back key and the wheel, and checks that the
 * guide moves on, survives a restart and lets the player go at its end. A case sets up a city with
 * Begins, naming the lessons still unseen where it needs them, and then follows a script: a line
 * is read, the hole in the mask is awaited, and the control under it is tapped. The order matters,
 * as one lesson leads to the next. Beginner holds the stretches of the first start that two cases
 * share.
 */
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/profile/event_manager.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/track_code.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/pupil.h"
#include "ui/screens/screen_controller.h"

using namespace platform;
using namespace Journeys;

namespace {

constexpr int townHall = 1, office = 303;

struct Beginner : Pupil {
  void HearsWelcome() {
    Sees("Hello, Mayor!");
    Waits(0.5f);
    Looks("welcome");
    for (int page = 0; page < 4; ++page) Taps("Go on");
  }
  // The only one that the mask leaves free.
  void TapsShownOffer() {
    WaitsForHole("offer");
    Taps(Named("Buttons/Buy"));
  }
  void PlacesOffice() {
    Sees("Open the shop!");
    WaitsForHole("shop button");
    // A tap beside the hole must lead nowhere: the shop button still has to answer right after it
    // and bring the next line.
    TapsAtOnce(Named("WarehouseButton"));
    Taps(Named("ShopButton"));
    Sees("Build it!");
    TapsShownOffer();
    WaitsForHole("placing");
    Taps(Named("Buttons/Ok"));
  }
};

}  // namespace

TEST_CASE_FIXTURE(Beginner, "tutorials: the first start leads from the welcome to the board") {
  Begins({.isNew = true, .getsCityTutorial = true});
  std::vector<int> codes;
  const auto listener = New<Ostrel::TutorialSteps>();
  Ostrel::TheEvents().OnTutorStepEnd.Add(
      listener, [told = &codes](Ostrel::TrackCode code) { told->push_back(static_cast<int>(code)); });
  HearsWelcome();
  TapsShownBuilding(townHall);
  PlacesOffice();
  TapsShownBuilding(office);
  const auto seesOffer = [] { return static_cast<bool>(Ostrel::TheActionTooltips().ExpansionTooltip()); };
  Taps("New land");  // while it is being built
  WaitsUntil("the land is offered", seesOffer);
  PressesBack();
  WaitsUntil("the offer has gone", [&] { return !seesOffer(); });
  // Nothing was dragged on the way here, so this is the cell that the game itself proposed, and
  // the tick took it as it was.
  CHECK(Owned(office).IsometricData->Position() == Vestra::Vector2i(134, 112));
  Taps(Named("Buttons/Collect"));
  for (const char* words : {"what the town needs next", "Tap it once more"}) {
    Sees(words);
    WaitsForHole(words);
    Taps(Vector2{270, 500});
  }
  Sees("Come and see!");
  WaitsForHole("board button");
  Taps(Named("ButtonBoardMain"));
  WaitsUntil("the board is shown", [] {
    return Vestra::ScreenController::Instance->ScreenState().Get() == Vestra::ScreenState::MissionGame;
  });
  // The callback writes through a pointer to the local vector, so it is untied before the
  // comparison. The restart that follows then adds no steps to the list.
  listener->Untie();
  CHECK(codes == std::vector{50, 51, 52, 53,  62,  63,  66,  67,  68,  69, 70,
                             71, 80, 81, 130, 131, 132, 133, 134, 135, 999});
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
}

TEST_CASE_FIXTURE(Beginner, "tutorials: who quits during the first start gets on") {
  Begins({.isNew = true, .getsCityTutorial = true, .unseenTutorials = {"News"}});
  HearsWelcome();
  TapsShownBuilding(townHall);
  Sees("Open the shop!");
  Restarts();
  // The welcome is heard once more from its first page, but the town hall need not be tapped
  // again: the guide goes straight on to the shop.
  HearsWelcome();
  PlacesOffice();
  WaitsForHole("office");
  // The gap between the middle of the hole and the foot of the office, asked afresh on each call,
  // since both move when the window changes.
  const auto overOffice = [] { return MiddleOfHole().y - Footprint(Owned(office)).y; };
  const float before = overOffice();
  Resizes(400, 900);
  Waits(0.5f);
  // The gap must shrink with the height of the window and not with its width: 96 pixels at a
  // height of 960 would become 90 at 900, give or take five percent.
  CHECK(overOffice() == doctest::Approx(before * 900 / 960).epsilon(0.05));
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
  CHECK_FALSE(Ostrel::TheWindows().IsAnyWindowOpen());  // the news can wait
  CHECK(CanSee(Named("AwardMail/Mark")));
}

TEST_CASE_FIXTURE(Beginner, "tutorials: the first task is handed in, and the next one shows the way") {
  Begins({.city = [](const JsonObject& city) { IsPast(city, {201, 101, 102}); },
          .unseenTutorials = {"FIRST_QUEST_COMPLETE", "FIRST_QUEST_START_PRODUCTION"}});
  Taps(Named("QuestButton"));
  Sees("Hand it in!");
  WaitsForHole("hand in");
  PressesBack();  // does not lead out of this one
  // The same hole is still open after the back key, which proves that the key was ignored.
  TapsIntoHole("still to hand in");
  Taps(Named("Buttons/Collect"));
  Sees("This button shows the way.");
  TapsIntoHole("show");
  Sees("What shall we build?");
  WaitsForHole("bakery");
  TurnsWheel(Vector2{270, 150}, -3);  // looking further leaves the lesson, too
  IsLetGo();
  Waits(0.5f);
  Looks("further down");
}

TEST_CASE_FIXTURE(Beginner,
                  "tutorials: the second story quest brings a new level, and then leads to the board") {
  Begins({.city = [](const JsonObject& city) { IsPast(city, {201, 101, 102, 1001, 118, 103}); },
          .unseenTutorials = {"SECOND_MAIN_QUEST"}});
  // Quest 1002 has to be active at this point, which is why 1001 is among those marked as past.
  // Finishing its first exercise makes the reward ready to collect.
  Ostrel::TheQuests().FindActiveQuest(1002)->Exercises.front()->CheatFinish();
  Taps(Named("Buttons/Collect"));
  Sees("A new level!");
  Taps("Collect");
  Sees("The town has new plans. Have a look!");
  TapsIntoHole("panel");
  Sees("Open new land");
  Waits(3);
  Looks("after level");
  Taps(Named("Close"));
  WaitsForHole("board");
  Taps(Named("ButtonBoardMain"));
  IsLetGo();
}

TEST_CASE_FIXTURE(Beginner, "tutorials: who gains no level by the second story quest is not kept waiting") {
  Begins({.level = 9,
          .city = [](const JsonObject& city) { IsPastAllBut(city, {104}); },
          .unseenTutorials = {"SECOND_MAIN_QUEST"}});
  // The lesson opens with the town's plans at once. In the case before, the window of the new
  // level came first; a guide that waited for it here would hang.
  Sees("The town has new plans. Have a look!");
  TapsIntoHole("panel");
  Sees("Open new land", 3);
  Taps(Named("Close"));
  WaitsForHole("board");
  Taps(Named("ButtonBoardMain"));
  IsLetGo();
}
