/*
 * Checks the shop's rules against small tables written out in each test and a clock that the test
 * moves by hand. Most cases share one fixture, which loads a save and finds tabs by their key. The
 * tests follow a common course: set the tables or the save, move the clock, then ask the shop's
 * code what it would show or sell. The last one drives the store's adapter from its setup to a
 * receipt.
 */
#include <functional>

#include "city/offer_windows/billing_controller.h"
#include "merge/board/flower_garden/garden_factories.h"
#include "merge/shop/energy/buy_energy_popups.h"
#include "merge/shop/packs/event_packs.h"
#include "merge/shop/piggy_bank/piggy_bank_views.h"
#include "merge/shop/store/billing_adapter.h"
#include "merge/shop/store/receipts.h"
#include "merge/shop/tabs/shop_tab_data.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "savedata/counters/daily_data.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/social/guild_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

namespace {

struct Shop : SaveWorld {
  // The controller outlives the test, so a count set by one would reach the next.
  ~Shop() { Ostrel::BillingController::Instance->PurchasesCount = 0; }

  void GoesOnTo(int hour) {
    // Counting from tomorrow's start moves the clock forward whatever the hour is now.
    const DateTime next = AppUtils::GetFlooredGameTime_Day().AddDays(1) + TimeSpan::Hours(hour);
    clock.Move(next - AppUtils::GetGameTime());
  }
  static ShopSection Tab(std::string_view key) {
    for (ShopSection& section : ShopSection::AllFor(ShopFrom::Lobby)) {
      if (section.key == key) return section;
    }
    return {};
  }

  const Ptr<UserData> save = UserProfileSaveController::Load(true);
};

// Writes the keys of each row and then a bar, with a dash for an empty slot: "W--|" is a row that
// W has to itself.
std::string Picture(const ShopSection& tab) {
  std::string rows;
  for (const ShopSection::Row& row : tab.rows) {
    for (const ShopSection::Slot& slot : row) rows += slot ? slot->Key : "-";
    rows += "|";
  }
  return rows;
}

}  // namespace

TEST_CASE_FIXTURE(Shop,
                  "tabs: rows hold three units, a short one comes first, and the cell is as high as they") {
  const GivenTables tables(
      R"({"Shop_Base": {"TabOrder": {"Var_1": ["Coins", "Empty", "DailyDeals"]}}, "Shop": {
      "a": {"Key": "a", "TabID": "Coins"}, "b": {"Key": "b", "TabID": "Coins"},
      "c": {"Key": "c", "TabID": "Coins"}, "d": {"Key": "d", "TabID": "Coins"}, "x": {"Key": "x", "TabID": "Unlisted"},
      "W": {"Key": "W", "TabID": "DailyDeals", "PrefabName": "ShopItemViewExpandBoard"},
      "e": {"Key": "e", "TabID": "DailyDeals"}}})");
  // "Empty" has no entries and "Unlisted" is not in the order, so two tabs remain. Of a to d three
  // fill a row and d is left over; W takes up a row of its own, which leaves e in the short one.
  std::vector<ShopSection> tabs = ShopSection::AllFor(ShopFrom::Lobby);
  REQUIRE(tabs.size() == 2);
  for (ShopSection& tab : tabs) tab.PutShortRowsFirst();
  CHECK(Picture(tabs[0]) == "d|abc|");
  CHECK(Picture(tabs[1]) == "e|W--|");
  CHECK(tabs[0].HeightInPopup() == 1119);
  CHECK(tabs[1].HeightInBank() == 48 + 162 + 2 * 409 + 25);
}

TEST_CASE_FIXTURE(Shop, "tabs: a sale ends at its next hour, and begins anew when the clock was set back") {
  // Each hour falls on another day, so every turn has to draw a new sale: at 13 it ends at 18, at
  // 19 at midnight, at 1 at 6.
  for (const auto& [hour, end] : {std::pair{13, 18}, {19, 24}, {1, 6}}) {
    GoesOnTo(hour);
    ShopSection sale = Tab("FlashSale");
    CHECK(UpdateTabData(sale) == AppUtils::GetFlooredGameTime_Day() + TimeSpan::Hours(end));
    CHECK(sale.First().IsNewItem);
    const BaseShopData drawn = *sale.Entries().back();
    // A section built afresh has to show the same draw, and no longer as new.
    ShopSection again = Tab("FlashSale");
    UpdateTabData(again);
    CHECK_FALSE(again.First().IsNewItem);
    CHECK(again.Entries().back()->ItemKey == drawn.ItemKey);
    CHECK(again.Entries().back()->Cost == drawn.Cost);
  }
  // A clock that was set back leaves such a distant end behind. The hour is still 1 from the last
  // turn, so the sale that replaces it ends at 6.
  save->Shop->SetEndTime("FlashSale_0", AppUtils::GetGameTime().AddDays(2));
  ShopSection sale = Tab("FlashSale");
  CHECK(UpdateTabData(sale) == AppUtils::GetFlooredGameTime_Day() + TimeSpan::Hours(6));
}

TEST_CASE_FIXTURE(Shop, "what was begun while the device's clock was ahead lasts no longer than ever") {
  const auto factory = New<FlowerGardenFactoryContent>(*save->FlowerGardenLocal->Factories[0]);
  const auto dealsTaken = [&] {
    ShopSection deals = Tab(DataShop::DailyDeals);
    UpdateTabData(deals);
    return save->Shop->GetPurchaseCount("DailyDeals_0");
  };
  DailyDataLocal counter;
  struct Wait {
    const char* what;
    int hours;
    std::function<void()> begins;
    std::function<bool()> isOver;
  };
  const auto factoryRests = [&] { return factory->Process(), !factory->InProduction.Get(); };
  // The tab is brought up to date before the purchase is counted, just as it is before the count
  // is read.
  const auto takesDeal = [&] { dealsTaken(), save->Shop->AddPurchaseCount("DailyDeals_0"); };
  const auto buysBooster = [&] { save->Shop->AddPurchaseCount("EnergyBooster_0"); };
  const auto mayAskAgain = [&] {
    return save->Guild->GetHelpTime() + TimeSpan::Hours(24) <= AppUtils::GetGameTime();
  };
  for (const Wait& wait : {
           Wait{"a flower factory", 24, [&] { factory->Complete(); }, factoryRests},
           {"the free deal of the day", 24, takesDeal, [&] { return dealsTaken() == 0; }},
           {"a booster", 72, buysBooster, [&] { return !save->Shop->CheckEnergyBooster(); }},
           {"asking the guild for energy", 24, [&] { save->Guild->ResetHelpTime(); }, mayAskAgain},
           {"a count of the day", 24, [&] { counter.AddDailyCount(); },
            [&] { return counter.GetDailyCount() == 0; }},
       }) {
    CAPTURE(wait.what);
    // The start is stamped 700 days ahead. Back in the present, the wait may neither be over at
    // once nor last those 700 days more: it ends after its own hours, 24 or, for the booster, 72.
    clock.Move(TimeSpan::Days(700));
    wait.begins();
    CHECK_FALSE(wait.isOver());
    clock.Move(TimeSpan::Days(-700));
    CHECK_FALSE(wait.isOver());
    clock.Move(TimeSpan::Hours(wait.hours));
    CHECK(wait.isOver());
  }
}

TEST_CASE_FIXTURE(Shop,
                  "tabs: offers for a limited time follow each other by their index, with a rest between") {
  const GivenTables tables(R"({"Shop_Base": {"TabOrder": {"Var_1": ["LimitedTime"]}}, "Shop_InApp": {
      "1": {"Key": "1", "TabID": "LimitedTime", "Index": 1, "RepeatInfo_Duration": 60, "RepeatInfo_Cooltime": 30},
      "5": {"Key": "5", "TabID": "LimitedTime", "Index": 5, "RepeatInfo_Duration": 60, "RepeatInfo_Cooltime": 30},
      "3": {"Key": "3", "TabID": "LimitedTime", "Index": 3, "RepeatInfo_Duration": 60, "RepeatInfo_Cooltime": 30}}})");
  // An offer stands for 60 minutes and rests for 30. At 70 minutes the tab is empty, and at 91 the
  // next offer has begun. The index sets the order, although the table names 5 before 3, and after
  // 5 comes 1 again.
  for (const char* expected : {"1|", "3|", "5|", "1|"}) {
    ShopSection tab = Tab("LimitedTime");
    CHECK(UpdateTabData(tab) == AppUtils::GetGameTime() + TimeSpan::Minutes(60));
    CHECK(Picture(tab) == expected);
    clock.Move(TimeSpan::Minutes(70));
    CHECK(Tab("LimitedTime").rows.empty());
    clock.Move(TimeSpan::Minutes(21));
  }
}

TEST_CASE_FIXTURE(Shop, "a step of the summer pack moves the player to another price group") {
  struct Move {
    int group, step;
    bool isBought;
    int next;
  };
  // Group 8 has no move and stays; group 5 moves on when a pack runs out at step 0, but not at
  // step 1.
  for (const auto& [group, step, isBought, next] : {Move{2, 3, true, 7},
                                                    {7, 0, true, 8},
                                                    {8, 0, true, 8},
                                                    {6, 0, true, 5},
                                                    {6, 1, true, 3},
                                                    {6, 3, true, 8},
                                                    {6, 4, true, 7},
                                                    {3, 0, false, 8},
                                                    {5, 0, false, 4},
                                                    {5, 1, false, 5}}) {
    ShopController::SetGroup(group);
    // The progress is kept under the tab's name, while GetNextGroup is given an entry's key.
    save->Shop->ShopStepProgresses["LobbySummerPack"]->Progress = step;
    CHECK(ShopController::GetNextGroup("SummerPack_0", isBought) == next);
    CHECK(ShopController::GetNextGroup("StarterPack_0", isBought) == group);
  }
  // Zero makes the group unknown, and a save without payments then gives 7. The second zero is for
  // the tests that follow, since the group lives in the controller and not in the fixture.
  ShopController::SetGroup(0);
  CHECK(ShopController::GetCurrentMaxPurchasedPriceDaily() == 7);
  ShopController::SetGroup(0);
}

TEST_CASE_FIXTURE(Shop, "the guild's shop is open to the end of its run of days, which does not wrap round") {
  struct Week {
    const char* days;
    int today, daysLeft;
  };
  // daysLeft includes today. From 5, the list 5, 6, 0 runs for three days; from 6, the list 0, 1,
  // 6 has only its last day left; 3 is in no run, so the shop is closed.
  for (const auto& [days, today, daysLeft] : {Week{"5, 6, 0", 5, 3}, {"0, 1, 6", 6, 1}, {"0, 1, 6", 3, 0}}) {
    const GivenTables tables(
        Format(R"({{"Shop_Base": {{"GuildShop_DayOfWeek": {{"Var_2": [{}]}}}}}})", days));
    while (static_cast<int>(AppUtils::GetGameTime().DayOfWeek()) != today) GoesOnTo(12);
    const DateTime end = AppUtils::GetFlooredGameTime_Day().AddDays(daysLeft) - TimeSpan::Seconds(1);
    CHECK(ShopController::GetGuildShopEndDate() == (daysLeft > 0 ? end : DateTime()));
  }
}

TEST_CASE_FIXTURE(Shop, "a season's pack: the simple size for a first purchase, the other a day later") {
  using enum LobbyEventPackPopup::PackageType;
  const GivenTables tables(
      R"({"Shop_InApp": {"S": {"Key": "S", "TabID": "S"}, "P": {"Key": "P", "TabID": "P"}}})");
  const auto offered = [] { return LobbyEventPackPopup::GetPackageType("S", "P"); };
  CHECK(offered() == Pack599);
  Ostrel::BillingController::Instance->PurchasesCount = 1;
  CHECK(offered() == Pack999);
  save->Shop->AddPurchaseCount("P");
  clock.Move(TimeSpan::Hours(23));
  CHECK(offered() == None);
  // This makes 25 hours since P was bought, so its day is over and the smaller pack gets its turn.
  clock.Move(TimeSpan::Hours(2));
  CHECK(offered() == Pack599);
  save->Shop->AddPurchaseCount("S");
  CHECK(offered() == None);
}

TEST_CASE_FIXTURE(Shop, "the film for energy goes by what the player has spent") {
  const GivenTables tables(R"({"Shop": {"0": {"Key": "0", "TabID": "EnergySpecial"},
      "10": {"Key": "10", "TabID": "EnergySpecial", "PaymentAmount": 10},
      "50": {"Key": "50", "TabID": "EnergySpecial", "PaymentAmount": 50}}})");
  // Without a known amount the entry without PaymentAmount is chosen. 12.5 lies between 10 and 50
  // and takes the upper one, while 99 is above both and gets 10, not 50.
  CHECK(BuyEnergyPopup::ChooseAdEntry(std::nullopt).Key == "0");
  CHECK(BuyEnergyPopup::ChooseAdEntry(12.5f).Key == "50");
  CHECK(BuyEnergyPopup::ChooseAdEntry(99).Key == "10");
}

TEST_CASE_FIXTURE(Shop, "piggy banks are on sale whether or not the shop would list them") {
  // Pig shows that OpenedLevel alone holds nothing back; High has LevelOpen too, and there the
  // level counts. Old is past its dates, the event of Sea is not on, and Gems is not of the type
  // PiggyBank.
  const GivenTables tables(R"({"Shop_InApp": {
      "Pig": {"Key": "Pig", "TabID": "Pig", "SaleTypes": ["PiggyBank"], "OpenedLevel": 9},
      "High": {"Key": "High", "TabID": "Pig", "SaleTypes": ["PiggyBank", "LevelOpen"], "OpenedLevel": 9},
      "Old": {"Key": "Old", "TabID": "Pig", "SaleTypes": ["PiggyBank"], "StartDate": [20200101], "EndDate": [20200102]},
      "Sea": {"Key": "Sea", "TabID": "Pig", "SaleTypes": ["PiggyBank"], "LobbyEventKeyList": ["Summer_0"]},
      "Gems": {"Key": "Gems", "TabID": "Pig"}}})");
  CHECK(PiggyBankController::GetAvailablePiggyBankList() == std::vector<std::string>{"Pig"});
}

TEST_CASE("the stages of a piggy bank") {
  // Each bound belongs to the stage above it: 0.329 is still 1, and 0.33 is already 2.
  for (const auto& [ratio, stage] :
       {std::pair{0.f, 0}, {0.329f, 1}, {0.33f, 2}, {0.659f, 2}, {0.66f, 3}, {0.899f, 3}, {0.9f, 4}})
    CHECK(PiggyBankFX::StageOf(ratio) == stage);
}

TEST_CASE_FIXTURE(Shop,
                  "the store's adapter: prices once it runs, each outcome once, and the order of a receipt") {
  const auto store = New<BillingOfficial>();
  std::string price, told, receipt;
  // Both callbacks write into the same text, so it shows their order as well as their number.
  const auto take = [&](StoreProduct& product) { told += "goods ", receipt = product.receipt; };
  const auto buy = [&](const char* id) {
    store->Purchase(id, {store, [&](bool isBought) { told += isBought ? "yes " : "no "; }});
  };
  store->SetInfo({.Products{{.id = "gems", .dollars = 1.99, .ids{{"GooglePlay", "town.gems"}}}},
                  .Success{store, take},
                  .AmazonSandboxMode = true});
  CHECK(ReadFile(InFolder(Folders().data, "amazon.sdktester.json")).contains("CONSUMABLE"));
  store->ObsLocalizedPrice("gems").Subscribe(store, [&](const std::string& text) { price = text; });
  // The subscriber gets a text at once, before the store has been started.
  CHECK(price == "Loading");
  store->Init();
  Run(1);
  CHECK(price == "$1.99");

  buy("pearls");
  // The refusal of an unknown product comes a frame later, not from within the call.
  CHECK(told.empty());
  Frame();
  services->script->Plan("store.buy", {});
  buy("gems");
  Run(1);
  // The goods are handed over before the buyer hears "yes", and each is told once.
  CHECK(told == "no goods yes ");
  CHECK(BillingHelper::TryGetOrderId(receipt) == store->GetProduct("gems")->transactionId);
  CHECK(BillingHelper::TryGetOrderId("no receipt").empty());
  // The receipt carries the id from the GooglePlay entry of ids, not the "gems" by which the game
  // asks.
  CHECK(AOSOrder(receipt).purchase.productId == "town.gems");
  CHECK(AOSOrder(receipt).Sku()->price == "$1.99");
}

}  // namespace Vestra
