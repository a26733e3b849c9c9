#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "local/stored_object.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int danceClub = 54, partyStar = 20, boatStation = 46, mayorsHouse = 85;
constexpr int joinery = 51, fairgroundLook = 60;

}  // namespace

TEST_CASE_FIXTURE(Mayor, "bakeries: what one has begun is offered to the other") {
  constexpr int bakery = 21, second = 901;
  Begins({.level = 12, .coins = 5000, .city = [](const JsonObject& city) {
            for (const int inTheWay : {39, 41}) {
              const auto neighbour = Vestra::FindIn(Vestra::ListOf(city, "entities"), "sceneId", inTheWay);
              neighbour->Set("stored", true);
            }
            Add(city, bakery);
            PutEntity(city, bakery, second, {130, 112});
            Vestra::SectionOf(city, "readyBuildings")
                .Set(std::to_string(second), JsonObject{{"sceneId", second}});
          }});
  TapsAdded();
  Taps(Named("ProductionItem(Clone)/Buy"));
  Waits(1);
  Looks("offered");
  Taps(Named("FeedingTooltip(Clone)"));
  Gets(AwardType::money, 5000 - 2 * 20);
  CHECK(MapInput().InputMode() == InputMode::Standard);
}

TEST_CASE_FIXTURE(Mayor, "club: the winner's cup stands over the tennis club") {
  constexpr int tennisClub = 7;
  Begins({.level = 20, .coins = 5000, .diamonds = 200, .city = [](const JsonObject& city) {
            Add(city, tennisClub);
          }});
  TapsAdded();
  Taps(Named("Ready/Start"));
  Taps(Named("Running/SpeedUp"));
  SeesNoWindow();
  Waits(1);
  Looks("cup");
  TapsAdded();
  GetsItem(21, 1);
}

TEST_CASE_FIXTURE(Mayor, "club: a hired guest doubles the reward of the party") {
  Begins({.level = 20, .coins = 5000, .diamonds = 200, .city = [](const JsonObject& city) {
            Add(city, danceClub);
          }});
  TapsAdded();
  Sees("Dance night");
  Looks("ready");
  const int each = std::stoi(Reads(Named("Reward/Value")));
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Hire"));
  Sees("DJ");
  Looks("running");
  Taps(Named("Running/SpeedUp"));
  SeesNoWindow();
  TapsAdded();
  GetsItem(partyStar, 2 * each);

  const int energy = Vestra::TheSave().GetEnergy();
  Taps(Named("InventoryButton"));
  Taps("Rewards");
  Taps("Use");
  GetsItem(partyStar, 2 * each - 1);
  CHECK(Vestra::TheSave().GetEnergy() == energy + 3);
}

TEST_CASE_FIXTURE(Mayor, "club: a party that ends while its guest is being paid for costs no diamonds") {
  Begins({.level = 20, .coins = 5000, .diamonds = 0, .city = [](const JsonObject& city) {
            Add(city, danceClub);
          }});
  CurrencyManager& purse = TheCurrencies();
  TapsAdded();
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Hire"));
  Sees("Not now");
  LetsPass(TimeSpan::Days(1));
  CityServer().DoCheat(CheatType::cash, 50);
  purse.AddValue(AwardType::cash, 50);
  Waits(2);
  CHECK(purse.GetCurrencyCount(AwardType::cash) == 50);
}

TEST_CASE_FIXTURE(Mayor, "club: friends come to the party to which they are invited") {
  Begins({.level = 20, .coins = 5000, .city = [](const JsonObject& city) { Add(city, danceClub); }});
  TapsAdded();
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Call"));
  Sees("Invite (3)");
  Looks("guests");
  Taps(Named("Buttons/Send"));
  PressesBack();
  SeesNoWindow();
  LetsPass(TimeSpan::Seconds(15));  // the server hears of it with the next batch
  LetsPass(TimeSpan::Seconds(31));
  SUBCASE("he reads their answers") {
    Taps("You have mail.");
    Taps("Collect all");
    Sees("No mail today.", 20);
    Restarts();
    CHECK(Added().StateAs<EventState>()->GetMembersList().size() == 4);
  }
  SUBCASE("he never reads them") {
    SUBCASE("and stays until it is over") {}
    SUBCASE("and comes back after it") { Restarts(TimeSpan::Days(1)); }
    LetsPass(TimeSpan::Days(1));
    TapsAdded();
    GetsItem(partyStar, 4);
  }
}

TEST_CASE_FIXTURE(Mayor, "boats: the order stays the same until it is started") {
  Begins({.level = 30, .city = [](const JsonObject& city) {
            Add(city, boatStation);
            for (const int item : {101, 102, 103, 104, 121, 122, 123, 124}) Give(city, item, 50);
          }});
  TapsAdded();
  Sees("The trip brings");
  Looks("order");
  const std::string order = Reads(Named("Content/Needs"));
  Restarts();
  TapsAdded();
  Sees("The trip brings");
  CHECK(Reads(Named("Content/Needs")) == order);
  Taps("Start");
  SeesNoWindow();
  CHECK_FALSE(Added().IsIn(EntityStateType::Waiting));
  Taps(Named("Places/Boat"));
  Sees("The boats are out.");
}

TEST_CASE_FIXTURE(Mayor, "boats: what is missing is shown where it is made") {
  Begins({.level = 30, .city = [](const JsonObject& city) {
            city.Set("inventory", JsonObject());
            Add(city, boatStation);
          }});
  TapsAdded();
  Taps("Show");
  WaitsUntil("something is pointed at", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(1);
  Looks("source");
  TapsAtOnce(Vector2{20, 940});
}

TEST_CASE_FIXTURE(Mayor, "museum: who lacks the coins for it learns so") {
  constexpr int museum = 44;
  Begins({.level = 10, .coins = 0});
  TheTutorials().EntityShow(museum);
  WaitsUntil("it is pointed at", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(1);
  Taps(MiddleOfHole());
  Taps(Named("Buttons/Ok"));
  Sees("needed");
}

TEST_CASE_FIXTURE(Mayor, "mayor's house: its next form is unlocked for diamonds") {
  Begins({.level = 3, .coins = 90000, .diamonds = 200, .city = [](const JsonObject& city) {
            Add(city, mayorsHouse);
          }});
  TapsAdded();  // its rent
  Waits(3);
  TapsAdded();
  Waits(2);
  Looks("house");
  Taps(Named("Content/Unlock"));
  Sees("Upgrade");
  CHECK(Has(AwardType::cash) < 200);
  Looks("unlocked");
  Taps("Upgrade");
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Mayor, "skins: a workshop offers its other look") {
  Begins(
      {.level = 12, .city = [](const JsonObject& city) {
         Add(city, joinery);
         Vestra::ListOf(city, "skins")
             .Add(JsonObject{{"id", fairgroundLook}, {"count", 1}, {"used", JsonArray()}, {"isNew", false}});
       }});
  TapsAdded();
  Taps(Named("CraftWindow(Clone)/Skin"));
  Sees("Choose");
  Taps(Named("Looks/ReskinItem(Clone)"));
  Waits(1);
  Looks("looks");
  Taps("Choose");
  SeesNo("Choose");
}

TEST_CASE_FIXTURE(Mayor, "town: two markets keep their distance, and the map shows how much") {
  constexpr int market = 35;
  Begins({.level = 12, .coins = 5000, .city = [](const JsonObject& city) { Add(city, market); }});
  LookAt(addedCell);
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(market));
  Waits(1);
  SeesNo("Too close to another of its kind");  // a good place is proposed
  Looks("far enough");
  Drags(Footprint(InHand()), Cell(addedCell + Vestra::Vector2i(0, -3)), 1);
  Sees("Too close to another of its kind");
  Looks("too close");
}

TEST_CASE_FIXTURE(Mayor, "landmarks: the bridge says from when on it can be built") {
  constexpr int bridge = 3008;
  Begins({.level = 3, .diamonds = 100});
  TapsOn(*OwnCity().GetEntityByEntityId(bridge));
  Sees("Bridge");
  Waits(0.5f);
  Looks("landmark");
}

TEST_CASE_FIXTURE(Mayor, "landmarks: each can be built, and with the town sign comes the train") {
  Begins({.level = 15});
  TapsOn(*OwnCity().GetEntityByEntityId(3008));  // its quests wait for the story
  Sees(Named("QuestsWindow(Clone)"));
  PressesBack();
  for (const int id : {3009, 3011, 3012, 3013, 3015, 3001}) {
    const BuildingEntity& landmark = *OwnCity().GetEntityByEntityId(id)->As<BuildingEntity>();
    LookAt(landmark.IsometricData->Position());
    Waits(2);
    Looks(Format("site {}", id));
    for (int tap = 0; tap < 40 && !landmark.IsBuildingFinished(); ++tap) {
      TapsOn(landmark);
      Waits(2);
    }
    CHECK_MESSAGE(landmark.IsBuildingFinished(), id);
    Waits(2);
    Looks(Format("built {}", id));
  }
  WaitsUntil("the train comes", [] { return TheMap().Units->FindBelow<MObjectBehaviourMulti>(); });
  LookAt(Vestra::Vector2i(20, 141));
  Waits(4);
  Looks("train");
  LookAt(Vestra::Vector2i(157, 109));
  Waits(1);
  Looks("water bikes");
  LookAt(Vestra::Vector2i(116, 76));
  Waits(1);
  Looks("skiers");
}
