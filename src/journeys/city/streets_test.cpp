#include <algorithm>
#include <set>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/car_ai.h"
#include "city/map/units/ai/vodiraze_ai.h"
#include "city/map/units/model_units.h"
#include "city/map/units/unit_factory.h"
#include "city/map/units/units_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "journeys/kit/city.h"
#include "journeys/player.h"
#include "platform/motion/animator.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;
using namespace Ostrel::Streets;
using Vestra::IntRect;
using Vestra::Vector2i;

namespace {

constexpr int kCottage = 11, kPavement = 1001, kStreet = 1012, kThicket = 2001, kTownSign = 3001,
              kLostMonster = 3014;

// A ring of streets round a cottage. A pavement leads from its door to a crossing, and on along the ring.
constexpr IntRect kRing{122, 110, 129, 117}, kYard{124, 112, 127, 115};
constexpr Vector2i kDoor{125, 114}, kInnerKerb{124, 112}, kOuterKerb{124, 109};

void PutFinished(const JsonObject& profile, int entityId, Vector2i cell) {
  const int sceneId = int(profile["entities"].AsArray().Size()) + 1;
  PutEntity(profile, entityId, sceneId, cell);
  if (entityId != kCottage && entityId != kTownSign) return;
  profile["readyBuildings"].AsObject().Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
}

bool Covers(const IntRect& rect, Vector2i cell) {
  return cell.x >= rect.xmin && cell.x <= rect.xmax && cell.y >= rect.ymin && cell.y <= rect.ymax;
}
bool IsStreet(Vector2i cell) { return Covers(kRing, cell) && !Covers(kYard, cell); }

void RingTown(const JsonObject& profile) {
  profile.Set("entities", JsonArray());
  for (const char* states : {"readyBuildings", "notReadyBuildings", "productions"})
    profile.Set(states, JsonObject());
  PutFinished(profile, kCottage, {126, 114});
  PutFinished(profile, kThicket, {131, 119});
  ForEachCell(kRing, [&](Vector2i cell) {
    if (IsStreet(cell) && cell.x % 2 == 1 && cell.y % 2 == 1) PutFinished(profile, kStreet, cell);
  });
  for (const IntRect way : {IntRect{122, 109, 129, 109}, {124, 112, 124, 115}, {125, 115, 125, 115}}) {
    ForEachCell(way, [&](Vector2i cell) { PutFinished(profile, kPavement, cell); });
  }
}

struct Townsman : Player {
  static PathMap& Paths() { return *TheMap().PathMap; }
  static UnitsManager& Crowd() { return *TheMap().GetUnitsManager(); }
  static Entity& Cottage() { return *OwnCity().GetEntityByEntityId(kCottage); }
  static Vector2i CellOf(const PathMapAI& ai) { return ai.position() - TheMap().Indent; }

  template <class Kind>
  static std::vector<Ref<Kind>> All() {
    std::vector<Ref<Kind>> found;
    for (const Ref<PathMapAI>& ai : PathMapAI::all()) {
      if (auto* const kind = dynamic_cast<Kind*>(ai.Get())) found.emplace_back(kind);
    }
    return found;
  }

  void BeginsInEmptyStreets() {
    Begins({.city = RingTown});
    Waits(1);
    Crowd().SetActive(false);
    Crowd().ClearAllUnits();
  }
  template <class Test>
  void HurriesUntil(Test test, float seconds, float frame = .1f) {
    for (float passed = 0; passed < seconds && !test(); passed += frame) Hurries(frame);
    REQUIRE(test());
  }
  void HurriesFor(float seconds) {
    for (float passed = 0; passed < seconds; passed += .1f) Hurries(.1f);
  }
  PathMapAI& Adds(std::string_view name) {
    const Ref<UnitBehaviourBase> unit = UnitFactory::CreateUnit(name, true);
    Waits(.1f);
    return *unit->AI;
  }
  // Chance decides where a walker appears and where he turns first.
  PathMapAI& AddsOnOuterPavement(std::string_view name) {
    for (int tries = 0; tries < 50; ++tries) {
      const Ref<UnitBehaviourBase> unit = UnitFactory::CreateUnit(name, true);
      Waits(.1f);
      PathMapAI& ai = *unit->AI;
      if (CellOf(ai).y == kOuterKerb.y && ai.nextPosition().y == ai.position().y) return ai;
      unit->Despawn();
      Waits(.1f);
    }
    Raise("nobody appears on the outer pavement");
  }
};

}  // namespace

TEST_CASE("streets: how many units a place holds") {
  const struct {
    UnitsManager::Census census;
    int units;
  } cases[] = {
      {{}, 50}, {{10, 200, 400}, 60}, {{10, 350, 1000}, 76}, {{10, 950, 9000}, 250}, {{210, 0, 0}, 260}};
  for (const auto& [census, units] : cases) CHECK(census.MaxUnits() == units);
}

TEST_CASE_FIXTURE(Townsman, "streets: roads, doors and walls leave their marks, and take them along") {
  BeginsInEmptyStreets();
  const auto at = [](Vector2i cell) { return Paths()[cell + TheMap().Indent]; };
  CHECK(at({122, 110}).Of(PATHVAR_CAR) == (XP | YP));
  CHECK(at({125, 111}).Of(PATHVAR_CAR) == (XP | XN));
  CHECK(at(kOuterKerb).Crossings() == YP);
  CHECK(at(kInnerKerb).Crossings() == YN);
  CHECK(at(kDoor).IsDoor());
  CHECK(at(kDoor + DeltaPos[DIR_YP] * 4).Doors() == YN);
  CHECK(at({127, 113}).Of(PATHVAR_PASSABILITY) == (XY & ~XN));
  CHECK(at({130, 119}).bits == Flag(PATHVAR_PASSABILITY, at({130, 119}).Of(PATHVAR_PASSABILITY) & ~XP));
  CHECK(Paths().GetEntityDoorPosition(Cottage()).value().cell == kDoor);

  Entity& doorstep = *TheMap().Grid->GetEntity(kDoor + DeltaPos[DIR_YP]);
  const std::size_t pavements = Paths().pedestrianRoads().size();
  Paths().ModEntityPath(doorstep, kDoor + DeltaPos[DIR_YP], true);
  Paths().ModEntityPath(doorstep, kDoor + DeltaPos[DIR_YP], false);
  CHECK(Paths().pedestrianRoads().size() == pavements - 1);
  CHECK_FALSE(Paths().GetEntityDoorPosition(Cottage()));
}

TEST_CASE_FIXTURE(Townsman,
                  "streets: the town fills, cars keep to the road, and building mode stops them all") {
  Begins({.city = RingTown});
  WaitsUntil("everybody is out", [] { return std::ssize(Crowd().Units()) == 51; });
  const std::size_t cars = All<PathMapAICar>().size();
  CHECK((cars == 12 || cars == 13));  // a quarter
  Looks("a busy ring");

  std::set<std::pair<int, int>> driven;
  for (int second = 0; second < 20; ++second) {
    HurriesFor(1);
    for (const auto& car : All<PathMapAICar>()) {
      REQUIRE(IsStreet(CellOf(*car)));
      driven.emplace(CellOf(*car).x, CellOf(*car).y);
    }
  }
  CHECK(driven.size() > 30);

  const auto places = [] {
    std::vector<Vector2> all;
    for (const auto& ai : PathMapAI::all()) all.push_back(ai->GetPrecisePosition().pos);
    return all;
  };
  MapInput().OnBuildingModeOn();
  const std::vector<Vector2> before = places();
  Waits(1);
  CHECK_FALSE(TheMap().Units->IsActive());
  CHECK(places() == before);
  MapInput().OnBuildingModeOff();
  Waits(1);
  CHECK(places() != before);

  Crowd().ClearAllUnits();
  CHECK(AllCells(kRing, [](Vector2i cell) { return Paths().GetReservation(cell + TheMap().Indent) == 0; }));
  LetsPass(TimeSpan::Days(1));
  CHECK(Crowd().Units().size() == 1);  // they come one by one, also after a leap of the clock
}

TEST_CASE_FIXTURE(Townsman, "streets: a car glides round the ring without a jump") {
  BeginsInEmptyStreets();
  const PathMapAI& car = Adds("car_1");
  for (int frame = 0; frame < 400; ++frame) {
    const auto [from, heading] = car.GetPrecisePosition();
    Hurries(1 / 60.f);
    const auto [to, newHeading] = car.GetPrecisePosition();
    REQUIRE(Distance(from, to) <= car.maxSpeed / 60 + .001f);
    REQUIRE(std::abs(DeltaAngle(heading * 360, newHeading * 360)) < 3);
  }
}

TEST_CASE_FIXTURE(Townsman, "streets: a walker who is called waits at the kerb until the lanes are free") {
  BeginsInEmptyStreets();
  auto& walker = static_cast<PathMapAIPedestrian&>(AddsOnOuterPavement("girl_001"));
  walker.allowOffRoadMovement = walker.allowCrossingRoad = false;
  const Vector2i lane = kOuterKerb + DeltaPos[DIR_YP] + TheMap().Indent;
  REQUIRE(Paths().TryLockCar(lane, PathMap::kHeldByCar));

  CHECK(Paths().PathFind->FindPathPoint({124, 115}, DIR_YN, 2).empty());
  CHECK(Paths().PathFind->GetPedestrianPath(walker).empty());
  REQUIRE(Paths().PathFind->FindPathPoint({124, 115}, DIR_YN, 20).size() == 1);
  walker.MoveOnFoundPath(false, 2);
  WaitsUntil("she wants to cross", [&] { return walker.nextPosition() == lane; });
  Waits(3);
  CHECK(CellOf(walker) == kOuterKerb);
  CHECK(walker.curSpeed() == 0);

  Paths().UnlockCar(lane, PathMap::kHeldByCar);
  Waits(.2f);
  CHECK_FALSE(Paths().TryLockCar(lane, PathMap::kHeldByCar));
  WaitsUntil("she has come", [&] { return CellOf(walker) == Vector2i(124, 115); });
  CHECK(Paths().GetReservation(lane) == 0);
}

TEST_CASE_FIXTURE(Townsman, "streets: guests are kept beyond the limit, and zombies come one by one") {
  Begins({.city = RingTown});
  WaitsUntil("everybody is out", [] { return std::ssize(Crowd().Units()) == Crowd().MaxUnits(); });
  TheMap().SetSpecialUnity("ufo_car", 2);
  HurriesFor(10);
  Looks("saucers");
  CHECK(All<PathMapAIUfoCar>().size() == 2);
  TheMap().SetAllUnitsEnabled(false);
  Waits(1);
  TheMap().SetAllUnitsEnabled(true);
  TheMap().SetSpecialUnity("ufo_car", 0);
  CHECK(All<PathMapAIUfoCar>().empty());

  TheMap().StartZombieApocalypse(3);
  CHECK(Crowd().Units().size() == 1);
  HurriesFor(4);
  CHECK(Crowd().Units().size() == 3);
  Crowd().Units().front()->FadeOutAndDespawn();
  Waits(.5f);
  CHECK(Crowd().Units().size() == 2);
}

TEST_CASE_FIXTURE(Townsman,
                  "streets: the monster scares people, and goes on after being hidden in its play") {
  BeginsInEmptyStreets();
  const Ref<PathMapAI> walker = Adds("boy_002");
  const Ref<UnitBehaviourBase> monster = UnitFactory::TrySpawnGodizlla(Cottage());
  Waits(.3f);
  CHECK(CellOf(*monster->AI) == kDoor);
  WaitsUntil("the boy runs", [&] { return walker->maxSpeed > 2; });
  Looks("the monster");

  WaitsUntil("it walks", [&] { return monster->UnitAnimator()->IsIn("Walk"); });
  HurriesUntil([&] { return !monster->UnitAnimator()->IsIn("Walk"); }, 40);
  Crowd().ShowAll(false);
  Crowd().ShowAll(true);
  HurriesUntil([&] { return monster->AI->curSpeed() > 1; }, 2);
}

TEST_CASE_FIXTURE(Townsman, "streets: who looks for the lost child knocks at the doors, and it comes out") {
  Begins({.level = 11, .city = [](const JsonObject& profile) {
            RingTown(profile);
            PutFinished(profile, kLostMonster, {150, 126});
          }});
  const auto child = [] { return All<PathMapAIVodiraze>(); };
  TheQuests().StartEntityQuestHolder(kLostMonster);
  Waits(3);
  Looks("the search begins");
  for (int knock = 0; knock < 20 && child().empty(); ++knock) {
    LookAt({126, 114});
    Waits(.5f);
    Taps(Footprint(Cottage()));
    Waits(.5f);
  }
  REQUIRE(child().size() == 1);
  Taps(Cell({132, 114}));  // closes the cottage's tooltip
  Waits(1);
  Looks("it comes out");
}

TEST_CASE_FIXTURE(Townsman, "streets: one train at a time runs once its building stands") {
  Begins({.city = [](const JsonObject& profile) {
    RingTown(profile);
    PutFinished(profile, kTownSign, {121, 119});
  }});
  const auto trains = [] { return TheMap().Units->FindAllBelow<MObjectBehaviourMulti>(Inactive::Include); };
  WaitsUntil("the train comes", [&] { return !trains().empty(); });
  const Ref<SceneObject> train = trains().front()->Object();
  Crowd().SetActive(false);
  Crowd().ClearAllUnits();
  HurriesUntil([&] { return !train->IsActive(); }, 45, .5f);
  HurriesUntil([&] { return train->IsActive(); }, 80, .5f);
  CHECK(trains().size() == 1);
}
