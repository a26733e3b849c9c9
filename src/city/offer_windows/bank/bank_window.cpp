/*
 * Runs the bank window: it decides whether the bank may open, builds the page asked for, feeds the
 * recycling list and carries purchases from the tile to the award. Init picks one of three pages:
 * the list of city rows, the list of merge shop sections, or the starter packs, which sit outside
 * the list. The list then asks this object for row counts, heights and cells, so the row data must
 * be complete before each reload. How the bank was entered is kept in static fields set before the
 * window exists, and RefreshTiles brings all tiles in line with the purchase in progress.
 */
#include "city/offer_windows/bank/bank_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/feature_windows/message_window.h"
#include "city/feature_windows/paying/confirmation_windows.h"
#include "city/net/requests/statistics_requests.h"
#include "city/offer_windows/bank/bank_promotion_items.h"
#include "city/offer_windows/earnings.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/widgets/changing_counter.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/constants/guide_steps.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "merge/shop/tabs/shop_tab_view.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"
#include "ui/game_messages.h"

namespace Ostrel {

using namespace platform;
using Vestra::ShopTabView;

DESCRIBE(BankWindow) {
  BASE(BaseWindow);
  FIELDS(title, _btnHide, cashCounter, moneyCounter, materialCounter, tabs, cashTabOn, materialsTab,
         materialsTabOn, specialOfferDescription, list, packsCell, exchangeCell, adsCell, newbiePage,
         newbieLayout, newbieTimer, newbieItem);
  OPERATIONS(ShowCashTab, ShowMaterialsTab);
}

// --- Opening and closing

Event<bool>& BankWindow::bankClose() {
  // Created at the first call, so listeners can be added before any bank window exists, whatever
  // the order in which static objects are built.
  static Event<bool> closes;
  return closes;
}

// SkipVerify bypasses the guide for one opening: OpenWindowOnTop clears it once the window is
// requested, and OnDestroy clears it again.
bool BankWindow::IsOpenToPlayer() {
  const auto guide = Vestra::GuideController::Instance;  // empty until the merge game has begun
  return SkipVerify || (guide && guide->IsFinish(Vestra::TutorialStep::ShopPurchase));
}

std::string_view BankWindow::TermOfOpening() {
  return Vestra::GuideController::Instance->PossibleShopSale() ? "MALL_GUIDANCE_4" : "MALL_OPENS_LATER";
}

void BankWindow::TellWhenItOpens() { Vestra::ShowToast(TermOfOpening()); }

void BankWindow::OpenWindowOnTop(BankType bankType, bool isShowInWindow) {
  OpenWindowOnTop(bankType, isShowInWindow, false, Vestra::ShopFrom::Lobby);
}

void BankWindow::OpenWindowOnTop(BankType bankType, bool isShowInWindow, bool mergeEnter,
                                 Vestra::ShopFrom shopFrom, std::string_view mergeGotoKey) {
  if (!IsOpenToPlayer()) return TellWhenItOpens();
  // These static values must be set before the window is requested, as its page is laid out from
  // isMergeEnter and its awards are given according to showInWindow.
  showInWindow = isShowInWindow;
  isMergeEnter = mergeEnter;
  const auto sale = ThePromotions().GetActivePromotion<BankCashSalePromotion>();
  const std::string path = sale ? sale->MainWindowPrefabPath() : std::string(PREFAB_PATH);
  // Opened catches a bank that is open under a different path, which happens if a sale has begun
  // or ended since. The check of the path catches one that is still queued and hasn't set Opened
  // yet.
  if (Opened || TheWindows().IsWindowInQueueOrOpen(path)) return;
  SkipVerify = false;
  TheWindows().OpenWindowOnTop(path, BankData{bankType, shopFrom, std::string(mergeGotoKey)});
}

void BankWindow::Init(const BankData& data) {
  // Both values must be stored before the page is built, because InitMaterialBank reads them to
  // choose the sections and the place to jump to.
  shopFrom = data.ShopFrom;
  mergeGotoKey = data.MergeGotoKey;
  Init(data.BankType);
}

void BankWindow::Init(const Ptr<Ostrel::Promotion>&) {
  // The flag is static and may still be set from an earlier visit through the merge game; without
  // the reset the tabs would show here.
  isMergeEnter = false;
  Init(BankType::Resources);
}

void BankWindow::Prepare() {
  Opened = true;
  cashCounter->Init(AwardType::cash);
  moneyCounter->Init(AwardType::money);
  materialCounter->Init(AwardType::material);
  list->SetSource(*this);
  Receive<Vestra::PurchasedMsg>().Subscribe(this, &BankWindow::ResetView);
  // A store that becomes ready while the bank is open refreshes the tiles, and a failure brings up
  // the message. The subscription ends when the window starts to close.
  BillingController::Instance->InitializedObservable()
      .Until(StartCloseObservable())
      .Subscribe(this, &BankWindow::RefreshTiles, nullptr,
                 [this] { ShowBillingInitFailedWindow().OwnedBy(this); });
}

void BankWindow::Init(const BankType& page) {
  // Init can run more than once for a window, but the counters, the list's source and the
  // subscriptions may be set up only once. The exchange lets just the first call through.
  if (!std::exchange(isPrepared, true)) Prepare();
  const auto newbie = ThePromotions().GetActivePromotion<NewbieOfferPromotion>();
  // Without an active starter promotion the special page falls back to the resources page. That is
  // also why newbie can be dereferenced below without a test.
  bankType = page == BankType::Special && !newbie ? BankType::Resources : page;
  promo = ThePromotions().GetActivePromotion<BankCashSalePromotion>();
  if (promo) promo->StartIfShown();
  // Remembered so that the analytics events for opening and closing the bank report the same value
  // even if the sale ends in between.
  promoActive = static_cast<bool>(promo);
  ShowParts();
  if (bankType == BankType::Material) {
    InitMaterialBank();
  } else if (bankType == BankType::Special) {
    InitNewbieOffers(*newbie);
  } else {
    InitCashBank();
  }
  Analytics::Instance->TrackBankWindow(Analytics::WindowEvent::Opened, bankType, promoActive);
}

void BankWindow::ShowParts() {
  const bool isMaterial = bankType == BankType::Material, isSpecial = bankType == BankType::Special;
  // Everything that is neither material nor special counts as the cash page, so Resources and Cash
  // look the same and differ only in the jump.
  const bool isCash = !isMaterial && !isSpecial;
  title->SetText(Localization::Loc(isMaterial ? "#BANK_TAB_BOARD" : "#MOBILE_BANK_HEADER"));
  tabs->SetActive(isMergeEnter);
  cashTabOn->SetActive(isCash);
  materialsTab->SetActive(isMergeEnter);
  materialsTabOn->SetActive(isMaterial);
  specialOfferDescription->Object().SetActive(promo && isCash);
  if (promo) specialOfferDescription->SetAsLangKey(promo->DescKey);
  list->Object().SetActive(!isSpecial);
  newbiePage->SetActive(isSpecial);
}

// Over the bank, also when the store had failed before.
Task<> BankWindow::ShowBillingInitFailedWindow() {
  // A store that failed earlier may report it while the bank is still being prepared. The pause of
  // one frame lets the bank get in place first.
  co_await NextFrame();
  MessageWindow::Data message(Localization::Loc("#MOBILE_PURCHASE_CRUSH_DESCRIPTION"), MessageButtons::OK);
  message.PrefabPath = MessageWindow::BILLING_INITIALIZE_FAILED_PATH_PREFAB;
  message.OkYesButtonText = Localization::Loc("#OK");
  WindowManager->OpenWindowOnTop(message);
}

void BankWindow::OnClose() {
  // Listeners learn whether something was bought during this visit. The exchange clears the static
  // flag at the same time, so the next visit starts with false.
  bankClose()(std::exchange(ifBuyAnyItem, false));
  Analytics::Instance->TrackBankWindow(Analytics::WindowEvent::Closed, bankType, promoActive);
  Opened = false;
}

// The static flags outlive the window. If it is destroyed without having been closed, OnClose
// hasn't reset them, and a leftover Opened would keep the bank from opening again.
void BankWindow::OnDestroy() {
  if (State() != WindowState::Closed) Opened = ifBuyAnyItem = false;  // the whole game is ending
  BaseWindow::OnDestroy();
  SkipVerify = false;
}

// --- The tabs

void BankWindow::InitCashBank() {
  cityBankDatas.clear();
  AddPromotionRows();
  // The row for the packs exists only if there are rates for the player's payment group. Fill
  // relies on this when it dereferences Rates().
  if (Rates()) cityBankDatas.push_back({packsCell});
  cityBankDatas.push_back({.original = exchangeCell, .Exchange = AwardType::money});
  cityBankDatas.push_back({.original = exchangeCell, .Exchange = AwardType::material});
  cityBankDatas.push_back({adsCell});
  list->ReloadData();
  // The resources page stays at the top, where the promotions are; the other pages scroll to their
  // own section.
  if (bankType != BankType::Resources) JumpToSection().OwnedBy(this);
}

// Adds a row only for what can still be bought: a month card that isn't running, a daily offer
// that isn't sold out, and a pass whose extra offer has a product id. These rows come before all
// others, since InitCashBank calls this right after clearing the list.
void BankWindow::AddPromotionRows() {
  for (const auto& card : ThePromotions().GetPromotions<CashMonthCardPromotion>()) {
    if (card->IsActive() && card->CashMonthCardState() == MonthCardState::inactive)
      cityBankDatas.push_back({CellOf(card->BankItemPrefabPath()), card});
  }
  for (const auto& sale : DailyCashSalePromotion::WithOffers()) {
    if (!sale->getAvailableDailyOfferData().IsSoldOut())
      cityBankDatas.push_back(
          {CellOf(Format("{}{}", PREFAB_ITEMPATH_PREFIX, sale->ButtonPrefabPath())), sale});
  }
  for (const auto& pass : ThePromotions().GetPromotions<QuestPassCardPromotion>()) {
    if (pass->IsActive() && pass->ExtraPassCardOffer && !pass->ExtraPassCardOffer->ActionData->IAP().empty())
      cityBankDatas.push_back({CellOf(pass->BankItemPrefabPath()), pass});
  }
}

const BankDB::Packs* BankWindow::Rates() {
  return TheDataBase().BankDB->GetRates(TheProfile().PaymentGroupId);
}

Ref<ListCell> BankWindow::CellOf(const std::string& path) {
  // A reference into the map, so the assignment below fills the cache and each template is loaded
  // once. A failed load leaves the entry empty, and a later call tries again.
  Ptr<Template>& prefab = cellPrefabs[path];
  if (!prefab) prefab = Template::Load(path);
  if (!prefab) Raise("The bank has no template {}", path);
  return prefab->Root().Find<ListCell>();
}

// Waits until the list has been laid out, since a jump has no effect on a list without size. If
// the player changes the page meanwhile, the wait ends and nothing is scrolled. With one month
// card and the packs, the rows are card 0, packs 1, money 2, material 3 and films 4: Cash jumps to
// 1, other pages to 2, the first exchange row.
Task<> BankWindow::JumpToSection() {
  const BankType wanted = bankType;
  co_await Until([&] { return list->ScrollSize() > 0 || bankType != wanted; });
  const auto row = std::ranges::find(cityBankDatas, wanted == BankType::Cash ? packsCell : exchangeCell,
                                     &CityBankData::original);
  if (bankType == wanted && row != cityBankDatas.end())
    list->JumpTo(static_cast<int>(row - cityBankDatas.begin()));
}

void BankWindow::InitMaterialBank() {
  // Must come before the reload, which makes the list ask for the count and heights of these
  // sections.
  dataSet = Vestra::ShopSection::AllFor(shopFrom);
  list->ReloadData();
  const auto wanted =
      std::ranges::find(dataSet, Vestra::ShopSection::KeyOf(mergeGotoKey), &Vestra::ShopSection::key);
  // A key that matches no section leaves the list where it is.
  if (wanted != dataSet.end()) list->JumpTo(static_cast<int>(wanted - dataSet.begin()));
}

// Builds the page anew at each call. Old tiles are destroyed immediately, because the loop runs
// until the layout has no children and a delayed removal would never let it end.
void BankWindow::InitNewbieOffers(NewbieOfferPromotion& newbie) {
  newbie.SetPromotionHasShown();
  newbieTimer->Object().Parent()->SetActive(static_cast<bool>(newbie.Timer()));
  if (newbie.Timer()) newbieTimer->SetTimer(*newbie.Timer());
  newbie.OnStatusChanged.Add(this, [this, newbie = Ref(newbie)] {
    if (newbie->HasEnded()) newbieTimer->Object().Parent()->SetActive(false);
  });
  while (newbieLayout->ChildCount() > 0) newbieLayout->Child(0).DestroyNow();
  // Works on a copy, so the promotion's own order of packs isn't changed.
  auto packs = newbie.Offers;
  // Moves the packs that can't be had to the end and keeps the order within both groups. If only B
  // and D of A, B, C, D are available, the tiles appear as B, D, A, C.
  std::ranges::stable_partition(packs, [](const auto& pack) { return pack->IsAvailable(); });
  for (const auto& pack : packs) Instantiate(*newbieItem, newbieLayout.Get()).Init(newbie, *pack, *this);
  RefreshTiles();
}

// --- The list

int BankWindow::GetNumberOfCells(RecyclingList&) {
  return static_cast<int>(bankType == BankType::Material ? dataSet.size() : cityBankDatas.size());
}

float BankWindow::GetCellViewSize(RecyclingList&, int row) {
  if (bankType == BankType::Material) return dataSet[row].HeightInBank();
  // The height comes from the template and not from a live cell, as the list needs it before the
  // row has one.
  return RectTransform::In(cityBankDatas[row].original->Object())->SizeDelta().y;
}

ListCell& BankWindow::GetCellView(RecyclingList&, int row) {
  if (bankType == BankType::Material) {
    auto& tab = dynamic_cast<ShopTabView&>(list->TakeCell(*CellOf("Prefabs/Shop/ShopTab")));
    tab.SetView(*this, dataSet[row]);
    return tab;
  }
  ListCell& cell = list->TakeCell(*cityBankDatas[row].original);
  Fill(cell, cityBankDatas[row]);
  // A cell that scrolls into view during a purchase has to be shown as busy or locked like the
  // rest.
  RefreshTiles();
  return cell;
}

// The order of the tests matters: promotion and exchange rows are recognized by their data, the
// packs by the type of the cell, and what remains is the row of films. The casts to references
// throw if a prefab has the wrong cell type.
void BankWindow::Fill(ListCell& cell, const CityBankData& row) {
  if (row.Promotion) return dynamic_cast<BankPromotionItem&>(cell).Init(*row.Promotion, *this);
  if (row.Exchange) return dynamic_cast<GroupExchageItem&>(cell).Init(*row.Exchange, *this);
  if (auto* packs = dynamic_cast<GroupBankItem*>(&cell))
    return packs->Init(promo ? &promo->BankShop() : nullptr, *Rates(), *this);
  for (const Ref<BankAdItem>& film : cell.Object().FindAllBelow<BankAdItem>()) film->InitWindow(*this);
}

// Searches only the section views that are below the list at this moment, so the result can be
// empty for an item whose section has no cell yet.
Ref<Vestra::ShopItemView> BankWindow::GetItem(std::string_view shopKey) const {
  for (const Ref<ShopTabView>& tab : list->Object().FindAllBelow<ShopTabView>()) {
    if (const auto item = tab->GetItem(shopKey)) return item;
  }
  return {};
}

void BankWindow::ResetView() { list->RefreshActiveCellViews(); }

// --- Purchases

void BankWindow::Buy(BaseBankItem& tile, GiveAwardCallback give) {
  const auto purchase = BillingController::Instance->InitiatePurchase(tile.Product(), 0, false);
  // Tied to the profile and not to the window, so the award is given even if the bank is gone by
  // then. It captures only the callback and touches only static members, which need no window.
  purchase->AddCompleted(ProfileController::Instance, [give](const PurchaseResult& result) {
    if (result.Status != PurchaseStatus::Success) return;
    ifBuyAnyItem = true;
    give(result.Resources);
    ReportEarned(result.Resources);
  });
  UpdateViewWithRunningPurchase(tile, *purchase);
}

// Unlike Buy, this passes the promotion's id to billing and drops the awards on the map whatever
// showInWindow says.
void BankWindow::BuyNewBieItem(BaseBankItem& tile, int promoId) {
  const auto purchase = BillingController::Instance->InitiatePurchase(tile.Product(), promoId, false);
  UpdateViewWithRunningPurchase(tile, *purchase);
  purchase->AddCompleted(ProfileController::Instance, [](const PurchaseResult& result) {
    if (result.Status == PurchaseStatus::Success)
      AwardController::GiveAwards(result.Resources, ShowAwardType::drop);
  });
}

// Locks the tiles for the length of the purchase. Success closes the whole bank, so the tiles are
// unlocked only after any other outcome.
void BankWindow::UpdateViewWithRunningPurchase(BaseBankItem& tile, BillingController::Purchase& purchase) {
  SetBuyingItem(tile);
  purchase.AddCompleted(this, [this](const PurchaseResult& result) {
    if (result.Status == PurchaseStatus::Success) return Close();
    SetBuyingItem(nullptr);
  });
}

void BankWindow::SetBuyingItem(Ref<BaseBankItem> tile) {
  isBuying = static_cast<bool>(tile);
  buyingItem = tile;
  // The product is stored beside the tile because a tile can be rebuilt or reused for another row
  // during the purchase, while the product still identifies what is being bought.
  buyingProduct = tile ? tile->Product() : "";
  RefreshTiles();
}

// Also finds a purchase that was begun before the bank has opened.
void BankWindow::RefreshTiles() {
  const auto tiles = Object().FindAllBelow<BaseBankItem>();
  for (const Ref<BaseBankItem>& tile : tiles) {
    const auto running = isBuying ? nullptr : tile->GetPurchaseResult();
    // This leads back here through SetBuyingItem, now with isBuying set. The inner call therefore
    // skips the search and updates all tiles, and the outer one has nothing left to do.
    if (running) return UpdateViewWithRunningPurchase(*tile, *running);
  }
  for (const Ref<BaseBankItem>& tile : tiles) {
    // Compares products where there is one, so each tile that sells the same product shows as
    // busy. With an empty product, tiles without a product would all match, so the tile itself is
    // compared; when nothing is being bought, that is null and no tile matches.
    const bool isBusy = buyingProduct.empty() ? tile == buyingItem : tile->Product() == buyingProduct;
    tile->OnBillingInitialized();
    // While X is being bought, X gets (true, true) and the others (false, false). With no purchase
    // running, each tile gets (false, true).
    tile->SetState(isBusy, isBusy || !isBuying);
  }
}

// Shows the count of the first resource as cash, so the list mustn't be empty: at(0) would throw.
// The awards themselves are given in the window's callback, from a copy of the list that stays
// valid until then.
void BankWindow::GiveAwardCallbackCommon(const Resources& bought, std::string_view name,
                                         std::string_view icon) {
  TheWindows().OpenWindowOnTop(
      PurchaseSuccessfulWindow::Data(Localization::Loc(name), Format("{}{}", BaseBankItem::IMAGE_PATH, icon),
                                     New<Resource>(AwardType::cash, bought.at(0)->Count()),
                                     {ProfileController::Instance, [bought] { GiveBought(bought); }}));
}

void BankWindow::GiveBought(const Resources& bought) {
  AwardController::GiveAwards(bought, showInWindow ? ShowAwardType::immediately : ShowAwardType::drop);
}

void BankWindow::ReportEarned(const Resources& bought) {
  using namespace Vestra::AnalyticsController;
  LogCurrenciesEarned(bought, JewelEarnedBy::Purchased_with_Money, CoinEarnedBy::Purchased_with_Money);
}

}  // namespace Ostrel
