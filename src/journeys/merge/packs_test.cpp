#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/island/island_popups.h"
#include "merge/shop/packs/event_packs.h"
#include "merge/shop/piggy_bank/piggy_bank_views.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"

using namespace platform;
using namespace Vestra;
using namespace Journeys;

namespace {

std::size_t WaitingItems() { return (*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->Stack.Size(); }

struct Buyer : Player {
  // Buttons of popups rest for half a second.
  void Buys(const Target& button = Named("Content/Buy")) {
    Sees(button);
    Waits(0.6f);
    Taps(button);
    Waits(1.5f);
  }
  void Opens(std::string_view offer) {
    const auto shop = ShopController::Instance;
    TheSave().Shop->RemoveAdvanced(offer);
    shop->ShowShopAdvancedPopup(GDEDataManager::Get<GDEShop_AdvancedData>(offer)).OwnedBy(shop);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Buyer, "packs: the starter pack comes with its order, and goes when it is bought") {
  Begins({.level = 6, .ordersUpTo = 1380, .diamonds = 0, .save = [](UserData& save) {
            save.Shop->SetEndTime("StarterPack_0", {});
          }});
  CHECK_FALSE(CanSee(Named("Right/StarterPack")));
  REQUIRE(TheOrders().CompleteQuest_Force(1390));
  Sees("Welcome, neighbour!", 30);
  Sees("2d 23h");
  Waits(1);
  Looks("starter");
  Taps(Named("Panel/Close"));
  Waits(1);
  Looks("starter_button");

  const std::size_t waiting = WaitingItems();
  Taps(Named("Right/StarterPack"));
  Buys();
  CHECK(TheSave().GetJewel() == 250);
  CHECK(WaitingItems() == waiting + 4);
  CHECK(TheSave().InventoryAmountStarterPack.Get() == 5);
  Sees(Named("Left/Settings"));
  CHECK_FALSE(CanSee(Named("Right/StarterPack")));
}

TEST_CASE_FIXTURE(Buyer, "packs: the booster pack comes with its order, but not over a new level") {
  Begins({.ordersUpTo = 1450, .save = [](UserData& save) { LayOut(save, {ItemType::XP_04}); }});
  GoesToBoard(*this);
  REQUIRE(TheOrders().CompleteQuest_Force(1460));
  for (int tap = 0; tap < 2; ++tap) Taps(At({0, 0}));
  Sees("A new level!");
  Waits(5);
  CHECK_FALSE(CanSee("Full speed"));
  Taps("Collect");
  Waits(1);
  Taps("Town");
  Sees("Full speed");
}

TEST_CASE_FIXTURE(Buyer, "packs: an offer waits for the lobby, lasts over a restart, and ends in time") {
  Begins({.level = 6, .ordersUpTo = 1060, .save = [](UserData& save) {
            save.Shop->RemoveAdvanced("GardenerPack_0");
          }});
  GoesToBoard(*this);
  TheSave().Level.Set(7);
  Waits(2);
  const DateTime end = TheSave().Shop->GetAdvancedExpiredDate("GardenerPack_0");
  CHECK(end > DateTime::Now() + TimeSpan::Hours(47));
  CHECK_FALSE(CanSee("Green fingers"));
  Taps("Town");
  Sees("Green fingers");
  Waits(1);
  Looks("offer");
  Taps(Named("Panel/Close"));

  Restarts(TimeSpan::Hours(1));
  CHECK(TheSave().Shop->GetAdvancedExpiredDate("GardenerPack_0") == end);
  Taps(Named("Right/ButtonBuyItemTime(Clone)"));
  Sees("Green fingers");
  LetsPass(TimeSpan::Hours(47));
  SeesNo("Green fingers");
  Sees(Named("Left/Settings"));
  CHECK_FALSE(CanSee(Named("Right/ButtonBuyItemTime(Clone)")));
}

TEST_CASE_FIXTURE(Buyer, "packs: after two windows an offer gives him time, and opens at once for his tap") {
  Begins({.level = 7, .ordersUpTo = 1060, .getsOffers = true});
  for (int window = 0; window < 2; ++window) {
    Taps(Named("Left/Shop"));
    Taps(Named("Panel/Close"));
  }
  Waits(5);
  CHECK_FALSE(CanSee("Green fingers"));
  LetsPass(TimeSpan::Minutes(6));
  Sees("Green fingers", 30);
  Taps(Named("Panel/Close"));
  SeesNo("Green fingers");
  Taps(Named("Right/ButtonBuyItemTime(Clone)"));
  Sees("Green fingers");
}

TEST_CASE_FIXTURE(
    Buyer, "packs: an offer that opened while the clock was ahead begins anew, and waits for a true one") {
  Begins({.level = 7, .ordersUpTo = 1060, .save = [](UserData& save) {
            save.Shop->RemoveAdvanced("GardenerPack_0");
            save.Shop->SetEndTime("StarterPack_0", DateTime::Now().AddDays(3));
          }});
  const Named offer{"Right/ButtonBuyItemTime(Clone)"}, starter{"Right/StarterPack"};
  Sees("Green fingers");
  Taps(Named("Panel/Close"));
  for (const int years : {-27, 26}) {  // to a dead clock, and to one that is right
    Waits(1);
    Restarts(TimeSpan::Days(365 * years));
    Waits(3);
    CHECK(CanSee(offer) == (years > 0));
    CHECK(CanSee(starter) == (years > 0));
  }
  Taps(offer);
  Sees("1d 23h");
  Taps(Named("Panel/Close"));
  Taps(starter);
  Sees("2d 23h");
}

TEST_CASE_FIXTURE(Buyer, "packs: who looks into the shop again and again is reminded of an offer") {
  Begins({.level = 7, .ordersUpTo = 1060, .save = [](UserData& save) {
            save.Shop->RemoveAdvanced("GardenerPack_0");
          }});
  Sees("Green fingers");
  Taps(Named("Panel/Close"));
  LetsPass(TimeSpan::Hours(13));
  for (int visit = 0; visit < 3; ++visit) {
    CHECK_FALSE(CanSee("Green fingers"));
    Taps(Named("Left/Shop"));
    Taps(Named("Panel/Close"));
  }
  Sees("Green fingers");
}

TEST_CASE_FIXTURE(Buyer, "packs: a letter to the island is answered with an offer") {
  Begins({.level = 8, .ordersUpTo = 1380, .save = [](UserData& save) {
            LayOut(save, {ItemType::bolirongqi_04, ItemType::dasao_gongju_04, ItemType::bolirongqi_03});
          }});
  GoesToBoard(*this);
  Taps(Named("QuestButton"));
  Taps("Deliver");
  Sees("Message in a bottle");
  Waits(1);
  Looks("letter");
  Taps("Deliver");
  Sees("An island in the lake");
  Waits(1);
  Looks("island");
  Buys();
  GoesToBoard(*this);
  Taps(Named("QuestButton"));
  Taps("Deliver");
  Sees("A night on the island");
  Waits(1);
  Looks("island_order");
  Taps("Deliver");
  GoesToGarden(*this);
  LooksAt(*this, "MysteryIsland/Tent");
  Sees(Named("MysteryIsland/Tent"));
  Looks("island_tent");
}

TEST_CASE_FIXTURE(Buyer, "packs: a decoration comes with its pack and is the player's for good") {
  Begins({.level = 10, .ordersUpTo = 1430, .diamonds = 0, .save = [](UserData& save) {
            save.Shop->RemoveAdvanced("DecorPack_0");
          }});
  Sees("A finer garden");
  Waits(1);
  Looks("decoration");
  Buys();
  Waits(3);
  Looks("decoration_bought");
  CHECK(TheSave().GetJewel() == 150);
  Restarts();
  CHECK(TheSave().LobbyObjectData->HaveObject("DecorPack_Mansion_Statue"));
  WaitsUntil("the server has told of the purchase",
             [] { return TheSave().PurchaseData->TotalPayCount() == 1; });
  CHECK(TheSave().PurchaseData->VIPTotalAmount() != VIPType::None);
  CHECK(TheSave().GetJewel() == 150);
}

TEST_CASE_FIXTURE(Buyer, "packs: a piggy bank comes with the winter, fills, and pays points for its shop") {
  Begins({.level = 8, .ordersUpTo = 1100, .diamonds = 0, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  const Named button{"PiggyBankButton(Clone)"}, flight{"ToPiggyBankEffect_PiggyBank(Clone)"};
  const auto spends = [&](int energy) {
    GoesToBoard(*this);
    for (int i = 0; i < energy; ++i)
      EnergyController::Instance->UseEnergy(1, AnalyticsController::EnergySpent::Etc);
    Taps("Town");
    Sees(flight);
    CHECK(Reads(flight) == std::to_string(energy));
    Waits(1);
    Looks("flight");
    SeesNo(flight);
    Taps(button);
  };
  const auto points = [] { return LobbyEventController::Instance->GetEventPoint(LobbyEvent::Christmas_0); };
  TheSave().Shop->RemoveAdvanced("PiggyBank_0");
  Restarts(TimeSpan::Days(20));
  CHECK_FALSE(TheSave().Shop->ContainsAdvanced("PiggyBank_0"));
  Restarts(TimeSpan::Days(10));
  Sees("Let us begin at the gate");
  HearsItOut(*this);
  EnergyController::Instance->AddEnergy(100);
  Taps(button);
  Sees("Your piggy bank");
  Waits(0.5f);
  Looks("piggy_help");
  Taps("OK");
  Taps(Named("Panel/Close"));

  spends(99);
  Buys();
  Looks("piggy_bank");
  Sees("Not full enough yet");
  CHECK(TheSave().GetJewel() == 0);
  Taps(Named("Panel/Close"));

  spends(1);
  const int before = points();
  Buys();
  CHECK(TheSave().GetJewel() == 200);
  CHECK(WaitingItems() == 1);
  CHECK(points() == before + 100);
  SeesNo(button);

  Restarts(TimeSpan::Days(30));
  Taps("Collect");
  const int coins = TheSave().GetGold();
  ShopController::Instance->PurchasedMsg_Force("PiggyBank_0");  // that the store delivers only now
  CHECK(TheSave().GetGold() == coins + 1000 + 15);
}

TEST_CASE_FIXTURE(Buyer, "packs: one basket of three, an offer that asks before it goes, and a treasure") {
  Begins({.level = 10, .ordersUpTo = 1060, .coins = 100, .diamonds = 0, .save = [](UserData& save) {
            save.Shop->RemoveAdvanced("ChoicePack_0");
          }});
  Sees("Pick a basket");
  Waits(1);
  Looks("choice");
  Buys(Named("Parts/B/Buy"));
  CHECK(TheSave().GetJewel() == 280);
  SeesNo(Named("Right/ButtonBuyItemSelect(Clone)"));

  Opens("1st_Anniv_Statue");
  Sees("A circus tent for your garden");
  Waits(1);
  Looks("anniversary");
  Taps(Named("Panel/Close"));

  Opens("LastChancePack_0");
  Taps(Named("Panel/Close"));
  Taps("Go back");
  Waits(1);
  Looks("once");
  Taps(Named("Panel/Close"));
  Taps("OK");
  Sees(Named("Left/Settings"));

  UIViewController::ShowView<TreasureRewardPopup>("TreasureReward")
      ->SetView({Currencies::Coin, 30}, {{"Diamond", 5}, {"hua_02", 1}});
  Waits(1);
  Looks("treasure");
  Taps(Named("Content/Take"));
  TapsAtOnce(Named("Content/Take"));
  Waits(1);
  CHECK(TheSave().GetGold() == 70);
  CHECK(TheSave().GetJewel() == 285);
}

TEST_CASE_FIXTURE(Buyer,
                  "packs: three candles bring their bonus once, and the season's pack comes in two sizes") {
  Begins({.level = 5, .ordersUpTo = 1100, .diamonds = 0, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(30));
  Sees("Let us begin at the gate");
  HearsItOut(*this);
  Looks("christmas_lobby");
  Taps(Named("Right/ChristmasTriple"));
  Waits(1);
  Looks("triple");
  for (const char* part : {"Parts/A/Buy", "Parts/B/Buy", "Parts/C/Buy"}) Buys(Named(part));
  CHECK(TheSave().GetJewel() == 120 + 300 + 100);
  Waits(6);
  Sees("You have the bonus!");
  Looks("triple_done");
  Taps(Named("Panel/Close"));
  UIViewController::ShowView("ChristmasTriplePack");
  Waits(1);
  CHECK(TheSave().GetJewel() == 520);
  Taps(Named("Panel/Close"));
  Sees(Named("Left/Settings"));
  CHECK_FALSE(CanSee(Named("Right/ChristmasTriple")));

  const int points = LobbyEventController::Instance->GetEventPoint(LobbyEvent::Christmas_0);
  Taps(Named("Right/ChristmasPack"));
  Sees("Santa's sack");
  Waits(1);
  Looks("season_pack");
  Buys();
  CHECK(LobbyEventController::Instance->GetEventPoint(LobbyEvent::Christmas_0) == points + 550);
  SeesNo(Named("Right/ChristmasPack"));

  for (const char* pack : {"ChristmasShopPack_0", "ChristmasChoice_0"}) {
    TheSave().Shop->SetEndTime(pack, DateTime::Now() + TimeSpan::Hours(5));
    ShowChristmasPack(DataShop::EntryOf(pack));
    Waits(1);
    Looks(pack);
    if (CanSee(Named("Preview"))) break;
    Taps(Named("Panel/Close"));
  }
  Taps(Named("Preview"));
  Sees("This is its place");
  Waits(1);
  Looks("preview");
  Taps("Back");
  SeesNo("This is its place");
}

TEST_CASE_FIXTURE(Buyer, "packs: the summer's pack goes on step by step, and its calendar advertises it") {
  Begins({.level = 9,
          .ordersUpTo = 1060,
          .diamonds = 0,
          .save =
              [](UserData& save) {
                KnowsTheEvents(save);
                for (const char* step : {"SummerPack_0", "SummerPack_1"}) save.Shop->RemoveAdvanced(step);
                save.PurchaseGroupDataLocal->SetCurrentMaxPurchasedPriceDaily(7);
              },
          .joinsLobbyEvents = true});
  Sees("Fresh from the beach");
  Taps(Named("Panel/Close"));
  Taps(Named("Right/SummerCalendar"));
  HearsItOut(*this);  // what comes before the first look at the calendar
  Waits(1);
  Looks("calendar");
  Taps("A first shell");
  Sees("Fresh from the beach");
  Waits(1);
  Looks("summer_pack");
  Buys();
  CHECK(TheSave().GetJewel() == 200);
  CHECK(ShopController::GetCurrentMaxPurchasedPriceDaily() == 8);
  Sees("The great pearl");
}

TEST_CASE_FIXTURE(Buyer, "packs: a step of the summer's pack that runs out makes way for the next one") {
  Begins({.level = 9,
          .ordersUpTo = 1060,
          .save =
              [](UserData& save) {
                KnowsTheEvents(save);
                for (const char* step : {"SummerPack_0", "SummerPack_1"}) save.Shop->RemoveAdvanced(step);
              },
          .joinsLobbyEvents = true});
  Sees("Fresh from the beach");
  Taps(Named("Panel/Close"));
  LetsPass(TimeSpan::Hours(49));
  LetsPass(TimeSpan::Days(1));
  Sees("The great pearl");
}

TEST_CASE_FIXTURE(Buyer, "packs: the time capsule tells its story, and gives its globe once") {
  Begins({.level = 10, .ordersUpTo = 1060, .diamonds = 0});
  UIViewController::ShowView("TimeCapsule");
  Waits(1);
  Looks("capsule");
  Taps(Named("Content/Open"));
  HearsItOut(*this);
  WaitsUntil("it is opened", [] { return TheSave().GetJewel() == 50; });
  Sees(Named("Left/Settings"));
  Waits(3);

  Restarts();
  CHECK(TheSave().LobbyObjectData->HaveObject("MysteryIsland_FrontGate_Main"));
  CHECK(LobbyObjectController::Instance->IsCurrentSelected("MysteryIsland_FrontGate_Main"));
  UIViewController::ShowView("TimeCapsule");
  Waits(1);
  CHECK_FALSE(CanSee(Named("Content/Open")));
}

TEST_CASE_FIXTURE(Buyer,
                  "packs: the bonus for three candles comes with the last one, also when that comes late") {
  Begins({.level = 5, .ordersUpTo = 1100, .diamonds = 0, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  for (const char* part : {"ChristmasPack_Triple_0", "ChristmasPack_Triple_1"})
    ShopController::Instance->PurchasedMsg_Force(part);
  Ostrel::BillingController::Instance->Clear();  // nobody credits any more
  Ostrel::BillingController::Instance->InitiatePurchase("sh_christmas_pack_triple_2", 0, false);
  Waits(0.5f);
  IsKilled();
  WaitsUntil("all have come", [] { return TheSave().GetJewel() == 120 + 300 + 100; });
}
