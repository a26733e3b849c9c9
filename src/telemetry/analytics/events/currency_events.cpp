/*
 * Turns gains, losses and shortages of jewels, coins and energy into analytics events. A change of
 * jewels or coins goes out twice from inside WithSave: first under its own event name through the
 * hook, then as item_change with the balance before and after, worked out from the save. Both use
 * the one shared parameters map, and Tell and Track empty it, so the first event must be logged
 * before the second is begun. The last part links a spending to the store purchase that paid for
 * it, and keeps its state in the save's shop data.
 */
#include "telemetry/analytics/events/currency_events.h"

#include <algorithm>

#include "savedata/counters/app_event_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/shop.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

constexpr std::string_view Jewel = "Jewel", Coin = "Coin", Energy = "Energy";

struct Change {
  std::string_view direction;
  int before, after;
};

// What is given later is not yet in the balance.
Change Gain(int balance, int count, bool delay) {
  // With 50 given and a balance of 0, a delayed gain reads 0 to 50. When the 50 are already in,
  // the balance is 50 and the same result comes from counting back.
  return delay ? Change{"obtain", balance, balance + count} : Change{"obtain", balance - count, balance};
}
// The balance has already been lowered, so the count is added back for the earlier value: 30 spent
// down to 0 reads 30 to 0.
Change Spend(int balance, int count) { return {"consume", balance + count, balance}; }

void TellItemChange(std::string_view currency, std::string_view itemId, int count, Change change,
                    std::string_view reason) {
  Track("item_change", {{"item_id", itemId},
                        {"change_type", currency},
                        {"obtain_or_consume", change.direction},
                        {"change_num", count},
                        {"change_before", change.before},
                        {"change_after", change.after},
                        {"change_reason", reason}});
}

// Only the first detail is used here, and a dash stands in when there is none, so CATEGORY_DETAIL
// has a text even without details.
EventValue DetailOf(const Details& args) {
  return args.empty() ? ValueOf("-") : ValueOf(TextOf(args.front()));
}

// Only where the player sees a board is it the place of the deed.
void AddBoard(bool isOfBoard) {
  // Board writes the key TYPE. While no board is seen the key is left out altogether, not sent as
  // None.
  if (isOfBoard && CurrentBoard != MergeBoardIdent::None) AddParameters(parameters, {Board});
}

}  // namespace

void LogEvent_Currency_JewelEarned(int count, bool delay, JewelEarnedBy earnedBy, const Details& args) {
  WithSave([&](const UserData& save) {
    // The other text is spelled like the last name of the enumeration, here ETC and for JewelSpent
    // Etc, so an unknown number is told like the known rest.
    const std::string_view reason = LabelOf(earnedBy, "ETC");
    ClearParameters(parameters);
    AddParameters(parameters, {{"valueToSum", count},
                               UserLevel,
                               {"EARNED_BY", reason},
                               {"HOW_MANY_JEWELS", count},
                               ConnectedDays,
                               EverPaid,
                               {"CATEGORY_DETAIL", DetailOf(args)}});
    AddBoard(earnedBy == JewelEarnedBy::FlowerBoardQuest || earnedBy == JewelEarnedBy::Missiongame_Board);
    // Must come before TellItemChange, whose Track clears parameters and fills them with the
    // fields of item_change.
    LogEvent("JEWEL_EARNED", parameters);
    TellItemChange(Jewel, "", count, Gain(save.GetJewel(), count, delay), reason);
  });
}

void LogEvent_Currency_JewelSpent(int count, std::string_view itemId, JewelSpent spent, const Details& args) {
  WithSave([&](const UserData& save) {
    const std::string_view reason = LabelOf(spent, "Etc");
    ClearParameters(parameters);
    AddParameters(parameters, {{"valueToSum", count},
                               {"HOW_MANY_JEWELS", count},
                               {"CATEGORY", reason},
                               UserLevel,
                               ConnectedDays,
                               EverPaid,
                               {"CATEGORY_DETAIL", DetailOf(args)}});
    // A range over the numbers 1 to 8 of JewelSpent. A reason inserted between these two would get
    // the board as well, and one moved behind them would lose it.
    AddBoard(spent >= JewelSpent::Energy && spent <= JewelSpent::FlowerBoardQuest_Refresh);
    // The first detail is already in CATEGORY_DETAIL, so the times are the second and third. With
    // fewer than three details neither is told, which also keeps the indexes within the vector.
    if (spent == JewelSpent::Time_Skip && args.size() >= 3) {
      AddParameters(parameters, {{"TIME", args[1]}, {"REMAIN_TIME", args[2]}});
    }
    LogEvent("JEWEL_SPENT", parameters);
    TellItemChange(Jewel, itemId, count, Spend(save.GetJewel(), count), reason);
  });
}

void LogEvent_Currency_CoinEarned(int count, CoinEarnedBy earnedBy, bool delay) {
  WithSave([&](const UserData& save) {
    const std::string_view reason = LabelOf(earnedBy, "ETC");
    Tell("COIN_EARNED", {{"valueToSum", count},
                         UserLevel,
                         {"REWARD_TYPE", reason},
                         {"HOW_MANY_COINS", count},
                         ConnectedDays,
                         EverPaid});
    TellItemChange(Coin, "", count, Gain(save.GetGold(), count, delay), reason);
  });
}

void LogEvent_Currency_CoinSpent(int count, CoinSpent spent, std::string_view itemId) {
  WithSave([&](const UserData& save) {
    const std::string_view reason = LabelOf(spent, "ETC");
    Tell("COIN_SPENT", {{"valueToSum", count},
                        {"HOW_MANY_COINS", count},
                        {"CATEGORY", reason},
                        UserLevel,
                        ConnectedDays,
                        EverPaid});
    TellItemChange(Coin, itemId, count, Spend(save.GetGold(), count), reason);
  });
}

namespace {

void LogEvent_NoConsume(int count, std::string_view currency, std::string_view reason) {
  WithSave([&](const UserData& save) {
    // Called for its effect: it raises the counter in the save. The number itself is not sent.
    save.AppEventData->GetCount("NoConsume");
    Track("no_consume", {{"change_type", currency}, {"change_num", count}, {"change_reason", reason}});
  });
}

}  // namespace

void LogEvent_NoConsume_JewelSpent_Ea(int count, JewelSpent spent) {
  LogEvent_NoConsume(count, Jewel, LabelOf(spent, "Etc"));
}
void LogEvent_NoConsume_CoinSpent_Ea(int count, CoinSpent spent) {
  LogEvent_NoConsume(count, Coin, LabelOf(spent, "ETC"));
}
void LogEvent_NoConsume_EnergySpent_Ea(int count, EnergySpent spent) {
  LogEvent_NoConsume(count, Energy, LabelOf(spent, "Etc"));
}

// --- Coins of the boards

namespace {

// The source decides the category. The three banks are tested as a range, so Bank_01 to Bank_03
// must stay together in ItemType; whatever is not named here becomes ETC.
CoinGenerated GeneratorOf(ItemType type) {
  using enum ItemType;
  if (type == lansede_xiongbu_01 || type == lansede_xiongbu_02) return CoinGenerated::Blue_Chest;
  if (type == jinzi_xiongbu_01) return CoinGenerated::Gold_Chest;
  return type >= Bank_01 && type <= Bank_03 ? CoinGenerated::Bank : CoinGenerated::ETC;
}

}  // namespace

void TryLogEvent_Currency_CoinGenerated(ItemType fromType, ItemType itemType) {
  // Relies on Gold_01 to Gold_06 standing in a row in ItemType. An item outside them ends the call
  // with nothing told.
  if (itemType < ItemType::Gold_01 || itemType > ItemType::Gold_06) return;
  Fence([=] {
    const auto item = DataItem::GetData(itemType);
    // An item without a row or without tap data is passed over. The amount told is the gold of
    // that tap data, not a count of items.
    const auto tap = item ? item->ItemTap.Get() : nullptr;
    if (tap) LogEvent_Currency_CoinGenerated(tap->Gold, GeneratorOf(fromType));
  });
}

void LogEvent_Currency_CoinGenerated(int count, CoinGenerated generated) {
  Tell("COIN_GENERATED", {{"valueToSum", count},
                          {"HOW_MANY_COINS", count},
                          {"CATEGORY", LabelOf(generated, "ETC")},
                          UserLevel,
                          ConnectedDays});
}

void LogEvent_CURRENCY_LACK(std::string_view resource, int amount, const Details& args) {
  // A missing detail becomes an empty text here, unlike the dash of DetailOf, and the index is
  // checked first because callers may give one detail or none.
  const auto detail = [&](std::size_t at) { return at < args.size() ? TextOf(args[at]) : std::string(); };
  Tell("CURRENCY_LACK", {UserLevel,
                         EverPaid,
                         ConnectedDays,
                         DeviceId,
                         Uid,
                         {"CATEGORY", detail(0)},
                         {"CATEGORY_DETAIL", detail(1)},
                         {"TYPE", resource == "Diamonds" ? Jewel
                                  : resource == "Coins"  ? Coin
                                                         : resource},
                         {"AMOUNT", amount}});
}

void LogEvent_DeepLinkReward(std::string_view type, int amount) {
  Tell("DEEPLINK_GET_ITEM", {DevicePlatform,
                             UserLevel,
                             ConnectedDays,
                             device_id,
                             ca_uid,
                             EverPaid,
                             {"CATEGORY", type},
                             {"AMOUNT", amount}});
}

// --- After a purchase in the store

namespace {

// Only what the purchase has brought can be its use.
bool IsUseOf(const GDEShop_InAppData& bought, CurrencyUsed category) {
  using enum CurrencyUsed;
  static constexpr CurrencyUsed ofCoins[] = {Inventory, Daily_Deals, Flash_Sale, Boxes};
  // Flash_Sale stands in both lists, since it can be paid in either currency. Uses found in
  // neither, such as SeasonPass or ETC, are never taken for a use of the purchase.
  static constexpr CurrencyUsed ofJewels[] = {
      CurrencyUsed::Energy, Object_Bubble_Unlock,      Time_Skip, Web_Unlock, Shop, ShopRefresh,
      Flash_Sale,           FlowerGardenFactory_Unlock};
  // Shop rows say Diamond in the singular, whereas LogEvent_CURRENCY_LACK compares with Diamonds.
  // The two spellings are not interchangeable.
  const auto brings = [&](std::string_view item) { return std::ranges::count(bought.ItemKey, item) > 0; };
  return (brings("Coin") && std::ranges::count(ofCoins, category) > 0) ||
         (brings("Diamond") && std::ranges::count(ofJewels, category) > 0);
}

void TellFirstUse(CurrencyUsed category, std::string_view useType, int useVar) {
  WithSave([=](const UserData& save) {
    ShopLocal& shop = *save.Shop;
    const auto bought = GDEDataManager::Get<GDEShop_InAppData>(shop.LastPayItem.value_or(""));
    // Leaves before LastPayItem is touched, so a use that does not fit keeps the purchase waiting
    // for one that does. Coins spent on the bag after buying only diamonds change nothing.
    if (!bought || !IsUseOf(*bought, category)) return;
    Tell("CURRENCY_USED_AFTER_PURCHASE", {{"PRICE_IN_DOLLAR", bought->InAppUSD},
                                          {"PRODUCT_NAME", *shop.LastPayItem},
                                          DevicePlatform,
                                          UserLevel,
                                          {"CONNECTED_DAYS", GetConnectedDays(shop.LastPayTime)},
                                          {"PLAYER_TOTAL_PURCHASED_COUNT", shop.PayCount},
                                          {"HOW_MANY_JEWELS", shop.LastPayJewel},
                                          {"HOW_MANY_COINS", shop.LastPayCoin},
                                          {"CATEGORY", LabelOf(category, "Etc")},
                                          {"TYPE", useType},
                                          {"AMOUNT", useVar}});
    // Marks the purchase as used. Without this, later fitting uses would be told as first ones
    // too.
    shop.LastPayItem = "";
  });
}

// Both kinds of spending share names with the uses; what has none there is something else.
template <class Spent>
CurrencyUsed UseOf(Spent spent) {
  // Matching goes by name, not by number: Inventory is 1 in CoinSpent but 6 in CurrencyUsed, so a
  // cast would give a wrong use. BuyExpansion has no namesake and stays ETC, which IsUseOf
  // refuses. Renaming a value in one enumeration alone silently stops its event.
  CurrencyUsed use = CurrencyUsed::ETC;
  FromName(NameOf(spent), use);
  return use;
}

}  // namespace

void LogEvent_CURRENCY_USED_AFTER_PURCHASE(CoinSpent coinSpent, int used) {
  TellFirstUse(UseOf(coinSpent), Coin, used);
}
void LogEvent_CURRENCY_USED_AFTER_PURCHASE(JewelSpent jewelSpent, int used) {
  TellFirstUse(UseOf(jewelSpent), Jewel, used);
}

}  // namespace Vestra::AnalyticsController
