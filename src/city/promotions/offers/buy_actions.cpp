#include "city/promotions/offers/buy_actions.h"

#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/currency_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion.h"
#include "city/promotions/promotions_controller.h"
#include "savedata/tables/shop/data_shop.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

SignalStream IBuyAction::ObserveBought() const {
  return state.Changes().Filter([](BuyState now) { return now == BuyState::Bought; }).Signal();
}

void IBuyAction::Execute() {
  if (state.Get() == BuyState::None) Buy().OwnedBy(ProfileController::Instance);
}

InAppBuy::InAppBuy(int promoId, std::string inAppProductId, std::string originalInAppProductId,
                   ShowAwardType showAwardType)
    : PromoId(promoId),
      InAppProductId(std::move(inAppProductId)),
      OriginalInAppProductId(std::move(originalInAppProductId)),
      showAwardType(showAwardType) {
  if (BillingController::Instance->GetPurchaseResult(InAppProductId)) state.Set(BuyState::Buying);
  BillingController::Instance->BuyingState().Subscribe(this, [this](const BuyData& purchase) {
    if (purchase.ProductId == InAppProductId) state.Set(purchase.State);
  });
}

Task<> InAppBuy::Buy() {
  const bool isThankedByStore = showAwardType == ShowAwardType::window;
  const auto purchase =
      BillingController::Instance->InitiatePurchase(InAppProductId, PromoId, isThankedByStore);
  if (!isThankedByStore) {
    const PurchaseResult result = co_await *purchase;
    if (result.Status != PurchaseStatus::Success) co_return;
    AwardController::GiveAwards(result.Resources, showAwardType);
  }
  Vestra::AnalyticsController::LogEvent_PURCHASE_OFFER(std::string_view(std::to_string(PromoId)));
}

Task<> SuperbacksBuy::Buy() {
  const auto seller = ThePromotions().GetPromotion(promotionId);
  if (!seller) co_return;  // it has just ended, and its window is closing
  state.Set(BuyState::Buying);
  const Resources price{New<Resource>(AwardType::cash, OfferValue)};
  const PayData whileItRuns{.CancelObservable = seller->Ends()};
  if (co_await *TheCurrencies().TryToUseResources(price, whileItRuns) != PayResult::Success) {
    state.Set(BuyState::None);
    co_return;
  }
  TheProfile().ActionsEventsController->Use(awardActionId);
  const auto request = NetworkRequests::Assistance::GetAwardRequest(
      awardActionId, ignorePromotionId ? std::nullopt : std::optional(promotionId), false);
  NetworkController::Instance->ObserveRequest(request).Subscribe(
      ProfileController::Instance, [action = Ptr(*this)](const Resources& awards) {
        action->state.Set(BuyState::Bought);
        action->state.Set(BuyState::None);
        AwardController::GiveAwards(awards, action->showAwardType);
      });
  Analytics::Instance->TrackSuperBacksBuy(promotionId, awardActionId);
}

Ptr<IBuyAction> MakeBuyAction(const Promotion& seller, const ActionData& action, bool showOldPrice,
                              std::optional<int> oldCashPrice) {
  return MakeBuyAction(seller.Id, seller.ShowAwardType, action, showOldPrice, oldCashPrice);
}

Ptr<IBuyAction> MakeBuyAction(int promotionId, ShowAwardType showType, const ActionData& action,
                              bool showOldPrice, std::optional<int> oldCashPrice) {
  if (!action.GooglePlayIAP.empty()) {
    return New<InAppBuy>(promotionId, action.GooglePlayIAP, showOldPrice ? action.OldPrice() : "", showType);
  }
  const Resources price = action.NeedResources.value_or(Resources());
  if (price.size() != 1 || price.front()->Type != AwardType::cash) {
    Raise("must specify IAP in actionData or needResources must have 1 element with type 'cash', actionId {}",
          action.Id);
  }
  return New<SuperbacksBuy>(oldCashPrice, price.front()->Count(), action.Id, promotionId, showType);
}

}  // namespace Ostrel
