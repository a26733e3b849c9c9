/*
 * Plays the map by hand, from dragging and zooming to buying, moving, storing and clearing, and
 * reads the result back from the camera, the grid, the purse and pictures. A case starts a city
 * with Begins, sometimes after editing its JSON, and Mayor then acts as a player would. Placing
 * has a fixed order: Picks or Holds puts an entity into the hand, Carries drags it to a cell, and
 * Confirms taps the tick. Points from Cell and Footprint hold for the current view, so they are
 * asked for after the camera has moved.
 */
#include "city/map/map.h"

#include "city/config/database/data_base_controller.h"
#include "city/economy/client_settings.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/expansions/expansions.h"
#include "city/map/ground/background.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map_utils.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_finder.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mirror.h"
#include "journeys/kit/strikes.h"
#include "journeys/player.h"
#include "local/stored_object.h"
#include "platform/draw/bitmap.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/ui/canvas.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;
using Vestra::Vector2i;

namespace {

constexpr int cottageId = 11, road = 1001;

struct Mayor : Player {
  static int Coins() { return static_cast<int>(Vestra::TheSave().GetGold()); }

  // As the shop hands it over.
  void Picks(int entityId) {
    TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(entityId));
    Waits(1.2f);
  }
  // An entity hangs by the top corner of its cell, so he aims a little lower.
  void Carries(Vector2i to) {
    LookAt(to);
    // Something must be in the hand. The view has moved first, so both cells are measured in the
    // same picture, and the drag is their difference: from {132, 111} to {133, 112} it is one cell
    // along each axis. The 18 pixels then take the pointer below the corner and into the cell.
    Drags(Footprint(InHand()),
          Footprint(InHand()) + Cell(to) - Cell(InHand().IsometricData->Position()) + Vector2(0, -18));
  }
  void Confirms() {
    Taps(Named("Buttons/Ok"));
    Waits(.6f);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Mayor, "map: glides after a drag, and zooms between its limits") {
  Begins();
  Waits(1);
  Looks("start");
  CHECK(TheCamera().IsVisibleByCam({129, 111}));

  const Vector3 start = TheCamera().LocalPosition();
  Drags(Vector2(200, 500), Vector2(320, 500), .2f);
  Waits(3);
  // The pointer goes 120 pixels to the right, so the camera goes to the left. Asking for more than
  // 150 counts in the glide that comes after the release.
  CHECK(TheCamera().LocalPosition().x < start.x - 150);

  // Ten notches one way and sixty the other are more than the range holds, so the size must stop
  // exactly at its limit.
  TurnsWheel(Vector2(270, 480), 10);
  CHECK(TheCamera().Camera().Size() == TheCamera().CameraSizeMin);
  TurnsWheel(Vector2(270, 480), -60);
  CHECK(TheCamera().Camera().Size() == TheCamera().CameraSizeMax);
  Looks("far");
}

TEST_CASE_FIXTURE(Mayor,
                  "map: two fingers zoom round their middle, and the view springs back from too near") {
  constexpr Vector2 middle{200, 500};
  Begins();
  TurnsWheel(middle, -3);
  const auto underFingers = [&] { return TheCamera().Camera().ScreenToWorld(middle).XY(); };
  // A finger's number is also its side: -1 and 1 lie at the same distance on either side of the
  // middle, so the middle stays put while they spread in steps of two pixels.
  const auto spreads = [&](float from, float to) {
    for (float half = from; half <= to; half += 2) {
      for (const int finger : {-1, 1})
        InputQueue::Slide(finger, middle + Vector2(0, half * static_cast<float>(finger)));
      Waits(.02f);
    }
  };
  const float size = TheCamera().Camera().Size();
  const Vector2 held = underFingers();
  for (const int finger : {-1, 1})
    InputQueue::Land(finger, middle + Vector2(0, 100 * static_cast<float>(finger)));
  spreads(100, 110);
  // The fingers start 200 pixels apart and end 220 apart, a stretch of 1.1, so the camera's size
  // is divided by 1.1. The world point under their middle has to stay where it was.
  CHECK(TheCamera().Camera().Size() == doctest::Approx(size / 1.1f));
  CHECK(Distance(underFingers(), held) < 1);

  spreads(110, 250);
  // While the fingers are down, the size may fall below its minimum. Once both are lifted, it has
  // half a second to spring back to the exact limit.
  CHECK(TheCamera().Camera().Size() < TheCamera().CameraSizeMin);
  for (const int finger : {-1, 1}) InputQueue::Lift(finger, middle);
  Waits(.5f);
  CHECK(TheCamera().Camera().Size() == TheCamera().CameraSizeMin);
  Taps(Cell({131, 108}));
  Sees(Named("RemoveObstaclePrice(Clone)"));
}

TEST_CASE_FIXTURE(Mayor, "map: a house is bought, put down, moved and turned") {
  Begins();
  const int coins = Coins();
  Picks(cottageId);
  Looks("placing");
  Taps(Cell({132, 111}));
  Confirms();
  const Ref<Entity> house = StandingOn({132, 111});
  REQUIRE(house);
  CHECK(house->Id() == cottageId);
  CHECK(Coins() < coins);

  Holds(Footprint(*house), .7f);
  Carries({133, 112});
  Looks("moving");
  Taps(Named("Buttons/Rotate"));
  Confirms();
  // Copied before the restart, because the house has to be looked up again by its cell afterwards.
  // One turn has made it face sw, and finding that after the restart shows that the turn was
  // saved.
  const Vector2i place = house->IsometricData->Position();
  CHECK(place == Vector2i(133, 112));
  Restarts();
  REQUIRE(StandingOn(place));
  CHECK(StandingOn(place)->Direction() == Direction::sw);
}

TEST_CASE_FIXTURE(Mayor, "map: a house stays under a quick mouse, which takes the map along at the edge") {
  // The house goes from cell to cell while the pointer moves by pixels, so the two may differ by
  // about this much.
  constexpr float aboutACell = 60;
  Begins();
  Picks(cottageId);
  const Vector2i place = InHand().IsometricData->Position();
  const Vector2 middle = Footprint(InHand());
  Presses(middle);
  for (const Vector2 way : {Vector2(100, 80), Vector2(-100, -80), Vector2(120, -40)}) {
    MovesTo(middle + way, .05f);
    Waits(.1f);
    CHECK(Distance(Footprint(InHand()), middle + way) < aboutACell);
  }
  // The window is 540 wide, so the pointer rests 10 pixels from its right edge. It does not move
  // any more: the map has to run on by itself, with the house still under the pointer.
  MovesTo(Vector2(530, 480));
  const float before = TheCamera().LocalPosition().x;
  Waits(2);
  CHECK(TheCamera().LocalPosition().x > before + 300);
  CHECK(Distance(Footprint(InHand()), Vector2(530, 480)) < aboutACell);
  Waits(3);
  LetsGo();
  CHECK_FALSE(TheCamera().IsVisibleByCam(place));
  // Giving up the purchase has to bring the view back as well, for the place where the house
  // started is out of sight by now.
  PressesBack();
  WaitsUntil("he sees the town again", [&] { return TheCamera().IsVisibleByCam(place); });
}

TEST_CASE_FIXTURE(Mayor, "map: a house that is only lifted at the edge stays in its town") {
  Begins();
  Picks(cottageId);
  const Vector2i place = InHand().IsometricData->Position();
  const auto middle = [] { return Footprint(InHand()); };
  // Adding to x what is taken from y moves the view sideways. The steps grow until the house is
  // within 90 pixels of a side of the window. Its place on the screen is asked for anew each time,
  // as it shifts with the view.
  for (int step = 1; middle().x > 90 && middle().x < 450; ++step) LookAt(place + Vector2i(step, -step));
  const float before = TheCamera().LocalPosition().x;
  Presses(middle());
  // The press begins near the edge and goes 20 pixels up, not towards the side. Here the camera
  // must keep its exact place, unlike when a house is dragged to the edge.
  MovesTo(middle() + Vector2(0, 20));
  Waits(2);
  CHECK(TheCamera().LocalPosition().x == before);
  LetsGo();
}

TEST_CASE_FIXTURE(Mayor, "map: the tick stays in the window with a house at its lower edge") {
  Begins();
  Picks(cottageId);
  const Vector2i place = InHand().IsometricData->Position();
  // Taking the same from both coordinates moves the view up or down the screen, which leaves the
  // house low in the window. Confirms can then succeed only if the tick is still within reach.
  LookAt(place - Vector2i(11, 11));
  Confirms();
  CHECK(StandingOn(place));
}

TEST_CASE_FIXTURE(Mayor, "map: what is bought while the view is out in the forest leads back to the town") {
  Begins();
  for (const int bought : {cottageId, road}) {
    // The view is sent out again for each purchase, because picking has to bring it back to the
    // town. The back key at the end empties the hand for the next one.
    LookAt({90, 60});
    Picks(bought);
    CHECK(InHand().IsometricData->CanBePlaced());
    CHECK(TheCamera().IsVisibleByCam(InHand().IsometricData->Position()));
    PressesBack();
  }
}

TEST_CASE_FIXTURE(Mayor, "map: who is lost in the forest finds home through the atlas") {
  constexpr Vector2i townSquare{129, 111};
  Begins();
  LookAt({90, 60});
  Taps(Named("MapWindowButton"));
  Taps(Named("Town/Island"));
  Taps("Go there");
  WaitsUntil("he sees the town again", [&] { return TheCamera().IsVisibleByCam(townSquare); });
}

TEST_CASE_FIXTURE(Mayor, "map: a move that is given up leaves everything as it was") {
  Begins();
  // Taken before the kiosk is lifted, so that the comparison at the end also notices changes to
  // other things in the city.
  const Belongings town = CityInGame();
  const Ref<Entity> kiosk = StandingOn({132, 116});
  Holds(Footprint(*kiosk), .7f);
  Carries({129, 113});
  CHECK_FALSE(kiosk->IsometricData->CanBePlaced());
  // The kiosk hangs over a cell that it cannot take. Cancelling has to put the same object back on
  // its old cell, still enabled.
  TheEntityActions().CancelCurrentAction();
  CHECK(StandingOn({132, 116}) == kiosk);
  CHECK(kiosk->Enabled());
  CHECK(DifferencesBetween("before", town, "now", CityInGame()) == "");
}

TEST_CASE_FIXTURE(Mayor, "map: a house that touches its road only at a corner works from the start") {
  // Static, so that the lambda below can use it without a capture.
  static constexpr Vector2i corner{121, 113};
  Begins({.city = [](const JsonObject& city) {
    // The first entity has to be a cottage, which the REQUIRE below makes sure of. Being listed
    // before the roads, it may be set up while they are still missing, and yet it has to end up
    // enabled.
    const JsonObject first = city["entities"].AsArray()[0].AsObject();  // it comes before the roads
    first.Set("x", corner.x);
    first.Set("y", corner.y);
  }});
  REQUIRE(StandingOn(corner)->Id() == cottageId);
  CHECK(StandingOn(corner)->Enabled());
}

TEST_CASE_FIXTURE(Mayor, "map: what ends in the player's hand leaves neither a ghost nor a false place") {
  static constexpr int balloonsId = 1023, nextHouse = 12;
  static constexpr Vector2i cottage{126, 112}, balloons{134, 112}, elsewhere{133, 109};
  Begins({.city = [](const JsonObject& city) {
    PutEntity(city, balloonsId, 900, balloons);
    // The name of the variable ends in the 900 under which the balloons are put into the city.
    // Their time is up 60 seconds from now, so the 90 seconds that pass below end it while they
    // are in the hand.
    city["clientVars"].AsObject().Set("decor_time_left_900",
                                      std::int64_t(DateTime::UtcNow().ToUnixSeconds()) + 60);
  }});
  const auto holds = [&](Vector2i cell) {
    LookAt(cell);
    Holds(Footprint(*StandingOn(cell)), .7f);
    Carries(elsewhere);
  };
  holds(cottage);
  // The upgrade comes by code while the cottage is in the hand. House 11 becomes 12 on the cell
  // from which it was lifted, the cell over which it hung stays free, and the hand is empty.
  OwnCity().UpgradeEntity(InHand().SceneId);
  CHECK_FALSE(TheEntityActions().SelectedEntity());
  REQUIRE(StandingOn(cottage));
  CHECK(StandingOn(cottage)->Id() == nextHouse);
  CHECK_FALSE(StandingOn(elsewhere));

  holds(balloons);
  LetsPass(TimeSpan::Seconds(90));  // they wither
  CHECK_FALSE(TheEntityActions().SelectedEntity());
  CHECK_FALSE(StandingOn(balloons));
}

TEST_CASE_FIXTURE(Mayor, "map: balloons out of the store fly or lie in it still, whenever the game is killed") {
  static constexpr int balloons = 1023, item = 131;
  Begins({.city = [](const JsonObject& city) { city["inventory"].AsObject().Set("131", 1); }});
  const auto putsUp = [&] {
    TheMap().EntityPlaceManager->PlaceEntityFromItem(item);
    Carries({133, 109});
    Confirms();
  };
  IsKilledThroughout(*this, putsUp, [&] {
    Waits(1);
    const auto up =
        std::ranges::count(OwnCity().Entities, balloons, [](const auto& one) { return one->Id(); });
    // The store starts with one item. A kill before the tick should give 0 standing and 1 stored,
    // a kill after it 1 and 0. A sum of 0 would mean that the balloons were lost, and 2 that they
    // were doubled.
    CHECK(up + TheInventory().GetItemCount(item) == 1);
  });
}

TEST_CASE_FIXTURE(Mayor, "map: a house comes back into the hand before it has reached the warehouse") {
  constexpr Vector2i cottage{126, 112};
  Begins();
  LookAt(cottage);
  Holds(Footprint(*StandingOn(cottage)), .7f);
  const Ptr<Entity> house = InHand();
  Taps(Named("Buttons/Store"));
  // Short enough for the house to be still in the air. If the flight were over, the case would
  // prove nothing about turning back, so the REQUIRE stops it.
  Waits(.1f);
  REQUIRE(house->IsFlyingToWarehouse);
  TheMap().EntityPlaceManager->PlaceEntityFromWarehouse(house->Id());
  Waits(2);
  // The very same object has to come back, not a second house. The two seconds before this give
  // the old flight time to end, so a late arrival that stored the house after all would show.
  CHECK(&InHand() == house.Get());
  Confirms();
  CHECK_FALSE(house->Stored());
  CHECK(house->EntityBehaviour);
}

TEST_CASE_FIXTURE(Mayor, "map: a tick right after the box leaves the house on its way to the warehouse") {
  constexpr Vector2i cottage{126, 112};
  Begins();
  LookAt(cottage);
  Holds(Footprint(*StandingOn(cottage)), .7f);
  const Ptr<Entity> house = InHand();
  Waits(.6f);  // the buttons take no taps while they open
  TapsAtOnce(Named("Buttons/Store"));
  // No pause lies between the two taps, so the tick is hit when the house is already leaving. The
  // box came first and wins: the house ends up stored and does not return to its cell.
  TapsAtOnce(Named("Buttons/Ok"));
  Waits(2);
  CHECK(house->Stored());
  CHECK_FALSE(StandingOn(cottage));
}

TEST_CASE_FIXTURE(Mayor,
                  "map: nothing lies over the tick, and a house is told to lack its road before it is paid") {
  constexpr Vector2i lockedLand{126, 102}, meadow{135, 109}, byTheRoad{132, 112};
  Begins();
  Picks(cottageId);
  Sees(Named("TopPanel/Money"));
  // These make way while a house is in the hand, whereas the money stays in sight. The last line
  // of the case checks that the board button is back once the house stands.
  for (const char* hidden :
       {"ButtonBoardMain", "GardenButton", "MainQuestPanel/Root", "LevelStar", "ShopButton"})
    SeesNo(Named(hidden));

  Carries(meadow);
  Sees(Named("NoRoad"));
  Looks("no road");
  Carries(byTheRoad);
  SeesNo(Named("NoRoad"));

  LookAt(lockedLand);
  // With an empty hand, this tap would bring up the price of the land. Now it has to move the
  // house there instead, although the land is locked.
  Taps(Cell(lockedLand));
  Waits(1);
  CHECK_FALSE(CanSee(Named("Prices/Coins")));
  CHECK(InHand().IsometricData->Position() == lockedLand);
  Carries(byTheRoad);
  Confirms();
  Sees(Named("ButtonBoardMain"));
}

TEST_CASE_FIXTURE(Mayor, "map: a house is offered ground beside a road, also when that is far") {
  constexpr Vector2i farFromRoads{108, 116};
  Begins();
  Picks(cottageId);
  const Entity& house = InHand();
  const Vector2i place = platform::New<EntityPlaceFinder>(TheMap())->Search(house, farFromRoads);
  // The answer may lie far from the cell that was asked about, so the road is looked for at the
  // place returned.
  CHECK(TheMap().Grid->HaveRoad(house, place));
}

TEST_CASE_FIXTURE(Mayor, "map: the first buildings are proposed where there is nothing to clear") {
  constexpr int kiosk = 31, bakery = 21, dairy = 22, sawmill = 23, ownLand[] = {714, 791};
  Begins();
  const auto finder = platform::New<EntityPlaceFinder>(TheMap());
  for (const int id : {cottageId, kiosk, bakery, dairy, sawmill}) {
    // Names the building in a failure message, since the same check runs for five of them.
    CAPTURE(id);
    Picks(id);
    for (const int land : ownLand) {
      const Vestra::IntRect cells = Expansions::GetExpansionCells(land);
      // Both upper bounds count as cells of the land. The search is started from every cell of the
      // two lands, because a good proposal from one start says nothing about its neighbour.
      for (int x = cells.xmin; x <= cells.xmax; ++x) {
        for (int y = cells.ymin; y <= cells.ymax; ++y) {
          const Vector2i place = finder->Search(InHand(), {x, y});
          CHECK(TheMap().GetObstaclesUnderBuilding(InHand(), place).empty());
        }
      }
    }
    Taps(Named("Buttons/Cancel"));
  }
}

TEST_CASE_FIXTURE(Mayor, "map: the back key leads back step by step, and asks only in the quiet town") {
  constexpr Vector2i land{126, 102}, kiosk{132, 116};
  const Target question("Do you want to leave the game?");
  Begins();
  LookAt(land);
  Taps(Cell(land));
  Sees(Named("Prices/Coins"));
  PressesBack();
  SeesNo(Named("Prices/Coins"));

  Taps(Named("EditModeButton"));
  LookAt(kiosk);
  Holds(Footprint(*StandingOn(kiosk)), .7f);
  Sees(Named("Buttons/Ok"));
  // The first press gives up the move but stays in building mode, and the second leaves that mode.
  // A key that did both at once would fail at the check between them.
  PressesBack();
  SeesNo(Named("Buttons/Ok"));
  CHECK(MapInput().InputMode() == InputMode::Building);
  PressesBack();
  CHECK(MapInput().InputMode() == InputMode::Standard);

  Picks(cottageId);
  PressesBack();
  CHECK_FALSE(TheEntityActions().SelectedEntity());
  CHECK_FALSE(CanSee(question));
  // With nothing left to close, the key brings up the question. Pressed again it means no, and the
  // game runs on until the question is raised once more and answered.
  PressesBack();
  Sees(question);
  PressesBack();
  SeesNo(question);
  PressesBack();
  Taps("Yes");
  WaitsUntil("the game ends", &Application::IsQuitting);
}

TEST_CASE_FIXTURE(Mayor, "map: a new level waits until the house in hand has its place") {
  Begins();
  Picks(cottageId);
  Level& level = *TheProfile().Level;
  // The value must be present here, as it is read without a test. The same amount goes to the
  // server and to the profile, so that the two agree about the level.
  const int missing = *level.ExpToNextLevel();
  CityServer().DoCheat(CheatType::experience, missing);
  level.AddExperience(missing);
  Waits(2);
  // The experience for the level is there by now, but no window may come between the player and
  // the house. The reward can be collected after the tick.
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
  Taps(Cell({132, 111}));
  Confirms();
  Taps("Collect");
  CHECK(StandingOn({132, 111}));
}

TEST_CASE_FIXTURE(Mayor, "map: a row of road is paid as a whole, and goes into the warehouse as one") {
  Begins();
  const int coins = Coins();
  Picks(road);
  Carries({131, 113});
  const Vector2i head = InHand().IsometricData->Position();
  Confirms();
  // The drag ends four cells from the first piece, so the row has five. The coins were counted
  // before any of them was bought: 25 for the whole row, the first piece included.
  Drags(Cell(head), Cell(head - Vector2i(0, 4)));
  const Vector2i end = head - Vector2i(0, 4);
  Looks("row");
  Confirms();
  CHECK(coins - Coins() == 25);
  for (int y = end.y; y <= head.y; ++y) CHECK(StandingOn({head.x, y}));
  CHECK_FALSE(MapInput().HaveSomethingInHand());

  Holds(Cell(end), .7f);
  Taps(Named("Buttons/StoreRow"));
  // The selection starts at the far end and takes in two more cells. These three go into the
  // warehouse together, and the fourth, at end.y + 3, shows where the selection stopped.
  Drags(Cell(end), Cell(end + Vector2i(0, 2)));
  Looks("selection");
  Taps(Named("Buttons/Store"));
  Waits(2);
  CHECK_FALSE(StandingOn(end));
  CHECK_FALSE(StandingOn(end + Vector2i(0, 2)));
  CHECK(StandingOn(end + Vector2i(0, 3)));
}

TEST_CASE_FIXTURE(Mayor, "map: land is bought with a tap on it") {
  constexpr Vector2i meadow(126, 102);
  Begins();
  const int coins = Coins();
  LookAt(meadow);
  Taps(Cell(meadow));
  Looks("offer");
  Taps(Named("Prices/Coins"));
  Waits(1);
  Looks("bought");
  CHECK(coins - Coins() == 100);
  CHECK(TheMap().Expansions->IsExpansionUnlockedByPosition(meadow));
}

TEST_CASE_FIXTURE(Mayor,
                  "map: who closes a window with a double click beside it does not tap the land there") {
  constexpr Vector2i meadow(126, 102);
  Begins();
  Resizes(1400, 800);
  // In the wide window, this shift sideways leaves the land in sight beside the quests window.
  LookAt(meadow + Vector2i(8, -8));
  Taps(Named("QuestButton"));
  Waits(1);
  Looks("window");
  // The first click closes the window. The second follows 0.4 seconds later, when the land may
  // already lie bare under the pointer, and must not reach it.
  TapsTwice(Cell(meadow), 0.4f);
  SeesNo(Named("QuestsWindow(Clone)"));
  Waits(1);
  Looks("closed");
  CHECK_FALSE(CanSee(Named("Prices/Coins")));
  // The same point answers a little later, so the check above did not pass merely because no land
  // was there.
  Taps(Cell(meadow));
  Sees(Named("Prices/Coins"));
}

TEST_CASE_FIXTURE(Mayor, "map: a window that was a narrow strip for a while shows the same place again") {
  Begins();
  const Vector3 place = TheCamera().LocalPosition();
  Resizes(1590, 150);
  Waits(0.5f);
  Resizes(540, 960);
  // The view may have been changed to suit the strip, but with the old size the old place has to
  // return, to within one unit.
  CHECK(Distance(TheCamera().LocalPosition().XY(), place.XY()) < 1);
}

TEST_CASE_FIXTURE(Mayor, "map: what flies up under a tap is of the ground that it hits") {
  struct Spot {
    Vector2i cell;
    SurfaceType surface;
  };
  Begins({.city = [](const JsonObject& city) {
    for (const int landAtTheLake : {871, 957}) Vestra::ListOf(city, "expansions").Add(landAtTheLake);
  }});
  for (const Spot& spot : {Spot{{159, 111}, SurfaceType::water}, Spot{{160, 114}, SurfaceType::grass_yellow},
                           Spot{{90, 100}, SurfaceType::leafs}, Spot{{129, 108}, SurfaceType::grass}}) {
    LookAt(spot.cell);
    // Half a cell is added on each axis to get from the corner of the cell to its middle. The
    // surface is looked up at this point of the map, whereas the tap below uses a point on the
    // screen.
    const Vector2 middle =
        MapUtils::MakePixelsFromFloatIsometric(spot.cell.ToVector2() + Vector2(.5f, .5f)).XY();
    CHECK(TheMap().Background->GetSurfaceTypeAtPoint(Vector2i(middle)) == spot.surface);
    const auto around = [place = Vector2i(Cell(spot.cell))] {
      // Screen points count upwards and the rows of a picture downwards, hence the flip. The cut
      // is 60 pixels square, with the tapped point in its middle.
      const Bitmap screen = Window::Picture();
      return screen.Part(place.x - 30, screen.height - place.y - 30, 60, 60).Png();
    };
    // The map has to come to rest first, as the comparison is one of PNG bytes and takes any
    // change for the effect of the tap.
    Waits(1);
    const std::string still = around();
    Taps(Cell(spot.cell));
    Waits(.1f);
    CHECK(around() != still);
    Looks(std::string(ToText(spot.surface)));
  }
}

TEST_CASE_FIXTURE(Mayor, "map: the first tap on an obstacle shows its price, the second clears it") {
  constexpr Vector2i thicket(131, 108);
  Begins();
  Taps(Cell(thicket));
  Waits(1);
  Looks("price");
  const auto price = Scenes::FindObject("RemoveObstaclePrice(Clone)");
  REQUIRE(price);
  // The price has its position within a canvas, so it is turned into a screen point before it is
  // measured against the cell.
  CHECK(Distance(Canvas::Around(*price)->ToScreen(price->Position()), Cell(thicket)) < 100);
  CHECK(StandingOn(thicket));
  Taps(Cell(thicket));
  WaitsUntil("it is gone", [&] { return !StandingOn(thicket); });
}

TEST_CASE_FIXTURE(Mayor, "map: what is built where an obstacle is still being cleared keeps its ground") {
  constexpr Vector2i hut(122, 119), behind(121, 118);
  Begins({.level = 14, .ordersUpTo = 1300});
  LookAt(hut);
  Waits(.5f);
  const Ref<Entity> obstacle = StandingOn(hut);
  REQUIRE(obstacle);
  Taps(Footprint(*obstacle));
  Waits(1);
  Taps(Footprint(*obstacle));
  Picks(cottageId);
  const Ref<Entity> cottage = &InHand();
  // Moved by code instead of a drag, to the cell that is one less on each axis than the hut, while
  // the clearing still runs.
  cottage->IsometricData->Move(behind, true);
  Taps(Named("Buttons/Ok"));
  // If the obstacle were gone already, the ground would have been free and the case would show
  // nothing. The reference turns empty when the clearing ends, and that must not take the ground
  // from under the cottage.
  REQUIRE(obstacle);
  WaitsUntil("it is cleared", [&] { return !obstacle; });
  CHECK(StandingOn(behind) == cottage);
}
