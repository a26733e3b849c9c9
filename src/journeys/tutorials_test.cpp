/*
 * Plays the town's tutorials as a pupil who follows the texts and the hole in the mask. Each test
 * begins with a town in which the named tutorials are still unseen, brings about what starts them,
 * and goes on step by step until the tutorial lets go or its last text is seen. The steps wait for
 * the text or the hole before they tap, because a tap that comes too early would miss. Several
 * journeys restart on the way or at the end, to see what is remembered.
 */
#include "city/config/resource.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/shop/shop_tiles.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/track_code.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "savedata/document/user_data.h"
#include "ui/screens/screen_controller.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TutorialController;

namespace {

// Entity ids, which name a kind of building; a scene id such as 900 below names one building on
// the map.
constexpr int townHall = 1, office = 303;

bool IsGuided() { return TutorialController::Instance->IsActive(); }
// CityOf(false) is his own town, CityOf(true) the friend's. The building must stand there already,
// since the result of the search is dereferenced unchecked.
Ostrel::Entity& Owned(int entityId) { return *Ostrel::CityOf(false).GetEntityByEntityId(entityId); }

Ostrel::ProfileController& Learner() { return *Ostrel::ProfileController::Instance; }

// The hole is the gap between the left and the right panel of the mask. If L ends at 200 and R
// begins at 300, x is 250; the height is the middle of L, which is taken to be as tall as the
// hole. The mask must be shown already, so WaitsForHole comes first.
Vector2 MiddleOfHole() {
  const SceneObject& mask = *TutorialController::Instance->Hole->Object().FindChild("holeHolder/Back");
  const Rect left = AreaOf(*mask.FindChild("L")), right = AreaOf(*mask.FindChild("R"));
  return {(left.Right() + right.x) / 2, (left.y + left.Top()) / 2};
}

// Meant for the city callback of Begins: the quests have to be in the profile before the game
// reads it.
void IsPast(const JsonObject& city, std::initializer_list<int> quests) {
  for (const int id : quests) city["quests"].AsObject()["complete"].AsArray().Add(id);
}

// Entity and ready building are tied together by scene id 900, so both entries are needed. Id and
// cell are fixed, which leaves room for one such building in a town; a second call would use them
// again.
void Owns(const JsonObject& city, int entityId) {
  city["entities"].AsArray().Add(JsonObject{{"entityId", entityId},
                                            {"sceneId", 900},
                                            {"x", 133},
                                            {"y", 112},
                                            {"dir", "se"},
                                            {"location", "def"},
                                            {"stored", false}});
  city["readyBuildings"].AsObject().Set("900", JsonObject{{"sceneId", 900}});
}

// The steps that several tutorials share. Those that tap wait for their text or for the hole
// first, so tests can string them together without pauses of their own.
struct Pupil : Player {
  void HearsWelcome() {
    Sees("Good morning, Mayor!");
    Waits(0.5f);
    Looks("welcome");
    // The welcome has four pages, and each is left by the same button.
    for (int page = 0; page < 4; ++page) Taps("Go on");
  }
  void WaitsForHole(std::string_view picture) {
    WaitsUntil("the hole is shown", [] { return TutorialController::Instance->Hole->Object().IsActive(); });
    // The hole is active a little before it is pictured and measured; MiddleOfHole reads the
    // panels after this pause.
    Waits(0.6f);
    Looks(picture);
  }
  void TapsIntoHole(std::string_view picture) {
    WaitsForHole(picture);
    Taps(MiddleOfHole());
  }
  // Waits instead of checking at once, as the tutorial may end some frames after the last tap.
  void IsLetGo() {
    WaitsUntil("the tutorial is over", [] { return !IsGuided(); });
  }
  void TapsShownBuilding(int entityId) {
    WaitsForHole(Format("building {}", entityId));
    // Aims at the building and not at the middle of the hole, so the hole has to lie where the
    // building stands.
    Taps(Footprint(Owned(entityId)));
  }
  // The only one that the mask leaves free.
  void TapsShownOffer() {
    WaitsForHole("offer");
    Taps(Named("Buttons/Buy"));
  }
  void PlacesOffice() {
    Sees("Open the shop!");
    WaitsForHole("shop button");
    // A tap on a button that is not the one shown. The tutorial has to go on as if nothing had
    // happened, and the shop must still open with the next tap.
    TapsAtOnce(Named("WarehouseButton"));
    Taps(Named("ShopButton"));
    Sees("Build it!");
    TapsShownOffer();
    WaitsForHole("placing");
    Taps(Named("Buttons/Ok"));
  }
};

}  // namespace

TEST_CASE_FIXTURE(Pupil, "tutorials: the first start leads from the welcome to the board") {
  Begins({.isNew = true, .getsCityTutorial = true});
  std::vector<int> codes;
  const auto listener = New<Ostrel::TutorialSteps>();
  // The lambda keeps a bare pointer to codes, so the vector has to outlive the listening. That is
  // why the listener is untied before the restart.
  Ostrel::ProfileController::Instance->EventManager->OnTutorStepEnd.Add(
      listener, [told = &codes](Ostrel::TrackCode code) { told->push_back(static_cast<int>(code)); });
  HearsWelcome();
  TapsShownBuilding(townHall);
  PlacesOffice();
  TapsShownBuilding(office);
  // He pressed Ok without moving the office, so this is the cell that the game itself proposed.
  CHECK(Owned(office).IsometricData->Position() == Vestra::Vector2i(134, 112));
  Taps(Named("Buttons/Collect"));
  // The words serve twice, as the text to wait for and as the name of the picture.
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
  listener->Untie();
  // Order and number count: a step that is left out, told twice or told too early makes the lists
  // differ.
  CHECK(codes == std::vector{50, 51, 52, 53,  62,  63,  66,  67,  68,  69, 70,
                             71, 80, 81, 130, 131, 132, 133, 134, 135, 999});
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
}

TEST_CASE_FIXTURE(Pupil, "tutorials: who quits during the first start gets on") {
  Begins({.isNew = true, .getsCityTutorial = true});
  HearsWelcome();
  TapsShownBuilding(townHall);
  Sees("Open the shop!");
  Restarts();
  // The welcome is heard again from its first page, but the town hall is not shown a second time:
  // the shop comes next.
  HearsWelcome();
  PlacesOffice();
  WaitsForHole("office");
  // From here on the office stands. A restart now ends the tutorial for good instead of taking it
  // up again, and the quest button is there.
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
  CHECK(CanSee(Named("QuestButton")));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the first task is handed in, and the next one shows the way") {
  // Both tutorials must be unseen, because handing in the first task leads straight into the
  // second one.
  Begins({.city = [](const JsonObject& city) { IsPast(city, {201, 101, 102}); },
          .unseenTutorials = {"FIRST_QUEST_COMPLETE", "FIRST_QUEST_START_PRODUCTION"}});
  Taps(Named("QuestButton"));
  Sees("Hand it in!");
  TapsIntoHole("hand in");
  Taps(Named("Buttons/Collect"));
  Sees("This button shows the way.");
  TapsIntoHole("show");
  Sees("What shall we build?");
  WaitsForHole("bakery");
  Taps(Vector2{20, 940});
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the second story quest leads through a new level to the board") {
  Begins({.city = [](const JsonObject& city) { IsPast(city, {201, 101, 102, 1001, 118, 103}); },
          .unseenTutorials = {"SECOND_MAIN_QUEST"}});
  // Quest 1002 is active because those before it are listed as done above. Without them the search
  // would find nothing to dereference.
  Learner().QuestManager->FindActiveQuest(1002)->Exercises.front()->CheatFinish();
  Taps(Named("Buttons/Collect"));
  Sees("What the town needs next always stands here.");
  TapsIntoHole("panel");
  // The new level comes in the middle of the tutorial, which has to outlast its windows and then
  // show the board.
  Sees("A new level!");
  Taps("Collect");
  Sees("Open new land");
  Waits(3);
  Looks("after level");
  Taps(Named("Close"));
  WaitsForHole("board");
  Taps(Named("ButtonBoardMain"));
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a scene waits for the window, pays once and leads to its building") {
  Begins({.level = 4, .unseenTutorials = {"CutScene_4"}});
  const int goods = Learner().GetCurrencyCount(Ostrel::AwardType::material);
  Taps(Named("ShopButton"));
  // The new level comes first, then the old one. The shop is still open, so the scene has to wait
  // until it is closed.
  Learner().Level->OnLevelChanged(5, 4);
  Waits(2);
  CHECK_FALSE(CanSee("So many mouths to feed"));
  PressesBack();
  Sees("So many mouths to feed");
  Taps("Skip");
  // Twenty seconds instead of the usual patience, as the way from the scene to the building takes
  // longer.
  Sees("What shall we build?", 20);
  Restarts();
  Waits(2);
  CHECK_FALSE(CanSee("So many mouths to feed"));
  // The goods were counted before the scene. Ten more after the restart means that it has paid,
  // and that neither skipping nor restarting has paid again.
  CHECK(Learner().GetCurrencyCount(Ostrel::AwardType::material) == goods + 10);
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the harbour's first order leads to the shop") {
  Begins({.level = 7,
          .city = [](const JsonObject& city) { Owns(city, 58); },
          .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  Sees("A ship has come in!");
  Taps(Named("ShipButton"));
  Taps("Next");
  Taps("Aye aye!");
  Sees("Tap a good to learn where it is made.");
  TapsIntoHole("good");
  Taps("Show me");
  Sees("These works make what the captain wants.");
  TapsIntoHole("works");
  Waits(2);
  Looks("source");
  // Asks by the same name under which the tutorial was listed as unseen.
  CHECK(Ostrel::InTimeTutorialController::IsCompleted("FIRST_SEA_ORDER_BOARD"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the fourth level opens the stickerbook") {
  // The three follow one another in a single run, so each must be unseen.
  Begins({.level = 3,
          .unseenTutorials = {"STICKERBOOK_UNLOCK", "STICKERBOOK_CITY_INFO", "STICKERBOOK_FIRST_STICKER"}});
  Learner().Level->OnLevelChanged(4, 3);
  TapsIntoHole("avatar");
  Sees("Here you can give yourself a name.");
  TapsIntoHole("name");
  Types("ie");
  IsLetGo();
  // Looks for the typed letters within the name, since they may have joined a name that stood
  // there before.
  CHECK(Learner().Name.contains("ie"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a visitor is led to help, and on to the next friend") {
  Begins({.unseenTutorials = {"HELP_IN_FRIEND_TOWN", "HELPER_GOES_TO_NEXT_HELPFUL_FRIEND",
                              "HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND"}});
  TutorialController::Instance->StartHelpingWill();
  TapsIntoHole("friends button");
  Sees("Let's visit the neighbour.");
  TapsIntoHole("neighbour");
  Sees("Tap a building with a bubble to help.", 20);
  // Taken after the neighbour's text has been seen, as the friend's profile belongs to the visit.
  const Ostrel::FriendProfileController& visit = *Ostrel::FriendProfileController::Instance;
  // The way to the next friend stays hidden until he has helped here.
  CHECK_FALSE(CanSee(Named("NextFriendButton")));
  TapsIntoHole("first help");
  // The hole has already led him to one of these, so each is asked whether it can still be helped.
  // The wait stands before the question, to let the previous help be booked. The six scene ids
  // must exist in the neighbour's town.
  for (const int sceneId : {1, 40, 41, 42, 43, 44}) {
    const auto building = Ostrel::CityOf(true).Entities.TryGetEntityBySceneId(sceneId);
    Waits(2);
    if (visit.CanHelpFriendBuilding(*building->As<Ostrel::BuildingEntity>())) Taps(Footprint(*building));
  }
  Sees("The arrow takes you to the next friend.", 20);
  TapsIntoHole("next friend");
  Sees("Mind the wet paint.", 20);
}
