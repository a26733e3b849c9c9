/*
 * Tests the event families by what they leave behind: the shared parameters of the last event,
 * read by Told, and the journal of the scripted services, read and emptied by Sent. Some events
 * show only in the first, because they never reach a service here. The clock is moved by hand, so
 * ends of days and ages of players are exact. Since parameters live on between events, a test that
 * expects silence clears them first.
 */
#include "merge/shop/shop_controller.h"
#include "platform/device/ad_paid.h"
#include "platform/device/store.h"
#include "platform/files/key_value_file.h"
#include "platform/stream/broker.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "savedata/testing.h"
#include "social/guilds/guild_data.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/ad_events.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/analytics/events/lobby_events.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/analytics/events/quest_events.h"
#include "telemetry/analytics/events/session_events.h"
#include "telemetry/analytics/events/shop_view_events.h"
#include "telemetry/analytics/events/social_events.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/game_messages.h"

using namespace platform;
using namespace Vestra;
using namespace Vestra::AnalyticsController;

namespace {

// A new player with an empty save, one minute before midnight. Moving the clock by two minutes is
// therefore enough to end the day, and several tests depend on that.
struct Player : SaveWorld {
  Player() {
    clock.Set(DateTime(2026, 3, 1, 23, 59));
    save = UserProfileSaveController::Load("{}");
    save->Init();
    parameters.Clear();
    // Throws away whatever setting up the save has sent, so the first Sent of a test shows only
    // the test's own calls.
    services->script->TakeJournal();
  }
  // These are globals that outlive the fixture, so they are put back for the next test.
  ~Player() {
    UserData::Instance = nullptr;
    _canLogUserData = false;
  }

  // What the last event told of these names.
  std::string Told(std::initializer_list<std::string_view> names) const {
    // A name that the event does not have gives a question mark, while an empty value gives
    // nothing between its spaces. That is why some expected texts have two spaces in a row or end
    // in one.
    std::string text;
    for (const std::string_view name : names) {
      const EventValue* value = parameters.Find(name);
      text.append(text.empty() ? "" : " ").append(value ? TextOf(*value) : "?");
    }
    return text;
  }
  // What left the game since the last call, without the common parameters.
  std::string Sent() {
    std::string text;
    for (const auto& [call, values] : services->script->Journal()) {
      if (call == "analytics.superProperties") continue;
      // Cuts the service's name up to the first dot. A call without a dot stays whole, because
      // npos + 1 is 0.
      text += call.substr(call.find('.') + 1);
      for (const auto& [name, value] : values) {
        if (name == "device_id" || name == "APP_VERSION" || name == "IS_DEBUG") continue;
        // Dates are left out of the text, so expected strings need not name them.
        if (std::holds_alternative<DateTime>(value)) continue;
        text += " " + name + "=" + TextOf(value);
      }
      text += "\n";
    }
    // Empties the journal, so each call of Sent starts where the last one ended.
    services->script->TakeJournal();
    return text;
  }

  // Lets a test reach the save even after UserData::Instance was set to null, as the last test
  // does.
  Ptr<UserData> save;
};

}  // namespace

TEST_CASE_FIXTURE(Player, "a launch is told with its number, and the first one registers the player") {
  LogEvent_AppLaunched();
  std::string sent = Sent();
  CHECK(sent.starts_with("event login first_login=True login_times=1 login_days=0\nlogIn id="));
  CHECK(sent.contains("first(register_"));
  CHECK(sent.contains("event player_info is_payer=False current_tasknum=0"));
  // From 23:59 to 00:01. Two minutes make login_days 1, so calendar days are counted and not spans
  // of 24 hours.
  clock.Move(TimeSpan::Minutes(2));
  LogEvent_AppLaunched();
  sent = Sent();
  CHECK(sent.starts_with("event login first_login=False login_times=2 login_days=1\n"));
  CHECK_FALSE(sent.contains("register_"));
  CHECK(services->telemetry->SuperProperties()->Find("current_level"));
}

TEST_CASE_FIXTURE(Player, "a step of the beginning is told once for a save") {
  // Reported before the managers are ready, the step waits: nothing is told until
  // ManagerInitialized for All is published.
  ReportProgressV2(FirstProgress_V2::Quest_Finished_3000);
  CHECK(parameters.IsEmpty());
  Publish(ManagerInitialized{"All"});
  CHECK(Told({"STEP"}) == "12.Quest_Finished_3000");
  ReportProgressV2(FirstProgress_V2::App_Launched);
  ReportProgressQuestIdFinished(3000);
  // Otherwise the STEP of the earlier event would still be found below, and the question mark
  // shows that the last event has none.
  parameters.Clear();
  Publish(ManagerInitialized{"All"});
  CHECK(Told({"STEP", "SEQUENCE"}) == "? 1");
  CHECK(save->IsFirstPlay == 1);
}

TEST_CASE_FIXTURE(Player, "changes of currencies tell the balance before and after") {
  LogEvent_Currency_JewelEarned(50, true, JewelEarnedBy::SeaOrder);
  // The balance is still 0 because the gain is delayed. JEWEL_EARNED is logged too, but only
  // item_change reaches the journal.
  CHECK(Sent() ==
        "track item_change item_id= change_type=Jewel obtain_or_consume=obtain change_num=50 "
        "change_before=0 change_after=50 change_reason=Sea Order\n");
  // The number 42 is no value of CoinSpent, so the label falls back to ETC. The balance is 0,
  // hence 30 before and 0 after.
  LogEvent_Currency_CoinSpent(30, CoinSpent(42), "house");
  CHECK(Sent() ==
        "track item_change item_id=house change_type=Coin obtain_or_consume=consume change_num=30 "
        "change_before=30 change_after=0 change_reason=ETC\n");
  // Spending nothing is still told, with a count of 0.
  LogEvent_Currency_CoinSpent(0, CoinSpent::Inventory, "gift");
  CHECK(Sent().contains("obtain_or_consume=consume change_num=0"));
  LogEvent_NoConsume_EnergySpent_Ea(1, EnergySpent::Cheat);
  CHECK(Sent() == "track no_consume change_type=Energy change_num=1 change_reason=Cheat\n");
  LogEvent_CURRENCY_LACK("Diamonds", 5, {std::string("Shop_Lobby")});
  // Only one detail was given, so CATEGORY_DETAIL is empty, and Diamonds has become Jewel.
  CHECK(Told({"CATEGORY", "CATEGORY_DETAIL", "TYPE", "AMOUNT"}) == "Shop_Lobby  Jewel 5");

  TryLogEvent_Currency_CoinGenerated(ItemType::Bank_01, ItemType::Gold_01);
  CHECK(Told({"CATEGORY"}) == "Bank");
  parameters.Clear();
  // Bank_02 is no coin, so the call must end before anything is written into the parameters.
  TryLogEvent_Currency_CoinGenerated(ItemType::Bank_01, ItemType::Bank_02);
  CHECK(parameters.IsEmpty());
}

TEST_CASE_FIXTURE(Player, "the first use of a purchase is told, and only what it brought") {
  const auto& rows = DataShop::GetShopInAppDatas();
  // Looks for a row that brings diamonds and nothing else. With coins in it too, the coin use
  // below would count and the test would lose its sense.
  const auto row = std::ranges::find_if(
      rows, [](const GDEShop_InAppData& one) { return one.ItemKey == std::vector<std::string>{"Diamond"}; });
  REQUIRE(row != rows.end());
  save->Shop->LastPayItem = row->Key;
  // The bag is paid with coins, which this purchase did not bring, so the purchase must stay open
  // for the next call.
  LogEvent_CURRENCY_USED_AFTER_PURCHASE(CoinSpent::Inventory, 1);
  CHECK(save->Shop->LastPayItem == row->Key);
  LogEvent_CURRENCY_USED_AFTER_PURCHASE(JewelSpent::Time_Skip, 7);
  CHECK(Told({"PRODUCT_NAME", "CATEGORY", "TYPE", "AMOUNT"}) == row->Key + " Time Skip Jewel 7");
  CHECK(save->Shop->LastPayItem == "");
}

TEST_CASE_FIXTURE(Player, "the shop tells single goods as what they are, and several as their pack") {
  BaseShopData entry;
  entry.Key = "Pack_1";
  entry.PurchaseType = PurchaseType::Diamond;
  entry.ItemKey = {"Coin"};
  entry.ItemCount = {500};
  LogEvent_StroeBuy(entry, "Lobby", 20);
  CHECK(Sent() ==
        "track store_buy goods_type=Coin goods_id=Coin num=500 cost_type=Diamond cost_num=20 "
        "store_type=Lobby\n");
  // An item of the board is told with its chain Gold as the type and its full name as the id.
  entry.ItemKey = {"Gold_01"};
  LogEvent_StroeBuy(entry, "Lobby", 20);
  CHECK(Sent().starts_with("track store_buy goods_type=Gold goods_id=Gold_01 num=500"));
  // Two goods are told as the pack itself, with its key and a num of 1, whatever the counts say.
  entry.ItemKey = {"Coin", "XP"};
  entry.PurchaseType = PurchaseType::AD;
  LogEvent_StroeBuy(entry, "Lobby", 0);
  CHECK(Sent().starts_with("track store_buy goods_type=ad goods_id=Pack_1 num=1 cost_type=AD"));
  // A payment with money sends no store_buy, and an offer without a value sends nothing either.
  entry.PurchaseType = PurchaseType::InApp;
  LogEvent_StroeBuy(entry, "Lobby", 0);
  LogEvent_PURCHASE_OFFER(std::nullopt);
  CHECK(Sent().empty());
  LogEvent_PURCHASED("EventBoardExpand_0");
  CHECK(Told({"valueToSum", "START_EVENT", "HAS_MAIN_BOARD"}) == "1 NO NO");
}

TEST_CASE_FIXTURE(Player, "what happens on a board is counted, and told when the day is over") {
  CurrentBoard = MergeBoardIdent::Main;
  LogEvent_MissionGame_Moved(true);
  LogEvent_MissionGame_Merged(ItemType::Gold_02, true);
  CHECK(save->AppEventData->MissionGameDailyData.MergedDatas.size() == 1);
  // The early event names the chain, so Gold_02 appears as Gold, with one merge and one of them
  // under a web.
  CHECK(Told({"OBJ_NAME", "COUNT", "WEB_COUNT"}) == "Gold 1 1");  // of a beginner
  clock.Move(TimeSpan::Minutes(2));
  // The first move after midnight brings out the day before: CONNECTED_DAYS is 0, the day of the
  // deeds, although it is now day 1.
  LogEvent_MissionGame_Moved(false);
  CHECK(Told({"BOARD_BLANK", "TYPE", "CONNECTED_DAYS", "COUNT"}) == "0 Main 0 1");
  // A move has closed the day for merges as well, so the whole day is emptied together.
  CHECK(save->AppEventData->MissionGameDailyData.MergedDatas.empty());

  LogEvent_MissionGame_Sale("Gold_01");
  LogEvent_MissionGame_Sale("Gold_01");
  CHECK(Told({"valueToSum", "TYPE", "EVENT_TIME"}) == "2 Main 0");
  save->EventDataLocal->EventKey.Set("Lemon");
  // Half an hour over 30 shows that only whole hours are told. EVENT_DAY gives 30 too, because
  // both names read the same value.
  save->EventDataLocal->OpenTime.Set(DateTime::Now() - TimeSpan::Hours(30.5));
  save->EventDataLocal->EndTime.Set(DateTime::Now() + TimeSpan::Hours(5));
  LogEvent_MissionGame_Sale("Gold_01");
  CHECK(Told({"EVENT_TIME", "EVENT_DAY"}) == "30 30");
  // CurrentBoard is a global that the fixture does not put back, so the test does it.
  CurrentBoard = MergeBoardIdent::None;

  for (const int id : {1010, 1020, 2005}) save->Quest->Opened.Add(id);
  LogEvent_ZERO_ENERGE(MergeBoardIdent::Season, ItemType::None);
  CHECK(Told({"CATEGORY", "MAIN_BOARD"}) == "1010,1020,2005 NO");
  LogEvent_OBJ_CHEST_INFO(ItemType::Gold_01, false, true);
  CHECK(Told({"IS_TUTORIAL"}) == "YES");
  // After three more days the player is no beginner any more, and the same call must stay silent.
  clock.Move(TimeSpan::Days(3));
  parameters.Clear();
  LogEvent_OBJ_CHEST_INFO(ItemType::Gold_01, false, true);
  CHECK(parameters.IsEmpty());
}

TEST_CASE_FIXTURE(Player, "clicks on the bag reach the advertisers twice in a life") {
  // A hundred clicks, yet only two events leave the game; the later ones are merely counted.
  for (int i = 0; i < 100; ++i) {
    save->AppEventData->AddMissionGameDailyData(MissiongameButtonCategory::Inventory);
  }
  CHECK(Sent() == "event token=v5gy0n\nevent token=h7ruxe\n");
  clock.Move(TimeSpan::Minutes(3));
  // A click in the lobby after midnight also brings out the board's clicks of the day before, all
  // 100 in one event.
  save->AppEventData->AddLobbyDailyData(LobbyHUDButtonCategory::BGM_Off);
  CHECK(Told({"CATEGORY", "COUNT"}) == "Missiongame - Inventory 100");
}

TEST_CASE_FIXTURE(Player, "quests are told to those who want to know") {
  LogEvent_MissionGame_QuestClear(1);
  CHECK(Sent() == "event token=h9oyfs\nevent token=s6qkvh\n");
  // The second quest sends one token fewer, since the other belongs to the first quest alone.
  LogEvent_MissionGame_QuestClear(2);
  CHECK(Sent() == "event token=s6qkvh\n");
  LogEvent_MAIN_TASK(1000, "Garden", "", 12);
  CHECK(Sent() == "track area_state area_id=Garden area_progress=12 task_id=1000\n");

  QuestPassRateDataLocal::Quest quest{.Id = 5, .Status = QuestPassRateDataLocal::QuestStatus::Start};
  // Off the main board the event fills the parameters but sends no order_trigger; the same quest
  // on Main does.
  quest.Category = MergeBoardIdent::LemonTree;
  LogEvent_QuestPassRate(1, quest);
  CHECK(Told({"quest_category", "start_or_clear"}) == "LemonTree 1");
  CHECK(Sent().empty());
  quest.Category = MergeBoardIdent::Main;
  LogEvent_QuestPassRate(1, quest);
  CHECK(Sent() == "track order_trigger gameorder_id=5\n");

  quest.Id = 1000;
  LogEvent_Ea_QuestPassRate(quest);
  CHECK(Sent().starts_with("track task_trigger task_id=1000 task_category=Main need_items={"));
  quest.Status = QuestPassRateDataLocal::QuestStatus::Clear;
  // Started two days ago and cleared now, which gives complete_times 2.
  quest.StartDate = DateTime::Now() - TimeSpan::Days(2);
  LogEvent_Ea_QuestPassRate(quest);
  CHECK(Sent().ends_with("complete_times=2\n"));

  save->EventDataLocal->CurrentLemonActivityId = 3;
  LogEvent_RESTAURANT_END(2, 3);
  // The same level and activity again: two calls, but just one line in the journal.
  LogEvent_RESTAURANT_END(2, 3);
  CHECK(Sent() == "track restaurant_end event_level=2 event_id=3\n");
}

TEST_CASE_FIXTURE(Player, "friends, guilds and the lobby") {
  LogEvent_FRIENDS_RESET_NAME(5);
  CHECK(Told({"CATEGORY", "AMOUNT"}) == "Jewel Reset 50");
  // 47 hours are one whole day, not two.
  LogEvent_FRIENDS_DELETE((DateTime::Now() - TimeSpan::Hours(47)).Ticks());
  CHECK(Told({"LAST_DAYS"}) == "1");
  const DataGuild guild{.Name = "Bees", .UniqueID = "g1", .Comment = "Hum"};
  LogEvent_GUILD_CHAT(guild, "hello");
  // A chat event carries no INTRODUCTION, although the guild has a comment, hence the question
  // mark.
  CHECK(Told({"GUILD_ID", "PAY_COUNT", "INTRODUCTION", "DETAIL"}) == "g1 0 ? hello");
  LogEvent_GUILD_MISSION_BINGO(guild, 1, 2.5f, 1, ItemType::Gold_01);
  CHECK(Told({"CELL", "OBJ_NAME", "MEMBER_COUNT"}) == "2.5X1 Gold_01 0");
  LogEvent_PROFILE_PICTURE_SET(2, ProfilePopupOpenedBy::None, false);
  CHECK(Told({"CATEGORY", "WHERE", "NUMBER"}) == "No Reset  2");
  LogEvent_CITYEVENT_ENDPOPUP("CityMan", CityEventButton::Oneday);
  CHECK(Told({"CATEGORY"}) == "1day");
  LogEvent_EVENT_POINT_EARNED("Halloween_0", 1, 7, EventPointEarnedCategory::CityMan_Task);
  CHECK(Told({"CATEGORY", "QUEST_ID", "EVENT_RETENTION"}) == "ETC 7 0");
}

TEST_CASE_FIXTURE(Player, "small sums from advertisements are told once they are worth it") {
  // Each payment is 4000 micros, or 0.004. The cache grows to 0.004 and 0.008, and the third
  // payment, reaching 0.012, empties it.
  for (const int left : {4, 8, 0}) {
    LogEvent_tROAS({.micros = 4000});
    CHECK(Preferences().GetFloat("VodereTroasCache") == doctest::Approx(left / 1000.0));
  }
  CHECK(Told({"value", "currency"}) == "0.004 USD");
  // This sum is not emptied with the cache: three times 0.004 stay 0.012.
  CHECK(Preferences().GetFloat("AdCashEarnings") == doctest::Approx(0.012));
  parameters.Clear();
  // Large enough by itself, 0.02 is told at once without waiting for others.
  LogEvent_tROAS({.micros = 20000});
  CHECK(Told({"value"}) == "0.02");
  LogEvent_AdValue({.micros = 20000, .precision = AdPrecision::Precise}, "Films");
  CHECK(Told({"value", "precisionType", "adNetwork"}) == "0.02 Precise Films");
}

TEST_CASE_FIXTURE(Player, "a payment in the merge game is told with the prices of before and after") {
  const GDEShop_InAppData& row = *DataShop::GetShopInAppDatas().begin();
  const auto product = New<StoreProduct>();
  product->id = row.InAppKey;
  product->currency = "EUR";
  // Group 7 is the one in force, told as BEFORE_GROUP, and the 8 passed with the payment is
  // AFTER_GROUP.
  ShopController::SetGroup(7);
  LogEvent_Currency_Purchased(*product, 8);
  CHECK(Told({"PRODUCT_NAME", "BEFORE_GROUP", "AFTER_GROUP"}) == row.InAppKey + " 7 8");
  const std::string sent = Sent();
  CHECK(sent.contains("track recharge_success order_id= pay_type=EUR"));
  CHECK(sent.contains("last_pay_content=" + row.Key));
  ShopController::SetGroup(8);
  // An id found in no shop row sends nothing. The purchase is looked up by InAppKey,
  // LogEvent_Recharge by the row's Key.
  product->id = "nothing";
  LogEvent_Currency_Purchased(*product, 8);
  LogEvent_Recharge("nothing");
  CHECK(Sent().empty());
  LogEvent_Recharge(row.Key);
  CHECK(Sent().contains("pay_reason=" + row.Key));
}

TEST_CASE_FIXTURE(Player, "without a save no event fails its caller") {
  // From here on, events that need the save are left out, and none of the calls may throw.
  UserData::Instance = nullptr;
  LogEvent_Currency_JewelSpent(1, "", JewelSpent::Shop);
  LogEvent_MissionGame_Merged(ItemType::Gold_01, false);
  LogEvent_STATE_INFO(0);
  // This event needs no save: it is told with an unknown type as etc and with an empty level.
  LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType(7));
  CHECK(Told({"ACCESSED_BY", "USER_LEVEL"}) == "etc ");
  CHECK(Sent().empty());
  LogEvent_AppLaunched();
  CHECK(Sent().empty());
  save->Init();
  // The launch without a save sent nothing, yet once the save is set up its counter stands at 1.
  CHECK(save->AppEventData->GetCountOnly("APP_LAUNCHED") == 1);
  CHECK(Sent().empty());
}
