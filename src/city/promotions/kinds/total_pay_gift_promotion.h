#pragma once

#include "city/promotions/promotion.h"

namespace Ostrel {

class ActionData;
struct PurchaseResult;

ENUM(TotalPayOfferState, notReached, watiToGet, finished);

class TotalPayOfferData final : public platform::Counted {
 public:
  TotalPayOfferData(platform::Ptr<Ostrel::ActionData> action, float target)
      : ActionData(std::move(action)), Target(target) {}

  const platform::Ptr<Ostrel::ActionData> ActionData;
  const float Target;  // in dollars

  TotalPayOfferState State() const { return state; }
  void SetState(TotalPayOfferState next) {
    if (std::exchange(state, next) != next) OnStateChanged();
  }
  platform::Event<> OnStateChanged;

 private:
  TotalPayOfferState state = TotalPayOfferState::notReached;
};

// Gifts for what the player spends in the store while it runs.
class TotalPayGiftPromotion final : public Promotion {
 public:
  explicit TotalPayGiftPromotion(const PromotionSource& source);

  std::vector<platform::Ptr<TotalPayOfferData>> Offers;  // the lowest target first
  bool HasAwardGet() const;
  platform::Event<> CanGetTotalPayAward;
  void GetTotalPaymentward(const TotalPayOfferData& offerData);

  float PaymentSum = 0;
  platform::Event<> OnTotalPaySumChanged;
  // How full a bar is on which each gift has a stretch of the same length.
  static float ProgressOf(float sum, const std::vector<float>& targets);
  float Progress() const;
  void DebugUpdateTotalPaymentState(float count) { SetPaymentSum(PaymentSum + count); }

  std::int64_t PromotionStartTime() const { return StartTime.value_or(0); }  // in the server's seconds
  void UpdateStartTime(std::int64_t timestamp) { StartTime = timestamp; }

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }
  std::string RulePopupPrefabPath() const;
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void SetState(PromotionStatus state, bool initial) override;
  platform::Task<> ClaimDue() override;
  bool CountsPayments() const override { return true; }
  void OnPurchase(const std::string& productId, const PurchaseResult& result);
  platform::Task<> ShowFirstGift();
  void AskForSum();
  void SetPaymentSum(float sum);
  void OnGiftClaimed(int awardId);
  bool IsFinish(const TotalPayOfferData& gift) const;
  void FinishIfAllClaimed();

  std::optional<std::int64_t> StartTime;
  const platform::Ptr<CustomTrigger> finishTrigger;
};

}  // namespace Ostrel
