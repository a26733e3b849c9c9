/*
 * Fills the windows that sell a few packs of diamonds side by side and follows their purchases. A
 * derived window turns its promotion into a list of packs and hands it to the shared base, which
 * pairs packs with tiles, subscribes to the billing controller and starts the promotion once the
 * store is ready. Whether a tile is being bought is asked of the billing controller, not stored
 * here. The awards are given by a callback bound to the profile, because the window closes before
 * they arrive.
 */
#include "city/offer_windows/bank/cash_sale_windows.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/offer_windows/bank/bank_items.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/store_offer_promotions.h"
#include "city/promotions/pass_card/settlement_promotions.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CashPackItem) {
  BASE(Component);
  FIELDS(button, packNameText, basePackValueText, finalPackValueText, discountText, packIcon, fades,
         Purchaseds);
}

void CashPackItem::Init(const Pack& shown, int promotionId, ShowAwardType showType) {
  pack = shown;
  packNameText->SetText(Localization::Loc(pack.NameKey));
  IconsManager::SetWaitAssetToImage(*packIcon, Format("{}{}", BaseBankItem::IMAGE_PATH, pack.Icon));
  basePackValueText->SetText(Localization::LocNumber(pack.BaseValue));
  // Shows what comes on top of the base value: an award of 1300 with a base of 1000 gives "+300".
  // The count is taken from the first award alone, so that one has to be what BaseValue counts.
  finalPackValueText->SetText(
      "+" + Localization::LocNumber(pack.Award->Awards.value().at(0)->Count() - pack.BaseValue));
  discountText->SetText(Format("+{}%", pack.Bonus));
  for (const auto& mark : Purchaseds) mark->SetActive(pack.IsPurchased);

  // Captures no tile: on success the billing controller first raises OnPurchaseResult, which
  // closes the window, and then answers the waiting purchase. Bound to the tile instead of the
  // profile, the awards could be lost with the window.
  const auto give = [showType](const PurchaseResult& result) {
    if (result.Status == PurchaseStatus::Success) AwardController::GiveAwards(result.Resources, showType);
  };
  const auto buy = [this, promotionId, give] {
    BillingController::Instance->InitiatePurchase(pack.Award->IAP(), promotionId, false)
        ->AddCompleted(ProfileController::Instance, give);
  };
  button->Sell(pack.Award->IAP(), "", {this, buy});
}

bool CashPackItem::IsBeingBought() const {
  return static_cast<bool>(BillingController::Instance->GetPurchaseResult(pack.Award->IAP()));
}

void CashPackItem::SetOtherIsBeingBought(bool isSo) {
  // A pack bought earlier stays faded and disabled even when no purchase runs.
  const bool isInactive = isSo || pack.IsPurchased;
  for (const auto& fade : fades) fade->SetActive(isInactive);
  button->SetEnabled(!isInactive);
}

DESCRIBE(CashPacksWindow) {
  BASE(PromotionWindow);
  FIELDS(items);
}

void CashPacksWindow::Sell(const std::vector<CashPackItem::Pack>& packs, ShowAwardType showType) {
  if (packs.size() > items.size())
    Raise("{} has more packs than its window has room for", promotion->ToString());
  // Surplus tiles are hidden and dropped from the end, so that items and packs pair up by index:
  // with 4 tiles and 3 packs the last tile goes.
  for (; items.size() > packs.size(); items.pop_back()) items.back()->Object().SetActive(false);
  for (std::size_t i = 0; i < packs.size(); ++i) items[i]->Init(packs[i], promotion->Id, showType);
  RefreshTiles();

  BillingController& billing = *BillingController::Instance;
  billing.OnPurchaseStarted.Add(this, &CashPacksWindow::RefreshTiles);
  billing.OnPurchaseResult.Add(this, [this](const std::string&, const PurchaseResult& result) {
    if (result.Status == PurchaseStatus::Success) return Close();
    // RefreshTiles would not do here: the failed product is still registered as running while this
    // event is raised, so the other tiles would stay faded.
    for (const auto& tile : items) tile->SetOtherIsBeingBought(false);
  });
  if (billing.IsInitialized) return OnBillingInitialized();
  billing.OnInitialized.Add(this, &CashPacksWindow::OnBillingInitialized);
}

void CashPacksWindow::RefreshTiles() {
  const bool isAnyBeingBought =
      std::ranges::any_of(items, [](const auto& tile) { return tile->IsBeingBought(); });
  for (const auto& tile : items) tile->SetOtherIsBeingBought(isAnyBeingBought && !tile->IsBeingBought());
}

void CashPacksWindow::OnBillingInitialized() {
  promotion->StartIfShown();
  timerPanel->SetActive(static_cast<bool>(promotion->Timer()));
}

void CashPacksWindow::Refresh() {
  if (!BillingController::Instance->IsInitialized) timerPanel->SetActive(false);
}

DESCRIBE(CashSaleWindow) { BASE(CashPacksWindow); }

void CashSaleWindow::Fill() {
  const auto* segment = promotion->As<CashSalePromotion>().PlayersSegment();
  if (!segment) return Close();
  std::vector<CashPackItem::Pack> packs;
  for (const auto& pack : segment->Packs) {
    const BankDB::Rate& rate = TheDataBase().BankDB->GetRate(pack.BankItem);
    packs.push_back({pack.Award, pack.BaseValue, pack.Bonus, rate.Icon, rate.IAP_Name});
  }
  Sell(packs, ShowAwardType::drop);
}

DESCRIBE(PassCardCashSaleWindow) {
  BASE(CashPacksWindow);
  FIELDS(notEnoughDescText);
}

void PassCardCashSaleWindow::Fill() {
  auto& sale = promotion->As<PassCardCashSalePromotion>();
  std::vector<CashPackItem::Pack> packs;
  for (const auto& pack : sale.Packs)
    packs.push_back({pack.Award, pack.BaseValue, pack.Bonus, pack.Icon, "", !sale.IsPackAvailable(pack)});
  Sell(packs, ShowAwardType::window);

  const Ptr<Resource> price = sale.GetNotEnoughResource();
  const int cash = TheProfile().GetCurrencyCount(AwardType::cash);
  // The hint shows while the player's cash falls short: with 120 and a price of 200 it appears,
  // with exactly 200 it is hidden.
  notEnoughDescText->Object().SetActive(price && cash < price->Count());
  if (!price) return;
  notEnoughDescText->SetText(Localization::LocEx(
      "#PASS_SPECIAL_OFFERS_TIPS_1",
      JsonObject{{"count", Format("<color=#ff7878>{}</color>", cash)}, {"target", price->Count()}}));
}

}  // namespace Ostrel
