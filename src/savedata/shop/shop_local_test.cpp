#include "savedata/shop/shop_local.h"

#include "platform/data/json.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/time_skip_reward_ad_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"
#include "scene/game_time.h"

namespace Vestra {
namespace {

using namespace platform;

struct ShopWorld : SaveWorld {
  GivenTables tables{R"({"Shop": {
      "Seed_0": {"Key": "Seed_0", "TabID": "FlowerSeedFlash"},
      "Pack_0": {"Key": "Pack_0", "TabID": "LimitedTime"}, "Pack_1": {"Key": "Pack_1", "TabID": "LimitedTime"},
      "Twice_0": {"Key": "Twice_0", "TabID": "Boxes", "LimitedInfo_PurchaseCount": 2, "LimitedInfo_Cooltime": 24},
      "Once_0": {"Key": "Once_0", "TabID": "Boxes"},
      "Weekly_0": {"Key": "Weekly_0", "TabID": "Boxes", "PurchaseCount": 1},
      "Step_0": {"Key": "Step_0", "TabID": "LobbySummerPack"},
      "Pig_0": {"Key": "Pig_0", "TabID": "Pigs"}, "Pig_1": {"Key": "Pig_1", "TabID": "Pigs"}},
    "Shop_InApp": {"Money_0": {"Key": "Money_0", "TabID": "Diamonds", "InAppKey": "sh_gems", "InAppUSD": 4.99}}})"};
  Ptr<ShopLocal> shop = New<ShopLocal>();
};

TEST_CASE_FIXTURE(ShopWorld, "a new record") {
  CHECK(
      ToJson(*shop) ==
      R"({"RedDotTime":"0001-01-01T00:00:00","PayCount":0,"LastPayTime":"0001-01-01T00:00:00","LastPayJewel":0,)"
      R"("LastPayCoin":0,"IsFirstOpenExpandBoard":false,"ShopItems":{},"Board":{},"RepeatItems":{},)"
      R"("MultipleRewardItems":{},"ShopStepProgresses":{},"IsPayUser":false,"ShopAdvancedOpen":{},)"
      R"("GuildPackageItems":{},"StorePurchases":[]})");
}

TEST_CASE_FIXTURE(ShopWorld, "purchases are counted where the entry's tab keeps them") {
  SUBCASE("the sales of the boards all alike") {
    shop->AddPurchaseCount("Seed_0");
    CHECK(TakeErrors().size() == 1);  // nothing was drawn for the slot yet
    shop->AddShopItem(MergeBoardIdent::FlowerGarden, "Seed_0", "Gold_01", Currencies::Coin);
    shop->SetPurchaseCount("Seed_0", 2);
    shop->AddPurchaseCount("Seed_0");
    CHECK(shop->GetPurchaseCount("Seed_0") == 3);
    CHECK(shop->GetShopItem(MergeBoardIdent::FlowerGarden, "Seed_0")->PurchaseCount.Get() == 3);
    CHECK(shop->ShopItems.empty());
  }
  SUBCASE("offers that follow each other share the count of the present one") {
    shop->AddPurchaseCount("Pack_0");
    CHECK(shop->GetPurchaseCount("Pack_1") == 1);
    const auto offers = shop->GetRepeatItems("LimitedTime");
    offers->SetEndTime(AppUtils::GetGameTime());
    offers->SetCoolTime(AppUtils::GetGameTime() + TimeSpan::Minutes(5));
    offers->SetCoolTimeItem("Pack_1");
    CHECK(shop->GetPurchaseCount("Pack_1") == 0);
    CHECK(shop->GetPurchaseCount("Pack_0") == 1);
  }
  SUBCASE("an entry that the table lacks") {
    CHECK_FALSE(shop->HasBought("Nothing_0"));
    CHECK_THROWS(shop->GetPurchaseCount("Nothing_0"));
    TakeErrors();
  }
}

TEST_CASE_FIXTURE(ShopWorld, "what is sold out comes back after its cool time") {
  shop->AddPurchaseCount("Twice_0");
  CHECK_FALSE(shop->CheckLimitedPurchase("Twice_0", 24));
  shop->AddPurchaseCount("Twice_0");
  CHECK(shop->CheckLimitedPurchase("Twice_0", 24));
  clock.Move(TimeSpan::Hours(24));
  CHECK_FALSE(shop->CheckLimitedPurchase("Twice_0", 24));
  CHECK(shop->GetShopItemLocal("Twice_0")->LimitedPurchaseCount.Get() == 0);

  clock.TravelTo("Asia/Tokyo");
  shop->SetLimitedPurchaseCount("Twice_0", 1);
  shop->AddPurchaseCount("Twice_0");
  for (const char* zone : {"Pacific/Honolulu", "Pacific/Auckland"}) {  // neither later nor sooner
    clock.TravelTo(zone);
    clock.Move(TimeSpan::Hours(12) - TimeSpan::Seconds(1));
    CHECK(shop->CheckLimitedPurchase("Twice_0", 24));
  }
  clock.Move(TimeSpan::Seconds(2));
  CHECK_FALSE(shop->CheckLimitedPurchase("Twice_0", 24));

  CHECK_FALSE(shop->CheckLimitedPurchaseOutOfStock("Once_0", 0));
  shop->AddPurchaseCount("Once_0");
  CHECK(shop->CheckLimitedPurchaseOutOfStock("Once_0", 0));
}

TEST_CASE_FIXTURE(ShopWorld, "once a week") {
  clock.Set(DateTime(2024, 3, 3, 12, 0, 0));  // a Sunday, on which the week begins
  CHECK(shop->CheckWeeklyPurchase("Weekly_0"));
  shop->AddPurchaseCount("Weekly_0");
  clock.Set(DateTime(2024, 3, 9, 12, 0, 0));
  CHECK_FALSE(shop->CheckWeeklyPurchase("Weekly_0"));
  clock.Set(DateTime(2024, 3, 10, 12, 0, 0));
  CHECK(shop->CheckWeeklyPurchase("Weekly_0"));
}

TEST_CASE_FIXTURE(ShopWorld, "steps of a pack are kept by its tab") {
  shop->SetStepProgressExpiredTime("Step_0", AppUtils::GetGameTime());
  shop->AddStepProgress("Step_0");
  CHECK(shop->GetStepProgress("Step_0") == 1);
  CHECK(shop->GetStepProgressExpiredTime("Step_0") == DateTime());
  CHECK(shop->GetStepProgress("Nothing_0") == 0);
}

TEST_CASE_FIXTURE(ShopWorld, "a piggy bank takes the place of the one in its tab") {
  const auto banks = New<PiggyBankDataLocal>();
  CHECK(banks->GetLevel("Pig_0") == -1);
  banks->SetData("Pig_0", 1);
  banks->GetData("Pig_0")->AddAmount(100, 120);
  banks->GetData("Pig_0")->AddAmount(50, 120);
  CHECK(banks->GetData("Pig_0")->CurrentAmount == 120);
  banks->GetData("Pig_0")->AddAmount(-300, 120);
  CHECK(banks->GetData("Pig_0")->CurrentAmount == 0);
  banks->SetData("Pig_1", 2);
  CHECK_FALSE(banks->GetData("Pig_0"));
  CHECK(banks->GetLevel("Pig_0") == 2);
}

TEST_CASE_FIXTURE(ShopWorld, "each purchase in the store counts once, and together they make a grade") {
  const auto purchases =
      FromJson<Ptr<PurchaseDataLocal>>(R"({"TotalPayCount": 5, "1": [{"ProductID": "gems"}]})");
  CHECK(purchases->TotalPayCount() == 1);
  const DateTime day(2024, 1, 1);
  for (const DateTime date : {day, day, day.AddDays(1), day.AddDays(2), day.AddDays(3)})
    purchases->Add("gems", date);
  purchases->Add("", day);
  purchases->CalcVip();
  CHECK(purchases->TotalPayCount() == 5);
  CHECK(purchases->TotalUSD() == doctest::Approx(24.95));
  CHECK(purchases->VIPTotalAmount() == VIPType::Gold);
}

TEST_CASE_FIXTURE(ShopWorld, "watched ads count for their day, not for the same day of another year") {
  clock.Set(DateTime(2024, 2, 3, 12, 0, 0));
  const auto ads = New<TimeSkipRewardAdLocal>();
  ads->WatchCnt.Set(3);
  ads->LastWatchTime.Set(DateTime::Now());
  ads->BubbleWatchCnt.Set(2);
  const std::string text = ToJson(*ads);
  const auto read = [&] { return FromJson<Ptr<TimeSkipRewardAdLocal>>(text); };
  CHECK(read()->WatchCnt.Get() == 3);
  clock.Set(DateTime(2025, 2, 3, 12, 0, 0));
  CHECK(read()->WatchCnt.Get() == 0);
  clock.Set(DateTime(2024, 2, 4, 0, 0, 0));
  CHECK(read()->WatchCnt.Get() == 0);
  CHECK(read()->BubbleWatchCnt.Get() == 0);

  // Midnight comes while he plays, and on a journey it may come twice.
  ads->BeginDay();
  CHECK(ads->BubbleWatchCnt.Get() == 0);
  ads->WatchCnt.Set(1);
  ads->LastWatchTime.Set(DateTime::Now());
  for (const char* zone : {"America/New_York", "Europe/London"}) {
    clock.TravelTo(zone);
    ads->BeginDay();
    CHECK(ads->WatchCnt.Get() == 1);
  }
}

}  // namespace
}  // namespace Vestra
