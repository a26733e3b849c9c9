/*
 * Checks what the shop offers a player as the save changes: entries come and go with level,
 * orders, events and passes, limited-time tabs move from offer to offer, and flash sales draw
 * their goods. Most cases load a few rows of their own, change the save step by step and ask the
 * free functions of DataShop again after each step. Those functions get no save as an argument, so
 * the fixture has to put its own into UserData::Instance first. Within a case the order matters,
 * because each check builds on the save that the steps above it left.
 */
#include "savedata/tables/shop/shop_offers.h"

#include <algorithm>

#include "merge/board/item_collection_controller.h"
#include "platform/container/container.h"
#include "platform/object/errors.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/flash_sale.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {

using namespace platform;
using namespace DataShop;

namespace {

using Keys = std::vector<std::string>;

struct Player : SaveWorld {
  Ptr<UserData> save = New<UserData>();
  // Level 2 is what the rows below are written around: an entry from level 3 is still closed, one
  // for levels 2 to 2 is open, and a good that appears from level 3 cannot be drawn.
  Player() {
    UserData::Instance = save;
    save->Level.Set(2);
  }
  static Keys KeysOf(const std::vector<BaseShopData>& entries) {
    Keys keys;
    for (const BaseShopData& entry : entries) keys.push_back(entry.Key);
    return keys;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Player, "entries ask for a level, for orders and for a pass that can be had") {
  const GivenTables tables(R"({"Shop": {
    "Now": {"Key": "Now"}, "High": {"Key": "High", "OpenedLevel": 3}, "After": {"Key": "After", "AfterClearQuest": [7]},
    "Event": {"Key": "Event", "LobbyEventKeyList": ["Summer_0"]}, "Pass": {"Key": "Pass", "TabID": "SeasonPass"}
  }, "Shop_InApp": {
    "Window": {"Key": "Window", "RepeatInfo_LevelCondition": [2, 2]}, "Wrong": {"Key": "Wrong", "SaleTypes": ["Wrong"]},
    "Open": {"Key": "Open", "OnlyQuestOpened": [8]}
  }})");
  // Each entry left out lacks one thing: High a level, After the finished order 7, Event its lobby
  // event, Pass a season pass that runs, and Open the opened order 8. Wrong names a sale type that
  // does not exist.
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"Now", "Window"});
  CHECK(TakeErrors().size() == 1);
  save->Level.Set(3);
  save->Quest->Completed.Add(7);
  save->Quest->Opened.Add(8);
  save->SeasonPass->EndTime.Set(DateTime::Now() + TimeSpan::Days(1));
  // Window is gone because its range ends at 2 and the level is now 3. The others follow in the
  // order of the tables, with the rows of Shop before those of Shop_InApp.
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"Now", "High", "After", "Pass", "Open"});
  // Who has the paid pass is not offered it again, although the season still runs.
  save->SeasonPass->IsVip.Set(true);
  CHECK_FALSE(CheckCondition(*GetData("Pass")));
}

TEST_CASE_FIXTURE(Player, "the general sale joins that of the running event") {
  // Lemon and Again share one tab, so that Again, which does not run, must not close it while
  // Lemon does.
  const GivenTables tables(
      R"({"LocalEvent": {"Lemon": {"Key": "Lemon", "ShopTabKey": "EventSale_Lemon"},
                         "Again": {"Key": "Again", "ShopTabKey": "EventSale_Lemon"}}, "Shop": {
    "General": {"Key": "General", "TabID": "EventSale"}, "Own": {"Key": "Own", "TabID": "EventSale_Lemon"},
    "Only": {"Key": "Only", "TabID": "Boxes", "LocalEvents": ["Lemon"]}, "Box": {"Key": "Box", "TabID": "Boxes"}
  }})");
  // With no event running, the general sale is hidden as well as the event's own tab, and so is
  // Only, which sits in an open tab but names an event itself.
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"Box"});
  save->EventDataLocal->EventKey.Set("Lemon");
  // The event gets both its key and an end that is still to come before the shop is asked again.
  save->EventDataLocal->EndTime.Set(DateTime::Now() + TimeSpan::Days(1));
  const auto entries = GetOpenedTabDatas();
  CHECK(KeysOf(entries) == Keys{"General", "Own", "Only", "Box"});
  // The entry that comes back carries the tab of the event, while its row in the table above says
  // EventSale.
  CHECK(entries[0].TabID == "EventSale_Lemon");
}

TEST_CASE_FIXTURE(Player, "limited offers follow each other") {
  // The indices 0 and 4 leave a gap, so the next offer has to be found by order and not by adding
  // one.
  const GivenTables tables(R"({"Shop_InApp": {
    "A": {"Key": "A", "TabID": "LimitedTime", "Index": 0, "SaleTypes": ["LimitedRepeat"]},
    "B": {"Key": "B", "TabID": "LimitedTime", "Index": 4, "SaleTypes": ["LimitedRepeat"]}
  }})");
  const auto offers = save->Shop->GetRepeatItems("LimitedTime");
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"A"});
  CHECK(GetConvertedData("B")->Key == "A");  // it begins with the first one

  // A ended two hours ago and the pause after it lasts another hour, so the tab is empty in
  // between.
  offers->SetItem("A");
  offers->SetEndTime(DateTime::Now() - TimeSpan::Hours(2));
  offers->SetCoolTime(DateTime::Now() + TimeSpan::Hours(1));
  CHECK(KeysOf(GetAppearedDatas()).empty());
  // An offer set for the pause fills the tab while the pause lasts, and asking for A then gives B
  // too.
  offers->SetCoolTimeItem("B");
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"B"});
  CHECK(GetConvertedData("A")->Key == "A");
  // Now both the offer and the pause are over, and B takes the place of A.
  offers->SetCoolTime(DateTime::Now() - TimeSpan::Hours(1));
  CHECK(GetConvertedData("A")->Key == "B");

  // A saved key without an entry, as when an offer has left the tables, must not block the tab: it
  // starts again with A and the save no longer holds an item.
  offers->SetItem("Gone");
  CHECK(KeysOf(GetAppearedDatas()) == Keys{"A"});
  CHECK_FALSE(offers->Item);
}

TEST_CASE_FIXTURE(Player, "a flash sale draws each good once and asks for coins first") {
  const GivenTables tables(R"({"FlashSale": {
    "Gold_01": {"TabID": "FlashSale", "ItemKey": "Gold_01", "CoinCost": 5, "DiamondCost": 1, "GroupIndex": 1},
    "Gold_02": {"TabID": "FlashSale", "ItemKey": "Gold_02", "DiamondCost": 2, "GroupIndex": 1},
    "Gold_03": {"TabID": "FlashSale", "ItemKey": "Gold_03", "CoinCost": 9, "AppearStartLevel": 3, "AppearMaxLevel": 9}
  }, "Shop": {"FlashSale_0": {"Key": "FlashSale_0", "TabID": "FlashSale", "SaleTypes": ["FlashSale"], "PurchaseType": "Coins"}}})");
  // The draw is random, so one good result would prove little; ten rounds make a wrong pick likely
  // to show.
  for (int i = 0; i < 10; ++i) {
    CHECK(GetRandomItemKey("FlashSale", {}).itemKey != "Gold_03");  // the player is too new
    DrawnGoods drawn;
    // With Gold_02 taken and Gold_03 too high, only Gold_01 is left. It has both prices, and the 5
    // coins win over the 1 diamond.
    drawn["Gold_02"] = Currencies::Diamond;
    CHECK(GetRandomItemKey("FlashSale", drawn) == FlashSalePick{"Gold_01", Currencies::Coin, 5});
  }
  // Goods of a group take turns: an empty key starts with the first, Gold_01 leads to Gold_02, and
  // the last leads back to the first. Gold_02 has no price in coins, so it asks for its 2
  // diamonds.
  CHECK(GetNextGroupItemKey("FlashSale", "", 1, {}).itemKey == "Gold_01");
  CHECK(GetNextGroupItemKey("FlashSale", "Gold_01", 1, {}) ==
        FlashSalePick{"Gold_02", Currencies::Diamond, 2});
  CHECK(GetNextGroupItemKey("FlashSale", "Gold_02", 1, {}).itemKey == "Gold_01");
  CHECK_THROWS_AS(GetRandomItemKey("Winter21Flash", {}), Error);

  CHECK_THROWS_AS(GetConvertedData("FlashSale_0"), Error);  // nothing was drawn
  // The slot is filled with a diamond price, yet the sale is free until the guide's shop step is
  // done.
  save->Shop->AddShopItem(MergeBoardIdent::Main, "FlashSale_0", "Gold_02", Currencies::Diamond);
  CHECK(GetConvertedData("FlashSale_0")->PurchaseType == PurchaseType::Free);  // the guide is here
  // With the step done, the price and the good come from the slot; the Coins that the row itself
  // names are overruled.
  save->Tutorial->GetStep(TutorialStep::ShopPurchase).Set(true);
  const auto sold = GetConvertedData("FlashSale_0");
  CHECK(sold->PurchaseType == PurchaseType::Diamond);
  CHECK(sold->Cost == 2);
  CHECK(sold->ItemKey == Keys{"Gold_02"});
}

TEST_CASE_FIXTURE(Player, "products of the store lead to their entries") {
  // Both entries sell the same product, so its key alone cannot tell them apart. The running event
  // decides: Fort wins during Fortress, although City stands first, and City wins without it.
  const GivenTables tables(R"({"Shop_InApp": {
    "City": {"Key": "City", "InAppKey": "sh_cityman_pack_1"},
    "Fort": {"Key": "Fort", "InAppKey": "sh_cityman_pack_1", "LocalEvents": ["Fortress"]}
  }})");
  CHECK(InappKeyToKey("sh_cityman_pack_1") == "City");
  save->EventDataLocal->EventKey.Set("Fortress");
  CHECK(InappKeyToKey("sh_cityman_pack_1") == "Fort");
  CHECK(InappKeyToKey("") == "Error");
}

TEST_CASE_FIXTURE(Player, "a new player finds a shop, and knows how to come to what is needed") {
  // This case reads the built-in tables, so a change to the real shop data can fail it.
  DataLoad::InitFromResources();
  std::vector<std::string> tabs;
  for (const BaseShopData& entry : GetAppearedDatas()) {
    if (std::ranges::find(tabs, entry.TabID) == tabs.end()) tabs.push_back(entry.TabID);
  }
  // These tabs must be among those found; further ones do no harm.
  for (const char* tab : {"DailyDeals", "FlashSale", "Boxes", "Energy", "Coins", "Diamonds"}) {
    CHECK_MESSAGE(std::ranges::find(tabs, tab) != tabs.end(), tab);
  }
  const auto container = New<Container>();
  container->Give(*save);
  const auto book = container->Make<ItemCollectionController>();
  save->Quest->Opened.Add(1000);
  save->CollectionItems[ItemType::huayuan_shoutao_01] = 0;
  // The order of the keys is part of the check: the nearer item, 02, comes before 01.
  CHECK(GetQuestNeedSubItems() == Keys{"huayuan_shoutao_02", "huayuan_shoutao_01"});
}

}  // namespace Vestra
