/*
 * Sells products without taking money: a script decides how each request ends, and ServiceMemory
 * keeps what was bought. Start fills the catalogue that Find reads. Buy writes the purchase to
 * memory before the listener hears of it, and Finish takes it out again. A purchase that the
 * listener leaves pending is therefore noticed at the next Buy of the same product, and a later
 * Start with Restored::ToHim delivers it once more.
 */
#include "platform/device/store.h"

#include <algorithm>

#include "platform/data/json_object.h"
#include "platform/device/service_memory.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"

namespace platform {

namespace {

constexpr const char* storeName = "GooglePlay";

// The reasons must be spelled like the entries of StoreFailure, because FailureNamed looks them up
// by name. Any other spelling would reach the listener as Unknown.
Ptr<ServiceQuestion> AskToPay(const StoreProduct& product) {
  const auto question = New<ServiceQuestion>();
  question->title = "Store";
  question->text = Format("This costs {}. No money is taken here.", product.priceText);
  question->choices = {{"Buy", {}},
                       {"Cancel", {ServiceAnswer::Fail, "UserCancelled"}},
                       {"Payment declined", {ServiceAnswer::Fail, "PaymentDeclined"}},
                       {"Product unavailable", {ServiceAnswer::Fail, "ProductUnavailable"}}};
  return question;
}

// The layers in which the store's own receipts come.
std::string ReceiptOf(const StoreProduct& product) {
  const JsonObject data{{"orderId", product.transactionId}, {"productId", product.storeId}};
  const JsonObject details{{"productId", product.storeId},
                           {"price", product.priceText},
                           {"price_currency_code", product.currency}};
  // The inner objects go in as text, not as nested objects: a reader has to parse the receipt,
  // then Payload, then json, one after the other.
  const JsonObject payload{{"json", data.ToJson()},
                           {"signature", ""},
                           {"skuDetails", JsonArray::Of(details.ToJson())},
                           {"isPurchaseHistorySupported", true}};
  return JsonObject{
      {"Store", storeName}, {"TransactionID", product.transactionId}, {"Payload", payload.ToJson()}}
      .ToJson();
}

StoreFailure FailureNamed(std::string_view reason) {
  const auto* entry = NamesOf<StoreFailure>().Find(reason);
  return entry ? static_cast<StoreFailure>(entry->value) : StoreFailure::Unknown;
}

}  // namespace

Store::Store(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory)
    : script_(std::move(script)), memory_(std::move(memory)) {}

void Store::Start(Ref<StoreListener> listener, std::vector<ProductDefinition> products, Restored restored) {
  StartFor(std::move(listener), std::move(products), restored).OwnedBy(this);
}

// The products come by value because the script may answer after Start has returned, when the
// caller's list can be gone.
Task<> Store::StartFor(Ref<StoreListener> listener, std::vector<ProductDefinition> products,
                       Restored restored) {
  const Outcome outcome = co_await script_->Answer("store.start");
  if (!outcome.IsOk()) {
    if (listener) listener->OnStoreFailed(outcome.reason.empty() ? "PurchasingUnavailable" : outcome.reason);
    co_return;
  }
  // The catalogue must be filled before the listener hears of the start, so that he can call Find
  // at once, and before DeliverInterrupted, which skips products that it cannot find.
  for (const ProductDefinition& definition : products) AddProduct(definition);
  if (listener) listener->OnStoreStarted();
  if (restored == Restored::ToHim) DeliverInterrupted(listener);
}

void Store::AddProduct(const ProductDefinition& definition) {
  if (std::ranges::count(missingProducts, definition.id)) return;
  auto& product = products_[definition.id];
  // A repeated start reuses the object, so what Find gave out earlier stays the same product, and
  // its last transaction and receipt survive.
  if (!product) product = New<StoreProduct>();
  product->id = definition.id;
  // The id under this store's name wins, else the common id serves for both.
  const auto own = definition.ids.find(storeName);
  product->storeId = own == definition.ids.end() ? definition.id : own->second;
  product->description = definition.id;
  product->type = definition.type;
  product->price = definition.dollars;
  product->currency = "USD";
  // 4.5 dollars read as $4.50.
  product->priceText = Format("${:.2f}", definition.dollars);
}

Ref<StoreProduct> Store::Find(std::string_view id) const {
  const auto found = products_.find(id);
  return found == products_.end() ? nullptr : Ref<StoreProduct>(*found->second);
}

void Store::Buy(Ref<StoreListener> listener, StoreProduct& product) {
  script_->Note("store.buy", {{"product", product.id}});
  BuyFor(std::move(listener), product).OwnedBy(this);
}

Task<> Store::BuyFor(Ref<StoreListener> listener, Ptr<StoreProduct> product) {
  // A product that was paid and not credited yet cannot be paid again.
  const bool isOpen = std::ranges::count(memory_->purchases, product->id, &ServiceMemory::Purchase::product);
  const Outcome outcome =
      isOpen ? co_await script_->Answer("store.open", {ServiceAnswer::Fail, "ExistingPurchasePending"})
             : co_await script_->AnswerOrAsk("store.buy", AskToPay(*product));
  if (!outcome.IsOk()) {
    if (listener) listener->OnPurchaseFailed(*product, FailureNamed(outcome.reason));
    co_return;
  }
  // The transaction id has to be set before Deliver, since Finish finds the purchase by it. Saving
  // comes first too: if the game ends inside OnBought, the next start still knows the purchase.
  product->transactionId = NewGuid();
  product->receipt = ReceiptOf(*product);
  memory_->purchases.push_back({product->id, product->transactionId, product->receipt});
  memory_->Save();
  Deliver(listener, *product);
}

void Store::Deliver(const Ref<StoreListener>& listener, StoreProduct& product) {
  // Without a listener nobody can finish the purchase, so it stays open in memory.
  if (listener && listener->OnBought(product) == Purchase::Finished) Finish(product);
}

void Store::DeliverInterrupted(const Ref<StoreListener>& listener) {
  // Walks over a copy, because Deliver may call Finish, which erases from the very list.
  for (const ServiceMemory::Purchase& purchase : std::vector(memory_->purchases)) {
    const Ref<StoreProduct> product = Find(purchase.product);
    if (!product) continue;
    // One product object holds one transaction at a time, so each purchase is written into it
    // right before its delivery.
    product->transactionId = purchase.transaction;
    product->receipt = purchase.receipt;
    Deliver(listener, *product);
  }
}

void Store::Finish(StoreProduct& product) {
  script_->Note("store.finish", {{"product", product.id}});
  // Compares transactions and not product ids, so only the purchase that the product carries now
  // is closed.
  std::erase_if(memory_->purchases,
                [&](const auto& kept) { return kept.transaction == product.transactionId; });
  memory_->Save();
}

Task<bool> Store::Restore() {
  script_->Note("store.restore");
  const Outcome outcome = co_await script_->Answer("store.restore");
  co_return outcome.IsOk();
}

void Store::WriteSandboxProducts(const std::vector<ProductDefinition>& products) {
  // Indexed by ProductType, so the order must follow that enum: NonConsumable, its second entry,
  // gives ENTITLED.
  static constexpr const char* kinds[] = {"CONSUMABLE", "ENTITLED", "SUBSCRIPTION"};
  const JsonObject file;
  for (const ProductDefinition& product : products) {
    file.Set(product.id, JsonObject{{"itemType", kinds[static_cast<int>(product.type)]},
                                    {"price", product.dollars},
                                    {"title", product.id},
                                    {"description", product.id}});
  }
  WriteFile(InFolder(Folders().data, "amazon.sdktester.json"), file.ToJson({.indented = true}));
}

}  // namespace platform
