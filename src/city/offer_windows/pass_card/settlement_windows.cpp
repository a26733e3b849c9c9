/*
 * Runs the settlement of a pass card, where the extra card and further levels can still be bought
 * and the awards they free are collected. The main window lists the levels with untaken extra
 * awards; once a purchase makes awards available, it closes and asks the promotion for its window
 * again. The awards window collects them all and returns to the promotion if that is still
 * running. The windows for one more level and for the end open on top and share the same
 * promotion, so a level bought there reaches the main window through the inventory's event.
 */
#include "city/offer_windows/pass_card/settlement_windows.h"

#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/inventory.h"
#include "city/offer_windows/pass_card/pass_card_items.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/pass_card/settlement_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/graphics/text.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

// Casts at each use, so these windows must be opened with a settlement promotion.
QuestPassCardSettlementPromotion& Settlement(const Ptr<Promotion>& promotion) {
  return promotion->As<QuestPassCardSettlementPromotion>();
}

}  // namespace

// --- The main window

DESCRIBE(QuestPassCardSettlementWindow) {
  BASE(PromotionWindow);
  FIELDS(itemPrefab, itemsLayout, unlockLevelButton, extraPassCardBuyPanel, rules, buyButton, rulesText);
  OPERATIONS(UnlockNextLevel, FinishPassCardSettlement, FinishPromotion, bgClick);
}

void QuestPassCardSettlementWindow::Fill() {
  auto& settlement = Settlement(promotion);
  // Only the extra award decides about a row. At level 3 with the extra award of level 2 taken,
  // the rows are those of levels 1 and 3.
  for (int level = 1; level <= std::min(settlement.GetPassCardLevel(), settlement.LevelCount()); ++level) {
    if (!settlement.PassCardAwardHasGain(settlement.AwardOf(level, true).Id))
      Instantiate(*itemPrefab, itemsLayout.Get()).Init(settlement, level);
  }
  // No price means that no further level is on sale. The window behind this button takes the price
  // for granted, so the button must be hidden then.
  unlockLevelButton->SetActive(settlement.PriceOfNextLevel().has_value());
  extraPassCardBuyPanel->SetActive(settlement.IsExtraPassCardForSale());
  if (settlement.IsExtraPassCardForSale()) {
    // Subscribed before Sell, so that the window is locked from the first change on while a
    // purchase runs.
    buyButton->OnBuyingChanged.Add(this, &QuestPassCardSettlementWindow::SetLockState);
    buyButton->Sell(*settlement.ExtraPassCardOffer);
  }
  settlement.OnExtraPassCardPurchased.Add(this, [this] {
    extraPassCardBuyPanel->SetActive(false);
    SwitchToAwardsIfAny();
  });
  // The pass card's level is held as an inventory item, so a bought level shows up here as a
  // change of that item's count. Other items are ignored.
  TheInventory().OnItemCountChanged.Add(this, [this](int itemId) {
    if (itemId == Settlement(promotion).LevelData->Id) SwitchToAwardsIfAny();
  });
  if (!settlement.IsSettlementTutorialShown()) ShowRules();
}

void QuestPassCardSettlementWindow::SwitchToAwardsIfAny() {
  // One purchase can raise more than one event. The check for Closing keeps the second from asking
  // for the promotion's window again, and without available awards the window stays as it is.
  if (State() == WindowState::Closing || Settlement(promotion).GetAvailableAwards().empty()) return;
  Close();
  promotion->ShowWindow();
}

void QuestPassCardSettlementWindow::SetLockState(bool isLocked) {
  if (isLocked) return LockAll();
  UnlockAll();
}

void QuestPassCardSettlementWindow::ShowRules() {
  auto& settlement = Settlement(promotion);
  rules->SetActive(true);
  rulesText->SetText(Localization::LocEx(
      "#PASS_STATISTICS", JsonObject{{"count", settlement.GetPassCardLevel()},
                                     {"awardCount", settlement.GetPassCardGainAwards().size()}}));
  // Saved as soon as the rules are shown, without waiting for bgClick to hide them, so the next
  // Fill leaves them out.
  settlement.SaveSettlementTutorialShown();
}

void QuestPassCardSettlementWindow::bgClick() { rules->SetActive(false); }

void QuestPassCardSettlementWindow::UnlockNextLevel() {
  WindowManager->OpenWindowOnTop(Settlement(promotion).UnlockLevelWindowPrefabPath(), promotion);
}

void QuestPassCardSettlementWindow::FinishPassCardSettlement() {
  WindowManager->OpenWindowOnTop(Settlement(promotion).FinishPassCardSettlementPrefabPath(), promotion);
}

void QuestPassCardSettlementWindow::FinishPromotion() { Settlement(promotion).FinishPromotion(); }

// --- The awards

DESCRIBE(QuestPassCardSettlementAwardsWindow) {
  BASE(PromotionWindow);
  FIELDS(awardPrefab, layout, getAwardButton);
  OPERATIONS(GetAwards);
}

void QuestPassCardSettlementAwardsWindow::Fill() {
  // The free awards come before the extra ones: free A and B with extra C are laid out as A, B, C.
  for (const bool isExtra : {false, true}) {
    for (const auto& action : Settlement(promotion).GetAvailableAwardsByExtraState(isExtra)) {
      for (const Ptr<Resource>& award : action->Awards.value_or(Resources()))
        Instantiate(*awardPrefab, layout.Get()).InitAward(*award, isExtra, false);
    }
  }
}

void QuestPassCardSettlementAwardsWindow::GetAwards() {
  getAwardButton->ShowSpinner(true);
  Settlement(promotion).CollectAwards({this, [this] {
                                         // If the settlement is still running after the
                                         // collection, its window is asked for before this one
                                         // closes. With any other status this window just closes.
                                         if (promotion->Status() == PromotionStatus::started)
                                           promotion->ShowWindow();
                                         Close();
                                       }});
}

// --- One more level

DESCRIBE(PassCardSettlementUnlockAwardWindow) {
  BASE(PromotionWindow);
  FIELDS(itemPrefab, itemsLayout, oldPriceText, buyButton);
  OPERATIONS(TryExecuteBuyAction);
}

void PassCardSettlementUnlockAwardWindow::Fill() {
  auto& settlement = Settlement(promotion);
  // There must be a price, as value() throws without one; the main window hides its button in that
  // case.
  const auto price = settlement.PriceOfNextLevel().value();
  // Kept by value for the analytics below, because the pass may already have moved up when the
  // purchase is reported.
  const int nextLevel = settlement.GetPassCardLevel() + 1;
  Instantiate(*itemPrefab, itemsLayout.Get()).Init(settlement, nextLevel, false);
  if (settlement.HasExtraPassCard())
    Instantiate(*itemPrefab, itemsLayout.Get()).Init(settlement, nextLevel, true);

  // The cast to a reference throws if the offer is not paid through SuperbacksBuy, so buyAction is
  // never null after Fill.
  buyAction = dynamic_cast<SuperbacksBuy&>(*price.Offer->BuyAction);
  oldPriceText->SetText(std::to_string(price.OldPrice));
  // The old price appears only when it is higher: 100 beside a price of 80 is shown, 80 beside 80
  // is not.
  oldPriceText->Object().SetActive(price.OldPrice > buyAction->OfferValue);
  buyButton->SetLabel(std::to_string(buyAction->OfferValue));
  buyButton->SetEnabled(price.Offer->IsAvailable());
  buyAction->State().Subscribe(this,
                               [this](BuyState state) { buyButton->ShowSpinner(state == BuyState::Buying); });
  // First() ends the subscription after one purchase, so the level is tracked once and the window
  // closes once.
  buyAction->ObserveBought().First().Subscribe(this, [this, nextLevel] {
    Analytics::Instance->TrackUnlockPassCardLevel(promotion->Id, nextLevel);
    Close();
  });
}

// Who lacks the diamonds is shown the settlement's own sale of them, while that runs.
void PassCardSettlementUnlockAwardWindow::TryExecuteBuyAction() {
  const auto sale = ThePromotions().GetActivePromotion<PassCardCashSalePromotion>();
  // Holding exactly the price is enough. With 49 of 50 diamonds and no active sale, Execute still
  // runs and the buy action deals with the shortage.
  if (!sale || TheProfile().GetCurrencyCount(AwardType::cash) >= buyAction->OfferValue)
    return buyAction->Execute();
  // The sale is told the whole price, not the missing part: 50, even when 49 are held.
  sale->SetNotEnoughResource(New<Resource>(AwardType::cash, buyAction->OfferValue));
  sale->ShowWindowOnTop();
}

// --- The end

DESCRIBE(PassCardSettlementFinishWindow) {
  BASE(PromotionWindow);
  OPERATIONS(FinishPromotion);
}

void PassCardSettlementFinishWindow::FinishPromotion() {
  Settlement(promotion).FinishPromotion();
  Close();
}

}  // namespace Ostrel
