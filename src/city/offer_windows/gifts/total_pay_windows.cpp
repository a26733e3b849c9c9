/*
 * Shows gifts that unlock as the player's total payments grow, and lets him claim those he has
 * reached. The window makes one item view per offer and hands it both the offer and the promotion;
 * from then on the view follows its offer's state, while the window follows the payment sum. A
 * claim goes from a view to the promotion, whose start event puts spinners on the views and the
 * shop button, and whose completion closes the window.
 */
#include "city/offer_windows/gifts/total_pay_windows.h"

#include <algorithm>
#include <cmath>

#include "city/config/configs_lib/enums.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"
#include "ui/screens/no_money_note.h"

namespace Ostrel {

using namespace platform;

namespace {

// The callback is tied to the window manager because the window that asked for this is itself
// among those being closed.
void LeaveForBank() {
  TheWindows().CloseAllWindows(
      {WindowManager::Instance, [] { BankWindow::OpenWindowOnTop(BankType::Cash); }});
}

// The first unreached offer in list order counts as the next one, so the offers are expected with
// rising targets. Rounding to whole cents hides float noise: a target of 9.99 with 4.98 paid gives
// 501 cents and shows 5.01, not a long fraction.
std::string WordsOnNextGift(const TotalPayGiftPromotion& gifts) {
  const auto next =
      std::ranges::find(gifts.Offers, TotalPayOfferState::notReached, &TotalPayOfferData::State);
  if (next == gifts.Offers.end()) return Localization::Loc("#TOTAL_PAY_ALL");
  const float cents = std::round(((*next)->Target - gifts.PaymentSum) * 100);
  return Localization::LocEx("#TOTAL_PAY_NEXT", Format("{}", cents / 100));
}

}  // namespace

// --- One gift

DESCRIBE(TotalPayGiftItemView) {
  BASE(Component);
  FIELDS(targetPriceText, contents, awardButton, unreached, taken, lastStageBg, reachObjs, targetPriceGreen,
         targetPricePurple, mainCountGreenOutline, mainCountPurpleOutline);
  OPERATIONS(GotoShop);
}

// Meant to run once for each copy, as it adds listeners.
void TotalPayGiftItemView::Init(TotalPayOfferData& offer, TotalPayGiftPromotion& promotion,
                                bool isLastStageEntity) {
  offer_ = offer;
  Object().SetActive(true);
  targetPriceText->SetText(Format("{}", offer.Target));
  contents->Show(*offer.ActionData);
  if (lastStageBg) lastStageBg->SetActive(isLastStageEntity);
  awardButton->OnClick().Add(this,
                             [this, promotion = Ref(promotion)] { promotion->GetTotalPaymentward(*offer_); });
  // A claim may already be running when the window opens. The start event below is the
  // promotion's, so every view gets a spinner, whichever gift was clicked.
  awardButton->ShowSpinner(promotion.GettingAward);
  promotion.OnStartGettingAward.Add(this, [this] { awardButton->ShowSpinner(true); });
  offer.OnStateChanged.Add(this, &TotalPayGiftItemView::InitProgress);
  // The event reports changes only, so the first state has to be drawn by hand.
  InitProgress();
}

void TotalPayGiftItemView::InitProgress() {
  // Reached covers both the gift waiting to be taken and the one already taken; the button shows
  // for the first of these, the taken mark for the second.
  const bool isReached = offer_->State() != TotalPayOfferState::notReached;
  unreached->SetActive(!isReached);
  SetShown(*awardButton, offer_->State() == TotalPayOfferState::watiToGet);
  taken->SetActive(offer_->State() == TotalPayOfferState::finished);
  for (const Ref<SceneObject>& mark : reachObjs) mark->SetActive(isReached);
  targetPriceText->SetColor(isReached ? targetPriceGreen : targetPricePurple);
  contents->SetCountOutlines(isReached ? mainCountGreenOutline : mainCountPurpleOutline);
}

void TotalPayGiftItemView::GotoShop() { LeaveForBank(); }

// --- The window

DESCRIBE(TotalPayGiftWindow) {
  BASE(PromotionWindow);
  FIELDS(PriceText, nextField, ProgressBar, stageAwardView, itemsLayout, ShopButton, HintPanel, MainEntityImg,
         entityHintButton, blueprintHintButton);
  OPERATIONS(ShopButtonOnClick, ShowHintPanel, OpenRulePopup, ShowBlueprintHint);
}

void TotalPayGiftWindow::Fill() {
  auto& gifts = promotion->As<TotalPayGiftPromotion>();
  // The best gift is found before the views are made, since each is told whether it is the one.
  // Without MainEntityImg this stays null, matches no offer, and no view gets the special
  // background.
  const Ptr<TotalPayOfferData> best = MainEntityImg ? SetMainEntityImg() : nullptr;
  for (const Ptr<TotalPayOfferData>& offer : gifts.Offers)
    Instantiate(*stageAwardView, &*itemsLayout).Init(*offer, gifts, offer == best);
  gifts.OnStartGettingAward.Add(this, [this] { ShopButton->ShowSpinner(true); });
  gifts.OnCompleteGettingAward.Add(this, [this] { Close(); });
  gifts.OnTotalPaySumChanged.Add(this, &TotalPayGiftWindow::OnTotalPaySumChanged);
  OnTotalPaySumChanged();
  Vestra::NoMoneyNote::ShowWith(*PriceText);
}

// Searches from the end, so with buildings in the second and third of four gifts, the third wins.
// A template that has the picture must have entityHintButton too, because it is set on both ways
// out.
Ptr<TotalPayOfferData> TotalPayGiftWindow::SetMainEntityImg() {
  const auto& offers = promotion->As<TotalPayGiftPromotion>().Offers;
  for (auto offer = offers.rbegin(); offer != offers.rend(); ++offer) {
    const auto buildings = Resource::GetEntitiesFrom((*offer)->ActionData->Awards.value_or(Resources()));
    if (buildings.empty()) continue;
    IconsManager::Instance->SetEntityThumbToImage(*MainEntityImg, buildings.front().EntityData->Id);
    entityHintButton->SetEntity(buildings.front().EntityData);
    return *offer;
  }
  entityHintButton->SetEntity(nullptr);
  return {};
}

// Also called once from Fill, so opening and later payments go through the same code.
void TotalPayGiftWindow::OnTotalPaySumChanged() {
  const auto& gifts = promotion->As<TotalPayGiftPromotion>();
  PriceText->SetText(Format("{}", gifts.PaymentSum));
  nextField->SetText(WordsOnNextGift(gifts));
  ProgressBar->SetNormalizedValue(gifts.Progress());
}

void TotalPayGiftWindow::ShopButtonOnClick() {
  // Unlike LeaveForBank, this closes just this window and leaves others open.
  BankWindow::OpenWindowOnTop(BankType::Cash);
  Analytics::Instance->ClickTotalPayGiftTrack();
  Close();
}

void TotalPayGiftWindow::ShowHintPanel() { HintPanel->SetActive(!HintPanel->IsSwitchedOn()); }

void TotalPayGiftWindow::OpenRulePopup() {
  WindowManager->OpenWindowOnTop(promotion->As<TotalPayGiftPromotion>().RulePopupPrefabPath());
}

void TotalPayGiftWindow::ShowBlueprintHint() {
  constexpr int blueprint = 100085;
  constexpr float pointerAt = 535;
  BlueprintTooltipPanel::CreateTooltip(
      *blueprintHintButton, *New<ItemResource>(blueprint, 1), pointerAt,
      {this, [] { TutorialLibraryHelper::OpenShopCategory(ShopPage::wonders); }});
}

DESCRIBE(TotalPayGiftRulePopup) {
  BASE(BaseWindow);
  OPERATIONS(GotoShop);
}

// Takes the gift window below the popup away too, so the bank does not open over it.
void TotalPayGiftRulePopup::GotoShop() { LeaveForBank(); }

}  // namespace Ostrel
