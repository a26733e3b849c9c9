#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/constants/merge_game.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Vestra {

class FundController;
class GDEFlashSaleData;
enum class PurchaseType;

// What money is spent for, as each currency books it.
struct Spending {
  std::string shopKey;  // empty: for no entry of the shop
  AnalyticsController::CoinSpent coins = AnalyticsController::CoinSpent::ETC;
  std::optional<AnalyticsController::JewelSpent> diamonds;  // diamonds are never spent without a reason
  AnalyticsController::Details details;
};

// A currency in which the shop's prices stand, with all that the shop asks of it.
struct ShopCurrency {
  PurchaseType type;
  Vestra::Currencies currency;
  std::string_view word;          // in the tables, and for what the player lacks
  std::string_view icon;          // beside a price
  std::string_view notEnough;     // the text that says so
  int GDEFlashSaleData::* price;  // of a good in a flash sale
  bool (FundController::*has)(int amount) const;
  void (*take)(FundController& funds, int amount, const Spending& spending);

  // Null for gifts, films and what the store sells.
  static const ShopCurrency* Of(PurchaseType type);
  static const ShopCurrency* Of(Vestra::Currencies currency);
  static const ShopCurrency* Of(std::string_view word);
};

}  // namespace Vestra
