#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Text;
}

// Windows that sell one pack for real money.
namespace Ostrel {

class CornerSignView;
class NewbieOfferData;
class OfferBuyButton;
class OfferContents;

// Unless it is started at once, its promotion waits for the store to run.
class StoreOfferWindow : public PromotionWindow {
 public:
  static void Describe(platform::Description<StoreOfferWindow>);

 protected:
  StoreOfferWindow() = default;
  void Fill() override;

  platform::Ref<OfferContents> contents;
  platform::Ref<OfferBuyButton> buyButton;
  platform::Ref<CornerSignView> cornerSign;  // may be missing

 private:
  bool StartsPromotion() const override { return false; }
};

// Of every SingleOfferPromotion. The variants differ in their templates.
class SingleOfferWindow final : public StoreOfferWindow {
 public:
  static void Describe(platform::Description<SingleOfferWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/PropGiftsWindow/PropGiftstWindow",
                                    TARGETED_PATH =
                                        "Prefabs/UI/Windows/TargetedOfferWindow/TargetedOfferWindow";
  static void Open();          // for the bonus items that are on offer
  static void OpenTargeted();  // for what was picked for the player

 private:
  void Fill() override;
  bool StartsPromotion() const override;

  bool showsOnlyItems = false;
  platform::Ref<LocalizationComponent> TextSale;  // how often it can be bought; may be missing
};

class FirstPaymentWindow final : public StoreOfferWindow {
 public:
  static void Describe(platform::Description<FirstPaymentWindow>);

 private:
  void Fill() override;
};

// Leads to the starter packs in the bank.
class NewbieOfferWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<NewbieOfferWindow>);
  void OnGoButtonClick();

 private:
  void Fill() override {}
};

// One of those packs: what it sells, and what comes on top.
class NoviceSpecialStoreWindow final : public BaseWindow,
                                       public IWindowFromData<platform::Ptr<NewbieOfferData>> {
 public:
  static void Describe(platform::Description<NoviceSpecialStoreWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/NewbieOfferDesWindow/NewbieOfferDesWindow";

  using BaseWindow::Init;
  void Init(const platform::Ptr<NewbieOfferData>& offer) override;

 private:
  platform::Ref<LocalizationComponent> Title;
  platform::Ref<OfferContents> ItemList, ItemSendList;
  platform::Ref<OfferBuyButton> BuyButton;
  int GetNumber = 2;  // of the awards go into the first list
};

}  // namespace Ostrel
