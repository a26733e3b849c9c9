#include "city/config/database/data_base_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/pupil.h"

using namespace platform;
using namespace Journeys;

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
