#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"

namespace Vestra {

// A receipt as Android's store writes it. Each layer holds the next one as a text, and names its members as
// the store does.
struct AOSOrder {
  struct NewOrder {
    static void Describe(platform::Description<NewOrder>);
    std::string Store, TransactionID, Payload;
  };
  struct Payload {
    static void Describe(platform::Description<Payload>);
    std::string json, signature;
    std::vector<std::string> skuDetails;
    bool isPurchaseHistorySupported = false;
  };
  struct JsonFormatPayLoad {
    static void Describe(platform::Description<JsonFormatPayLoad>);
    std::string orderId, packageName, productId, purchaseToken;
    std::int64_t purchaseTime = 0;  // in milliseconds
    int purchaseState = 0;
  };
  struct SKUData {
    static void Describe(platform::Description<SKUData>);
    std::string productId, type, title, description, price, price_currency_code;
    std::int64_t price_amount_micros = 0;
  };

  explicit AOSOrder(std::string_view receipt);  // raises for what is none
  std::optional<SKUData> Sku() const;           // of the product that was bought

  NewOrder order;
  Payload payload;
  JsonFormatPayLoad purchase;
};

namespace BillingHelper {
std::string TryGetOrderId(std::string_view receipt);  // empty when the receipt can't be read
}

}  // namespace Vestra
