/*
 * Turns the state of the bank sale, the daily offer and the month card into windows, a bubble on
 * the HUD and a button on the HUD. The windows read their promotion or offer once, when they are
 * initialized, while the bubble and the button also listen to events and hide or vanish when their
 * promotion changes. Purchases go through the billing controller, and their handlers are tied to
 * the profile controller, so that awards don't depend on a window that may close in the meantime.
 */
#include "city/offer_windows/bank/bank_sale_windows.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/offer_windows/bank/bank_promotion_items.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/object/places.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/purchase_events.h"

namespace Ostrel {

using namespace platform;

namespace {

// Looks only at the first entity in the award. The result is null if the award holds no entity or
// the first one has no building data, so callers can use it both as the test and as the building.
Ptr<EntityData> BuildingOf(const Ptr<Resource>& award) {
  const auto entities = Resource::GetEntitiesFrom({award});
  return !entities.empty() && entities[0].EntityData->BuildingData ? entities[0].EntityData : nullptr;
}

std::string WithValue(std::string_view key, std::string_view value) {
  return platform::Fill(Localization::Loc(key, "main", "singular", false), value);
}

}  // namespace

// --- The sale in the bank

DESCRIBE(BankCashSaleBannerWindow) {
  BASE(PromotionWindow);
  FIELDS(badge, desc);
  OPERATIONS(OnGotoClick);
}

void BankCashSaleBannerWindow::Fill() {
  if (badge) badge->SetAsLangKey(promotion->HeaderKey);
  if (desc) desc->SetAsLangKey(promotion->As<BankCashSalePromotion>().DescKey);
}

void BankCashSaleBannerWindow::OnGotoClick() {
  // The banner goes first, so that it isn't left under the bank. While the bank isn't open to the
  // player yet, the next call shows a toast in place of a window.
  Close();
  BankWindow::OpenWindowOnTop(BankType::Cash);
}

DESCRIBE(BankCashSaleHudTooltip) {
  BASE(Component);
  FIELDS(text);
  OPERATIONS(OpenBank);
}

// Can be called repeatedly: each condition that speaks against the bubble ends the call early, and
// nothing is loaded before all of them have passed.
void BankCashSaleHudTooltip::ShowIfDue(SceneObject& cashIcon) {
  const auto sale = ThePromotions().GetActivePromotion<BankCashSalePromotion>();
  if (!sale || !sale->IsHintDue() || BankWindow::Opened) return;
  if (!TheTutorials().IsFirstStartTutorialFinished()) return;
  // Inactive children count too. Otherwise a bubble that is merely hidden would be overlooked and
  // a second one put beside it.
  if (cashIcon.FindBelow<BankCashSaleHudTooltip>(Inactive::Include)) return;
  Instantiate(*Template::Load(sale->HintPrefabPath()), &cashIcon).Find<BankCashSaleHudTooltip>()->Init(*sale);
}

void BankCashSaleHudTooltip::Init(BankCashSalePromotion& shown) {
  text->SetAsLangKey(shown.hudBadgeLocKey);
  // Two events remove the bubble: the end of the sale, and the opening of the bank. Only the
  // second marks the hint as viewed.
  shown.OnStatusChanged.Add(this, [this, sale = Ref(shown)] {
    if (sale->HasEnded()) Object().Destroy();
  });
  TheWindows().OnWindowOpeningStart.Add(this, [this, sale = Ref(shown)](BaseWindow& window) {
    // Tests the type and not the path, because the bank's prefab path can differ with the sale. It
    // also works however the player got to the bank, not just through this bubble.
    if (!dynamic_cast<BankWindow*>(&window)) return;
    sale->SetHintViewed();
    Object().Destroy();
  });
}

// Needs no clean-up of its own: once the bank begins to open, the listener from Init marks the
// hint and destroys the bubble.
void BankCashSaleHudTooltip::OpenBank() { BankWindow::OpenWindowOnTop(BankType::Cash); }

// --- The offer of the day

PropDailySaleData::PropDailySaleData(Ptr<OfferData> offer, Vestra::Callback<> action)
    : DefaultWindowInitializer(
          std::ranges::any_of(offer->Awards, [](const auto& one) { return !!BuildingOf(one); })
              ? "Prefabs/UI/Windows/Promotions/PropDailySaleBuildingWindow"
              : "Prefabs/UI/Windows/Promotions/PropDailySaleWindow"),
      Offer(std::move(offer)),
      Action(std::move(action)) {}

DESCRIBE(PropDailySaleWindow) {
  BASE(BaseWindow);
  FIELDS(title, discountText, dailyCashElementsLayout, giftElement, buyButton, buildingIcon, buildingName,
         productionTime, content);
}

void PropDailySaleWindow::AddWindowToQueue(Ptr<OfferData> offer) {
  TheWindows().AddWindowToQueue(Data(std::move(offer)));
}

void PropDailySaleWindow::Init(const Data& data) {
  // Kept for later, as Buy reads the offer again when the button is pressed.
  _offerData = data.Offer;
  title->SetText(Localization::Loc(_offerData->TitleLocKey));
  const auto sign = _offerData->GetDiscountText();
  // Without a discount the text is emptied, so that whatever the prefab holds there doesn't show.
  discountText->SetText(sign ? WithValue("#PREFERENTIAL", *sign) : "");
  bool hasBuilding = false;
  for (const Ptr<Resource>& award : _offerData->Awards) {
    const auto building = BuildingOf(award);
    // Only the first building gets the large display; further ones are listed like ordinary gifts.
    // With the awards coins, building A, building B, the coins go to the list, A to ShowBuilding
    // and B to the list. The exchange must stay behind the &&, or the coins would already use up
    // the flag.
    if (building && !std::exchange(hasBuilding, true)) {
      ShowBuilding(*building);
    } else {
      giftElement->AddAll({award}, *dailyCashElementsLayout);
    }
  }
  const Vestra::Callback<> buy(this, &PropDailySaleWindow::Buy);
  // An action from the caller replaces the window's own purchase entirely, so that caller must
  // then also see to the awards.
  buyButton->Sell(_offerData->ActionData->IAP(), "", data.Action ? data.Action : buy);
}

void PropDailySaleWindow::ShowBuilding(const EntityData& building) {
  IconsManager::Instance->SetEntityThumbToImage(*buildingIcon, building.Id);
  buildingName->SetText(Localization::GetEntityName(building.Id));
  const EntityYield yield = EntityYield::OfFirstProduction(building);
  // A building without a production time shows just its picture and name; the rates are skipped
  // along with the time.
  if (!yield.Time) return;
  productionTime->SetText(WithValue("#INCOME_STATEMENT", TimeFormatter::StaticTimeToString(*yield.Time)));
  for (const ResourceRate& outcome : yield.Rates) {
    NeedResourceElement::Create(*Resource::Create(outcome.ResourceType, outcome.Rate.Max), *content,
                                ResourceElementType::dailyOffer);
  }
}

void PropDailySaleWindow::Buy() {
  // The cast to a reference throws if the offer is bought in another way than by an in-app
  // purchase, so this path is for such offers only.
  const auto& action = dynamic_cast<const InAppBuy&>(*_offerData->BuyAction);
  // The handler captures the id and not the window, because GiveBought closes all windows, this
  // one included, and the purchase may finish after the player has closed it.
  BillingController::Instance->InitiatePurchase(action.InAppProductId, 0, false)
      ->AddCompleted(ProfileController::Instance, [id = action.PromoId](const PurchaseResult& result) {
        if (result.Status != PurchaseStatus::Success) return;
        GiveBought(result.Resources, id);
        BankWindow::ReportEarned(result.Resources);
      });
}

void PropDailySaleWindow::GiveBought(const Resources& bought, int promotionId) {
  // Takes a copy of the resources, since the callback may run after the caller's reference has
  // gone.
  const auto give = [bought] { AwardController::GiveAwards(bought, ShowAwardType::window); };
  TheWindows().CloseAllWindows({ProfileController::Instance, give});
  // The temporary string lives until the end of the full expression, so the view into it holds for
  // the whole call.
  Vestra::AnalyticsController::LogEvent_PURCHASE_OFFER(std::string_view(std::to_string(promotionId)));
}

DESCRIBE(NotEnoughDailyCash) {
  BASE(Component);
  FIELDS(BuyButton, noBuyButton, dailyCashElementsLayout, dailyCashElementPrefab, limitText, discountSign,
         bankImage);
}

// Shows the first sale that has offers and ignores the others. With none, the whole object is
// switched off before any offer is read.
void NotEnoughDailyCash::Init(BaseWindow& window) {
  const auto sales = DailyCashSalePromotion::WithOffers();
  Object().SetActive(!sales.empty());
  if (sales.empty()) return;
  const auto today = sales.front()->getAvailableDailyOfferData();
  // Exactly one of the two buttons is on, depending on whether the offer is sold out.
  noBuyButton->SetActive(today.IsSoldOut());
  BuyButton->Object().SetActive(!today.IsSoldOut());
  limitText->SetText(GetLimitText(today.BuyLimit));
  dailyCashElementPrefab->AddAll(today.Data->Awards, *dailyCashElementsLayout);
  discountSign->Show(today.Data->CornerSign);
  if (bankImage) {
    IconsManager::SetWaitAssetToImage(*bankImage,
                                      Format("{}{}", BaseBankItem::IMAGE_PATH, today.Data->ImagePrefabName));
  }

  // The window is held as a Ref and tested before use, because it may be gone when the purchase
  // completes. The awards are given first and don't depend on it.
  const auto give = [window = Ref(window)](const PurchaseResult& result) {
    if (result.Status != PurchaseStatus::Success) return;
    AwardController::GiveAwards(result.Resources, ShowAwardType::window);
    if (window) window->Close();
  };
  // The product and the sale's id are copied out here, so that the purchase works later without
  // the local offer data.
  const std::string product = today.Data->ActionData->IAP();
  const auto purchase = [give, product, id = sales.front()->Id] {
    BillingController::Instance->InitiatePurchase(product, id, false)
        ->AddCompleted(ProfileController::Instance, give);
  };
  BuyButton->Sell(product, "", {this, purchase});
}

// --- The month card

CashMonthCardAwardData::CashMonthCardAwardData(bool isDailyAward, Ostrel::Resources resources,
                                               CashMonthCardPromotion& promo)
    : RewardWindowData("Prefabs/UI/Windows/AwardWindow/CashMonthCardAwardWindow", std::move(resources),
                       {.Callback = RewardWindow::DropOnMapCallback()}),
      IsDailyAward(isDailyAward),
      Promo(promo) {}

DESCRIBE(CashMonthCardAwardWindow) {
  BASE(RewardWindow);
  FIELDS(purchaseAwardTextLayout, dailyAwardTextLayout, purchaseAwardDescText, claimedCountText,
         missedCountText, leftCountText);
}

void CashMonthCardAwardWindow::Init(const Data& given) {
  RewardWindow::Init(given);
  const CashMonthCardPromotion& card = *given.Promo;
  // One window serves both occasions: the first layout is for the purchase of the card, the second
  // for the award of a day.
  purchaseAwardTextLayout->SetActive(!given.IsDailyAward);
  dailyAwardTextLayout->SetActive(given.IsDailyAward);
  purchaseAwardDescText->SetText(Localization::LocEx("#CASH_MONTH_CARD_DAILY_DESC1", card.DailyCash()));
  claimedCountText->SetText(std::to_string(card.ClaimedCount()));
  missedCountText->SetText(std::to_string(card.MissCount()));
  // Missed days use up the card just as claimed ones do. With a maximum of 30, 12 claimed and 3
  // missed, 15 are left; should the sum exceed the maximum, the result stays at 0.
  const int left = std::max(card.ClaimCountMax - card.ClaimedCount() - card.MissCount(), 0);
  leftCountText->SetText(Localization::LocEx("#CASH_MONTH_CARD_TOTAL_DAY", left));
}

DESCRIBE(CashMonthCardButton) {
  BASE(Component);
  FIELDS(button, spinner);
  OPERATIONS(GetAward);
}

// Looks for a card at once as well, because one that started before this call would raise no
// further event to announce itself.
void CashMonthCardButton::InitActions() {
  ThePromotions().OnPromotionStatusChanged.Add(this, &CashMonthCardButton::FindPromotion);
  FindPromotion();
}

void CashMonthCardButton::FindPromotion() {
  const auto card = ThePromotions().Find<CashMonthCardPromotion>(
      [](const Promotion& one) { return one.Status() == PromotionStatus::started; });
  // This runs at each change of a promotion's status, so listeners are added only if the card
  // differs from the one already held. Without the check, Refresh would be added again each time.
  if (card && cashMonthCardPromotion != card.Get()) {
    for (Event<>* change :
         {&card->OnMonthCardStateChanged, &card->OnStartGettingAward, &card->OnCompleteGettingAward})
      change->Add(this, &CashMonthCardButton::Refresh);
  }
  // Also assigned when no card was found. The reference is then empty and Refresh hides the
  // button.
  cashMonthCardPromotion = card;
  Refresh();
}

void CashMonthCardButton::Refresh() {
  const auto& card = cashMonthCardPromotion;
  Object().SetActive(card && card->CashMonthCardState() == MonthCardState::claimable);
  spinner->SetActive(card && card->GettingAward);
  // Reads the spinner's switch, so the spinner has to be set first. While the award is being
  // fetched, the button can't be pressed again.
  button->SetInteractable(!spinner->IsSwitchedOn());
}

// Leaves the look of the button alone: the card's events for the start and the end of the fetch
// call Refresh.
void CashMonthCardButton::GetAward() {
  if (!cashMonthCardPromotion) return LogWarning("[CashMonthCardButton] can not find promotion!");
  cashMonthCardPromotion->GetDailyAward();
}

}  // namespace Ostrel
