/*
 * Shows the level pack on sale and closes the surrounding window once it is bought. The view can
 * sit in any BaseWindow; it passes the state of the purchase on through OnBuyingChanged, which the
 * sale window uses to lock its close button.
 */
#include "city/offer_windows/offers/level_pack_views.h"

#include "city/config/languages/localization_component.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/promotions/kinds/level_pack_sale_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LevelPackSaleItemView) {
  BASE(Component);
  FIELDS(windowTitle, timer, contents, cornerSign, buyButton);
}

void LevelPackSaleItemView::Init(LevelPackSalePromotion& sale, BaseWindow& parentWindow) {
  // Comes before the query, so that a sale that starts by being shown can already have its offer.
  sale.StartIfShown();
  const Ptr<OfferData> offer = sale.ActiveOfferData();
  Object().SetActive(static_cast<bool>(offer));
  if (!offer) return;
  if (windowTitle) windowTitle->SetAsLangKey(sale.HeaderKey);
  if (timer && sale.Timer()) timer->SetTimer(*sale.Timer());
  contents->Show(offer->Awards);
  cornerSign->Show(offer->CornerSign);
  // The handlers are added before Sell, so that nothing it reports is missed.
  buyButton->OnBuyingChanged.Add(this, [this](bool isBuying) { OnBuyingChanged(isBuying); });
  buyButton->OnBought.Add(parentWindow, [window = Ref(parentWindow)] { window->Close(); });
  buyButton->Sell(*offer);
  sale.OnStatusChanged.Add(this, [this, sale = Ref(sale)] { Object().SetActive(sale->IsActive()); });
}

DESCRIBE(LevelPackSaleWindow) {
  BASE(PromotionWindow);
  FIELDS(pack, closeButton);
}

void LevelPackSaleWindow::Open() {
  if (const auto sale = ThePromotions().GetActivePromotion<LevelPackSalePromotion>())
    Queue(sale->WindowPrefabPath(), sale);
}

void LevelPackSaleWindow::Fill() {
  // Subscribed before Init for the same reason: Init already sets up the purchase.
  pack->OnBuyingChanged.Add(this, [this](bool isBuying) { closeButton->SetInteractable(!isBuying); });
  pack->Init(promotion->As<LevelPackSalePromotion>(), *this);
}

}  // namespace Ostrel
