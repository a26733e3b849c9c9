#include <doctest/doctest.h>

#include "city/offer_windows/billing_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/store.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/board/board_cells.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_hand.h"
#include "platform/data/json.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/shop/data_shop.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;
using enum ItemType;

struct Florist : Player {
  static FlowerGardenInventoryController& Store() { return *FlowerGardenInventoryController::Instance; }

  void Comes(bool joinsPasses = false) {
    Begins({.ordersUpTo = 1060,
            .diamonds = 100,
            .save = [](UserData& save) { save.Quest->Completed.Add(36590); },
            .joinsPasses = joinsPasses});
  }
  void GoesToFlowers() {
    GoesToBoard(*this);
    Taps(Named("Main/FlowerGarden"));
    Sees(Named("FlowerOrders"));
    Waits(1);
  }
  // The first card asks for some flowers, and he has them.
  static void IsAskedFor(int count) {
    constexpr int threeToFive = 3;
    TheSave().FlowerBoardQuestLocal->SetOpenedQuest(0, threeToFive, 0);
    TheSave().FlowerBoardQuestLocal->Opened[0]->Rate = (count - 3) / 2.0f;
    for (int i = 0; i < count; ++i) Store().AddItem(hua_anshu_03);
  }
};

TEST_CASE_FIXTURE(Florist, "flower garden: a factory is unlocked, works, and gives seeds") {
  Comes();
  GoesToFlowers();
  Looks("board");
  Taps(Named("Factory1/Locked/Open"));
  CHECK(TheSave().GetJewel() == 20);
  Drags(At({2, 2}), At({3, 2}));
  Drags(At({2, 3}), At({3, 3}));
  Taps(Named("Factory0/Quest/Give"));
  CHECK(TypeAt({3, 2}) == None);
  Waits(2);
  Looks("working");

  Restarts(TimeSpan::Hours(1));
  GoesToFlowers();
  const auto bags = [] {
    return ItemDataUtils::GetTotalItemCount(hua_shenmidai_01) +
           ItemDataUtils::GetTotalItemCount(hua_shenmidai_02) +
           ItemDataUtils::GetTotalItemCount(hua_shenmidai_03);
  };
  const int before = bags();
  Looks("done");
  Taps(Named("Factory0/Work/Take"));
  CHECK(bags() == before + 1);
}

TEST_CASE_FIXTURE(Florist, "flower garden: grown flowers are stored, and stacks are joined") {
  Comes();
  GoesToFlowers();
  for (int i = 0; i < 15; ++i) Store().AddItem(hua_anshu_03);
  Store().RemoveItem(0, 3);
  TheBoard().ItemContentManager->CreateReplace(hua_anshu_03, {1, 3});
  Waits(1);
  Drags(At({2, 4}), Named("FlowerStore"));
  Waits(1);
  Sees("Only what is fully grown can be stored.");
  CHECK(TypeAt({2, 4}) == hua_anshu_01);
  Drags(At({1, 3}), Named("FlowerStore"));
  CHECK(Store().GetCount(hua_anshu_03) == 13);

  Taps(Named("FlowerStore"));
  Drags(Named("Slot0/Stack"), Named("Slot1/Stack"));
  CHECK(Store().GetSlot(0)->second == 3);
  CHECK(Store().GetSlot(1)->second == 10);
  Waits(1);
  Drags(Named("Slot0/Stack"), Named("Slots/Slot6"));
  Waits(1);
  Taps(Named("Slot6/Stack"));
  CHECK(Store().GetSlot(6)->second == 2);
  CHECK(ItemDataUtils::GetBoardItemCount(hua_anshu_03) == 1);
  Waits(1);
  Looks("store");

  Store().RemoveItem(1, 5);
  Drags(Named("Slot6/Stack"), Named("Slot1/Stack"));
  Looks("joined");
  CHECK_FALSE(Store().GetSlot(6));
  CHECK(Store().GetSlot(1)->second == 7);
  Waits(1);
  SeesNo(Named("Slot6/Stack"));

  while (const auto cell = TheBoard().SlotManager->GetEmptyAnyRandom())
    TheBoard().ItemContentManager->CreateReplace(hua_anshu_01, *cell);
  Taps(Named("Slot1/Stack"));
  Sees("The board is full. Merge or sell something first.");
  CHECK(Store().GetSlot(1)->second == 7);
}

TEST_CASE_FIXTURE(Florist, "flower garden: the orders wait for the player, and the rest of a slot goes on") {
  Comes();
  const auto orders = [] { return ToJson(TheSave().FlowerBoardQuestLocal->Opened); };
  GoesToFlowers();
  IsAskedFor(3);
  const ItemType seed = TheSave().FlowerBoardQuestLocal->Opened[0]->RewardItemType;
  const int seeds = ItemDataUtils::GetTotalItemCount(seed);
  Taps(Named("FlowerOrders"));
  Taps(Named("Card0/Order/Give"));
  Waits(3);
  CHECK(ItemDataUtils::GetTotalItemCount(seed) == seeds + 1);
  const std::string before = orders();

  Restarts(TimeSpan::Minutes(10));
  GoesToFlowers();
  Taps(Named("FlowerOrders"));
  Sees(Named("Card0/Rest/Time"));
  CHECK(orders() == before);
  Looks("still resting");

  Restarts(TimeSpan::Hours(1));
  GoesToFlowers();
  Taps(Named("FlowerOrders"));
  Sees(Named("Card0/Order"));
  Looks("the next one");
}

TEST_CASE_FIXTURE(Florist,
                  "flower garden: orders fill the bar of gifts until Wednesday, and the pass from Friday") {
  Comes(true);
  TheSave().Quest->Completed.Add(1210);
  GoesToGarden(*this);
  Taps(LooksAt(*this, "FlowerGarden/Board"));
  Sees("Orders for flowers");
  Presses(Named("Gifts/Help"));
  Waits(1);
  Looks("from the garden");
  LetsGo();
  Taps("To the flowers");
  Sees(Named("FlowerOrders"));
  Waits(1);
  IsAskedFor(5);
  TheSave().FlowerBoardQuestLocal->SendCount.Set(2);
  const int coins = TheSave().GetGold() + TheSave().FlowerBoardQuestLocal->Opened[0]->RewardCoin();
  Taps(Named("FlowerOrders"));
  Sees("2 / 5");
  Waits(1);
  Looks("orders");
  Taps(Named("Card0/Order/Coins"));
  Sees("Experience");
  Looks("the rest of a reward");
  Taps(Named("Card0/Order/Give"));
  Sees("2 / 8");
  CHECK(TheSave().GetGold() == coins + 200);
  CHECK(Store().GetCount(hua_anshu_03) == 0);
  const int diamonds = TheSave().GetJewel();
  Taps(Named("Card1/Order/Coins"));
  Taps("Swap");
  SeesNo("Swap");
  CHECK(TheSave().GetJewel() < diamonds);
  Taps(Named("Card0/Rest/Other"));
  Sees(Named("Card0/Order"), 20);
  LetsPass(TimeSpan::Days(1));
  Sees("The gifts are resting");

  Restarts(TimeSpan::Days(1));
  Sees("Grandmother had a magnolia");
  HearsItOut(*this);
  GoesToBoard(*this);
  Taps(Named("QuestButton"));
  Sees("Botanical pass");
  Taps("Play");
  Sees(Named("FlowerOrders"));
  Waits(1);
  Looks("leaf");
  IsAskedFor(4);
  Taps(Named("FlowerOrders"));
  Taps(Named("Card0/Order/Give"));
  Sees("12 / 20");
  CHECK(TheSave().FlowerBoardQuestLocal->SendCount.Get() == 0);
  Waits(2);
  Presses(Named("Week/Saturday"));
  Sees("Fri, Sat, Sun");
  Waits(1);
  Looks("pass");
  LetsGo();
  SeesNo("Fri, Sat, Sun");
}

TEST_CASE_FIXTURE(Florist, "flower garden: an order of Wednesday's last moment still brings its gift") {
  Comes();
  GoesToFlowers();
  const DateTime thursday = DateTime::Now().Date().AddDays(1);
  LetsPass(thursday - DateTime::Now() - TimeSpan::Seconds(20));
  IsAskedFor(5);
  TheSave().FlowerBoardQuestLocal->SendCount.Set(2);
  const int coins = TheSave().GetGold() + TheSave().FlowerBoardQuestLocal->Opened[0]->RewardCoin();
  Taps(Named("FlowerOrders"));
  Sees("2 / 5");
  WaitsUntil(
      "it is nearly midnight", [&] { return thursday - DateTime::Now() < TimeSpan::Seconds(0.5); }, 30);
  TapsAtOnce(Named("Card0/Order/Give"));
  Sees("The gifts are resting");
  CHECK(TheSave().GetGold() == coins + 200);
}

TEST_CASE_FIXTURE(Florist, "flower garden: the guide points at the first factory, and explains the store") {
  Comes();
  using enum TutorialStep;
  for (const auto step :
       {FlowerGarden_FirstMissionGame, FlowerGarden_FactoryFirstQuestReady, FlowerGarden_FactoryFirstWork,
        FlowerGarden_SpawnMaxFlower, FlowerGarden_FirstInventory})
    TheSave().Tutorial->GetStep(step).Set(false);
  Restarts();
  GoesToFlowers();
  Looks("welcome");
  Restarts();
  GoesToFlowers();
  Taps("OK");  // he has not read it yet
  SeesNo("OK");
  Waits(1);
  Drags(At({2, 2}), At({3, 2}));
  Drags(At({2, 3}), At({3, 3}));
  WaitsUntil("the hand points", GuideHandClick::IsShow);
  Taps(Named("Factory0/Quest/Give"));
  CHECK_FALSE(GuideHandClick::IsShow());

  TheBoard().ItemContentManager->CreateReplace(hua_anshu_03, {1, 3});
  Sees("What a flower!");
  Waits(2);
  Taps("OK");
  Sees("Store it, and deliver");
  Waits(2);
  Taps("OK");
  SeesNo("Store it, and deliver");
  Drags(At({1, 3}), Named("FlowerStore"));
  Sees("All your flowers are kept here");
}

TEST_CASE_FIXTURE(Florist, "flower garden: a pack that comes late goes to its own board") {
  Comes();
  GoesToBoard(*this);
  const auto waiting = [](MergeBoardIdent board) {
    const auto* const found = TheSave().DictBoardLocals.Find(board);
    return found ? (*found)->Stack.Size() : 0;
  };
  const std::size_t before = waiting(MergeBoardIdent::Main);
  WillPayAfter(*this, 9);
  Ostrel::BillingController::Instance->InitiatePurchase(DataShop::EntryOf("GardenerPack_0").InAppKey, 0,
                                                        false);
  TapsAtOnce(Named("Main/FlowerGarden"));
  Waits(2.5f);
  TapsAtOnce(Named("Shop/MergeShopButton"));
  WaitsUntil("it has come", [&] { return waiting(MergeBoardIdent::Main) > before; }, 20);
  CHECK(waiting(MergeBoardIdent::FlowerGarden) == 0);
}

}  // namespace
}  // namespace Journeys
