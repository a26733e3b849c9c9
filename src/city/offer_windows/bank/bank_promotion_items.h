/*
 * Declares the bank tiles whose content comes from a promotion and not from the regular packs.
 * Three of them share a base: it takes the promotion and the window in Init, leaves the drawing to
 * a pure virtual Fill, and lets each subclass supply its own Buy and CanBuy. The starter pack tile
 * derives from the plain bank tile instead, since it needs one particular pack besides the
 * promotion that sells it.
 */
#pragma once

#include "city/offer_windows/bank/bank_items.h"

// The tiles that promotions bring into the bank.
namespace Ostrel {

class CashMonthCardPromotion;
class CornerSignView;
class DailyCashSalePromotion;
class NewbieOfferData;
class NewbieOfferPromotion;
class OfferData;
class Promotion;
class PropGiftsElement;
class QuestPassCardPromotion;

std::string GetLimitText(int buyLimit);  // "Only once"

// A row of its own, which follows the status of its promotion.
class BankPromotionItem : public BaseBankItem {
 public:
  static void Describe(platform::Description<BankPromotionItem>);

  // BankWindow::Fill calls this for a row with a promotion, after a dynamic_cast of the cell to
  // this type. The bank prefab of such a promotion must therefore carry a subclass of this one as
  // its cell.
  void Init(Promotion& seller, BankWindow& window);

 protected:
  virtual void Fill(BankWindow& window) = 0;
  void ShowOffer(BankWindow& window, const OfferData& offer, int buyLimit);

  platform::Ptr<Promotion> promotion;

 private:
  platform::Ref<platform::Text> limitText;
  platform::Ref<CornerSignView> discountSign;
};

class BankDailyCashItem final : public BankPromotionItem {
 public:
  static void Describe(platform::Description<BankDailyCashItem>);

  void Buy() override;

 private:
  void Fill(BankWindow& window) override;
  // Answers from the flag alone, without asking the promotion. The flag starts as false, so the
  // tile can't be bought until something has set it.
  bool CanBuy() const override { return canBuy; }

  platform::Ref<platform::SceneObject> dailyCashElementsLayout;
  platform::Ref<PropGiftsElement> dailyCashElementPrefab;
  platform::Ptr<OfferData> _offerData;
  bool canBuy = false;
};

class BankCashMonthCardItem final : public BankPromotionItem {
 public:
  static void Describe(platform::Description<BankCashMonthCardItem>);

  void Buy() override;

 private:
  void Fill(BankWindow& window) override;
  bool CanBuy() const override;

  platform::Ref<platform::Text> offerCashText, dailyCashText, dailyCashDayText, totalCashText;
};

class BankPassCardItem final : public BankPromotionItem {
 public:
  static void Describe(platform::Description<BankPassCardItem>);

  void Buy() override;

 private:
  void Fill(BankWindow& window) override;
  bool CanBuy() const override;
};

// One of the starter packs.
class BankNoviceSpecialItem final : public BaseBankItem {
 public:
  static void Describe(platform::Description<BankNoviceSpecialItem>);
  static constexpr std::string_view DESCRIPTION_PATH =
      "Prefabs/UI/Windows/NewbieOfferDesWindow/NewbieOfferDesWindow";

  // Called once for each pack by BankWindow::InitNewbieOffers, on a tile it has just instantiated.
  void Init(NewbieOfferPromotion& seller, NewbieOfferData& proData, BankWindow& window);
  void Buy() override;
  void ShowNoviceSpecialWindow();

 private:
  bool CanBuy() const override;
  void RefreshButtonState() override;

  platform::Ref<platform::Text> Description, LimitText;
  platform::Ref<platform::Button> DesButton;
  platform::Ref<platform::SceneObject> imagePlaceHolder;
  platform::Ptr<NewbieOfferPromotion> promotion;
  platform::Ptr<NewbieOfferData> Data;
};

}  // namespace Ostrel
