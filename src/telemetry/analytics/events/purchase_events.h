#pragma once

#include <optional>
#include <string_view>

namespace platform {
class StoreProduct;
}

namespace Vestra {
struct BaseShopData;
class MergeBoardLocal;
}  // namespace Vestra

// Purchases with real money in both games, those with the games' own currencies, and offers.
namespace Vestra::AnalyticsController {

// --- In the store

float PriceInDollars(std::string_view productId);  // 0 for an unknown product
void LogEvent_Recharge_City(const platform::StoreProduct& product);
void LogEvent_Recharge_Success_City(const platform::StoreProduct& product);
void LogEvent_Purchase_Fail_City(const platform::StoreProduct& product, std::string_view responseCode);
void LogEvent_Purchase_Fail(const platform::StoreProduct& product, int responseCode);  // of the merge game
void LogAppEvent_Kochava_Purchase(const platform::StoreProduct& product);
void LogEvent_Recharge(std::string_view shopKey);  // of the merge game too: the player goes to pay
// He has paid. The group is that of the prices which he is offered from now on.
void LogEvent_Currency_Purchased(const platform::StoreProduct& product, int group);
void LogEvent_PAY_RECEIPT(std::string_view type, std::string_view productID);

// --- In the shop of the merge game

void LogEvent_StroeBuy(const BaseShopData& shopData, std::string_view from, int cost);
void LogEvent_PURCHASED(std::string_view shopKey);
int GetRemainCount(const MergeBoardLocal& board);  // empty cells

// --- Offers and promotions

void LogEvent_TRIGGER_OFFER(std::string_view key, std::string_view price);
void LogEvent_PURCHASE_OFFER(const std::optional<BaseShopData>& shopData);
void LogEvent_PURCHASE_OFFER(std::string_view key);
void LogEvent_BuyLotteryStamps(std::string_view type, int cost);
void LogEvent_AccumulateRecharge(int level);
void LogEvent_GetPassCardNodemalAward(int level);

}  // namespace Vestra::AnalyticsController
