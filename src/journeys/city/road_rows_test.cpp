#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;
using Vestra::Vector2i;

namespace {

constexpr int kRoad = 1001;

struct Paver : Mayor {
  static void AddRoad(const JsonObject& city, int sceneId, Vector2i cell, bool isStored) {
    PutEntity(city, kRoad, sceneId, cell, isStored);
  }
  void Carries(Vector2i to) {
    LookAt(to);
    InHand().IsometricData->Move(to, true);
    Waits(0.5f);
  }
  void Confirms() {
    Taps(Named("Buttons/Ok"));
    Waits(0.6f);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Paver,
                  "roads: each piece that the warehouse lacks is paid, also when the last cannot stand") {
  constexpr Vector2i start{131, 110}, street{131, 114};
  Begins(
      {.city = [](const JsonObject& city) { AddRoad(city, 900, {}, true), AddRoad(city, 901, {}, true); }});
  const int coins = Has(AwardType::money);
  TheMap().EntityPlaceManager->PlaceEntityFromWarehouse(kRoad);
  Waits(1.2f);
  Carries(start);
  Confirms();
  Drags(Cell(start), Cell(street));
  Confirms();
  Looks("three are missing");
  Taps(Named("BuyUpWindow(Clone)/Price"));
  Waits(1);
  for (int y = start.y; y < street.y; ++y) CHECK(StandingOn({start.x, y}));
  CHECK(coins - Has(AwardType::money) == 15);
}

TEST_CASE_FIXTURE(Paver, "roads: one that is stored from above a thicket leaves the thicket where it is") {
  constexpr Vector2i thicket{131, 108}, beside{132, 108}, piece{131, 114};
  Begins({.city = [](const JsonObject& city) { AddRoad(city, 900, {132, 108}, false); }});
  REQUIRE(StandingOn(beside)->Id() == kRoad);
  const Ref<Entity> bushes = StandingOn(thicket);
  StandingOn(piece)->IsometricData->StartMoving();
  Carries(thicket);
  Taps(Named("Buttons/StoreRow"));
  Waits(0.5f);
  CHECK(StandingOn(thicket) != bushes);
  Taps(Named("Buttons/Store"));
  Waits(2);
  CHECK(StandingOn(thicket) == bushes);
  CHECK_FALSE(StandingOn(piece));
}
