/*
 * Runs the tooltips that tell where the shop's currencies come from, and starts tutorials that
 * lead there. A page raises OnStartTutorial before its tour begins, which lets the paged tooltip
 * note that the player left by a tour; Close reads that note to decide on the tour to the free
 * chest. Page changes go round through the swipe rect: buttons and dots only ask it to scroll, and
 * its report sets the current page.
 */
#include "city/quests/bingo_shop/bingo_shop_hints.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/craft_db.h"
#include "city/config/languages/localization_component.h"
#include "city/config/table.h"
#include "city/feature_windows/widgets/horizontal_swipe_rect.h"
#include "city/hud/hints/hint_text_factory.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_tutorials.h"
#include "city/quests/bingo_shop/bingo_shop_window.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoShopHintTooltip) {
  BASE(Component);
  FIELDS(bingoButton);
}

void BingoShopHintTooltip::OnWake() {
  if (const auto animator = Object().Find<Animator>()) animator->SetTrigger("Open");
}

void BingoShopHintTooltip::Init(BingoShopPromotion& shop, bool isFirstOpen) {
  promotion = shop;
  firstOpen = isFirstOpen;
  if (bingoButton) bingoButton->OnClick.Add(this, &BingoShopHintTooltip::ShowBingo);
}

void BingoShopHintTooltip::ShowBingo() {
  // The tooltip may be closed once this tour begins, and that must not start the chest tour as
  // well.
  closeWithoutTutor = false;
  TheTutorials().StartTutorial(New<BingoTutorialShow>(false, true));
}

void BingoShopHintTooltip::Close() {
  if (const auto animator = Object().Find<Animator>()) {
    animator->SetTrigger("Close");
  } else {
    Object().Destroy();
  }
  // The exchange lets only the first Close after Init start the tour, and that chance is used up
  // even when another tour was taken or no chest is free.
  if (std::exchange(firstOpen, false) && closeWithoutTutor && TheProfile().ChestsManager->HasAnyFree())
    TheTutorials().StartTutorial(New<BingoShopOfferTutorial>(*promotion, OfferType::Chest, std::nullopt));
}

// --- Pages

DESCRIBE(BingoShopHintTooltipPage) {
  BASE(Component);
  FIELDS(badge, dotOn, dotOff, dotButton, currencyButton, entityButton, chestButton, entityTitleTextField);
}

void BingoShopHintTooltipPage::Init(BingoShopPromotion& shop, int index) {
  promotion = shop;
  dotButton->OnClick.Add(this, [this, index] { OnClickDot(index); });
  if (chestButton) chestButton->OnClick.Add(this, &BingoShopHintTooltipPage::ShowChest);
  if (currencyButton) currencyButton->OnClick.Add(this, &BingoShopHintTooltipPage::ShowCurrency);
  if (entityButton) entityButton->OnClick.Add(this, &BingoShopHintTooltipPage::ShowItem);
  // A prefab may have more pages than the promotion: with 3 entries the page of index 3 stops here
  // without an item, so ShowItem does nothing and ContainsItem finds nothing.
  if (index >= std::ssize(shop.TooltipPagesData)) return;
  pageData = shop.TooltipPagesData[index];
  // The title and the tours go by the first item; at() throws if the page lists none.
  itemId = pageData.ItemIds.at(0);
  if (!entityTitleTextField) return;
  const auto& byItem = TheDataBase().BuildingsByItemId;
  const auto makers = byItem.find(*itemId);
  // An item without an entry among the buildings gives an empty list of names.
  const std::string names = HintTextFactory::GenerateBuildingsList(
      makers == byItem.end() ? std::vector<BuildingProduction>() : makers->second);
  const std::string title = Localization::LocEx("#MOBILE_STORE_MONEY_BUILDING [n]", names);
  entityTitleTextField->SetAsFunc([title] { return title; });
}

bool BingoShopHintTooltipPage::ContainsItem(int id) const {
  return std::ranges::count(pageData.ItemIds, id) > 0;
}

void BingoShopHintTooltipPage::SetAsCurrent(bool value) {
  if (badge) badge->SetActive(value);
  if (dotOn) dotOn->SetActive(value);
  if (dotOff) dotOff->SetActive(!value);
}

void BingoShopHintTooltipPage::StartTutorial(Ptr<BaseTutorial> tutorial) {
  // Listeners come first, so that they know of the tour before it can close the tooltip.
  OnStartTutorial();
  TheTutorials().StartTutorial(std::move(tutorial));
}

void BingoShopHintTooltipPage::ShowChest() {
  StartTutorial(New<BingoShopOfferTutorial>(*promotion, OfferType::Chest, std::nullopt));
}

void BingoShopHintTooltipPage::ShowCurrency() {
  StartTutorial(New<BingoShopOfferTutorial>(*promotion, OfferType::Award, std::nullopt));
}

void BingoShopHintTooltipPage::ShowItem() {
  if (itemId) StartTutorial(New<ResourceTutorial>(AwardType::item, *itemId, true));
}

DESCRIBE(BingoShopCraftHintTooltipPage) {
  BASE(BingoShopHintTooltipPage);
  FIELDS(craftEntityButton);
}

void BingoShopCraftHintTooltipPage::Init(BingoShopPromotion& shop, int index) {
  craftEntityButton->OnClick.Add(this, &BingoShopCraftHintTooltipPage::ShowCraft);
  BingoShopHintTooltipPage::Init(shop, index);
}

void BingoShopCraftHintTooltipPage::ShowCraft() {
  const auto* crafts = itemId ? TheDataBase().CraftDB->GetCraftByItemId(*itemId) : nullptr;
  // Only the first craft counts: if it is not available, the click does nothing, even if a later
  // one is.
  if (!crafts || crafts->empty() || !crafts->front()->IsAvailable()) return;
  const auto tour = New<CraftTutorial>(*crafts->front());
  const auto isInShop = [](const auto& step) {
    return dynamic_cast<BingoShopPromotionWindow::TutorialStep*>(step.Get());
  };
  // A tour with a step in the shop's own window must not close windows, or it would lose the place
  // it points to. An empty tour is not asked for its steps.
  if (!tour->IsEmpty() && std::ranges::any_of(*tour->CurrentSteps, isInShop))
    tour->CloseWindowsAutomaticly = false;
  StartTutorial(tour);
}

// --- BingoShopPagedHintTooltip

DESCRIBE(BingoShopPagedHintTooltip) {
  BASE(BingoShopHintTooltip);
  FIELDS(swipeRect, prevPageButton, nextPageButton, pages);
}

void BingoShopPagedHintTooltip::OnWake() {
  BingoShopHintTooltip::OnWake();
  prevPageButton->OnClick.Add(this, [this] { ScrollToPage(pageIndex - 1); });
  nextPageButton->OnClick.Add(this, [this] { ScrollToPage(pageIndex + 1); });
  swipeRect->CurrentItemChangeObservable().Subscribe(this, &BingoShopPagedHintTooltip::SetCurrentPage);
}

void BingoShopPagedHintTooltip::Init(BingoShopPromotion& shop, bool isFirstOpen) {
  BingoShopHintTooltip::Init(shop, isFirstOpen);
  for (int i = 0; i < std::ssize(pages); ++i) {
    pages[i]->Init(shop, i);
    pages[i]->OnClickDot.Add(this, &BingoShopPagedHintTooltip::ScrollToPage);
    pages[i]->OnStartTutorial.Add(this, [this] { closeWithoutTutor = false; });
  }
}

void BingoShopPagedHintTooltip::SetPageForItem(int itemId) {
  const auto page = std::ranges::find_if(pages, [&](const auto& one) { return one->ContainsItem(itemId); });
  // If no page has the item, this is the number of pages, which ScrollToPage turns down: 4 pages
  // give 4, past the last index 3.
  ScrollToPage(static_cast<int>(page - pages.begin()));
}

void BingoShopPagedHintTooltip::ScrollToPage(int index) {
  // Leaves pageIndex alone; it changes when the swipe rect reports the new page.
  if (index != pageIndex && index >= 0 && index < std::ssize(pages)) swipeRect->SmoothScrollTo(index);
}

void BingoShopPagedHintTooltip::SetCurrentPage(int index) {
  pageIndex = index;
  for (int i = 0; i < std::ssize(pages); ++i) pages[i]->SetAsCurrent(i == index);
  prevPageButton->Object().SetActive(index > 0);
  // With 3 pages, index 0 hides the previous button and index 2 the next one, for 2 + 1 is not
  // below 3.
  nextPageButton->Object().SetActive(index + 1 < std::ssize(pages));
}

}  // namespace Ostrel
