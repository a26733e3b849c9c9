/*
 * Keeps one row for each currency the shop's prices can stand in, and finds a row by purchase
 * type, currency or word. A row carries the functions that check and take the money, so callers
 * such as ShopController need no branch for each currency. A null answer means that no row
 * matches, and callers must test for it.
 */
#include "merge/shop/shop_currency.h"

#include <algorithm>

#include "merge/economy/fund_controller.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

namespace {

void TakeCoins(FundController& funds, int amount, const Spending& spending) {
  // Coins are booked without the details, so whatever a caller puts there is not passed on.
  funds.UseGold(amount, spending.coins, spending.shopKey);
}

void TakeDiamonds(FundController& funds, int amount, const Spending& spending) {
  // Checked before the optional is read, so a missing reason stops the spending before any
  // diamonds are taken.
  if (!spending.diamonds) platform::Raise("diamonds are spent without a reason");
  funds.UseJewel(amount, spending.shopKey, *spending.diamonds, spending.details);
}

// The type, currency and word must each be unique, since a search stops at the first match.
constexpr ShopCurrency currencies[] = {
    {PurchaseType::Coin, Currencies::Coin, "Coins", "Icon_Gold_Coins", "CoinNotEnough_Tips_01",
     &GDEFlashSaleData::CoinCost, &FundController::EnoughGold, &TakeCoins},
    {PurchaseType::Diamond, Currencies::Diamond, "Diamonds", "Icon_Banknotes", "GuildCreateErrorJewel",
     &GDEFlashSaleData::DiamondCost, &FundController::EnoughJewel, &TakeDiamonds},
};

template <class Value>
const ShopCurrency* Find(Value ShopCurrency::* column, Value value) {
  const auto found = std::ranges::find(currencies, value, column);
  // The pointer leads into the constant table, so callers may keep it and never free it.
  return found == std::end(currencies) ? nullptr : found;
}

}  // namespace

const ShopCurrency* ShopCurrency::Of(PurchaseType type) { return Find(&ShopCurrency::type, type); }
const ShopCurrency* ShopCurrency::Of(Currencies currency) { return Find(&ShopCurrency::currency, currency); }
const ShopCurrency* ShopCurrency::Of(std::string_view word) { return Find(&ShopCurrency::word, word); }

}  // namespace Vestra
