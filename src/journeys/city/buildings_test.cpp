#include "city/config/entities/entity_data.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/buy_expansion_tooltip.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/entity_search_engine.h"
#include "journeys/kit/city.h"
#include "journeys/kit/reach.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/strikes.h"
#include "journeys/player.h"
#include "local/city/city_server.h"
#include "local/local_servers.h"
#include "local/stored_object.h"
#include "platform/text/texts.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr Vestra::Vector2i kPlot{126, 112};  // of the first cottage, whose scene id is 1

struct Landlord : Player {
  static BuildingEntity& Cottage() { return *StandingOn(kPlot)->As<BuildingEntity>(); }
  static auto Coins() { return Vestra::TheSave().GetGold(); }

  void TapsCottage() {
    LookAt(kPlot);
    Waits(.5f);
    Taps(Footprint(Cottage()));
    Waits(.2f);
    WaitsUntil("the work is done", [] { return !Cottage().IsIn(EntityStateType::Preparing); });
  }
};

}  // namespace

TEST_CASE_FIXTURE(Landlord, "buildings: rent is collected, and is not ripe again after a restart") {
  Begins();
  const auto coins = Coins();
  CHECK(Cottage().IsIn(EntityStateType::Loot));
  LookAt(kPlot);
  Holds(Footprint(Cottage()), .4f);  // not yet long enough to lift it
  Looks("collected");
  WaitsUntil("the rent has arrived", [&] { return Coins() > coins; }, 30);
  Restarts();
  CHECK(Cottage().IsIn(EntityStateType::Timer));
}

TEST_CASE_FIXTURE(Landlord, "buildings: a landmark pays its rent, and begins anew") {
  constexpr int kWaterBikes = 3011;
  Begins({.level = 12, .city = [](const JsonObject& city) {
            for (const JsonValue& entity : city["entities"].AsArray()) {
              if (entity.AsObject().GetInt("entityId", 0) != kWaterBikes) continue;
              const int sceneId = entity.AsObject().GetInt("sceneId", 0);
              city["notReadyBuildings"].AsObject().Remove(std::to_string(sceneId));
              city["readyBuildings"].AsObject().Set(std::to_string(sceneId),
                                                    JsonObject{{"sceneId", sceneId}});
            }
          }});
  const auto bikes = [] { return OwnCity().GetEntityByEntityId(kWaterBikes)->As<BuildingEntity>(); };
  const auto coins = Coins();
  REQUIRE(bikes()->IsIn(EntityStateType::Loot));
  LookAt(bikes()->IsometricData->Position());
  Waits(.5f);
  Holds(Footprint(*bikes()), .4f);
  CHECK_FALSE(CanSee("This can't be moved."));
  WaitsUntil("the rent has arrived", [&] { return Coins() == coins + 450; }, 30);
  Restarts();
  CHECK(bikes()->IsIn(EntityStateType::Timer));
}

TEST_CASE_FIXTURE(Landlord, "buildings: the wait that a film has saved is not there again after a restart") {
  Begins({.level = 5});
  TapsCottage();
  REQUIRE(Cottage().IsIn(EntityStateType::Timer));
  Taps(Footprint(Cottage()));
  Taps(Named("Buttons/Film"));
  WaitsUntil("the rent is ripe", [] { return Cottage().IsIn(EntityStateType::Loot); });
  Restarts();
  CHECK(Cottage().IsIn(EntityStateType::Loot));
}

TEST_CASE_FIXTURE(Landlord, "buildings: of two films in one breath each pays what it promised") {
  Begins({.level = 5});
  TapsCottage();
  WaitsUntil("the rent has come", [] { return Cottage().IsIn(EntityStateType::Timer); });
  Waits(5);
  const auto coins = Coins();
  Taps(Footprint(Cottage()));
  Taps(Named("Buttons/Film"));
  TapsAtOnce(Named("animation/Film"));
  WaitsUntil("the rent is ripe", [] { return Cottage().IsIn(EntityStateType::Loot); });
  Taps("Collect");
  WaitsUntil("the coins have come", [&] { return Coins() == coins + 200; }, 30);
}

TEST_CASE_FIXTURE(Landlord, "buildings: a film that was seen saves its wait, whenever the game is killed") {
  Begins({.level = 5});
  TapsCottage();
  Taps(Footprint(Cottage()));
  Sees(Named("Buttons/Film"));
  const auto films = [] { return TheProfile().AdAccelerateController->GetCurrentAdsCount(); };
  const int filmsBefore = films();
  const auto watches = [&] {
    Taps(Named("Buttons/Film"));
    WaitsUntil("the rent is ripe", [] { return Cottage().IsIn(EntityStateType::Loot); });
  };
  IsKilledThroughout(*this, watches,
                     [&] { CHECK(Cottage().IsIn(EntityStateType::Loot) == (films() < filmsBefore)); });
}

TEST_CASE_FIXTURE(Landlord, "buildings: a friend who comes in the last seconds of a wait collects the rent") {
  Begins({.level = 5});
  TapsCottage();
  REQUIRE(Cottage().IsIn(EntityStateType::Timer));
  const JsonObject city = servers->cityServer->cities->Current().Profile();
  const JsonObject available = Vestra::SectionOf(Vestra::SectionOf(city, "assistance"), "available");
  Vestra::SectionOf(available, std::to_string(Cottage().SceneId)).Set("a hand", 1001);
  const auto timeLeft = [] { return Cottage().StateAs<TimerState>()->TimeLeft(); };
  LetsPass(timeLeft() - TimeSpan::Seconds(4));
  const auto coins = Coins();
  Cottage().AcceptHelp("a hand");
  WaitsUntil("the rent has arrived", [&] { return Coins() > coins; });
  WaitsUntil("the help is over", [] { return !Cottage().IsIn(EntityStateType::Preparing); });
  REQUIRE(Cottage().IsIn(EntityStateType::Timer));
  CHECK(timeLeft() > TimeSpan::Seconds(30));
}

TEST_CASE_FIXTURE(Landlord,
                  "buildings: a second tap where a helper's face was is not for the land behind it") {
  constexpr Vestra::Vector2i lastHouse{126, 109};
  const auto isLandOffered = [] { return static_cast<bool>(TheActionTooltips().ExpansionTooltip()); };
  Begins({.level = 5, .city = [](const JsonObject& city) {
            const JsonObject hands{{"44", JsonObject{{"a hand", 1001}}},
                                   {"41", JsonObject{{"another", 1001}}}};
            city.Set("assistance", JsonObject{{"available", hands}});
          }});
  LookAt(lastHouse);
  Waits(1);
  const Vector2 face = PlaceWithinReach(Named("HelpTooltip(Clone)/Body/Friend")).value();
  Taps(face);
  Looks("a helper");
  Taps(Named("Question/Yes"));
  for (int tap = 0; tap < 3; ++tap) {
    Waits(0.5f);
    TapsAtOnce(face);
    CHECK_FALSE(isLandOffered());
  }
  Waits(6);
  Taps(face);
  WaitsUntil("the land is offered", isLandOffered);
}

TEST_CASE_FIXTURE(Landlord, "buildings: the map moves until the bubble at the window's edge can be read") {
  Begins({.level = 5});
  TapsCottage();
  REQUIRE(Cottage().IsIn(EntityStateType::Timer));
  for (const Vestra::Vector2i aside : {Vestra::Vector2i(5, -5), {-5, 5}, {7, 7}}) {
    LookAt(kPlot + aside);
    Waits(.5f);
    Taps(Footprint(Cottage()));
    Waits(1.5f);
    Sees(Named("Buttons/Film"));
    Looks("at the edge");
    const auto outside = ControlsOutside(UIController::Instance->ActionTooltips());
    CHECK_MESSAGE(outside.empty(), Joined(outside, ", "));
    PressesBack();
  }
}

TEST_CASE_FIXTURE(Landlord, "buildings: no film is offered where it would save nothing") {
  constexpr int kBoatStation = 46, kRoad = 1001;
  Begins({.level = 10, .city = [](const JsonObject& city) {
            city.Set("entities", JsonArray());
            PutEntity(city, kBoatStation, 1, kPlot);
            PutEntity(city, kRoad, 2, {kPlot.x + 2, kPlot.y});
            city["productions"].AsObject().Set(
                "1", JsonObject{{"productionId", 1}, {"timeleft", Vestra::ServerSeconds() + 3600}});
          }});
  REQUIRE(Cottage().IsIn(EntityStateType::Timer));
  LookAt(kPlot);
  Waits(.5f);
  Taps(Footprint(Cottage()));
  Waits(1);
  Looks("station");
  Sees(Named("Buttons/Finish"));
  CHECK_FALSE(CanSee(Named("Buttons/Film")));
}

TEST_CASE_FIXTURE(Landlord, "buildings: a site is built tap by tap") {
  Begins({.city = [](const JsonObject& city) {
    city["readyBuildings"].AsObject().Remove("1");
    city["notReadyBuildings"].AsObject().Set("1", JsonObject{{"sceneId", 1}, {"currentBuildStep", 0}});
  }});
  Looks("site");
  TapsCottage();
  Restarts();
  CHECK(Cottage().CurrentBuildStepNumber() == 1);
  for (int step = 1; step < Cottage().BuildStepsCount(); ++step) TapsCottage();
  Waits(15);
  Looks("built");
  CHECK(Cottage().IsBuildingFinished());
  Restarts();
  CHECK(Cottage().IsBuildingFinished());
}

TEST_CASE_FIXTURE(Landlord, "buildings: one of every kind is shown") {
  Begins({.level = 20, .city = [](const JsonObject& city) {
            city.Set("entities", JsonArray());
            const JsonObject ready;
            int place = 0;
            for (const int id :
                 {11, 21, 45, 51, 31, 46, 54, 376, 61, 47, 56, 44, 85, 1022, 2796, 3001, 3009, 3012, 3013}) {
              const int x = 122 + 5 * (place % 5), y = 104 + 5 * (place / 5), sceneId = ++place;
              PutEntity(city, id, sceneId, {x, y});
              if (id < 1000 || id > 3000)
                ready.Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
            }
            city.Set("readyBuildings", ready);
            city.Set("notReadyBuildings", JsonObject());
          }});
  TurnsWheel(Vector2(270, 480), -60);
  Waits(5);
  Looks("kinds");
}

TEST_CASE_FIXTURE(Landlord, "buildings: who taps on and on at a house spends no diamond") {
  Begins({.diamonds = 50});
  const Vector2 door = Footprint(Cottage());
  for (const float height : {0.f, 40.f, 80.f}) {
    for (int tap = 0; tap < 6; ++tap) {
      TapsAtOnce(door + Vector2(0, height));
      Waits(0.4f);
    }
    CAPTURE(height);
    CHECK(Vestra::TheSave().GetJewel() == 50);
  }
}

TEST_CASE_FIXTURE(Player, "buildings: they are found by what is asked of them") {
  // Cottages: one ready, one in the warehouse, one being built, one in the valley. Then a kiosk, a road, and
  // the mayor's house, which is unique and has grown once.
  Begins({.level = 12, .city = [](const JsonObject& city) {
            city.Set("entities", ParseJson(R"([
    {"entityId": 11, "sceneId": 1, "x": 126, "y": 112, "dir": "se", "location": "def", "stored": false},
    {"entityId": 11, "sceneId": 2, "x": 0, "y": 0, "dir": "se", "location": "def", "stored": true},
    {"entityId": 11, "sceneId": 3, "x": 129, "y": 113, "dir": "se", "location": "def", "stored": false},
    {"entityId": 11, "sceneId": 4, "x": 126, "y": 112, "dir": "se", "location": "valley", "stored": false},
    {"entityId": 31, "sceneId": 5, "x": 132, "y": 116, "dir": "se", "location": "def", "stored": false},
    {"entityId": 1001, "sceneId": 6, "x": 127, "y": 112, "dir": "se", "location": "def", "stored": false},
    {"entityId": 86, "sceneId": 7, "x": 122, "y": 112, "dir": "se", "location": "def", "stored": false}])"));
            city.Set("notReadyBuildings", ParseJson(R"({"3": {"sceneId": 3, "currentBuildStep": 0}})"));
            city.Set("readyBuildings", ParseJson(R"({"1": {"sceneId": 1}, "2": {"sceneId": 2},
                "4": {"sceneId": 4}, "5": {"sceneId": 5}, "7": {"sceneId": 7}})"));
          }});
  const struct {
    EntitySearchEngine query;
    std::string_view sceneIds;
  } cases[] = {
      {{.entityId = 11}, "1 2 3 4"},
      {{.entityId = 11, .stored = false, .finished = true}, "1 4"},
      {{.entityId = 11, .finished = false}, "3"},
      {{.entityId = 11, .location = "valley"}, "4"},
      {{.entityId = 12}, ""},
      {{.buildingType = BuildingType::Business}, "5"},
      {{.decorType = DecorType::Road}, "6"},
      {{.finished = true}, "1 2 4 5 7"},              // a road is never built
      {{.entityId = 85, .location = "valley"}, "7"},  // a unique one: wherever, and however far it has grown
      {{.sceneId = 2, .entityId = 31}, "2"},          // this one, whatever else is asked
      {{.sceneId = 99}, ""},
      {{.entityId = 123456, .location = "valley"}, "4"},  // an unknown kind is no condition
      {{.dataCondition = [](const EntityData& data) { return data.Id == 31; }}, "5"},
      {{.entityCondition = [](const Entity& entity) { return entity.SceneId > 5; }}, "6 7"},
  };
  for (const auto& [query, sceneIds] : cases) {
    auto found = query.FindExistingEntities();
    std::erase_if(found, [](const auto& entity) { return entity->SceneId > 7; });  // the land brings its own
    CHECK(Joined(found, " ", [](const auto& entity) { return std::to_string(entity->SceneId); }) == sceneIds);
  }
}
