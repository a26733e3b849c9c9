/*
 * Checks what the notes over the map say and do: bonuses, refusals, the price of land, the level
 * that it asks for and a missing road. The cases read texts and tap prices on the screen, and then
 * compare the purse, the warehouse or the expansions with what was shown. Planner adds its own way
 * of dragging and of tapping land, and its AsksForHighLand leads up to the level lock from which
 * two cases start. A tooltip needs time to open, so a pause comes before its prices are tapped.
 */
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "platform/scenes/scene.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;
using Vestra::Vector2i;

namespace {

struct Planner : Player {
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }

  // An entity hangs by the top corner of its cell, so he aims a little lower.
  void Carries(Vector2i to) {
    // The view is not moved here, so the target has to be on the screen already; the case calls
    // LookAt beforehand.
    Waits(0.5f);
    Drags(Footprint(InHand()),
          Footprint(InHand()) + Cell(to) - Cell(InHand().IsometricData->Position()) + Vector2(0, -18));
  }
  void TapsLand(Vector2i cell) {
    LookAt(cell);
    Taps(Cell(cell));
    Waits(0.6f);  // tooltips take no taps while they open
  }

  static constexpr Vector2i highLand{126, 124};  // asks for level 2 when the two before it are his
  void AsksForHighLand(int diamonds) {
    // The coins are for the two lands bought on the way. The diamonds are left to the case, since
    // they decide whether the level can be bought off.
    Begins({.coins = 1000, .diamonds = diamonds});
    for (const Vector2i land : {Vector2i(126, 102), Vector2i(118, 112)}) {
      TapsLand(land);
      Taps(Named("Prices/Coins"));
      Waits(1.5f);
    }
    TapsLand(highLand);
    Sees("Level 2");
  }
};

}  // namespace

TEST_CASE_FIXTURE(Planner,
                  "map tooltips: a tree in hand shows its bonus, refuses a taken cell, and is stored") {
  constexpr Vector2i planted{130, 118}, byTheHouses{130, 112}, house{126, 112};
  Begins();
  const Ref<Entity> tree = StandingOn(planted);
  LookAt({129, 114});
  Holds(Footprint(*tree), 0.7f);
  Carries(byTheHouses);
  Sees("Bonus: +");
  Looks("bonus");

  Carries(house);
  // Makes sure that the tick has something to refuse. The tree stays in the hand after the refusal
  // and can still be stored.
  REQUIRE_FALSE(tree->IsometricData->CanBePlaced());
  Taps(Named("Buttons/Ok"));
  Sees("There is a building in the way.");
  Looks("taken");

  Taps(Named("Buttons/Store"));
  SeesNo("Bonus: +");
  // Gives the tree time to reach the warehouse. The restart then shows that it was saved there and
  // no longer on its old cell.
  Waits(2);
  Restarts();
  CHECK_FALSE(StandingOn(planted));
  CHECK(OwnCity().CountEntitiesAtWarehouse(1002) == 1);
}

TEST_CASE_FIXTURE(Planner, "map tooltips: bonuses go when the town has no room for the next stored house") {
  static constexpr int cottage = 11;
  Begins({.city = [](const JsonObject& city) {
    // The three share a cell, which does no harm because they start in the warehouse and not on
    // the map.
    for (const int id : {901, 902, 903}) PutEntity(city, cottage, id, {130, 110}, true);
    city["player"].AsObject().Set("maxPopulation", 49);  // for two
  }});
  LookAt({129, 114});
  Taps(Named("WarehouseButton"));
  Taps("Place");
  // Place is tapped once, and after a tick the next stored house comes into the hand by itself.
  // The limit on the population ends this after two, so one of the three is left.
  for (int i = 0; i < 2; ++i) {
    Sees("Bonus: +");
    Waits(1.5f);
    Taps(Named("Buttons/Ok"));
  }
  SeesNo("Bonus: +");
  CHECK(OwnCity().CountEntitiesAtWarehouse(cottage) == 1);
}

TEST_CASE_FIXTURE(Planner, "map tooltips: the level that land asks for is bought off, once and for good") {
  AsksForHighLand(10);
  Looks("level lock");
  Taps(Named("LevelLocked/Unlock"));
  SeesNo(Named("LevelLocked"));
  // Two of the ten diamonds have gone for the level. They do not buy the land, which stays locked
  // until its own price is paid.
  CHECK(Has(AwardType::cash) == 8);
  CHECK_FALSE(TheMap().Expansions->IsExpansionUnlockedByPosition(highLand));
  Waits(1);

  Restarts();
  TapsLand(highLand);
  // A price where the level stood before means that the unlocking was saved, and the unchanged 8
  // means that it was not charged again.
  CHECK(Reads(Named("Prices")) == "300 3");
  CHECK(Has(AwardType::cash) == 8);
}

TEST_CASE_FIXTURE(Planner, "map tooltips: nobody is sold diamonds for a level that he reaches meanwhile") {
  AsksForHighLand(0);
  Taps(Named("LevelLocked/Unlock"));
  // Without diamonds, the unlocking ends in an offer to get some. Once the level is reached by
  // experience, nothing is left to buy off, so the offer has to go.
  Sees("Not now");
  Level& level = *TheProfile().Level;
  const int missing = *level.ExpToNextLevel();
  CityServer().DoCheat(CheatType::experience, missing);
  level.AddExperience(missing);
  Taps("Collect");
  Waits(1);
  CHECK_FALSE(CanSee("Not now"));
}

TEST_CASE_FIXTURE(Mayor, "map tooltips: a house without a street tells so until something else happens") {
  constexpr int cottage = 11;
  static constexpr Vector2i meadow{135, 109};
  Begins({.city = [](const JsonObject& city) { Add(city, cottage, meadow); }});
  TapsAdded();
  Sees("No road nearby");
  Waits(1);
  Looks("no street");
  // The hand may exist and still be covered, so its mere presence proves nothing; what counts is
  // whether a point of it can be touched. The object has to be there on each call, as the result
  // of the search is used unchecked.
  const auto isHandInFront = [] { return PlaceToTouch(*Scenes::FindObject("handAnimation")).has_value(); };
  CHECK(isHandInFront());
  Taps(Named("GardenButton"));
  Waits(1);
  CHECK_FALSE(isHandInFront());
  PressesBack();
  Taps(Named("ShopButton"));
  SeesNo("No road nearby");
  PressesBack();
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Planner, "map tooltips: the HUD covers no price of land that lies low on the screen") {
  constexpr Vector2i land{126, 102};
  Begins({.coins = 1000});
  LookAt(land - Vector2i(11, 11));
  Waits(0.5f);
  // Aims 100 pixels to the left of the cell and 80 above it, while the view keeps the land low on
  // the screen. The purchase below works only if the price can be reached there.
  Taps(Cell(land) + Vector2(-100, 80));
  Waits(0.6f);
  Looks("offer above the HUD");
  Taps(Named("Prices/Cash"));
  WaitsUntil("it is his", [=] { return TheMap().Expansions->IsExpansionUnlockedByPosition(land); });
}

TEST_CASE_FIXTURE(Planner, "map tooltips: what is asked at the edge of the screen can be read and tapped") {
  constexpr Vector2i land{126, 102}, byTheEdge{131, 97};
  Begins({.coins = 1000});
  // Five more in x and five less in y push the land sideways from the middle. The tooltip has to
  // stay within reach even so, which the purchase at the end proves.
  LookAt(byTheEdge);
  Waits(0.5f);
  Taps(Cell(land) + Vector2(0, 60));
  Waits(0.6f);
  Looks("offer at the edge");
  Taps(Named("Prices/Coins"));
  WaitsUntil("it is his", [=] { return TheMap().Expansions->IsExpansionUnlockedByPosition(land); });
}
