/*
 * Runs real-money purchases from the request to the closed transaction. A request registers a
 * waiting result under its product id and goes to the store; a failure is delivered at once, while
 * a bought product joins a queue that one task works off. The task has the server credit the front
 * product, delivers the result to listeners and then to whoever waits, and leaves a note on the
 * server. Once the note is confirmed, the store closes the transaction and the note is cleared.
 * After a stop before that, the server's answer and the note decide what is still to be done.
 */
#include "city/offer_windows/billing_controller.h"

#include "app/messages.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/client_vars.h"
#include "city/feature_windows/message_window.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/wire_values.h"
#include "city/offer_windows/payment_log.h"
#include "city/profile/profile_controller.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "merge/shop/shop_controller.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/waits.h"
#include "platform/object/implements.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/events/purchase_events.h"

namespace Ostrel {

using namespace platform;
namespace Events = Vestra::AnalyticsController;

namespace {

std::vector<ProductDefinition> ProductsOfPlatform() {
  using enum Vestra::BuildKinds::BuildPlatform;
  constexpr auto built = Vestra::BuildConfig::Platform;
  if (built != Android && built != iOs) return {};
  const MarketDataDb& market = MarketDataDb::Instance();
  std::vector<ProductDefinition> products;
  for (const auto& [id, dollars] : built == Android ? market.AndroidIapUSDs : market.IosIapUSDs)
    products.push_back({id, dollars});
  return products;
}

void TellFacebookOfCheckout(const StoreProduct& product) {
  if (!TheSocial().IsLoggedIn(Socials::Facebook)) return;
  Services::Instance()->telemetry->SendToFacebook("fb_mobile_initiated_checkout",
                                                  {{"fb_content_type", std::string("in-app")},
                                                   {"fb_content_id", product.id},
                                                   {"fb_num_items", 1},
                                                   {"fb_payment_info_available", product.isAvailable},
                                                   {"fb_currency", product.currency}},
                                                  static_cast<float>(product.price));
}

void ShowStoreError() {
  MessageWindow::Data message(Localization::Loc("#UNKNOWN_STORE_ERROR_DESC"), MessageButtons::OK);
  message.HeaderText = Localization::Loc("#UNKNOWN_STORE_ERROR_HEADER");
  message.OkYesButtonText = Localization::Loc("#OK");
  message.CloseButton = true;
  TheWindows().OpenWindowOnTop(message);
}

// Kept by the server while the store does not know yet that the purchase is over.
std::string NoteOf(const StoreProduct& product) { return "delivered_" + product.transactionId; }

// Packs bring goods for both games. The merge game's would be lost while it is being left or loaded, and on a
// save that may yet give way to another device's: such a one is not sent to the cloud.
bool CanTakeGoods() {
  const auto cloud = Vestra::UserProfileSaveServerController::Instance;
  return Vestra::ShopController::Instance && Vestra::SceneGame::Exist() && cloud && cloud->IsSending();
}

void UseActionOf(std::string_view productId) {
  for (const auto& [id, action] : TheDataBase().GetAllActionsData()) {
    if (action->IAP() == productId) return TheProfile().ActionsEventsController->Use(id);
  }
}

}  // namespace

class BillingController::Listener final : public Implements<StoreListener> {
  void OnStoreStarted() override { Instance->OnStoreStarted(); }
  void OnStoreFailed(std::string_view reason) override { Instance->OnStoreFailed(reason); }
  void OnPurchaseFailed(StoreProduct& product, StoreFailure reason) override {
    Instance->OnPurchaseFailed(product, reason);
  }
  platform::Purchase OnBought(StoreProduct& product) override {
    Instance->OnBought(product);
    // Pending keeps the transaction open in the store until Finish closes it, after the goods have
    // been delivered.
    return platform::Purchase::Pending;
  }
};

// --- The store

void BillingController::Init() {
  buyingState = {};
  initializationError.reset();
  // A stream that has failed cannot send again, so a new attempt needs a fresh one. After a
  // successful start the old one may stay, as InitializedObservable then answers with a constant.
  if (!IsInitialized) initialized = {};
  if (!listener) listener = New<Listener>();
  TheStore().Start(*listener, ProductsOfPlatform(), Store::Restored::ToHim);
}

// Entries of callers still waiting are dropped unanswered. IsInitialized stays as it is, but
// hasStoreReported falls back, so HasDeliveredAll is false until the store has started again and
// StartCrediting has made a new task.
void BillingController::Clear() {
  OnPurchaseResult.Clear();
  OnPurchaseStarted.Clear();
  OnPurchaseCountChanged.Clear();
  purchaseResults.clear();
  pendingPurchases.clear();  // the store reports them again at the next start
  productIdsToNotShowDefaultSuccessWindow.clear();
  buyingState = {};
  PurchasesAtSessionCount = 0;
  if (crediting) crediting->Stop();
  crediting = nullptr;
  hasStoreReported = false;
}

SignalStream BillingController::InitializedObservable() {
  if (IsInitialized) return Constant(Nothing());
  if (initializationError) return Failed(std::make_exception_ptr(std::runtime_error(*initializationError)));
  return initialized;
}

void BillingController::OnStoreStarted() {
  // Set before anyone is told, because handlers may ask GetProduct or begin a purchase, and both
  // check it.
  IsInitialized = true;
  OnInitialized();
  initialized.Send({});
  initialized.Complete();
  hasStoreReported = true;  // it goes on with them at once
}

void BillingController::OnStoreFailed(std::string_view reason) {
  initializationError = Format("Billing initialization failed. Error: {}", reason);
  LogWarning("{}", *initializationError);
  initialized.Fail(std::make_exception_ptr(std::runtime_error(*initializationError)));
}

Ref<StoreProduct> BillingController::GetProduct(std::string_view purchasableId) const {
  return IsInitialized ? TheStore().Find(purchasableId) : nullptr;
}

// --- A purchase begins

Ptr<BillingController::Purchase> BillingController::InitiatePurchase(std::string_view productId, int promoId,
                                                                     bool showDefaultSuccessWindow) {
  Preferences().Set("promo_id_in_purchase", promoId);
  LogPayment(productId, PaymentStep::Asked);
  if (const auto refusal = Refusal(productId)) {
    // A refused request gets a finished result of its own that is not registered, so a purchase
    // already running for the same product keeps its entry and its waiter.
    return New<Purchase>(
        PurchaseResult{.Status = *refusal, .IsShowingDefaultSuccessWindow = showDefaultSuccessWindow});
  }
  const std::string id(productId);
  if (!showDefaultSuccessWindow) productIdsToNotShowDefaultSuccessWindow.push_back(id);
  // Registered before the store is asked, since a failure inside this method already looks for the
  // entry through Deliver. The local pointer keeps the result alive for the caller after the entry
  // is removed.
  const auto result = purchaseResults[id] = New<Purchase>();
  const Ref<StoreProduct> product = GetProduct(id);
  if (!product) {
    // A product the store does not know takes the usual way of a failure: an object with little
    // more than the id is reported, the error message opens, and the caller gets a result that has
    // already ended with OtherError.
    const auto unknown = New<StoreProduct>();
    unknown->id = id;
    unknown->isAvailable = false;
    OnPurchaseFailed(*unknown, StoreFailure::ProductUnavailable);
    return result;
  }
  TellFacebookOfCheckout(*product);
  TheStore().Buy(*listener, *product);
  buyingState.Send({id, BuyState::Buying});
  OnPurchaseStarted(id);
  Events::LogEvent_Recharge_City(*product);
  return result;
}

std::optional<PurchaseStatus> BillingController::Refusal(std::string_view productId) const {
  if (!IsInitialized) {
    LogPayment(productId, PaymentStep::NoStore);
    return PurchaseStatus::BillingNotInitialized;
  }
  if (purchaseResults.contains(productId)) {
    LogPayment(productId, PaymentStep::AlreadyRunning);
    return PurchaseStatus::PurchaseAlreadyInProgress;
  }
  const auto pending =
      std::ranges::find(pendingPurchases, productId, [](const auto& one) { return one->id; });
  // A product that is bought but not yet delivered is refused on Amazon alone; on other stores a
  // second purchase may begin meanwhile.
  if (Vestra::BuildConfig::Store != Vestra::BuildKinds::Store::amazon || pending == pendingPurchases.end())
    return {};
  Vestra::Report::Error(
      Format("[Purchases] BillingController: InitiatePurchase called for pending {}", productId));
  LogPayment(productId, PaymentStep::Failed,
             GetProductString(**pending, {{"fail_reason", "have_pending_purchase"}}));
  return PurchaseStatus::PurchaseAlreadyInProgress;
}

Ptr<BillingController::Purchase> BillingController::GetPurchaseResult(std::string_view productId) const {
  return FindOrEmpty(purchaseResults, productId);
}

// --- It ends

void BillingController::OnPurchaseFailed(StoreProduct& product, StoreFailure reason) {
  if (NetworkController::Instance && NetworkController::Instance->Initialized())
    LogPayment(product.id, PaymentStep::Failed, GetProductString(product, {{"fail_reason", NameOf(reason)}}));
  Events::LogEvent_Purchase_Fail_City(product, NameOf(reason));
  // Cancelling opens no message, yet the result is delivered all the same; otherwise the product
  // would stay registered and later requests for it would be refused as already running.
  if (reason != StoreFailure::UserCancelled) ShowStoreError();
  Deliver(product.id, {.Status = PurchaseStatus::OtherError, .ErrorReason = reason});
}

void BillingController::OnBought(StoreProduct& product) {
  // Just queued here: the purchase may arrive before StartCrediting, and the task picks it up
  // later. The check keeps a product that is reported twice from standing in the queue twice.
  if (!Vestra::Contains(pendingPurchases, Ptr(product))) pendingPurchases.emplace_back(product);
}

void BillingController::StartCrediting() {
  // A second call changes nothing; two tasks would work on the same front product.
  if (!crediting) crediting = CreditPurchases().OwnedBy(this);
}

Task<> BillingController::CreditPurchases() {
  while (true) {
    co_await Until([this] { return !pendingPurchases.empty() && CanTakeGoods(); });
    // The product stays in the queue until it has been delivered, so that HasDeliveredAll does not
    // turn true too early. The copied pointer keeps it alive across the waits.
    const Ptr<StoreProduct> product = pendingPurchases.front();
    const JsonObject answer = co_await Credit(product);
    co_await Until(&CanTakeGoods);  // the merge game may have been left meanwhile
    Publish(Vestra::GoodsArrive());
    co_await Until(&CanTakeGoods);  // his game may have gone on elsewhere
    // Fenced, so that an error while handing over one purchase does not end the task and leave
    // those behind it undelivered.
    Fence([&] { OnCredited(*product, answer); });
    std::erase(pendingPurchases, product);
  }
}

// The server credits a transaction only once.
Task<JsonObject> BillingController::Credit(Ptr<StoreProduct> product) {
  const JsonObject payment{
      {"product_id", product->id}, {"transaction_id", product->transactionId}, {"receipt", product->receipt}};
  // Turns the callback into something to wait for: the lambda holds a copy that shares its state
  // with this one, and setting it resumes the co_await below.
  Completion<JsonObject> credited;
  const auto take = [credited](const JsonObject& answer) mutable { credited.Set(answer); };
  NetworkController::Instance->SendRequest(
      NetworkRequests::Ask(NetworkRequestPayment::ProcessPayment, payment, {this, take}), true, true);
  co_return co_await credited;
}

void BillingController::OnCredited(StoreProduct& product, const JsonObject& answer) {
  PurchasesSum = answer.GetInt("paymentSum", PurchasesSum);
  const ClientVars& notes = TheClientVars();
  // An earlier session delivered the goods but stopped before the transaction was closed;
  // delivering again would announce them twice.
  if (notes.ContainsVar(NoteOf(product))) return Finish(product);  // all that it brings has arrived

  // What it brings leaves in one message with the note about it.
  NetworkController::Instance->SendCurrentBatch();
  // Runs when the method is left, even by an exception, and after waitOn, because locals are
  // destroyed in reverse order. The note thus goes out behind what the delivery has sent.
  const Finally closing([&] { FinishOnceDelivered(product); });
  // The game was stopped before it heard that the server had credited it. This session began with its awards
  // and its use, but cards, offers and the merge game's shop still have to hear of the purchase. Who waits
  // for the same product has begun another purchase, and goes on waiting.
  const bool wasCredited = answer.GetBool("credited_before", false);
  // With the entry taken out, Deliver finds nobody waiting and marks the result as a restored
  // purchase; waitOn puts the entry back. For a first credit the node is empty and inserting it
  // does nothing.
  auto waiting = wasCredited ? purchaseResults.extract(product.id) : decltype(purchaseResults)::node_type();
  const Finally waitOn([&] { purchaseResults.insert(std::move(waiting)); });
  if (!wasCredited) UseActionOf(product.id);
  Analytics::Instance->TrackPurchase(product.id, product.price, product.currency);
  Events::LogEvent_Recharge_Success_City(product);
  Events::LogAppEvent_Kochava_Purchase(product);
  Deliver(product.id, {.Status = PurchaseStatus::Success,
                       .Resources = NetworkRequests::AwardsOf(answer),
                       .AreResourcesGiven = wasCredited});
}

// Until then the store keeps the purchase open, and reports it again at the next start.
void BillingController::FinishOnceDelivered(StoreProduct& product) {
  // The captured pointer keeps the product alive until the server answers.
  const auto finish = [this, product = Ptr(product)](const JsonObject&) { Finish(*product); };
  NetworkController::Instance->SendRequest(
      NetworkRequests::Ask(NetworkRequetsSimple::SetClientVar, {{"name", NoteOf(product)}, {"value", true}},
                           {this, finish}),
      true, true);
}

void BillingController::Finish(StoreProduct& product) {
  // The store comes first: were the note cleared before, a stop in between would let the store
  // report the purchase again with no note that it was delivered.
  TheStore().Finish(product);
  CityServer().SetVar(NoteOf(product), {});
}

void BillingController::Deliver(const std::string& productId, PurchaseResult result) {
  // Has to be read before ProcesPurchaseResult removes the entry.
  result.IsRestoringPurchase = !purchaseResults.contains(productId);
  result.IsShowingDefaultSuccessWindow = CheckShowDefaultPurchaseSuccessWindow(productId);
  ProcesPurchaseResult(productId, result);
}

bool BillingController::ProcesPurchaseResult(const std::string& productId, const PurchaseResult& result) {
  const bool isBought = result.Status == PurchaseStatus::Success;
  if (isBought) buyingState.Send({productId, BuyState::Bought});
  buyingState.Send({productId, BuyState::None});
  // Raised while the entry is still registered, so a listener that calls GetPurchaseResult still
  // finds the product running.
  OnPurchaseResult.RaiseFenced(productId, result);  // one that fails keeps no goods from the others
  if (isBought) {
    ++PurchasesAtSessionCount;
    OnPurchaseCountChanged();
  }
  // Removed before the waiter is answered, so that its callback can begin the same purchase again
  // without being refused as already running.
  const auto waiting = purchaseResults.extract(productId);
  if (!waiting) return false;
  LogPayment(productId, PaymentStep::HandedOver);
  waiting.mapped()->OnResult(result);
  return true;
}

bool BillingController::CheckShowDefaultPurchaseSuccessWindow(std::string_view productId) {
  // std::erase returns how many entries it removed: an id listed once gives 1 and so false, and
  // the next call finds 0 and gives true.
  return std::erase(productIdsToNotShowDefaultSuccessWindow, productId) == 0;
}

// --- For the records

std::string BillingController::GetProductString(const StoreProduct& product, const JsonObject& extra) {
  const JsonObject described{{"receipt", product.receipt},
                             {"availableToPurchase", product.isAvailable},
                             {"definition.id", product.id},
                             {"definition.type", NameOf(product.type)},
                             {"definition.storeSpecificId", product.storeId},
                             {"transactionID", product.transactionId},
                             {"metadata.localizedDescription", product.description}};
  for (const auto& [key, value] : extra) described.Set(key, value);
  return described.ToJson();
}

std::string_view BillingController::CheckPurchaseType() const {
  static constexpr struct {
    int above;
    std::string_view type;
  } types[] = {{400, "b_fish"}, {200, "mb_fish"}, {50, "m_fish"}, {10, "sm_fish"}, {0, "s_fish"}};
  // Ordered from the highest bound down, and a bound itself does not count: a sum of 200 is not
  // above 200 but above 50 and gives m_fish, 201 gives mb_fish, and 0 ends as nonpayer.
  for (const auto& [above, type] : types) {
    if (PurchasesSum > above) return type;
  }
  return "nonpayer";
}

}  // namespace Ostrel
