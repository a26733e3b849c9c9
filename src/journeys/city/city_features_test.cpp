/*
 * Plays through the city's features the way a player would, by tapping, dragging and reading the
 * screen, and then compares the game's own state with what was shown. Each test first calls Begins
 * with a level, a purse or an edited saved city, because the accessors such as TheMap, TheProfile
 * and OwnCity are used on the game that it starts. Where something has to last, the test calls
 * Restarts and looks again. The waits between steps give windows, trips and animations time to
 * settle before the next tap. Journeys to other places go through the Traveller fixture, which
 * builds on Mayor.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/fortune_wheel_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/buildings/building_windows.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/tutorial/tutorial_windows.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/requests/network_request.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/leaderboards/leaderboard_views.h"
#include "city/social/social_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "local/city/city.h"
#include "local/stored_object.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr Vestra::Vector2i besideRoad{134, 113};  // for two by two
// Building ids here and below, such as kWheel or kJoinery, name a kind and are handed to Add.
// kKeeper is different: it is the id of one entity that already stands in the city, looked up with
// GetEntityByEntityId.
constexpr int kWheel = 376, kCoupon = 10686, kDanceClub = 54, kPartyStar = 20, kBoatStation = 46,
              kMayorsHouse = 85;

constexpr int kKeeper = 3037, kWarmFire = 9311, kJoinery = 51, kFairgroundLook = 60;

struct Traveller : Mayor {
  // Marks eight quests as complete in the saved city before the game reads it. The signature is
  // that of the .city callback, so it can be passed directly or called from a longer callback. The
  // const applies to the handle only: what is added still lands in the city's own data.
  static void OpenTheWays(const JsonObject& city) {
    for (const int quest : {9300, 9301, 9302, 9320, 9321, 430, 431, 432})
      Vestra::ListOf(Vestra::SectionOf(city, "quests"), "complete").Add(quest);
  }
  // The island names the button on the map window, the location is the id that the map reports on
  // arrival. They need not resemble each other: the way home is "Town" with "def".
  void Travels(const char* island, std::string_view location) {
    Taps(Named("MapWindowButton"));
    Waits(2.5f);
    Taps(Named(Format("{}/Island", island)));
    Waits(0.5f);
    Looks(Format("map {}", location));
    Taps("Go there");
    Arrives(location);
  }
  void Arrives(std::string_view location) {
    // The current location may be null while the wait is polling, so it is tested before its id is
    // read.
    WaitsUntil("he has arrived",
               [&] { return TheMap().CurrentLocation && TheMap().CurrentLocation->Id == location; });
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
    // The hint lies over the shop, so it takes two steps back. The check after them makes a window
    // that stayed open fail here and not in a later step.
    PressesBack();  // out of the hint, then out of the shop
    PressesBack();
    SeesNoWindow();
    Waits(1);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Mayor, "stickerbook: a sticker is pasted, a full page pays, and the card keeps its names") {
  Begins({.level = 20, .diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject book = Vestra::SectionOf(city, "stickerbook");
            book.Set("locked", false);
            // Sticker 11 is achieved but still unpasted, which makes it the one that "Paste!" can
            // act on. Stickers 1 to 4 count as pasted from the start.
            book.Set("achieved_stickers", JsonArray::Of(1, 2, 3, 4, 11));
            book.Set("unpasted_stickers", JsonArray::Of(11));
          }});
  Taps(Named("StickerBook"));
  Sees("Your next gift");
  Looks("contents");
  Taps("Legends");
  Looks("legends");
  Taps("Paste!");
  SeesNo("Paste!");
  Waits(2);
  Looks("pasted");
  Taps(Named("Content/Prev"));
  // Sawmill marks the page in between: seeing it proves that the first turn happened, and its
  // absence proves the second. Without these checks two quick taps could count as one.
  Sees("Sawmill");
  Waits(1);
  Taps(Named("Content/Prev"));
  SeesNo("Sawmill");
  Waits(1);
  Looks("full page");
  // Read before the tap on "Collect", so that the later check measures this page's 10 diamonds
  // alone.
  const int diamonds = Has(AwardType::cash);
  Taps("Collect");
  Sees("Well collected!");
  Looks("award");
  Taps(Named("StickerbookAwardWindow(Clone)/Yes"));
  SeesNoWindow();
  Gets(AwardType::cash, diamonds + 10);

  Taps(Named("Profile/Avatar"));
  Taps(Named("Name/Input"));
  Types("Bea");
  Taps(Named("City/Input"));
  Types("Maplewick");
  Looks("card");
  Taps(Named("Card/Avatar"));
  Taps(Named("profile_avatar_04"));
  Looks("avatars");
  Taps("OK");
  PressesBack();
  // The names and the avatar must come back from what was saved, not from the open window, so they
  // are read after a restart.
  Restarts();
  Taps(Named("Profile/Avatar"));
  Sees("Maplewick");
  Sees("Bea");
  CHECK(TheProfile().AvatarName == "profile_avatar_04");
  PressesBack();
  Taps(Named("StickerBook"));
  Taps("Main Street");
  Sees("Pizzeria");
  CHECK_FALSE(CanSee("Collect"));
}

TEST_CASE_FIXTURE(Mayor, "wheel: it explains itself once, and rests on the prize that it pays") {
  Begins({.level = 20, .diamonds = 50, .city = [](const JsonObject& city) {
            Add(city, kWheel, besideRoad), Give(city, kCoupon, 1);
          }});
  TapsAdded();
  // One round for each of the three rule cards. After the restart further down, the Next button
  // must not be there again.
  for (int rule = 0; rule < 3; ++rule) {
    Waits(0.5f);
    Looks(Format("rule {}", rule));
    Taps(Named("Rules/Card/Next"));
  }
  Looks("wheel");
  Taps("Spin");
  Sees("You have won!", 20);
  Looks("prize");
  const FortuneWheelController& wheel = TheFortuneWheel();
  // The prize differs from spin to spin, so the test asks the controller what was won and notes
  // how much of it the player has. Both must happen before "Collect": with 100 coins in hand and a
  // prize of 50, Gets would expect 150.
  const Ptr<Resource> prize = wheel.GetCurAward()->ToResource();
  const int before = Has(prize->Type);
  // Ties the picture to the payment: the text in the prize window must equal the text on the
  // sector where the wheel stopped.
  CHECK(Reads(Named("Prize/Text")) == Reads(Named(Format("Prize{}/Text", wheel.CurrentSectorId))));
  Taps("Collect");
  Gets(prize->Type, before + prize->Count());
  CHECK(HasItem(kCoupon) == 0);
  PressesBack();
  SeesNoWindow();

  // The single coupon was spent on the first spin. Four days away bring the gift, which lifts the
  // count from 0 to 1.
  Restarts(TimeSpan::Days(4));
  Sees("A gift, because you are here again.");
  Waits(1);
  Looks("welcome back");
  Taps("Go there");
  GetsItem(kCoupon, 1);
  Waits(2);
  Looks("way to the wheel");
  Taps(Footprint(Added()));
  Sees("Spin");
  CHECK_FALSE(CanSee(Named("Rules/Card/Next")));
  Taps("A coupon");  // for a film
  Sees("You have won!", 20);
  Waits(0.5f);
  Looks("film");
  Taps("Collect");
  GetsItem(kCoupon, 2);
  Waits(0.5f);
  Looks("after the film");
  Taps(Named("Content/Help"));
  Waits(0.5f);
  Looks("help");
}

TEST_CASE_FIXTURE(Mayor, "bakeries: what one has begun is offered to the other") {
  constexpr int bakery = 21, second = 901;
  Begins({.level = 12, .coins = 5000, .city = [](const JsonObject& city) {
            // Entities 39 and 41 occupy ground that the bakeries need, so they are put into
            // storage first. Both must exist in the starting city, since the result of the search
            // is used without a test.
            for (const int inTheWay : {39, 41}) {
              const auto neighbour = Vestra::FindIn(Vestra::ListOf(city, "entities"), "sceneId", inTheWay);
              neighbour->Set("stored", true);
            }
            Add(city, bakery);
            PutEntity(city, bakery, second, {130, 112});
            // The second bakery is entered under its scene id as text, with the same id as a
            // number inside. The two must agree.
            Vestra::SectionOf(city, "readyBuildings")
                .Set(std::to_string(second), JsonObject{{"sceneId", second}});
          }});
  TapsAdded();
  Taps(Named("ProductionItem(Clone)/Buy"));
  Waits(1);
  Looks("offered");
  Taps(Named("FeedingTooltip(Clone)"));
  // Two productions at 20 coins each leave 4960 of the 5000: one bought in the first bakery, one
  // through the offer for the second.
  Gets(AwardType::money, 5000 - 2 * 20);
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
  // The cup has to be looked at before the next tap on the club, because that tap collects it and
  // turns it into item 21.
  Waits(1);
  Looks("cup");
  TapsAdded();
  GetsItem(21, 1);
}

TEST_CASE_FIXTURE(Mayor, "club: a hired guest doubles the reward of the party") {
  Begins({.level = 20, .coins = 5000, .diamonds = 200, .city = [](const JsonObject& city) {
            Add(city, kDanceClub);
          }});
  TapsAdded();
  Sees("Dance night");
  Looks("ready");
  // Taken before a guest is hired, so it is the plain reward. If it reads 3, the party must bring
  // 6 stars.
  const int each = std::stoi(Reads(Named("Reward/Value")));
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Hire"));
  Sees("DJ");
  Looks("running");
  Taps(Named("Running/SpeedUp"));
  SeesNoWindow();
  TapsAdded();
  GetsItem(kPartyStar, 2 * each);
}

TEST_CASE_FIXTURE(Mayor, "club: a party that ends while its guest is being paid for costs no diamonds") {
  // With no diamonds the hire cannot be paid at once, and the offer that ends in "Not now" stays
  // open while the party runs out.
  Begins({.level = 20, .coins = 5000, .diamonds = 0, .city = [](const JsonObject& city) {
            Add(city, kDanceClub);
          }});
  CurrencyManager& purse = TheCurrencies();
  TapsAdded();
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Hire"));
  Sees("Not now");
  LetsPass(TimeSpan::Days(1));
  // The 50 diamonds are added on the server and in the local purse, so that both hold the same
  // sum. A hire still waiting for payment would now take its price from them, and the count would
  // fall below 50.
  CityServer().DoCheat(CheatType::cash, 50);
  purse.AddValue(AwardType::cash, 50);
  Waits(2);
  CHECK(purse.GetCurrencyCount(AwardType::cash) == 50);
}

TEST_CASE_FIXTURE(Mayor, "club: friends come to the party to which they are invited") {
  Begins({.level = 20, .coins = 5000, .city = [](const JsonObject& city) { Add(city, kDanceClub); }});
  TapsAdded();
  Taps(Named("Ready/Start"));
  Taps(Named("Invite/Call"));
  Sees("Invite (3)");
  Looks("guests");
  Taps(Named("Content/Send"));
  PressesBack();
  SeesNoWindow();
  LetsPass(TimeSpan::Seconds(15));  // the server hears of it with the next batch
  LetsPass(TimeSpan::Seconds(31));
  // doctest runs the whole test again for each innermost subcase, so the party is set up afresh
  // three times: answers read, answers unread while he stays, answers unread while he is away.
  SUBCASE("he reads their answers") {
    Taps("You have mail.");
    Taps("Collect all");
    Sees("No mail today.", 20);
    Restarts();
    // Three friends were invited and four members are expected, so the list holds one more than
    // the invitations.
    CHECK(Added().StateAs<EventState>()->GetMembersList().size() == 4);
  }
  SUBCASE("he never reads them") {
    // The empty body is needed: it gives doctest a run in which no restart takes place before the
    // day passes.
    SUBCASE("and stays until it is over") {}
    SUBCASE("and comes back after it") { Restarts(TimeSpan::Days(1)); }
    LetsPass(TimeSpan::Days(1));
    TapsAdded();
    GetsItem(kPartyStar, 4);
  }
}

TEST_CASE_FIXTURE(Mayor, "boats: the order stays the same until it is started") {
  Begins({.level = 30, .city = [](const JsonObject& city) {
            Add(city, kBoatStation);
            // Fifty of each item is meant to cover whatever the order asks for, so that "Start"
            // can go through at the end.
            for (const int item : {101, 102, 103, 104, 121, 122, 123, 124}) Give(city, item, 50);
          }});
  TapsAdded();
  Sees("The trip brings");
  Looks("order");
  const std::string order = Reads(Named("Content/Needs"));
  Restarts();
  TapsAdded();
  Sees("The trip brings");
  // The needs are compared as displayed text, so a change in either the items or their amounts
  // would show.
  CHECK(Reads(Named("Content/Needs")) == order);
  Taps("Start");
  SeesNoWindow();
  CHECK_FALSE(Added().IsIn(EntityStateType::Waiting));
}

TEST_CASE_FIXTURE(Mayor, "boats: what is missing is shown where it is made") {
  Begins({.level = 30, .city = [](const JsonObject& city) { Add(city, kBoatStation); }});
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
  // The tap goes to the middle of the hole, which has a useful position only once the hole is
  // active.
  WaitsUntil("it is pointed at", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(1);
  Taps(MiddleOfHole());
  Taps(Named("Buttons/Ok"));
  Sees("needed");
}

TEST_CASE_FIXTURE(Mayor,
                  "mayor's house: its next form is unlocked for diamonds; the terms are asked for once") {
  Begins({.level = 3, .coins = 90000, .diamonds = 200, .city = [](const JsonObject& city) {
            Add(city, kMayorsHouse);
            // Without this key the game asks for the terms. The first restart brings them up, and
            // the second proves that the acceptance was kept.
            city.Remove("hasAcceptedTerms");
          }});
  Restarts();
  Looks("terms");
  Taps("I accept");
  Restarts();
  SeesNoWindow();
  // The first tap only collects what the house has earned; the second one opens its window.
  TapsAdded();  // its rent
  Waits(3);
  TapsAdded();
  Waits(2);
  Looks("house");
  Taps(Named("Content/Unlock"));
  Sees("Upgrade");
  // Checks that the unlocking cost something without fixing the price, so a change of price does
  // not break the test.
  CHECK(Has(AwardType::cash) < 200);
  Looks("unlocked");
  Taps("Upgrade");
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Traveller, "valley: a quest that is done at home builds its keeper's step in a preview") {
  Begins({.level = 12, .city = [](const JsonObject& city) {
            OpenTheWays(city);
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
  TapsOn(*OwnCity().GetEntityByEntityId(kKeeper));
  Taps("Start");
  Waits(6);
  Looks("keeper");
  Restarts();
  // REQUIRE ends the test at once if he is not at home. The steps below would prove nothing if he
  // were still in the valley, since the point is to finish the quest from elsewhere.
  REQUIRE(TheMap().CurrentLocation->Id == "def");
  QuestsWindow::OpenWindow(kWarmFire);
  Taps(Named("Buttons/Use"));
  Taps("Build on");
  Sees("Go there");
  Waits(4);
  Looks("preview");
  // Checked before he travels, so the keeper's step must have been built during the preview.
  CHECK(OwnCity().GetEntityByEntityId(kKeeper)->As<BuildingEntity>()->CurrentBuildStepNumber() == 1);
  Taps("Go there");
  Arrives("valley");
}

TEST_CASE_FIXTURE(Traveller, "sands: he digs for energy, takes the daily ration, and sails home") {
  Begins({.level = 12, .city = OpenTheWays});
  Travels("Sands", "sands");
  CHECK(TheMap().Background->GetSurfaceTypeAtPoint({}) == SurfaceType::sand);
  CHECK_FALSE(CanSee("Shop"));  // nothing can be built there
  CHECK_FALSE(CanSee("Storage"));
  const Vestra::Vector2i bush{16, 16};
  Holds(Footprint(*StandingOn(bush)), 1.5f);
  Sees("Fern");
  Waits(0.5f);
  Looks("what it hides");
  Taps(Footprint(*StandingOn(bush)));
  Waits(1);
  Looks("bush");
  Taps(Footprint(*StandingOn(bush)));
  // The cell is looked up anew on every poll, and an empty result is what ends the wait. A pointer
  // kept from before the bush vanished could not tell this.
  WaitsUntil("the bush has gone", [&] { return !StandingOn(bush); }, 20);
  Taps(Named("ExpeditionEnergy"));
  Sees("Daily ration");
  Waits(1);
  Looks("energy");
  Taps(Named("Free/Button"));
  Waits(2);
  const auto strength = [] { return TheProfile().ExpeditionEnergy->Value(); };
  // Read after the free ration has been taken and has had time to arrive, so that only the film
  // can raise the value above it.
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

TEST_CASE_FIXTURE(Mayor, "skins: a workshop offers its other look") {
  Begins(
      {.level = 12, .city = [](const JsonObject& city) {
         Add(city, kJoinery);
         // One copy of the look is owned and used on no building yet, which leaves it free for the
         // workshop to choose.
         Vestra::ListOf(city, "skins")
             .Add(JsonObject{{"id", kFairgroundLook}, {"count", 1}, {"used", JsonArray()}, {"isNew", false}});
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
  // The second market appears in hand near the first, where the view was just moved, and is
  // therefore refused. Moving it to six cells from the first along y is enough for the warning to
  // go.
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(market));
  Sees("Too close to another of its kind");
  Waits(1);
  Looks("too close");
  Drags(Footprint(InHand()), Cell(addedCell + Vestra::Vector2i(0, -6)), 1);
  SeesNo("Too close to another of its kind");
  Looks("far enough");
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
    // The reference is kept through all the taps, so IsBuildingFinished reports the live state of
    // the same building on each round.
    const BuildingEntity& landmark = *OwnCity().GetEntityByEntityId(id)->As<BuildingEntity>();
    LookAt(landmark.IsometricData->Position());
    Waits(2);
    Looks(Format("site {}", id));
    // Each tap carries the building forward, and the number needed differs between landmarks. The
    // limit of 40 keeps one that never finishes from hanging the test; the check below then names
    // its id and the loop goes on to the next.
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

TEST_CASE_FIXTURE(Mayor, "contest: the winner opens a chest, and its prizes are his once") {
  Begins({.diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject contest = Vestra::ServerContent("leaderboard.json");
            // All three moments are set to 1, so the contest is already over when the game loads
            // it and the chest is waiting.
            for (const char* time : {"start", "awardTime", "expire"}) contest.Set(time, 1);
            contest.Set("id", 7);
            Vestra::ListOf(city, "leaderboards").Add(contest);
          }});
  Waits(1);
  Looks("chest");
  Taps("Open");
  Sees("+ 30");
  Looks("open");
  // Opening only shows the prizes; the diamonds arrive with "Collect". The balance goes 0, 0, 30,
  // and is still 30 after a restart, so the chest pays once.
  CHECK(Has(AwardType::cash) == 0);
  Taps("Collect");
  Gets(AwardType::cash, 30);
  Waits(1);
  Looks("result");
  PressesBack();
  SeesNoWindow();
  Restarts();
  SeesNoWindow();
  CHECK(Has(AwardType::cash) == 30);
}

TEST_CASE_FIXTURE(Mayor, "contest: a rival who is no friend any more keeps his name") {
  Begins({.city = [](const JsonObject& city) {
    const JsonObject contest = Vestra::ServerContent("leaderboard.json");
    contest.Set("id", 7);
    Vestra::ListOf(city, "leaderboards").Add(contest);
  }});
  auto& board = *TheProfile().LeaderboardsController->Leaderboards.front();
  // Index 5 is the sixth entry; at() throws if the contest has fewer, so the list it is built from
  // needs at least six.
  const int rival = board.Scores.at(5).PlayerId;  // below the winners
  SocialController& social = TheSocial();
  WaitsUntil("he is known", [&] { return static_cast<bool>(social.GetFriendById(rival)); });
  // The name is copied while the friend still exists, because it is needed after he has been
  // removed. The window opens only once he is gone, so it cannot take the name from the list of
  // friends.
  const std::string name = social.GetFriendById(rival)->Name();
  social.GetFriendById(rival)->Remove();
  WaitsUntil("he is forgotten", [&] { return !social.GetFriendById(rival); });
  TheWindows().OpenWindowOnTop(LeaderboardWindow::Data(board));
  Sees(name);
  Waits(1);
  TapsAtOnce(name);
  Sees(Named("MakeFriendsWindow(Clone)"));
}

// No tutorial and no building of today's town opens these two.
TEST_CASE_FIXTURE(Mayor,
                  "newcomer's gift: is fetched when he takes it; the fire station tells about itself") {
  Begins({.diamonds = 0});
  // The window is opened by hand with its data, and the gift is paid on "Collect": from 0 diamonds
  // to 5.
  TheWindows().OpenWindowOnTop(TutorialGiftWindow::PATH_PREFAB,
                               TutorialGiftData{.DescriptionKey = "#TUTORIAL_GIFT_TEXT"});
  Sees("A gift for you");
  Waits(0.5f);
  Looks("gift");
  Taps("Collect");
  SeesNoWindow();
  Gets(AwardType::cash, 5);
  const auto house = Ptr<Entity>(*OwnCity().GetEntityByEntityId(11));
  TheWindows().OpenWindowOnTop(RescueStationWindow::PATH_PREFAB, house);
  Sees("Fire station");
  Waits(0.5f);
  Looks("station");
}
