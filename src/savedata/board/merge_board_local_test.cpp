/*
 * Tests the records of merge items and boards: how their flags are settled, how seeds are
 * computed, how they are written and read, and which items count as free. Each case builds its
 * records directly or from JSON and then asks the public functions. The World fixture serves most
 * cases, while the check against the item tables runs in SaveWorld.
 */
#include "savedata/board/merge_board_local.h"

#include "platform/data/json.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;
using Type = ItemType;

// The cell and the caller hold the same record, so a flag set through the returned pointer also
// changes what lies on the board. The column comes first, then the row.
Ptr<MergeItemLocal> Put(MergeBoardLocal& board, int x, int y, Type type) {
  return board.BoardItems[x][y] = MergeItemLocalFactory::CreateDefault(type);
}

TEST_CASE_FIXTURE(World, "items keep their rules, however they come") {
  // It asks for no lock and for the ad, but the constructor overrules both: a hidden item is
  // locked, and outside a bubble there is no ad.
  const MergeItemLocal& hidden = *New<MergeItemLocal>(
      Type::Gold_01, DateTime(), ItemVisibility::HiddenWithVisibleInside, false, false, true);
  CHECK(hidden.Lock);
  CHECK_FALSE(hidden.IsSpeedAd);

  const auto read = [](std::string_view json) { return FromJson<Ptr<MergeItemLocal>>(json); };
  CHECK(read(R"({"Visibility": 1})")->Lock);
  // Lock is read after the rules have run, so a stored false replaces the true that Visibility 1
  // has just set. Without a stored Lock, as in the check before, the rule's value stays.
  CHECK_FALSE(read(R"({"Lock": false, "Visibility": 1})")->Lock);  // what is stored counts
  CHECK_FALSE(read(R"({"IsSpeedAd": true})")->IsSpeedAd);
  CHECK(read(R"({"IsSpeedAd": true, "InsideBubble": true})")->IsSpeedAd);
}

TEST_CASE_FIXTURE(World, "what an item yields follows from when it was made and what it has yielded") {
  const DateTime time(0x0123'4567'89AB'CDEF);
  const auto make = [&] {
    return New<MergeItemLocal>(Type::Gold_01, time, ItemVisibility::Visible, false, false, false);
  };
  const auto a = make(), b = make();
  // The upper and lower halves of the ticks are XORed: 0x01234567 with 0x89ABCDEF gives
  // 0x88888888. No feature exists yet, so no production count is mixed in.
  CHECK(a->RandomSeed() == (0x01234567 ^ static_cast<int>(0x89ABCDEF)));
  // Two items made at the same tick have equal seeds, which cancel out to 0. Once the chest has
  // yielded 5 times, only that 5 is left of the XOR.
  CHECK(MergeItemLocalAssistant::RandomSeedMerge(*a, *b) == 0);
  a->Chest = New<ChestLocal>();
  a->Chest->NumberGenerations = 5;
  CHECK(MergeItemLocalAssistant::RandomSeedMerge(*a, *b) == 5);
}

TEST_CASE_FIXTURE(World, "boards in saves") {
  SUBCASE("an item is written with all that it has") {
    const auto board = New<MergeBoardLocal>(MergeBoardIdent::Season, 2, 1);
    // The clock stands in May while the item was made in January, so the expected text shows that
    // the item's own time is written.
    clock.Set(DateTime(2024, 5, 6, 7, 8, 9, DateKind::Utc));
    board->BoardItems[1][0] = New<MergeItemLocal>(Type::Gold_02, DateTime(2024, 1, 2, 0, 0, 0, DateKind::Utc),
                                                  ItemVisibility::Visible, false, false, false);
    board->BoardItems[1][0]->Mixer = New<MixerLocal>();
    board->BoardItems[1][0]->Mixer->NeedItem.Set(Type::XP_01, 3);
    // Empty cells are written as null, but features the item lacks are left out altogether. The
    // mixer's two maps appear under their short keys, the empty one included.
    CHECK(ToJson(board->BoardItems) ==
          R"([[null],[{"ItemType":32,"InsideBubble":false,"Lock":false,"Visibility":0,)"
          R"("CreateTime":"2024-01-02T00:00:00Z","Mixer":{"1":{},"2":{"XP_01":3}},)"
          R"("PossibleBoard":true,"Stored":false,"FromStored":false,"IsSpeedAd":false}]])");
  }
  SUBCASE("a damaged grid becomes a rectangle, and the stack has no gaps") {
    // The second column comes without cells and is filled up to the 2 of the first one. In the
    // stack the null is dropped and the empty record stays, which leaves 1.
    const auto board = FromJson<Ptr<MergeBoardLocal>>(
        R"({"BoardItems": [[null, {"ItemType": 31}], []], "Stack": [null, {}]})");
    CHECK(board->BoardItems[1].size() == 2);
    CHECK(board->Stack.Size() == 1);
  }
  SUBCASE("the main board begins with what the guide shows") {
    const auto board = MergeBoardLocal::DefaultBoard();
    CHECK(board->BoardIdent == MergeBoardIdent::Main);
    CHECK(board->BoardItems.size() == Define::BoardCol);
    CHECK(board->BoardItems.front().size() == Define::BoardRowMax);
    // Only free items are listed, so these two names say nothing about locked or hidden ones in
    // the layout.
    CHECK(MergeBoardLocalExtensions::GetAllNormalItems(board) ==
          std::vector<std::string>{"huayuan_gongjuxiang_01", "huayuan_gongjuxiang_01"});
  }
  // Stands outside the subcases and so runs along with each of them. A board without a layout
  // gives a null pointer, not an empty board.
  CHECK_FALSE(MergeBoardLocal::CreateBoard(MergeBoardIdent::Editor1));
}

TEST_CASE_FIXTURE(SaveWorld, "every item of the first board is in the tables") {
  for (const auto& column : MergeBoardLocal::DefaultBoard()->BoardItems) {
    // Empty cells pass, since only a real item needs its row in the tables.
    for (const auto& item : column) CHECK((!item || DataItem::GetData(item->ItemType)));
  }
}

TEST_CASE_FIXTURE(World, "items are taken row by row, and only those that are free") {
  using namespace MergeBoardLocalExtensions;
  const auto board = New<MergeBoardLocal>(MergeBoardIdent::Main, 4, 2);
  // The first lies in row 0 and the second in row 1, though in a later and an earlier column.
  // Going column by column would take them in the other order.
  const auto first = Put(*board, 3, 0, Type::Gold_01), second = Put(*board, 0, 1, Type::Gold_01);
  Put(*board, 1, 1, Type::Gold_01);
  Put(*board, 0, 0, Type::Gold_01)->Lock = true;
  Put(*board, 1, 0, Type::Gold_01)->PossibleBoard = false;
  Put(*board, 2, 0, Type::XP_01);
  CHECK(GetNormalItemCount(board, Type::Gold_01) == 3);
  // None counts the free items of all kinds: three of gold and one of XP. The locked one and the
  // one outside the usable rows are left out.
  CHECK(GetNormalItemCount(board, Type::None) == 4);

  std::vector<Ptr<MergeItemLocal>> removed;
  CHECK(RemoveBoardNormalItem(board, std::vector{std::pair(Type::Gold_01, 2)}, &removed));
  CHECK(removed == std::vector{first, second});
  // When taking, None is no wildcard: the free items still on the board stay there and the result
  // is false.
  CHECK_FALSE(RemoveBoardNormalItem(board, std::vector{std::pair(Type::None, 3)}));
  CHECK(RemoveBoardNormalItem(board, std::vector{std::pair(Type::Gold_01, 5)}));  // as many as there are
  CHECK(GetNormalItemCount(board, Type::Gold_01) == 0);
  CHECK_FALSE(RemoveBoardNormalItem({}, std::vector{std::pair(Type::Gold_01, 1)}));
}

}  // namespace
}  // namespace Vestra
