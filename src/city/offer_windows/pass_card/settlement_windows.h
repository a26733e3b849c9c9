/*
 * Declares the windows in which a pass card is settled: the list of what can still be won, the
 * collecting of awards, the sale of one more level and the final confirmation. All of them expect
 * a settlement promotion, fill themselves from it when they open, and leave the lasting state to
 * it.
 */
#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Text;
}

// The windows of a pass card's settlement. The main one and that of the awards take turns.
namespace Ostrel {

class OfferBuyButton;
class PassCardAwardItem;
class PassCardItem;
class PassCardPairItem;
class SuperbacksBuy;
class WaitingButton;

// The levels whose extra awards are still to be had.
class QuestPassCardSettlementWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<QuestPassCardSettlementWindow>);

  void UnlockNextLevel();
  void FinishPassCardSettlement();  // asks first
  // Ends the promotion at once, without the question that FinishPassCardSettlement puts first.
  void FinishPromotion();
  void bgClick();

 private:
  void Fill() override;
  // Follows the buy button: locked while a purchase runs, unlocked when it stops.
  void SetLockState(bool isLocked);
  void ShowRules();
  // Called after a purchase of the extra card or a level.
  void SwitchToAwardsIfAny();

  platform::Ref<PassCardPairItem> itemPrefab;
  platform::Ref<platform::SceneObject> itemsLayout, unlockLevelButton, extraPassCardBuyPanel, rules;
  platform::Ref<OfferBuyButton> buyButton;
  platform::Ref<platform::Text> rulesText;
};

class QuestPassCardSettlementAwardsWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<QuestPassCardSettlementAwardsWindow>);

  void GetAwards();

 private:
  void Fill() override;

  platform::Ref<PassCardAwardItem> awardPrefab;
  platform::Ref<platform::SceneObject> layout;
  platform::Ref<WaitingButton> getAwardButton;
};

// Sells the next level for diamonds.
class PassCardSettlementUnlockAwardWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<PassCardSettlementUnlockAwardWindow>);

  void TryExecuteBuyAction();

 private:
  void Fill() override;

  platform::Ref<PassCardItem> itemPrefab;
  platform::Ref<platform::SceneObject> itemsLayout;
  platform::Ref<platform::Text> oldPriceText;
  platform::Ref<WaitingButton> buyButton;
  // Set in Fill and kept, since the click on the button needs both its price and its Execute.
  platform::Ptr<SuperbacksBuy> buyAction;
};

// The question itself; agreeing ends the promotion and then closes the window.
class PassCardSettlementFinishWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<PassCardSettlementFinishWindow>);

  void FinishPromotion();

 private:
  void Fill() override {}
};

}  // namespace Ostrel
