/*
 * Fills the cards of the bingo shop's offers and carries out their purchases. SetData stores the
 * promotion, the offer and the window, then runs Init; for the cards that sell, this hooks both
 * buttons to Buy, lets Fill show the contents and price, and sets whether the card is active.
 * Currencies and chests are bought in tasks that can outlive the card and end in an award window,
 * while an entity is handed to the map for placing. A blueprint card only informs.
 */
#include "city/quests/bingo_shop/bingo_shop_items.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/chest_data.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ways_out.h"
#include "city/hud/widgets/entity_card.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/offer_windows/billing_controller.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo_shop/bingo_shop_award_windows.h"
#include "city/quests/bingo_shop/bingo_shop_window.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/event_system.h"
#include "ui/screens/no_money_note.h"

namespace Ostrel::BingoShopItems {

using namespace platform;

DESCRIBE(IBaseItem) { BASE(Component); }

void IBaseItem::SetData(BingoShopPromotion& shop, const BingoShopOffer& shown, BaseWindow& owner) {
  promotion = shop;
  offer = shown;
  window = owner;
  // Init reads the offer and its promotion, so it must come after they are set.
  Init();
}

DESCRIBE(BaseItem) {
  BASE(IBaseItem);
  FIELDS(button, bgBbutton, priceItemPrefab, priceLayout);
}

void BaseItem::Init() {
  for (const auto& buying : {button, bgBbutton}) {
    buying->OnClick.Add(this, [this] {
      // Listeners hear of the click before the purchase begins, even if Buy then comes to nothing.
      OnBuy();
      Buy();
    });
  }
  Fill();
  UpdateActiveState();
}

void BaseItem::UpdateByCondition(OfferConditionType type) {
  // Offers with no condition, or with one of another type, stay as they are.
  if (offer->Condition && offer->Condition->Type == type) UpdateActiveState();
}

void BaseItem::ShowPrice(Resources asked) {
  // Kept in the member, which UpdateButton reads again when the player's resources change. Price
  // elements are added to the layout, not replaced, so call this once for a card.
  price = std::move(asked);
  for (const auto& part : price)
    Instantiate(*priceItemPrefab, &*priceLayout)
        .Find<NeedResourceElement>()
        ->Init(*part, ResourceElementType::price, true);
  TheCurrencies().ObserveHaveResources(price).Subscribe(this, [this](bool) { UpdateButton(); });
}

void BaseItem::UpdateButton() const {
  // A hidden price counts as affordable; a free chest relies on this.
  ShowWhetherAffordable(button->Object(),
                        !priceLayout->IsSwitchedOn() || TheCurrencies().HaveResources(price));
}

// --- CurrencyItem

DESCRIBE(CurrencyItem) {
  BASE(BaseItem);
  FIELDS(priceField, loader, imageLayout, titleTextField);
}

bool CurrencyItem::IsIAP() const { return !actionData->GooglePlayIAP.empty(); }

void CurrencyItem::Fill() {
  actionData = TheDataBase().GetNonNullActionData(Id());
  ResourcesManagerExt::InstantiatePrefab<AwardsWindowImage>(
      *ResourcesManager::Instance, promotion->GetImagePrefabPath(*offer), &*imageLayout)
      ->Init(*actionData);
  titleTextField->SetAsLangKey(offer->TitleLocKey);
  // A store item waits until the store is ready; one sold for resources shows its price at once.
  SetWaitingState(IsIAP());
  if (IsIAP()) return FollowStore();
  ShowPrice(actionData->NeedResources.value_or(Resources()));
}

void CurrencyItem::FollowStore() {
  BillingController& store = *BillingController::Instance;
  // The event names a product, and each card answers only to its own.
  store.OnPurchaseStarted.Add(this, [this](const std::string& product) {
    if (product == actionData->GooglePlayIAP) SetWaitingState(true);
  });
  store.OnPurchaseResult.Add(this, [this](const std::string& product) {
    if (product == actionData->GooglePlayIAP) SetWaitingState(false);
  });
  store.OnInitialized.Add(this, &CurrencyItem::OnInitialized);
  // The store may have been ready before this card subscribed.
  if (store.IsInitialized) OnInitialized();
}

void CurrencyItem::OnInitialized() {
  const BillingController& store = *BillingController::Instance;
  priceField->SetText(OfferBuyButton::GetPrice(actionData->GooglePlayIAP));
  Vestra::NoMoneyNote::ShowWith(*priceField);
  // A purchase result that the store still holds for this product keeps the card waiting.
  SetWaitingState(static_cast<bool>(store.GetPurchaseResult(actionData->GooglePlayIAP)));
}

void CurrencyItem::SetWaitingState(bool waiting) {
  // Shows one thing at a time: the loader, the store's price or the price in resources. A waiting
  // card has both buttons off, so a second click starts no second purchase.
  loader->SetActive(waiting);
  priceField->Object().SetActive(!waiting && IsIAP());
  priceLayout->SetActive(!waiting && !IsIAP());
  for (const auto& buying : {button, bgBbutton}) buying->SetInteractable(!waiting);
}

// Owned by the profile controller and not by the card, which may be destroyed before the purchase
// is done.
void CurrencyItem::Buy() { BuyRoutine(*this).OwnedBy(ProfileController::Instance); }

// A purchase goes on when the shop has been closed.
Task<> CurrencyItem::BuyRoutine(Ref<CurrencyItem> item) {
  // What is needed after the wait is copied first, for the card may be gone by then.
  const Ptr<BingoShopPromotion> shop = item->promotion;
  const std::string title = item->offer->TitleLocKey;
  const bool isFromStore = item->IsIAP();
  item->SetWaitingState(true);
  const std::optional<Resources> awards = co_await shop->BuyAward(item->actionData);
  // An empty reference means that the card has been destroyed; the awards are shown all the same.
  if (item) {
    item->SetWaitingState(false);
    item->UpdateActiveState();
  }
  if (!awards) co_return;
  if (isFromStore) {
    TheWindows().OpenWindowOnTop(BingoShopPurchaseWindow::Data(title, *awards, *shop));
  } else {
    TheWindows().OpenWindowOnTop(
        BingoShopChestAwardWindow::Data(*awards, shop->Resources, shop->ChestAwardWindowPrefabPath()));
  }
}

// --- ChestItem

DESCRIBE(ChestItem) {
  BASE(BaseItem);
  FIELDS(awardItemPrefab, awardsLayout, iconImage, titleTextField, freeLable, waitingSpinner);
}

void ChestItem::Fill() {
  const Ptr<ChestData> chest = TheProfile().ChestsManager->GetChestData(Id());
  if (!chest) Raise("The bingo shop offers the chest {}, which does not exist", Id());
  ShowPrice(chest->Price.value_or(Resources()));
  for (const ResourceRate& award : chest->AvailableAwards) {
    const auto element = Instantiate(*awardItemPrefab, &*awardsLayout).Find<ResourceElement>();
    IconsManager::Instance->SetResourceToIcon(*element->Image, award.ResourceType);
    element->Count->SetText(award.Rate.ToString());
  }
  IconsManager::Instance->SetChestIconToImage(*iconImage, offer->ImageName);
  if (titleTextField) titleTextField->SetAsLangKey(offer->TitleLocKey);
  UpdatePrice();
}

void ChestItem::UpdatePrice() {
  const bool isFree = TheProfile().ChestsManager->HasFree(Id());
  freeLable->SetActive(isFree);
  priceLayout->SetActive(!isFree);
  // Comes last, because it reads whether the price layout is switched on.
  UpdateButton();
}

void ChestItem::SetWaiting(bool waiting) {
  waitingSpinner->SetWaiting(waiting);
  bgBbutton->SetInteractable(!waiting);
}

void ChestItem::Buy() { BuyRoutine(*this).OwnedBy(ProfileController::Instance); }

Task<> ChestItem::BuyRoutine(Ref<ChestItem> item) {
  const Ptr<BingoShopPromotion> shop = item->promotion;
  item->SetWaiting(true);
  const auto opening = TheProfile().ChestsManager->TryToBuyChest(item->Id(), false, shop->Ends());
  if (const std::optional<Resources> awards = co_await *opening) {
    // Looks for the shop when the award window calls back, not now: the player may have left it,
    // and then the cast gives null and nothing is updated.
    const auto showNewOffers = [] {
      if (auto* window = dynamic_cast<BingoShopPromotionWindow*>(TheWindows().CurrentWindow().Get()))
        window->UpdateItemsByCondition(OfferConditionType::ChestBought);
    };
    TheWindows().OpenWindowOnTop(BingoShopChestAwardWindow::Data(
        *awards, shop->Resources, shop->ChestAwardWindowPrefabPath(), {shop, showNewOffers}));
  }
  // Only the card's own refresh is left from here on, so a destroyed card needs nothing more.
  if (!item) co_return;
  item->SetWaiting(false);
  // The purchase may have used up the free chest, so the price can come back.
  item->UpdatePrice();
  item->UpdateActiveState();
}

// --- EntityItem

DESCRIBE(EntityItem) {
  BASE(BaseItem);
  FIELDS(entityCard, limitTextField, hintButton, priceResourceTutorialButton, buyAwardLayout,
         buyAwardIconImage, buyAwardCountTextField);
}

void EntityItem::Fill() {
  entityData = TheDataBase().GetEntityData(Id());
  entityCard->SetData(*entityData);
  // The offer's own price goes before the entity's usual one; if both are missing, the list is
  // empty.
  ShowPrice(offer->Price ? *offer->Price : entityData->ShopData.value().Price.value_or(Resources()));
  SetLimit();
  SetBuyAward();
  hintButton->Object().SetActive(!IsAvailableInCurrentLocation());
  hintButton->OnClick.Add(this, &EntityItem::ShowLocationHint);
  // The tour goes by the first part of the price, so an empty price gets none.
  if (!priceResourceTutorialButton || price.empty()) return;
  priceResourceTutorialButton->OnClick.Add(
      this, [this] { TheTutorials().StartTutorial(New<ResourceTutorial>(*price.front())); });
}

void EntityItem::SetLimit() {
  limitTextField->Object().SetActive(offer->Limit.has_value());
  if (!offer->Limit) return;
  // Copies the offer and counts anew whenever the text is asked for: 1 bought of 3 gives current 1
  // and total 3.
  limitTextField->SetAsFunc([shop = Ref(*promotion), limited = *offer] {
    return Localization::LocEx(
        "#BOUGHT_OUT", JsonObject{{"current", shop->GetBoughtCount(limited)}, {"total", limited.Limit}});
  });
}

Ptr<Resource> EntityItem::GetBuyAward() const {
  // An award of the offer replaces that of the entity, and only the first of a list is shown.
  if (offer->OnBuyAwards && !offer->OnBuyAwards->empty()) return offer->OnBuyAwards->front();
  const auto& own = entityData->ShopData.value().OnBuyAwards;
  return own && !own->empty() ? own->front().Resource : nullptr;
}

void EntityItem::SetBuyAward() {
  const Ptr<Resource> award = GetBuyAward();
  buyAwardLayout->SetActive(static_cast<bool>(award));
  if (!award) return;
  buyAwardCountTextField->SetText(Format("+{}", award->Count()));
  IconsManager::Instance->SetResourceToIcon(*buyAwardIconImage, *award);
}

bool EntityItem::IsAvailableInCurrentLocation() const {
  return entityData->MapData.IsAllowedInLocation(TheMap().CurrentLocation->Id);
}

void EntityItem::ShowLocationHint() {
  HintPanel::CreateLocationHint(hintButton->Object(), *entityData, false);
}

void EntityItem::Buy() {
  // Where the entity is not allowed, the click explains instead of buying.
  if (!IsAvailableInCurrentLocation()) return ShowLocationHint();
  if (TheMap().IsExpedition()) window->Close();
  // Nothing is charged here; the offer goes to the placing together with its price.
  TheMap().EntityPlaceManager->PlaceEntityFromShop(
      promotion->CreateEntityPlaceShopOffer(*offer, *entityData, price));
}

// --- BlueprintItem

DESCRIBE(BlueprintItem) {
  BASE(IBaseItem);
  FIELDS(entityCard, helpButton, helpLayout);
}

// Overrides IBaseItem directly, so this card has no price and no buying.
void BlueprintItem::Init() {
  entityCard->SetData(*TheDataBase().GetEntityData(Id()));
  helpLayout->SetActive(false);
  helpButton->OnClick.Add(this, [this] { helpLayout->SetActive(true); });
}

void BlueprintItem::OnUpdate() {
  const Ref<SceneObject> selected = EventSystem::Selected();
  // The help stays while its button, or something else in the card, is selected; a selection
  // elsewhere, or none, hides it at the next update.
  if (!selected || !selected->IsBelow(Object())) helpLayout->SetActive(false);
}

}  // namespace Ostrel::BingoShopItems
