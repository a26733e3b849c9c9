#pragma once

#include "city/economy/client_vars.h"
#include "city/offer_windows/bank/bank_shop.h"
#include "city/promotions/bank_sales/month_card_days.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"
#include "core/codecs/json_util.h"

// Promotions whose offers stand in the bank.
namespace Ostrel {

// A product of the store that can be bought so many times. Only its id and its count are stored.
struct CountedOffer {
  static void Describe(platform::Description<CountedOffer>);

  int Id = 0, BuyCount = 0;
  int BuyLimit = 0;
  platform::Ptr<OfferData> Data;

  bool IsSoldOut() const { return BuyCount >= BuyLimit; }
};

// Larger packs in place of some of the bank's own. While it runs, every way into the bank leads to its
// window.
class BankCashSalePromotion final : public Promotion {
 public:
  explicit BankCashSalePromotion(const PromotionSource& source);

  const std::string DescKey, hudBadgeLocKey;
  const Ostrel::BankShop& BankShop() const { return bankShop; }
  std::vector<CountedOffer> AvailableOffers() const;

  // The bubble at the HUD's diamonds, until the player has looked into the bank.
  bool IsHintDue() const;
  void SetHintViewed();
  std::string HintPrefabPath() const { return ContentPath("HudTooltip"); }

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix + "Banner"); }
  std::string MainWindowPrefabPath() const { return MainWindowPath(PrefabsPrefix); }
  void FillBundles(BundleSet& bundleSet) const override;

  struct State {
    static void Describe(platform::Description<State>);
    std::vector<CountedOffer> Offers;
  };

 private:
  void SetState(PromotionStatus status, bool initial) override;
  void OnOfferBought(CountedOffer& offer);
  bool IsSoldOut() const;

  const int BuyLimit;  // of all offers together
  const platform::Ptr<CustomTrigger> finishTrigger;
  Storable<State, ClientVars> state;
  std::map<int, BankSpecialOffer> looks_;
  Ostrel::BankShop bankShop;
};

// One offer a day, in turn from a list for those who have paid before and another for those who have not.
class DailyCashSalePromotion final : public Promotion {
 public:
  explicit DailyCashSalePromotion(const PromotionSource& source);
  using DailyOfferData = CountedOffer;

  DailyOfferData getAvailableDailyOfferData() const;                       // without Data when there is none
  static std::vector<platform::Ptr<DailyCashSalePromotion>> WithOffers();  // of the active ones
  static bool IsPayer();

  bool HasClick() const { return state.Value.HasClick; }  // today
  void SetClick();

  std::string ButtonPrefabPath() const override { return SideButtonPath("DailyCashSale"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("DailyCashSale"); }
  void ShowWindow() override;
  void FillBundles(BundleSet& bundleSet) const override;

  struct State {
    static void Describe(platform::Description<State>);
    std::vector<CountedOffer> NonPayerOffers, PayerOffers;
    int CurrentIdx = -1;
    std::int64_t LastestTimestamp = 0;
    bool PayerType = false, HasClick = false;

    const std::vector<CountedOffer>& Offers() const { return PayerType ? PayerOffers : NonPayerOffers; }
  };

 private:
  void SetState(PromotionStatus status, bool initial) override;
  bool CheckTimestamp();  // these two tell whether the state has changed
  bool CheckPayerType();
  void OnPurchaseCountChanged();
  platform::Task<> ShowWindowInCity();

  const std::string BankItemPrefabName;
  Storable<State, ClientVars> state;
};

ENUM(MonthCardState, empty, inactive, idle, claimable);

// A card from the store that pays once a day. A day on which the player does not come is lost.
class CashMonthCardPromotion final : public Promotion {
 public:
  explicit CashMonthCardPromotion(const PromotionSource& source);

  const platform::Ptr<OfferData> BuyOffer;
  const platform::Ptr<ActionData> Award;  // of one day
  const int ClaimCountMax;
  int DailyCash() const;

  MonthCardState CashMonthCardState() const { return cardState; }
  platform::Event<> OnMonthCardStateChanged, OnMonthCardStateChangedDebug;  // the second at each look
  int CurrentCount() const;                                                 // the day of the card, from 1
  bool TodayIsClaimed() const { return IsClaimed(CurrentCount()); }
  int ClaimedCount() const { return static_cast<int>(state.Value.claimProgress.size()); }
  int MissCount() const;
  void GetDailyAward();

  std::string ButtonPrefabPath() const override { return SideButtonPath("CashMonthCard"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("CashMonthCard"); }
  std::string BankItemPrefabPath() const;
  void FillBundles(BundleSet& bundleSet) const override;

  struct State {
    static void Describe(platform::Description<State>);
    std::int64_t startTime = 0;  // the last second before its first day; 0: never bought
    std::vector<int> claimProgress;
  };

 private:
  void SetState(PromotionStatus status, bool initial) override;
  MonthCardDays Days() const;
  bool IsClaimed(int day) const;
  void OnBought();
  void OnDailyAwardGot(int day);
  void RefreshState();
  void StopTimer();

  const int refreshInterval;
  Storable<State, ClientVars> state;
  MonthCardState cardState = MonthCardState::empty;
  platform::Ptr<ITimer> intervalTimer;
};

}  // namespace Ostrel
