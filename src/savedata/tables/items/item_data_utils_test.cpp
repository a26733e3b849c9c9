/*
 * Checks counting, taking and the collection book on a save with a main board, a bag and the
 * flower inventory. The fixture sets up the save and makes the controllers, since the tested
 * functions reach both through their static Instance. The cases then lay out items, often with
 * flags that should keep them from being used, and compare the sums.
 */
#include "savedata/tables/items/item_data_utils.h"

#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_collection_controller.h"
#include "platform/container/container.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {

using namespace platform;
using namespace ItemDataUtils;

namespace {

constexpr auto coin = ItemType::Gold_01, coins = ItemType::Gold_02, lily = ItemType::hua_baihe_01;

struct WithSave : SaveWorld {
  GivenTables tables{R"({
    "Item": {
      "31": {"Type": "Gold", "Level": 1, "Name": "Gold_01"}, "32": {"Type": "Gold", "Level": 2, "Name": "Gold_02"},
      "33001": {"Type": "hua_baihe", "Level": 1, "Name": "hua_baihe_01", "EventKey": "Flower"}
    },
    "ItemCategory": {"Gold": {"Key": "Gold", "BookTagType": 1}, "hua_baihe": {"Key": "hua_baihe"}}
  })"};
  Ptr<UserData> save = New<UserData>();
  Ptr<MergeBoardLocal> board = New<MergeBoardLocal>(MergeBoardIdent::Main, 7, 9);
  Ptr<Container> container = New<Container>();
  Ptr<FlowerGardenInventoryController> flowers;
  Ptr<ItemCollectionController> book;

  WithSave() {
    // The save must be in place before the controllers are made and before any count is asked for.
    UserData::Instance = save;
    save->DictBoardLocals.Set(MergeBoardIdent::Main, Record(board));
    container->Give(*save);
    flowers = container->Make<FlowerGardenInventoryController>();
    book = container->Make<ItemCollectionController>();
  }

  // Takes the column first, then the row. The reference lets a test set flags on the item that now
  // lies on the board.
  MergeItemLocal& Put(int column, int row, ItemType type) {
    return *(board->BoardItems[column][row] = MergeItemLocalFactory::CreateDefault(type));
  }
  void Store(ItemType type) { save->Inventory.Add(MergeItemLocalFactory::CreateDefault(type)); }
};

}  // namespace

TEST_CASE_FIXTURE(WithSave, "items are counted wherever they lie") {
  Put(0, 0, coin);
  Put(1, 0, coin).Lock = true;
  Put(2, 0, coin).InsideBubble = true;
  Put(3, 0, coin).PossibleBoard = false;
  Put(4, 0, coins);
  Store(coin);
  board->InsertStack(MergeItemLocalFactory::CreateDefault(coin));
  // Only the first coin counts: the others are locked, in a bubble or in a row that can't be used
  // yet.
  CHECK(GetBoardItemCount(coin) == 1);
  // One on the board and one in the bag; the stack adds the third only to the total below.
  CHECK(GetTotalUsableItemCount(coin) == 2);
  CHECK(GetTotalItemCount(coin) == 3);
  CHECK(GetBoardItemPoint(ItemCategory::Gold) == 4);  // also the one in a row that can't be used yet
  // The board gives 1 + 1 + 2, as the item of level 2 is worth two. The bag and the stack add 1
  // each.
  CHECK(GetTotalItemPoint(ItemCategory::Gold) == 6);
}

TEST_CASE_FIXTURE(WithSave,
                  "items are taken from the board, then from the bag, and success is told only then") {
  int told = 0;
  Receive<ItemRemove>().Subscribe(*save, [&] { ++told; });
  Put(5, 0, coin);
  Put(0, 1, coin);
  Put(6, 1, coin).Lock = true;
  Store(coins);
  Store(coin);
  Store(coin);
  // Takes the coin in column 5 of row 0, although the other free coin is further left in row 1.
  CHECK(RemoveBoardItems(coin, 1) == 0);
  CHECK_FALSE(board->BoardItems[5][0]);  // the upper row first
  // One coin comes from the board and one from the bag, because the locked coin can't be taken.
  CHECK(RemoveTotalUsableItems(coin, 2));
  CHECK(told == 2);
  // Left are one coin and the item of level 2, which is another type.
  CHECK(save->Inventory.Size() == 2);
  // Only one coin can still be had. It is taken all the same, so the bag holds one item less after
  // the failure.
  CHECK_FALSE(RemoveTotalUsableItems(coin, 3));
  CHECK(TakeErrors() ==
        std::vector<std::string>{"Item not consumed properly! Item:Gold_01 required:3 / Board "
                                 "consumption:0, Inventory consumption:1"});
  CHECK(save->Inventory.Size() == 1);
  // The locked coin stays on the board through all of this.
  CHECK(board->BoardItems[6][1]);
}

TEST_CASE_FIXTURE(WithSave, "flowers lie in stacks of their own") {
  auto& slots = save->FlowerGardenLocal->Inventory->Slots;
  // The slot number serves as the count too, so the two stacks hold 3 + 7 = 10 flowers.
  for (const int slot : {3, 7}) {
    slots[slot] = New<FlowerGardenInventorySlotLocal>();
    slots[slot]->Type = lily;
    slots[slot]->Count.Set(slot);
  }
  int changes = 0;
  flowers->ObservableChanged().Subscribe(*save, [&] { ++changes; });
  CHECK(GetInventoryItemCount(lily) == 10);
  // Three come from slot 3, which is then cleared, and the fourth from slot 7, which keeps 6.
  CHECK(RemoveTotalUsableItems(lily, 4));
  // Flowers are removed one at a time, and each removal reports a change.
  CHECK(changes == 4);
  CHECK_FALSE(slots[3]);
  CHECK(slots[7]->Count.Get() == 6);
  // Six are left and nine are wanted, so three are missing.
  CHECK(RemoveInventoryItems(lily, 9) == 3);
}

TEST_CASE_FIXTURE(WithSave, "the book counts what was found") {
  // The two coins are entered with different values: one of them counts as obtained below, but
  // both as discovered.
  save->CollectionItems[coin] = 0;
  save->CollectionItems[coins] = 2;
  save->CollectionItems[lily] = 1;
  CHECK(DataItem::GetObtainItemCount(coins) == 1);
  CHECK(DataItem::GetDiscoveredItemCount(coins) == 2);
  CHECK(DataItem::GetObtainItemCount(lily) == 0);  // its chain is not in the book
  CHECK(DataItem::GetAllDiscoveredItemCount() == 1);
  // The only chain in the book is Gold, with its two items; the lily does not add to the total.
  CHECK(DataItem::GetCurrentAllDiscoveredItemCount() == 2);
}

}  // namespace Vestra
