#include "city/promotions/hud/promotion_button.h"

#include "city/config/languages/localization_component.h"
#include "city/promotions/kinds/discount_promotions.h"
#include "city/promotions/kinds/store_offer_promotions.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/pass_card/pass_card_tracks.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PromotionButton) {
  BASE(Component);
  FIELDS(Field, timerElement, readyToTake);
}

void PromotionButton::Init(Ostrel::Promotion& promotion, Ostrel::PromotionStatusHelper::Align align) {
  Promotion = promotion;
  PromotionStatusHelper = Ostrel::PromotionStatusHelper::Create(*this, align);
  InitInternal(promotion);
}

void PromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  if (Field && !promotion.IconKey.empty()) {
    Field->Object().SetActive(true);
    Field->SetAsLangKey(promotion.IconKey);
  }
  promotion.OnStatusChanged.Add(this, &PromotionButton::UpdateTimer);
  promotion.IsTimeOutObservable().Subscribe(this, &PromotionButton::UpdateTimer);
  Object().FindBelow<Button>(Inactive::Include)->OnClick.Add(this, &PromotionButton::OnClick);
}

void PromotionButton::UpdateTimer() {
  if (!readyToTake) return;
  // An award that waits for the player when the time is over needs no clock at 0.
  const auto timer = Promotion->IsTimeOut() ? nullptr : Promotion->Timer();
  readyToTake->SetActive(static_cast<bool>(timer));
  if (timer) timerElement->SetTimer(*timer);
}

void PromotionButton::OnClick() {
  if (Promotion->GettingAward) return;
  PromotionStatusHelper->Clicked();
  Promotion->ShowWindow();
}

DESCRIBE(PromotionButtonTimer) { BASE(BaseTimer); }

std::string PromotionButtonTimer::FormatString(TimeSpan timeLeft) const {
  return TimeFormatter::RunningTimeToString(timeLeft, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT);
}

// --- The kinds

DESCRIBE(FirstPaymentPromotionButton) {
  BASE(PromotionButton);
  FIELDS(discount);
}

void FirstPaymentPromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  PromotionButton::InitInternal(promotion);
  discount->Set({std::string(CornerSign::CORNER_SIGN_TXT), promotion.As<FirstPaymentPromotion>().Discount});
}

DESCRIBE(ExpansionSalePromotionButton) { BASE(PromotionButton); }

void ExpansionSalePromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  PromotionButton::InitInternal(promotion);
  Field->Set({std::string(CornerSign::CORNER_SIGN_TXT), promotion.As<ExpansionSalePromotion>().Percent()});
}

DESCRIBE(LotteryStampsPromotionButton) { BASE(PromotionButton); }

void LotteryStampsPromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  PromotionButton::InitInternal(promotion);
  OnEnable();
}

void LotteryStampsPromotionButton::OnEnable() {
  if (Promotion && Promotion->As<LotteryStampsPromotion>().IsFree()) PromotionStatusHelper->ShowMark();
}

DESCRIBE(QuestPasscardPromotionButton) {
  BASE(PromotionButton);
  FIELDS(commonPassCardIcon, extraPassCardIcon);
}

void QuestPasscardPromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  PromotionButton::InitInternal(promotion);
  promotion.As<PassCardTracks>().OnExtraPassCardPurchased.Add(this,
                                                              &QuestPasscardPromotionButton::RefreshIcon);
  RefreshIcon();
}

void QuestPasscardPromotionButton::RefreshIcon() {
  const bool hasExtra = Promotion->As<PassCardTracks>().HasExtraPassCard();
  commonPassCardIcon->SetActive(!hasExtra);
  extraPassCardIcon->SetActive(hasExtra);
}

DESCRIBE(TotalPayGiftPromotionButton) {
  BASE(PromotionButton);
  FIELDS(_notifier);
}

void TotalPayGiftPromotionButton::InitInternal(Ostrel::Promotion& promotion) {
  PromotionButton::InitInternal(promotion);
  for (const auto& gift : promotion.As<TotalPayGiftPromotion>().Offers)
    gift->OnStateChanged.Add(this, &TotalPayGiftPromotionButton::RefreshNotifier);
  RefreshNotifier();
}

void TotalPayGiftPromotionButton::RefreshNotifier() {
  _notifier->SetActive(Promotion->As<TotalPayGiftPromotion>().HasAwardGet());
}

}  // namespace Ostrel
