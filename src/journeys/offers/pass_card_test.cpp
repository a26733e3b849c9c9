/*
 * Plays a season of the pass from its guide to its settlement and into the next one. The steps
 * shared by the tests are in PassHolder and build on each other: each longer part of the guide
 * begins with the shorter one, and the levels are reached after it. The tests then jump days
 * ahead, end the game or credit a purchase at an awkward moment, and check that gifts and the
 * golden ticket are neither lost nor given twice.
 */
#include "city/config/progress/actions_db.h"
#include "city/economy/inventory.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/slots/random_quest_manager.h"
#include "city/windows/widgets/part_award_element.h"
#include "journeys/player.h"
#include "local/city/city.h"
#include "merge/economy/fund_controller.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct PassHolder : Player {
  // Looks the pass up anew for each call, since a restart or a new season may bring another
  // object. It needs an active pass, so tests that cross from one season to the next wait for one
  // first.
  static QuestPassCardPromotion& Pass() {
    return *ThePromotions().GetActivePromotion<QuestPassCardPromotion>();
  }
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }
  void Gets(AwardType type, int count) {
    WaitsUntil(Format("he has {} {}", count, NameOf(type)), [=] { return Has(type) == count; }, 20);
  }
  void ReadsOn(const char* words) {
    Sees(words);
    Waits(0.5f);
    TapsAtOnce(words);
  }
  void DoesTask() {
    // The number is taken before the tap, and the task counts as done when the list is shorter:
    // from 3 quests to 2, for example.
    const auto tasks = Pass().QuestManager->Quests().size();
    Sees(Named("Quest/Buttons"));
    // A task that is complete is handed in and any other is skipped, so no test has to play the
    // task itself.
    Taps(CanSee("Hand in") ? Target("Hand in") : Named("Quest/Buttons/Skip"));
    WaitsUntil("the task is done", [=] { return Pass().QuestManager->Quests().size() < tasks; });
  }

  void FollowsTheGuideToTheGifts() {
    Taps("Let's go");
    ReadsOn("Finish quests to climb");
    CHECK_FALSE(CanSee(Named("TownWindow(Clone)/Close")));  // it would not answer yet
    Taps("Next");
    PressesBack();
    Sees("All the gifts of the season");
  }
  void FollowsTheGuideToTheGoldenPass() {
    FollowsTheGuideToTheGifts();
    Taps(Named("Tabs/Awards"));
    Sees("The golden ticket adds");
    // The close button was missing at an earlier hint, so this makes sure that it has come back.
    Sees(Named("TownWindow(Clone)/Close"));
  }
  void FollowsTheGuide() {
    FollowsTheGuideToTheGoldenPass();
    Taps(Named("Golden/Buy"));
    Sees("Blueprints build wonders");
    PressesBack();
    Taps(Named("Tabs/Quests"));
  }

  void ReachesFirstLevel() {
    DoesTask();
    Sees("Level 1!");
    Taps("To the gifts");
    Sees(Named("Pointer/Arrow"));
    Taps(Named("Level1/Common/Take"));
    Taps(Named("Foot/Ok"));
    ReadsOn("With the golden ticket this gift");
  }

  // Ends with the gift of level 1 taken and that of level 2 left. The first task reaches level 1,
  // the next two reach level 2 and leave 5 of the 15 points for level 3.
  void LeavesTheGiftOfLevel2() {
    Begins({.level = 8, .coins = 0, .diamonds = 900, .promotions = {{"pass"}}});
    FollowsTheGuideToTheGoldenPass();
    PressesBack();  // he need not look at it
    Taps(Named("Tabs/Quests"));
    ReachesFirstLevel();
    Taps(Named("Tabs/Quests"));
    DoesTask();
    DoesTask();
    Taps("Continue");
    Sees("5/15");
  }
};

}  // namespace

TEST_CASE_FIXTURE(PassHolder, "pass card: quests lift the level, and each gift is paid once") {
  Begins({.level = 8,
          .coins = 0,
          .diamonds = 900,
          .city = [](const JsonObject& city) { city["inventory"].AsObject().Set("112", 1); },
          .promotions = {{"pass"}}});
  FollowsTheGuide();
  Looks("tasks");
  ReachesFirstLevel();
  Taps(Named("Tabs/Quests"));
  DoesTask();
  DoesTask();
  Sees("Level 2!");
  Taps("Continue");
  Sees("5/15");
  Sees("New quests come in");

  // Counted after the tasks, because skipping them may change the diamonds. The 20 below are then
  // what the ticket and the extra gift bring.
  const int diamonds = Has(AwardType::cash);
  Taps(Named("Golden/Buy"));
  Taps("$6.99");
  Taps(Named("Foot/Ok"));
  Taps(Named("Tabs/Awards"));
  Taps(Named("Level1/Extra/Take"));
  Taps(Named("Foot/Ok"));
  Taps(Named("TownWindow(Clone)/Close"));
  Gets(AwardType::cash, diamonds + 20);
  // He began without coins, so 500 is the whole sum and not a difference.
  Gets(AwardType::money, 500);

  Restarts(TimeSpan::Days(1));
  CHECK((Pass().GetPassCardLevel() == 2 && Pass().GetHaveResource() == 5 && Pass().HasExtraPassCard()));
  // Both gifts of level 1 are taken and must stay so after the restart, while the extra one of
  // level 2 can still be claimed.
  CHECK((!Pass().CanClaim(1, false) && !Pass().CanClaim(1, true) && Pass().CanClaim(2, true)));
  Taps(Named("TownButton(Clone)"));
  WaitsUntil("the tasks of the day have come", [] { return Pass().QuestManager->Quests().size() == 3; });
}

TEST_CASE_FIXTURE(PassHolder,
                  "pass card: who does not care for the guide closes the window, and it is over") {
  Begins({.level = 8, .promotions = {{"pass"}}});
  FollowsTheGuideToTheGifts();
  Taps(Named("TownWindow(Clone)/Close"));
  SeesNo(Named("TownWindow(Clone)"));
  Restarts();
  Taps(Named("TownButton(Clone)"));
  Sees(Named("TownWindow(Clone)"));
  Waits(1);
  CHECK_FALSE(CanSee("Finish quests to climb"));
}

TEST_CASE_FIXTURE(PassHolder, "pass card: a golden ticket that was paid for as the game ended is still his") {
  Begins({.level = 8, .promotions = {{"pass"}}});
  FollowsTheGuide();
  BillingController::Instance->Clear();  // nobody credits any more
  BillingController::Instance->InitiatePurchase("golden_pass", 0, true);
  Waits(0.5f);
  IsKilled();
  WaitsUntil("it has been credited", [] { return BillingController::Instance->PurchasesSum > 0; });
  // The credit is lost with this second kill, so the next start has to bring the same purchase
  // again.
  IsKilled();  // before anything of it was saved
  WaitsUntil("the pass is there",
             [] { return ThePromotions().GetActivePromotion<QuestPassCardPromotion>(); });
  CHECK((Pass().HasExtraPassCard() && !Pass().IsExtraPassCardForSale()));

  // The ticket is good for one season: when the next one begins, it has to be for sale again.
  Restarts(TimeSpan::Days(18));  // nothing was reached, so nothing is settled
  Restarts();
  CHECK((!Pass().HasExtraPassCard() && Pass().IsExtraPassCardForSale()));
}

TEST_CASE_FIXTURE(PassHolder,
                  "pass card: a golden ticket that is credited between two seasons is for the next one") {
  Begins({.level = 8, .promotions = {{"pass"}}});
  FollowsTheGuide();
  Restarts(TimeSpan::Days(15));  // over, and nothing of it is left to settle
  Waits(2);
  // No season is running now, so the purchase finds no pass to open and has to be kept until there
  // is one.
  BillingController::Instance->InitiatePurchase("golden_pass", 0, true);
  WaitsUntil("it has been credited", [] { return BillingController::Instance->PurchasesSum > 0; });
  Waits(1);
  Restarts(TimeSpan::Days(4));
  WaitsUntil("the next season is there",
             [] { return ThePromotions().GetActivePromotion<QuestPassCardPromotion>(); });
  CHECK(Pass().HasExtraPassCard());
  Waits(2);  // it begins with its window
  // The kept ticket is used up by the season that it opened and must not pass on to a third.
  Restarts(TimeSpan::Days(18));
  Restarts();
  CHECK_FALSE(Pass().HasExtraPassCard());
}

TEST_CASE_FIXTURE(PassHolder, "pass card: a golden ticket that is credited during the guide ends it") {
  Begins({.level = 8, .promotions = {{"pass"}}});
  FollowsTheGuideToTheGoldenPass();
  BillingController::Instance->InitiatePurchase("golden_pass", 0, true);
  WaitsUntil("he has the pass", [] { return Pass().HasExtraPassCard(); });
  Waits(1);
  // A window with the purchase may or may not have opened over the pass. If it has, it must go
  // first, or the close button could not be reached.
  if (CanSee(Named("Foot/Ok"))) Taps(Named("Foot/Ok"));
  Taps(Named("TownWindow(Clone)/Close"));
  SeesNo(Named("TownWindow(Clone)"));
}

TEST_CASE_FIXTURE(PassHolder, "pass card: all that a season still owes him has room in one window") {
  Begins({.level = 8, .promotions = {{"pass"}}});
  Pass().StartIfShown();
  Pass().SetExtraPassCardPurchased();
  Waits(1);
  // The server's inventory is changed directly, and HasChanged has to follow for the game to learn
  // of it.
  servers->city->Section("inventory").Set("16811", 100);  // he reaches all levels at once
  servers->city->HasChanged();
  Waits(1);
  Restarts();
  Restarts(TimeSpan::Days(18));
  Sees("Collect all");
  Restarts(TimeSpan::Days(3));
  Sees("These were still yours");
  Waits(2);
  Looks("gifts");
  // However many gifts are owed, the window may show at most 8 elements.
  CHECK(Scenes::FindAll<PartAwardElement>().size() <= 8);
  Taps("Collect");
}

TEST_CASE_FIXTURE(PassHolder,
                  "pass card: the gifts of a season come at the latest with the end of its settlement") {
  LeavesTheGiftOfLevel2();
  // Item 111 stands for the gift of level 2 in these checks: 0 while it is owed, 1 once it has
  // come.
  const auto plans = [] { return TheInventory().GetItemCount(111); };
  Waits(1);
  SUBCASE("the game was left open") {
    LetsPass(TimeSpan::Days(18));
    Sees("Collect all");
    // The settlement has begun but nothing is paid by itself yet. That happens only when three
    // more days have passed.
    CHECK(plans() == 0);
    LetsPass(TimeSpan::Days(3));
  }
  SUBCASE("he did not come") {
    Restarts(TimeSpan::Days(18));
    Sees("Collect all");
    Waits(1);
    Restarts(TimeSpan::Days(4));
  }
  SUBCASE("he never saw it") {
    Restarts(TimeSpan::Days(18));
    // The kill adds four days to the 18, so the settlement is over before he has touched it.
    IsKilled(TimeSpan::Days(4));
  }
  WaitsUntil("the gift of level 2 has come", [&] { return plans() == 1; });
}

TEST_CASE_FIXTURE(PassHolder, "pass card: the settlement pays what was left, sells a level, and makes way") {
  LeavesTheGiftOfLevel2();

  Restarts(TimeSpan::Days(18));
  Taps("Collect all");
  ReadsOn("You have come to level 2 and taken 2 gifts.");
  CHECK(TheInventory().GetItemCount(111) == 1);
  const int diamonds = Has(AwardType::cash);
  // Leaves him exactly 5 diamonds, whatever he had: from 300, for example, 295 are spent. That is
  // too little for the level, so buying it leads to the offer of diamonds.
  Vestra::FundController::Instance->UseJewel(diamonds - 5, "", Vestra::AnalyticsController::JewelSpent::Etc);

  Taps("One more level");
  Waits(1);
  Looks("one_more_level");
  Taps(Named("Content/Buy"));
  Sees("of 20 diamonds");
  Taps("$0.99");
  Taps(Named("Foot/Ok"));
  // The 5 that were left and 80 from the purchase. Only now can the second tap on the buy button
  // pay for the level.
  Gets(AwardType::cash, 85);
  Taps(Named("Content/Buy"));
  Taps("Collect all");
  Sees(Named("Level3"));
  Taps("End the season");
  Taps("End it");
  SeesNo("End of the season");

  Restarts();
  Taps("Let's go");
  // The new season starts from nothing: level 0, and the gift of level 1 not marked as taken,
  // although he took it in the season before.
  CHECK((Pass().GetPassCardLevel() == 0 && !Pass().PassCardAwardHasGain(Pass().AwardOf(1, false).Id)));
  ReadsOn("A new season, and new gifts");
  Taps(Named("Tabs/Awards"));
  ReadsOn("All the gifts of the season");
  Taps(Named("Golden/Buy"));
  Sees("Blueprints build wonders");
}
