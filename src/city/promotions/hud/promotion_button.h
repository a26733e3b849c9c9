#pragma once

#include "city/promotions/hud/promotion_status_helper.h"
#include "city/windows/widgets/timer_behaviour.h"

namespace Ostrel {

class LocalizationComponent;

// A promotion's disc in the HUD's column: it opens the promotion's window.
class PromotionButton : public platform::Component {
 public:
  static void Describe(platform::Description<PromotionButton>);

  void Init(Ostrel::Promotion& promotion, Ostrel::PromotionStatusHelper::Align align);
  void OnClick();

  platform::Ptr<Ostrel::Promotion> Promotion;
  platform::Ref<Ostrel::PromotionStatusHelper> PromotionStatusHelper;

 protected:
  virtual void InitInternal(Ostrel::Promotion& promotion);

  platform::Ref<LocalizationComponent> Field;  // its label; may be missing

 private:
  void UpdateTimer();

  platform::Ref<BaseTimer> timerElement;
  platform::Ref<platform::SceneObject> readyToTake;  // around the countdown; may be missing
};

class PromotionButtonTimer final : public BaseTimer {
 public:
  static void Describe(platform::Description<PromotionButtonTimer>);
  std::string FormatString(platform::TimeSpan timeLeft) const override;
};

class FirstPaymentPromotionButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<FirstPaymentPromotionButton>);

 private:
  void InitInternal(Ostrel::Promotion& promotion) override;
  platform::Ref<LocalizationComponent> discount;
};

class ExpansionSalePromotionButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<ExpansionSalePromotionButton>);

 private:
  void InitInternal(Ostrel::Promotion& promotion) override;
};

// Its mark shows while there is a free draw.
class LotteryStampsPromotionButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<LotteryStampsPromotionButton>);

 private:
  void InitInternal(Ostrel::Promotion& promotion) override;
  void OnEnable() override;
};

// Of a season, or of its settlement. It turns golden with the extra card.
class QuestPasscardPromotionButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<QuestPasscardPromotionButton>);

 private:
  void InitInternal(Ostrel::Promotion& promotion) override;
  void RefreshIcon();

  platform::Ref<platform::SceneObject> commonPassCardIcon, extraPassCardIcon;
};

class TotalPayGiftPromotionButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<TotalPayGiftPromotionButton>);

 private:
  void InitInternal(Ostrel::Promotion& promotion) override;
  void RefreshNotifier();
  platform::Ref<platform::SceneObject> _notifier;  // a gift waits
};

}  // namespace Ostrel
