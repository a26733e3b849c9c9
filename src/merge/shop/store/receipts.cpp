/*
 * Unpacks a store receipt, which is JSON holding further JSON as text, down to the purchase and
 * the description of its product.
 */
#include "merge/shop/store/receipts.h"

#include "platform/data/json.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AOSOrder::NewOrder) { FIELDS(Store, TransactionID, Payload); }
DESCRIBE(AOSOrder::Payload) { FIELDS(json, signature, skuDetails, isPurchaseHistorySupported); }
DESCRIBE(AOSOrder::JsonFormatPayLoad) {
  FIELDS(orderId, packageName, productId, purchaseToken, purchaseTime, purchaseState);
}
DESCRIBE(AOSOrder::SKUData) {
  FIELDS(productId, type, title, description, price, price_currency_code, price_amount_micros);
}

// Members are built in the order the struct declares them, and each parses a text from the one
// before. Moving a field there would read a member not yet built.
AOSOrder::AOSOrder(std::string_view receipt)
    : order(FromJson<NewOrder>(receipt)),
      payload(FromJson<Payload>(order.Payload)),
      purchase(FromJson<JsonFormatPayLoad>(payload.json)) {}

std::optional<AOSOrder::SKUData> AOSOrder::Sku() const {
  for (const std::string& text : payload.skuDetails) {
    // The payload may describe several products; the first whose id equals the purchased one wins.
    if (auto sku = FromJson<SKUData>(text); sku.productId == purchase.productId) return sku;
  }
  return {};
}

std::string BillingHelper::TryGetOrderId(std::string_view receipt) {
  try {
    return AOSOrder(receipt).purchase.orderId;
  } catch (const Error&) {
    return {};
  }
}

}  // namespace Vestra
