/*
 * Follows the guide's hand through its lessons on the merge board and in the city. A case marks
 * one or more tutorial steps as undone in the save, waits for the pointing or the merging hand,
 * acts as it asks and checks that the step is finished or the hand gone. Before prepares such a
 * save, and FollowsHand does one round of waiting and tapping. Other cases disturb a lesson by a
 * resize, the back key, a restart or a lack of energy, and check that the hand keeps up.
 */
#include <doctest/doctest.h>

#include "journeys/kit/board.h"
#include "merge/board/board_messages.h"
#include "merge/board/items/item_content.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/city_link.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/quest_controller.h"
#include "platform/scenes/scene.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/quest_tables.h"
#include "ui/popups/ui_view_controller.h"

namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;

// Sets one step back to undone and lays out the given items. As step and items are template
// arguments, each instance is a plain function of the save and can be passed as .save directly; it
// can also be called inside a longer hook.
template <TutorialStep step, ItemType... items>
void Before(UserData& save) {
  save.Tutorial->GetStep(step).Set(false);
  LayOut(save, {items...});
}

// Waits for the pointing hand, then taps the target named by the caller. The pause after the tap
// lets the hand leave or move on, so that a following call doesn't take the old hand for the next
// one.
void FollowsHand(Player& player, const Target& target) {
  player.WaitsUntil("the hand shows " + target.Name(), GuideHandClick::IsShow);
  player.Waits(0.5f);
  player.Looks("hand");
  player.Taps(target);
  player.Waits(0.7f);
}

TEST_CASE_FIXTURE(Player, "guide: the first chest is taken from the stack and opened") {
  Begins({.ordersUpTo = 1060, .save = Before<TutorialStep::OpenChest>});
  GoesToBoard(*this);
  // The reward goes to the stack and not onto the board, which gives the lesson its first step.
  RewardController::Instance->GetReward(lansede_xiongbu_01);
  FollowsHand(*this, Named("Stack/StackButton"));
  FollowsHand(*this, At(CellOf(lansede_xiongbu_01)));
  FollowsHand(*this, Named("Buttons/Open"));
  CHECK(GuideController::Instance->IsFinish(TutorialStep::OpenChest));
  CHECK_FALSE(GuideHandClick::IsShow());
}

TEST_CASE_FIXTURE(Player,
                  "guide: who rests is shown where new items come from, unless a tap there costs him") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) { LayOut(save, {huayuan_gongjuxiang_10}); }});
  GoesToBoard(*this);
  WaitsUntil("the hand shows the toolbox", GuideHandClick::IsShow);
  // Spends all the energy there is, so a tap on the toolbox would now cost him something. The drag
  // counts as activity and starts the rest anew, and after it no hand may come.
  EnergyController::Instance->UseEnergy(TheSave().GetEnergy(), AnalyticsController::EnergySpent::Cheat);
  Drags(At({0, 0}), At({3, 3}));
  Waits(8);
  CHECK_FALSE(GuideHandClick::IsShow());
}

TEST_CASE_FIXTURE(Player, "guide: the hand goes before the curtain when the back key leaves the board") {
  Begins({.isNew = true});
  GoesToBoard(*this);
  WaitsUntil("a hand merges two items", GuideHandMerge::IsShow);
  PressesBack();
  // Asked directly after the key, without a wait, since the hand has to go before the curtain and
  // not with the board.
  CHECK_FALSE(GuideHandMerge::IsShow());
}

TEST_CASE_FIXTURE(Player, "guide: the hand goes on merging on the board when the window changes its size") {
  Begins({.isNew = true});
  GoesToBoard(*this);
  WaitsUntil("a hand merges two items", GuideHandMerge::IsShow);
  Resizes(1280, 680);
  const auto hand = platform::Scenes::FindAll<GuideHandMerge>().front()->Object().FindChild("Hand");
  // Both start at the opposite edge of the 1280 pixels, so the first sample replaces them. Forty
  // samples over four seconds catch the hand at both ends of its way.
  float left = 1280, right = 0;
  for (int moment = 0; moment < 40; ++moment) {
    Waits(0.1f);
    left = std::min(left, hand->Position().x);
    right = std::max(right, hand->Position().x);
  }
  // The hand must turn at the first item and at the cell to its right, in the places that hold
  // after the resize. The tolerance is relative: at x = 600 it allows about 1.2 pixels.
  const Coord first = CellOf(huayuan_gongjuxiang_01);
  CHECK(left == doctest::Approx(At(first).Pixel()->x).epsilon(0.002));
  CHECK(right == doctest::Approx(At({first.x + 1, first.y}).Pixel()->x).epsilon(0.002));
}

TEST_CASE_FIXTURE(Player, "guide: when the book opens, the hand leads to an item's page") {
  Begins({.ordersUpTo = 1160, .save = Before<TutorialStep::UnlockBook, huayuan_gongju_02>});
  GoesToBoard(*this);
  FollowsHand(*this, Named("Item/Info"));
  Sees("Garden tools");
  CHECK(GuideController::Instance->IsFinish(TutorialStep::UnlockBook));
}

TEST_CASE_FIXTURE(Player, "guide: the book is shown, also when an item is chosen as its order is handed in") {
  // One order earlier than the case above, so 1160 is still to be handed in here and opens the
  // book during play. The item at the first cell is chosen beforehand, as the lesson has to start
  // with a choice already made.
  Begins({.ordersUpTo = 1150, .save = Before<TutorialStep::UnlockBook, huayuan_gongju_02>});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  FetchesNeedsOf(*this, *QuestData::GetData(1160));
  Taps("Deliver");
  // The windows that follow the delivery cover the board; they are closed one after another until
  // the hand can be followed.
  Waits(4);
  while (!UIViewController::Instance->IsEmpty()) PressesBack();
  FollowsHand(*this, Named("Item/Info"));
  CHECK(GuideController::Instance->IsFinish(TutorialStep::UnlockBook));
}

TEST_CASE_FIXTURE(Player, "guide: the board tells once that the city's next building can be paid") {
  Begins({.save = Before<TutorialStep::ShowCityBuildingTips>});
  GoesToBoard(*this);
  FollowsHand(*this, "Build it now!");
  WaitsUntil("the city shows its quests", CityLink::IsAnyWindowOpen);
  // The step must have been saved as done, so the same board doesn't tell it again after a new
  // start.
  Restarts();
  GoesToBoard(*this);
  CHECK_FALSE(CanSee("Build it now!"));
}

TEST_CASE_FIXTURE(Player, "guide: who comes back to a lesson in merging sees one hand") {
  // Leaves two lessons undone at the same time, one with a pointing hand and one with a merging
  // hand. Only the merging one may be shown.
  Begins({.save = [](UserData& save) {
    save.Tutorial->GetStep(TutorialStep::ShowCityBuildingTips).Set(false);
    Before<TutorialStep::Merge_1_GardenGloves02, huayuan_shoutao_02, huayuan_shoutao_02>(save);
  }});
  GoesToBoard(*this);
  WaitsUntil("a hand merges two items", GuideHandMerge::IsShow);
  CHECK_FALSE(GuideHandClick::IsShow());
}

TEST_CASE_FIXTURE(Player, "guide: the hand goes with the news that it points at") {
  Begins({.save = Before<TutorialStep::ShowCityBuildingTips>});
  GoesToBoard(*this);
  WaitsUntil("the hand points", GuideHandClick::IsShow);
  // Sends the message that the news has closed, without a tap on it. The hand must be gone when
  // Publish returns, as nothing is waited for.
  platform::Publish(CityBuildingTipsClose{});
  CHECK_FALSE(GuideHandClick::IsShow());
}

TEST_CASE_FIXTURE(Player,
                  "guide: it leads to the board, to the city's quests, and to each order that is ready") {
  // The items lie in the first row in the order given: the toolbox at {0, 0} and the two gloves
  // beside it. The drag and the taps below rely on these cells.
  Begins({.ordersUpTo = 1000, .save = [](UserData& save) {
            for (const auto step : {TutorialStep::MainQuestButtonClick, TutorialStep::SelectGardenToolBox1,
                                    TutorialStep::Quest1150})
              save.Tutorial->GetStep(step).Set(false);
            LayOut(save, {huayuan_gongjuxiang_04, huayuan_shoutao_01, huayuan_shoutao_01});
          }});
  FollowsHand(*this, Named("ButtonBoardMain"));
  Sees(Named("MoveToLobbyHUDButton"));
  Sees("Tap here to see what comes next.");
  Taps("OK");
  Drags(At({1, 0}), At({2, 0}));  // he has understood, and goes on for a while
  WaitsUntil("the hand is back", GuideHandClick::IsShow);
  Waits(2);
  // The second time the hand comes alone; the words were for the first visit.
  CHECK_FALSE(CanSee("Tap here to see what comes next."));
  FollowsHand(*this, Named("CityQuestButton"));
  WaitsUntil("the city shows its quests", CityLink::IsAnyWindowOpen);
  Waits(1);
  PressesBack();
  GoesToBoard(*this);
  FollowsHand(*this, At({0, 0}));
  CHECK(GuideController::Instance->IsFinish(TutorialStep::SelectGardenToolBox1));
  // Each order is made ready only in its own round, so the hand has to come anew for the second
  // one.
  for (const int order : {1010, 1020}) {
    FetchesNeedsOf(*this, *QuestData::GetData(order));
    FollowsHand(*this, "Deliver");
    CHECK(TheOrders().IsQuestClear(order));
    Waits(2);
  }
}

TEST_CASE_FIXTURE(Player, "guide: the bag is shown once, and who rests is shown where items come from") {
  Begins({.ordersUpTo = 1130, .save = [](UserData& save) {
            for (const auto step : {TutorialStep::UnlockShopInven, TutorialStep::Merge_4_Lemon01})
              save.Tutorial->GetStep(step).Set(false);
            LayOut(save, {huayuan_shoutao_01, huayuan_gongjuxiang_04});
          }});
  GoesToBoard(*this);
  FollowsHand(*this, "Bag");
  Sees("Drag an item from the board");
  Looks("empty_bag");
  PressesBack();
  // Compares what the hand points at with the toolbox itself, as the gloves are on the board too
  // and a visible hand alone would prove little.
  WaitsUntil("the hand shows the toolbox", [] {
    const auto toolbox = GuideController::Instance->GetItem(huayuan_gongjuxiang_04);
    return GuideHandClick::IsEquals(toolbox->Facade()->Object());
  });
  Looks("rest");
  // Any move on the board ends the rest, and the hand must go at once.
  Drags(At({0, 0}), At({3, 3}));
  CHECK_FALSE(GuideHandClick::IsShow());
}

}  // namespace
}  // namespace Journeys
