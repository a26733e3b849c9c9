#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

// Sales of a few packs of diamonds, side by side.
namespace Ostrel {

class ActionData;
class OfferBuyButton;

class CashPackItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CashPackItem>);
  struct Pack {
    platform::Ptr<ActionData> Award;
    int BaseValue = 0, Bonus = 0;
    std::string Icon, NameKey = {};
    bool IsPurchased = false;
  };

  void Init(const Pack& shown, int promotionId, ShowAwardType showType);
  bool IsBeingBought() const;
  void SetOtherIsBeingBought(bool isSo);

 private:
  platform::Ref<OfferBuyButton> button;
  platform::Ref<platform::Text> packNameText, basePackValueText, finalPackValueText, discountText;
  platform::Ref<platform::Image> packIcon;
  std::vector<platform::Ref<platform::SceneObject>> fades, Purchaseds;
  Pack pack;
};

// The sale's time begins when the store can sell. Any purchase closes the window.
class CashPacksWindow : public PromotionWindow {
 public:
  static void Describe(platform::Description<CashPacksWindow>);

 protected:
  void Sell(const std::vector<CashPackItem::Pack>& packs, ShowAwardType showType);

 private:
  bool StartsPromotion() const override { return false; }
  void Refresh() override;
  void OnBillingInitialized();
  void RefreshTiles();

  std::vector<platform::Ref<CashPackItem>> items;  // those without a pack are hidden
};

class CashSaleWindow final : public CashPacksWindow {
 public:
  static void Describe(platform::Description<CashSaleWindow>);

 private:
  void Fill() override;
};

class PassCardCashSaleWindow final : public CashPacksWindow {
 public:
  static void Describe(platform::Description<PassCardCashSaleWindow>);

 private:
  void Fill() override;

  platform::Ref<platform::Text> notEnoughDescText;
};

}  // namespace Ostrel
