/*
 * Drives a running game through its payment and store windows and checks what the purse, the
 * storehouse and the saves hold afterwards. The paying cases ask the currency manager for a price,
 * settle the windows that it opens by taps, and read how the payment ended. The store cases start
 * purchases at the billing controller and then kill, restart or delay the game around the moment
 * of crediting. Each case calls Begins first, because that sets the balances on which the later
 * sums rest. Counts that a case compares with are read before the purchase, so the order of these
 * lines matters.
 */
#include <climits>

#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/ledger.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/store.h"
#include "journeys/kit/strikes.h"
#include "journeys/player.h"
#include "platform/device/service_memory.h"
#include "platform/device/services.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "scene/scene_game.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct Payer : Player {
  // Leaves Pay at its default, unlike Needs below, and never lets the price lapse by itself. What
  // is asked with it ends early only when its subscription is cut.
  const PayData anyTime{.CancelObservable = PriceAlwaysHolds()};

  static int Has(AwardType type) { return TheCurrencies().GetCurrencyCount(type); }
  // Counts what lies on the stack of the other game's main board. The result of Find is
  // dereferenced unchecked, so the save must already hold that board.
  static int WaitingGoods() {
    return static_cast<int>(
        (*Vestra::TheSave().DictBoardLocals.Find(Vestra::MergeBoardIdent::Main))->Stack.Size());
  }
  // Only checked and confirmed, since no server would hear of it.
  static CurrencyManager::Payment Needs(const Resources& price) {
    // With Pay off, success means that the price could be met, not that it was taken. The sums
    // below therefore show only what was bought on the way.
    return TheCurrencies().TryToUseResources(price, {.CancelObservable = PriceAlwaysHolds(), .Pay = false});
  }
  // The result is read half a second after Done, which gives windows time to close before the next
  // step taps anything.
  PayResult Ends(const CurrencyManager::Payment& payment) {
    WaitsUntil("the payment has ended", [&] { return payment->Done; });
    Waits(0.5f);
    return payment->Result;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Payer, "paying: what is missing is offered, and the payment goes on once it is there") {
  Begins({.coins = 10, .diamonds = 20, .energy = 3});
  const int goods = Has(AwardType::material);
  auto payment = Needs({New<Resource>(AwardType::money, 5), New<Resource>(AwardType::material, goods + 12)});
  Taps(Named("Row(Clone)/Buy"));
  CHECK(Ends(payment) == PayResult::Success);
  // He lacked 12 goods, but the row sells 20 for 2 diamonds: goods + 20, and 20 - 2 = 18. The
  // price itself is not deducted.
  CHECK((Has(AwardType::material) == goods + 20 && Has(AwardType::cash) == 18));

  payment = Needs({New<Resource>(AwardType::money, 400)});
  Sees("Earn");
  PressesBack();
  // Backing out of missing coins ends as StartTutor, whereas declining missing diamonds further
  // down ends as NotEnough. Callers can tell the two apart.
  CHECK(Ends(payment) == PayResult::StartTutor);

  payment = Needs({New<Resource>(AwardType::cash, 50)});
  Sees("18/50");
  Taps("Not now");
  CHECK(Ends(payment) == PayResult::NotEnough);

  payment = Needs({New<Resource>(AwardType::energy, 20)});
  Taps("Watch");
  // The film adds 5 to the 3 he began with. As 8 is still short of 20, the payment stays open and
  // the refill can finish it.
  WaitsUntil("the film has paid", [] { return Has(AwardType::energy) == 8; }, 20);
  Taps(Named("Refill/Buy"));
  CHECK(Ends(payment) == PayResult::Success);
  // The refill fills the pool to 100 and costs 10 of the 18 diamonds. The 20 energy asked for are
  // still there, again because Needs does not pay.
  CHECK((Has(AwardType::energy) == 100 && Has(AwardType::cash) == 8));

  // Nobody sells him what a payment lacked that has been given up.
  const int held = Has(AwardType::material);
  const auto withdrawn =
      TheCurrencies()
          .ObserveTryToUseResources({New<Resource>(AwardType::material, held + 12)}, anyTime)
          .Subscribe(TheCurrencies(), [] { FAIL("answered"); });
  Sees("Goods needed");
  withdrawn->Cut();
  SeesNo("Goods needed");
  CHECK(Has(AwardType::material) == held);
}

TEST_CASE_FIXTURE(Payer, "paying: who buys the coins that a house lacks builds it") {
  constexpr int cottage = 11;
  int diamonds = 500;
  SUBCASE("with diamonds that he has") {}
  // The body runs once for each subcase, and the amount has to be set before Begins, which reads
  // it.
  SUBCASE("with diamonds that he buys for them") { diamonds = 0; }
  Begins({.level = 8, .coins = 10, .diamonds = diamonds});
  const int owned = OwnCity().GetEntityCount(cottage);
  // This only puts the house into his hand. The payment starts with the tap on Ok, and 10 coins do
  // not cover it.
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(cottage));
  Taps(Named("Buttons/Ok"));
  Taps(Named("Pack(Clone)/Buy"));
  // Without diamonds the coin pack leads on to the bank. He turns back twice, by the button and by
  // Back, and the coin pack must still be there to tap each time.
  if (diamonds == 0) {
    Taps("Not now");
    Taps(Named("Pack(Clone)/Buy"));
    Sees("To the bank");
    Waits(1);
    PressesBack();
    Taps(Named("Pack(Clone)/Buy"));
    Taps("To the bank");
    Taps(Named("cash_pack_1/Buy"));
    // No further tap follows. Once the diamonds are collected, the coin pack and then the house
    // have to complete by themselves.
    Taps("Collect");
  }
  WaitsUntil("it stands", [&] { return OwnCity().GetEntityCount(cottage) == owned + 1; });
}

TEST_CASE_FIXTURE(Payer, "paying: a house that needs more than one pack stays in his hand until he has all") {
  constexpr int skylineHouse = 103;
  Begins({.level = 30, .coins = 10, .diamonds = 5000});
  const int owned = OwnCity().GetEntityCount(skylineHouse);
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(skylineHouse));
  Taps(Named("Buttons/Ok"));
  Sees("Coins needed");
  // The list is looked up afresh each round and its last pack is bought, with a second for the
  // window to catch up. The loop ends when no pack is on offer, which means that the coins
  // suffice.
  while (CanSee(Named("Pack(Clone)/Buy"))) {
    Taps(*ShownWithName("Pack(Clone)/Buy").back());
    Waits(1);
  }
  // Goods are asked for only after the coins are settled, within the same attempt to build. He
  // never taps Ok again.
  Sees("Goods needed");
  Looks("goods");
  Taps(Named("Row(Clone)/Buy"));
  WaitsUntil("it stands", [&] { return OwnCity().GetEntityCount(skylineHouse) == owned + 1; });
}

TEST_CASE_FIXTURE(Payer, "paying: who has more than a purse can hold stays rich") {
  Begins();
  for (const AwardType type : {AwardType::money, AwardType::cash}) {
    for (int gifts = 0; gifts < 2; ++gifts) {
      // The server and the game's own count are raised by the same amount, so that neither
      // contradicts the other later.
      CityServer().DoCheat(type == AwardType::cash ? CheatType::cash : CheatType::money, INT_MAX);
      TheCurrencies().AddValue(type, INT_MAX);
    }
    // Two gifts of INT_MAX would overflow a plain int sum and could turn it negative. The count
    // has to stop at the limit instead.
    CHECK(Has(type) == INT_MAX);
  }
}

TEST_CASE_FIXTURE(Payer, "paying: of energy he buys as much as his pool lacks, and pays for no more") {
  Begins({.diamonds = 5, .energy = 79});
  TheWindows().OpenWindowOnTop(EnergyWindowData(*TheProfile().Energy));
  // The pool holds 100, so 79 leaves room for 21. These cost 3 diamonds, which takes him from 5 to
  // 2.
  Sees("+21");
  Waits(1);
  Looks("energy");
  Taps(Named("Refill/Buy"));
  WaitsUntil("his pool is full", [] { return Has(AwardType::energy) == 100; });
  CHECK(Has(AwardType::cash) == 2);
  // The same figures must come back in a new session, so the refill has to be recorded beyond the
  // running game.
  Restarts();
  CHECK((Has(AwardType::cash) == 2 && Has(AwardType::energy) == 100));
}

TEST_CASE_FIXTURE(Payer, "paying: who wants to be asked spends no diamond without his word") {
  Begins({.diamonds = 20});
  TheClientSettings().SetSuperBucksConfirmation(true);
  const Resources price{New<Resource>(AwardType::cash, 3)};
  // With this confirm type the question is left to the caller: the payment opens no window and
  // answers NeedConfirm. The result is read straight away, so the answer must not need a frame.
  const PayData byTheCaller{.ConfirmType = PayConfirmType::Default, .CancelObservable = PriceAlwaysHolds()};
  CHECK(TheCurrencies().TryToUseResources(price, byTheCaller)->Result == PayResult::NeedConfirm);

  const auto withdrawn =
      TheCurrencies().ObserveTryToUseResources(price, anyTime).Subscribe(TheCurrencies(), [] {
        FAIL("answered");
      });
  Sees("Spend diamonds?");
  withdrawn->Cut();
  SeesNo("Spend diamonds?");

  // Two pieces cost 2 diamonds. The first attempt is declined and must leave 20, and the second is
  // confirmed and leaves 18.
  TheCurrencies().TryToBuyItem(111, 2, false);
  Taps("Not now");
  SeesNo("Spend diamonds?");
  CHECK(Has(AwardType::cash) == 20);
  TheCurrencies().TryToBuyItem(111, 2, false);
  Taps(Named("Price"));
  CHECK((Has(AwardType::cash) == 18 && TheInventory().GetItemCount(111) == 2));
}

TEST_CASE_FIXTURE(Payer, "paying: the first time that coins are missing, a hand shows where to earn them") {
  Begins({.coins = 10, .unseenTutorials = {InTimeTutorialController::FIRST_NOT_ENOUGH_TUTORIAL}});
  const auto isShown = [] { return TheTutorials().IsActive(); };
  const int goods = Has(AwardType::material);
  // His 10 coins cover the 5, so only goods are missing. The two seconds below give a hand time to
  // appear wrongly before its absence is checked.
  Needs({New<Resource>(AwardType::money, 5), New<Resource>(AwardType::material, goods + 12)});
  Sees("Goods needed");
  Waits(2);
  CHECK_FALSE(isShown());
  PressesBack();
  SeesNo("Goods needed");

  // Now 390 coins are missing, and this is what brings the hand, since the case listed that
  // tutorial as unseen.
  Needs({New<Resource>(AwardType::money, 400)});
  WaitsUntil("the hand is there", isShown);
  Waits(1);
  Looks("hand");
  Taps("Earn");
  Sees(Named("MoveToLobbyHUDButton"));
  CHECK_FALSE(isShown());
}

TEST_CASE_FIXTURE(Payer, "store: a purchase is thanked for, also one that the end of the game cut short") {
  Begins({.diamonds = 0});
  const auto buys = [] { return BillingController::Instance->InitiatePurchase("cash_pack_1", 0, true); };
  // The planned answer must be in place before the first purchase. It serves that one alone, as
  // the later purchases go through without another plan.
  services->script->Plan("store.buy", {ServiceAnswer::Fail, "UserCancelled"});
  const auto cancelled = buys();
  // Asked while the first purchase is still open, so it is refused at once. It must stand before
  // the wait that lets the first one finish.
  CHECK(buys()->Result.Status == PurchaseStatus::PurchaseAlreadyInProgress);
  WaitsUntil("the store has answered", [&] { return cancelled->Done; });
  CHECK(cancelled->Result.ErrorReason == StoreFailure::UserCancelled);

  buys();
  Taps("Collect");
  WaitsUntil("the diamonds have arrived", [] { return Has(AwardType::cash) == 50; });
  CHECK(BillingController::Instance->IsPayer());
  // One report for one sale: neither the cancelled purchase nor the refused one may be reported.
  CHECK(std::ranges::count(services->script->Journal(), "kochava.purchase", &ServiceScript::Entry::call) ==
        1);

  BillingController::Instance->Clear();  // nobody credits any more
  buys();
  // Half a second lets the store take the money while the game credits nothing. The next start
  // then finds the purchase open, credits it and gives thanks.
  Waits(0.5f);
  IsKilled();
  Taps("Collect");
  WaitsUntil("the others have arrived", [] { return Has(AwardType::cash) == 100; });
  // Only the two paid purchases add to the sum. The restart after it must not credit the open one
  // again.
  CHECK(BillingController::Instance->PurchasesSum == 2);
  Restarts();
  CHECK(Has(AwardType::cash) == 100);
}

TEST_CASE_FIXTURE(Payer, "store: thanks that come late leave him the house that he is placing") {
  constexpr int cottage = 11;
  Begins({.level = 8, .coins = 5000, .diamonds = 0});
  // The payment arrives three seconds later, when the house is already in his hand.
  WillPayAfter(*this, 3);
  BillingController::Instance->InitiatePurchase("offer_supply_crate", 0, true);
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(cottage));
  WaitsUntil("it has been credited", [] { return BillingController::Instance->PurchasesSum > 0; });
  // The credit is not held back, only the window of thanks. The two seconds give it time to open
  // wrongly, and Cancel then empties his hand and lets it come.
  Waits(2);
  Looks("thanks wait");
  CHECK(TutorialController::IsHandFull());
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
  Taps(Named("Buttons/Cancel"));
  Taps("Collect");
}

TEST_CASE_FIXTURE(Payer,
                  "store: whenever the game is killed, a pack of the other game comes whole and once") {
  Begins({.diamonds = 0});
  bool hasBeenTold = false;
  for (int frames = 0; frames < 12; ++frames) {
    // Both counts are taken anew each round, because packs from earlier rounds stay with him.
    const int diamonds = Has(AwardType::cash), items = WaitingGoods();
    BillingController::Instance->InitiatePurchase("sh_starter_pack", 0, false);
    // Moves the kill on by a thirtieth of a second per round, from 0 to 11/30.
    Waits(static_cast<float>(frames) / 30);
    IsKilled();
    Waits(1);
    const bool wasPaid = WaitingGoods() != items;
    CAPTURE(frames);
    // A kill within the first four rounds may come before the payment. From 4/30 of a second on,
    // the pack must have been paid.
    CHECK((wasPaid || frames < 4));
    // It is all or nothing: 4 things and 250 diamonds together, or neither.
    CHECK(WaitingGoods() - items == (wasPaid ? 4 : 0));
    CHECK(Has(AwardType::cash) - diamonds == (wasPaid ? 250 : 0));
    // Whether the notice shows may differ from round to round, so one sighting over the whole loop
    // is enough.
    hasBeenTold |= CanSee("Your purchase has arrived. Thank you!");
  }
  CHECK(hasBeenTold);
}

TEST_CASE_FIXTURE(Payer,
                  "store: a pack that is paid while the other game begins anew from its title comes whole") {
  Begins({.diamonds = 0});
  for (const float seconds : {0.0f, 0.1f, 0.5f, 1.0f, 2.0f, 4.0f}) {
    CAPTURE(seconds);
    const int diamonds = Has(AwardType::cash), items = WaitingGoods();
    WillPayAfter(*this, seconds);
    BillingController::Instance->InitiatePurchase("sh_starter_pack", 0, false);
    // The title loads right after the purchase was started, so the different delays drop the
    // payment at different points of that loading.
    Vestra::SceneGame::LoadTitleScene().OwnedBy(Process());
    Waits(seconds + 1);
    WaitsUntil("it is there", [&] { return Has(AwardType::cash) == diamonds + 250; }, 20);
    Waits(1);
    CHECK(WaitingGoods() == items + 4);
    // The store must have nothing left to deliver, or a later start could bring the same pack
    // again.
    CHECK(services->memory->purchases.empty());
  }
}

TEST_CASE_FIXTURE(Payer, "store: packs that arrive together come once each, whenever the game is killed") {
  Begins({.level = 5, .ordersUpTo = 1200, .diamonds = 0});
  BillingController::Instance->Clear();  // both wait for the next start
  for (const char* pack : {"sh_starter_pack", "sh_mystery_island"}) {
    BillingController::Instance->InitiatePurchase(pack, 0, false);
    // The pause lets the first purchase leave the store before the next begins, since a second one
    // is refused while one is in progress.
    Waits(0.5f);
  }
  IsKilled();
  Belongings whole;
  const auto getsBoth = [&] {
    // The packs bring 250 and 200 diamonds, so 450 says that both have come.
    WaitsUntil("both have arrived", [] { return Has(AwardType::cash) == 450; });
    Waits(1);
    whole = CountBelongings();
  };
  // The check compares with what getsBoth stores in whole, so getsBoth must have run to its end
  // once before a comparison means anything.
  IsKilledThroughout(*this, getsBoth, [&] {
    Waits(2);
    CHECK(ChangesBetween(whole, CountBelongings()) == "");
  });
}

TEST_CASE_FIXTURE(Payer, "store: an island that was paid as the game was killed is the player's once") {
  Begins({.diamonds = 0});
  const auto timesBought = [] { return Vestra::TheSave().Shop->GetPurchaseCount("AreaMysteryIsland_0"); };
  BillingController::Instance->InitiatePurchase("sh_mystery_island", 0, false);
  WaitsUntil("the server has credited it", [&] { return servers->city->Section("transactions").Size() > 0; });
  // The server knows of the island and the game does not yet. Without this gap the kill would
  // prove nothing, hence REQUIRE.
  REQUIRE(timesBought() == 0);
  IsKilled();
  Waits(3);
  CHECK(timesBought() == 1);
  CHECK(Has(AwardType::cash) == 200);

  // A save from before the purchase gets the island back. The diamonds were never lost.
  Vestra::UserData& save = Vestra::TheSave();
  // The count and the purchase data are both reset before the restoring starts, so that the save
  // has no trace of the island.
  save.Shop->SetPurchaseCount("AreaMysteryIsland_0", 0);
  save.PurchaseData.Renew();
  save.StartRestorePurchase();
  WaitsUntil("the island is back", [&] { return timesBought() == 1; });
  Waits(1);
  // Restoring brings the island but not its 200 diamonds a second time.
  CHECK(Has(AwardType::cash) == 200);
}

TEST_CASE_FIXTURE(Payer,
                  "store: a pack's diamonds stay, though the game ends in the frame that brings them") {
  Begins({.diamonds = 0});
  BillingController::Instance->InitiatePurchase("sh_starter_pack", 0, false);
  WaitsUntil("the diamonds are there", [] { return Has(AwardType::cash) > 0; });
  // Takes whatever has arrived in that very frame and restarts without a wait between. Any pause
  // here would give the game time to save and spoil the case.
  const int diamonds = Has(AwardType::cash);
  Restarts();
  CHECK(Has(AwardType::cash) == diamonds);
}

TEST_CASE_FIXTURE(Payer, "paying: what comes about while diamonds are being bought costs nothing") {
  Begins({.diamonds = 5});
  Subject<Nothing> ripe;
  const auto payment = TheCurrencies().TryToUseResources({New<Resource>(AwardType::cash, 20)},
                                                         {.CancelObservable = ripe.Values()});
  Sees("5/20");
  // The price lapses before the diamonds arrive. With 5 + 50 = 55 he could then afford the 20, yet
  // the payment must end as Cancelled and leave all 55.
  ripe.Send({});
  CityServer().DoCheat(CheatType::cash, 50);
  TheCurrencies().AddValue(AwardType::cash, 50);
  CHECK(Ends(payment) == PayResult::Cancelled);
  CHECK(Has(AwardType::cash) == 55);
}
