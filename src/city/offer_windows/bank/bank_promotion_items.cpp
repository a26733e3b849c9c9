/*
 * Fills the bank tiles that sell the offers of promotions: the offer of the day, the month card,
 * the extra pass card and the starter packs. For the first three, BankPromotionItem::Init binds
 * the tile to its promotion and calls the Fill of the subclass, which shows the offer through
 * ShowOffer. Later changes of the promotion's status refresh the buttons. Purchases go through the
 * bank window, and the award callbacks are bound to the profile so that they do not need the tile.
 */
#include "city/offer_windows/bank/bank_promotion_items.h"

#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

std::string GetLimitText(int buyLimit) {
  // A limit of one has its own wording; any other, such as 3, uses the second key. Both get the
  // number as an argument.
  return Localization::LocEx(buyLimit == 1 ? "#OFFER_LIMIT_ONE" : "#OFFER_LIMIT_ONE_1", buyLimit);
}

DESCRIBE(BankPromotionItem) {
  BASE(BaseBankItem);
  FIELDS(limitText, discountSign);
}

void BankPromotionItem::Init(Promotion& seller, BankWindow& window) {
  // A tile can be filled again for another promotion. Without this the old one would go on
  // refreshing it.
  if (promotion) promotion->OnStatusChanged.Remove(this, &BankPromotionItem::RefreshButtonState);
  promotion = seller;
  promotion->OnStatusChanged.Add(this, &BankPromotionItem::RefreshButtonState);
  Fill(window);
}

void BankPromotionItem::ShowOffer(BankWindow& window, const OfferData& offer, int buyLimit) {
  // This already refreshes the buttons through CanBuy, so Fill has to set what CanBuy reads before
  // it calls ShowOffer.
  BaseBankItem::Init(window, offer.TitleLocKey, offer.ActionData->IAP());
  limitText->SetText(GetLimitText(buyLimit));
  discountSign->Show(offer.CornerSign);
}

// --- The offer of the day

DESCRIBE(BankDailyCashItem) {
  BASE(BankPromotionItem);
  FIELDS(dailyCashElementsLayout, dailyCashElementPrefab);
}

// Its offer may have gone since the bank has opened.
void BankDailyCashItem::Fill(BankWindow& window) {
  const auto today = promotion->As<DailyCashSalePromotion>().getAvailableDailyOfferData();
  // An offer that is sold out is still shown but cannot be bought. With no offer the tile keeps
  // its former contents and only the buttons are refreshed.
  canBuy = today.Data && !today.IsSoldOut();
  if (!today.Data) return RefreshButtonState();
  _offerData = today.Data;
  ShowOffer(window, *_offerData, today.BuyLimit);
  ShowImage(_offerData->ImagePrefabName);
  while (dailyCashElementsLayout->ChildCount() > 0) dailyCashElementsLayout->Child(0).DestroyNow();
  dailyCashElementPrefab->AddAll(_offerData->Awards, *dailyCashElementsLayout);
}

void BankDailyCashItem::Buy() {
  if (!canBuy) return;
  // The purchase does not start with the press on the tile: the window opened below calls this
  // back, and only then is the bank asked to buy. The promotion's id is copied for the award,
  // which may come when the tile is gone.
  const auto buy = [this] {
    const auto give = [id = promotion->Id](const Resources& bought) {
      PropDailySaleWindow::GiveBought(bought, id);
    };
    bankWindow->Buy(*this, {ProfileController::Instance, give});
  };
  TheWindows().OpenWindowOnTop(PropDailySaleWindow::Data(_offerData, {this, buy}));
}

// --- The month card

DESCRIBE(BankCashMonthCardItem) {
  BASE(BankPromotionItem);
  FIELDS(offerCashText, dailyCashText, dailyCashDayText, totalCashText);
}

void BankCashMonthCardItem::Fill(BankWindow& window) {
  const auto& card = promotion->As<CashMonthCardPromotion>();
  ShowOffer(window, *card.BuyOffer, 1);
  const int atOnce = card.BuyOffer->Awards.at(0)->Count();
  offerCashText->SetText(std::to_string(atOnce));
  dailyCashText->SetText(std::to_string(card.DailyCash()));
  dailyCashDayText->SetText(Localization::LocEx("#DAYS", card.ClaimCountMax));
  // What comes at once plus the sum of the daily claims: 300 at once and 50 a day for 30 claims
  // make 300 + 50 * 30 = 1800.
  totalCashText->SetText(std::to_string(atOnce + card.DailyCash() * card.ClaimCountMax));
}

bool BankCashMonthCardItem::CanBuy() const {
  const auto& card = promotion->As<CashMonthCardPromotion>();
  // The offer being available is not enough: the promotion must have started, and a card that is
  // not inactive blocks another purchase.
  return card.Status() == PromotionStatus::started && card.BuyOffer->IsAvailable() &&
         card.CashMonthCardState() == MonthCardState::inactive;
}

void BankCashMonthCardItem::Buy() {
  if (!CanBuy()) return;
  // Holds the card itself, since the award window needs it after the purchase, when the tile may
  // no longer exist.
  const auto thank = [card = Ptr(promotion->As<CashMonthCardPromotion>())](const Resources& bought) {
    TheWindows().OpenWindowOnTop(CashMonthCardAwardWindow::Data(false, bought, *card));
  };
  bankWindow->Buy(*this, {ProfileController::Instance, thank});
}

// --- The extra pass card

DESCRIBE(BankPassCardItem) { BASE(BankPromotionItem); }

void BankPassCardItem::Fill(BankWindow& window) {
  const OfferData& offer = *promotion->As<QuestPassCardPromotion>().ExtraPassCardOffer;
  ShowOffer(window, offer, 1);
  // If the first award is not an item, or there is none, the title set by ShowOffer stays.
  // Otherwise the item's name and icon replace it, which is why this comes after ShowOffer.
  const auto* item = offer.Awards.empty() ? nullptr : dynamic_cast<ItemResource*>(offer.Awards[0].Get());
  if (!item) return;
  Title->SetText(Localization::Loc(Localization::GetItem(item->ItemId)));
  IconsManager::Instance->SetResourceToIcon(*BankImage, *item);
}

bool BankPassCardItem::CanBuy() const {
  return promotion->IsActive() && promotion->As<QuestPassCardPromotion>().IsExtraPassCardForSale();
}

void BankPassCardItem::Buy() {
  if (!CanBuy()) return;
  promotion->StartIfShown();  // a season that he never began is not settled
  const auto give = [](const Resources& bought) {
    AwardController::GiveAwards(bought, ShowAwardType::window);
  };
  bankWindow->Buy(*this, {ProfileController::Instance, give});
}

// --- A starter pack

DESCRIBE(BankNoviceSpecialItem) {
  BASE(BaseBankItem);
  FIELDS(Description, LimitText, DesButton, imagePlaceHolder);
  OPERATIONS(ShowNoviceSpecialWindow);
}

void BankNoviceSpecialItem::Init(NewbieOfferPromotion& seller, NewbieOfferData& proData, BankWindow& window) {
  // Promotion and data are set before the base Init, because its refresh calls CanBuy, which reads
  // both.
  promotion = seller;
  Data = proData;
  BaseBankItem::Init(window, Data->TitleLocKey, Data->ActionData->IAP());
  Description->SetText(Localization::Loc(Data->DescriptionLocKey));
  LimitText->SetText(Localization::LocEx("#MOBILE_RESTRICTED_BUILDING", Data->ActionData->LimitPerDay));
  while (imagePlaceHolder->ChildCount() > 0) imagePlaceHolder->Child(0).DestroyNow();
  // The picture is a prefab whose path depends on the type of the promotion as well as on the name
  // in the offer. The placeholder is emptied first so that pictures do not pile up.
  ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance,
      PromotionUiPathsResolver::GetContentResourcePath(seller.Type, Data->ImagePrefabName),
      imagePlaceHolder.Get());
  seller.OnStatusChanged.Add(this, &BankNoviceSpecialItem::RefreshButtonState);
  // Also when it is bought in the window of its description.
  Data->BuyAction->ObserveBought().Subscribe(this, [this] { bankWindow->Close(); });
}

bool BankNoviceSpecialItem::CanBuy() const { return promotion->IsActive() && Data->IsAvailable(); }

void BankNoviceSpecialItem::RefreshButtonState() {
  BaseBankItem::RefreshButtonState();
  // The description window can sell the pack too, so its button is locked together with the buy
  // button, for example while a purchase is running.
  DesButton->SetInteractable(IsUsable());
}

// Hands over the promotion's id instead of an award callback, so giving the award is not arranged
// here as it is in the other tiles.
void BankNoviceSpecialItem::Buy() { bankWindow->BuyNewBieItem(*this, promotion->Id); }

void BankNoviceSpecialItem::ShowNoviceSpecialWindow() {
  TheWindows().OpenWindowOnTop(DESCRIPTION_PATH, Data);
  Analytics::Instance->TrackShowNovicePromotion(promotion->Id, Data->ActionData->Id);
}

}  // namespace Ostrel
