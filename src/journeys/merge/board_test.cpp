/*
 * Plays the board as a whole: the guide, dragging, the bag, chests, orders, films, the book and
 * the way to the town and back. A test prepares a save in Begins, acts through taps and drags or
 * calls a controller directly, and then looks at the screen, the cells and the save. Several end
 * the game in between, by Restarts or by the harsher IsKilled, to see what had been written by
 * then. After either of them the board must be opened again before its cells can be touched.
 */
#include "journeys/kit/board.h"

#include <doctest/doctest.h>

#include "app/main_controller.h"
#include "city/feature_windows/stickerbook/city_info_page.h"
#include "city/offer_windows/bank/bank_window.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board/items/item_changes.h"
#include "merge/board/items/item_content.h"
#include "merge/city_link.h"
#include "merge/economy/fund_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/popups/quest_info_popups.h"
#include "merge/quests/quest_controller.h"
#include "platform/input/input.h"
#include "platform/scenes/scene.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/quest_tables.h"
#include "telemetry/ads/show_ad_manager.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;

TEST_CASE_FIXTURE(Player, "board: the guide leads a beginner to his first order") {
  // Without its record of finished steps the guide begins anew.
  Begins({.save = [](UserData& save) { save.Tutorial = {}; }});
  GoesToBoard(*this);
  // Waits for the hand before it drags, because the guide sets the pace here, and lets the merge
  // finish before the next step looks for its items.
  const auto followsTheHand = [&](Coord from, Coord to) {
    WaitsUntil("the hand shows a merge", GuideHandMerge::IsShow);
    Waits(1);
    Looks("merge");
    Drags(At(from), At(to));
    Waits(0.6f);
  };
  const auto pair = *GuideController::Instance->GetMergeItems(huayuan_gongjuxiang_01);
  followsTheHand(*pair.first->Cell(), *pair.second->Cell());
  // The merge before has just made one of the pair. The second argument of CellOf asks for the
  // other item of the same type, since a drag needs two different cells.
  for (const ItemType type : {huayuan_gongjuxiang_02, huayuan_gongjuxiang_03})
    followsTheHand(CellOf(type), CellOf(type, true));

  WaitsUntil("the hand shows the toolbox", GuideHandClick::IsShow);
  const int energy = TheSave().GetEnergy();
  for (int taps = 0; taps < 3; ++taps) Taps(At(CellOf(huayuan_gongjuxiang_04)));
  CHECK(TheSave().GetEnergy() == energy - 1);  // then it rests until the order is done
  for (const ItemType type : {huayuan_shoutao_01, huayuan_shoutao_02})
    followsTheHand(CellOf(type), CellOf(type, true));

  const int coins = TheSave().GetGold();
  WaitsUntil("the hand shows the order", GuideHandClick::IsShow);
  Looks("order");
  Taps("Deliver");
  Waits(2);
  CHECK(TheSave().GetGold() == coins + 10);
  Taps(Named("CityQuestButton"));
  WaitsUntil("the city shows its quests", CityLink::IsAnyWindowOpen);
  Waits(1);
  Looks("city_quests");
  Restarts();
  // The first order is done and saved, so the restart finds its successor as the one open order.
  CHECK(TheOrders().GetOpenedIds().Get() == std::vector{1010});
}

TEST_CASE_FIXTURE(Player, "board: the level leads to the player's page in the town") {
  Begins({.level = 5});
  GoesToBoard(*this);
  // Opens the list of orders first, so that the way to the town also has to clear what lies over
  // the board.
  Taps("Orders");
  Waits(1);
  Taps(Named("Parts/Level"));
  WaitsUntil("the page opens",
             [] { return static_cast<bool>(platform::Scenes::Find<Ostrel::CityInfoPage>()); });
  CHECK(UIViewController::Instance->IsEmpty());
  CHECK(ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby);
}

TEST_CASE_FIXTURE(Player, "board: a dropped item merges, pushes aside, moves or flies home") {
  Begins(
      {.save = [](UserData& save) { LayOut(save, {huayuan_gongju_01, huayuan_gongju_01, bolirongqi_01}); }});
  GoesToBoard(*this);
  struct Drop {
    Coord from, to;
    ItemType then;
  };
  // The three drops share one board and build on each other. The first makes huayuan_gongju_02 at
  // {1, 0}, the second pushes it aside and takes that cell, and the third moves on to an empty
  // one.
  for (const auto& [from, to, then] : {Drop{{0, 0}, {1, 0}, huayuan_gongju_02},
                                       {{2, 0}, {1, 0}, bolirongqi_01},
                                       {{1, 0}, {5, 6}, bolirongqi_01}}) {
    Drags(At(from), At(to));
    Waits(0.6f);
    CHECK(TypeAt(to) == then);
  }
  // The item that was pushed aside must still be somewhere on the board.
  CHECK(QuestController::GetItemCount(huayuan_gongju_02) == 1);
  // A point off the cells, so the item has to return to where it came from.
  Drags(At({5, 6}), platform::Vector2(270, 20));
  Waits(0.6f);
  CHECK(TypeAt({5, 6}) == bolirongqi_01);

  Presses(At({5, 6}));
  MovesTo(At({3, 3}));
  PressesBack();  // only out of his hand
  LetsGo();
  Waits(0.6f);
  Sees(Named("MoveToLobbyHUDButton"));
  CHECK(TypeAt({5, 6}) == bolirongqi_01);
  // With nothing in hand the same key now leaves the board.
  PressesBack();
  SeesNo(Named("MoveToLobbyHUDButton"));
}

TEST_CASE_FIXTURE(Player,
                  "board: an item is explained, sold, taken back, and kept in the bag over a restart") {
  Begins(
      {.ordersUpTo = 1130, .coins = 1000, .save = [](UserData& save) { LayOut(save, {huayuan_gongju_03}); }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Looks("selected");
  Taps(Named("Item/Info"));
  Waits(1);
  Looks("info");
  Taps(Named("Close"));
  Taps("Sell");
  CHECK(TheSave().GetGold() > 1000);
  Taps("Undo");
  // Exactly the old sum, so a sale that is taken back neither costs nor brings anything.
  CHECK(TheSave().GetGold() == 1000);

  Waits(1);
  Drags(At({0, 0}), Named("Buttons/InventoryButton"));
  CHECK(TypeAt({0, 0}) == None);
  // The item is now in the bag and not in a cell, so it can come back only from the saved bag.
  Restarts();
  GoesToBoard(*this);
  Taps("Bag");
  Taps(Named("Content/Buy"));
  // One place more than the five that the bag starts with.
  CHECK(TheSave().InventoryAmount.Get() == 6);
  Waits(1);
  Looks("bag");
  Taps(Named("Place(Clone)/Item/Icon"));
  // The cell it came from is the first free one again, so it lands there.
  CHECK(TypeAt({0, 0}) == huayuan_gongju_03);
}

TEST_CASE_FIXTURE(Player, "board: the bag says why it takes nothing") {
  Begins({.ordersUpTo = 1180, .save = [](UserData& save) {
            LayOut(save, {zongsede_xiongbu_01, huayuan_gongju_01, huayuan_gongju_02, huayuan_gongju_03,
                          huayuan_gongju_04, huayuan_gongju_05, huayuan_gongju_06});
          }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Taps(Named("Buttons/Open"));
  // Drags onto the button of the bag and waits out the flight. Whether the item was taken shows in
  // the cell afterwards.
  const auto bags = [&](Coord cell) {
    Drags(At(cell), Named("Buttons/InventoryButton"));
    Waits(0.6f);
  };
  bags({0, 0});
  Sees("This has to stay on the board for now.");
  Looks("opening");
  // Five items fill the five places without a complaint, and the one at {6, 0} is the first too
  // many. The refused chest before them must not have used up a place.
  for (int x = 1; x < 6; ++x) bags({x, 0});
  SeesNo("Your bag is full. Tap it to make room.");
  bags({6, 0});
  Sees("Your bag is full. Tap it to make room.");
  Looks("full");
  CHECK(TypeAt({0, 0}) == zongsede_xiongbu_01);
  CHECK(TypeAt({6, 0}) == huayuan_gongju_06);
}

// KILLS=200 in the environment makes it a long run.
TEST_CASE_FIXTURE(Player, "board: killed in any frame after a tap, the game keeps what was paid for") {
  Begins({.energy = 90, .save = [](UserData& save) { LayOut(save, {huayuan_gongjuxiang_05}); }});
  // Counts the taken cells in the save rather than on the screen, so it can be asked before the
  // board is open again after a kill.
  const auto items = [] {
    const auto& board = *TheSave().DictBoardLocals.Find(MergeBoardIdent::Main);
    std::ptrdiff_t count = 0;
    for (const auto& column : board->BoardItems)
      count += std::ranges::count_if(column, [](const auto& item) { return bool(item); });
    return static_cast<int>(count);
  };
  const char* const wanted = std::getenv("KILLS");
  for (int kills = 0; kills < (wanted ? std::atoi(wanted) : 5); ++kills) {
    GoesToBoard(*this);
    // The remainder runs from 0 to 4, so the default of five kills tries each delay once, from the
    // very moment of the tap to four frames later.
    const int before = items(), energy = TheSave().GetEnergy(), frames = kills % 5;
    TapsAtOnce(At(CellOf(huayuan_gongjuxiang_05)));
    // Turns frames into seconds at 30 frames a second.
    Waits(static_cast<float>(frames) / 30);
    const int shown = items();
    IsKilled(platform::TimeSpan::Minutes(5));
    CAPTURE(kills);
    CHECK(items() >= before);
    // Whatever energy is missing must have become an item. An item that cost nothing is let
    // through, as is energy that came back during the five minutes away, for both only make the
    // left side smaller or the right side larger.
    CHECK(energy - TheSave().GetEnergy() <= items() - before);
    // From the second frame after the tap the save has to hold what the board held. Before that
    // the product may still be lost, if its price is not taken.
    if (frames > 1) CHECK(items() == shown);
  }
}

TEST_CASE_FIXTURE(Player, "board: killed at any time, the game keeps what coins and diamonds have bought") {
  Begins({.ordersUpTo = 1190, .coins = 5000, .diamonds = 200, .save = [](UserData& save) {
            LayOut(save, {zongsede_xiongbu_01, huayuan_shoutao_01});
          }});
  const auto chest = [] {
    // Needs a chest at {0, 0}, as it follows the record there without asking. It therefore stops
    // being of use once the chest is tapped empty.
    return (*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems[0][0]->Chest->State.Get();
  };
  // Gives the game 0.2 seconds to write, kills it, and comes back to the board a minute later.
  // Everything bought must be in the save within that short time.
  const auto isKilled = [this] {
    Waits(0.2f);
    IsKilled(platform::TimeSpan::Minutes(1));
    GoesToBoard(*this);
  };
  GoesToBoard(*this);
  Waits(2);
  Taps(At({0, 0}));
  Taps(Named("Buttons/Open"));
  isKilled();
  CHECK(chest() == ChestState::Opening);

  Taps(At({0, 0}));
  Taps(Named("Buttons/OpenNow"));
  isKilled();
  CHECK(TheSave().GetJewel() < 200);
  // A minute away wouldn't have been what opened it, as the diamonds are checked to be gone too.
  CHECK(chest() == ChestState::Opened);

  Taps("Bag");
  Taps(Named("Content/Buy"));
  isKilled();
  CHECK(TheSave().GetGold() < 5000);
  CHECK(TheSave().InventoryAmount.Get() == 6);

  Taps(Named("BookButton"));
  Waits(1);
  Taps("In the garden");
  Waits(2);
  Taps(Named("Level(Clone)/Coins"));
  isKilled();
  CHECK(ItemCollectionController::Instance->HasCollectionReward(huayuan_shoutao_01));
}

TEST_CASE_FIXTURE(Player, "board: a chest opens while the player is away, and is tapped empty") {
  Begins({.ordersUpTo = 1180, .save = [](UserData& save) { LayOut(save, {zongsede_xiongbu_01}); }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Taps(Named("Buttons/Open"));
  Sees(Named("Buttons/OpenNow"));
  Looks("chest");
  Restarts(platform::TimeSpan::Hours(12));
  GoesToBoard(*this);
  // The limit of 30 taps ends the loop even if the chest never empties, and the check below then
  // fails instead of the test hanging.
  for (int taps = 0; taps < 30 && TypeAt({0, 0}) == zongsede_xiongbu_01; ++taps) Taps(At({0, 0}));
  CHECK(TypeAt({0, 0}) != zongsede_xiongbu_01);
  CHECK(TypeAt({1, 0}) != None);
}

TEST_CASE_FIXTURE(Player, "board: an order is handed in from the list, and takes only what it asks for") {
  Begins({.ordersUpTo = 1000,
          .save = [](UserData& save) { LayOut(save, {huayuan_gongju_03, huayuan_gongju_03}); }});
  GoesToBoard(*this);
  Taps("Orders");
  Waits(1);
  Looks("list");
  Taps(Named("Order(Clone)/Ready"));
  Sees("Your reward");
  Waits(1);
  Looks("popup");
  Taps(Named("Content/Deliver"));
  CHECK(TheOrders().IsQuestClear(1010));
  // Two were laid out and the order asks for one, so one must be left.
  CHECK(QuestController::GetItemCount(huayuan_gongju_03) == 1);
}

TEST_CASE_FIXTURE(Player, "board: who lacks coins for an order is led to the bank, and back by Escape") {
  constexpr int paidWithCoins = 1390;
  // With the orders before it done, 1390 is the next one open. No coins are given, so that its
  // price can't be paid.
  Begins({.level = 12, .ordersUpTo = paidWithCoins - 1, .coins = 0});
  GoesToBoard(*this);
  // Brings the item that the order also asks for, so that coins are the one thing missing.
  Fetches(*this, luosi_03);
  Taps("Orders");
  ShowQuestInfo(TheOrders().GetQuestProgressItem(*QuestData::GetData(paidWithCoins)));
  Taps("Get coins");
  WaitsUntil("the bank is open", [] { return Ostrel::BankWindow::Opened; });
  PressesBack();
  WaitsUntil("the bank is closed", [] { return !Ostrel::BankWindow::Opened; });
}

TEST_CASE_FIXTURE(Player, "board: a film doubles an order's coins, and an order for a level waits for it") {
  Begins({.level = 4, .ordersUpTo = 1340, .coins = 0, .save = [](UserData& save) {
            LayOut(save, {Paint_03, Paint_02});
          }});
  GoesToBoard(*this);
  Looks("film");
  Taps(Named("Order/Double"));
  WaitsUntil("the film is over", [] { return TheOrders().IsQuestClear(1360); }, 20);
  // The order pays 100 coins, and the film makes it 200.
  CHECK(TheSave().GetGold() == 2 * 100);

  Taps("Orders");
  Waits(1);
  Looks("level row");
  // Order 1350 waits for a level above the 4 given here. Its button explains this and must not
  // hand the order in.
  Taps(Named("Locked/Go"));
  Sees(Named("Content/Wait"));
  Waits(1);
  Looks("level");
  Taps(Named("Content/Wait"));
  Sees("Your level is not high enough yet.");
  CHECK_FALSE(TheOrders().IsQuestClear(1350));
}

TEST_CASE_FIXTURE(Player, "board: a film that is broken off hands nothing in, and no later one does") {
  Begins(
      {.level = 4, .ordersUpTo = 1340, .save = [](UserData& save) { LayOut(save, {Paint_03, Paint_02}); }});
  // Planned before the button is tapped, so the film that follows is broken off and doesn't count
  // as watched.
  services->script->Plan("ads.show", {.reason = "ClosedEarly"});
  GoesToBoard(*this);
  Taps(Named("Order/Double"));
  Waits(10);
  // Shows another film of the same kind, this time without a planned failure. If the order were
  // still waiting for a film to end, this one would hand it in.
  Ostrel::TheAds().ShowAd(Ostrel::AdPlacementType::DoubleAward_Quest);
  Waits(2);
  CHECK_FALSE(TheOrders().IsQuestClear(1360));
}

TEST_CASE_FIXTURE(Player, "board: an order that asks for coins follows the purse") {
  Begins({.ordersUpTo = 1380, .coins = 190, .save = [](UserData& save) {
            LayOut(save, {luosi_03});
            // Opens the order by hand if the save doesn't have it open yet. The test before adding
            // keeps its number from standing in the list twice.
            if (!save.Quest->Opened.Contains(1390)) save.Quest->Opened.Add(1390);
          }});
  QuestController& orders = TheOrders();
  const int ready = orders.CompleteCount.Get();
  // The order asks for 200 coins. With 190 it isn't ready, ten more make it so, and spending them
  // again takes it back.
  FundController::Instance->AddGold(10, FundController::CoinEarnedBy::ETC);
  // The count of ready orders follows the purse a little later, not within the call.
  Waits(0.2f);
  CHECK(orders.CompleteCount.Get() == ready + 1);
  FundController::Instance->UseGold(10, FundController::CoinSpent::ETC);
  Waits(0.2f);
  CHECK(orders.CompleteCount.Get() == ready);
  CHECK(orders.GetQuestEventPoints(1390) < 10);  // coins are no work for an event
}

TEST_CASE_FIXTURE(Player, "board: the last order of an area brings its rewards, whoever looks") {
  Begins({.ordersUpTo = 1240, .diamonds = 0, .save = [](UserData& save) {
            LayOut(save, {jieshi_lanzi_03, hua_04, bolirongqi_03});
          }});
  const auto chests = [] {
    // Counts the golden chests on the stack, where rewards wait until the player takes them out to
    // the board.
    return std::ranges::count((*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->Stack,
                              jinzi_xiongbu_01, [](const auto& item) { return item->ItemType; });
  };
  const auto before = chests();
  // Completes the order without opening the board at all. The rewards of the area must still come,
  // and must be saved before the kill half a second later.
  REQUIRE(TheOrders().CompleteQuest(1250));
  Waits(0.5f);
  IsKilled();
  CHECK(TheSave().GetJewel() == 20);
  CHECK(chests() == before + 2);  // one of the order itself
  Waits(3);
  Restarts();
  // Starting again must not pay for the same area a second time.
  CHECK(TheSave().GetJewel() == 20);
}

TEST_CASE_FIXTURE(Player, "board: the book pays for every find once, and for a whole chain") {
  Begins({.ordersUpTo = 1190, .save = [](UserData& save) {
            LayOut(save, {huayuan_shoutao_01, huayuan_shoutao_02, huayuan_shoutao_03, lansede_xiongbu_01});
          }});
  GoesToBoard(*this);
  Taps(Named("BookButton"));
  Waits(1.5f);
  Looks("book");
  Taps("In the garden");
  Waits(2);
  Looks("page");
  const int coins = TheSave().GetGold(), diamonds = TheSave().GetJewel();
  Taps(Named("Prize/Take"));
  CHECK(TheSave().GetJewel() > diamonds);
  // The button has to go once the prize is paid, as it would otherwise pay again.
  CHECK_FALSE(CanSee(Named("Prize/Take")));
  Taps(Named("Level(Clone)/Coins"));
  CHECK(TheSave().GetGold() > coins);

  Taps(Named("Good(Clone)"));
  Taps("All sources");
  Waits(1);
  Looks("sources");
  Restarts();
  GoesToBoard(*this);
  // The chest was laid out fourth, so it lies at {3, 0}.
  Taps(At({3, 0}));
  Taps(Named("Item/Info"));
  Sees("What is inside?");
  CHECK_FALSE(CanSee("All sources"));  // nothing on a board gives such chests
  Taps("What is inside?");
  Sees("It may give you these:");
  Waits(1);
  Looks("contents");
}

TEST_CASE_FIXTURE(Player, "board: a seedling grows, a nest lays, and the bench builds from its parts") {
  Begins({.ordersUpTo = 1300, .save = [](UserData& save) {
            LayOut(save, {Tree_01, niao_long_03, xian_01, Tools_02, Tools_02, luosi_02, Paint_01, Paint_01});
          }});
  GoesToBoard(*this);
  for (const auto& [part, given, asked] : GuideController::Instance->GetItem(xian_01)->Mixer->GetInfo()) {
    for (int i = 0; i < asked; ++i) {
      // Looked at before every part, because the bench must stay itself until the last one is in.
      // The parts laid out match what GetInfo asks for, so CellOf finds one each time.
      CHECK(TypeAt({2, 0}) == xian_01);
      Drags(At(CellOf(part)), At({2, 0}));
      Waits(0.6f);
    }
  }
  WaitsUntil("the bench is done", [] { return TypeAt({2, 0}) == gongju_he_01; });
  // The seedling and the nest have to go on while the game is closed.
  Restarts(platform::TimeSpan::Minutes(4));
  GoesToBoard(*this);
  CHECK(TypeAt({0, 0}) == Tree_02);
  CHECK(QuestController::GetItemCount(Birds_01) > 0);
}

TEST_CASE_FIXTURE(Player, "board: levels, areas and the rating question come between the orders") {
  Begins();
  GoesToBoard(*this);
  QuestController& quests = TheOrders();
  while (!quests.IsQuestClear(1130)) {
    // Takes the first open order whether or not its items are there. REQUIRE ends the test if that
    // fails, as the loop would otherwise never reach 1130.
    REQUIRE(quests.CompleteQuest_Force(quests.GetOpenedIds()[0]));
    Waits(1.5f);
    // The questions don't come after every order, so those not on the screen are skipped. Collect
    // stands here twice because a reward can be waiting behind the rating question.
    for (const char* answer : {"Collect", "Later", "Collect"}) {
      if (!CanSee(answer)) continue;
      Looks(answer);
      Taps(answer);
      Waits(1.5f);
    }
  }
  CHECK(TheSave().Level.Get() > 1);
  Taps(Named("Stack/StackButton"));
  Taps("Town");
  Sees(Named("ButtonBoardMain"));
  Restarts();  // a forced order is not saved at once
}

TEST_CASE_FIXTURE(Player, "board: a second finger on an item in hand leaves the way back open") {
  Begins({.ordersUpTo = 1040, .save = [](UserData& save) { LayOut(save, {huayuan_gongju_01}); }});
  GoesToBoard(*this);
  using namespace platform;
  const Vector2 from = *At({0, 0}).Pixel(), to = *At({3, 5}).Pixel();
  // Lands a finger and moves it in five steps of a fifth of the way, so that the game sees a drag
  // and not a jump. The finger stays down, and the caller lifts it.
  const auto slides = [this](int finger, Vector2 start, Vector2 end) {
    InputQueue::Land(finger, start);
    for (int step = 1; step <= 5; ++step) {
      Waits(0.05f);
      InputQueue::Slide(finger, Lerp(start, end, static_cast<float>(step) / 5));
    }
    Waits(0.1f);
  };
  // The first finger carries the item to {3, 5}, and the second lands on it there and slides 60
  // pixels on. The second is lifted first, so the item has to be let go of properly by both.
  slides(1, from, to);
  slides(2, to, to + Vector2(60, 0));
  InputQueue::Lift(2, to + Vector2(60, 0));
  InputQueue::Lift(1, to);
  Waits(1);
  // While an item is in hand this key only drops it. Reaching the town by one press thus shows
  // that nothing is held any longer.
  PressesBack();
  Sees(Named("ButtonBoardMain"));
}

}  // namespace
}  // namespace Journeys
