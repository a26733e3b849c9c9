/*
 * Buys diamonds, coins, deals and cards in the town's bank and on the board, and follows the
 * balance after each step. The store is told beforehand how the next payment will end, and the
 * clock is moved to reach the next day or the end of a card. Purchases are also cut off by a
 * closed bank or a killed game, and must then arrive once. Since the balances are exact totals
 * that build on each other within a test, a step added in the middle changes the numbers after it.
 */
#include "city/config/progress/actions_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/paying/not_enough_cash_window.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/wire_values.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/store.h"
#include "merge/guide/guide_controller.h"
#include "platform/device/store.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct BankCustomer : Player {
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }
  void Gets(AwardType type, int count) {
    // The count is the whole balance, not what is added. Payments arrive late, so it is awaited
    // for up to 20 seconds.
    WaitsUntil(Format("he has {} {}", count, NameOf(type)), [=] { return Has(type) == count; }, 20);
  }
  void OpensBank() { Taps(Named("TopPanel/Cash")); }
  void LeavesBank() {
    Taps(Named("Close"));
    // The next step may open the bank again, so the old one has to be gone first.
    WaitsUntil("the bank has closed", [] { return !BankWindow::Opened; });
  }
};

}  // namespace

TEST_CASE_FIXTURE(BankCustomer, "bank: diamonds for money, coins for diamonds, and something for a film") {
  Begins({.level = 3, .ordersUpTo = 1040, .coins = 0, .diamonds = 0});
  auto guideStep = Vestra::GuideController::Instance->GetStep(Vestra::TutorialStep::ShopPurchase);
  // While this step is unset, a tap on the diamonds shows a hint in place of the bank.
  guideStep.Set(false);
  OpensBank();
  Sees("The bank opens with your first gift");
  CHECK(!BankWindow::Opened);
  guideStep.Set(true);

  OpensBank();
  // Of three attempts the first is cancelled and the second declined, which he confirms with "OK".
  // The third pays, so 300 diamonds show that the others brought nothing.
  WillCancel(*this);
  Taps("$4.99");
  WillBeDeclined(*this);
  Taps("$0.99");
  Taps("OK");
  Taps("$4.99");
  Sees("300");
  Taps("Collect");
  Gets(AwardType::cash, 300);

  Taps(Named("TopPanel/Money"));
  Taps("Bag of coins");
  Gets(AwardType::money, 1650);
  // The bag of coins cost 15 diamonds: 300 - 15 = 285.
  CHECK(Has(AwardType::cash) == 285);

  // A purchase that outlasts the bank is still shown in the next one.
  OpensBank();
  // The payment takes longer than he stays, so the bank closes with it still under way. The
  // reopened one shows the loader, and 285 + 50 = 335 arrive.
  WillPayAfter(*this, 6);
  Taps("$0.99");
  LeavesBank();
  OpensBank();
  Sees(Named("cash_pack_1/Buy/Loader"));
  Taps("Collect");
  Gets(AwardType::cash, 335);

  OpensBank();
  Waits(1);
  TurnsWheel("Bag of diamonds", -30);
  Taps(Named("Films/Cash/Buy"));
  Taps(Named("Foot/Ok"));
  LeavesBank();
  // The film brings 3 diamonds: 335 + 3 = 338.
  Gets(AwardType::cash, 338);

  GoesToBoard(*this);
  Taps(Named("MergeShopButton"));
  Sees("Deals");
  Taps("Diamonds and coins");
  Taps("$0.99");
  Taps("Collect");
  // The shop on the board sells the same pack, and 338 + 50 = 388.
  Gets(AwardType::cash, 388);
}

TEST_CASE_FIXTURE(BankCustomer, "bank: a payment that lacks diamonds goes on once they have been bought") {
  Begins({.level = 5, .diamonds = 0, .promotions = {{"dailySale"}}});
  // He has no diamonds and 40 are asked, so the payment can't end at once. It stays open while he
  // buys a pack, and then ends by itself with success.
  const auto payment = TheCurrencies().TryToUseResources(
      {New<Resource>(AwardType::cash, 40)}, {.CancelObservable = PriceAlwaysHolds(), .Pay = false});
  Sees("Deal of the day");
  Taps("To the bank");
  Taps(Named("cash_pack_1/Buy"));
  Taps("Collect");
  WaitsUntil("the payment has ended", [&] { return payment->Done; });
  CHECK(payment->Result == PayResult::Success);

  // He is a payer now, and each day has its own deal.
  Taps(Named("DailySale"));
  Taps("Mayor's purse");
  Sees("30% off today");
  Restarts(TimeSpan::Days(1));
  Taps(Named("DailySale"));
  Taps("Tea house deal");
  Sees("Tea house");
  Taps(Named("Content/Buy"));
  Taps(Named("Foot/Ok"));
  Gets(AwardType::cash, 400);
  WaitsUntil("the building has come", [] { return TheInventory().HaveItems(16806, 1); });
  Restarts();
  OpensBank();
  Sees("Bag of diamonds");
  CHECK(!CanSee("Tea house deal"));
}

TEST_CASE_FIXTURE(BankCustomer,
                  "bank: the month card pays from midnight to midnight, and a missed day is lost") {
  Begins({.level = 5, .diamonds = 0, .promotions = {{"monthCard", "dailySale", "bingoFair"}}});
  // Moves the clock to 60 seconds before midnight: the time left until the next day, less a
  // minute.
  LetsPass(DateTime::Now().Date().AddDays(1) - DateTime::Now() - TimeSpan::Seconds(60));
  OpensBank();
  Waits(1);
  TurnsWheel("Bag of diamonds", 10);
  Taps("Monthly card");
  Sees("20 diamonds every day");
  Taps(Named("Foot/Ok"));
  Taps(Named("MonthCard"));
  Taps(Named("Foot/Ok"));
  // The purchase brings 150 and the first day 20.
  Gets(AwardType::cash, 170);
  SeesNo(Named("MonthCard"));

  // 66 seconds lead over midnight, so a second day's 20 are due after barely a minute.
  LetsPass(TimeSpan::Seconds(66));
  Taps(Named("MonthCard"));
  Taps(Named("Foot/Ok"));
  Gets(AwardType::cash, 190);

  // Two days on, one day lies between without a visit. It shows as missed, and the balance grows
  // by 20 to 210, not by 40.
  Restarts(TimeSpan::Days(2));
  WaitsUntil("it calls him before all else", [&] { return CanSee(Named("MonthCard")); });
  Taps(Named("MonthCard"));
  CHECK(Reads(Named("Days/Missed/Count")) == "1");
  Sees("26 days left");
  Taps(Named("Foot/Ok"));
  Gets(AwardType::cash, 210);

  // With 26 days left, 27 days lead past the last one.
  LetsPass(TimeSpan::Days(27));
  CHECK(ThePromotions().GetActivePromotion<CashMonthCardPromotion>()->CashMonthCardState() ==
        MonthCardState::inactive);
}

TEST_CASE_FIXTURE(BankCustomer,
                  "bank: who comes every day misses none of the month card, though clocks change") {
  // The times are those of the city's own clocks. Four in the morning in London on the 10th is
  // 23:00 in New York on the 9th, half an hour after the visit before, yet it counts as a new day
  // because the date has changed.
  const struct {
    const char* city;
    DateTime time;
  } visits[] = {
      {"America/New_York", DateTime(2027, 11, 6, 22, 30)},  // summer time ends in the night
      {"America/New_York", DateTime(2027, 11, 7, 22, 30)},
      {"America/New_York", DateTime(2027, 11, 8, 23, 30)},
      {"America/New_York", DateTime(2027, 11, 9, 22, 30)},
      {"Europe/London", DateTime(2027, 11, 10, 4, 0)},
      {"Europe/London", DateTime(2027, 11, 11, 22, 0)},
      {"America/New_York", DateTime(2027, 11, 12, 20, 0)},
  };
  clock.TravelTo(visits[0].city);
  clock.Set(visits[0].time);
  Begins({.level = 5, .diamonds = 0, .promotions = {{"monthCard"}}});
  const auto card = [] { return ThePromotions().GetActivePromotion<CashMonthCardPromotion>(); };
  BillingController::Instance->InitiatePurchase(card()->BuyOffer->ActionData->IAP(), 0, true);
  Taps(Named("Foot/Ok"));
  int diamonds = 150;
  for (const auto& [city, time] : visits) {
    CAPTURE(ToText(time));
    // The clock was set to the first visit before the game began. For the others he travels first,
    // so that the difference is taken from the new city's time.
    if (time != visits[0].time) {
      clock.TravelTo(city);
      Restarts(time - DateTime::Now());
    }
    Taps(Named("MonthCard"));
    Taps(Named("Foot/Ok"));
    // Seven visits of 20 on top of the 150 from the purchase, so 170 after the first and 290 after
    // the last.
    Gets(AwardType::cash, diamonds += 20);
    SeesNo(Named("MonthCard"));
  }
  CHECK(card()->MissCount() == 0);
}

TEST_CASE_FIXTURE(BankCustomer, "bank: a card begins though the game ended before it heard of the payment") {
  Begins({.level = 5, .diamonds = 0, .promotions = {{"monthCard"}}});
  BillingController& billing = *BillingController::Instance;
  billing.Clear();  // it credits nothing any more
  const std::string card =
      ThePromotions().GetActivePromotion<CashMonthCardPromotion>()->BuyOffer->ActionData->IAP();
  billing.InitiatePurchase(card, 0, false);
  const Ref<StoreProduct> sold = billing.GetProduct(card);
  WaitsUntil("it has been paid", [&] { return !sold->receipt.empty(); });
  const JsonObject payment{
      {"product_id", card}, {"transaction_id", sold->transactionId}, {"receipt", sold->receipt}};
  bool isCredited = false;
  // The test reports the payment to the server itself. The server then has credited the card while
  // the game, whose billing was cleared, knows nothing of it until the next start.
  NetworkController::Instance->SendRequest(
      NetworkRequests::Ask(NetworkRequestPayment::ProcessPayment, payment,
                           {ProfileController::Instance, [&](const JsonObject&) { isCredited = true; }}),
      true, true);
  WaitsUntil("the server has credited it", [&] { return isCredited; });
  IsKilled();
  Sees("Thank you! It is yours.");
  Taps(Named("Foot/Ok"));
  Taps(Named("MonthCard"));
  Taps(Named("Foot/Ok"));
  Gets(AwardType::cash, 170);

  LetsPass(TimeSpan::Days(1));
  Sees(Named("MonthCard"));
  const int award = ThePromotions().GetActivePromotion<CashMonthCardPromotion>()->Award->Id;
  bool isAnswered = false;
  // Fetches the day's award past the card, so the server has paid but the card hasn't noted it.
  // After the kill it must not call him again, and 170 + 20 = 190 shows a single payment.
  CityServer().GetAward(award, {}, false, ShowAwardType::none,
                        {ProfileController::Instance, [&] { isAnswered = true; }});
  WaitsUntil("it has been paid", [&] { return isAnswered; });
  IsKilled();  // before the card has noted the day
  SeesNo(Named("MonthCard"));
  Gets(AwardType::cash, 190);
}

TEST_CASE_FIXTURE(BankCustomer,
                  "bank: a sale doubles packs once each, and who leaves twice is offered a bonus") {
  Begins({.level = 7, .diamonds = 0, .promotions = {{"bankSale", "cashSale"}}});
  Sees("To the bank");
  PressesBack();
  SeesNo("To the bank");
  Waits(0.5f);
  Looks("hint");
  Taps("Diamonds ×2");
  // While the sale runs, a pack shows its own diamonds and as many again.
  Sees("300+300");
  LeavesBank();
  CHECK_FALSE(CanSee("Diamonds ×2"));
  OpensBank();
  // He leaves for the second time without buying, which brings the offer below.
  LeavesBank();
  Sees("A helping hand");
  Taps("$0.99");
  // The pack's 50 diamonds and a bonus of 15.
  Gets(AwardType::cash, 65);
  CHECK(!ThePromotions().HaveActivePromotionWithType(PromotionType::cash_sale));

  OpensBank();
  Taps("300+300");
  Taps("Collect");
  // The doubled pack brings 600: 65 + 600 = 665.
  Gets(AwardType::cash, 665);
  Restarts();
  OpensBank();
  // The small pack is still doubled, though he bought one at the same price through the bonus
  // offer. The large one has used up its turn.
  Sees("50+50");
  CHECK(!CanSee("300+300"));
}

TEST_CASE_FIXTURE(
    BankCustomer,
    "bank: starter packs that he has found there are not announced, and come after it has closed, too") {
  Begins({.level = 6, .diamonds = 0, .promotions = {{"newbie"}}});
  Taps(Named("animation/Newbie"));
  LeavesBank();
  Waits(5);
  CHECK_FALSE(CanSee("Starter packs"));  // he has found them by himself
  Taps(Named("animation/Newbie"));
  Taps("Look inside");
  Sees(Named("NewbieOfferDesWindow(Clone)"));
  Taps(Named("NewbieOfferDesWindow(Clone)/Close"));
  // The payment takes three seconds and he leaves at once, so the diamonds have to come after the
  // bank has closed.
  WillPayAfter(*this, 3);
  Taps(Named("Newbie(Clone)/Buy"));
  LeavesBank();
  WaitsUntil("its diamonds have come", [] { return Has(AwardType::cash) > 0; }, 20);
  Waits(5);
}

TEST_CASE_FIXTURE(Player, "bank: nothing leads to it before the guide has shown it") {
  Begins({.level = 5,
          .diamonds = 0,
          .save =
              [](Vestra::UserData& save) {
                // The save says that the guide hasn't shown the shop yet, which must hold before
                // the game starts.
                save.Tutorial->GetStep(Vestra::TutorialStep::ShopPurchase).Set(false);
              },
          .promotions = {{"dailySale"}}});
  // Opened directly, as if he lacked 5 diamonds. In this state the window gives advice and no way
  // to the bank.
  TheWindows().OpenWindowOnTop(NotEnoughCashWindow::Data(5));
  Sees("Not now");
  Sees("Fill a few more orders on the board");
  CHECK_FALSE(CanSee("To the bank"));
  Taps("Not now");
  CHECK_FALSE(CanSee(Named("DailySale")));
  // Finishing the step brings the deal out at once, without a restart.
  Vestra::GuideController::Instance->SetFinish(Vestra::TutorialStep::ShopPurchase);
  Sees(Named("DailySale"));
}
