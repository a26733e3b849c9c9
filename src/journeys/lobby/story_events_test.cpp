/*
 * Plays the timed story events through the interface, from the offer in the list of orders to the
 * prize, the consolation or the order that follows. A case sets up its save with Begins, directly
 * or through FindsAllPieces, and OpensEvent then leads to the event's board where one is needed.
 * The city man and the fortress are told in dialogue: ReadsOn advances the lines to the next stop
 * and ServesSpeaker fulfils the request found there, in turns until no request is left. Clock
 * jumps and restarts stand for real time and for new sessions. Results are read from TheSave() as
 * well as from the screen, so a balance has to be noted before the tap that changes it.
 */
#include <doctest/doctest.h>

#include "city/hud/panels/def_hud.h"
#include "city/map/map.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "lobby/story_events/dialogue/fortress_puzzle.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/quest_controller.h"
#include "merge/quests/quest_needs.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/ui/input/scroll_view.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/quests.h"
#include "scene/localized_text.h"
#include "ui/screens/screen_controller.h"

namespace Journeys {
namespace {

using namespace Vestra;
using namespace platform;
using enum ItemType;

// True only while the order stands in Opened. An order that comes back after being completed
// counts as open again, which the photographer's loop below relies on.
bool IsOpen(int order) { return TheSave().Quest->Opened.Contains(order); }

// Marks two city quests as done in the city's own JSON document, which is apart from the UserData
// that the .save hooks change.
void FinishCityQuests(const JsonObject& city) {
  for (const int id : {201, 101}) city["quests"].AsObject()["complete"].AsArray().Add(id);
}

// Moves order 23999 from opened to completed, so that the fortress cases start with it behind
// them. Both steps are needed: without the removal it would stand in both lists.
void SkipCityMan(UserData& save) {
  save.Quest->Opened.Remove(23999);
  save.Quest->Completed.Add(23999);
}

// Goes the whole way from the list of orders through the offer, its help page and the Deliver
// button, and returns once the event's board is the current one. The default target is the lobby's
// button; a caller who already stands on a board passes that board's own way to the orders.
void OpensEvent(Player& player, MergeBoardIdent board, const Target& orders = Named("Left/Orders")) {
  player.Taps(orders);
  player.Waits(1);
  player.Looks("offer");
  player.Taps(Named("EventOffer(Clone)/Go"));
  player.Taps(Named("Content/Help"));
  player.Waits(1);
  player.Looks("help");
  player.Taps("OK");
  // The help of the other two events names a great prize; the wedding's help is not asked for one.
  if (board != MergeBoardIdent::LemonTree) {
    player.Sees("for the great prize");
    player.Sees("Go");
  }
  player.Taps(Named("Content/Deliver"));
  player.WaitsUntil("its board is shown", [board] { return MergeBoardController::Current() == board; });
}

// Through the lines, and by the first answer to each question.
void ReadsOn(Player& player) {
  // Each round waits until the story can't go on by itself: at its end (no row), at a request, at
  // an open question, or at the puzzle while it is unsolved. A question is answered with option A
  // and the loop goes on; the other three stops return to the caller, who finds out which it was
  // with GetCurrentQuestData.
  for (;;) {
    const auto waits = [] {
      const StoryRow row = LocalEventDialogueController::Instance->GetCurrentProgressData();
      // The null check has to come first, as the later terms dereference the row. A custom cell
      // stops the story only while the puzzle is unsolved; afterwards the same cell is passed like
      // an ordinary line.
      return !row || row->IsQuest() || LocalEventDialogueController::Instance->IsOpenOption(*row) ||
             (row->Type == CustomCell && !FortressPuzzleView::IsSolved());
    };
    player.WaitsUntil("the story waits", waits, 60);
    // Read anew, because the row that ended the wait was local to the lambda.
    const StoryRow row = LocalEventDialogueController::Instance->GetCurrentProgressData();
    if (!row || !LocalEventDialogueController::Instance->IsOpenOption(*row)) return;
    player.Waits(2);
    player.Taps(Named("Options/A/Card"));
  }
}

// Needs a current request, since the row is dereferenced without a check; the loops that call this
// test for it first. The row is kept from before the delivery, so that its Index can be compared
// with the place the story has moved on to.
void ServesSpeaker(Player& player) {
  const StoryRow quest = LocalEventDialogueController::Instance->GetCurrentQuestData();
  player.Taps(Named("Quest/Find"));
  FetchesNeedsOf(player, *quest);
  player.Taps(Named("Ready/Deliver"));
  player.WaitsUntil("it is handed in",
                    [&] { return LocalEventDialogueController::Instance->Place() > quest->Index; });
  // Not each request gives an item, so the notice is expected only where the row names one.
  if (!quest->AddRewardItem.empty()) player.Sees("You got");
}

TEST_CASE_FIXTURE(Player, "story events: the lemon wedding is played, paid at its end, and offered again") {
  Begins({.ordersUpTo = 1190, .diamonds = 200, .city = FinishCityQuests, .save = [](UserData& save) {
            LayOut(save, {hua_02});
            using enum TutorialStep;
            // Sets these lessons back to undone, so that the guide's hand appears for the tree,
            // for the lemons and for the bride. The case then follows that hand step by step.
            for (const auto step :
                 {ProductLemonTreeItem1, ProductLemonTreeItem2, Merge_4_Lemon01, LemonTreeQuest1000})
              save.Tutorial->TutorialStep[step].Set(false);
          }});
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  Sees(Named("Order/Pay"));
  CHECK_FALSE(CanSee("Deliver"));
  // Counts the lemons instead of the taps, because the merge below needs a pair of Lemon_01
  // however many taps that takes. The hand must be back before each tap.
  while (CountUsableItems(MergeBoardIdent::LemonTree, Lemon_01) < 2) {
    WaitsUntil("the hand shows the tree", GuideHandClick::IsShow);
    Taps(At(CellOf(ningmeng_shu_09)));
    Waits(0.6f);
  }
  WaitsUntil("the hand shows the lemons", GuideHandMerge::IsShow);
  Looks("lemons");
  // Asks the guide for its own pair, so the drag joins the same two lemons that the hand is
  // showing.
  const auto lemons = GuideController::Instance->GetMergeItems(Lemon_01, MergeBoardIdent::LemonTree).value();
  Drags(At(*lemons.first->Cell()), At(*lemons.second->Cell()));
  WaitsUntil("the hand shows the bride", GuideHandClick::IsShow);
  Taps(Named("Order/Deliver"));
  // The first guest's pay is the base for later numbers: the 30 points here and the 120 added
  // below make the 150 of "150/300".
  CHECK(TheSave().EventCoin.Get() == 10);
  CHECK(TheSave().EventDataLocal->Exp.Get() == 30);
  CHECK(CountUsableItems(MergeBoardIdent::LemonTree, ningmeng_shiwu_01) == 0);
  Waits(6);
  Looks("guests");

  Taps("One more row");
  Sees("3 left");
  Waits(1);
  Looks("sale");
  // The cast to a reference throws if the window on top is not the bank, so a wrong window ends
  // the case here and not at some later tap.
  const auto& bank = dynamic_cast<Ostrel::BankWindow&>(*Ostrel::TheWindows().CurrentWindow());
  Taps(*bank.GetItem("EventSale_Lemon_0")->GetPurchaseButton());
  Taps(*bank.GetItem("EventBoardExpand_0")->GetPurchaseButton());
  Taps(*bank.GetItem("Energy_1")->GetPurchaseButton());  // a box for any board
  // Three purchases for 161 in all leave 39 diamonds, the amount from which the check after the
  // energy purchase goes on.
  CHECK(TheSave().GetJewel() == 200 - 6 - 150 - 5);
  PressesBack();
  SeesNo("One more row");
  // What was bought for this board arrives in its stack and has to be taken out before it is
  // counted as usable.
  for (int bought = 0; bought < 2; ++bought) Taps(Named("Stack/StackButton"));
  CHECK(CountUsableItems(MergeBoardIdent::LemonTree, ningmeng_shiwu_03) == 1);
  Waits(1);
  Looks("eight_rows");

  // Noted before the purchase, which adds 30 energy for 3 diamonds. The check below asks for at
  // least that much, so energy gained by waiting in the meantime can't fail it.
  const int energy = TheSave().GetEnergy();
  Taps(Named("Buttons/LemonEnergy"));
  Sees("+30");
  Waits(1);
  Looks("energy");
  Taps(Named("Content/Buy"));
  Waits(1);
  CHECK(TheSave().GetEnergy() >= energy + 30);
  CHECK(TheSave().GetJewel() == 39 - 3);

  LocalEventController::Instance->AddEventXp(120);
  Taps(Named("EventProgressButton"));
  Sees("150/300");
  Waits(1);
  Looks("progress");
  // Three days end the event while its board is open: the player is led off the board, and the end
  // is kept for him behind the event's button.
  LetsPass(TimeSpan::Hours(72));
  SeesNo(Named("MoveToLobbyHUDButton"));
  CHECK_FALSE(TheSave().EventDataLocal->IsProgress());
  CHECK(TheOrders().IsEventAlreadyProgress(LocalEventController::LemonQuests[0]));

  const int coins = TheSave().GetGold();
  Waits(1);
  Looks("over");
  Sees(Named("LemonEvent/Dot"));
  CHECK(Ostrel::OwnHud()->Object().FindChild("BottomPanel/Places/Lemon/Mark")->IsActive());  // yields to it
  Taps(Named("LemonEvent"));
  Waits(1);
  Looks("end");
  // Taken directly before the prize, not together with the coins above, so that energy gained
  // while the screens were shown is not counted as part of the 15.
  const int energyAtEnd = TheSave().GetEnergy();
  Taps(Named("Content/Take"));
  CHECK(TheSave().GetGold() == coins + 100);
  CHECK(TheSave().GetEnergy() == energyAtEnd + 15);
  // Taking the prize also removes the event's board from the save.
  CHECK_FALSE(TheSave().DictBoardLocals.Find(MergeBoardIdent::LemonTree));
  CHECK(ItemDataUtils::GetQueueItemCount(huoli_hezi_01) ==
        1);  // what he has paid for waits on the main board
  SeesNo(Named("LemonEvent"));
  // A new start offers the wedding again, through order 100010.
  Restarts();
  CHECK(IsOpen(100010));

  constexpr int album = 100100;
  // Enough for two pages and a rest: each costs 100, so 210 becomes 110 and then 10. The order
  // opens again after each page, and the third time it stays open, as 10 coins don't pay for it.
  TheSave().EventCoin.Set(210);
  for (int page = 0; page < 2; ++page) {
    WaitsUntil("the photographer asks for coins", [] { return IsOpen(album); });
    CHECK(TheOrders().CompleteQuest(album));
  }
  WaitsUntil("he waits for the next wedding", [] { return IsOpen(album); });
  CHECK(TheSave().EventCoin.Get() == 10);
  Taps("Collect");  // a new level
}

TEST_CASE_FIXTURE(Player,
                  "story events: a full wedding board leads to a larger one, and then says that it is full") {
  Begins({.ordersUpTo = 1190, .diamonds = 200, .city = FinishCityQuests, .save = [](UserData& save) {
            LayOut(save, {hua_02});
          }});
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  MergeBoardLocal& board = MergeBoardController::Instance->GetBoard(MergeBoardIdent::LemonTree);
  // As many items as the largest board has cells. The tree already takes up a place, so some are
  // still in the stack when even the enlarged board is full, and both messages can be reached.
  for (int i = 0; i < Define::BoardCol * Define::BoardRowMax; ++i)
    board.InsertStack(MergeItemLocalFactory::CreateDefault(ningmeng_shiwu_01));
  Waits(2);
  // Takes items out one by one until the words appear. An empty stack ends the loop as well, and
  // then the Sees after it decides, so the case can't run for ever.
  const auto fillsItUntilHeSees = [&](const char* words) {
    while (!board.Stack.IsEmpty() && !CanSee(words)) {
      TapsAtOnce(Named("Stack/StackButton"));
      Waits(0.25f);
    }
    Sees(words);
  };
  // With the first size full, the message comes together with the bank, which the next line takes
  // as the current window. Once the extension is bought, the same loop leads to the other message.
  fillsItUntilHeSees("Seven more places on this board");
  const auto& bank = dynamic_cast<Ostrel::BankWindow&>(*Ostrel::TheWindows().CurrentWindow());
  Sees(Named("Hand/Picture"));
  Taps(*bank.GetItem("EventBoardExpand_0")->GetPurchaseButton());
  SeesNo(Named("Hand/Picture"));  // nothing is left to buy there
  PressesBack();
  fillsItUntilHeSees("The board is full");

  // Far more points than the levels ask for, so the end screen has to show "MAX" instead of a next
  // goal. An hour more than the event's three days have passed by then.
  LocalEventController::Instance->AddEventXp(100000);
  LetsPass(TimeSpan::Hours(73));
  Taps(Named("LemonEvent"));
  Sees("MAX");
}

// From the board itself there is no change of the screen.
TEST_CASE_FIXTURE(Player, "story events: the wedding's guide also leads who comes from another board") {
  Begins({.ordersUpTo = 1190, .diamonds = 200, .city = FinishCityQuests, .save = [](UserData& save) {
            LayOut(save, {hua_02});
            // Only the bride's lesson is undone, so no hand for the tree or the lemons comes
            // before it; the item she asks for is fetched directly.
            save.Tutorial->TutorialStep[TutorialStep::LemonTreeQuest1000].Set(false);
          }});
  // Starts on the main board, so the event's board replaces another board and the lobby is never
  // in between. That is why OpensEvent is given "Orders" here.
  GoesToBoard(*this);
  OpensEvent(*this, MergeBoardIdent::LemonTree, "Orders");
  Fetches(*this, ningmeng_shiwu_01);
  WaitsUntil("the hand shows the bride", GuideHandClick::IsShow);
  Taps(Named("Order/Deliver"));
  Waits(3);
  // Leaves for the town and comes back by the board's own button there, which must lead to the
  // wedding and not to the main board.
  Taps("Town");
  Taps(Named("Places/Lemon"));
  WaitsUntil("he is back", [] { return MergeBoardController::Current() == MergeBoardIdent::LemonTree; });
}

// At the cottage where the event is entered.
TEST_CASE_FIXTURE(Player, "story events: the sign stays through journeys, and keeps still during a lesson") {
  Begins({.level = 3, .ordersUpTo = 1190, .city = FinishCityQuests});
  const Named sign{"EventOpen(Clone)/Disc"};
  // Moves the view to the sign each time, since a visit to another city leaves the view elsewhere.
  const auto looksThere = [&] {
    LookAt({126, 112});
    Sees(sign);
  };
  looksThere();
  Waits(1);
  Looks("sign");
  // A visit loads another city into the same map and then the own one again; the sign has to be
  // there after both changes.
  const auto neighbour = Ostrel::TheSocial().Bot();
  Ostrel::FriendProfileController::Instance->LoadFriendCity(neighbour);
  WaitsUntil("he is there", [] { return Ostrel::TheMap().IsFriend; }, 20);
  Ostrel::FriendProfileController::Instance->LeaveFriendCity();
  WaitsUntil("he is home", [] { return !Ostrel::TheMap().IsFriend; }, 20);
  Waits(2);
  looksThere();

  // While a lesson of the city runs, a tap on the sign must not change the screen. The wait after
  // the tap gives a wrong change time to show; once the lesson has ended, the same tap opens the
  // board.
  Ostrel::TheTutorials().StartCollectFromHouse(11);
  Waits(2);
  TapsAtOnce(sign);
  Waits(2);
  CHECK(ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby);
  Ostrel::TheTutorials().EndCurrentTutorial();
  Taps(sign);
  Sees(Named("MoveToLobbyHUDButton"));
}

TEST_CASE_FIXTURE(Player, "story events: the guests come and go with their board, also without the lobby") {
  Begins(
      {.ordersUpTo = 1190, .city = FinishCityQuests, .save = [](UserData& save) { LayOut(save, {hua_02}); }});
  const Named guest("Guest(Clone)_1000");
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  Sees(guest);
  // Switches from board to board without passing through the lobby, so the guest has to go with
  // the change of board itself. The way back through the list of orders is just as direct.
  GoToBoard(MergeBoardIdent::Main);
  SeesNo(guest);
  Taps(Named("Buttons/QuestButton"));
  Taps(Named("EventRunning(Clone)/Play"));
  Sees(guest);
}

TEST_CASE_FIXTURE(Player, "story events: nothing waits for who has served no guest") {
  Begins(
      {.ordersUpTo = 1190, .city = FinishCityQuests, .save = [](UserData& save) { LayOut(save, {hua_02}); }});
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  // No order was handed in before the time ran out, so there is no prize to fetch: the list of
  // orders only tells of the end.
  LetsPass(TimeSpan::Hours(72));
  SeesNo(Named("MoveToLobbyHUDButton"));
  Taps(Named("Left/Orders"));
  Waits(1);
  Looks("over");
  Taps("See");
  Sees("Not this time");
}

TEST_CASE_FIXTURE(Player,
                  "story events: all three stand whole in the list of orders, also without an order") {
  Begins({.level = 11, .ordersUpTo = 1570, .city = FinishCityQuests});
  const auto seesThree = [&] {
    Taps(Named("Left/Orders"));
    Waits(1);
    // The content must be no higher than the viewport, which means that the three cards are
    // visible without scrolling.
    const ScrollView& list = *Target(Named("Content/Events")).Candidates().at(0)->Find<ScrollView>();
    CHECK(list.Content()->Object().Children().size() == 3);
    CHECK(list.Content()->Height() <= list.Viewport().Height());
    Looks("three stories");
  };
  seesThree();
  PressesBack();
  // Copies the ids first, because the loop takes entries out of Opened while it runs. The
  // parentheses matter: they build a vector of the ids between the two iterators, where braces
  // would make a vector of the iterators. Orders of type EventOpen stay, so the list has its three
  // stories and nothing else.
  for (const int order : std::vector(TheOrders().GetOpenedIds().begin(), TheOrders().GetOpenedIds().end()))
    if (QuestData::GetData(order)->Type != "EventOpen") TheSave().Quest->Opened.Remove(order);
  UserProfileSaveController::Save(TheSave(), true);
  seesThree();
  Sees("Nobody is waiting for anything. Enjoy the garden!");
}

TEST_CASE_FIXTURE(Player,
                  "story events: one that was opened while the clock was ahead runs its whole time now") {
  Begins(
      {.ordersUpTo = 1190, .city = FinishCityQuests, .save = [](UserData& save) { LayOut(save, {hua_02}); }});
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  const EventDataLocal& event = *TheSave().EventDataLocal;
  // Measured before the clock moves, since the event's end has to follow the clock.
  const TimeSpan whole = event.EndTime.Get() - event.OpenTime.Get();
  // Seen from the start, the clock goes to -400 days, to -800 and back to -400. The event must
  // then end one whole duration later, at -400 days plus that time; an end left where it was would
  // keep it running for another 400 days.
  LetsPass(TimeSpan::Days(-400));
  CHECK(event.IsProgress());
  LetsPass(TimeSpan::Days(-400));  // a dead clock, for a moment
  LetsPass(TimeSpan::Days(400));
  CHECK(event.IsProgress());
  LetsPass(whole);
  CHECK_FALSE(event.IsProgress());
}

TEST_CASE_FIXTURE(Player, "story events: a clock that is wrong for one start ends none") {
  Begins(
      {.ordersUpTo = 1190, .city = FinishCityQuests, .save = [](UserData& save) { LayOut(save, {hua_02}); }});
  OpensEvent(*this, MergeBoardIdent::LemonTree);
  const DateTime end = TheSave().EventDataLocal->EndTime.Get();
  // Each pair cancels out: a start 60 days ahead, far past the event's end, is followed by one 60
  // days back. Neither the wrong start nor the return may end the event or move its end, so
  // EndTime must be exactly what it was.
  for (const int days : {-30, 60, -400}) {
    Restarts(TimeSpan::Days(days));
    Restarts(TimeSpan::Days(-days));
    CHECK(TheSave().EventDataLocal->IsProgress());
    CHECK(TheSave().EventDataLocal->EndTime.Get() == end);
  }
}

TEST_CASE_FIXTURE(Player, "story events: the city man's story keeps its branch, and ends with his flight") {
  Begins({.level = 5, .ordersUpTo = 1350});
  OpensEvent(*this, MergeBoardIdent::CityMan);
  Sees("What does Alice answer?", 30);
  Waits(1);
  Looks("choice");
  // Picks an answer by its words, as ReadsOn would take option A. The start that follows shows
  // that the choice was saved: the reply to it must still be in the story, and the reply to
  // another answer must not.
  Taps("You are standing in my lettuce.");
  Sees("That is lettuce? It does not come in a bag?");
  Restarts();
  Taps(Named("CityManEvent"));
  Sees(Named("CityManStory"));
  Waits(2);
  Looks("board");
  FetchesNeedsOf(*this, *LocalEventDialogueController::Instance->GetCurrentQuestData());
  Taps(Named("CityManStory"));
  ReadsOn(*this);
  Waits(3);
  Looks("quest");
  Sees("That is lettuce? It does not come in a bag?");
  CHECK_FALSE(CanSee("Everybody says that, until page forty."));

  const int coins = TheSave().GetGold();
  // Two quick taps must hand in once and pay 40 coins once.
  Taps(Named("Quest/Deliver"));
  TapsAtOnce(Named("Quest/Deliver"));
  CHECK(TheSave().GetGold() == coins + 40);
  // Reads to the first stop, then serves and reads on by turns. No current request after reading
  // means that the story has reached its end.
  for (ReadsOn(*this); LocalEventDialogueController::Instance->GetCurrentQuestData(); ReadsOn(*this))
    ServesSpeaker(*this);
  PressesBack();  // in the second before it closes by itself

  Sees(Named("Content/Badge"));
  Waits(1);
  Looks("prize");
  // Ends the game with the prize in sight but not taken, and comes back nine days later: it must
  // still be there to take.
  IsKilled(TimeSpan::Days(9));
  Taps(Named("CityManEvent"));
  const int diamonds = TheSave().GetJewel(), chests = ItemDataUtils::GetQueueItemCount(jinzi_xiongbu_01);
  // The window changes its size while the prize is open, and Take must still work. Its second tap
  // must not pay again, as the 25 diamonds and the single chest below prove.
  Resizes(1920, 1017);
  Taps(Named("Content/Take"));
  TapsAtOnce(Named("Content/Take"));
  Sees(Named("Sky"));
  // The sky comes first and the plane flies in later, so its absence here is part of the scene's
  // order.
  CHECK_FALSE(CanSee(Named("Plane")));
  Sees(Named("Plane"));
  Waits(1.9f);
  Looks("flight");
  SeesNo(Named("Plane"));
  CHECK(CanSee(Named("Sky")));  // he is gone before the scene is
  CHECK(TheSave().GetJewel() == diamonds + 25);
  CHECK(ItemDataUtils::GetQueueItemCount(jinzi_xiongbu_01) == chests + 1);
  // The order that follows a story brought to its end; after one that was given up, 24000 opens
  // instead.
  CHECK(IsOpen(27890));
}

TEST_CASE_FIXTURE(Player, "story events: a story that runs out is prolonged once, and then consoles") {
  Begins({.level = 5, .ordersUpTo = 1350, .diamonds = 100});
  OpensEvent(*this, MergeBoardIdent::CityMan);
  // The time runs out while the bank lies on top, so the end of the event has to cope with an open
  // window.
  Ostrel::TheWindows().OpenWindowOnTop(Ostrel::BankWindow::PREFAB_PATH);
  Waits(1);
  LetsPass(TimeSpan::Hours(121));
  Taps(Named("CityManEvent"));
  Waits(1);
  Looks("time_up");
  // The offer costs 20 of the 100 diamonds. It buys about a day: the event still runs 23 hours
  // later and is over after 25.
  Taps(Named("Offers/B/Buy"));
  WaitsUntil("it runs again", [] { return TheSave().EventDataLocal->IsProgress(); });
  CHECK(TheSave().GetJewel() == 80);

  LetsPass(TimeSpan::Hours(23));
  CHECK(TheSave().EventDataLocal->IsProgress());
  LetsPass(TimeSpan::Hours(2));
  Taps(Named("CityManEvent"));
  // The extension can be bought once, so the second time its offer is marked as sold out.
  Sees(Named("Offers/B/SoldOut"));
  Taps(Named("Close"));
  const int coins = TheSave().GetGold();
  Taps("OK");
  Waits(1);
  Looks("consolation");
  // Killed while the consolation is on the screen, without a tap on it: the 100 coins and the next
  // order must already be in the save.
  IsKilled();
  CHECK(TheSave().GetGold() == coins + 100);
  CHECK(IsOpen(24000));
  CHECK_FALSE(IsOpen(27890));

  LayOut(TheSave(), {jieshi_lanzi_04});  // all that Victor asks for
  Restarts();
  // The order has what it needs but is not yet counted as ready. Only after twelve hours does
  // CompleteCount go up by one.
  CHECK(TheOrders().IsQuestComplete(24000));
  const int ready = TheOrders().CompleteCount.Get();
  Restarts(TimeSpan::Hours(12));  // he needs his rest first
  CHECK(TheOrders().CompleteCount.Get() == ready + 1);
}

// Begins the game itself, so a case must not call Begins before it. The loop ends at the puzzle:
// ReadsOn returns at the unsolved cell, where there is no current request.
void FindsAllPieces(Player& player) {
  player.Begins({.level = 7, .ordersUpTo = 1550, .save = SkipCityMan});
  OpensEvent(player, MergeBoardIdent::Fortress);
  for (ReadsOn(player); LocalEventDialogueController::Instance->GetCurrentQuestData(); ReadsOn(player))
    ServesSpeaker(player);
  player.Sees("All twelve pieces are there. Open the puzzle!");
}

TEST_CASE_FIXTURE(Player, "story events: the fortress waits until the last piece is laid by hand") {
  FindsAllPieces(*this);
  Waits(1);
  Looks("riddle");
  Taps("Puzzle");
  Waits(3);
  Looks("puzzle");
  // Having all the pieces is not enough; the story goes on only when the last one has been laid.
  CHECK_FALSE(FortressPuzzleView::IsSolved());
  Taps(Named("Piece12"));
  WaitsUntil("all are laid", FortressPuzzleView::CheckHasAllItems);
  Taps("Back to the story");
  Sees("A cat! The old keeper's cat. He has waited here all this time.");
  Looks("truth");
  Sees(Named("Content/Badge"), 20);
  Taps(Named("Content/Take"));
  Waits(5);
  Looks("scene");
  Taps(Named("Scene/Ok"));
  SeesNo(Named("Scene/Cat"));
  Restarts();  // the cat is no download that is missing
  CHECK(IsOpen(68040));
}

TEST_CASE_FIXTURE(Player, "story events: who has found all pieces has won, also when time runs out") {
  FindsAllPieces(*this);
  // Past the event's time, with the puzzle still unsolved. Because all pieces were found, the
  // prize is shown and not the offer to prolong.
  Restarts(TimeSpan::Hours(122));
  Taps(Named("FortressEvent"));
  Sees(Named("Content/Badge"));
  Looks("won_late");
  Taps(Named("Content/Take"));
  Restarts();
  CHECK(IsOpen(68040));
}

TEST_CASE_FIXTURE(Player, "story events: a fortress that runs out is given up at the second asking") {
  Begins({.level = 7, .ordersUpTo = 1550, .save = SkipCityMan});
  OpensEvent(*this, MergeBoardIdent::Fortress);
  LetsPass(TimeSpan::Hours(121));
  Taps(Named("FortressEvent"));
  Taps(Named("Close"));
  // The first refusal can be taken back: this button returns to the offer, and the event must
  // still be in the save. Only the second Close, confirmed with OK, gives it up for 150 coins and
  // removes its board.
  Taps(AppUtils::I2Format("Popup_btn_BacktoGame"));
  CHECK(TheSave().EventDataLocal->CheckEventKey(LocalEvent::Fortress));
  Taps(Named("Close"));
  const int coins = TheSave().GetGold();
  Taps("OK");
  Taps(Named("Content/Take"));
  CHECK(TheSave().GetGold() == coins + 150);
  CHECK_FALSE(TheSave().DictBoardLocals.Find(MergeBoardIdent::Fortress));
  SeesNo(Named("Offers/B"));
  SeesNo(Named("FortressEvent"));
}

}  // namespace
}  // namespace Journeys
