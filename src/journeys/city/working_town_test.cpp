/*
 * Plays the running town: rent, factories, crafts, fires, floods, building, levels and energy.
 * Begins starts a city, often edited as JSON first; then taps and lapses of time drive it, while
 * the checks read the profile and the entities directly. After Restarts the journeys look their
 * entities up again, and what they check there must have been saved. Across Minimises and LetsPass
 * they keep using the same references. Added() is what the setup put in, and StandingOn finds
 * things by their cell.
 */
#include "city/economy/disaster_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/production_queue_state.h"
#include "city/feature_windows/inventory/use_item.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/social/help_manager.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/windows/base_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;
using Vestra::Vector2i;

namespace {

constexpr int bakeryId = 21, joinery = 51, fireStation = 47, bench = 121, magnet = 100031;
constexpr int mayorsHouse = 1;  // in all its forms
constexpr Vector2i firstCottage{126, 112}, kioskCell{132, 116};

struct Foreman : Mayor {
  // The entity is bound once, when the call begins, while its state is asked anew on each try.
  // Where an upgrade changes the entity itself, look Added() up inside the condition, as the
  // journey of the mayor's house does.
  void WaitsFor(const Entity& entity, EntityStateType state) {
    WaitsUntil(Format("it is in the state {}", ToText(state)), [&] { return entity.IsIn(state); });
  }
  // Returns when it has been taken, and is in the purse.
  void Collects(Entity& building) {
    REQUIRE(building.IsIn(EntityStateType::Loot));
    TapsOn(building);
    Waits(7);
    CHECK_FALSE(building.IsIn(EntityStateType::Loot));
  }
  // Needs a site at step 0. With three steps it taps and waits for the number to pass 0, 1 and 2;
  // on a site already at step 1 the first wait would end at once, and the taps would run ahead of
  // the work.
  void Builds(const BuildingEntity& site) {
    for (int step = 0; step < site.BuildStepsCount(); ++step) {
      TapsOn(site);
      WaitsUntil("the step is done", [&] { return site.CurrentBuildStepNumber() > step; });
    }
  }
  // Reads the state as a TimerState, so callers first wait for or require Timer.
  static TimeSpan TimeLeftOf(const Entity& entity) { return entity.StateAs<TimerState>()->TimeLeft(); }
};

}  // namespace

TEST_CASE_FIXTURE(Foreman, "town: flowers raise the rent of the houses near them, also after a restart") {
  Begins({.coins = 0});
  Restarts();
  Waits(1);
  // Looked up after the restart, since these journeys carry no reference to an entity over one.
  SimpleEntity& cottage = *StandingOn(firstCottage)->As<SimpleEntity>();
  const int bonus = cottage.GetCurrentSimpleEntityBonus();
  REQUIRE(bonus > 0);
  Collects(cottage);
  // Adding 99 before the division lifts any fraction to a whole coin: a bonus of 7 gives 2140 + 99
  // = 2239, so 22 coins for 21.4, while a bonus of 5 gives exactly 21.
  CHECK(Has(AwardType::money) == (20 * (100 + bonus) + 99) / 100);  // rounded up
}

TEST_CASE_FIXTURE(Foreman, "town: a magnet brings the whole rent, with what flowers add to it") {
  static constexpr int cottage = 1;
  static constexpr auto hasOnlyACottage = [](const JsonObject& city) {
    Give(city, magnet, 1);
    const auto entities = city["entities"].AsArray();
    // Runs from the end, because RemoveAt moves later entries down and a forward loop would skip
    // one. The test comes before the decrement, so the unsigned index stops at 0 and an empty
    // array is left alone.
    for (std::size_t i = entities.Size(); i-- > 0;) {
      const int id = entities[i].AsObject().GetNonNullInt("sceneId");
      if (id >= 40 && id <= 45) entities.RemoveAt(i);
    }
  };
  SUBCASE("at home") { Begins({.coins = 0, .city = hasOnlyACottage}); }
  SUBCASE("in a place where he has not been since the start") {
    Begins({.coins = 0, .city = [](const JsonObject& city) {
              hasOnlyACottage(city);
              for (const JsonValue& entity : city["entities"].AsArray()) {
                const int id = entity.AsObject().GetNonNullInt("sceneId");
                if (id == cottage || id > 45) entity.AsObject().Set("location", "winter");
              }
            }});
  }
  Waits(1);
  Taps(Named("CollectButton"));
  Taps(Named("Magnet/Use"));
  WaitsUntil("it is collected",
             [] { return !OwnCity().Entities.TryGetEntityBySceneId(cottage)->IsIn(EntityStateType::Loot); });
  Waits(7);
  CHECK(Has(AwardType::money) == 22);
}

TEST_CASE_FIXTURE(Foreman,
                  "town: a factory and a shop are started, hurried and emptied, with restarts between") {
  Begins({.level = 4, .coins = 100, .diamonds = 10, .city = [](const JsonObject& city) {
            Add(city, bakeryId);
          }});
  TapsAdded();
  Taps("20");
  WaitsFor(Added(), EntityStateType::Timer);
  Restarts();
  TapsAdded();
  Waits(0.5f);
  Looks("hurry");
  Taps(Named("Buttons/Finish"));
  WaitsFor(Added(), EntityStateType::Loot);
  Restarts();
  CHECK(Has(AwardType::cash) == 9);
  const int goods = Has(AwardType::material);
  Collects(Added());
  CHECK(Has(AwardType::material) > goods);

  const int stock = Has(AwardType::material);
  TapsOn(*StandingOn(kioskCell));
  Waits(0.5f);
  Looks("stocking");
  TapsOn(*StandingOn(kioskCell));
  WaitsFor(*StandingOn(kioskCell), EntityStateType::Timer);
  Restarts(TimeSpan::Hours(1));
  CHECK(Has(AwardType::material) == stock - 5);
  Collects(*StandingOn(kioskCell));
  // The 100 coins less 20 for the bakery's work, then 60 from the kiosk.
  CHECK(Has(AwardType::money) == 80 + 60);
}

TEST_CASE_FIXTURE(Foreman, "town: crafts wait in line, and are collected in any order") {
  Begins({.level = 6, .diamonds = 20, .city = [](const JsonObject& city) {
            Add(city, joinery), Give(city, 101, 20), Give(city, 102, 20);
          }});
  const auto slot = [](int index) -> SceneObject& {
    return TheWindows().CurrentWindow()->Object().FindChild("Content/Queue/Slots")->Child(index);
  };
  const auto queue = [] { return Added().StateAs<ProductionQueueState>(); };
  TapsAdded();
  for (int i = 0; i < 3; ++i) Taps("Make");
  // Slot 3 is the fourth place, and the tap buys it: 20 diamonds become 15, and the restart below
  // must still find four places.
  Taps(slot(3));
  Gets(AwardType::cash, 15);
  WaitsUntil("the first one is made", [&] { return queue()->InProgress(); });
  Waits(0.5f);
  Looks("queue");
  Taps(slot(0));
  WaitsUntil("the second one is made", [&] { return queue()->IsAnyComplete() && queue()->InProgress(); });
  Restarts(TimeSpan::Seconds(130));
  CHECK(Added().As<CraftEntity>()->ProductionSlotsCount() == 4);
  // In the 130 seconds the second craft is done and the third is not. Of the two that are ready,
  // the tap on slot 1 below takes the one that is not at the front.
  REQUIRE(queue()->CompleteProductionIds().size() == 2);
  LookAt(addedCell);
  Waits(1);
  Looks("ready");
  TapsAdded();
  Taps(slot(1));
  GetsItem(bench, 1);
  Restarts(TimeSpan::Minutes(2));
  LookAt(addedCell);
  Waits(1);
  Looks("bubble");
  Taps(Named("Item/Disc"));
  Waits(7);
  // One bench came from the slot and the disc brings the other two, so the queue is empty and the
  // joinery is back in Waiting.
  GetsItem(bench, 3);
  CHECK(Added().IsIn(EntityStateType::Waiting));
}

TEST_CASE_FIXTURE(Foreman, "town: what has no room in the store stays where it was made") {
  constexpr int most = 200;
  Begins({.level = 6, .city = [](const JsonObject& city) {
            // One short of the limit: there is room for the first of the two benches, while the
            // second must stay in the queue, also after a restart.
            Add(city, joinery), Give(city, 101, 20), Give(city, 102, 20), Give(city, bench, most - 1);
          }});
  const auto isReady = [] { return Added().StateAs<ProductionQueueState>()->IsAnyComplete(); };
  TapsAdded();
  Taps("Make");
  Taps("Make");
  Restarts(TimeSpan::Minutes(10));
  LookAt(addedCell);
  Taps(Named("Item/Disc"));
  GetsItem(bench, most);
  Waits(1);
  Taps(Named("Item/Disc"));
  Sees("There is no room for more of this. Use some first.");
  Restarts();
  CHECK(isReady());
  CHECK(HasItem(bench) == most);
}

TEST_CASE_FIXTURE(Foreman, "town: a fire holds a shop's work up until it is put out, or burns out") {
  Begins({.level = 10, .coins = 500, .city = [](const JsonObject& city) {
            const auto entities = city["entities"].AsArray();
            // The kiosk is all that can burn.
            for (std::size_t i = entities.Size(); i-- > 0;) {
              if (entities[i].AsObject().GetInt("entityId") < 20) entities.RemoveAt(i);
            }
            // Set replaces the whole section, so Add has to come after it: Add enters its own
            // building there, and that entry would be lost.
            city.Set("readyBuildings", JsonObject{{"45", JsonObject{{"sceneId", 45}}}});
            Add(city, fireStation);
            Give(city, magnet, 1);
          }});
  Entity& kiosk = *StandingOn(kioskCell);
  const auto catchesFire = [&] {
    TheProfile().DisasterController->DoCheatFire();
    REQUIRE(kiosk.IsIn(EntityStateType::Disastering));
  };
  TapsOn(kiosk);
  TapsOn(kiosk);
  WaitsFor(kiosk, EntityStateType::Timer);
  const TimeSpan left = TimeLeftOf(kiosk);
  catchesFire();
  constexpr int rosa = 1001;
  HelpManager& helps = *TheProfile().HelpManager;
  (helps.Helpers[rosa] = New<HelpInfo>(rosa))->AddHelp(kiosk.SceneId, "key");
  helps.OnHelpUpdated();
  LetsPass(TimeSpan::Minutes(5));
  Waits(1);
  Looks("fire");
  CHECK_FALSE(CanSee(Named("Body/Friend")));  // no helper walks into it
  Taps(Named("CollectButton"));
  Taps(Named("Magnet/Use"));
  WaitsFor(Added(), EntityStateType::Timer);
  Waits(1);
  CHECK(kiosk.IsIn(EntityStateType::Disastering));  // nor does a magnet reach into it
  TapsOn(kiosk);
  Waits(1.5f);
  Looks("firemen");
  WaitsFor(kiosk, EntityStateType::Timer);
  // The minutes of burning must not count as work. Had the kiosk had 8 minutes left, it must still
  // have more than 7:59 now; a clock that ran on would show less than 3.
  CHECK(left - TimeLeftOf(kiosk) < TimeSpan::Seconds(1));
  // Putting the fire out cost 100 of the 500 coins. The second fire is left to burn out, and the
  // purse stays at 400.
  CHECK(Has(AwardType::money) == 400);
  Sees(Named("Body/Friend"));

  Waits(5);
  catchesFire();
  LetsPass(TimeSpan::Minutes(10));
  CHECK(kiosk.IsIn(EntityStateType::Timer));
  CHECK(Has(AwardType::money) == 400);

  TheProfile().DisasterController->ClearTimer();  // the next day
  catchesFire();
  kiosk.SetFirstState();  // something else begins in it
  CHECK_FALSE(TheProfile().DisasterController->IsDisastering(DisasterType::fire));
  catchesFire();
  Restarts();  // its server has not heard that its work was given up
}

TEST_CASE_FIXTURE(Foreman, "town: after the day's fires the next one comes on another day") {
  Begins({.level = 10, .city = [](const JsonObject& city) { Add(city, fireStation); }});
  DisasterContainer& fire = *TheProfile().DisasterController->GetActiveDisaster(DisasterType::fire);
  int fires = 0;
  TheProfile().DisasterController->OnDisasterStart.Add(fire, [&fires] { ++fires; });
  const auto plays = [&](int hours) {
    for (int i = 0; i < 4 * hours; ++i) LetsPass(TimeSpan::Minutes(15));
  };
  // Goes on to the last hour of the same day: begun at 14:20, 9 hours make 36 steps and end at
  // 23:20. The 5 hours after that cross midnight to 04:20, by when a second day's fires must have
  // come.
  plays(23 - DateTime::Now().Hour());
  CHECK(fires == fire.data->DayLimit);
  plays(5);
  CHECK(fires == 2 * fire.data->DayLimit);
}

TEST_CASE_FIXTURE(Foreman, "town: what was begun or burns goes on while the game is in the background") {
  constexpr TimeSpan away = TimeSpan::Minutes(2);
  Begins({.level = 12, .city = [](const JsonObject& city) { Add(city, fireStation); }});
  Entity& kiosk = *StandingOn(kioskCell);
  TapsOn(kiosk);
  TapsOn(kiosk);
  TapsAdded();
  // Short enough to catch the station still in Preparing, since the journey is about leaving at
  // that very moment.
  Waits(0.3f);
  REQUIRE(Added().IsIn(EntityStateType::Preparing));
  Minimises(away);
  CHECK(kiosk.IsIn(EntityStateType::Loot));
  REQUIRE(Added().IsIn(EntityStateType::Timer));
  const TimeSpan left = TimeLeftOf(Added());
  // Shows that the two minutes away counted. A work of 10 minutes must have less than 600 - 120 +
  // 2 = 482 seconds left; begun only on the return, it would have nearly all 600.
  CHECK(left < Added().Data->BuildingData->Productions.Find(1)->Time - away + TimeSpan::Seconds(2));

  DisasterContainer& fire = *TheProfile().DisasterController->GetActiveDisaster(DisasterType::fire);
  fire.SetBuildingBurning(*Added().As<BuildingEntity>());
  // The fire holds the work up, so the time away has to cover one after the other: the whole fire,
  // then what was left of the work, and a second to spare.
  Minimises(fire.data->ActiveTimeSec + left + TimeSpan::Seconds(1));
  CHECK(Added().IsIn(EntityStateType::Loot));
}

TEST_CASE_FIXTURE(Foreman, "town: a craft is made while the game is in the background") {
  Begins({.level = 6, .city = [](const JsonObject& city) {
            Add(city, joinery), Give(city, 101, 20), Give(city, 102, 20);
          }});
  TapsAdded();
  Taps("Make");
  Waits(0.3f);
  const auto& queue = *Added().StateAs<ProductionQueueState>();
  REQUIRE(queue.IsPreparing());
  Minimises(TimeSpan::Minutes(3));
  CHECK(queue.IsAnyComplete());
}

TEST_CASE_FIXTURE(Foreman, "town: a house that becomes the next one pays its ripe rent, though it burns") {
  Begins({.level = 10, .coins = 0, .city = [](const JsonObject& city) { Add(city, fireStation); }});
  DisasterContainer& fire = *TheProfile().DisasterController->GetActiveDisaster(DisasterType::fire);
  BuildingEntity& cottage = *StandingOn(firstCottage)->As<BuildingEntity>();
  REQUIRE(cottage.IsIn(EntityStateType::Loot));
  fire.SetBuildingBurning(cottage);
  // Upgrading a burning house with its rent uncollected must end the fire, keep the flowers' bonus
  // and pay the rent out. He began with no coins, so those at the end show that it was paid.
  OwnCity().UpgradeEntity(cottage.SceneId);
  CHECK_FALSE(fire.IsActive());
  CHECK(StandingOn(firstCottage)->As<SimpleEntity>()->TotalBonus() > 0);  // of the flowers beside it
  Waits(7);
  CHECK(Has(AwardType::money) > 0);
}

TEST_CASE_FIXTURE(Foreman, "town: goods for all reach a factory whose last step is still under way") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            PutEntity(city, bakeryId, addedId, addedCell);
            const JsonObject site{{"sceneId", addedId}, {"currentBuildStep", 0}};
            city["notReadyBuildings"].AsObject().Set(std::to_string(addedId), site);
            Give(city, ItemID::ADD_STUFF_ID, 1);
          }});
  const auto& bakery = *Added().As<BuildingEntity>();
  // Stops with one step to go: of three steps, it does those numbered 0 and 1 and leaves 2.
  while (bakery.CurrentBuildStepNumber() + 1 < bakery.BuildStepsCount()) {
    TapsAdded();
    Waits(3);
  }
  TapsAdded();
  // There is no wait before this, because the item has to arrive while the last step is under way.
  // The bakery must then both be finished and start to work.
  UseInventoryItem(ItemID::ADD_STUFF_ID, {});
  Waits(3);
  CHECK(bakery.IsBuildingFinished());
  CHECK(bakery.IsIn(EntityStateType::Timer));
}

TEST_CASE_FIXTURE(Foreman, "town: with the pumping station come floods, and it pumps them out") {
  Begins({.level = 12, .coins = 500, .city = [](const JsonObject& city) {
            const auto entities = city["entities"].AsArray();
            for (std::size_t i = entities.Size(); i-- > 0;) {
              if (entities[i].AsObject().GetInt("entityId") < 20) entities.RemoveAt(i);
            }
            city.Set("readyBuildings", JsonObject{{"45", JsonObject{{"sceneId", 45}}}});
            Add(city, 3026);
          }});
  Entity& kiosk = *StandingOn(kioskCell);
  LetsPass(TimeSpan::Minutes(50));
  REQUIRE(TheProfile().DisasterController->IsDisastering(DisasterType::flood));
  REQUIRE(kiosk.IsIn(EntityStateType::Disastering));
  Waits(1);
  Looks("flood");
  TapsOn(kiosk);
  Waits(1.5f);
  Looks("pumping");
  Waits(5);
  CHECK_FALSE(kiosk.IsIn(EntityStateType::Disastering));
  CHECK(Has(AwardType::money) == 350);
}

TEST_CASE_FIXTURE(Foreman, "town: a house that is put on two obstacles asks once for both") {
  constexpr Vector2i thicket{131, 108}, beside{132, 108};
  Begins({.coins = 500, .city = [](const JsonObject& city) {
            Add(city, 2002, {132, 108});
            // Add also enters what it places among the finished buildings. An obstacle is none, so
            // that entry is taken out again.
            city["readyBuildings"].AsObject().Remove(std::to_string(addedId));
          }});
  Taps(Named("ShopButton"));
  Taps("Homes");
  Taps("Cottage");
  Waits(1.5f);
  LookAt(thicket);
  Taps(Cell({132, 111}));
  // Drags by a distance, not to a place: from the row of 111 to that of 109, so that the house
  // covers both obstacles.
  Drags(Footprint(InHand()), Footprint(InHand()) + Cell({132, 109}) - Cell({132, 111}) + Vector2(0, -18));
  Taps(Named("Buttons/Ok"));
  Sees("70");
  Looks("question");
  Taps(Named("No"));
  Waits(1);
  CHECK(Has(AwardType::money) == 500);
  Taps(Named("Buttons/Ok"));
  Taps(Named("Yes"));
  // 70 for clearing both obstacles and 100 for the house leave 330.
  Gets(AwardType::money, 500 - 70 - 100);
  Waits(5);
  Restarts();
  CHECK(StandingOn(thicket)->Id() == 11);
  CHECK(StandingOn(beside)->Id() == 11);
}

TEST_CASE_FIXTURE(Foreman,
                  "town: the mayor's house grows into its next form, and a restart does not finish it") {
  Begins({.level = 10, .coins = 5000, .city = [](const JsonObject& city) { Add(city, 85); }});
  Collects(Added());
  TapsAdded();
  Taps(Named("Content/Upgrade"));
  WaitsUntil("it is a site", [] { return Added().Id() == 86; });
  Waits(3);
  Looks("site");
  Restarts();
  const BuildingEntity& house = *Added().As<BuildingEntity>();
  REQUIRE_FALSE(house.IsBuildingFinished());
  Builds(house);
  Waits(1);
  Looks("finished");
  CHECK(house.IsIn(EntityStateType::Timer));
  CHECK(OwnCity().GetEntityByUniqueId(mayorsHouse) == &house);
  constexpr int formToCome = 99;
  CHECK(EntitySearchEngine{.entityId = formToCome}.FindExisting() == &house);
}

TEST_CASE_FIXTURE(Foreman, "town: a full town takes no further house until it has a school") {
  Begins({.level = 3, .coins = 5000, .city = [](const JsonObject& city) {
            city["player"].AsObject().Set("maxPopulation", 10);
          }});
  const auto picks = [&](const char* page, const char* building) {
    Taps(Named("ShopButton"));
    Taps(page);
    Taps(building);
    Waits(1.5f);
  };
  picks("Homes", "Cottage");
  Sees("The town needs room for 44 people");
  Looks("full");
  CHECK_FALSE(MapInput().HaveSomethingInHand());
  while (TheWindows().IsAnyWindowOpen()) PressesBack(), Waits(1);

  picks("Town", "School");
  const BuildingEntity& school = *InHand().As<BuildingEntity>();
  Taps(Named("Buttons/Ok"));
  Builds(school);
  Waits(8);
  Restarts();
  // The room the school makes has to outlast the restart: the same pick that was refused above now
  // puts the cottage in his hand.
  picks("Homes", "Cottage");
  CHECK(InHand().Id() == 11);
  Taps(Named("Buttons/Cancel"));
}

TEST_CASE_FIXTURE(Foreman, "town: two levels at once bring one window, and fill both pools") {
  // The cinema pays 6 points, and the first two levels take 60.
  Begins({.coins = 0, .energy = 10, .city = [](const JsonObject& city) {
            Add(city, 62), city["player"].AsObject().Set("experienceOnLevel", 59);
          }});
  TapsAdded();
  Sees("New in the shop");
  Waits(2);
  Looks("levels");
  Taps("Collect");
  // 59 points and 6 more make 65, enough for both levels, and the one Collect pays 200 for the
  // first and 300 for the second.
  Gets(AwardType::money, 200 + 300);
  Waits(4);
  SeesNoWindow();
  const int energy = Has(AwardType::energy);
  CHECK(energy > 100);  // the board's own levels pay some, too
  Restarts();
  CHECK(TheProfile().Level->Value.Get() == 3);
  CHECK(Has(AwardType::energy) == energy);
  CHECK(Has(AwardType::expedition_energy) == 12);
}

TEST_CASE_FIXTURE(Foreman, "town: energy comes back while the game is closed, and its step goes on") {
  Begins({.energy = 10});
  // The figures fit a step of 120 seconds: 400 is three steps and 40 seconds over, so 10 becomes
  // 13. Those 40 must be kept: 40 more make 80, still 13, and the next 40 complete the step for
  // 14.
  Restarts(TimeSpan::Seconds(400));
  CHECK(Has(AwardType::energy) == 13);
  LetsPass(TimeSpan::Seconds(40));
  CHECK(Has(AwardType::energy) == 13);
  LetsPass(TimeSpan::Seconds(40));
  Gets(AwardType::energy, 14);
}

TEST_CASE_FIXTURE(Foreman, "town: the streets are empty while it is rearranged") {
  Begins({.level = 5});
  REQUIRE(TheMap().Units->IsSwitchedOn());
  Taps(Named("EditModeButton"));
  Waits(1);
  Looks("rearranging");
  CHECK_FALSE(TheMap().Units->IsSwitchedOn());
  // A window opened and closed over the editing must not bring the people back; that is left to
  // Done.
  TheWindows().OpenWindowOnTop("Prefabs/UI/Windows/Warehouse/WarehouseWindow");
  Waits(1);
  PressesBack();
  SeesNoWindow();
  Waits(1);
  CHECK_FALSE(TheMap().Units->IsSwitchedOn());
  Taps(Named("AlphaModeButton"));
  Waits(1);
  Looks("footprints");
  Taps("Done");
  WaitsUntil("the people are back", [] { return TheMap().Units->IsSwitchedOn(); });
}
