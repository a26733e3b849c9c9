#include "city/config/ground/locations_db.h"
#include "city/config/resource_type.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/novice.h"
#include "journeys/kit/reach.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/quest_tables.h"
#include "ui/popups/ui_view_controller.h"

// Every feature with a button or a lesson of its own, opened as players open it: he builds its building,
// reaches its level or hands in its order, follows the lesson to its end, and uses the button. All that in
// one session: what comes only with the next start is missing here.
namespace Journeys {
namespace {

using namespace platform;
using Ostrel::InTimeTutorialController;
using Vestra::MergeBoardIdent;
using Vestra::TutorialStep;

constexpr auto& allLessons = InTimeTutorialController::Tutorials;

struct FirstTime {
  int opener;  // a building, a level or an order
  std::string_view button = {}, lesson = {};
};

void IsRich(const JsonObject& city) { city["player"].AsObject().Set("material", 90000); }

struct Beginner : Novice {
  template <int... completedQuests>
  void BeginsInRichTown() {
    Begins({.level = 10,
            .ordersUpTo = 1200,
            .coins = 90000,
            .diamonds = 500,
            .city =
                [](const JsonObject& city) {
                  LayOutTown(city);
                  IsRich(city);
                  (city["quests"].AsObject()["complete"].AsArray().Add(completedQuests), ...);
                },
            .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
  }
  // The next rent brings a new level.
  template <int experience>
  void BeginsBeforeNextLevel(int level) {
    Begins({.level = level,
            .ordersUpTo = 1200,
            .city =
                [](const JsonObject& city) {
                  LayOutTown(city, 5);
                  city["player"].AsObject().Set("experienceOnLevel", experience);
                },
            .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
    Settles();
  }
  void IsShown(std::string_view button) {
    CAPTURE(button);
    WaitsUntil("a button is shown", [] { return static_cast<bool>(ButtonPointedAt()); });
    CHECK(ButtonPointedAt()->Name() == button);
  }
  void Uses(const FirstTime& feature) {
    CAPTURE(feature.opener);
    if (!feature.button.empty()) Opens(feature.button);
    if (!feature.lesson.empty()) CHECK(InTimeTutorialController::IsCompleted(feature.lesson));
  }
  void Opens(std::string_view button) {
    Taps(Named(std::string(button)));
    WaitsUntil(Format("{} opens something", button), [] {
      return Ostrel::TheWindows().IsAnyWindowOpen() || !Vestra::UIViewController::Instance->IsEmpty();
    });
    Waits(1);
    Looks(button);
    Settles();
  }
};

TEST_CASE_FIXTURE(Beginner, "first times: what he builds brings its button and its lesson") {
  BeginsInRichTown();
  Settles();
  for (const FirstTime& building :
       {FirstTime{45, {}, InTimeTutorialController::KEY_PRODUCTION_TUTOR},
        FirstTime{58, "ShipButton", InTimeTutorialController::FIRST_SEA_ORDER_BOARD},
        FirstTime{46, "Places/Boat"}}) {
    Builds(building.opener);
    Uses(building);
  }
}

TEST_CASE_FIXTURE(Beginner, "first times: a lesson that falls due as he sets out waits for a town of his") {
  constexpr int harbourOffice = 58;
  const auto isTaught = [] {
    return InTimeTutorialController::IsCompleted(InTimeTutorialController::FIRST_SEA_ORDER_BOARD);
  };
  const auto arrives = [this](bool isFriend, std::string_view place) {
    const Ostrel::Map& map = Ostrel::TheMap();
    WaitsUntil(
        "he has arrived",
        [&] { return map.IsLoaded && map.IsFriend == isFriend && map.CurrentLocation->Id == place; }, 20);
  };
  BeginsInRichTown<9300, 9301, 9302>();
  Settles();
  Builds(harbourOffice);
  REQUIRE_FALSE(isTaught());
  SUBCASE("the valley") {
    Taps(Named("MapWindowButton"));
    Taps(Named("Valley/Island"));
    Taps("Go there");
    arrives(false, "valley");
  }
  SUBCASE("home from a friend") {
    Taps(Named("LeftPanel/Friend"));
    Taps(Named("FriendsTab"));
    Taps("Visit");
    arrives(true, "def");
    Settles();
    CHECK_FALSE(isTaught());
    Taps(Named("HomeButton"));
    arrives(false, "def");
  }
  IsShown("ShipButton");
  Settles();
  CHECK(isTaught());
}

TEST_CASE_FIXTURE(Beginner, "first times: what a level opens can be used at once") {
  Begins({.level = 3,
          .ordersUpTo = 1200,
          .coins = 90000,
          .city =
              [](const JsonObject& city) {
                LayOutTown(city, 5);
                city["player"].AsObject().Set("experienceOnLevel", 60);
                IsRich(city);
              },
          .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
  Settles();
  for (const FirstTime& level : {FirstTime{4, "StickerBook", InTimeTutorialController::STICKERBOOK_UNLOCK},
                                 FirstTime{5, "BingoButton", InTimeTutorialController::KEY_BINGO_SHOW_TUTOR},
                                 FirstTime{6, "Social/Guild"}}) {
    ReachesLevel(level.opener);
    Uses(level);
  }
}

TEST_CASE_FIXTURE(Beginner, "first times: the lesson of a new level points at its button until he taps it") {
  std::string_view button;
  SUBCASE("the stickerbook") { BeginsBeforeNextLevel<68>(3), button = "Avatar"; }
  SUBCASE("the bingo") { BeginsBeforeNextLevel<108>(4), button = "BingoButton"; }
  CollectsRent();
  Taps("Collect");
  IsShown(button);
  Waits(5);
  IsShown(button);
}

TEST_CASE_FIXTURE(Beginner, "first times: while somebody talks, no lesson begins") {
  constexpr int welcomeToGarden = 1060;
  BeginsBeforeNextLevel<68>(3);
  Vestra::TheSave().DialogueData->CompletedOneTime.Remove(welcomeToGarden);
  TapsOn(*Ostrel::OwnCity().Entities.TryGetEntityBySceneId(100));
  Vestra::DialogueController::Play(welcomeToGarden);
  WaitsUntil("the level is reached", [] { return Ostrel::TheProfile().Level->Value.Get() == 4; });
  Waits(2);
  CHECK_FALSE(Ostrel::TheTutorials().IsActive());
  Taps("Skip");
  Taps("Collect");
  IsShown("Avatar");
}

TEST_CASE_FIXTURE(Beginner, "first times: what an order opens on the board can be used at once") {
  Begins(
      {.level = 6, .ordersUpTo = 1030, .coins = 90000, .diamonds = 500, .save = [](Vestra::UserData& save) {
         using enum TutorialStep;
         LayOut(save, {Vestra::ItemType::huayuan_gongjuxiang_04});  // else he soon lacks the room
         for (const TutorialStep step : {ShopPurchase, OpenChest, UnlockShopInven, UnlockBook})
           save.Tutorial->GetStep(step).Set(false);
       }});
  GoesToBoard(*this);
  Settles();
  for (const auto& [order, button, step] :
       {std::tuple(1040, "Shop", TutorialStep::ShopPurchase),
        std::tuple(1130, "InventoryButton", TutorialStep::UnlockShopInven),
        std::tuple(1160, "Item/Info", TutorialStep::UnlockBook)}) {
    HandsIn(order);
    CHECK(Vestra::GuideController::Instance->IsFinish(step));
    Uses({order, button});
  }
}

TEST_CASE_FIXTURE(Beginner,
                  "first times: the wheel is turned, friends come to the party, a fire is put out") {
  constexpr int wheel = 376, club = 54, fireStation = 47, partyStar = 20, beforeWheel = 121;
  BeginsInRichTown<beforeWheel>();
  const auto standing = [](int building) { return Ostrel::OwnCity().GetEntityByEntityId(building); };
  Settles();
  Builds(wheel);
  Uses({wheel, {}, InTimeTutorialController::SHOW_FORTUNE_WHEEL});
  TapsOn(*standing(wheel));
  Taps("Spin");  // for the coupon that the building brought
  Sees("You have won!", 20);
  Taps("Collect");
  Settles();

  Builds(club);
  TapsOn(*standing(club));
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Call"));
  Taps(Named("Buttons/Send"));
  PressesBack();
  SeesNoWindow();
  LetsPass(TimeSpan::Days(1));
  TapsOn(*standing(club));
  GetsItem(partyStar, 4);
  Settles();

  Builds(fireStation);
  CHECK_FALSE(CanSee(Named("FireButton")));
  LetsPass(TimeSpan::Minutes(30));
  Taps(Named("FireButton"));
  Waits(2);
  const auto& fires = *Ostrel::TheProfile().DisasterController;
  const int coins = Has(Ostrel::AwardType::money);
  TapsOn(*Ostrel::TheProfile().DisasterController->GetActiveDisaster(Ostrel::DisasterType::fire)->LastTarget);
  WaitsUntil("it is out", [&] { return !fires.IsDisastering(Ostrel::DisasterType::fire); });
  CHECK(Has(Ostrel::AwardType::money) == coins - 100);
  SeesNo(Named("FireButton"));
  Settles();
}

TEST_CASE_FIXTURE(Beginner, "first times: who quits before he has read of the flower garden is told again") {
  const char* news = "The gate is open: the flower garden is yours now.";
  Begins({.level = 6, .ordersUpTo = 1240, .save = [](Vestra::UserData& save) {
            save.Tutorial->GetStep(TutorialStep::FlowerGarden_FirstMissionGame).Set(false);
          }});
  GoesToBoard(*this);
  FetchesNeedsOf(*this, *Vestra::QuestData::GetData(Vestra::GuideController::QuestIdFlowerGarden));
  Taps("Deliver");
  Sees(news);
  IsKilled();
  Sees(news);
  Taps("OK");
  Restarts();
  Waits(4);
  CHECK_FALSE(CanSee(news));
}

TEST_CASE_FIXTURE(Beginner, "first times: orders open the flower garden and the season's board") {
  Begins({.level = 6, .ordersUpTo = 1240, .joinsPasses = true});
  Restarts(TimeSpan::Days(31));  // into the season
  GoesToBoard(*this);
  Settles();
  HandsIn(Vestra::GuideController::QuestIdFlowerGarden);
  Taps(Named("Main/FlowerGarden"));
  Sees(Named("FlowerOrders"));
  Settles();
  Taps("Town");
  GoesToBoard(*this);
  HandsIn(1250);
  Taps("Town");
  Sees("The winter market has set up");
  Settles();
  Taps(Named("SeasonBoard"));
  Sees(Named("SeasonOrders"));
}

// Either waits for a level, too, which is reached last.
TEST_CASE_FIXTURE(Beginner, "first times: the city man and the fortress come with an order and a level") {
  struct Story {
    int order, level;
    bool hidesBehindLevel;  // an order that asks for nothing else
    MergeBoardIdent board;
  };
  Story story{};
  Beginning beginning{.coins = 90000, .city = [](const JsonObject& city) {
                        LayOutTown(city, 5);
                        city["player"].AsObject().Set("experienceOnLevel", 100);
                      }};
  SUBCASE("the city man") {
    story = {1320, 5, true, MergeBoardIdent::CityMan};
    beginning.ordersUpTo = 1310;
  }
  SUBCASE("the fortress") {
    story = {1550, 7, false, MergeBoardIdent::Fortress};
    beginning.ordersUpTo = 1540;
    beginning.save = [](Vestra::UserData& save) {
      constexpr int cityMan = 23999;
      save.Quest->Opened.Remove(cityMan);
      save.Quest->Completed.Add(cityMan);
    };
  }
  beginning.level = story.level - 1;
  Begins(beginning);
  GoesToBoard(*this);
  Settles();
  HandsIn(story.order);
  Taps("Town");
  Settles();
  ReachesLevel(story.level);
  if (story.hidesBehindLevel) {
    Taps(Named("Left/Orders"));
    Taps(Named("Locked/Go"));
    Taps(Named("Content/Deliver"));
    Settles();
  }
  Taps(Named("Left/Orders"));
  Taps(Named("EventOffer(Clone)/Go"));
  Taps(Named("Content/Deliver"));
  WaitsUntil("its board is shown", [&] { return Vestra::MergeBoardController::Current() == story.board; });
  Settles();
}

// "Open for business" wants 100 coins, and the rent of one castle is more.
struct RentEarner : Beginner {
  void TakesRentThatEndsQuest() {
    Begins({.level = 2,
            .ordersUpTo = 1060,
            .coins = 500,
            .city =
                [](const JsonObject& city) {
                  LayOutTown(city, 1);
                  for (const int done : {201, 101, 102, 1001, 118, 103})
                    city["quests"].AsObject()["complete"].AsArray().Add(done);
                },
            .unseenTutorials = {InTimeTutorialController::SECOND_MAIN_QUEST}});
    Settles();
    const Ostrel::Entity& castle = *Ostrel::OwnCity().Entities.TryGetEntityBySceneId(100);
    LookAt(castle.IsometricData->Position());
    Waits(0.5f);
    TapsAtOnce(Footprint(castle));
    Waits(0.1f);  // the coins are on their way
  }
};

TEST_CASE_FIXTURE(RentEarner, "first times: a lesson of the town waits until he is back there") {
  const char* elsewhere = "";
  bool comesForQuests = false;
  SUBCASE("from the garden") { elsewhere = "GardenButton"; }
  SUBCASE("from the board") { elsewhere = "ButtonBoardMain"; }
  SUBCASE("from the board to his quests") {
    elsewhere = "ButtonBoardMain";
    comesForQuests = true;
  }
  TakesRentThatEndsQuest();
  TapsAtOnce(Named(elsewhere));
  for (const char* news : {"A new level!", "Quest complete!", "A new level!"}) {
    Sees(news);
    Taps("Collect");
  }
  Waits(3);
  Looks(elsewhere);
  CHECK_FALSE(Ostrel::TheTutorials().IsActive());
  CHECK_FALSE(InTimeTutorialController::IsCompleted(InTimeTutorialController::SECOND_MAIN_QUEST));
  if (comesForQuests) {
    Taps(Named("CityQuestButton"));
    Sees("Open new land");
    Taps(Named("Close"));
  } else {
    PressesBack();
  }
  Sees("The town has new plans. Have a look!");
}

TEST_CASE_FIXTURE(RentEarner, "first times: news that comes as the curtain falls is shown on the board") {
  TakesRentThatEndsQuest();
  Waits(2.4f);
  REQUIRE_FALSE(Ostrel::TheWindows().IsAnyWindowOpen());
  TapsAtOnce(Named("ButtonBoardMain"));
  for (const char* news : {"A new level!", "Quest complete!", "A new level!"}) {
    Sees(news);
    Taps("Collect");
  }
  Taps(Named("QuestButton"));
  Waits(1);
  PressesBack();
  Sees(Named("Energy"));  // the bar at the top
}

TEST_CASE_FIXTURE(RentEarner,
                  "first times: who goes on clicking sees his rewards before they are collected") {
  constexpr Vector2 beside{30, 30};
  TakesRentThatEndsQuest();
  for (int thanks = 0; thanks < 2; ++thanks) {  // for the quest, and for the level that came with it
    WaitsUntil("news comes", [] { return Ostrel::TheWindows().IsAnyWindowOpen(); });
    const auto news = Ostrel::TheWindows().CurrentWindow();
    WaitsUntil("all is shown", [&] {
      TapsAtOnce(beside);
      return CanSee("Collect");
    });
    CHECK(news);
    Waits(0.5f);
    TapsAtOnce(beside);
    WaitsUntil("it has gone", [&] { return !news; }, 1);
  }
  Settles();
}

TEST_CASE_FIXTURE(RentEarner, "first times: thanks for a quest wait until his hand is free") {
  TakesRentThatEndsQuest();
  TapsAtOnce(Named("ShopButton"));
  Waits(0.9f);
  TapsAtOnce("100");
  WaitsUntil("the quest is finished", [] { return Ostrel::TheQuests().IsQuestFinished(1002); });
  Waits(3);
  Looks("in hand");
  CHECK(Ostrel::TutorialController::IsHandFull());
  CHECK_FALSE(Ostrel::TheWindows().IsAnyWindowOpen());
  Taps(Named("Buttons/Cancel"));
  for (int thanks = 0; thanks < 3; ++thanks) {  // two are for his new levels
    Taps("Collect");
    Waits(0.5f);
  }
  Sees("The town has new plans. Have a look!");
}

TEST_CASE_FIXTURE(Beginner, "first times: an expedition is got ready, sets out, and digs") {
  constexpr Vestra::Vector2i bush{19, 15};
  Begins({.level = 11,
          .ordersUpTo = 1200,
          .city =
              [](const JsonObject& city) {
                LayOutTown(city, 5);
                IsRich(city);
                city["player"].AsObject().Set("experienceOnLevel", 820);
                for (const int valley : {9300, 9301, 9302})
                  city["quests"].AsObject()["complete"].AsArray().Add(valley);
              },
          .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
  Settles();
  ReachesLevel(12);
  Taps(Named("MapWindowButton"));
  Taps(Named("Sands/Island"));
  Taps("To the quests");
  Taps("Start");
  Taps("Hand in");
  Settles();  // the lesson leads him there
  REQUIRE(Ostrel::TheMap().CurrentLocation->Id == "sands");
  const auto strength = [] { return Ostrel::TheProfile().ExpeditionEnergy->Value(); };
  const int before = strength();
  for (int taps = 0; taps < 2; ++taps) {  // the first one shows the price
    TapsOn(*StandingOn(bush));
    Waits(0.5f);
  }
  WaitsUntil("he digs", [&] { return strength() < before; });
  Settles();
}

}  // namespace
}  // namespace Journeys
