/*
 * Sends the player to the places beyond the town and checks the journeys, the digging and the
 * building there, and what is kept over a restart. OpensTheWays edits the saved city before it is
 * loaded, Travels then goes by way of the map, and Arrives waits until the new location is ready.
 * Entities belong to the loaded map, so they are looked up after an arrival or a restart. Digging
 * draws on a strength of its own, which ties the obstacles, the locked zones and the energy window
 * together.
 */
#include "city/economy/disaster_controller.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/obstacle_entity.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/strikes.h"
#include "journeys/kit/windows.h"
#include "platform/stream/broker.h"
#include "platform/ui/ui_view.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;
using Vestra::Vector2i;

namespace {

// Adds to Mayor the steps that the journeys share: setting out, arriving, asking the shop and
// digging.
struct Traveller : Mayor {
  // Adds fourteen quests to those already complete and leaves the others as they are. It must run
  // while the city is being prepared, since it writes into the saved data and not into the running
  // game.
  static void OpensTheWays(const JsonObject& city) {
    for (const int quest : {9300, 9301, 9302, 9320, 9321, 430, 431, 432, 9330, 9331, 9332, 9340, 9341, 9342})
      city["quests"].AsObject()["complete"].AsArray().Add(quest);
  }
  static int Strength() { return TheProfile().ExpeditionEnergy->Value(); }

  // The island is the name on the map and the location is the id it loads. They can differ by more
  // than a capital, as "Highlands" and "nagor" or "Town" and "def" do.
  void Travels(std::string_view island, std::string_view location) {
    Taps(Named("MapWindowButton"));
    Waits(2.5f);
    Taps(Named(Format("{}/Island", island)));
    Waits(0.5f);
    Looks(Format("map {}", location));
    Taps("Go there");
    Arrives(location);
  }
  void Arrives(std::string_view location) {
    WaitsUntil("he has arrived",
               [&] { return TheMap().IsLoaded && TheMap().CurrentLocation->Id == location; });
    Waits(3);
    Looks(location);
  }
  // Not everything can be built everywhere, and the shop says why.
  void SeesInShop(const char* reason) {
    Taps(Named("ShopButton"));
    Sees(reason);
    Waits(1);
    Looks("shop");
    Taps(Named("EntityItem(Clone)/Hint"));
    Waits(1);
    Looks("hint");
    PressesBack();  // out of the hint, then out of the shop
    PressesBack();
    SeesNoWindow();
    Waits(1);
  }
  // The first tap shows the price.
  void Digs(Vector2i cell) {
    // The obstacle is held by pointer, because its cell may be empty by the time the digging ends.
    // Something must stand on the cell when this is called.
    const Ptr<Entity> obstacle = *StandingOn(cell);
    TapsOn(*obstacle);
    Waits(0.5f);
    Looks("price");
    TapsOn(*obstacle);
    Waits(1);
    Looks("digging");
    // Leaving the queue does not mean that the obstacle is gone: it also ends when the strength
    // runs out, and then the rest of it stays. Callers have to check the cell themselves.
    WaitsUntil("he has done", [&] { return !TheMap().ExpeditionCharacter->IsObstacleInQueue(*obstacle); });
  }
};

}  // namespace

TEST_CASE_FIXTURE(Traveller, "travels: Escape turns nobody round, and who sets out anew arrives there") {
  Begins({.level = 12, .city = OpensTheWays});
  const auto isOnHisWay = [] { return static_cast<bool>(TheLoader().CurrentLoader); };
  TheLoader().LoadLocationAsync("sands");
  // Sends the back key about every 0.02 seconds for as long as the loader is there, so that no
  // stage of the journey is left untried.
  for (; isOnHisWay(); Waits(0.02f)) Publish(ViewButtonMessage{"Back"});
  CHECK(TheMap().CurrentLocation->Id == "sands");
  CHECK_FALSE(TheWindows().IsAnyWindowInQueueOrOpen());

  // Sets out again at once, then 0.05 and 0.1 after the town has loaded, to meet what is left of
  // the journey before at different moments.
  for (const float later : {0.f, 0.05f, 0.1f}) {  // while the last steps of the first journey run
    CAPTURE(later);
    TheLoader().LoadLocationAsync("def");
    WaitsUntil("the town is there", [] { return TheMap().IsLoaded; });
    Waits(later);
    TheLoader().LoadLocationAsync("sands");
    WaitsUntil("he has arrived", [&] { return !isOnHisWay(); });
    // The second pair of brackets is needed: CHECK cannot take an expression apart at &&, and so
    // it sees a single bool.
    CHECK((TheMap().IsLoaded && TheMap().IsExpedition()));
    Waits(1);
  }
}

TEST_CASE_FIXTURE(Traveller, "travels: a fire abroad burns on when he is led there") {
  constexpr int fireStation = 47, cottage = 1;
  Begins({.level = 20, .city = [](const JsonObject& city) {
            OpensTheWays(city);
            Add(city, fireStation);
            // Moves the cottage abroad in the saved city, so that it is already there when the
            // game starts in the town.
            Vestra::FindIn(city["entities"].AsArray(), "sceneId", cottage)->Set("location", "winter");
          }});
  BuildingEntity& house = *OwnCity().Entities.TryGetEntityBySceneId(cottage)->As<BuildingEntity>();
  // Set alight while the player is still at home. The loading of the other map must neither put
  // the fire out nor lose it.
  TheProfile().DisasterController->GetActiveDisaster(DisasterType::fire)->SetBuildingBurning(house);
  Travels("Winter", "winter");
  CHECK(house.IsIn(EntityStateType::Disastering));
}

TEST_CASE_FIXTURE(Traveller, "travels: abroad, too, the news lead to the stickerbook") {
  Begins({.level = 12, .city = OpensTheWays});
  Restarts();  // the first day brings none
  ClosesAllWindows(*this);
  Travels("Sands", "sands");
  Taps(Named("LeftPanel/Setting"));
  Taps(Named("NewsTab"));
  Taps(Named("Buttons/Go"));
  WaitsUntil("the book is pointed at", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(0.6f);
  // Taps where the lesson points and not on a named button, so the hole itself must lie over the
  // way to the book.
  Taps(MiddleOfHole());
  WaitsUntil("it opens", [] { return TheWindows().IsAnyWindowOpen(); });
}

TEST_CASE_FIXTURE(Traveller, "sands: digging opens a zone, and what is half dug stays so") {
  constexpr Vector2i gate{19, 15}, palm{18, 18}, beyond{24, 16};
  Begins({.level = 12, .city = OpensTheWays});
  Travels("Sands", "sands");
  // Makes sure that the zone is locked at first, or its being open after the gate is dug would
  // prove nothing.
  CHECK(TheMap().ZoneManager->IsZoneLocked(beyond.x, beyond.y));
  Digs(gate);
  Waits(2);
  Looks("opened");
  CHECK_FALSE(StandingOn(gate));
  CHECK_FALSE(TheMap().ZoneManager->IsZoneLocked(beyond.x, beyond.y));

  // What is left after the gate, and therefore what the palm will take. It has to lie between 0
  // and 12, so that the palm is begun but not finished: with 8 left, 8 go into it and 4 remain to
  // be dug.
  const int spent = Strength();
  REQUIRE(spent > 0);
  REQUIRE(spent < 12);
  Digs(palm);
  Waits(5);
  CHECK(Strength() == 0);
  // His position is kept as well, so after the restart both the palm and the digger must be as
  // they were left.
  const Vector2i place = TheMap().ExpeditionCharacter->GetPosition();
  Restarts();
  Travels("Sands", "sands");
  CHECK(StandingOn(palm)->As<ObstacleEntity>()->EnergyHealth == 12 - spent);
  CHECK(TheMap().ExpeditionCharacter->GetPosition() == place);
  CHECK_FALSE(TheMap().ZoneManager->IsZoneLocked(beyond.x, beyond.y));
}

TEST_CASE_FIXTURE(Traveller, "sands: who had dug up everything finds something to dig, and his ways open") {
  constexpr Vector2i fern{16, 16}, gate{19, 15}, beyond{24, 16};
  Begins({.level = 12, .city = [](const JsonObject& city) {
            OpensTheWays(city);
            // The place counts as laid out already, yet the saved city is given no obstacles for
            // it, as if everything had been dug up.
            city.Set("placedLocations", JsonObject{{"sands", true}});
            const JsonObject stoodHere{{"x", fern.x}, {"y", fern.y}};
            // He is made to stand on the very cell where the fern will grow, and still has to be
            // able to dig it.
            city["clientVars"].AsObject().Set("CHARACTER_POSsands", stoodHere);
          }});
  Travels("Sands", "sands");
  REQUIRE(StandingOn(gate));
  // The gate stands again, but the zone beyond it is open, unlike on a first visit, where the gate
  // has to be dug before.
  CHECK_FALSE(TheMap().ZoneManager->IsZoneLocked(beyond.x, beyond.y));
  Digs(fern);
  Waits(2);
  CHECK_FALSE(StandingOn(fern));
  Restarts();
  Travels("Sands", "sands");
  // The obstacles are not laid out afresh at the next visit: the fern that he dug stays away, and
  // the gate that he left still stands.
  CHECK_FALSE(StandingOn(fern));
  CHECK(StandingOn(gate));
}

TEST_CASE_FIXTURE(Traveller, "valley: only the keeper answers, and the fog leaves when his house stands") {
  constexpr Vector2i keeper{30, 30}, thicket{26, 27};
  Begins({.level = 12, .city = [](const JsonObject& city) {
            OpensTheWays(city);
            city["player"].AsObject().Set("material", 500);
            Give(city, 103, 4);
          }});
  Travels("Valley", "valley");
  Looks("cursed");
  LookAt({46, 30});
  Waits(4);
  Looks("sign");
  TapsOn(*StandingOn(thicket));
  Waits(0.5f);
  // Until the keeper is woken, a tap on the thicket brings a hint and no price. The end of the
  // case taps the same thicket again and does see the price.
  CHECK_FALSE(CanSee(Named("RemoveObstaclePrice(Clone)")));
  Sees("Wake the keeper of the valley first");
  Taps("Show me");
  Waits(3);
  Looks("keeper");
  TapsOn(*StandingOn(keeper));  // sends the pointing hand away
  Waits(1);
  TapsOn(*StandingOn(keeper));
  Taps("Start");
  Waits(3);
  TapsOn(*StandingOn(keeper));  // sends the pointing hand away
  const BuildingEntity& house = *StandingOn(keeper)->As<BuildingEntity>();
  // One round for each step of the house. The step number must pass the one just handed in before
  // the next round starts, or the next tap could come while the old step is still being built.
  for (int step = 0; step < house.BuildStepsCount(); ++step) {
    Waits(2);
    TapsOn(house);
    Taps("Hand in");
    Taps(Named("Buttons/Build"));
    WaitsUntil("the step is done", [&] { return house.CurrentBuildStepNumber() > step; });
  }
  Taps("Collect");
  // Gives the fog time to leave before the picture is taken and the thicket tried again.
  Waits(18);
  Looks("free");
  LookAt({57, 15});
  Taps(Cell({57, 15}));
  Waits(0.1f);
  Looks("spring");
  LookAt(thicket);
  TapsOn(*StandingOn(thicket));
  Sees(Named("RemoveObstaclePrice(Clone)"));
}

TEST_CASE_FIXTURE(Traveller, "snowfields and highlands: each has a landmark, and room for houses") {
  struct Place {
    std::string_view island, id;
    int landmark;
  };
  Begins({.level = 20, .city = OpensTheWays});
  for (const Place& place : {Place{"Winter", "winter", 3020}, Place{"Highlands", "nagor", 3029}}) {
    Travels(place.island, place.id);
    // Looked up after the arrival and inside the loop, since each place has its own landmark.
    const BuildingEntity& landmark = *OwnCity().GetEntityByEntityId(place.landmark)->As<BuildingEntity>();
    // One tap for each step is enough here, with no goods to hand in. The wait after the loop
    // covers the last step.
    for (int step = 0; step < landmark.BuildStepsCount(); ++step) {
      TapsOn(landmark);
      Waits(3);
    }
    WaitsUntil("it stands", [&] { return landmark.IsBuildingFinished(); });
    Looks(Format("{} landmark", place.id));
    LookAt({57, 23});
    Waits(1);
    Looks(Format("{} forest", place.id));
    LookAt({20, 137});
    WaitsUntil("something drives along the road",
               [] { return TheMap().Units->FindBelow<MObjectBehaviour>(); });
    Waits(8);
    Looks(Format("{} road", place.id));
    Taps(Named("TopLeftPanel/ShopButton"));
    Waits(1);
    CHECK_FALSE(CanSee("It belongs to another place."));
    PressesBack();
    SeesNoWindow();
  }
  LookAt({55, 28});
  Waits(6);
  Looks("bumper cars");
}

TEST_CASE_FIXTURE(Traveller, "valley: a quest that is done at home builds its keeper's step in a preview") {
  constexpr int keeper = 3037, warmFire = 9311;
  Begins({.level = 12, .city = [](const JsonObject& city) {
            OpensTheWays(city);
            PutEntity(city, 13, addedId, {}, true);
          }});
  Travels("Valley", "valley");
  CHECK(TheMap().Background->GetSurfaceTypeAtPoint({}) == SurfaceType::valley_grass);
  SeesInShop("It belongs to another place.");
  Taps(Named("WarehouseButton"));
  Sees("Go there");
  Waits(1);
  Looks("warehouse in the valley");
  PressesBack();
  SeesNoWindow();
  Waits(1);
  TapsOn(*OwnCity().GetEntityByEntityId(keeper));
  Taps("Start");
  Waits(6);
  Looks("keeper");
  // The keeper's house was begun on the spot, and the restart brings him back to the town, where
  // the quest has to be handed in.
  Restarts();
  REQUIRE(TheMap().CurrentLocation->Id == "def");
  const auto handsIn = [&] {
    QuestsWindow::OpenWindow(warmFire);
    Taps(Named("Buttons/Use"));
    Sees("Build on");
  };
  IsKilledThroughout(*this, handsIn, [&] {
    // Both or neither: wherever the game is killed, the quest may not be finished without its step
    // waiting to be built, nor the step wait for a quest that is still open.
    CHECK(TheQuests().IsQuestFinished(warmFire) == TheGlobalQuests().IsQuestPending(warmFire));
  });
  QuestsWindow::OpenWindow(warmFire);
  Taps(Named("Cooldown/Build"));
  Sees("Go there");
  Waits(4);
  Looks("preview");
  // Exactly one step, however often the handing in was broken off and repeated before.
  CHECK(OwnCity().GetEntityByEntityId(keeper)->As<BuildingEntity>()->CurrentBuildStepNumber() == 1);
  Taps("Go there");
  // The journey starts from the preview and not from the map, so Arrives is used without Travels.
  Arrives("valley");
}

TEST_CASE_FIXTURE(Traveller, "sands: he digs for energy, takes the daily ration, and sails home") {
  Begins({.level = 12, .city = OpensTheWays});
  Travels("Sands", "sands");
  CHECK(TheMap().Background->GetSurfaceTypeAtPoint({}) == SurfaceType::sand);
  CHECK_FALSE(CanSee("Shop"));  // nothing can be built there
  CHECK_FALSE(CanSee("Storage"));
  const Vestra::Vector2i bush{16, 16};
  // A long press shows the name and what the bush hides. The short taps that follow show the price
  // and then dig.
  Holds(Footprint(*StandingOn(bush)), 1.5f);
  Sees("Fern");
  Waits(0.5f);
  Looks("what it hides");
  Taps(Footprint(*StandingOn(bush)));
  Waits(1);
  Looks("bush");
  Taps(Footprint(*StandingOn(bush)));
  WaitsUntil("the bush has gone", [&] { return !StandingOn(bush); }, 20);
  Taps(Named("ExpeditionEnergy"));
  Sees("Daily ration");
  Waits(1);
  Looks("energy");
  Taps(Named("Free/Button"));
  Waits(2);
  const auto strength = [] { return TheProfile().ExpeditionEnergy->Value(); };
  // Read after the free ration, so that the rise awaited below can come from the film alone.
  const int before = strength();
  Taps(Named("Film/Button"));
  Sees(Named("FullScreenAwardView(Clone)"));
  Waits(1);
  Looks("for a film");
  WaitsUntil("the film has paid", [&] { return strength() > before; }, 20);
  Waits(2);
  PressesBack();
  SeesNoWindow();
  Travels("Town", "def");
}
