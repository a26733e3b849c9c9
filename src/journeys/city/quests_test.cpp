/*
 * Plays quests through, from the story of a new town to the bridge, the island and the monster. A
 * case writes the quests that are done into the starting city, so that only the ones it is about
 * remain open, and then works on them in the quest window, in the town or on the merge board.
 * Rewards are checked as sums of coins and diamonds, often after Restarts, to show that nothing is
 * lost or paid twice. Rows/A and Rows/B in the window are the tasks that the code knows as
 * Exercises[0] and Exercises[1].
 */
#include "city/economy/ad_controllers.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/strikes.h"
#include "journeys/player.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Journeys;

namespace {

// Writes into the starting city, so it has an effect only inside the function given to Begins. Ids
// are appended without a look at what the list already holds.
void HasFinished(const JsonObject& city, std::initializer_list<int> ids) {
  for (const int id : ids) city["quests"].AsObject()["complete"].AsArray().Add(id);
}

// The town has its office and its first cottage: the gardener asks for three rents.
void AfterFirstCottage(const JsonObject& city) { HasFinished(city, {201, 101}); }

// Closes the ids from 100 to 499 except the open ones, and three ids beyond them. With {405} there
// remain 399 closed in the range and one to play. Other ids outside the range, such as 9300 or
// 1448, are not touched, so a case that needs them done has to add them itself.
void HasFinishedAllBut(const JsonObject& city, const std::set<int>& open) {
  HasFinished(city, {1001, 1002, 10135});
  for (int id = 100; id < 500; ++id) {
    if (!open.contains(id)) HasFinished(city, {id});
  }
}

// Taps a site through its building steps until it is finished. The site must be a BuildingEntity,
// because the result of the cast is used unchecked.
void Builds(Player& player, Ostrel::Entity& site) {
  const auto& building = *site.As<Ostrel::BuildingEntity>();
  // The number of steps is the upper limit, so a site that does not get on ends the loop instead
  // of holding it for ever.
  for (int step = 0; step < building.BuildStepsCount() && !building.IsBuildingFinished(); ++step) {
    player.Waits(1);
    player.Taps(Footprint(site));
    // Gives the tap time to start the work. Asked too early, the site would not be Preparing yet,
    // and the wait below would be over before it began.
    player.Waits(0.2f);
    player.WaitsUntil("the work is done", [&] { return !site.IsIn(Ostrel::EntityStateType::Preparing); });
  }
}

}  // namespace

TEST_CASE_FIXTURE(Player, "quests: a new town begins its story") {
  Begins();
  Taps(Named("QuestButton"));
  Sees("A plan for the town");
  Waits(1);
  Looks("overview");
  Taps(Named("Main/More"));
  Sees("A town needs a plan, and a plan needs an office.");
  Waits(1);
  Looks("story");
  PressesBack();
  SeesNo("A plan for the town");
  Restarts();
  // The first quest of the story is the one with the id 201, and it must be running after the
  // restart as well.
  CHECK(Ostrel::TheQuests().FindActiveQuest(201));
}

TEST_CASE_FIXTURE(Player, "quests: a task is skipped for diamonds, and its quest pays once") {
  Begins({.coins = 100, .diamonds = 10, .city = AfterFirstCottage});
  Taps(Named("QuestButton"));
  Sees("Knock, knock");
  Waits(1);
  Looks("list");
  Taps(Named("Marks/More"));
  Waits(1);
  Looks("side quest");
  Taps(Named("Buttons/Skip"));
  Sees("Three rents and three cups of tea.");
  Waits(1);
  Looks("complete");
  Taps("Collect");
  Waits(4);
  Restarts();
  CHECK(Ostrel::TheQuests().IsQuestFinished(401));
  // The quest pays 60 coins on top of 100, and 7 of the 10 diamonds are left. Both are read after
  // a restart, which would show a second payment.
  CHECK(Vestra::TheSave().GetGold() == 160);
  CHECK(Vestra::TheSave().GetJewel() == 7);
}

TEST_CASE_FIXTURE(Player, "quests: the reward is kept by one who quits before he has collected it") {
  Begins({.coins = 100, .diamonds = 10, .city = AfterFirstCottage});
  Taps(Named("QuestButton"));
  Taps(Named("Buttons/Skip"));
  Sees("Collect");
  Waits(2);
  // "Collect" is on the screen but has not been tapped. The reward has to be his already, so the
  // sum is 160 as in the case above, and the next quest is open.
  Restarts();
  CHECK(Ostrel::TheQuests().IsQuestFinished(401));
  CHECK(Vestra::TheSave().GetGold() == 160);
  Taps(Named("QuestButton"));
  Sees("A town needs a bakery");
}

TEST_CASE_FIXTURE(Player, "quests: a film that was seen doubles the reward, whenever the game is killed") {
  Begins({.level = 3, .coins = 100, .diamonds = 10, .city = AfterFirstCottage});
  Taps(Named("QuestButton"));
  Taps(Named("Buttons/Skip"));
  Sees("Double it");
  Waits(2);
  // Both values are read through lambdas, because they are asked for again after the game has been
  // killed and started anew.
  const auto films = [] { return Ostrel::TheProfile().DoubleAwardQuestController->GetCurrentAdsCount(); };
  const auto coins = [] { return Vestra::TheSave().GetGold(); };
  const int filmsBefore = films();
  const auto watches = [&] {
    Taps("Double it");
    WaitsUntil("it has paid", [&] { return coins() == 220; }, 60);
  };
  // The quest pays 60 coins, or 120 with a film: 100 + 60 = 160 and 100 + 120 = 220. Wherever the
  // kill falls, the two records must agree: a film that is used up has doubled the reward, and one
  // that is not has left it single.
  IsKilledThroughout(*this, watches, [&] { CHECK(coins() == (films() < filmsBefore ? 220 : 160)); });
}

TEST_CASE_FIXTURE(Player, "quests: the story pays and goes on when the window of a built cottage closes") {
  // Only the office is done here, so the story still asks for the first cottage.
  Begins({.coins = 1000, .city = [](const JsonObject& city) { HasFinished(city, {201}); }});
  Taps(Named("QuestButton"));
  Sees("Build a new cottage");
  PressesBack();
  Taps(Named("ShopButton"));
  Taps("Homes");
  Taps("Cottage");
  Waits(1.5f);
  // Taken while the cottage is still in his hand, so that the same entity can be built after "Ok"
  // has put it down.
  const Ref<Ostrel::Entity> cottage = InHand();
  Taps(Named("Buttons/Ok"));
  Builds(*this, *cottage);
  Sees("Quest complete!", 30);
  Waits(2);
  // Read when the cottage has been paid for and the reward has not yet come, so that the 150 coins
  // can be told from the price.
  const auto coins = Vestra::TheSave().GetGold();
  // The next quest must wait for the window: it is not active while "Collect" is still to be
  // tapped, and active afterwards.
  CHECK_FALSE(Ostrel::TheQuests().IsQuestActive(102));
  Taps("Collect");
  WaitsUntil("the reward has come", [&] { return Vestra::TheSave().GetGold() == coins + 150; });
  CHECK(Ostrel::TheQuests().IsQuestActive(102));
}

TEST_CASE_FIXTURE(Player, "quests: only what is missing is paid for, and what is held goes with it") {
  Begins({.level = 4, .diamonds = 50, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {410, 451, 452});
            // He holds two of the things that the first task wants, so the price is for the rest
            // only.
            city["inventory"].AsObject().Set("101", 2);
          }});
  const auto price = [] {
    // A task without a price counts as 0, which the check that something is asked would catch.
    return Ostrel::TheQuests().FindActiveQuest(410)->Exercises[0]->SkipCost().value_or(0);
  };
  Waits(1);
  const int asked = price();
  CHECK(asked > 0);
  Restarts();
  Waits(1);
  // The price depends on what he holds and on the task, and neither may be changed by a restart.
  CHECK(price() == asked);
  Taps(Named("QuestButton"));
  Taps(Named("Marks/More"));
  Waits(1);
  Looks("hand in");
  Taps(Named("Rows/A/Buttons/Skip"));
  // The price is not written down here; whatever was asked must be exactly what is taken from the
  // 50 diamonds.
  WaitsUntil("it is paid", [&] { return Vestra::TheSave().GetJewel() == 50 - asked; });
  Restarts();
  CHECK(Ostrel::TheQuests().FindActiveQuest(410)->Exercises[0]->IsFinished());
  // The two that he held went into the task together with the payment, so none is left.
  CHECK(Ostrel::TheInventory().GetItemCount(101) == 0);
}

TEST_CASE_FIXTURE(Player, "quests: coins that are handed in are gone once") {
  Begins({.level = 4, .coins = 1000, .city = [](const JsonObject& city) { HasFinishedAllBut(city, {410}); }});
  Taps(Named("QuestButton"));
  Taps(Named("Marks/More"));
  Taps(Named("Rows/B/Buttons/Use"));
  // The second task takes 300 of the 1000 coins. The same 700 after the restart show that they are
  // not taken again.
  WaitsUntil("they are gone", [] { return Vestra::TheSave().GetGold() == 700; });
  Restarts();
  CHECK(Ostrel::TheQuests().FindActiveQuest(410)->Exercises[1]->IsFinished());
  CHECK(Vestra::TheSave().GetGold() == 700);
}

TEST_CASE_FIXTURE(Player, "quests: a pass skips a task, and what is held stays") {
  // The same two ids are written as keys "101" and "112" into the inventory below, one of each.
  constexpr int plank = 101, pass = 112;
  Begins({.level = 4, .diamonds = 50, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {410, 451, 452});
            for (const char* item : {"101", "112"}) city["inventory"].AsObject().Set(item, 1);
          }});
  Taps(Named("QuestButton"));
  Taps(Named("Marks/More"));
  Waits(1);
  Looks("pass");
  Taps(Named("Rows/A/Buttons/Booster"));
  WaitsUntil("the task is done",
             [] { return Ostrel::TheQuests().FindActiveQuest(410)->Exercises[0]->IsFinished(); });
  Restarts();
  CHECK(Ostrel::TheQuests().FindActiveQuest(410)->Exercises[0]->IsFinished());
  const auto holds = [](int item) { return Ostrel::TheInventory().GetItemCount(item); };
  // Unlike paying with diamonds, the pass does the whole task by itself: it is used up, while the
  // plank and all 50 diamonds stay.
  CHECK(holds(plank) == 1);
  CHECK(holds(pass) == 0);
  CHECK(Vestra::TheSave().GetJewel() == 50);
}

TEST_CASE_FIXTURE(Player, "quests: a house is moved and turned, and the view and the music are changed") {
  // These are static so that the lambda below can use them without a capture, even where they are
  // passed by reference.
  static constexpr Vestra::Vector2i here{132, 111}, there{133, 112};
  constexpr Vector2 middle{270, 480};
  Begins({.city = [](const JsonObject& city) {
    HasFinishedAllBut(city, {403, 406});
    Mayor::Add(city, 11, here);
  }});
  LookAt(here);
  Holds(Footprint(*StandingOn(here)), 0.7f);
  LookAt(there);
  // Measured after the view has moved to the new place, since positions on the screen change with
  // the view.
  const Vector2 held = Footprint(InHand());
  // The way from cell to cell is added to the point where the house is held, not to the cell
  // itself. From 132, 111 to 133, 112 it is one cell along each axis.
  Drags(held, held + Cell(there) - Cell(here) + Vector2(0, -18));
  Taps(Named("Buttons/Rotate"));
  Taps(Named("Buttons/Ok"));
  Sees("Much better. Or was it better before?");
  Waits(2);
  Taps("Collect");
  // The second quest begins only after the first has been collected, so turning the wheel before
  // this would not count for it.
  WaitsUntil("the next one begins", [] { return Ostrel::TheQuests().IsQuestActive(406); });
  Waits(2);

  // Back, forth and back again makes up the first task of this quest; the switch for the music
  // below is the second, and it completes the quest.
  TurnsWheel(middle, -20);
  TurnsWheel(middle, 20);
  TurnsWheel(middle, -20);
  WaitsUntil("he has looked round",
             [] { return Ostrel::TheQuests().FindActiveQuest(406)->Exercises[0]->IsFinished(); });
  Taps(Named("LeftPanel/Setting"));
  Taps(Named("Music/Switch"));
  PressesBack();
  Sees("It is your town, after all.");
  Waits(2);
  Taps("Collect");
  Waits(4);
}

TEST_CASE_FIXTURE(Player,
                  "quests: who is shown how to lift a house is told what to do, or goes his own way") {
  Begins({.city = [](const JsonObject& city) {
    HasFinishedAllBut(city, {403});
    Mayor::Add(city, 11);
  }});
  // Goes from the quest button to the hint. It is needed twice, once to leave by "Skip" and once
  // to do what the hint says.
  const auto isShown = [&] {
    Taps(Named("QuestButton"));
    Taps(Named("Marks/More"));
    Taps(Named("Rows/A/Buttons/Help"));
    Sees("Hold a building until it lifts, then drag it.");
    Waits(1);
  };
  isShown();
  Looks("hold it");
  Taps("Skip");
  // The text must be gone before the hint is called again, or the second look for it could be met
  // by the first one.
  SeesNo("Hold a building until it lifts, then drag it.");
  isShown();
  Holds(MiddleOfHole(), 1);
  Taps(Named("Buttons/Ok"));
}

TEST_CASE_FIXTURE(Player, "quests: one that ran out is begun anew, or bought back for its open tasks") {
  // The two steps that cost diamonds start from 20: the skipped task takes 6, which leaves 14, and
  // buying the quest back takes 4 more.
  Begins({.diamonds = 20, .city = [](const JsonObject& city) { HasFinishedAllBut(city, {405}); }});
  const auto letsItFail = [&] {
    // One minute more than half an hour lets the quest run out, and the restart makes the game
    // find it so.
    LetsPass(TimeSpan::Minutes(31));
    Restarts();
    // A failed quest is what all further steps work on, so the case stops here if there is none.
    REQUIRE(Ostrel::TheQuests().IsQuestFailed(405));
    Taps(Named("QuestButton"));
    Sees("Time is up");
    Taps(Named("Marks/More"));
    Sees("The coach has left.");
  };
  Waits(1);
  letsItFail();
  Waits(1);
  Looks("failed");
  Taps("Try again");
  Taps(Named("Rows/A/Buttons/Skip"));
  WaitsUntil("it is paid", [] { return Vestra::TheSave().GetJewel() == 14; });
  // Begun anew, the quest runs with its first task done and paid for, and this must be kept.
  Restarts();
  CHECK(Ostrel::TheQuests().IsQuestActive(405));

  letsItFail();
  // The first task was skipped in the second attempt and is not charged again; the price is for
  // what is still open.
  CHECK(Reads(Named("Failed/Buy/Text")) == "4");
  Taps(Named("Failed/Buy"));
  Taps("Collect");
  Waits(4);
  Restarts();
  CHECK(Ostrel::TheQuests().IsQuestFinished(405));
  CHECK_FALSE(Ostrel::TheQuests().IsQuestFailed(405));
  // Buying it back finishes the quest, which then pays its own 2 diamonds: 14 - 4 + 2 = 12.
  CHECK(Vestra::TheSave().GetJewel() == 14 - 4 + 2);
}

TEST_CASE_FIXTURE(Player, "quests: chapters of the story that run side by side can all be seen") {
  // Two quests of the story are left open at once, and the window must show both instead of only
  // the first.
  Begins({.level = 15, .city = [](const JsonObject& city) { HasFinishedAllBut(city, {134, 172}); }});
  Taps(Named("QuestButton"));
  Sees("Wooden horses");
  Sees("Curtains");
  Looks("two chapters");
}

TEST_CASE_FIXTURE(Player, "quests: one who is led to a building for a bigger town can leave the shop") {
  // Coins and level are ample, so that it is the number of inhabitants that holds the building
  // back.
  Begins(
      {.level = 28, .coins = 40000, .city = [](const JsonObject& city) { HasFinishedAllBut(city, {141}); }});
  Taps(Named("QuestButton"));
  Taps(Named("Main/Help"));
  Sees("of 600 inhabitants");
  Waits(2);
  Looks("stadium");
  Taps(Named("ShopWindow(Clone)/Close"));
  SeesNo("What shall we build?");
}

TEST_CASE_FIXTURE(Player, "quests: an upgrade counts at once") {
  Begins({.level = 10, .coins = 5000, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {416});
            Mayor::Add(city, 85);
          }});
  Waits(1);
  Taps(Footprint(Mayor::Added()));  // its rent
  Waits(4);
  // The first tap was spent on the rent, so it takes this second one to open the building's
  // window.
  Taps(Footprint(Mayor::Added()));
  Taps(Named("Content/Upgrade"));
  Sees("Collect", 10);
  Taps("Collect");
  Waits(4);
  CHECK(Ostrel::TheQuests().IsQuestFinished(416));
}

TEST_CASE_FIXTURE(Player, "quests: an upgrade counts also for one who has gone further") {
  Begins({.level = 18, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {416});
            // This building stands there from the start and nothing is upgraded in the case. The
            // quest has to see by itself that its goal has been passed, and offer "Collect"
            // without being opened.
            Mayor::Add(city, 99);
          }});
  Waits(1);
  Taps("Collect");
  Waits(4);
  CHECK(Ostrel::TheQuests().IsQuestFinished(416));
}

TEST_CASE_FIXTURE(Player, "quests: an island is to be found, and then to be explored") {
  constexpr Vestra::Vector2i boulder{19, 15}, idol{27, 17};
  Begins({.level = 12, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {430, 431, 432});
            // These ids lie outside the range that the line above closes, so they are named one by
            // one.
            HasFinished(city, {9300, 9301, 9302, 9320, 9321});
          }});
  Taps(Named("QuestButton"));
  Sees("Where the map ends");
  Waits(1);
  Looks("island");
  PressesBack();
  Taps(Named("MapWindowButton"));
  Waits(2.5f);
  Taps(Named("Sands/Island"));
  Taps("Go there");
  Sees("Sand in both shoes already", 30);
  Waits(2);
  Taps("Collect");
  // Each of the three quests begins when the one before has been collected, so the steps wait for
  // it before they go on.
  WaitsUntil("the next one begins", [] { return Ostrel::TheQuests().IsQuestActive(431); });
  Waits(2);
  LookAt(boulder);
  Waits(1);
  Taps(Footprint(*StandingOn(boulder)));
  Waits(0.5f);
  // The boulder takes more than one blow. It is looked up again for the second, which means that
  // it must still stand there after the first.
  Taps(Footprint(*StandingOn(boulder)));
  Sees("Islands never end where they seem to.", 30);
  Waits(2);
  Taps("Collect");
  WaitsUntil("the last one begins", [] { return Ostrel::TheQuests().IsQuestActive(432); });
  Waits(2);
  // The first task of the last quest is done as soon as that quest begins, so only the idol
  // remains.
  CHECK(Ostrel::TheQuests().FindActiveQuest(432)->Exercises[0]->IsFinished());
  LetsPass(TimeSpan::Hours(2));  // until he has the strength for it
  LookAt(idol);
  Waits(1);
  Looks("idol");
  const Vector2 face = Footprint(*StandingOn(idol)) + Vector2(0, 40);  // a boulder hides its foot
  // Two blows bring him to the end. The point is worked out once, before the loop, because the
  // view is not moved between them.
  for (int blow = 0; blow < 2; ++blow) {
    Taps(face);
    Waits(0.5f);
  }
  Sees("He looks happier now, I think.", 30);
  Restarts();
  CHECK(Ostrel::TheQuests().IsQuestFinished(432));
}

TEST_CASE_FIXTURE(Player, "quests: the card of a task above the board leads back to its window") {
  using enum Vestra::ItemType;
  // The board holds only the gloves that the quest wants, and being first in the list they lie on
  // the cell 0, 0, where they are looked for at the end.
  Begins({.ordersUpTo = 1060,
          .city = [](const JsonObject& city) { HasFinishedAllBut(city, {404}); },
          .save = [](Vestra::UserData& save) { LayOut(save, {huayuan_shoutao_03}); }});
  GoesToBoard(*this);
  Waits(1);
  Looks("card");
  Taps("Show");
  Sees("Thorns");
  Waits(1);
  Taps("Hand in");
  WaitsUntil("the gardener has his gloves", [] { return Ostrel::TheQuests().IsQuestFinished(404); });
  Waits(3);
  Restarts();
  GoesToBoard(*this);
  // The cell is checked after a restart, so the gloves must be gone from the saved board, not just
  // from the screen.
  CHECK(TypeAt({0, 0}) == None);
}

TEST_CASE_FIXTURE(Player, "quests: the story's task has its card, too, and no hint to merge what it wants") {
  using enum Vestra::ItemType;
  Begins(
      {.level = 16,
       .ordersUpTo = 1060,
       .city = [](const JsonObject& city) { HasFinishedAllBut(city, {175}); },
       .save =
           [](Vestra::UserData& save) { LayOut(save, {dasao_gongju_05, dasao_gongju_05, qingjieji_04}); }});
  GoesToBoard(*this);
  // A hint shows itself by making the item swell. A scale above 1.05 counts as swelling, which
  // leaves room for small differences around 1.
  const auto swells = [] {
    return Vestra::TheBoard().ItemContentManager->ItemContents()[0]->Facade()->Visual().LocalScale().x >
           1.05f;
  };
  for (int moment = 0; moment < 60; ++moment) {
    // Sixty looks, a tenth of a second apart, cover six seconds, so that a hint that comes late or
    // briefly is caught as well.
    Waits(0.1f);
    REQUIRE_FALSE(swells());
  }
  Taps("Show");
  Waits(1);
  Looks("task");
  Sees("Hand in");
}

TEST_CASE_FIXTURE(Player, "quests: what the board gave away just before a kill still counts for the city") {
  Begins({.city = [](const JsonObject& city) { HasFinishedAllBut(city, {404}); },
          .save = [](Vestra::UserData& save) { save.MergeQuestCompleted.Add(1); }});
  Waits(1);
  Taps("Collect");
  Waits(4);
  CHECK(Ostrel::TheQuests().IsQuestFinished(404));
}

TEST_CASE_FIXTURE(Player, "quests: the bridge is mended step by step, with tools from the merge board") {
  using enum Vestra::ItemType;
  Begins({.level = 10,
          .city =
              [](const JsonObject& city) {
                HasFinishedAllBut(city, {310, 311, 312, 313});
                // Eight of each are there from the start, so the rows of the first step can be
                // filled at once with "Use".
                for (const char* item : {"101", "103"}) city["inventory"].AsObject().Set(item, 8);
              },
          .save =
              [](Vestra::UserData& save) {
                // The tools for the later step come from the merge board; the first of them lies
                // on the cell 0, 0, which is checked at the end.
                LayOut(save, {huayuan_gongju_03, huayuan_gongju_03, huayuan_gongju_04, huayuan_shoutao_03});
              }});
  // Looked up at every use, since the case restarts in between and the bridge changes with its
  // steps.
  const auto bridge = [] { return StandingOn({148, 102}); };
  const auto tapsBridge = [&] {
    LookAt({148, 102});
    Waits(1);
    Taps(Footprint(*bridge()));
    Waits(1);
  };
  tapsBridge();
  Sees("Nobody has crossed the old bridge");
  Looks("holder");
  Taps("Start");
  Waits(3);
  Taps(Footprint(*bridge()));  // sends the pointing hand away
  tapsBridge();
  Sees("First the piers");
  Taps(Named("Rows/A/Buttons/Use"));
  Taps(Named("Rows/B/Buttons/Use"));
  Taps(Named("Buttons/Build"));
  Waits(4);
  Looks("cooldown");
  // Six minutes are enough for the pause after the first step, and the restart shows that it also
  // runs while the game is closed.
  Restarts(TimeSpan::Minutes(6));
  tapsBridge();
  WaitsUntil("the next step begins", [] { return Ostrel::TheQuests().IsQuestActive(312); });
  Waits(3);
  tapsBridge();
  Sees("My saw has fallen");
  Looks("merge task");
  Taps(Named("Rows/A/Buttons/Use"));
  Taps(Named("Buttons/Build"));
  WaitsUntil("the last step begins", [] { return Ostrel::TheQuests().IsQuestActive(313); }, 20);
  Restarts();
  GoesToBoard(*this);
  // The tool was handed in from the city's window, so it must have left the board too, and still
  // be gone after a restart.
  CHECK(TypeAt({0, 0}) == None);
}

TEST_CASE_FIXTURE(Mayor, "quests: the way to a blueprint leads over the parts that it lacks") {
  constexpr int blueprints = 184;
  Begins({.level = 23, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {blueprints});
            // Four of each part are not enough for the blueprint, so its window has something
            // lacking to tap and to lead him on from.
            Add(city, 51), Give(city, 101, 4), Give(city, 102, 4);
          }});
  // Opened by its id, which spares the way over the list; what is tested starts with "Show".
  Ostrel::QuestsWindow::OpenWindow(blueprints);
  Taps("Show");
  Waits(2);
  Looks("the way");
  TapsAdded();
  Waits(2);
  Looks("lacking");
  Taps(Named("Needs/Ingredient/Cell"));
  Waits(1);
  Looks("where from");
  Taps("Show me");
  Waits(2);
  Looks("bench");
  Taps("Make");
}

TEST_CASE_FIXTURE(Player,
                  "quests: the lost monster is comforted step by step, and goes home with her child") {
  constexpr int lostChild = 1448, handkerchief = 1449, picnic = 1456;
  Begins({.level = 11, .city = [](const JsonObject& city) {
            HasFinishedAllBut(city, {});
            // Closes 1450 to 1456, so the quest of the whole story and the one for the
            // handkerchief are the only two left open from 1448 to 1456.
            for (int id = handkerchief + 1; id <= picnic; ++id) HasFinished(city, {id});
            city["inventory"].AsObject().Set("104", 8);
          }});
  // Held through the whole case, which has no restart. The reference in the next line points into
  // this entity and depends on it.
  const Ref<Ostrel::Entity> monster = Ostrel::OwnCity().GetEntityByEntityId(3014);
  const auto& story = *monster->As<Ostrel::BuildingEntity>();
  const auto tapsMonster = [&] {
    // Her position is asked for at every tap, because she does not stay where she was.
    LookAt(monster->IsometricData->Position());
    Waits(1);
    Taps(Footprint(*monster) -
         Vector2(0, 80));  // her belly: what stands there for her is the top of her head
  };
  tapsMonster();
  Sees("The monster by the road has lost her little one.");
  Waits(1);
  Looks("lost child");
  Taps("Start");
  Waits(3);
  Looks("crying");
  tapsMonster();  // sends the pointing hand away
  Ostrel::QuestsWindow::OpenWindow(handkerchief);
  Waits(1);
  Looks("handkerchief");
  Taps(Named("Rows/A/Buttons/Use"));
  Taps("Build on");
  // The handkerchief is the first building step; the taps below carry the remaining ones.
  WaitsUntil("she has a handkerchief", [&] { return story.CurrentBuildStepNumber() == 1; });
  // She walks about, so not every tap finds her.
  for (int tap = 0, seen = 0; tap < 60 && !story.IsBuildingFinished(); ++tap) {
    tapsMonster();
    Waits(1);
    if (std::exchange(seen, story.CurrentBuildStepNumber()) != seen) Looks(Format("step {}", seen));
  }
  // The loop also ends after sixty taps, and this tells a finished story from one that merely ran
  // out of them.
  CHECK(story.IsBuildingFinished());
  WaitsUntil("her story ends", [] { return Ostrel::TheQuests().IsQuestFinished(lostChild); });
  Taps("Collect");
  Waits(4);
  Looks("gone home");
}
