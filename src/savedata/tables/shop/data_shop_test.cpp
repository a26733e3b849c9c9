#include "savedata/tables/shop/data_shop.h"

#include "platform/loop/world.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "a shop with broken rows goes on without them") {
  const GivenTables tables(R"({
    "Shop": {
      "Gift": {"Key": "Gift", "TabID": "Daily", "SaleTypes": ["TimeRefresh", "LevelOpen"], "PurchaseType": "Free"},
      "Odd": {"Key": "Odd", "SaleTypes": ["Suprise"]},
      "Row": {"Key": "Row", "PrefabName": "ShopItemViewExpandBoard", "PurchaseType": "Diamonds", "Cost": 5}
    },
    "Shop_InApp": {
      "Gift": {"Key": "Gift", "PurchaseType": "IA"},
      "Pack": {"Key": "Pack", "PurchaseType": "IA", "InAppKey": "com.town.pack", "InAppUSD": 4.99,
               "LobbyEventShopOpened": ["Summer_0", "First", "3"]},
      "Bad": {"Key": "Bad", "LobbyEventShopOpened": ["Summer_0", "First", "three"]}
    }
  })");
  const auto gift = DataShop::GetData("Gift");
  CHECK(gift->PurchaseType == PurchaseType::Free);  // the store comes second
  CHECK(gift->SaleTypes == std::vector{SaleType::TimeRefresh, SaleType::LevelOpen});
  CHECK(gift->ShopItemSize == 1);
  CHECK(DataShop::GetData("Row")->ShopItemSize == 3);
  CHECK(DataShop::GetData("Pack")->ShopItemSize == 0);
  CHECK(DataShop::GetData("Pack")->LobbyEventShopOpenedPurchasedCount == 3);
  CHECK_FALSE(DataShop::GetData("Odd"));
  CHECK(DataShop::GetAllDatas().size() == 4);
  CHECK(DataShop::GetAllShopDatas().size() == 2);
  CHECK(TakeErrors() ==
        std::vector<std::string>{"the shop goes on without Odd: there is no sale type \"Suprise\"",
                                 "the shop goes on without Bad: \"three\" is no number"});

  CHECK_FALSE(DataShop::GetDataByProductId("pack"));
  CHECK(ShopInAppData::GetDataByProductId("pack")->Key == "Pack");
  CHECK(ShopInAppData::TotalUSD({"com.town.pack", "", "gone", "pack"}) == doctest::Approx(9.98));
}

TEST_CASE_FIXTURE(World, "a sale lasts from the first moment of its first day to the end of its last") {
  BaseShopData entry;
  CHECK(entry.IsAvailableDate());
  const GivenTables tables(
      R"({"Shop": {"Sale": {"Key": "Sale", "StartDate": [20240110, 20240301], "EndDate": [20240111]}}})");
  entry = DataShop::EntryOf("Sale");
  const auto isOn = [&](DateTime time) {
    clock.Move(time - DateTime::Now());
    return entry.IsAvailableDate();
  };
  CHECK_FALSE(isOn(DateTime(2024, 1, 9, 23, 59, 59)));
  CHECK(isOn(DateTime(2024, 1, 10)));
  CHECK(isOn(DateTime(2024, 1, 11, 23, 59, 59)));
  CHECK_FALSE(isOn(DateTime(2024, 1, 12)));
  CHECK_FALSE(isOn(DateTime(2024, 3, 1, 12)));  // it has no end
}

TEST_CASE_FIXTURE(World, "the tabs of events belong to the boards of these events") {
  const GivenTables tables(R"({"LocalEvent": {"Lemon": {"Key": "Lemon", "ShopTabKey": "EventSale_Lemon"}}})");
  CHECK(DataShop::GetBoardType("EventSale_Lemon") == MergeBoardIdent::LemonTree);
  CHECK(DataShop::GetBoardType("FlowerSeedFlash") == MergeBoardIdent::FlowerGarden);
  CHECK(DataShop::GetBoardType("Energy") == MergeBoardIdent::Main);
  CHECK(DataShop::GetBoardID(MergeBoardIdent::LemonTree) == "EventSale_Lemon");
  CHECK(DataShop::GetBoardID(MergeBoardIdent::Main).empty());
}

}  // namespace Vestra
