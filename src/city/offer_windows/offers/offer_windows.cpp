/*
 * Fills the windows that sell packs for real money, and those that lead to the starter packs.
 * Store offers share a Fill that leaves starting the promotion to the billing controller's
 * initialization; each derived window calls it first and then adds its contents and price. Buying
 * is handed to the buy button, either with a method of the promotion to call or with a purchase
 * object.
 */
#include "city/offer_windows/offers/offer_windows.h"

#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/award_controller.h"
#include "city/promotions/kinds/store_offer_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(StoreOfferWindow) {
  BASE(PromotionWindow);
  FIELDS(contents, buyButton, cornerSign);
}

void StoreOfferWindow::Fill() {
  BillingController::Instance->InitializedObservable().Subscribe(
      this, [this] { promotion->StartIfShown(); }, nullptr, [] {});
}

DESCRIBE(SingleOfferWindow) {
  BASE(StoreOfferWindow);
  FIELDS(showsOnlyItems, TextSale);
}

static Ptr<Promotion> ActiveOffer(PromotionType type) {
  return ThePromotions().Find([type](const Promotion& one) { return one.Type == type && one.IsActive(); });
}

void SingleOfferWindow::Open() {
  // Without an active offer of this type nothing is queued.
  if (const auto offer = ActiveOffer(PromotionType::item_bonus_offer)) Queue(PREFAB_PATH, offer);
}

void SingleOfferWindow::OpenTargeted() {
  if (const auto offer = ActiveOffer(PromotionType::targeted_promotion)) Queue(TARGETED_PATH, offer);
}

// Turns the base's refusal around for these two types, which are started at once; other types
// still wait for the store.
bool SingleOfferWindow::StartsPromotion() const {
  return promotion->Type == PromotionType::item_bonus_offer ||
         promotion->Type == PromotionType::targeted_promotion;
}

void SingleOfferWindow::Fill() {
  StoreOfferWindow::Fill();
  auto& offer = promotion->As<SingleOfferPromotion>();
  const ActionData& pack = *offer.OfferActionData;
  // The template chooses between the offered items alone and all awards of the pack; a pack
  // without awards shows an empty list.
  contents->Show(showsOnlyItems ? offer.OfferedResources : pack.Awards.value_or(Resources()));
  if (cornerSign) cornerSign->Show(offer.CornerSign);
  // The limit is part of the key: a limit of 3 looks up #OFFER_LIMIT_3, so each limit in use needs
  // its own text.
  if (TextSale) TextSale->SetAsLangKey(Format("#OFFER_LIMIT_{}", pack.LimitTotal));
  buyButton->Sell(pack.GooglePlayIAP, pack.OldPrice(), {&offer, &SingleOfferPromotion::Purchase});
  buyButton->OnBought.Add(this, [this] { Close(); });
}

DESCRIBE(FirstPaymentWindow) { BASE(StoreOfferWindow); }

void FirstPaymentWindow::Fill() {
  StoreOfferWindow::Fill();
  const auto& offer = promotion->As<FirstPaymentPromotion>();
  const ActionData& pack = *offer.ActionData;
  contents->Show(pack);
  cornerSign->Show(CornerSign::Discount(offer.Discount));
  buyButton->Sell(*New<InAppBuy>(offer.Id, pack.GooglePlayIAP, pack.OldPrice(), ShowAwardType::drop));
}

// --- Starter packs

DESCRIBE(NewbieOfferWindow) {
  BASE(PromotionWindow);
  OPERATIONS(OnGoButtonClick);
}

void NewbieOfferWindow::OnGoButtonClick() {
  Close();
  BankWindow::OpenWindowOnTop(BankType::Special);
}

DESCRIBE(NoviceSpecialStoreWindow) {
  BASE(BaseWindow);
  FIELDS(Title, ItemList, ItemSendList, BuyButton, GetNumber);
}

void NoviceSpecialStoreWindow::Init(const Ptr<NewbieOfferData>& offer) {
  Title->SetAsLangKey(offer->TitleLocKey);
  const Resources& awards = offer->Awards;
  // Splits the awards after the first GetNumber. Five awards with GetNumber 2 give lists of two
  // and three. With a single award the minimum keeps the iterator from running past the end, and
  // the second list is empty and gets hidden.
  const auto firstOnTop = awards.begin() + std::min<std::ptrdiff_t>(GetNumber, std::ssize(awards));
  ItemList->Show(Resources(awards.begin(), firstOnTop));
  ItemSendList->Show(Resources(firstOnTop, awards.end()));
  SetShown(*ItemSendList, firstOnTop != awards.end());
  BuyButton->Sell(*offer);
  BuyButton->OnBought.Add(this, [this] { Close(); });
}

}  // namespace Ostrel
