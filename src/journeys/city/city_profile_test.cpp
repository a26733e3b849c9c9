/*
 * Plays a running city through free energy, overlapping buildings, awards won during a visit to a
 * friend, a doubled quest prize and a camera that stops. A test sets up the profile with Begins,
 * acts through the game's controllers or by taps, and then checks counts and states. Awards go to
 * the server's city first and to the client after that, so that both sides hold the same goods.
 */
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/population.h"
#include "city/map/map.h"
#include "city/profile/award_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/social/social_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "local/stored_object.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

struct Citizen : Mayor {
  // Granted by the server, and not yet shown.
  Resources Earns(std::string_view type, int count) {
    // One array feeds both sides: the server's city gets it, and the resources returned are read
    // from it. The caller must still hand them to the profile or to AwardController.
    const JsonArray awards = JsonArray::Of(JsonObject{{"type", type}, {"count", count}});
    servers->city->AddAwards(awards);
    servers->city->HasChanged();
    return Resource::DeserializeFromJsonArray(awards);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Citizen, "free energy: it costs nothing until its time is over, and is never given twice") {
  Begins({.energy = 50});
  const auto isFree = [] { return TheProfile().ProtectEnergy->ProtectEnergyIsActive.Get(); };
  const auto spends = [] { TheCurrencies().UseResource(*New<Resource>(AwardType::energy, 5)); };
  TheProfile().AddResources(Earns("protectEnergy", 600));
  WaitsUntil("it is free", isFree);
  spends();
  CHECK(Has(AwardType::energy) == 50);
  Waits(1);
  Looks("free");
  TheProfile().AddResources(Earns("protectEnergy", 600));
  // The second grant is added to what is left of the first: 600 + 600 seconds, less the two or so
  // that have passed. Approx takes a relative epsilon, so 0.01 allows about 12 seconds either way.
  CHECK(TheProfile().ProtectEnergy->GetDuration().TotalSeconds() == doctest::Approx(1198).epsilon(0.01));
  Waits(1);
  Restarts(TimeSpan::Seconds(300));
  CHECK(isFree());
  // The time goes on running while the game is closed: about 1197 less the 300 of the restart
  // leaves some 897, which is within 2 percent of 890.
  CHECK(TheProfile().ProtectEnergy->GetDuration().TotalSeconds() == doctest::Approx(890).epsilon(0.02));
  LetsPass(TimeSpan::Seconds(900));
  WaitsUntil("it costs again", [&] { return !isFree(); });
  TheProfile().AddResources(Earns("protectEnergy", 60));
  WaitsUntil("it is free", isFree);
  CHECK(TheProfile().ProtectEnergy->GetDuration().TotalSeconds() <= 60);
  LetsPass(TimeSpan::Seconds(61));
  WaitsUntil("it costs again", [&] { return !isFree(); });
}

TEST_CASE_FIXTURE(Citizen, "overlaps: what can be stored makes way, and what cannot is reported") {
  constexpr int school = 41;
  static constexpr Vestra::Vector2i closedGround{154, 106};
  ExpectsError("#INTERSECTED_ENTITIES");
  Begins({.city = [](const JsonObject& city) {
    Add(city, 11);
    // 901 shares its cell with the building that Add has put up, while 902 lies on closed ground.
    // Both have to end in the warehouse, and the one from Add keeps its place.
    PutEntity(city, school, 901, addedCell);
    PutEntity(city, school, 902, closedGround);
    for (const int id : {901, 902})
      city["readyBuildings"].AsObject().Set(std::to_string(id), JsonObject{{"sceneId", id}});
  }});
  Waits(1);
  Looks("repaired");
  for (const int id : {901, 902}) CHECK(OwnCity().Entities.TryGetEntityBySceneId(id)->Stored());
  CHECK_FALSE(Added().Stored());
  const int room = TheProfile().Population->Max();
  Restarts();
  CHECK(TheProfile().Population->Max() == room);
}

TEST_CASE_FIXTURE(Citizen, "awards: whoever leaves for a friend's town has them at once") {
  // AwardType::cash is the count of diamonds. Starting from none, the 7 and later the 14 can come
  // only from the two awards.
  Begins({.level = 3, .diamonds = 0});
  AwardController::GiveAwards(Earns("cash", 7), ShowAwardType::drop);
  Waits(0.1f);
  FriendProfileController& visit = *FriendProfileController::Instance;
  visit.LoadFriendCity(TheSocial().GetFriendById(1001));
  WaitsUntil("her city is shown", [&] { return !visit.IsLoading(); }, 20);
  CHECK(Has(AwardType::cash) == 7);
  AwardController::GiveAwards(Earns("cash", 7), ShowAwardType::drop);
  Waits(0.1f);
  visit.LeaveFriendCity();
  WaitsUntil("he is at home", [&] { return !visit.Friend && !TheMap().IsFriend; }, 20);
  CHECK(Has(AwardType::cash) == 14);
  Waits(2);
}

TEST_CASE_FIXTURE(Citizen, "awards: how to put up a first building is shown at home, wherever he wins it") {
  constexpr int itemOfBuilding = 16801;
  Begins({.level = 8, .unseenTutorials = {InTimeTutorialController::PLACE_FROM_WAREHOUSE}});
  FriendProfileController& visit = *FriendProfileController::Instance;
  visit.LoadFriendCity(TheSocial().GetFriendById(1001));
  WaitsUntil("her city is shown", [&] { return !visit.IsLoading(); }, 20);
  const JsonObject prize{{"type", "item"}, {"itemId", itemOfBuilding}, {"count", 1}};
  servers->city->AddAwards(JsonArray::Of(prize));
  AwardController::GiveAwards({Resource::DeserializeFromJson(prize)}, ShowAwardType::drop);
  // Five seconds give the hint time to come up in the friend's town; without them the next check
  // could pass before anything had a chance to show.
  Waits(5);
  CHECK_FALSE(CanSee("Something new for your town!"));
  visit.LeaveFriendCity();
  Sees("Something new for your town!", 30);
}

TEST_CASE_FIXTURE(Citizen, "quest: a film pays its prize a second time") {
  Begins({.level = 4, .coins = 400, .city = [](const JsonObject& city) {
            const JsonArray complete = city["quests"].AsObject()["complete"].AsArray();
            for (const int id : {1001, 1002, 201, 101, 102, 118, 103, 104, 105, 119, 106, 107, 120, 108, 121,
                                 126,  109,  110, 122, 401, 402, 403, 404, 405, 406, 407, 408, 409, 451})
              complete.Add(id);
            Give(city, 101, 6);
          }});
  // doctest runs the body anew for each SUBCASE, from Begins on: once with 2 prizes expected, and
  // once with the film ended early and 1.
  int prizes = 2;
  SUBCASE("watched") {}
  SUBCASE("broken off") {
    services->script->Plan("ads.show", {.reason = "ClosedEarly"});
    prizes = 1;
  }
  Taps(Named("QuestButton"));
  Waits(1);
  Taps(Named("Buttons/Use"));
  Waits(0.5f);
  Taps(Named("Buttons/Use"));
  Waits(2);
  Looks("thanks");
  Taps(Named("Buttons/Double"));
  WaitsUntil("the prizes have come", [&] { return HasItem(111) == prizes; }, 20);
  // The wait above ends as soon as the count is right, so a prize too many would show only after
  // this one.
  Waits(3);
  CHECK(HasItem(111) == prizes);
}

TEST_CASE_FIXTURE(Citizen,
                  "windows: the town stands still behind a large one, also when the screen changes") {
  Begins();
  bool isStill = false;
  TheWindows().OnCameraStop.Add(Process(), [&] { isStill = true; });
  TheWindows().OnCameraStart.Add(Process(), [&] { isStill = false; });
  Taps(Named("QuestButton"));
  Waits(1);
  CHECK(isStill);
  Looks("upright");
  // A start event without a stop after it would leave isStill false, so the next check catches a
  // resize that sets the town moving behind the window.
  Resizes(960, 720);
  Waits(1);
  CHECK(isStill);
  Looks("broad");
  Resizes(540, 960);
  Waits(1);
  PressesBack();
  Waits(1);
  CHECK_FALSE(isStill);
  Looks("alive");
}
