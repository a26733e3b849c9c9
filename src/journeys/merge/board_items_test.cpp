/*
 * Plays the main board through the Player fixture and checks what its items do when they are
 * tapped, dragged, merged, sold or left alone. A test first shapes the save inside Begins, then
 * opens the board, acts as a player would, and compares cells, item records and the purse with
 * what it expects. Puts writes into the save before the board is there, while RecordAt reads the
 * board that is open. After Restarts the board has to be opened again by GoesToBoard before cells
 * are looked at. Where a result hangs on chance or on the clock, the tests turn the seed, the
 * counters or the time instead of waiting for luck.
 */
#include <doctest/doctest.h>

#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "merge/board/board_cells.h"
#include "merge/board/calculators.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board/merge_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/player/notification_local.h"

// What the items of the main board do: generators, chests, bubbles, boosters.
namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;
using enum ItemType;

// Dereferences the record, so the cell must hold an item. For a cell that may be empty the tests
// ask TypeAt, which answers None.
MergeItemLocal& RecordAt(Coord cell) { return *TheBoard().BoardItems->Get(cell); }

// Meant for the save callback of Begins, before the board is built from the save. It replaces
// whatever the cell held and hands back the new record, so that the caller can still tie it down,
// pack it or put it in a bubble.
MergeItemLocal& Puts(UserData& save, Coord cell, ItemType type) {
  auto& grid = (*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
  grid[cell.x][cell.y] = MergeItemLocalFactory::CreateDefault(type);
  return *grid[cell.x][cell.y];
}

TEST_CASE_FIXTURE(Player, "board items: one that this version doesn't know waits, and costs no other") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) {
            LayOut(save, {Gold_01, Gold_02, Gold_03});
            // None is left out because it stands for no item at all and so has no row in the table
            // either.
            const auto isUnknown = [](ItemType type) { return type != None && !DataItem::GetData(type); };
            const std::vector<ItemType> all = ValuesOf<ItemType>();
            // The record is made as a sound Gold_02 and then only its type is changed, so nothing
            // but the type is strange about it. The enum has to have at least one value without a
            // row, as the result of the search is used directly.
            Puts(save, {1, 0}, Gold_02).ItemType = *std::ranges::find_if(all, isUnknown);
          }});
  // Has to be said before the board opens, since the strange record is met while the board is
  // built.
  ExpectsError("the table of items has no");
  GoesToBoard(*this);
  CHECK(CellOf(Gold_03) == Coord{2, 0});
  CHECK(CanSee(Named{"TopHud/Bar/Parts/Coin"}));
  Drags(At({0, 0}), At({1, 0}));  // the cell is taken
  CHECK(TypeAt({0, 0}) == Gold_01);
  Restarts();
  GoesToBoard(*this);
  // The record has been through loading, playing and loading again. Were it dropped or blanked on
  // the way, a version that knows the type could no longer bring the item back.
  CHECK(RecordAt({1, 0}).ItemType != None);
}

TEST_CASE_FIXTURE(Player, "board items: a toolbox unpacks its neighbours, is tapped empty, and fills again") {
  Begins({.ordersUpTo = 1060, .diamonds = 50, .energy = 50, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_03});
            Puts(save, {3, 4}, huayuan_gongjuxiang_03);
            // Next to the box at {3, 4}, {3, 5} shares a side with it and {4, 5} touches it only
            // at a corner. So the merge into the box unpacks the first and leaves the second
            // packed, and even the first stays locked.
            for (const Coord cell : {Coord{3, 5}, {4, 5}}) {
              MergeItemLocal& packed = Puts(save, cell, bolirongqi_02);
              packed.Visibility = ItemVisibility::HiddenWithVisibleInside;
              packed.Lock = true;
            }
          }});
  GoesToBoard(*this);
  constexpr Coord box{3, 4};
  Drags(At({0, 0}), At(box));
  Waits(0.6f);
  CHECK(RecordAt({3, 5}).Visibility == ItemVisibility::Visible);
  CHECK(RecordAt({3, 5}).Lock);
  CHECK(RecordAt({4, 5}).Visibility != ItemVisibility::Visible);
  // Goes through RecordAt on every call instead of keeping a reference, because the restarts below
  // replace the board and its records.
  const auto charges = [box] { return RecordAt(box).ReachingItemProduct->ProductAmount.Get(); };
  CHECK(charges() == 25);

  const int energy = TheSave().GetEnergy();
  // The cells are listed in the order in which the products land around the box. Each is seen
  // empty before its tap and filled after it, so three taps take the charges from 25 to 22 and
  // cost three energy.
  for (const Coord cell : {Coord{2, 4}, {2, 3}, {3, 3}}) {
    CHECK(TypeAt(cell) == None);
    Taps(At(box));
    CHECK(TypeAt(cell) != None);
  }
  CHECK(charges() == 22);
  CHECK(TheSave().GetEnergy() == energy - 3);

  // Foretold from the seed in the record before the restart. The product that comes afterwards has
  // to match, so starting the game again can't be used to draw another one.
  const ItemType next = ProductCalculator::RandomSelectProduct(
      *DataItem::GetData(huayuan_gongjuxiang_04)->ReachingProduct, RecordAt(box).RandomSeed());
  Restarts();
  GoesToBoard(*this);
  // With one charge left, the two taps yield a single item. That makes four energy spent in total,
  // and the further tap on the empty box must not add a fifth.
  RecordAt(box).ReachingItemProduct->ProductAmount.Set(1);
  Taps(At(box));
  Taps(At(box));
  CHECK(TypeAt({4, 3}) == next);
  CHECK(charges() == 0);
  Taps(At(box));
  CHECK(TheSave().GetEnergy() == energy - 4);
  Sees(Named("Buttons/SpeedUp"));
  Looks("charging");
  // Starts the recharge from zero, so that after the 30 seconds below the time still to wait, and
  // with it the price, is known: 50 diamonds become 49.
  RecordAt(box).ReachingItemProduct->CumulativeTime = 0;
  LetsPass(TimeSpan::Seconds(30));
  Taps(Named("Buttons/SpeedUp"));
  CHECK(TheSave().GetJewel() == 49);  // a short wait costs the least
  CHECK(charges() == 25);

  // Empties the box a second time. Now it has to fill while the game is closed, where no frame
  // counts the time and only the three minutes away can.
  RecordAt(box).ReachingItemProduct->ProductAmount.Set(1);
  Taps(At(box));
  CHECK(charges() == 0);
  Restarts(TimeSpan::Minutes(3));
  GoesToBoard(*this);
  CHECK(charges() == 25);
}

TEST_CASE_FIXTURE(Player, "board items: the last of a chain, which no merge could untie, lies free") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_01, huayuan_gongju_01});
            // Visible but locked. The drag to {4, 4} works without any merge, so the lock must
            // have gone by the time the board is open.
            Puts(save, {3, 4}, huayuan_shoutao_03).Lock = true;
            // Packed and locked below {1, 0}. The merge of the two gongju there unpacks it, and it
            // can then be dragged at once, unlike the bolirongqi_02 of the toolbox test, which
            // keeps its lock.
            MergeItemLocal& packed = Puts(save, {1, 1}, huayuan_shoutao_03);
            packed.Visibility = ItemVisibility::HiddenWithVisibleInside;
            packed.Lock = true;
          }});
  GoesToBoard(*this);
  Drags(At({3, 4}), At({4, 4}));
  CHECK(TypeAt({4, 4}) == huayuan_shoutao_03);
  Drags(At({0, 0}), At({1, 0}));
  Waits(0.6f);
  Drags(At({1, 1}), At({2, 4}));
  CHECK(TypeAt({2, 4}) == huayuan_shoutao_03);
}

TEST_CASE_FIXTURE(Player, "board items: which of them can be dropped on which") {
  Begins({.ordersUpTo = 1130, .save = [](UserData& save) {
            LayOut(save, {hua_03, hua_03, hua_04, Gold_06, Gold_06, qipao_liuxingyinyue_01});
            Puts(save, {0, 1}, hua_03).Lock = true;
            Puts(save, {1, 1}, hua_03).Visibility = ItemVisibility::HiddenWithVisibleInside;
            Puts(save, {2, 1}, hua_03).InsideBubble = true;
            Puts(save, {0, 8}, hua_03);
            save.MainBoardForceExpand.Set(1);  // for a while
          }});
  GoesToBoard(*this);
  // Leaves the rows 0 to 7 in play. The hua_03 at {0, 8} then lies outside, and the last case
  // expects no merge with it although the two are of a kind.
  TheBoard().MergeBoardAreaLockController->SetRow(8);
  const struct {
    Coord from, to;
    bool isPossible;
  } cases[] = {
      {{0, 0}, {1, 0}, true},   // two of a kind
      {{0, 0}, {2, 0}, false},  // another step
      {{3, 0}, {4, 0}, false},  // the last step
      {{0, 0}, {0, 1}, true},   // what is tied down is freed so
      {{0, 0}, {1, 1}, false},  // packed
      {{0, 0}, {2, 1}, false},  // in a bubble
      {{5, 0}, {2, 1}, true},   // which a popper opens
      {{5, 0}, {0, 0}, false}, {{0, 0}, {0, 8}, false},
  };
  // The question is put to the controller with the contents of two cells, without a drag. Nothing
  // on the board changes by it, so no case depends on the one before.
  const auto item = [](Coord cell) -> ItemContent& {
    return *TheBoard().ItemContentManager->Get(RecordAt(cell));
  };
  for (const auto& [from, to, isPossible] : cases) {
    CAPTURE(Format("{} {} on {} {}", from.x, from.y, to.x, to.y));
    CHECK(TheBoard().MergeController->PossibleMerge(item(from), item(to)) == isPossible);
  }
}

TEST_CASE_FIXTURE(Player, "board items: on a full board a tap costs nothing, and new items wait their turn") {
  Begins({.ordersUpTo = 1130, .save = [](UserData& save) {
            // Fills the rows up to BoardRowMax, the ninth included, so that no cell is free
            // whatever rows are open. The two flowers then replace two of the boxes.
            for (int x = 0; x < Define::BoardCol; ++x) {
              for (int y = 0; y < Define::BoardRowMax; ++y) Puts(save, {x, y}, huayuan_gongjuxiang_10);
            }
            Puts(save, {1, 1}, hua_03);
            Puts(save, {2, 2}, hua_03);
            MergeBoardLocal& board = **save.DictBoardLocals.Find(MergeBoardIdent::Main);
            for (const ItemType type : {Gold_02, Paint_01})
              board.InsertStack(MergeItemLocalFactory::CreateDefault(type));
          }});
  GoesToBoard(*this);
  const auto& board = TheBoard();
  const int energy = TheSave().GetEnergy();
  // The merge empties {1, 1}, but the caterpillar takes that cell at once. The board is thus as
  // full as before, which the taps below rely on.
  Drags(At({1, 1}), At({2, 2}));
  Waits(0.7f);
  CHECK(TypeAt({2, 2}) == hua_04);
  CHECK(TypeAt({1, 1}) == hudie_01);  // flowers bring caterpillars
  for (int taps = 0; taps < 2; ++taps) Taps(At({4, 4}));
  Sees("The board is full.");
  CHECK(TheSave().GetEnergy() == energy);

  const Named stack{"Stack/StackButton"};
  // Makes room for exactly one item. Gold_02, put on the stack first, comes out into it, and the
  // second press finds no cell and must leave Paint_01 on the stack.
  board.ItemContentManager->Remove(Coord{1, 1});
  Taps(stack);
  Waits(0.7f);
  CHECK(TypeAt({1, 1}) == Gold_02);
  Taps(stack);
  Waits(1.5f);
  Looks("no_room");
  CHECK(board.Data->Stack.Size() == 1);
  PressesBack();
}

TEST_CASE_FIXTURE(Player, "board items: who has no room is led only to what is open to him") {
  // A null text means that the case expects no words, just the picture taken below.
  struct Case {
    int level, ordersUpTo;
    const char* sees;
  };
  // doctest runs the body once for each SUBCASE, so one of the three branches fills this in before
  // Begins reads it.
  Case led;
  SUBCASE("a beginner is told") { led = {1, 1040, "The board is full."}; }
  SUBCASE("then he has a bag") { led = {1, 1130, nullptr}; }
  SUBCASE("then a ninth row is for sale") { led = {3, 1130, "Row 9"}; }
  Begins({.level = led.level, .ordersUpTo = led.ordersUpTo, .save = [](UserData& save) {
            for (int x = 0; x < Define::BoardCol; ++x) {
              // Leaves out the ninth row, which isn't open here: one of the cases is about
              // offering it for sale. The eight rows below it are enough to have no room.
              for (int y = 0; y < Define::BoardRowMax - 1; ++y) Puts(save, {x, y}, huayuan_gongjuxiang_10);
            }
            (*save.DictBoardLocals.Find(MergeBoardIdent::Main))
                ->InsertStack(MergeItemLocalFactory::CreateDefault(Gold_02));
          }});
  GoesToBoard(*this);
  Taps(Named("Stack/StackButton"));
  if (led.sees) Sees(led.sees);
  Waits(1);
  Looks("no_room");
  // Only the offer of the row, at level 3, opens a window. The beginner and the owner of a bag are
  // led without one, and in all three cases the item stays on the stack.
  CHECK(bool(Ostrel::TheWindows().CurrentWindow()) == (led.level == 3));
  CHECK(TheBoard().Data->Stack.Size() == 1);
}

// Lets the merge of these two bring a bubble.
void WillBubble(Coord from, Coord to) {
  // The draw is made for the item that the merge will give, not for the two that go into it.
  const ItemType next = DataItem::GetDataMergeItem(TypeAt(to))->ItemType();
  // The seed comes from both records, so moving the creation time of one by a second gives another
  // draw. The loop goes on until a draw brings a bubble, and the real merge then repeats that draw
  // with the same records.
  while (!BubbleCalculator::SpawnBubble(
      next, MergeItemLocalAssistant::RandomSeedMerge(RecordAt(from), RecordAt(to))))
    RecordAt(from).CreateTime = RecordAt(from).CreateTime + TimeSpan::Seconds(1);
}

TEST_CASE_FIXTURE(Player, "board items: a bubble is bought, popped or lost") {
  Begins({.level = 3, .ordersUpTo = 1130, .diamonds = 50, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_04, huayuan_gongju_04, qipao_liuxingyinyue_01});
          }});
  GoesToBoard(*this);
  // Gives the cell of the first item in a bubble, or Coord::Invalid if there is none, so one call
  // serves both to find a bubble and to see that it has gone.
  const auto bubble = [] {
    for (const auto& item : TheBoard().ItemContentManager->ItemContents()) {
      if (item->ItemLocal->InsideBubble) return *item->Cell();
    }
    return Coord::Invalid;
  };
  const auto merges = [&](Coord from, Coord to) {
    WillBubble(from, to);
    Drags(At(from), At(to));
    Waits(1);
    // Stops the test here, because the steps that follow would tap and drag at an invalid cell.
    REQUIRE(bubble() != Coord::Invalid);
    return bubble();
  };

  Coord cell = merges({0, 0}, {1, 0});
  Taps(At(cell));
  Waits(0.5f);
  Looks("bubble");
  // Despite its name this button takes diamonds here: 50 less 9 leaves 41.
  Taps(Named("Buttons/Free"));
  Waits(0.5f);
  CHECK(TheSave().GetJewel() == 41);
  CHECK(bubble() == Coord::Invalid);
  CHECK(TypeAt(cell) == huayuan_gongju_05);

  // The bought huayuan_gongju_05 is merged with the one that the first merge left at {1, 0}. That
  // gives huayuan_gongju_06 there and a bubble with another one, which the popper from {2, 0}
  // opens. The third merge uses these two in the same way.
  cell = merges(cell, {1, 0});
  Drags(At({2, 0}), At(cell));
  Waits(0.7f);
  CHECK(bubble() == Coord::Invalid);
  CHECK(TypeAt(cell) == huayuan_gongju_06);

  cell = merges(cell, {1, 0});
  LetsPass(TimeSpan::Seconds(61));
  CHECK(TypeAt(cell) == XP_01);
}

TEST_CASE_FIXTURE(Player, "board items: a bubble doesn't burst while the film for it runs") {
  Begins({.ordersUpTo = 1130, .save = [](UserData& save) {
            save.FirstAccessDate = DateTime::Now().AddDays(-7);
            LayOut(save, {huayuan_gongju_05});
            ItemLocalInfo bubble = ItemLocalInfo::CreateDefault();
            bubble.Type = huayuan_gongju_05;
            bubble.Bubble = bubble.SpeedAd = true;
            // Created five minutes ahead of the clock, so the bubble can't run out before the film
            // starts. The six minutes passed below then carry the clock a minute beyond that
            // moment while the film runs.
            bubble.CreateTime = bubble.CreateTime + TimeSpan::Minutes(5);
            (*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems[0][0] =
                MergeItemLocalFactory::Create(bubble);
          }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Taps(Named("Buttons/Film"));
  LetsPass(TimeSpan::Minutes(6));
  WaitsUntil("the film has freed the item", [] { return !RecordAt({0, 0}).InsideBubble; }, 20);
  CHECK(TypeAt({0, 0}) == huayuan_gongju_05);
}

TEST_CASE_FIXTURE(Player, "board items: a booster doubles the time beside it, and a second chest must wait") {
  Begins({.ordersUpTo = 1180, .diamonds = 50, .save = [](UserData& save) {
            LayOut(save,
                   {mofa_dingshiqi_01, huayuan_gongjuxiang_08, zongsede_xiongbu_01, zongsede_xiongbu_01});
          }});
  GoesToBoard(*this);
  // This reference may be kept, as the board isn't left or loaded again in this test.
  auto& generator = *RecordAt({1, 0}).ReachingItemProduct;
  generator.ProductAmount.Set(0);
  Taps(At({0, 0}));
  Taps(At({0, 0}));
  Waits(1);
  Looks("booster");
  const float before = generator.CumulativeTime;
  LetsPass(TimeSpan::Seconds(30));
  // Thirty seconds at double speed make 60. The two seconds of slack allow for frames that fall on
  // the edges.
  CHECK(generator.CumulativeTime - before > 58);
  LetsPass(TimeSpan::Minutes(2));
  Waits(0.5f);
  CHECK(TypeAt({0, 0}) == None);

  Taps(At({2, 0}));
  Taps(Named("Buttons/Open"));
  // While the first chest is opening, the second offers no Open button. Paying 10 diamonds
  // finishes the first, and then the button is there.
  Taps(At({3, 0}));
  Waits(0.5f);
  CHECK_FALSE(CanSee(Named("Buttons/Open")));
  Looks("second_chest");
  Taps(At({2, 0}));
  Taps(Named("Buttons/OpenNow"));
  CHECK(TheSave().GetJewel() == 40);
  Taps(At({3, 0}));
  Sees(Named("Buttons/Open"));
}

TEST_CASE_FIXTURE(Player, "board items: what a summer has left is worth coins until the next one") {
  Begins({.ordersUpTo = 1200, .save = [](UserData& save) {
            LayOut(save, {xiatian_22_jingyanzhi_04, wanshengjie_jingyanzhi_04});
          }});
  GoesToBoard(*this);
  Waits(1);
  CHECK(TypeAt({1, 0}) == Gold_04);  // other seasons take theirs with them
  Taps(At({0, 0}));
  Sees("Tap it for coins, or keep it for next year.");
  Looks("shell");
  const int coins = TheSave().GetGold();
  // The first tap just brought the hint and left the item in place. This one cashes it in, for as
  // much as a Gold_04 gives.
  Taps(At({0, 0}));
  CHECK(TypeAt({0, 0}) == None);
  CHECK(TheSave().GetGold() == coins + DataItem::GetData(Gold_04)->ItemTap->Gold);
}

TEST_CASE_FIXTURE(Player,
                  "board items: the device announces what gets ready, in time, if it is still there") {
  Begins({.ordersUpTo = 1190,
          .save = [](UserData& save) { LayOut(save, {zongsede_xiongbu_01, lihelaizi_kaifa_01}); }});
  GoesToBoard(*this);
  // Zero stands for no announcement and also for more than one, so a time comes back only if the
  // gift box is announced alone.
  const auto gift = [] {
    const auto& recorded = TheSave().Notification->itemNotifications;
    return recorded.Size() == 1 ? recorded.begin()->second->showTime : 0;
  };
  const std::int64_t time = gift();
  CHECK(DateTime::FromNumber(time) > DateTime::Now());
  Restarts(TimeSpan::Minutes(1));
  GoesToBoard(*this);
  // The moment itself is kept, not the time left, so a minute away must not push it back.
  CHECK(gift() == time);
  LetsPass(TimeSpan::Minutes(3));
  CHECK(gift() == 0);

  const auto isChestAnnounced = [] {
    return TheSave().Notification->notifications.Contains(static_cast<int>(LocalPushType::Chest));
  };
  Taps(At({0, 0}));
  Taps(Named("Buttons/Open"));
  CHECK(isChestAnnounced());
  Taps("Sell");
  Taps(Named("Panel/Yes"));
  CHECK(TypeAt({0, 0}) == None);
  CHECK_FALSE(isChestAnnounced());
  // Selling the opening chest withdrew its announcement. Taking the sale back has to restore the
  // announcement along with the chest, or it would open unannounced.
  Taps("Undo");
  CHECK(isChestAnnounced());
}

}  // namespace
}  // namespace Journeys
