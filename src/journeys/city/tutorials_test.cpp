#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/resource.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/shop/shop_tiles.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/friend_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/track_code.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "platform/files/key_value_file.h"
#include "savedata/document/user_data.h"
#include "ui/screens/screen_controller.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TheTutorials;

namespace {

constexpr int townHall = 1, office = 303;

bool IsGuided() { return TheTutorials().IsActive(); }
Ostrel::Entity& Owned(int entityId) { return *Ostrel::OwnCity().GetEntityByEntityId(entityId); }

void IsPast(const JsonObject& city, std::initializer_list<int> quests) {
  for (const int id : quests) city["quests"].AsObject()["complete"].AsArray().Add(id);
}

void IsPastAllBut(const JsonObject& city, const std::set<int>& open) {
  std::vector<int> quests{1001, 1002, 10135};
  for (int id = 100; id < 500; ++id) quests.push_back(id);
  for (const int id : quests)
    if (!open.contains(id)) IsPast(city, {id});
}

void Owns(const JsonObject& city, int entityId, bool isStored = false) {
  const int sceneId = isStored ? 901 : 900;
  PutEntity(city, entityId, sceneId, {133, 112}, isStored);
  city["readyBuildings"].AsObject().Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
}

void IsBuilding(const JsonObject& city, int entityId, Vestra::Vector2i cell) {
  Mayor::Add(city, entityId, cell);
  const std::string site = std::to_string(Mayor::addedId);
  city["readyBuildings"].AsObject().Remove(site);
  city["notReadyBuildings"].AsObject().Set(site,
                                           JsonObject{{"sceneId", Mayor::addedId}, {"currentBuildStep", 0}});
}

Ostrel::Exercise& Task(int quest, int index) {
  return *Ostrel::TheQuests().FindActiveQuest(quest)->Exercises[index];
}

struct Pupil : Player {
  void HearsWelcome() {
    Sees("Hello, Mayor!");
    Waits(0.5f);
    Looks("welcome");
    for (int page = 0; page < 4; ++page) Taps("Go on");
  }
  void WaitsForHole(std::string_view picture) {
    WaitsUntil("the hole is shown", [] { return TheTutorials().Hole->Object().IsActive(); });
    Waits(0.6f);
    Looks(picture);
  }
  void TapsIntoHole(std::string_view picture) {
    WaitsForHole(picture);
    Taps(MiddleOfHole());
  }
  void IsLetGo() {
    WaitsUntil("the tutorial is over", [] { return !IsGuided(); });
  }
  void TapsShownBuilding(int entityId) {
    WaitsForHole(Format("building {}", entityId));
    Taps(Footprint(Owned(entityId)));
  }
  void IsShownHow(int quest, int task, std::string_view picture) {
    Task(quest, task).GetHelpButtonAction()();
    WaitsForHole(picture);
  }
  void HasHadEnough() {
    Taps(Vector2{20, 940});
    IsLetGo();
  }
  void FinishesSite() {
    const auto& site = *Mayor::Added().As<Ostrel::BuildingEntity>();
    for (int step = 0; step < site.BuildStepsCount(); ++step) {
      LookAt(site.IsometricData->Position());
      Taps(Footprint(site));
      WaitsUntil("the step is done", [&] { return site.CurrentBuildStepNumber() > step; });
    }
  }
  // The only one that the mask leaves free.
  void TapsShownOffer() {
    WaitsForHole("offer");
    Taps(Named("Buttons/Buy"));
  }
  void PlacesOffice() {
    Sees("Open the shop!");
    WaitsForHole("shop button");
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
  listener->Untie();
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
  HearsWelcome();
  PlacesOffice();
  WaitsForHole("office");
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
  CHECK(CanSee(Named("QuestButton")));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the first task is handed in, and the next one shows the way") {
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
  TurnsWheel(Vector2{270, 150}, -3);  // looking further leaves the lesson, too
  IsLetGo();
  Waits(0.5f);
  Looks("further down");
}

TEST_CASE_FIXTURE(Pupil, "tutorials: every task is shown where it is done, until a tap beside it") {
  Begins({.level = 5, .coins = 5000, .city = [](const JsonObject& city) {
            IsPastAllBut(city, {104, 118, 401, 402, 406});
            Owns(city, 21);
            Owns(city, 22, true);
          }});
  constexpr int pinwheel = 605;  // its workshop is never for sale
  CHECK_FALSE(Ostrel::ResourceTutorial::HasSource(*New<Ostrel::ItemResource>(pinwheel, 1)));
  for (const auto& [quest, picture] : {std::pair(401, "house"), {402, "obstacle"}, {104, "land"}}) {
    IsShownHow(quest, 0, picture);
    HasHadEnough();
  }
  IsShownHow(118, 0, "idle factory");
  Taps(Footprint(Owned(21)));
  Waits(1);
  TapsIntoHole("its product");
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

TEST_CASE_FIXTURE(Pupil, "tutorials: a place that opens is shown on the map") {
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

TEST_CASE_FIXTURE(Pupil, "tutorials: the first farm is sown") {
  constexpr int farm = 45;
  Begins({.level = 8,
          .coins = 100,
          .city = [](const JsonObject& city) { IsPastAllBut(city, {}), IsBuilding(city, farm, {134, 112}); },
          .unseenTutorials = {"KEY_PRODUCTION_TUTOR"}});
  FinishesSite();
  TapsShownBuilding(farm);
  Waits(1);
  TapsIntoHole("carrots");
  IsLetGo();
  WaitsUntil("they grow", [] { return Mayor::Added().IsIn(Ostrel::EntityStateType::Timer); });
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the wheel of fortune turns with the coupon of its quest") {
  constexpr int wheel = 376, questOfWheel = 10135;
  Begins({.level = 8,
          .city =
              [](const JsonObject& city) {
                IsPastAllBut(city, {questOfWheel}), IsBuilding(city, wheel, {134, 113});
              },
          .unseenTutorials = {"SHOW_FORTUNE_WHEEL"}});
  FinishesSite();
  Taps("Collect");
  TapsShownBuilding(wheel);
  Sees("Each spin needs a coupon.");
  Sees("1/200");
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the second story quest leads through a new level to the board") {
  Begins({.city = [](const JsonObject& city) { IsPast(city, {201, 101, 102, 1001, 118, 103}); },
          .unseenTutorials = {"SECOND_MAIN_QUEST"}});
  Ostrel::TheQuests().FindActiveQuest(1002)->Exercises.front()->CheatFinish();
  Taps(Named("Buttons/Collect"));
  Sees("What the town needs next always stands here.");
  TapsIntoHole("panel");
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

TEST_CASE_FIXTURE(Pupil, "tutorials: who gains no level by the second story quest is not kept waiting") {
  Begins({.level = 9,
          .city = [](const JsonObject& city) { IsPastAllBut(city, {104}); },
          .unseenTutorials = {"SECOND_MAIN_QUEST"}});
  Sees("What the town needs next always stands here.");
  TapsIntoHole("panel");
  Sees("Open new land", 3);
  Taps(Named("Close"));
  WaitsForHole("board");
  Taps(Named("ButtonBoardMain"));
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a scene waits for the window, pays once and leads to its building") {
  Begins({.level = 4, .unseenTutorials = {"CutScene_4"}});
  const int goods = Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::material);
  Taps(Named("ShopButton"));
  Ostrel::TheProfile().Level->OnLevelChanged(5, 4);
  Waits(2);
  CHECK_FALSE(CanSee("So many mouths to feed"));
  PressesBack();
  Sees("So many mouths to feed");
  Taps("Skip");
  Sees("What shall we build?", 20);
  Restarts();
  Waits(2);
  CHECK_FALSE(CanSee("So many mouths to feed"));
  CHECK(Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::material) == goods + 10);
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a scene waits for the town and for his hand, and is not missed") {
  constexpr int bakery = 21;
  const char* const scene = "So many mouths to feed";
  SUBCASE("its level is reached on the board") {
    Begins({.level = 4, .unseenTutorials = {"CutScene_4"}});
    GoesToBoard(*this);
    Ostrel::TheProfile().Level->OnLevelChanged(5, 4);
    Waits(2);
    CHECK_FALSE(CanSee(scene));
    PressesBack();
  }
  SUBCASE("he is about to build something") {
    Begins({.level = 4, .unseenTutorials = {"CutScene_4"}});
    Waits(1);
    Ostrel::TheMap().EntityPlaceManager->PlaceEntityFromShop(*Ostrel::TheDataBase().GetEntityData(bakery));
    Ostrel::TheProfile().Level->OnLevelChanged(5, 4);
    Waits(2);
    CHECK_FALSE((IsGuided() || CanSee(scene)));
    Taps(Named("Buttons/Cancel"));
  }
  SUBCASE("he has left the game with that level") { Begins({.level = 5, .unseenTutorials = {"CutScene_4"}}); }
  Sees(scene);
  Taps("Skip");
  Sees("What shall we build?", 20);
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the first joinery makes what its scene shows") {
  constexpr int joinery = 51;
  Begins(
      {.level = 8,
       .city = [](const JsonObject& city) { IsPastAllBut(city, {}), IsBuilding(city, joinery, {134, 112}); },
       .unseenTutorials = {"CutScene_5"}});
  FinishesSite();
  Sees("A joinery at last!");
  Taps("Skip");
  TapsShownBuilding(joinery);
  Waits(1);
  TapsIntoHole("bench");
  IsLetGo();
  Sees("Waiting: 1 of 3");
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
  CHECK(Ostrel::InTimeTutorialController::IsCompleted("FIRST_SEA_ORDER_BOARD"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a lesson leaves him the house that he has just bought") {
  constexpr int harbour = 58;
  Begins(
      {.level = 7,
       .coins = 5000,
       .city = [](const JsonObject& city) { IsPastAllBut(city, {}), IsBuilding(city, harbour, {134, 112}); },
       .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  FinishesSite();
  Taps(Named("ShopButton"));
  Taps(Named("Pages/Houses"));
  Taps("Cottage");
  Waits(2);
  Taps(Named("Buttons/Cancel"));
  Sees("A ship has come in!");
}

TEST_CASE_FIXTURE(Pupil,
                  "tutorials: who has all that the first ships ask for is not held up at the harbour") {
  Begins({.level = 7,
          .city =
              [](const JsonObject& city) {
                Owns(city, 58);
                for (const char* good :
                     {"101", "102", "103", "104", "121", "122", "123", "124", "151", "152", "153"})
                  city["inventory"].AsObject().Set(good, 200);
                city["player"].AsObject().Set("material", 9000);
              },
          .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  Sees("A ship has come in!");
  Taps(Named("ShipButton"));
  Taps("Next");
  Taps("Aye aye!");
  WaitsUntil("the tutorial is over", [] { return !Ostrel::TheTutorials().IsActive(); });
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the fourth level opens the stickerbook, once he is in the town") {
  const std::vector<std::string_view> unseen{"STICKERBOOK_UNLOCK", "STICKERBOOK_CITY_INFO",
                                             "STICKERBOOK_FIRST_STICKER"};
  SUBCASE("reached on the board") {
    Begins({.level = 3, .unseenTutorials = unseen});
    Preferences().Set("APP_ALREADY_RATED", 1);  // or he would be asked for it first
    GoesToBoard(*this);
    Ostrel::TheProfile().Level->OnLevelChanged(5, 3);  // two at once
    Waits(2);
    CHECK_FALSE(IsGuided());
    PressesBack();
  }
  SUBCASE("after a restart") { Begins({.level = 4, .unseenTutorials = unseen}); }
  TapsIntoHole("avatar");
  Sees("Here you can give yourself a name.");
  TapsIntoHole("name");
  Types("ie");
  IsLetGo();
  CHECK(Ostrel::TheProfile().Name.contains("ie"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the first sticker is explained when its page is opened") {
  Begins({.level = 5,
          .city =
              [](const JsonObject& city) {
                IsPast(city, {201});
                Owns(city, office);
                city["stickerbook"].AsObject().Set("locked", false);
              },
          .unseenTutorials = {"STICKERBOOK_FIRST_STICKER"}});
  Ostrel::NetworkController::Instance->SendRequest(Ostrel::NetworkRequests::AchieveStickerRequest(11));
  Ostrel::AwardController::Instance->GiveStickerAward(11);
  Waits(3);
  CHECK_FALSE(IsGuided());
  Taps(Named("StickerBook"));
  Taps("Legends");
  for (const char* words :
       {"Here are the stickers of this page.", "Those that you have are in colour.",
        "A full page brings a gift.", "And a full chapter a bigger one.", "Happy collecting!"}) {
    Sees(words);
    Waits(0.6f);
    Looks(words);
    Taps(Vector2{270, 480});
  }
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a visitor is led to help, and on to the next friend") {
  Begins({.unseenTutorials = {"HELP_IN_FRIEND_TOWN", "HELPER_GOES_TO_NEXT_HELPFUL_FRIEND",
                              "HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND"}});
  TheTutorials().StartHelpingWill();
  TapsIntoHole("friends button");
  Sees("Let's visit the neighbour.");
  TapsIntoHole("neighbour");
  Sees("Tap this building to help.", 20);
  const Ostrel::FriendProfileController& visit = *Ostrel::FriendProfileController::Instance;
  CHECK_FALSE(CanSee(Named("NextFriendButton")));
  TapsIntoHole("first help");
  for (const int sceneId : {1, 40, 41, 42, 43, 44}) {
    const auto building = Ostrel::CityOf(true).Entities.TryGetEntityBySceneId(sceneId);
    Waits(2);
    if (visit.CanHelpFriendBuilding(*building->As<Ostrel::BuildingEntity>())) Taps(Footprint(*building));
  }
  Sees("The arrow takes you to the next friend.", 20);
  Looks("no help left");
  TapsIntoHole("next friend");
  Sees("Mind the wet paint.", 20);
  TheTutorials().StartTutorial(New<Ostrel::HelperGoesHomeTutorial>());
  TapsIntoHole("home");
  WaitsUntil("he is home", [] { return !Ostrel::TheMap().IsFriend; }, 20);
}

TEST_CASE_FIXTURE(Pupil, "tutorials: who is led to help may go home instead") {
  const Named home{"LeftBottomPanel/HomeButton"};
  const auto goesHome = [&] {
    TapsAtOnce(home);
    WaitsUntil("he is home", [] { return !Ostrel::TheMap().IsFriend && Ostrel::TheMap().IsLoaded; }, 20);
    Waits(1);
    CHECK_FALSE(IsGuided());
  };
  Begins();
  const auto visits = [&] {
    TheTutorials().StartHelpingWill();
    TapsIntoHole("friends button");
    TapsIntoHole("neighbour");
    WaitsUntil("he is there", [] { return Ostrel::TheMap().IsFriend && Ostrel::TheMap().IsLoaded; }, 20);
    Waits(1);
    TheTutorials().StartTutorial(New<Ostrel::HelpInFriendTownTutorial>());
    Sees("Tap this building to help.");
    WaitsForHole("help");
  };
  visits();
  goesHome();
  visits();
  Taps("Next");
  Waits(1);
  goesHome();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: in a stranger's town he is led to make friends") {
  Begins({.level = 8, .unseenTutorials = {"VIEW_RECOMMENDED_FRIEND_TOWN"}});
  const auto strangers = Ostrel::TheSocial().RecommendedFriends();
  Ostrel::FriendProfileController::Instance->LoadFriendCity(strangers.at(0));
  Sees("Shall we meet somebody new?", 20);
  TapsIntoHole("stranger");
  Sees("You have asked.");
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: in the building mode, too, what is shown is used and not lifted") {
  constexpr int cottage = 11;
  Begins({.level = 3,
          .unseenTutorials = {"STICKERBOOK_UNLOCK", "STICKERBOOK_CITY_INFO", "STICKERBOOK_FIRST_STICKER"}});
  Taps(Named("EditModeButton"));
  Waits(1);
  TheTutorials().StartCollectFromHouse(cottage);
  WaitsForHole("rent");
  CHECK_FALSE(CanSee(Named("Left/Orders")));  // it would stand above the mask
  const int coins = Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::money);
  Taps(MiddleOfHole());
  IsLetGo();
  WaitsUntil("the rent is his",
             [&] { return Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::money) > coins; });

  Taps(Named("EditModeButton"));
  Waits(1);
  Ostrel::TheProfile().Level->OnLevelChanged(4, 3);
  TapsIntoHole("avatar");
  Sees("Here you can give yourself a name.");
  TapsIntoHole("name");
  Types("ie");
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: an order for a ship begins with the harbour office") {
  Begins({.level = 6, .coins = 5000, .city = [](const JsonObject& city) { IsPastAllBut(city, {420}); }});
  IsShownHow(420, 1, "harbour office");
  Sees("Harbour office");
  HasHadEnough();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a task of another place is shown there") {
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
