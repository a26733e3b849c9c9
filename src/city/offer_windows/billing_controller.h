#pragma once

#include <map>
#include <optional>

#include "core/results/request_result.h"
#include "core/results/singletons.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/stream/stream.h"

namespace platform {
class StoreProduct;
enum class StoreFailure;
}  // namespace platform

namespace Ostrel {

class Resource;

ENUM(PurchaseStatus, BillingNotInitialized, PurchaseAlreadyInProgress, OtherError = 4, Success);
ENUM(BuyState, None, Buying, Bought);

struct PurchaseResult {
  PurchaseStatus Status = PurchaseStatus::BillingNotInitialized;
  std::optional<platform::StoreFailure> ErrorReason;  // of OtherError
  std::vector<platform::Ptr<Resource>> Resources;     // of Success
  bool IsRestoringPurchase = false;                   // nobody waited for it
  bool IsShowingDefaultSuccessWindow = true;
  bool AreResourcesGiven = false;  // this session began with them
};

struct BuyData {
  std::string ProductId;
  BuyState State = BuyState::None;
};

// Sells for real money, for both games. The city's server credits a purchase; who gives its awards is the
// caller's choice.
class BillingController final : public Vestra::Singleton<BillingController> {
 public:
  using Purchase = Vestra::RequestResult<PurchaseResult>;

  void Init();   // when the tables are there
  void Clear();  // when the running game ends; the store stays
  bool IsInitialized = false;
  // One value when the store has started, or its error; also for those who come later.
  platform::SignalStream InitializedObservable();
  platform::Event<> OnInitialized;

  platform::Ptr<Purchase> InitiatePurchase(std::string_view productId, int promoId,
                                           bool showDefaultSuccessWindow);
  // Empty when none runs; when the store has not started or lacks it.
  platform::Ptr<Purchase> GetPurchaseResult(std::string_view productId) const;
  platform::Ref<platform::StoreProduct> GetProduct(std::string_view purchasableId) const;

  platform::Stream<BuyData> BuyingState() const { return buyingState; }
  platform::Event<std::string> OnPurchaseStarted;
  platform::Event<std::string, PurchaseResult> OnPurchaseResult;
  platform::Event<> OnPurchaseCountChanged;

  int PurchasesCount = 0;
  int PurchasesSum = 0;             // in dollars
  int PurchasesAtSessionCount = 0;  // since the game began
  bool IsPayer() const { return PurchasesCount >= 1 || PurchasesAtSessionCount > 0; }
  std::string_view CheckPurchaseType() const;  // how big a fish the player is

  // The city can give awards from now on. What the store has reported is credited and delivered, one purchase
  // after the other, whenever both games can take its goods. Until then the store keeps it open.
  void StartCrediting();
  bool HasDeliveredAll() const { return hasStoreReported && crediting && pendingPurchases.empty(); }
  bool IsIdle() const { return HasDeliveredAll() && purchaseResults.empty(); }  // nor is he about to pay
  bool ProcesPurchaseResult(const std::string& productId,
                            const PurchaseResult& result);                 // whether one waited
  bool CheckShowDefaultPurchaseSuccessWindow(std::string_view productId);  // and forgets it
  static std::string GetProductString(const platform::StoreProduct& product,
                                      const platform::JsonObject& extra = {});

 private:
  class Listener;
  std::optional<PurchaseStatus> Refusal(std::string_view productId) const;
  void OnStoreStarted();
  void OnStoreFailed(std::string_view reason);
  void OnBought(platform::StoreProduct& product);
  void OnPurchaseFailed(platform::StoreProduct& product, platform::StoreFailure reason);
  platform::Task<> CreditPurchases();
  platform::Task<platform::JsonObject> Credit(platform::Ptr<platform::StoreProduct> product);
  void OnCredited(platform::StoreProduct& product, const platform::JsonObject& answer);
  void FinishOnceDelivered(platform::StoreProduct& product);
  void Finish(platform::StoreProduct& product);
  void Deliver(const std::string& productId, PurchaseResult result);

  platform::Ptr<Listener> listener;
  std::optional<std::string> initializationError;
  platform::Subject<platform::Nothing> initialized;
  platform::Subject<BuyData> buyingState;
  std::map<std::string, platform::Ptr<Purchase>, std::less<>> purchaseResults;
  std::vector<platform::Ptr<platform::StoreProduct>> pendingPurchases;  // bought, and not delivered yet
  std::vector<std::string> productIdsToNotShowDefaultSuccessWindow;
  platform::Ptr<platform::Job> crediting;
  bool hasStoreReported = false;  // what was paid for before this game began
};

}  // namespace Ostrel
