/*
 * Builds the window of a sale chain by copying one template item for each offer that is to be
 * shown. Each copy gets its picture, fills itself through the virtual Init, and closes the window
 * when its offer is bought. The items share a base for title, corner sign and price, to which one
 * kind adds the contents of the offer and another the shop details of a building. Paging is set up
 * last, because it depends on how many tiles the layout holds.
 */
#include "city/offer_windows/chains/sale_chain_window.h"

#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/feature_windows/shop/category_panels.h"
#include "city/feature_windows/widgets/horizontal_swipe_rect.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/offer_windows/widgets/progress_widgets.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

// --- The offers

DESCRIBE(SaleChainItemViewBase) {
  BASE(Component);
  FIELDS(imagePlaceHolder, buyButton, title, discount);
}

void SaleChainItemViewBase::Init(const OfferData& offer) {
  Object().SetActive(true);
  if (discount) discount->Show(offer.CornerSign);
  // The title takes the amount of the first award as its argument, so it needs both a key and at
  // least one award. Otherwise the text is left alone here.
  if (title && !offer.TitleLocKey.empty() && !offer.Awards.empty())
    title->Set({offer.TitleLocKey, offer.Awards.front()->Count()});
  buyButton->Sell(offer);
}

Ptr<EntityData> SaleChainItemViewBase::NameAfterBuilding(const OfferData& offer) {
  const std::vector<EntityResource> buildings = Resource::GetEntitiesFrom(offer.Awards);
  // This counts entries and not their Count: one entry for three copies of a building still names
  // the offer, while two different entries do not.
  if (buildings.size() != 1) return {};
  const Ptr<EntityData> building = buildings.front().EntityData;
  // Only an offer without its own key is named after the building, so the title set by Init is not
  // overwritten.
  if (title && offer.TitleLocKey.empty()) title->SetAsLangKey(Localization::GetEntityNameTag(building->Id));
  return building;
}

DESCRIBE(SaleChainAwardBenefitView) { FIELDS(awardType, panel, oldCount, count); }

bool SaleChainAwardBenefitView::Show(const OfferData& offer) const {
  // Fills a label with the count of the first award of this type, or hides the label when there is
  // none, and tells which of the two happened.
  const auto showAmong = [&](const Resources& awards, Text& label) {
    const auto award = std::ranges::find(awards, awardType, [](const auto& one) { return one->Type; });
    SetShown(label, award != awards.end());
    if (award != awards.end()) label.SetText(std::to_string((*award)->Count()));
    return award != awards.end();
  };
  showAmong(offer.OldAwards, *oldCount);
  // Only the present awards decide about the panel. A currency found in OldAwards alone leaves it
  // off and makes Show return false.
  panel->SetActive(showAmong(offer.Awards, *count));
  return panel->IsSwitchedOn();
}

DESCRIBE(SaleChainItemView) {
  BASE(SaleChainItemViewBase);
  FIELDS(benefits, dropInfo, dropList, helpButton, dropListItemOriginal, helpTooltipOriginal);
  OPERATIONS(ToggleTooltip);
}

void SaleChainItemView::Init(const OfferData& offer) {
  SaleChainItemViewBase::Init(offer);
  // Kept as a member, because ListBuildings and the later ToggleTooltip both read it.
  offeredEntities = Resource::GetEntitiesFrom(offer.Awards);
  helpButton->SetActive(!offeredEntities.empty());
  SetShown(*dropInfo, false);
  dropList->SetActive(false);
  // Show also switches the panel of its benefit on or off, so it has to run for each of them. A
  // search that stops at the first match would leave the rest as the template had them.
  if (std::ranges::count_if(benefits, [&](const auto& benefit) { return benefit.Show(offer); }) > 0) return;
  if (const Ptr<EntityData> building = NameAfterBuilding(offer))
    return dropInfo->Show(*building, EntityYield::Of(*building));
  ListBuildings();
}

void SaleChainItemView::ListBuildings() {
  dropList->SetActive(true);
  for (const EntityResource& building : offeredEntities) {
    Text& row = Instantiate(*dropListItemOriginal, &*dropList);
    const std::string name = Localization::GetEntityName(building.EntityData->Id);
    row.SetText(
        building.Count > 1
            ? Localization::LocEx("#OBJECT_COUNT", JsonObject{{"object", name}, {"count", building.Count}})
            : name);
    SetShown(row, true);
  }
}

void SaleChainItemView::ToggleTooltip() {
  ResourcesManagerExt::TryInstantiatePrefab(helpTooltipOriginal, &*helpButton)
      ->Find<ProfitTooltip>()
      ->Init(offeredEntities, {helpButton});
}

DESCRIBE(SaleChainEntitiesItemView) {
  BASE(SaleChainItemViewBase);
  FIELDS(CategoryText, LimitText, hintButton);
}

void SaleChainEntitiesItemView::Init(const OfferData& offer) {
  SaleChainItemViewBase::Init(offer);
  const Ptr<EntityData> building = NameAfterBuilding(offer);
  hintButton->SetEntity(building);
  // The category needs a single building that has ShopData; for none or several buildings
  // NameAfterBuilding returns empty and the text is hidden.
  SetShown(*CategoryText, building && building->ShopData);
  if (building && building->ShopData)
    CategoryText->SetText(Localization::Loc(CategoryPanel::ShopPageToString(building->ShopData->ShopPage)));
  if (LimitText) LimitText->Set({"#MOBILE_RESTRICTED_BUILDING", offer.ActionData->LimitTotal});
}

// --- The window

DESCRIBE(SaleChainPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(itemsLayout, itemOriginal, comingsoonItem, swipeRect, swipeDotController, counter);
}

void SaleChainPromotionWindow::Fill() {
  const Offers& offers = promotion->As<SaleChainPromotion>().Offers;
  // The counter takes its type from the first award of the first offer, so with a counter present
  // at() demands that both exist.
  if (counter) counter->Init(offers.at(0)->Awards.at(0)->ResourceType(), false);
  for (const Ptr<OfferData>& offer : offers) {
    // The template item answers for its copies: the base kind also shows offers that can't be
    // bought, the two derived kinds leave them out.
    if (offer->IsAvailable() || itemOriginal->ShowsUnavailable()) AddView(*offer);
  }
  // Added after the offers to come last, and before MakePages so that it counts as a page.
  if (comingsoonItem) Instantiate(*comingsoonItem, &*itemsLayout).SetActive(true);
  if (swipeRect) MakePages();
}

void SaleChainPromotionWindow::AddView(const OfferData& offer) {
  SaleChainItemViewBase& view = Instantiate(*itemOriginal, &*itemsLayout);
  ShowContent(offer.ImagePrefabName, *view.imagePlaceHolder);
  view.Init(offer);
  view.buyButton->OnBought.Add(this, [this] { Close(); });
}

// The first and the last page can come to rest in the middle.
void SaleChainPromotionWindow::MakePages() {
  ScrollView& list = *swipeRect->Object().Find<ScrollView>();
  // Truncated to a whole number: a viewport of 1000 and an item of 701 leave 299, half of which is
  // 149.5, so the margin is 149.
  const float margin =
      std::trunc((list.Viewport().Width() - RectTransform::Of(itemOriginal->Object()).Width()) / 2);
  itemsLayout->Find<LayoutGroup>()->SetPadding({.left = margin, .right = margin});
  // A single tile needs neither swiping nor dots. A window with swipeRect must have
  // swipeDotController too, since it is used in both cases.
  const bool hasPages = itemsLayout->ChildCount() > 1;
  list.SetAxes(hasPages, false);
  SetShown(*swipeDotController, hasPages);
  if (hasPages) swipeDotController->Init(*swipeRect);
}

}  // namespace Ostrel
