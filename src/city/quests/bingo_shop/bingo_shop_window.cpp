/*
 * Shows a running shop as a window with one card for each offer, a counter for each currency and a
 * hint tooltip. Fill builds all of it once: TemplateFor picks the prefab, and TryCreateItem makes
 * the card, stores it in items and gives it its data. The tutorial step later searches the same
 * items to lead the player to a card, or opens the tooltip instead.
 */
#include "city/quests/bingo_shop/bingo_shop_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo_shop/bingo_shop_hints.h"
#include "city/quests/bingo_shop/bingo_shop_items.h"
#include "city/tutorials/hole.h"
#include "city/windows/lists/jump_to.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using BingoShopItems::BaseItem;
using BingoShopItems::IBaseItem;

DESCRIBE(BingoShopPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(entityItemPrefab, currencyItemPrefab, chestItemPrefab, blueprintItemPrefab, resourceCounterPrefab,
         hintTooltipPrefab, layout, resourcesLayout, hintButton, hintTooltipPlace, scrollRect);
}

void BingoShopPromotionWindow::Fill() {
  InitOwnedWidgets(Object(), *this);
  if (Shop().BingoShopWindowFirstOpen()) {
    Shop().SetBingoShopWindowFirstOpenDone();
    // A prefab may lack the tooltip's place, and then the first opening passes without a hint.
    if (hintTooltipPlace) ShowHintTooltip(true);
  }
  if (hintButton) hintButton->OnClick.Add(this, [this] { ShowHintTooltip(false); });
  for (const BingoShopOffer& offer : Shop().Offers) {
    // Each offer has its own try, so one with bad data, such as an entity missing from the
    // database, is reported and left out while the others still appear.
    try {
      TryCreateItem(offer);
    } catch (...) {
      Vestra::Report::Error(std::current_exception());
    }
  }
  for (const ResourceType& currency : Shop().Resources)
    Instantiate(*resourceCounterPrefab, &*resourcesLayout).Find<ResourceCounter>()->Init(currency, false);
  // Once an entity is taken from a shop the window has to make way for the map.
  TheMap().EntityPlaceManager->OnPlaceEntityFromShop.Add(this, [this] { Close(); });
  Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Opened);
}

void BingoShopPromotionWindow::OnClose() {
  Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Closed);
  PromotionWindow::OnClose();
}

// An empty result means no card, and is the normal answer for an entity the city can build no more
// of. Missing entity data or a missing entity or blueprint prefab raises instead, which Fill
// reports.
Ptr<Template> BingoShopPromotionWindow::TemplateFor(const BingoShopOffer& offer) const {
  if (offer.Type == OfferType::Chest) return chestItemPrefab;
  if (offer.Type == OfferType::Award) return currencyItemPrefab;
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(offer.Id);
  if (!entity) Raise("offer's entity does not exist, entity id: {} (maybe it's hidden on mobile)", offer.Id);
  if (!OwnCity().CanBuildMore(*entity)) return {};
  const bool isForSale = offer.Type == OfferType::Entity;
  const Ptr<Template> prefab = isForSale ? entityItemPrefab : blueprintItemPrefab;
  if (!prefab)
    Raise("BingoShopPromotionWindow: CreateItem: {} not specified",
          isForSale ? "entityItemPrefab" : "blueprintItemPrefab");
  return prefab;
}

void BingoShopPromotionWindow::TryCreateItem(const BingoShopOffer& offer) {
  const Ptr<Template> prefab = TemplateFor(offer);
  if (!prefab) return;
  SceneObject& item = Instantiate(*prefab, &*layout);
  // The name joins type and id, so that the chest offer 12 becomes "Chest12".
  item.SetName(Format("{}{}", NameOf(offer.Type), offer.Id));
  items.emplace_back(item.Find<IBaseItem>())->SetData(Shop(), offer, *this);
}

void BingoShopPromotionWindow::UpdateItemsByCondition(OfferConditionType type) {
  // Blueprint cards are not BaseItems; the cast gives null for them and they are passed over.
  for (const auto& item : items)
    if (auto* forSale = dynamic_cast<BaseItem*>(&*item)) forSale->UpdateByCondition(type);
}

// A tap anywhere else closes it.
void BingoShopPromotionWindow::ShowHintTooltip(bool firstOpen) {
  // Closes an earlier tooltip first, so that there is one panel at most and the two members always
  // point to the latest.
  CloseHintTooltip();
  blockPanel = SceneObject::Make("blockPanel", &*hintTooltipPlace);
  // Twice the screen's size lets the panel reach past its edges even when the tooltip's place is
  // far from the middle.
  blockPanel->Add<RectTransform>().SetSize(UIController::Instance->Size() * 2);
  blockPanel->Add<Image>().SetColor(Color::Clear);
  blockPanel->Add<Button>().OnClick.Add(this, &BingoShopPromotionWindow::CloseHintTooltip);
  // The tooltip is a child of the panel, so it lies above it and goes away with it.
  hintTooltip = Instantiate(*hintTooltipPrefab, &*blockPanel).Find<BingoShopHintTooltip>();
  hintTooltip->Init(Shop(), firstOpen);
}

void BingoShopPromotionWindow::CloseHintTooltip() {
  // Either may be empty, as on the first call from ShowHintTooltip.
  if (hintTooltip) hintTooltip->Close();
  if (blockPanel) blockPanel->Destroy();
}

// --- TutorialStep

void BingoShopPromotionWindow::TutorialStep::OnStartWindowStep() {
  auto& shop = dynamic_cast<BingoShopPromotionWindow&>(*window);
  // A blueprint card has no buy button to lead to, and the cast to BaseItem in LeadToOffer would
  // fail on it.
  if (offerType == OfferType::Blueprint)
    return AssertAndEnd(
        Format("BingoShopPromotionWindow: Tutor: not implemented for type {}", NameOf(*offerType)));
  if (offerType) return LeadToOffer(shop);
  shop.ShowHintTooltip(false);
  // Only the paged tooltip can turn to an item's page. Any other is shown as it is, and the step
  // finishes at once either way.
  auto* paged = dynamic_cast<BingoShopPagedHintTooltip*>(shop.hintTooltip.Get());
  if (paged && tooltipItemId) paged->SetPageForItem(*tooltipItemId);
  Finish();
}

void BingoShopPromotionWindow::TutorialStep::LeadToOffer(BingoShopPromotionWindow& shop) {
  const auto found = std::ranges::find_if(shop.items, [&](const auto& item) {
    // Hidden cards are skipped, since the player could not buy from them. Without an offerId each
    // card is compared with its own id, so the first visible one of the type is taken.
    return item->Type() == offerType && item->Object().IsActive() &&
           item->Id() == offerId.value_or(item->Id());
  });
  // With no such card there is nothing to wait for, and the step ends rather than holding up the
  // tutorial.
  if (found == shop.items.end()) return Finish();
  auto& item = dynamic_cast<BaseItem&>(**found);
  // Fill may have opened the hint on the first opening, and its panel would catch the taps meant
  // for the card.
  if (shop.blockPanel) shop.blockPanel->Destroy();
  UnlockChildren({shop.Object()});
  // From here on the step lasts until the card reports a purchase through OnBuy.
  item.OnBuy.Add(this, &TutorialStep::Finish);
  JumpTo(item.Object());

  const RectTransform& button = RectTransform::Of(item.BuyButton().Object());
  // Takes the middle of the button in the window's coordinates, and its sign picks the side for
  // the arrow. An x of 120 gives 45 and a holder at 0, an x of -120 gives -45 and a holder at 1;
  // exactly 0 counts as left.
  const bool isOnTheRight = button.RectIn(shop.Object()).At({0.5f, 0}).x > 0;
  Hole& hole = CreateHole();
  hole.SetTo(
      item.BuyButton(),
      {.side = isOnTheRight ? 45.f : -45.f, .canPass = CanPass, .area = RectTransform::Of(item.Object())});
  hole.SetArrowHolderPos(button, {isOnTheRight ? 0.f : 1.f, 1});
}

}  // namespace Ostrel
