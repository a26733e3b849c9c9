/*
 * Reports payments, shop purchases and offers to analytics. Payments in the store start from the
 * common fields that Payment builds, to which the callers add their own, such as a reason of
 * failure. The functions for the city look prices up by product id, while those for the merge game
 * take price and reason from the DataShop entry and report nothing without one. A completed merge
 * purchase also updates the price group remembered in ShopController, so its event depends on the
 * purchase before it.
 */
#include "telemetry/analytics/events/purchase_events.h"

#include <algorithm>

#include "city/config/prices/market_data_db.h"
#include "city/offer_windows/billing_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/store/billing_controller.h"
#include "merge/shop/store/receipts.h"
#include "platform/device/services.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// --- In the store

float PriceInDollars(std::string_view productId) {
  return Ostrel::MarketDataDb::Instance().GetProductionIapUSD(productId);
}

namespace {

// The amount is in dollars whatever the currency says: a product with currency EUR and a price of
// 4.99 dollars goes out as pay_type EUR and pay_amount 4.99.
Parameters Payment(const StoreProduct& product, float dollars, std::string_view reason,
                   const std::string& order) {
  // There may be no save yet. The payment then counts as the first, as it does for a player whose
  // shop does not call him a paying user at this moment.
  const auto save = UserData::Instance;
  return {{"order_id", order},
          {"pay_type", product.currency},
          {"pay_amount", dollars},
          {"pay_reason", std::string(reason)},
          {"is_first_pay", !save || !save->Shop->IsPayUser()}};
}

// For callers without an order id of their own: the store's transaction id takes its place.
Parameters Payment(const StoreProduct& product, float dollars, std::string_view reason) {
  return Payment(product, dollars, reason, product.transactionId);
}

// Sends through the shared parameters object. It is cleared first, or keys of an earlier event
// such as fail_reason would go out with this one. For the same reason the payment handed in must
// not be that shared object itself.
void TrackPayment(std::string_view event, const Parameters& payment) {
  ClearParameters(parameters);
  for (const auto& [key, value] : payment) parameters.Set(key, value);
  LogAppEvent_Ea(event, parameters);
}

}  // namespace

void LogEvent_Recharge_City(const StoreProduct& product) {
  TrackPayment("recharge", Payment(product, PriceInDollars(product.id), product.id));
}

void LogEvent_Recharge_Success_City(const StoreProduct& product) {
  Parameters payment = Payment(product, PriceInDollars(product.id), product.id);
  // Read at the moment of the call, so this purchase is included only if the controller has
  // counted it before.
  payment.Set("total_purchase_count", Ostrel::BillingController::Instance->PurchasesCount);
  LogAppEvent_Ea("recharge_success", payment);
}

void LogEvent_Purchase_Fail_City(const StoreProduct& product, std::string_view responseCode) {
  Parameters payment = Payment(product, PriceInDollars(product.id), product.id);
  payment.Set("fail_reason", std::string(responseCode));
  TrackPayment("recharge_fail", payment);
}

void LogEvent_Purchase_Fail(const StoreProduct& product, int responseCode) {
  Fence([&] {
    // The table gives both the dollar price and the reason, which is the shop key here and not the
    // product id. A product missing from the table is not reported.
    const auto entry = DataShop::GetDataByProductId(product.id);
    if (!entry) return;
    Parameters payment = Payment(product, entry->InAppUSD, entry->Key);
    payment.Set("fail_reason", std::to_string(responseCode));
    TrackPayment("recharge_fail", payment);
  });
}

void LogEvent_Recharge(std::string_view shopKey) {
  WithSave([=](const UserData& save) {
    const auto entry = DataShop::GetData(shopKey);
    if (!entry) return;
    // The store controller may not exist yet; the currency is then empty, but the event still goes
    // out. There is no order id, as only a shop key is known here.
    const auto store = BillingController::Instance;
    Track("recharge", {{"pay_type", store ? store->GetIsoCurrencyCode(entry->InAppKey) : std::string()},
                       {"pay_amount", entry->InAppUSD},
                       {"pay_reason", entry->Key},
                       {"is_first_pay", !save.Shop->IsPayUser()}});
  });
}

// Tells from which price group to which the purchase moved the player, then remembers the new
// group for the next purchase.
static void TellPriceGroups(const UserData& save, const GDEShop_InAppData& entry, int group) {
  // A reference, not a copy: the assignment at the end changes the value in ShopController.
  int& before = ShopController::maxPurchasedPriceDailyBefore;
  const int current = ShopController::GetCurrentMaxPurchasedPriceDaily();
  // If the current group already equals the new one, it can no longer tell where the player came
  // from, so the remembered one is sent. With 1 remembered and current and new both 2,
  // BEFORE_GROUP is 1. With current 1 and new 2 it is 1 as well, this time from current. The days
  // since the last purchase compare dates, so 23:00 to 01:00 the next night is one day.
  Tell("PURCHASED", {{"valueToSum", entry.InAppUSD},
                     {"PRICE_IN_DOLLAR", entry.InAppUSD},
                     {"PRODUCT_NAME", entry.InAppKey},
                     DevicePlatform,
                     UserLevel,
                     ConnectedDays,
                     {"PLAYER_DAYS_SINCE_LAST_PURCHASE",
                      (AppUtils::GetGameTime().Date() - save.Shop->LastPayTime.Date()).DaysPart()},
                     {"HELP_SHIFT_COUNT", save.HelpshiftCount},
                     {"AFTER_GROUP", group},
                     {"BEFORE_GROUP", current == group ? before : current}});
  // Must stay after the event, which still reads the old value.
  before = group;
}

void LogEvent_Currency_Purchased(const StoreProduct& product, int group) {
  // The product is captured by reference, so the lambda must have run before this function
  // returns.
  WithSave([&, group](const UserData& save) {
    const auto entry = DataShop::GetDataByProductId(product.id);
    if (!entry) return;
    TellPriceGroups(save, *entry, group);
    // The order id comes from the receipt here, not from the transaction id as in the other
    // payments. Both services get the same payment.
    const Parameters payment =
        Payment(product, entry->InAppUSD, entry->Key, BillingHelper::TryGetOrderId(product.receipt));
    LogAppEvent_Kochava("recharge_success", payment);
    LogAppEvent_Ea("recharge_success", payment);
    // Sent only while the shop does not yet call the player a paying user, so marking him as one
    // before this call would lose his first_pay_time.
    if (!save.Shop->IsPayUser()) LogAppEvent_Ea_UserSet({{"first_pay_time", DateTime::UtcNow()}}, true);
    LogAppEvent_Ea_UserAdd({{"total_purchase_time", 1}, {"total_revenue", entry->InAppUSD}});
    LogAppEvent_Ea_UserSet({{"last_pay_time", DateTime::UtcNow()},
                            {"last_pay_price", entry->InAppUSD},
                            {"last_pay_content", entry->Key}});
  });
}

void LogAppEvent_Kochava_Purchase(const StoreProduct& product) {
  // Does nothing where OnPhones gives no service.
  if (const auto service = OnPhones()) service->SendPurchaseToKochava(product.id, PriceInDollars(product.id));
}

void LogEvent_PAY_RECEIPT(std::string_view type, std::string_view productID) {
  WithSave([=](const UserData& save) {
    Tell("PAY_RECEIPT", {{"valueToSum", EventValue()},
                         {"TYPE", type},
                         {"PRODUCT_NAME", productID},
                         UserLevel,
                         EverPaid,
                         ConnectedDays,
                         {"PAY_COUNT", save.PurchaseData->TotalPayCount()},
                         {"PAY_PRICE", save.PurchaseData->TotalUSD()},
                         {"HELP_SHIFT_COUNT", save.HelpshiftCount}});
  });
}

// --- In the shop of the merge game

namespace {

// The count stays 1 for a pack, which is told as one good however much it holds.
struct Goods {
  std::string type, id;
  int count = 1;
};

// A single good is told as what it is, several as their pack.
Goods GoodsOf(const BaseShopData& entry) {
  // These keys are their own type and are not looked up among the items.
  static constexpr std::string_view currencies[] = {"Coin",          "Energy", "Diamond",
                                                    "huoli_wuqiong", "XP",     "EventCoin"};
  // An entry without items also ends here, which keeps front() below from being called on an empty
  // list. What is got for watching an ad is told as "ad", not as "pack".
  if (entry.ItemKey.size() != 1) return {entry.PurchaseType == PurchaseType::AD ? "ad" : "pack", entry.Key};
  const std::string& key = entry.ItemKey.front();
  // A missing count means one. A single "Coin" with count 500 gives type Coin, id Coin and 500.
  const int count = entry.ItemCount.empty() ? 1 : entry.ItemCount.front();
  if (std::ranges::count(currencies, key) > 0) return {key, key, count};
  return {ToText(DataItem::GetCategory(DataItem::GetItemType(key))), key, count};
}

}  // namespace

void LogEvent_StroeBuy(const BaseShopData& shopData, std::string_view from, int cost) {
  // Purchases with real money are left out, as the payment events above tell of them.
  if (shopData.PurchaseType == PurchaseType::InApp) return;
  Fence([&] {
    const Goods goods = GoodsOf(shopData);
    Track("store_buy", {{"goods_type", goods.type},
                        {"goods_id", goods.id},
                        {"num", goods.count},
                        {"cost_type", shopData.PurchaseType},
                        {"cost_num", cost},
                        {"store_type", from}});
  });
}

void LogEvent_PURCHASED(std::string_view shopKey) {
  // Only the two keys for more board space are told, each with its own event; any other key is
  // dropped without a trace.
  if (shopKey == "EventBoardExpand_0") return LogEvent_PURCHASED_EVENT_BOARD();
  if (shopKey != "BoardExpand_0") return;
  WithSave([](const UserData& save) {
    // A save without a main board reports 0 free cells.
    const auto* const board = save.DictBoardLocals.Find(MergeBoardIdent::Main);
    Tell("PURCHASED_MAIN_BOARD", {Counted(save, "PURCHASED_MAIN_BOARD"),
                                  UserLevel,
                                  EverPaid,
                                  {"NUMBER_OF_FIELD", board ? GetRemainCount(**board) : 0},
                                  ConnectedDays});
  });
}

// A cell is empty when its pointer is null. Columns may differ in length, as each is counted on
// its own.
int GetRemainCount(const MergeBoardLocal& board) {
  int count = 0;
  for (const auto& column : board.BoardItems) count += static_cast<int>(std::ranges::count(column, nullptr));
  return count;
}

// --- Offers and promotions

void LogEvent_TRIGGER_OFFER(std::string_view key, std::string_view) {
  Track("Trigger_offer", {{"offer_id", key}});
}
// An empty optional is simply not reported, so callers can hand over the result of a lookup
// unchecked.
void LogEvent_PURCHASE_OFFER(const std::optional<BaseShopData>& shopData) {
  if (shopData) LogEvent_PURCHASE_OFFER(shopData->Key);
}
void LogEvent_PURCHASE_OFFER(std::string_view key) { Track("purchase_offer", {{"offer_id", key}}); }
void LogEvent_BuyLotteryStamps(std::string_view type, int cost) {
  Track("draw", {{"draw_type", type}, {"draw_cost_num", cost}});
}
void LogEvent_AccumulateRecharge(int level) {
  Track("accumulate_recharge", {{"accumulate_recharge_level", level}});
}
void LogEvent_GetPassCardNodemalAward(int level) { Track("pass", {{"getreward_stage", level}}); }

}  // namespace Vestra::AnalyticsController
