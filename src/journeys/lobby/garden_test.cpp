/*
 * Plays visits to the garden, from the first welcome to the whole map awake: its talks, camera,
 * orders, beds, balloons and the ways back to board and city. The cases act through the taps,
 * drags and waits of their fixture and then ask the screen or the controllers' shared instances
 * what has come of it. Hooks for the save lay out items and make talks unheard before the game
 * starts. What an order changes is shown when the garden is in front, so cases go there and wait
 * for it. Restarts and kills in between show what was really kept.
 */
#include "journeys/kit/garden.h"

#include <doctest/doctest.h>

#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/screen.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/map/characters/character_model.h"
#include "lobby/map/interactions/reward_ads.h"
#include "lobby/map/map_controller.h"
#include "merge/board/item_collection_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/content/content.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/animator.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/template.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/quests.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;
using enum ItemType;

Vector2 PlaceOf(const Camera& camera) { return camera.Object().Position().XY(); }
bool IsTalking() { return DialogueController::IsProgress(); }

// The groups are template arguments so that HasNotHeard<100> is itself a plain function that
// Begins can take as its hook. The fold removes each group from the talks marked as completed.
template <int... groups>
void HasNotHeard(UserData& save) {
  (save.DialogueData->CompletedOneTime.Remove(groups), ...);
}

TEST_CASE_FIXTURE(Player, "garden: the first visit, and what the first order does there") {
  // The welcome is made unheard, and the item laid out is the one the first order asks for, so
  // that Deliver can be tapped without any merging.
  Begins({.save = [](UserData& save) {
    HasNotHeard<100>(save);
    LayOut(save, {huayuan_shoutao_03});
  }});
  const Ref<Camera> city = Camera::Main();
  // Kept for later: moving and zooming in the garden must leave the city's camera where it was.
  const Vector2 cityPlace = PlaceOf(*city);
  Looks("city");
  GoesToGarden(*this);
  Sees("There you are, neighbour");
  // The line is still being written, and its end must not show yet. The touch completes it instead
  // of going on to the next.
  CHECK_FALSE(CanSee("from next door."));
  Taps(Named("Touch"));
  CHECK(CanSee("from next door."));
  Looks("welcome");
  Taps("Skip");  // as far as the choice
  Looks("choice");
  Taps("Is it safe?");
  Sees(Named("Line/Next"));
  CHECK_FALSE(CanSee("Alice"));  // the player says so
  Looks("answer");
  Taps(Named("Touch"));
  Sees("there are thorns");
  ListensToTheEnd(*this);
  Waits(1);
  Looks("asleep");

  const Vector2 before = PlaceOf(Vestra::CameraController::Instance->Camera());
  // The map follows the finger, so pulling from 700 down to 500 moves the camera up.
  Drags(Vector2(270, 700), Vector2(270, 500));
  CHECK(PlaceOf(Vestra::CameraController::Instance->Camera()).y > before.y + 2);
  // Both turns of the wheel go further than the camera can, so the sizes come to rest at their
  // limits, 3.5 near and 10.5 wide.
  TurnsWheel(Vector2(270, 500), 20);
  CHECK(Vestra::CameraController::Instance->CameraSize() == doctest::Approx(3.5));
  TurnsWheel(Vector2(270, 500), -30);
  CHECK(Vestra::CameraController::Instance->CameraSize() == doctest::Approx(10.5));
  CHECK(PlaceOf(*city) == cityPlace);
  Looks("wide");
  TurnsWheel(Vector2(270, 500), 4);

  // Piece 0 is the broken gate and piece 1 the mended one. Both are asked, as seeing the new one
  // alone would miss the two standing in each other.
  const auto isGateMended = [] {
    return !Vestra::MapController::Instance->GetPlaceableOnOff("FrontGate", 0) &&
           Vestra::MapController::Instance->GetPlaceableOnOff("FrontGate", 1);
  };
  Taps(Named("ToBoard"));
  Taps("Deliver");
  Waits(2);
  CHECK_FALSE(isGateMended());  // not behind his back
  PressesBack();
  WaitsUntil("the gate is mended", isGateMended);
  Waits(1.5f);
  Looks("gate");
  PressesBack();
  Waits(0.2f);
  CHECK(Camera::Main() == city);

  // After a restart the gate stands mended from the save at once, and the welcome is not told
  // again.
  Restarts();
  CHECK(isGateMended());
  GoesToGarden(*this);
  Waits(1);
  CHECK_FALSE(IsTalking());
  Taps(Named("ToCity"));
  SeesNo(Named("ToCity"));
}

TEST_CASE_FIXTURE(Player, "garden: after the first order a hand shows the way there, until he has gone") {
  Begins({.save = [](UserData& save) {
    HasNotHeard<100>(save);
    LayOut(save, {huayuan_shoutao_03});
  }});
  // Gives false also when the button isn't there at all, so it can be asked in any scene.
  const auto isShownTheWay = [] {
    const auto button = Scenes::FindObject("GardenButton");
    return button && GuideHandClick::IsEquals(*button);
  };
  // No order is done yet, so the hand must not show; without this check it could have been there
  // from the start.
  Waits(2);
  CHECK_FALSE(isShownTheWay());
  GoesToBoard(*this);
  Taps("Deliver");
  Taps(Named("CityQuestButton"));  // a window comes first
  Sees("A plan for the town");
  PressesBack();
  Sees("Come into the garden!");
  CHECK(isShownTheWay());
  Waits(1);
  CHECK_FALSE(Attention::IsCalm());  // a lesson would talk over it
  Looks("hand");
  GoesToGarden(*this);
  Taps("Skip");
  Taps("Let's wake it up!");
  Sees(Named("Line/Next"));
  Taps(Named("Touch"));
  Sees("since I was six");
  ListensToTheEnd(*this);
  // Goes through the board once more, because leaving it is what brought the hand before. Having
  // been in the garden must keep it away now.
  PressesBack();
  GoesToBoard(*this);
  PressesBack();
  Waits(3);
  CHECK_FALSE(isShownTheWay());
}

TEST_CASE_FIXTURE(Mayor, "garden: nobody calls him there while he builds a house") {
  // The first order is done and the welcome unheard, so the call is due from the start. The shop
  // is tapped at once to get there before it.
  Begins({.ordersUpTo = 1000, .coins = 500, .save = HasNotHeard<100>});
  TapsAtOnce(Named("ShopButton"));
  Taps("Homes");
  Taps("Cottage");
  Waits(3);
  CHECK_FALSE(CanSee("Come into the garden!"));
  const Ref<Ostrel::Entity> house = InHand();
  Taps(Named("Buttons/Ok"));
  // Placing the house is not enough: the call waits until the finished house has been tapped.
  Waits(5);
  CHECK_FALSE(CanSee("Come into the garden!"));
  TapsOn(*house);
  Sees("Come into the garden!");
}

TEST_CASE_FIXTURE(Player, "garden: who comes late hears only what still holds") {
  // Four talks are unheard, but with the orders done up to 1190 some of them speak of things long
  // past. Only the one at the kiosk may still be told.
  Begins({.level = 5, .ordersUpTo = 1190, .save = HasNotHeard<100, 1060, 1110, 1160>});
  GoesToGarden(*this);
  LooksAt(*this, "Kiosk/Thanks");
  Sees("Tea on the terrace");
  ListensToTheEnd(*this);
  for (const char* place : {"FrontGate/Thanks", "Terrarium/Thanks"}) {
    LooksAt(*this, place);
    Waits(1);
    // The place goes into the message, as the loop would not say which of the two spoke.
    CHECK_FALSE_MESSAGE(IsTalking(), place);
  }
}

TEST_CASE_FIXTURE(Player, "garden: a bed is planted, withers, and is freed by its order") {
  Begins({.save = [](UserData& save) { LayOut(save, {hua_04, hua_01, huayuan_gongju_01}); }});
  // Flowers on the board are not enough: the bed offers those in the collection, so both are
  // entered there.
  for (const ItemType flower : {hua_01, hua_04}) ItemCollectionController::Instance->AddCollection(flower);
  GoesToGarden(*this);
  const auto bed = [] { return Vestra::MapController::Instance->GetChangeable("FlowerGardenCustom", 5); };
  // Holding the bed opens the choice, but here the finger moves away before the time is up. That
  // must count as no hold, however long it then rests.
  Presses(LooksAt(*this, "FlowerGardenCustom/Bed5"));
  MovesTo(Vector2(290, 480), 0.1f);
  Waits(1.2f);
  LetsGo();
  CHECK_FALSE(CanSee("Choose a look"));

  HoldsChangeable(*this, "FlowerGardenCustom", 5);
  Taps("Keep it");
  Sees("Tap a flower first.");
  // One hua_01 lies on the board and the bed wants three, so it may be looked at but not kept: two
  // more are needed. Going back must return the bed to -1, which is nothing planted.
  Taps("1/3");
  CHECK(bed()->CurrentIndex() == 0);
  Taps("Keep it");
  Sees("You need 2 more");
  PressesBack();
  SeesNo("Choose a look");
  CHECK(bed()->CurrentIndex() == -1);

  HoldsChangeable(*this, "FlowerGardenCustom", 5);
  // This is hua_04, of which the bed wants one and the board has one. Keeping it uses that up, so
  // the count falls to 0.
  Taps("1/1");
  Waits(1);
  Looks("choice");
  Taps("Keep it");
  ListensToTheEnd(*this);  // of the first roses
  CHECK(QuestController::GetItemCount(hua_04) == 0);
  CHECK(ChangeObjectController::Instance->IsObjectItem("FlowerGardenCustom", 5, "hua_04"));
  Taps(*bed());  // a touch leaves its countdown alone
  // Longer than the flowers last, so the bed is no longer planted and its own order appears over
  // it.
  LetsPass(TimeSpan::Hours(25));
  CHECK_FALSE(ChangeObjectController::Instance->IsObjectItem("FlowerGardenCustom", 5, "hua_04"));
  Sees(Named("Float/Done"));
  Looks("withered");

  Restarts();
  GoesToBoard(*this);
  Taps("Orders");
  Waits(1);
  Looks("list");
  Taps(Named("Order(Clone)/Ready"));
  WaitsUntil("the list has led to the bed", CameraController::IsGardenInFront);
  // While its order stands the bed takes no touch, and only the sign above it does.
  CHECK_FALSE(bed()->InteractableFunc());
  LooksAt(*this, "FlowerGardenCustom/Bed5");
  Taps(Named("Float/Done"));
  Sees("Faded glory");
  Looks("order");
  Taps("Deliver");
  SeesNo(Named("Float/Done"));
  CHECK(CustomQuestController::Instance->CurrentQuestProgresses.Get().empty());
  // The step is itself the check, for it succeeds only if the bed lets itself be held again.
  HoldsChangeable(*this, "FlowerGardenCustom", 5);
}

TEST_CASE_FIXTURE(Player, "garden: Alice shows how to plant, and a decoration is put up and taken down") {
  Begins({.level = 8, .ordersUpTo = 1190, .save = HasNotHeard<3760002>});
  GoesToGarden(*this);
  LooksAt(*this, "FlowerGardenCustom/FirstBed");
  Sees("This bed is for you!");
  Restarts();  // her lesson begins anew, and with it come the tulips
  GoesToGarden(*this);
  LooksAt(*this, "FlowerGardenCustom/FirstBed");
  Sees("This bed is for you!");
  Taps(Vector2(270, 800));
  Waits(2);
  Looks("lesson");
  CHECK_FALSE(CanSee(Named("Line/Next")));  // no tap leads on
  HoldsChangeable(*this, "FlowerGardenCustom", 31);
  Sees("how they look!");
  // The lesson has brought as many tulips as the bed needs, so this look can really be kept.
  Taps("2/2");
  Sees("to plant them.");
  Looks("tulips");
  Taps(Named("Keep"));
  Sees("Your first bed!");
  ListensToTheEnd(*this);

  Holds(LooksAt(*this, "Fountain/TreesSpot"), 1.1f);
  Sees("Nothing to put here yet");
  // Until the decoration is owned the same spot only says that there is nothing to put there.
  LobbyObjectController::Instance->AddLobbyObject("Summer_0_Fountain_Trees");
  HoldsChangeable(*this, "Fountain", 2);
  Taps(Named("Things/All/Look2"));
  Waits(1);
  Looks("decoration");
  Taps("Keep it");
  Sees(Named("TreesSpot/Butterflies"));
  Waits(1);
  Looks("celebration");
  SeesNo(Named("TreesSpot/Butterflies"));
  CHECK(LobbyObjectController::Instance->IsCurrentSelected("Summer_0_Fountain_Trees"));
  // Killed rather than restarted: the look must have been saved when it was kept, not on leaving.
  IsKilled();
  // Looks are numbered from 1 in the window and from 0 here, so Look2 is index 1.
  CHECK(Vestra::MapController::Instance->GetChangeable("Fountain", 2)->CurrentIndex() == 1);
  GoesToGarden(*this);
  HoldsChangeable(*this, "Fountain", 2);
  Taps(Named("Things/All/Look1"));
  UIViewController::Instance->HideAll();  // what was only tried does not stay
  CHECK(Vestra::MapController::Instance->GetChangeable("Fountain", 2)->CurrentIndex() == 1);
  HoldsChangeable(*this, "Fountain", 2);
  Taps(Named("Things/All/Look1"));
  Taps("Keep it");
  // Compared with an empty list, all that stands in the garden is named. Only the tulips of the
  // lesson are left, so the decoration has really been taken down.
  CHECK(ChangesBetween({}, GardenLooks()) == "look 4 of FlowerGardenCustom 31 +1");
}

TEST_CASE_FIXTURE(Player, "garden: it shows him what is new, until he takes the camera himself") {
  Begins({.level = 10, .ordersUpTo = 1260});
  GoesToGarden(*this);
  int order = 1260;
  // Completes two more orders, lets the given touches happen while their pieces are being shown,
  // and tells whether the last piece is in view at the end. The order is kept outside and grows by
  // 20 with each call: 1270 and 1280 first, 1290 and 1300 next. Starting at the gate each time
  // gives the camera a way to go.
  const auto isLedThough = [&](auto touches) {
    LooksAt(*this, "FrontGate");
    for (int i = 0; i < 2; ++i) QuestController::Instance->CompleteQuest_Force(order += 10);
    Waits(0.1f);
    touches();
    const auto& garden = *Vestra::MapController::Instance;
    WaitsUntil("all is shown", [&] { return !garden.HasChangesToShow(); }, 20);
    const auto row = QuestData::GetData(order);
    const int piece = row->CompleteObjIndexes.back();
    // The piece must be there even when he has taken the camera; only the leading may stop.
    CHECK(garden.GetPlaceableOnOff(row->CompleteAreaKey, piece));
    return CameraController::Instance->IsVisible(*garden.GetPlaceable(row->CompleteAreaKey, piece));
  };
  const Vector2 lawn(270, 480);
  CHECK(isLedThough([] {}));
  CHECK_FALSE(isLedThough([&] { Taps(lawn); }));
  // Even a short pull of 20 pixels counts as taking the camera.
  CHECK_FALSE(isLedThough([&] { Drags(lawn, lawn + Vector2(0, 20), 0.1f); }));
  CHECK_FALSE(isLedThough([&] { TurnsWheel(lawn, 1); }));
  // Taking the camera holds for that time only, so the next orders lead him again.
  CHECK(isLedThough([] {}));
}

TEST_CASE_FIXTURE(Player, "garden: what orders have brought is there, also for who left while it came") {
  Begins({.level = 10, .ordersUpTo = 1260});
  GoesToGarden(*this);
  const auto& garden = *Vestra::MapController::Instance;
  for (const int order : {1270, 1280}) QuestController::Instance->CompleteQuest_Force(order);
  Waits(1.6f);
  TapsAtOnce(Named("ToBoard"));  // the garden is hidden just before the second piece comes
  Waits(3);
  PressesBack();
  WaitsUntil("all is shown", [&] { return !garden.HasChangesToShow(); }, 20);
  for (const int order : {1270, 1280}) {
    const auto row = QuestData::GetData(order);
    const auto piece = garden.GetPlaceable(row->CompleteAreaKey, row->CompleteObjIndexes.back());
    // Being switched on is not enough: a piece whose appearance was cut off could be on and still
    // have nothing drawn.
    CHECK(std::ranges::any_of(piece->FindAllBelow<SpriteRenderer>(), &SpriteRenderer::IsEnabled));
  }
}

// Finds the spot that is on now, or gives an empty reference when none is. It is asked anew each
// time, as the next balloon may rise somewhere else.
Ref<RewardAdsInteractionObj> Balloon() {
  for (const auto& spot : Vestra::MapController::Instance->Object().FindAllBelow<RewardAdsInteractionObj>()) {
    if (spot->IsOn()) return spot;
  }
  return {};
}

TEST_CASE_FIXTURE(Player, "garden: five films a day, and Magnolia every afternoon") {
  Begins({.level = 3, .ordersUpTo = 1060});
  GoesToGarden(*this);
  const int coins = TheSave().GetGold();
  for (int film = 1; film <= 5; ++film) {
    WaitsUntil("a balloon is up", [] { return bool(Balloon()); });
    LooksAt(*this, Format("{}/{}", Balloon()->Object().Parent()->Name(), Balloon()->Object().Name()));
    Taps(*Balloon());
    // Each film pays 10, so after the third there must be 30 more than at the start.
    WaitsUntil("the film has paid", [&] { return TheSave().GetGold() == coins + 10 * film; }, 30);
    // The kill after the third film checks that the count of the day is kept; were it lost,
    // another balloon would still come after the fifth.
    if (film == 3) {
      Waits(2);  // for the answer of the city
      IsKilled();
      GoesToGarden(*this);
      continue;
    }
    // Passes in steps of a second instead of one leap, so that the game runs on between them.
    // After the fifth film this is also the time in which no balloon may come.
    for (int second = 0; second < 125; ++second) Hurries(1);
  }
  CHECK_FALSE(Balloon());

  const auto meetsMagnolia = [&](const char* words) {
    Taps(LooksAt(*this, "FlowerGardenCustom/Magnolia"));
    Sees(words);
    ListensToTheEnd(*this);
    SeesNo(Named("FlowerGardenCustom/Magnolia"));
  };
  // Four hours later she has a new talk, and after another 20 the day has changed and the balloons
  // are back. She herself is not, because her hour has not come yet.
  meetsMagnolia("I am Magnolia.");
  LetsPass(TimeSpan::Hours(4));
  meetsMagnolia("with a thimble");
  LetsPass(TimeSpan::Hours(20));
  WaitsUntil("a new day has its balloon", [] { return bool(Balloon()); });
  CHECK_FALSE(
      Vestra::MapController::Instance->Object().FindChild("FlowerGardenCustom/Magnolia")->IsSwitchedOn());
}

TEST_CASE_FIXTURE(Player, "garden: a finger may roll while it taps, on fine screens over more pixels") {
  Begins({.level = 3, .ordersUpTo = 1060});
  Resizes(1080, 1920);
  GoesToGarden(*this);
  WaitsUntil("a balloon is up", [] { return bool(Balloon()); });
  LooksAt(*this, Format("{}/{}", Balloon()->Object().Parent()->Name(), Balloon()->Object().Name()));
  const int coins = TheSave().GetGold();
  const Vector2 place = PlaceToTouch(Balloon()->Object()).value();
  // The screen is twice as wide as the usual 540, so 14 pixels here are 7 there. The roll must
  // still count as a tap and start the film, not move the map.
  Drags(place, place + Vector2(14, 0), 0.1f);
  WaitsUntil("the film has paid", [&] { return TheSave().GetGold() > coins; }, 30);
}

TEST_CASE_FIXTURE(Player, "garden: all of it awake, with its scenes and its finds") {
  Begins({.level = 20, .ordersUpTo = 1790, .save = [](UserData& save) {
            HasNotHeard<6260000>(save);
            // The island counts as bought, so that its chest can be reached further down.
            save.Shop->SetPurchaseCount("AreaMysteryIsland_0", 1);
          }});
  GoesToGarden(*this);
  LooksAt(*this, "Fountain");
  Sees("Everybody ready?");
  Taps("Skip");  // as far as the scene, which goes on by itself
  Sees("A rainbow!");
  ListensToTheEnd(*this);
  Sees(Named("Fountain/Rainbow"));
  // Goes by the map's own list, so an area added later gets its picture without a change here.
  for (const std::string& area : Vestra::MapController::Instance->GetAllAreaList()) {
    LooksAt(*this, area);
    Looks(area);
  }

  Taps(LooksAt(*this, "Kiosk/Stall"));
  Waits(1);  // its button is locked at first
  // Buying must take the stall away and put the cake in its place.
  Taps("4.99");
  SeesNo(Named("Kiosk/Stall"));
  Sees(Named("Kiosk/Cake"));

  Taps(LooksAt(*this, "MysteryIsland/Treasures/Chest1"));
  Taps(Named("Content/Take"));
  SeesNo(Named("Treasures/Chest1"));
  Taps(LooksAt(*this, "MazeGarden/TinBoxLid"));
  Sees("The time capsule");
}

TEST_CASE_FIXTURE(Player, "garden: the cat has the screen to herself until she has arrived") {
  // Gives the scene a small Cat template of its own; it must be in place before Template::Load
  // asks for it.
  const GivenContent scene("templates/Cat.json", R"({
    "AICharModelFacade": {"animator": "."}, "Animator": {"controller": "garden_walker"},
    "CustomBrown": {"_aiCharModelFacade": ".", "_cameraFollowObj": "."}, "CameraFollowObj": {}, "/Body": {}})");
  Begins({.level = 3});
  GoesToGarden(*this);
  Sees(Named("ToBoard"));
  const SceneObject& cat = Instantiate(*Template::Load("Cat"), &Vestra::MapController::Instance->Object());
  const CustomBrown& brown = *cat.Find<CustomBrown>();
  // The steps of her walk are called by hand in their order. The start hides the buttons, the end
  // of the path sends her running back, and only her arrival returns the buttons.
  brown.TriggerStart();
  SeesNo(Named("ToBoard"));
  brown.OnPointEnd();
  Waits(0.1f);
  CHECK(cat.Find<Animator>()->State() == "TriggerRunBack");
  brown.OnArrived();
  Sees(Named("ToBoard"));
  CHECK(cat.Find<Animator>()->State() == "Stand");
}

TEST_CASE_FIXTURE(Player, "garden: who goes from there to the board comes to the city for his quests") {
  Begins({.level = 4, .ordersUpTo = 1060});
  const auto isInGarden = [] { return Vestra::CameraController::Instance->IsGardenShown.Get(); };
  GoesToGarden(*this);
  Taps(Named("ToBoard"));
  Taps(Named("CityQuestButton"));
  Sees("A plan for the town");
  // The quests belong to the city, so opening them from the garden's board must already have left
  // the garden.
  CHECK_FALSE(isInGarden());
  PressesBack();
  SeesNo("A plan for the town");
  GoesToGarden(*this);
  // Required, since the last check would hold without any button if he had never come back here.
  REQUIRE(isInGarden());
  Taps(Named("ToBoard"));
  Taps(Named("MoveToLobbyHUDButton"));
  Sees(Named("ButtonBoardMain"));
  CHECK_FALSE(isInGarden());
}

}  // namespace
}  // namespace Journeys
