#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/store.h"
#include "merge/economy/energy_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/shop_offers.h"

using namespace platform;
using namespace Vestra;
using namespace Journeys;

namespace {

MergeBoardLocal& MainBoard() { return **TheSave().DictBoardLocals.Find(MergeBoardIdent::Main); }
std::size_t WaitingItems() { return MainBoard().Stack.Size(); }

// In the shop of the lobby.
struct Shopper : Player {
  ShopItemView& Finds(std::string_view key) {
    ShopController::ShowShop(DataShop::EntryOf(key).TabID);
    Waits(0.8f);
    const auto view = UIViewController::CheckView<ShopPopup>(ShopPopup::ViewName)->GetItem(key);
    REQUIRE_MESSAGE(view, "the shop does not show ", key);
    return *view;
  }
  void Buys(std::string_view key) {
    Taps(*Finds(key).GetPurchaseButton());
    Waits(0.3f);
  }
  // Buttons of popups rest for half a second.
  void TapsCalmly(const Target& target) {
    Sees(target);
    Waits(0.6f);
    Taps(target);
  }
};

// Other words wherever the table has these.
GivenContent Changed(const std::string& table, std::string_view from, std::string_view to) {
  std::string text = *ReadContent(table);
  REQUIRE(text.contains(from));
  for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
    text.replace(at, from.size(), to);
  return GivenContent(table, std::move(text));
}

std::string FlashSale() {
  std::string goods;
  for (int i = 0; i < 6; ++i) {
    const BaseShopData entry = DataShop::GetConvertedData(Format("FlashSale_{}", i)).value();
    goods += Format("{} for {} {}, ", entry.ItemKey[0], entry.Cost, NameOf(entry.PurchaseType));
  }
  return goods;
}

Ostrel::BankWindow& Bank() {
  return dynamic_cast<Ostrel::BankWindow&>(*Ostrel::TheWindows().CurrentWindow());
}

}  // namespace

TEST_CASE_FIXTURE(Shopper, "shop: the guide leads to a first gift, and from there to the stack") {
  Begins({.level = 3, .ordersUpTo = 1040, .coins = 100, .save = [](UserData& save) {
            save.Tutorial->GetStep(TutorialStep::ShopPurchase).Set(false);
            LayOut(save, {ItemType::huayuan_gongjuxiang_04});
          }});
  Taps(Named("Left/Shop"));
  Buys("FlashSale_0");  // before the guide gives it to him
  PressesBack();
  GoesToBoard(*this);
  Sees("There are deals now!");
  Looks("guide_button");
  Drags(At({0, 0}), At({0, 1}));
  Waits(8);
  CHECK_FALSE(GuideHandClick::IsShow());  // it would point at something else than he reads about
  Taps(Named("Parts/Shop/MergeShopButton"));
  Sees("This one costs nothing");
  Waits(1);
  Looks("guide_gift");
  CHECK(PlaceToTouch(*ShownWithName("Box/OK").front()));  // before the bank, and clear of the gift
  const Ref<Button> gift = Bank().GetItem("FlashSale_0")->GetPurchaseButton();
  CHECK(Reads(*gift) == "Free");
  TapsTwice(*gift, 0.2f);  // the next gift has a price
  Waits(1);
  CHECK(TheSave().GetGold() == 100);
  CHECK(WaitingItems() == 2);
  CHECK(Reads(*Bank().GetItem("FlashSale_0")->GetPurchaseButton()) != "Free");
  CHECK(GuideHandClick::IsEquals(Bank().GetHideButton()->Object()));
  Taps(*Bank().GetHideButton());
  Sees("What you get waits here");
  Looks("guide_stack");
  Taps(Named("Stack/StackButton"));
  SeesNo("What you get waits here");

  const std::size_t waiting = WaitingItems();
  const auto entersShop = [&] {
    Taps(Named("Parts/Shop/MergeShopButton"));
    Waits(1);
    TurnsWheel(Vector2(270, 600), -3);  // past the ninth row and the market
    Waits(0.5f);
  };
  entersShop();
  Taps(*Bank().GetItem("DailyDeals_0")->GetPurchaseButton());
  Waits(1);
  CHECK(WaitingItems() == waiting + 1);
  Looks("daily_gift");
  Restarts();
  GoesToBoard(*this);
  entersShop();
  CHECK_FALSE(Bank().GetItem("DailyDeals_0")->IsButtonOn());
  LetsPass(TimeSpan::Hours(15));
  CHECK(Bank().GetItem("DailyDeals_0")->IsButtonOn());
}

TEST_CASE_FIXTURE(Shopper,
                  "shop: the gift of the day, prices that rise and new goods last until their time") {
  const GivenContent dearerEachTime = Changed(
      "tables/shop.json", R"("SaleTypes": ["TimeRefresh"], "Cost": 3)",
      R"("SaleTypes": ["TimeRefresh", "IncreaseCost"], "Cost": 3, "Cost_IncreasedMultiple": 2, "Cost_MaxValue": 20)");
  Begins({.level = 5, .ordersUpTo = 1060, .diamonds = 300});
  Taps(Named("Left/Shop"));
  Buys("DailyDeals_0");
  CHECK(Reads(Finds("DailyDeals_0")).contains("Sold out"));
  Buys("DailyDeals_5");
  CHECK(WaitingItems() == 2);
  Looks("deals");

  Finds("FlashSale_0");
  const std::string before = FlashSale();
  const DateTime end = TheSave().Shop->GetEndTime("FlashSale_0");
  Taps("New goods");
  Sees("4/5");
  Looks("flash_sale");
  const std::string drawn = FlashSale();
  CHECK(drawn != before);
  CHECK(TheSave().GetJewel() == 270);

  for (const int price : {3, 6, 12, 20, 20}) {
    const int diamonds = TheSave().GetJewel(), energy = TheSave().GetEnergy();
    Buys("Energy_0");
    CHECK(TheSave().GetJewel() == diamonds - price);
    CHECK(TheSave().GetEnergy() >= energy + 30);
  }
  Looks("energy");
  CHECK(TheSave().Shop->GetPurchaseCount("Energy_0") == 5);

  IsKilled();
  CHECK_FALSE(Finds("DailyDeals_0").IsButtonOn());
  Finds("FlashSale_0");
  CHECK(FlashSale() == drawn);
  CHECK(TheSave().Shop->GetEndTime("FlashSale_0") == end);

  Finds("DailyDeals_0");
  LetsPass(TimeSpan::Days(1));
  CHECK(Finds("DailyDeals_0").IsButtonOn());
  CHECK(Reads(*Finds("Energy_0").GetPurchaseButton()) == "3");
}

TEST_CASE_FIXTURE(Shopper,
                  "shop: goods that come under the finger are not bought with the tap for the last ones") {
  Begins({.level = 5, .ordersUpTo = 1060, .coins = 1000, .diamonds = 300});
  const std::string slot = "FlashSale_1";
  Button& price = *Finds(slot).GetPurchaseButton();
  LetsPass(TheSave().Shop->GetEndTime(slot) - DateTime::Now() - TimeSpan::Seconds(2));
  const std::string before = FlashSale();
  WaitsUntil("the goods change", [&] { return FlashSale() != before; });
  TapsAtOnce(price);
  Waits(1);
  CHECK(TheSave().Shop->GetPurchaseCount(slot) == 0);
  Taps(price);
  Waits(0.3f);
  CHECK(TheSave().Shop->GetPurchaseCount(slot) == 1);
}

TEST_CASE_FIXTURE(Shopper, "shop: what is bought stays bought in the long night that ends summer time") {
  clock.TravelTo("Europe/London");
  clock.Set(DateTime(2027, 10, 31, 0, 5));
  Begins({.level = 5, .ordersUpTo = 1060, .coins = 1000, .diamonds = 300});
  Buys("FlashSale_0");
  Finds("FlashSale_0");
  CHECK(TheSave().Shop->GetPurchaseCount("FlashSale_0") == 1);
}

TEST_CASE_FIXTURE(Shopper, "shop: the store's goods come once, also when the game ends before they do") {
  Begins({.level = 5, .ordersUpTo = 1060, .diamonds = 0});
  WillCancel(*this);
  Buys("Diamonds_0");
  Waits(1);
  Looks("diamonds");
  CHECK(TheSave().GetJewel() == 0);

  Finds("LimitedTime_0");
  Looks("limited");
  Buys("LimitedTime_0");
  WaitsUntil("the bundle has come", [] { return TheSave().GetJewel() == 150; });
  CHECK(WaitingItems() == 2);
  CHECK_FALSE(UIViewController::CheckView<ShopPopup>(ShopPopup::ViewName)->GetItem("LimitedTime_0"));
  PressesBack();
  LetsPass(TimeSpan::Hours(13));

  TapsAtOnce(*Finds("LimitedTime_1").GetPurchaseButton());
  WaitsUntil("the store has the money", [&] { return !services->memory->purchases.empty(); });
  IsKilled(TimeSpan::Hours(40));  // by now it would be the next bundle's turn
  WaitsUntil("what was paid for has come", [] { return TheSave().GetJewel() == 480; });
  Waits(1);
  Restarts();
  Waits(2);
  CHECK(TheSave().GetJewel() == 480);
  CHECK(TheSave().Shop->IsPayUser());
  CHECK(Finds("LimitedTime_2").IsButtonOn());
}

TEST_CASE_FIXTURE(Shopper, "shop: five films a day bring energy, and the booster is sold once") {
  Begins({.level = 5, .ordersUpTo = 1060, .diamonds = 100, .energy = 120});
  for (int film = 1; film <= 5; ++film) {
    Taps(Named("Left/Energy"));
    if (film == 1) Waits(1), Looks("buy_energy");
    TapsCalmly("Watch");
    WaitsUntil("the film has paid", [film] { return TheSave().GetEnergy() == 120 + 10 * film; }, 20);
  }
  Taps(Named("Left/Energy"));
  TapsCalmly(Named("Booster/Buy"));
  Waits(1);
  Looks("booster");
  Taps(Named("Content/Buy"));
  Waits(1);
  CHECK(TheSave().GetJewel() == 20);
  CHECK(TheSave().Shop->CheckEnergyBooster());
  Sees("More energy");
  CHECK_FALSE(CanSee("Watch"));
  CHECK_FALSE(CanSee("Double speed"));
  PressesBack();
  LetsPass(TimeSpan::Days(1));
  UIViewController::ShowView("BuyEventBoard");  // where a new day begins for all that is sold
  Waits(1);
  PressesBack();
  Taps(Named("Left/Energy"));
  Sees("Watch");
  PressesBack();
  CHECK(EnergyController::Instance->GetChargeTime() == TimeSpan::Minutes(1));
  CHECK(TheSave().Shop->GetEnergyBoosterExpiredTime() > DateTime::Now().AddDays(1.9));
  GoesToBoard(*this);
  Looks("boosted");
  Taps(Named("Parts/Energy/Film"));  // it pays also who has enough
  WaitsUntil("the film is offered", [] { return Ostrel::TheWindows().IsAnyWindowOpen(); });
  Waits(1);
  PressesBack();
  EnergyController::Instance->UseEnergy(TheSave().GetEnergy() - 10, AnalyticsController::EnergySpent::Cheat);
  LetsPass(TimeSpan::Minutes(20));
  CHECK(std::abs(TheSave().GetEnergy() - 30) <= 1);  // twice as fast as the city
  LetsPass(TimeSpan::Hours(3));
  Waits(1);
  Restarts();
  CHECK(TheSave().GetEnergy() == 100);  // and no further than that
  const DateTime end = TheSave().Shop->GetEnergyBoosterExpiredTime();
  Restarts(end - DateTime::Now() - TimeSpan::Minutes(30));
  EnergyController::Instance->UseEnergy(TheSave().GetEnergy() - 10, AnalyticsController::EnergySpent::Cheat);
  Waits(1);
  Restarts(TimeSpan::Minutes(40));  // it ends meanwhile
  CHECK(std::abs(TheSave().GetEnergy() - 45) <= 1);
  CHECK(EnergyController::Instance->GetChargeTime() == TimeSpan::Minutes(2));
}

TEST_CASE_FIXTURE(Shopper, "shop: the ninth row offers itself once, and stays when it is bought") {
  Begins({.level = 6, .ordersUpTo = 1060, .getsOffers = true});
  Taps(Named("Left/Shop"));
  Taps(Named("Panel/Close"));
  Waits(1);
  Taps(Named("ButtonBoardMain"));
  Sees("Seven more places");
  Waits(1);
  Looks("ninth_row");
  Taps(Named("Panel/Close"));
  Taps("Row 9");
  TapsCalmly(Named("Content/Buy"));
  SeesNo("Row 9");
  Waits(2);
  Looks("nine_rows");
  Taps(Named("Parts/Shop/MergeShopButton"));
  Sees("The market");
  CHECK_FALSE(Bank().GetItem("BoardExpand_0"));
  Restarts(TimeSpan::Days(400));
  DataShop::GetAppearedDatas();
  CHECK(TheSave().Shop->CheckBoardExpand());
}

TEST_CASE_FIXTURE(Shopper, "shop: who has never paid skips a wait for a film, from his second week on") {
  // A film pays only for waits that cost more than those of the toolboxes do.
  const GivenContent dearToolboxes =
      Changed("tables/item_features.json", R"("SpeedUpJewel": [2])", R"("SpeedUpJewel": [16])");
  Begins({.level = 5, .ordersUpTo = 1060, .save = [](UserData& save) {
            save.FirstAccessDate = DateTime::Now().AddDays(-7);
            LayOut(save, {ItemType::huayuan_gongjuxiang_10, ItemType::huayuan_gongjuxiang_09});
            auto& cells = (*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
            for (const int column : {0, 1})
              cells[column][0]->ReachingItemProduct = New<ReachingItemProductLocal>();
          }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Taps(Named("Buttons/Film"));
  WaitsUntil(
      "the toolbox is full",
      [] { return MainBoard().BoardItems[0][0]->ReachingItemProduct->ProductAmount.Get() > 0; }, 20);
  Taps(At({1, 0}));
  Waits(1);
  CHECK_FALSE(CanSee(Named("Buttons/Film")));

  LetsPass(TimeSpan::Minutes(201));
  MainBoard().BoardItems[1][0]->ReachingItemProduct->ProductAmount.Set(1);
  Taps(At({1, 0}));
  Sees(Named("Buttons/Film"));
}
