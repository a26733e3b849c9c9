/*
 * Tests the flower orders and a new garden against small tables and a clock that the tests move.
 * The tables hold one order row and the three level rows that the board reads, and expected
 * numbers follow from them.
 */
#include "savedata/tables/rows/garden.h"
#include "merge/board/board_messages.h"
#include "platform/data/json.h"
#include "platform/stream/broker.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;

struct GardenWorld : SaveWorld {
  // The order row leaves out its rewards, so they come out as 0 and no seed is drawn.
  GivenTables tables{R"({
    "FlowerBoardQuest": {"1": {"Id": 1, "NeedItem": "Gold_01", "NeedItemCount": [10, 20], "Cooltime": [5, 5]}},
    "FlowerBoardLevel": {"2ndLevel": {"Var_0": 2}, "MaxAds": {"Var_0": 3, "Var_1": 1},
                         "AdsCooltime": {"Var_0": 24, "Var_1": 2}}})"};
  Ptr<FlowerBoardQuestLocal> board = New<FlowerBoardQuestLocal>();
};

TEST_CASE_FIXTURE(GardenWorld, "an order asks for as much as was drawn for it") {
  const auto order = New<DataFlowerBoard>(1);
  order->Rate = 0.25f;
  CHECK(order->NeedItemCount() == 12);  // halves go to the even neighbour
  order->Rate = 0.75f;
  CHECK(order->NeedItemCount() == 18);
  CHECK(order->RewardXP() == 0);
}

TEST_CASE_FIXTURE(GardenWorld, "the board of orders") {
  board->SetOpenedQuest(4, 1, 0);
  // The second order for slot 4 replaces the first, so the count stays at 1.
  board->SetOpenedQuest(4, 1, 0);
  CHECK(board->Opened.Count() == 1);
  board->CompleteQuest(4);
  // Compared with the order itself, as its Rate is random and the amount may be anything from 10
  // to 20.
  CHECK(board->SendCount.Get() == board->Opened[4]->NeedItemCount());

  board->Opened[4]->SetAdsType(true);
  // Slot 0 lies in group 0, which has no ad order, so the answer is the total of the whole board.
  CHECK(board->GetCurrentAdsQuests(0) == 1);
  CHECK(board->GetCurrentAdsQuests(5) == 100);  // its group has its share

  board->SetOpenType(1);
  // Type 1 returns before anything is reset or counted.
  CHECK(board->PlayCount == 0);
  int told = 0;
  Receive<FlowerBoardUpdate>().Subscribe(*board, [&] { ++told; });
  board->SetOpenType(0);
  CHECK(board->PlayCount == 1);
  CHECK(board->Level.Get() == 2);
  CHECK(told == 1);
}

TEST_CASE_FIXTURE(GardenWorld, "an order stays until its flowers are given and its rest has passed") {
  board->SetOpenedQuest(4, 1, 0);
  const auto renewed = [&] {
    // Goes through JSON each time, so the answer rests on what is saved alone.
    board = FromJson<Ptr<FlowerBoardQuestLocal>>(ToJson(*board));
    REQUIRE(board->Opened.Count() == 1);
    return board->Opened[4]->IsOver();
  };
  clock.Move(TimeSpan::Days(9));
  // Nine days do not matter to an order that is not complete.
  CHECK_FALSE(renewed());
  board->CompleteQuest(4);
  CHECK_FALSE(renewed());
  clock.Move(TimeSpan::Minutes(4));
  // One of the 5 minutes of rest is still left.
  CHECK_FALSE(renewed());
  // Now 31 minutes are left, more than the 5 that a rest can last.
  clock.Move(TimeSpan::Minutes(-30));  // it was ahead
  CHECK(renewed());
  // The moves add up to 5 minutes since completion, so nothing is left.
  clock.Move(TimeSpan::Minutes(31));
  CHECK(renewed());
}

TEST_CASE_FIXTURE(GardenWorld, "an order goes when the game no longer has it, or the seeds that it pays") {
  CHECK(New<DataFlowerBoard>(7)->IsOver());
  const auto order = New<DataFlowerBoard>(1);
  CHECK_FALSE(order->IsOver());
  // The order was made while its row paid no seeds, so its RewardItemType is still None, which has
  // no item data.
  order->GetData()->RewardSeed = {1};
  CHECK(order->IsOver());
}

TEST_CASE_FIXTURE(GardenWorld, "ads for orders: so many in a period") {
  for (int i = 0; i < 2; ++i) {
    CHECK(board->CanSeeAds());
    board->AddAdsCount();
  }
  CHECK_FALSE(board->CanSeeAds());
  // Exactly 24 hours is enough, as the limit itself counts as over.
  clock.Move(TimeSpan::Hours(24));
  CHECK(board->CanSeeAds());
  board->AddAdsCount();
  CHECK(board->AdsSeenCount == 1);
}

TEST_CASE_FIXTURE(GardenWorld, "a new garden has one open factory") {
  const auto garden = FromJson<Ptr<FlowerGardenLocal>>("{}");
  CHECK(garden->GetOpenedFactoryCount() == 1);
  CHECK(garden->Factories.size() == 3);
  CHECK(garden->Inventory->Slots.size() == 24);
}

}  // namespace
}  // namespace Vestra
