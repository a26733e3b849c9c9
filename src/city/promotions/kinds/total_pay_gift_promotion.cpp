#include "city/promotions/kinds/total_pay_gift_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/offer_windows/billing_controller.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "core/time/time_manager.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/city/analytics.h"
#include "ui/screens/attention.h"

namespace Ostrel {

using namespace platform;

namespace {

void ReportEarnings(const ActionData& gift) {
  using namespace Vestra::AnalyticsController;
  for (const Ptr<Resource>& award : gift.Awards.value_or(Ostrel::Resources())) {
    if (award->Type == AwardType::cash)
      LogEvent_Currency_JewelEarned(award->Count(), false, JewelEarnedBy::TotalPayGift);
    if (award->Type == AwardType::money)
      LogEvent_Currency_CoinEarned(award->Count(), CoinEarnedBy::TotalPayGift, false);
  }
}

}  // namespace

TotalPayGiftPromotion::TotalPayGiftPromotion(const PromotionSource& source)
    : Promotion(PromotionType::total_pay_gift, source.WithoutAwards()),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)) {
  ReadEachOffer(source.Parameters()["awards"].AsArray(), [&](const JsonObject& description) {
    const auto gift =
        New<TotalPayOfferData>(TheDataBase().GetNonNullActionData(description["actionId"].ToInt()),
                               static_cast<float>(description.GetNumber("target", 0)));
    if (IsFinish(*gift)) gift->SetState(TotalPayOfferState::finished);
    Offers.push_back(gift);
  });
}

void TotalPayGiftPromotion::SetState(PromotionStatus state, bool initial) {
  if (!initial) BillingController::Instance->OnPurchaseResult.Add(this, &TotalPayGiftPromotion::OnPurchase);
  if (state != PromotionStatus::started) return;
  if (initial) StartTime = Vestra::TheTime().ClientTimeToServerTimestampSec(DateTime::Now());
  AskForSum();
  if (!WindowShowed) ShowFirstGift().OwnedBy(this);
  FinishIfAllClaimed();
}

// Who pays takes part, also when he has not looked at the gifts yet.
void TotalPayGiftPromotion::OnPurchase(const std::string&, const PurchaseResult& result) {
  if (result.Status != PurchaseStatus::Success) return;
  if (Status() == PromotionStatus::showed) return Start();
  if (Status() == PromotionStatus::started) AskForSum();
}

Task<> TotalPayGiftPromotion::ShowFirstGift() {
  co_await Until([this] { return HasAwardGet(); });
  co_await Vestra::Attention::Turn();
  if (IsActive() && !WindowShowed) ShowWindow();
}

// --- The sum

void TotalPayGiftPromotion::AskForSum() {
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::GetPaymentSumByTimeRequest(
      PromotionStartTime(), {this, &TotalPayGiftPromotion::SetPaymentSum}));
}

void TotalPayGiftPromotion::SetPaymentSum(float sum) {
  using enum TotalPayOfferState;
  PaymentSum = sum;
  for (int position = 0; const Ptr<TotalPayOfferData>& gift : Offers) {
    ++position;
    if (gift->State() == finished) continue;
    const bool isReached = gift->Target <= sum;
    if (isReached && gift->State() == notReached)
      Vestra::AnalyticsController::LogEvent_AccumulateRecharge(position);
    gift->SetState(isReached ? watiToGet : notReached);
    if (isReached) CanGetTotalPayAward();
  }
  OnTotalPaySumChanged();
}

float TotalPayGiftPromotion::ProgressOf(float sum, const std::vector<float>& targets) {
  const auto next = std::ranges::upper_bound(targets, sum);
  if (next == targets.end()) return 1;
  const float passed = next == targets.begin() ? 0 : next[-1];
  const float withinStretch = (sum - passed) / (*next - passed);
  return (static_cast<float>(next - targets.begin()) + withinStretch) / static_cast<float>(targets.size());
}

float TotalPayGiftPromotion::Progress() const {
  std::vector<float> targets;
  for (const auto& gift : Offers) targets.push_back(gift->Target);
  return ProgressOf(PaymentSum, targets);
}

// --- The gifts

bool TotalPayGiftPromotion::HasAwardGet() const {
  return std::ranges::any_of(Offers,
                             [](const auto& gift) { return gift->State() == TotalPayOfferState::watiToGet; });
}

void TotalPayGiftPromotion::GetTotalPaymentward(const TotalPayOfferData& offerData) {
  GetAwardWithoutStage(offerData.ActionData->Id, {this, &TotalPayGiftPromotion::OnGiftClaimed});
}

void TotalPayGiftPromotion::OnGiftClaimed(int awardId) {
  Analytics::Instance->ClickTakeTotalPayItem(awardId);
  const auto gift = std::ranges::find(Offers, awardId, [](const auto& one) { return one->ActionData->Id; });
  (*gift)->SetState(TotalPayOfferState::finished);
  ReportEarnings(*(*gift)->ActionData);
  FinishIfAllClaimed();
}

Task<> TotalPayGiftPromotion::ClaimDue() {
  if (!StartTime) co_return;  // he has neither paid nor looked at it
  AskForSum();
  co_await NextOf(ValuesOf(OnTotalPaySumChanged, *this));
  co_await Until([this] { return !GettingAward; });
  std::vector<int> gifts;
  for (const Ptr<TotalPayOfferData>& gift : Offers) {
    if (gift->State() != TotalPayOfferState::watiToGet) continue;
    gifts.push_back(gift->ActionData->Id);
    gift->SetState(TotalPayOfferState::finished);
  }
  ClaimDueAwards(gifts);
}

bool TotalPayGiftPromotion::IsFinish(const TotalPayOfferData& gift) const {
  return IsAwardClaimed(gift.ActionData->Id);
}

void TotalPayGiftPromotion::FinishIfAllClaimed() {
  if (std::ranges::all_of(Offers, [&](const auto& gift) { return IsFinish(*gift); }))
    finishTrigger->Trigger();
}

std::string TotalPayGiftPromotion::RulePopupPrefabPath() const {
  return PromotionUiPathsResolver::GetWindowsDirPath(Type, PrefabsPrefix) + PrefabsPrefix + "RulePopup";
}

void TotalPayGiftPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const auto& gift : Offers) bundleSet.FillByResources(gift->ActionData->Awards.value_or(Resources()));
}

}  // namespace Ostrel
