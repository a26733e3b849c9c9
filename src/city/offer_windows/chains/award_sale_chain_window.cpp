/*
 * Fills the window of a staged award chain, where the chain's CurrentStage decides what each view
 * offers. Views before it are marked as taken, the one at it can be bought or claimed, and the
 * later ones have disabled buttons. The chain's entry just after the last view is the gift, whose
 * button replaces the progress slider once CurrentStage equals the number of views. A purchase or
 * the end of a claim closes the window.
 */
#include "city/offer_windows/chains/award_sale_chain_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/promotions/kinds/award_sale_chain_promotion.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

Ptr<ActionData> ActionOfStage(const AwardSaleChainPromotion& chain, int index) {
  return TheDataBase().GetNonNullActionData(chain.Offers.at(index).Id);
}

void LetClaimStage(WaitingButton& button, AwardSaleChainPromotion& chain) {
  button.OnClick().Add(chain, &AwardSaleChainPromotion::GetStageAward);
  button.ShowSpinner(chain.GettingAward);
  chain.OnGettingAwardStatusChanged.Add(button, &WaitingButton::ShowSpinner);
}

}  // namespace

DESCRIBE(AwardSaleItemView) {
  BASE(Component);
  FIELDS(contents, buyButton, FreeButton, cornerSign, taken);
}

void AwardSaleItemView::Init(int index, AwardSaleChainPromotion& chain, BaseWindow& window) {
  const Ptr<ActionData> action = ActionOfStage(chain, index);
  // Plain indexing is enough here, since ActionOfStage has just passed the same index through
  // at().
  const Ptr<OfferData> offer = chain.Offers[index].Data;
  const bool isTaken = index < chain.CurrentStage(), isNext = index == chain.CurrentStage();
  const bool isForSale = offer && !isTaken;
  contents->Show(*action);
  taken->SetActive(isTaken);
  cornerSign->Show(isForSale ? offer->CornerSign : CornerSign());
  SetShown(*buyButton, isForSale);
  SetShown(*FreeButton, !isForSale);
  if (isForSale) {
    buyButton->Sell(*offer);
    buyButton->SetEnabled(isNext && offer->IsAvailable());
    buyButton->OnBought.Add(window, [window = Ref(window)] { window->Close(); });
    return;
  }
  // This part is reached by taken stages and by those without an offer. A price in store or in
  // resources makes it a bought stage, which can't be claimed for free.
  const bool wasPaid = !action->GooglePlayIAP.empty() || action->NeedResources;
  FreeButton->SetLabel(Localization::Loc(wasPaid ? HAVE_BUY_KEY : isNext ? FREE_KEY : TAKE_KEY));
  FreeButton->SetEnabled(isNext && !wasPaid);
  if (isNext && !wasPaid) LetClaimStage(*FreeButton, chain);
}

DESCRIBE(AwardSaleChainPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(stageAwardViews, giftView, progressSlider, AwardButton);
}

void AwardSaleChainPromotionWindow::Fill() {
  auto& chain = promotion->As<AwardSaleChainPromotion>();
  const auto stages = static_cast<int>(stageAwardViews.size());
  for (int index = 0; index < stages; ++index) stageAwardViews[index]->Init(index, chain, *this);
  // With 5 views the gift is Offers.at(5), so the chain needs at least one entry more than there
  // are views.
  giftView->Show(*ActionOfStage(chain, stages));

  const bool isGiftDue = chain.CurrentStage() == stages;
  progressSlider->SetNormalizedValue(static_cast<float>(chain.CurrentStage()) / static_cast<float>(stages));
  SetShown(*progressSlider, !isGiftDue);
  SetShown(*AwardButton, isGiftDue);
  if (isGiftDue) LetClaimStage(*AwardButton, chain);
  // The status also reports the start of a claim, so only false, its end, may close the window.
  chain.OnGettingAwardStatusChanged.Add(this, [this](bool isGetting) {
    if (!isGetting) Close();
  });
}

}  // namespace Ostrel
