/*
 * Draws a recipe and its ingredients, and tells whether it can be made. Reuse binds a row to a
 * recipe and fills the ingredient views; UpdateState then compares them with what the player has
 * and may be called again whenever that changes. Making the item is left to the callback given to
 * Reuse, while buying an ingredient or the finished product goes straight to the currency manager.
 * A locked row shows the reason and takes no part in the updates.
 */
#include "city/feature_windows/craft/craft_item.h"

#include "city/config/goods/items_db.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/lists/simple_list.h"
#include "city/hud/widgets/need_resource_widget.h"
#include "city/hud/widgets/resource_element.h"
#include "city/profile/profile_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/window_parts.h"
#include "core/time/time_formatter.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CraftIngredientItem) {
  BASE(Component);
  FIELDS(iconImage, countTextField, priceTextField, completePanel, hintButton, buyButton, tooltipLayout,
         tooltipPrefab);
  OPERATIONS(OnClickBuy, OnClickHint);
}
DESCRIBE(CraftItem) {
  BASE(Component);
  FIELDS(iconImage, nameTextField, timerTextField, priceTextField, countTextField, bonusElement, craftPanel,
         emptyPanel, ingredientsLayout, countContainer, createButton, buyButton, createButtonTextField,
         buyCaption, lockedReasonText);
  OPERATIONS(OnClickBuy, OnClickCreate);
}

// --- An ingredient

void CraftIngredientItem::Reuse(Resource& needed, Vestra::Callback<const ItemResource&> onBought) {
  resource = needed;
  onBought_ = std::move(onBought);
  // Currencies and other resources that aren't items give null here, hence no price, and the buy
  // button stays hidden for them.
  const auto* item = dynamic_cast<const ItemResource*>(&needed);
  const Ptr<Resource> price = item ? item->Data()->Price : Ptr<Resource>();
  canBuy = static_cast<bool>(price);
  priceTextField->SetText(price ? std::to_string(price->Count()) : "");
  IconsManager::Instance->SetResourceToIcon(*iconImage, needed);
}

// Asks for the whole amount needed, not for a single piece.
bool CraftIngredientItem::IsReady() const { return TheCurrencies().HaveResource(*resource); }

void CraftIngredientItem::UpdateState() {
  const int need = resource->Count();
  const bool isReady = IsReady();
  // Items show what is held against the need, other resources the need alone, with the colour
  // telling whether it is met.
  if (resource->Type == AwardType::item) {
    const int have = TheCurrencies().GetResourceCount(resource->ResourceType());
    Utils::SetCounterColorsWithOutline(*countTextField, have, need, false, true);
  } else if (isReady) {
    countTextField->SetText(Format("<color=#c6e745> {}</color>", need));
    Utils::SetOutlineDarkGreen(*countTextField);
  } else {
    countTextField->SetText(std::to_string(need));
    Utils::SetOutlineDarkBlue(*countTextField);
  }
  completePanel->SetActive(isReady);
  // Offered just while something is missing: with 3 of 5 held and a price set it shows, at 5 it
  // gives way to the complete mark.
  buyButton->SetActive(canBuy && !isReady);
}

void CraftIngredientItem::OnClickBuy() {
  // Buys one piece a tap, not all that is missing; with 3 of 5 held it takes two purchases. The id
  // is there because the button shows for items alone.
  const auto one = New<ItemResource>(resource->ResourceType().Id.value(), 1);
  // Takes a copy of the callback, as Reuse may replace the member before the answer comes.
  const auto onResult = [one, onBought = onBought_](BuyResult result) {
    if (result == BuyResult::Success) onBought(*one);
  };
  TheCurrencies().TryToBuyItem(one->ItemId, 1, false, {this, onResult});
}

void CraftIngredientItem::OnClickHint() {
  Instantiate(*tooltipPrefab, &*tooltipLayout).Find<NeedResourceTooltip>()->Init(resource, {hintButton});
}

Ref<Button> CraftIngredientItem::HintButton() const { return hintButton->Find<Button>(); }

// --- A recipe

void CraftItem::Reuse(CraftData& recipe, bool unlocked, Vestra::Callback<CraftData&> onCreate) {
  craftData = recipe;
  isUnlocked = unlocked;
  onCreate_ = std::move(onCreate);
  craftPanel->SetActive(unlocked);
  emptyPanel->SetActive(!unlocked);
  ShowProduct();
  // Ingredient views of an earlier recipe may still be in ingredientItems after this return, so
  // the other methods have to check isUnlocked before reading them. The text is given as a
  // function, which works out the reason when called.
  if (!unlocked)
    return lockedReasonText->SetAsFunc([row = Ref<CraftItem>(*this)] { return row->GetLockedReasonText(); });

  // Keeps the building's id by value, so it doesn't depend on the recipe reference after Reuse
  // returns.
  const auto onBought = [entityId = recipe.EntityId](const ItemResource& item) {
    Analytics::Instance->TrackBuyCraftIngredient(item, entityId);
  };
  SimpleList<CraftIngredientItem> views(*ingredientsLayout);
  views.SetData(recipe.Ingredients, [&](CraftIngredientItem& view, const Ptr<Resource>& ingredient) {
    view.Reuse(*ingredient, {this, onBought});
  });
  // Has to come before UpdateState, which would otherwise judge the recipe by the former views.
  ingredientItems.assign(views.begin(), views.end());
  UpdateState();
}

void CraftItem::ShowProduct() {
  const ItemResource& product = *craftData->Production;
  const Ptr<ItemData> item = product.Data();
  IconsManager::Instance->SetResourceToIcon(*iconImage, product);
  nameTextField->SetText(Localization::Loc(Localization::GetItem(product.ItemId)));
  timerTextField->SetText(TimeFormatter::RunningTimeToString(craftData->Time, RunningTimeFormat::HHMMSS,
                                                             StaticTimeFormat::SHORT));
  // A single piece goes without a number.
  countContainer->SetActive(product.Count() > 1);
  countTextField->SetText(std::to_string(product.Count()));

  const bool isStudied = item->Source == ItemSource::Colledge || item->Source == ItemSource::University;
  createButtonTextField->SetAsLangKey(isStudied ? "#UNIVERCITY_STUDY" : "#CREATE");
  SetShown(*buyButton, static_cast<bool>(item->Price));
  priceTextField->SetText(std::to_string(item->CashPrice));

  // The bonus list may be missing or empty, and front() needs an entry. Just the first bonus is
  // shown.
  const bool hasBonus = craftData->ProductionBonus && !craftData->ProductionBonus->empty();
  SetShown(*bonusElement, hasBonus);
  if (hasBonus) bonusElement->Init(*craftData->ProductionBonus->front(), ResourceElementType::small);
}

std::string CraftItem::GetLockedReasonText() const {
  // A recipe can be locked although the level is reached, as CraftWindow also asks the craft
  // chain. For a level 7 recipe, a player at 7 reads that it isn't available, one at 6 that level
  // 7 is needed.
  if (TheProfile().Level->Value.Get() >= craftData->Level)
    return Localization::Loc("#MOBILE_RECIPE_NOT_AVAILABLE");
  return Localization::LocEx("#NEED #NEED_LEVEL", craftData->Level);
}

void CraftItem::UpdateState() {
  if (!isUnlocked) return;
  for (const Ref<CraftIngredientItem>& ingredient : ingredientItems) ingredient->UpdateState();
  // Without room for the product neither way to it is open, however many ingredients there are.
  const bool hasRoom = TheInventory().CanHaveMore(craftData->Production->ItemId);
  buyButton->SetInteractable(hasRoom);
  buyCaption->SetAsLangKey(hasRoom ? "#CRAFT_NOW" : "#CRAFT_FULL");
  // A recipe with no ingredients passes this test, as all_of is true for an empty list.
  createButton->SetInteractable(hasRoom &&
                                std::ranges::all_of(ingredientItems, &CraftIngredientItem::IsReady));
}

Ref<Button> CraftItem::MissingPart() const {
  if (!isUnlocked) return {};
  // Takes the first in recipe order, so the same gap is pointed at until it is filled.
  const auto missing = std::ranges::find_if_not(ingredientItems, &CraftIngredientItem::IsReady);
  return missing == ingredientItems.end() ? Ref<Button>() : (*missing)->HintButton();
}

// Buys one piece of the product outright, using neither the ingredients nor the workshop's queue.
void CraftItem::OnClickBuy() { TheCurrencies().TryToBuyItem(craftData->Production->ItemId, 1, false); }

}  // namespace Ostrel
