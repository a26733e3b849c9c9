#include <doctest/doctest.h>

#include "journeys/kit/board.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_views.h"
#include "merge/board/board_cells.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_buff_local.h"
#include "merge/economy/energy_controller.h"
#include "merge/quests/quest_needs.h"
#include "merge/shop/shop_controller.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/authored_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/shop/data_shop.h"
#include "ui/popups/ui_view_controller.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;

struct PassHolder : Player {
  static PeriodicalEventController& Botanical() { return *PeriodicalEventController::Instance; }
  static void HasPoints(const char* event, int points) {
    TheSave().LobbyEventLocal->GetEventPoint(event).Set(points);
  }

  void TakesGift(const Target& button = "Collect") {
    Taps(button);
    WaitsUntil("the gift is shown", [] { return UIViewController::CheckView("GetReward"); });
    WaitsUntil("the gift has flown", [] { return !UIViewController::CheckView("GetReward"); });
    Waits(1);
  }
  void Buys(const char* price) {
    Sees(price);
    Waits(1);
    Looks("ticket");
    Taps(price);
    SeesNo(price);
  }
  void ComesOnFriday() {
    Begins({.ordersUpTo = 1060,
            .save =
                [](UserData& save) {  // he knows the lotus of the year before
                  save.Quest->Completed.Add(36590);
                  PeriodicalEventLocal& event = *save.PeriodicalEventLocal;
                  event.EventKey.Set("Botanical_0");
                  event.EventCompletedPassIndex = 0;
                  const auto pass = event.GetPass(1, DateTime(2026, 8, 1));
                  pass->IsVip.Set(true);
                  pass->GetRewardStep.Add(1);
                },
            .joinsPasses = true});
    Restarts(TimeSpan::Days(1));
    Sees("The botanists are coming");
    Waits(1);
    Looks("notice");
    LetsPass(TimeSpan::Days(1));
    Sees("Grandmother had a magnolia");
    HearsItOut(*this);
  }
  void ComesAtChristmas() {
    Begins({.ordersUpTo = 1060,
            .diamonds = 10,
            .save = KnowsTheEvents,
            .joinsLobbyEvents = true,
            .joinsPasses = true});
    TheSave().Quest->Completed.Add(1250);
    Restarts(TimeSpan::Days(31));
    Sees("Let us begin at the gate");
    HearsItOut(*this);
    Sees("The winter market has set up");
    HearsItOut(*this);
  }
};

TEST_CASE_FIXTURE(PassHolder,
                  "passes: in the season orders and items unlock a step, and a ticket is bought") {
  using enum ItemType;
  Begins({.ordersUpTo = 1060,
          .energy = 10,
          .save =
              [](UserData& save) {  // he has had a season before
                save.SeasonPass->Name = "Autumn_0";
                save.SeasonPass->Exp.Set(99);
                save.SeasonPass->IsVip.Set(true);
                save.SeasonPass->GetRewardStep.Add(0);
              },
          .joinsPasses = true});
  TheSave().Quest->Completed.Add(1250);
  Waits(2);
  CHECK_FALSE(CanSee(Named("SeasonBoard")));  // it belongs to Christmas
  Restarts(TimeSpan::Days(31));
  Sees("The winter market has set up");
  HearsItOut(*this);
  Taps(Named("SeasonBoard"));
  Sees(Named("SeasonOrders"));
  Waits(1);
  Drags(At({2, 3}), At({3, 5}));
  Waits(1);
  Looks("board");
  const int coins = TheSave().GetGold();
  Taps(Named("SeasonOrders"));
  Sees("Give");
  Waits(1);
  Looks("orders");
  Taps("Give");
  CHECK(TheSave().SeasonPass->Exp.Get() == 10);
  CHECK(TheSave().GetGold() == coins + 20);
  Taps(Named("Panel/Close"));

  Taps(Named("SeasonStrip/SeasonSteps"));
  Sees("Play");
  TakesGift();
  Looks("steps");
  Taps(Named("Panel/Close"));
  TheBoard().ItemContentManager->CreateReplace(lazhu_02, {3, 6});
  CHECK(TheSave().SeasonPass->GetRewardStep.Get() == std::vector{0});

  Restarts();
  GoesToBoard(*this);
  Taps(Named("QuestButton"));
  Sees("Winter market");
  Waits(1);
  Looks("list");
  Taps("Play");
  Taps(Named("SeasonStrip/SeasonSteps"));
  Taps("Unlock");
  Waits(2);
  CHECK(TheSave().SeasonPass->UnlockStep.Get() == 1);
  Looks("unlocked");
  UIViewController::GetView<SeasonStepPopup>("SeasonStep")->Show(12);
  Sees("14");
  Waits(1);
  Looks("far");
  Taps(Named("Golden"));
  Buys("9.99");
  Sees("Winter market");
  IsKilled();
  CHECK(TheSave().SeasonPass->IsVip.Get());
  CHECK(TheSave().ProductBuff->BuffPer.Get() == 0.2f);
  CHECK(TheSave().SeasonPass->GetRewardStepVip.Get() == std::vector{0});
  Taps(Named("Right/SeasonSteps"));
  TakesGift(Named("Golden/Take"));
  CHECK(TheSave().LobbyObjectData->HaveObject("Christmas_0_FlowerGardenEvent_MerryGoRound"));
  Looks("decoration");
  Sees("Winter market");
  CHECK(TheSave().GetEnergy() >= 100);
  LetsPass(TimeSpan::Days(28));
  SeesNo(Named("SeasonBoard"));
}

TEST_CASE_FIXTURE(PassHolder,
                  "passes: after the spring the rest is paid, and the ticket is offered once more") {
  Begins({.ordersUpTo = 1060, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(62));
  HasPoints("Spring_0", 55);
  const int energy = TheSave().GetEnergy(), coins = TheSave().GetGold();
  Taps(Named("SpringPass"));
  Sees("5 / 40");
  TakesGift();
  Looks("spring");
  Taps(Named("Panel/Close"));
  GoesToBoard(*this);
  Taps(Named("QuestButton"));
  Sees("Spring pass");
  Taps("Play");
  Sees("5 / 40");

  Restarts(TimeSpan::Days(7));
  Waits(2);
  Looks("spring is over");
  Taps("Collect");
  Sees("Collect all");
  CHECK(TheSave().GetEnergy() == energy + 60);
  CHECK(TheSave().GetGold() == coins + 100);
  PressesBack();
  Waits(2);
  Looks("guide");
  Taps("Collect all");
  Sees("Your last chance");
  Waits(1);
  EnergyController& energies = *EnergyController::Instance;
  energies.SetEnergyIncMax(DateTime::Now(), DateTime::Now() + TimeSpan::Days(9));  // by the season's ticket
  Taps("7.99");
  Taps("Buy it");
  Taps("Collect all");
  CHECK(TheSave().LobbyObjectData->HaveObject("Spring_0_FlowerGardenEvent_FlowerDancer"));
  CHECK(energies.EnergyIncMax.Get());
  CHECK(TheSave().GetGold() == coins + 500);
  Waits(2);
  Taps(Named("Panel/Close"));
  UIViewController::ShowView("Shop");
  Sees("Golden Easter ticket");
  Waits(1);
  Looks("shop");
  UIViewController::Instance->HideAll();

  HasPoints("Easter_0", 60);
  Taps(Named("EasterPass"));
  Sees("Egg hunt");
  Waits(1);
  Looks("easter");
  TakesGift(Named("Next/Take"));
  TakesGift(Named("Next/Take"));
  SeesNo(Named("Next/Take"));
  CHECK(TheSave().GetGold() == coins + 600);
  Taps(Named("Panel/Close"));
  Restarts(TimeSpan::Days(14));
  Waits(2);
  Looks("easter is over");
  Taps("Collect");
}

TEST_CASE_FIXTURE(PassHolder, "passes: the botanical pass of one week is settled before the next begins") {
  ComesOnFriday();
  CHECK((!Botanical().IsPassVip() && !Botanical().IsEventComplete()));
  Botanical().AddPassEXP(55, {540, 900, 0});
  Waits(1);
  Looks("leaves");
  Waits(3);
  UIViewController::ShowView("Shop");
  Sees("Golden botanical ticket");
  Waits(1);
  Looks("shop");
  UIViewController::Instance->HideAll();
  Taps(Named("BotanicalPass"));
  TakesGift();
  Taps(Named("Titles/Buy"));
  Buys("5.99");
  CHECK(Botanical().IsPassVip());
  CHECK(TheSave().InventoryAmountPeriodicalEvent.Get() == 1);
  Waits(3);
  Looks("pass");

  const int diamonds = TheSave().GetJewel(), week = Botanical().GetPassIndex();
  Restarts(TimeSpan::Days(7));
  Botanical().AddPassEXP(12);  // for the new one, which waits
  CHECK(Botanical().GetPassEXP().Get() == 55);
  Taps("Collect all");
  Sees("You hold the golden ticket");
  Taps("Collect all");
  Sees("12 / 15");  // twice he has not come far, so this pass is easier
  CHECK(TheSave().GetJewel() == diamonds + 10);
  CHECK(TheSave().PeriodicalEventLocal->LatestPlayingPassIndex == week + 1);
  CHECK(Botanical().IsVipPurchasable("PeriodicalPass_Inventory_1"));
}

TEST_CASE_FIXTURE(PassHolder, "passes: who plants in the garden earns the leaves that the flower shows") {
  ComesOnFriday();
  const ItemType tulip = ItemType::hua_yujinxiang_04;
  ItemCollectionController::Instance->AddCollection(tulip);
  for (int i = 0; i < 2; ++i) FlowerGardenInventoryController::Instance->AddItem(tulip);
  GoesToGarden(*this);
  HoldsChangeable(*this, "FlowerGardenCustom", 5);
  Taps("2/2");
  Waits(1);
  Looks("leaves promised");
  Taps("Keep it");
  WaitsUntil("it is planted", [&] { return ItemDataUtils::GetTotalItemCount(tulip) == 0; });
  CHECK(Botanical().GetPassEXP().Get() == 12);
}

TEST_CASE_FIXTURE(PassHolder, "passes: a golden ticket that was paid for as the game ended is still his") {
  ComesOnFriday();
  const auto shop = ShopController::Instance;
  shop->TryPurchase(DataShop::EntryOf("PeriodicalPass_Inventory_1"), "Shop").OwnedBy(shop);
  WaitsUntil("the store has the money", [&] { return !services->memory->purchases.empty(); });
  IsKilled();
  WaitsUntil("he holds the ticket", [] { return Botanical().IsPassVip(); });
  CHECK(TheSave().InventoryAmountPeriodicalEvent.Get() == 1);
}

TEST_CASE_FIXTURE(PassHolder,
                  "passes: a clock that was a year wrong for one start takes no botanical ticket") {
  ComesOnFriday();
  Botanical().AddPassEXP(55);
  Waits(1);
  Taps(Named("BotanicalPass"));
  Taps(Named("Titles/Buy"));
  Buys("5.99");
  const std::string event = Botanical().GetEventKey();

  Restarts(TimeSpan::Days(365));
  Taps("Collect all");
  WaitsUntil("another plant is grown",
             [&] { return Botanical().GetEventLocalData().EventKey.Get() != event; });
  CHECK((!Botanical().IsPassVip() && Botanical().GetPassEXP().Get() == 0));
  Waits(3);
  const int coins = TheSave().GetGold(), diamonds = TheSave().GetJewel();
  for (const int days : {-365, 0}) {
    Restarts(TimeSpan::Days(days));
    CHECK(Botanical().GetEventKey() == event);
    CHECK(Botanical().IsPassVip());
    CHECK(Botanical().GetPassEXP().Get() == 55);
    CHECK_FALSE(Botanical().HasUnreceivedReward());  // he has them
  }
  CHECK((TheSave().GetGold() == coins && TheSave().GetJewel() == diamonds));
  Restarts(TimeSpan::Days(7));
  CHECK((!Botanical().IsPassVip() && Botanical().GetPassEXP().Get() == 0));
}

TEST_CASE_FIXTURE(PassHolder, "passes: the magnolia begins anew when it comes again after two years") {
  ComesOnFriday();
  Botanical().AddPassEXP(55);
  Waits(1);
  const std::string event = Botanical().GetEventKey();
  Restarts(TimeSpan::Days(2 * 364));
  Taps("Collect all");
  Waits(3);
  CHECK(Botanical().GetEventKey() == event);
  CHECK(Botanical().GetPassEXP().Get() == 0);
  Restarts();
  CHECK_FALSE(Botanical().HasUnreceivedReward());
  Restarts(TimeSpan::Days(-2 * 364));  // his clock was wrong
  CHECK(Botanical().GetPassEXP().Get() == 55);
}

TEST_CASE_FIXTURE(PassHolder, "passes: the twelfth plant opens the book, which pays once") {
  using enum ItemType;
  ComesOnFriday();
  for (const ItemType plant : DataItem::GetItemTypes(ItemCategory::zhiwu_mulan)) {
    if (plant != zhiwu_mulan_12) ItemCollectionController::Instance->AddCollection(plant);
  }
  LayOut(TheSave(), {zhiwu_mulan_11, zhiwu_mulan_11});
  Restarts();
  Taps(Named("BotanicalPass"));
  Taps("Book of plants");
  Sees("Merge its seeds on your board");
  Sees(Named("A/Lock"));  // another year
  Waits(1);
  Looks("book");
  const std::string language(Terms::Language());
  Terms::SetLanguage("Arabic");
  CHECK(Botanical().GetEventPassDayOfWeekStr(true) == ShapeArabic("جمعة، سبت، أحد"));
  Terms::SetLanguage(language);
  Restarts();

  const int diamonds = TheSave().GetJewel();
  GoesToBoard(*this);
  Drags(At({0, 0}), At({1, 0}));
  Taps("Collect");
  CHECK(TheSave().GetJewel() == diamonds + 100);
  CHECK(Botanical().IsEventComplete());
  CHECK(TheSave().LobbyObjectData->HaveObject("Botanical_1_FlowerGardenEvent_Magnolia"));
  Restarts();
  Taps(Named("Right/Botanical"));
  Sees(Named("PutUp"));
  Waits(1);
  Looks("reward taken");
  Taps(Named("PutUp"));
  WaitsUntil("he can choose it", [] { return UIViewController::CheckView("ChangeObject"); });
  Waits(2);
  Looks("planting");
}

TEST_CASE_FIXTURE(PassHolder, "passes: what was bought at the winter market waits at home when it is over") {
  int days;
  SUBCASE("the day after") { days = 29; }
  SUBCASE("a year later, when it opens again") { days = DaysOfYear; }
  ComesAtChristmas();
  Taps(Named("SeasonBoard"));
  Sees(Named("SeasonOrders"));
  Waits(1);
  Taps(Named("Shop/MergeShopButton"));
  Sees("Lunch box");
  Waits(1);
  Looks("goods");
  for (int boxes = 0; boxes < 2; ++boxes) {
    Taps("5");
    Waits(2);
  }
  PressesBack();
  Taps(Named("Stack/StackButton"));  // one lies on the board, the other still waits
  Waits(1);
  Restarts(TimeSpan::Days(days));
  Waits(2);
  CHECK(ItemDataUtils::GetQueueItemCount(ItemType::huoli_hezi_01) == 2);
  CHECK(CountUsableItems(MergeBoardIdent::Season, ItemType::huoli_hezi_01) == 0);
}

TEST_CASE_FIXTURE(PassHolder, "passes: the winter market takes and sells nothing once it is over") {
  ComesAtChristmas();
  Taps(Named("SeasonBoard"));
  Sees(Named("SeasonOrders"));
  Waits(1);
  Drags(At({2, 3}), At({3, 5}));
  Waits(1);
  TheBoard().ItemContentManager->CreateReplace(ItemType::Gold_01,
                                               *TheBoard().SlotManager->GetEmptyAnyRandom());
  Taps(Named("SeasonOrders"));
  Sees("Give");
  LetsPass(TheSave().SeasonPass->EndTime.Get() - DateTime::Now() + TimeSpan::Seconds(2));
  Sees("The event is over. Thank you for taking part!");
  Looks("over");
  CHECK_FALSE(CanSee("Give"));
  PressesBack();
  Taps(Named("SeasonOrders"));
  Sees("The event is over. Thank you for taking part!");
  CHECK(TheSave().SeasonPass->Exp.Get() == 0);
  PressesBack();
  Waits(1);
  const int energy = TheSave().GetEnergy();
  for (int taps = 0; taps < 2; ++taps) Taps(At(CellOf(ItemType::liwu_dianpu_03)));
  Sees("This event is over.");
  Looks("stall");
  CHECK(TheSave().GetEnergy() == energy);
  Taps(Named("SeasonStrip/SeasonSteps"));
  Sees("Golden ticket");
  CHECK_FALSE(CanSee(Named("Titles/Buy")));  // he has unlocked no step
  Taps(Named("Row(Clone)/Golden"));
  Waits(1);
  Looks("steps");
  CHECK_FALSE(CanSee("9.99"));
  UIViewController::ShowView("SeasonPassPurchase");  // as if it had been open since before
  Waits(1);
  Taps("9.99");
  Sees("OK");
  Looks("ticket");
  Taps("OK");
  PressesBack();
  PressesBack();
  WaitsUntil("his coin has come home",
             [] { return ItemDataUtils::GetQueueItemCount(ItemType::Gold_01) > 0; });
}

TEST_CASE_FIXTURE(PassHolder, "passes: after Christmas the season's gifts are handed out") {
  ComesAtChristmas();
  TheSave().SeasonPass->Exp.Set(30);
  TheSave().SeasonPass->UnlockStep.Set(2);
  Restarts(TimeSpan::Days(27));
  const int coins = TheSave().GetGold();
  Restarts(TimeSpan::Days(3));
  Sees("Collect all");
  Waits(1);
  Taps("Collect");  // on one of the gifts
  SeesNo("Collect all");
  CHECK(TheSave().GetGold() == coins + 100);
  Sees("Your last chance");
  Waits(1);
  Taps("9.99");
  Taps("Buy it");
  Taps("Collect all");
  CHECK(TheSave().LobbyObjectData->HaveObject("Christmas_0_FlowerGardenEvent_MerryGoRound"));
  SeesNo(Named("Right/SeasonSteps"));
}

TEST_CASE_FIXTURE(PassHolder,
                  "passes: who earned nothing at the winter market is led to its gift just once") {
  ComesAtChristmas();
  HasPoints("Christmas_0", 120);
  Restarts(TimeSpan::Days(30));
  Taps("Collect all");
  SeesNo("Collect all");
  Restarts();
  WaitsUntil("Christmas is over", [] { return UIViewController::CheckView("ChristmasEnd"); });
  Taps("Collect");
  Waits(3);
  CHECK_FALSE(UIViewController::CheckView("SeasonStep"));
}

TEST_CASE_FIXTURE(PassHolder, "passes: the botanists explain themselves, and bring another plant each year") {
  ComesOnFriday();
  Botanical().AddPassEXP(25);
  for (const char* page : {"TutorialEventPeriodical", "TutorialEventPeriodicalStart",
                           "TutorialOpenBotanicalGarden", "PeriodicalBook"}) {
    UIViewController::ShowView(page);
    Waits(1);
    Looks(page);
    Taps("OK");
  }
  Taps(Named("BotanicalPass"));
  Sees(Named("Titles/Buy"));
  LetsPass(TimeSpan::Days(3));
  SeesNo(Named("Titles/Buy"));
  PressesBack();
  ShopController::Instance->PurchasedMsg_Force("PeriodicalPass_Normal_1");  // the payment took so long
  CHECK(Botanical().IsPassVip());
  LetsPass(TimeSpan::Days(361));
  Botanical().AddPassEXP(12);  // for the new plant, which waits
  Restarts();
  Taps("Collect all");
  Taps("Collect all");
  Sees("12 / 20");
  CHECK(ItemDataUtils::GetTotalItemCount(ItemType::mulan_zhongzi_hezi_01) == 1);
  Taps("Book of plants");
  Taps("Lotus");
  Looks("lotus");
  Restarts(TimeSpan::Days(364));
  CHECK(Botanical().GetEventKey() == "Botanical_1");
}

}  // namespace
}  // namespace Journeys
