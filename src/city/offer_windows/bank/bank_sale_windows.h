#pragma once

#include "city/feature_windows/rewards/reward_window.h"
#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

// What the bank's promotions show outside the bank.
namespace Ostrel {

class BankCashSalePromotion;
class CashMonthCardPromotion;
class CornerSignView;
class EntityData;
class OfferBuyButton;
class OfferData;
class PropGiftsElement;

// --- The sale in the bank

class BankCashSaleBannerWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<BankCashSaleBannerWindow>);

  void OnGotoClick();

 private:
  void Fill() override;
  bool ClosesOnFailure() const override { return false; }  // the bank is still there

  platform::Ref<LocalizationComponent> badge, desc;  // each may be missing
};

// A bubble at the HUD's diamonds that leads into the bank. It stays until the player has been there.
class BankCashSaleHudTooltip final : public platform::Component {
 public:
  static void Describe(platform::Description<BankCashSaleHudTooltip>);

  static void ShowIfDue(platform::SceneObject& cashIcon);
  void OpenBank();

 private:
  void Init(BankCashSalePromotion& sale);

  platform::Ref<LocalizationComponent> text;
};

// --- The offer of the day

struct PropDailySaleData : DefaultWindowInitializer {
  // Without an action the window buys it itself.
  explicit PropDailySaleData(platform::Ptr<OfferData> offer, Vestra::Callback<> action = {});

  platform::Ptr<OfferData> Offer;
  Vestra::Callback<> Action;
};

class PropDailySaleWindow final : public BaseWindow, public IWindowFromData<PropDailySaleData> {
 public:
  static void Describe(platform::Description<PropDailySaleWindow>);
  using Data = PropDailySaleData;

  static void AddWindowToQueue(platform::Ptr<OfferData> offer);
  static void GiveBought(const Resources& bought, int promotionId);  // when all windows have closed

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  void ShowBuilding(const EntityData& building);
  void Buy();

  platform::Ref<platform::Text> title, discountText;
  platform::Ref<platform::SceneObject> dailyCashElementsLayout;
  platform::Ref<PropGiftsElement> giftElement;
  platform::Ref<OfferBuyButton> buyButton;
  // Of the template with a building.
  platform::Ref<platform::Image> buildingIcon;
  platform::Ref<platform::Text> buildingName, productionTime;
  platform::Ref<platform::SceneObject> content;
  platform::Ptr<OfferData> _offerData;
};

// The offer of the day, beside a window that says what the player lacks. It hides while there is none.
class NotEnoughDailyCash final : public platform::Component {
 public:
  static void Describe(platform::Description<NotEnoughDailyCash>);

  void Init(BaseWindow& window);

 private:
  platform::Ref<OfferBuyButton> BuyButton;
  platform::Ref<platform::SceneObject> noBuyButton, dailyCashElementsLayout;
  platform::Ref<PropGiftsElement> dailyCashElementPrefab;
  platform::Ref<platform::Text> limitText;
  platform::Ref<CornerSignView> discountSign;
  platform::Ref<platform::Image> bankImage;  // may be missing
};

// --- The month card

struct CashMonthCardAwardData : RewardWindowData {
  CashMonthCardAwardData(bool isDailyAward, Ostrel::Resources resources, CashMonthCardPromotion& promo);

  bool IsDailyAward;  // else the card has just been bought
  platform::Ptr<CashMonthCardPromotion> Promo;
};

class CashMonthCardAwardWindow final : public RewardWindow, public IWindowFromData<CashMonthCardAwardData> {
 public:
  static void Describe(platform::Description<CashMonthCardAwardWindow>);
  using Data = CashMonthCardAwardData;

  using RewardWindow::Init;
  void Init(const Data& given) override;

 private:
  platform::Ref<platform::SceneObject> purchaseAwardTextLayout, dailyAwardTextLayout;
  platform::Ref<platform::Text> purchaseAwardDescText, claimedCountText, missedCountText, leftCountText;
};

// On the HUD while the award of the day waits.
class CashMonthCardButton final : public platform::Component {
 public:
  static void Describe(platform::Description<CashMonthCardButton>);

  void InitActions();
  void GetAward();

 private:
  void FindPromotion();
  void Refresh();

  platform::Ref<platform::Button> button;
  platform::Ref<platform::SceneObject> spinner;
  platform::Ref<CashMonthCardPromotion> cashMonthCardPromotion;
};

}  // namespace Ostrel
