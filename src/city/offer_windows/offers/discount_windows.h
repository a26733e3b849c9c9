/*
 * Declares windows that announce a discount, and one that shows nothing but its template. The
 * discount windows share a base that holds the label: their Fill passes a text key to ShowPercent,
 * and OnClickShow decides where the button leads.
 */
#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace Ostrel {

// Tells of a discount, and leads to where it counts.
class DiscountPromotionWindow : public PromotionWindow {
 public:
  static void Describe(platform::Description<DiscountPromotionWindow>);
  // Pure, so that each new kind of discount has to name its own destination.
  virtual void OnClickShow() = 0;

 protected:
  void ShowPercent(std::string_view key);

 private:
  platform::Ref<LocalizationComponent> discountText;
};

class ExpansionSalePromotionWindow final : public DiscountPromotionWindow {
 public:
  static void Describe(platform::Description<ExpansionSalePromotionWindow>);
  void OnClickShow() override;

 private:
  void Fill() override { ShowPercent("#DISCOUNT_MINUS_TXT"); }
};

class QuestDiscountPromotionWindow final : public DiscountPromotionWindow {
 public:
  static void Describe(platform::Description<QuestDiscountPromotionWindow>);
  void OnClickShow() override;

 private:
  void Fill() override { ShowPercent("#QUEST_DISCOUNT_DESC_TXT"); }
};

// For a template that only has something to say.
class DummyPromotionWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<DummyPromotionWindow>);
  static constexpr std::string_view PREFAB_PREFIX = "Prefabs/UI/Windows/Promotions/DummyPromotionWindow";

  using BaseWindow::Init;
  // The interface demands this overload, but nothing is read from the promotion. Without the
  // using-declaration above it would hide the Init functions of BaseWindow.
  void Init(const platform::Ptr<Promotion>&) override {}
};

}  // namespace Ostrel
