/*
 * Fills the parts of offer windows that show what an offer contains and what a building yields.
 * OfferContents parts a list of awards into one main gift and a limited row of cells, and the main
 * gift also feeds the building hint if it is a building. AwardsWindowImage puts awards into
 * elements already in the layout and passes over buildings. YieldList makes one YieldElement for
 * each rate and looks up the date on which that yield ends. Many parts of a layout are optional
 * and are tested before use.
 */
#include "city/offer_windows/widgets/offer_contents.h"

#include "city/config/entities/entity_data.h"
#include "city/config/goods/production.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/message_controller.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/hud/widgets/info_panels.h"
#include "city/hud/widgets/resource_element.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

// Gives null for anything that is not a building, and the callers use that as their test.
Ptr<EntityData> BuildingIn(const Resource& award) {
  const auto* item = dynamic_cast<const ItemResource*>(&award);
  return item && item->IsEntityResource() ? item->ToEntityResource()->EntityData : nullptr;
}

// Searches the building's productions for loot of this type that has an end date. Loot without a
// date is passed over, the first dated match decides, and an empty result means that no end is
// known.
std::optional<DateTime> LastDayOf(const ResourceType& yielded, const EntityData& building) {
  for (const auto& [_, production] : building.BuildingData->Productions) {
    for (const Loot& loot : production->Outcoming) {
      if (loot.DateFinishUtc && loot.Resource->ResourceType() == yielded) return loot.DateFinishUtc;
    }
  }
  return {};
}

}  // namespace

DESCRIBE(EntityHintButton) {
  BASE(Component);
  FIELDS(tipPrefab, tipLayout);
  OPERATIONS(ShowHint);
}

void EntityHintButton::SetEntity(Ptr<EntityData> entity) {
  entityData = std::move(entity);
  // Without a building there is nothing to explain, so the button hides itself. ShowHint relies on
  // this, as it reads entityData without asking.
  Object().SetActive(static_cast<bool>(entityData));
}

void EntityHintButton::ShowHint() {
  ResourcesManagerExt::TryInstantiatePrefab(tipPrefab, &*tipLayout)
      ->Find<DropTooltip>()
      ->Init(*entityData, {Object()});
}

// --- Awards

DESCRIBE(OfferContents) {
  BASE(Component);
  FIELDS(layout, propGiftsElement, slots, mainGiftIs, mianGift, giftName, tip);
}

void OfferContents::Show(const ActionData& action) { Show(action.Awards.value_or(Resources())); }

void OfferContents::Show(const Resources& awards) {
  Resources cells;
  Ptr<Resource> mainGift;
  for (int index = 0; const Ptr<Resource>& award : awards) {
    // The index moves on for each award, main gift or not, so it is the position in the whole list
    // and not in the cells.
    if (IsMainGift(*award, index++)) {
      mainGift = award;
    } else if (std::ssize(cells) < slots) {
      cells.push_back(award);
    }
  }
  propGiftsElement->AddAll(cells, *layout);
  ShowMainGift(mainGift);
}

// Call it after Show, since it reaches only the cells that exist by then.
void OfferContents::SetCountOutlines(const Color& color) {
  for (const auto& cell : layout->FindAllBelow<PropGiftsElement>()) cell->SetCountOutline(color);
  if (mianGift) mianGift->SetCountOutline(color);
}

bool OfferContents::IsMainGift(const Resource& award, int index) const {
  switch (mainGiftIs) {
    case MainGift::First:
      return index == 0;
    case MainGift::Entity:
      return static_cast<bool>(BuildingIn(award));
    case MainGift::Item:
      return award.Type == AwardType::item;
    // With 4 slots and 5 awards, indexes 0 to 3 fill the cells and index 4 becomes the main gift.
    // With 4 awards or fewer there is none.
    case MainGift::BeyondSlots:
      return index >= slots;
    case MainGift::None:
      break;
  }
  return false;
}

void OfferContents::ShowMainGift(const Ptr<Resource>& award) {
  // Passes null when there is no main gift or it is not a building, which hides the hint.
  if (tip) tip->SetEntity(award ? BuildingIn(*award) : nullptr);
  // Shown or hidden on every call, so a main gift from an earlier Show does not stay behind.
  if (mianGift) SetShown(*mianGift, static_cast<bool>(award));
  if (mianGift && award) mianGift->Init(*award);
  if (giftName)
    giftName->SetText(award ? Localization::GetResourceLoc(award->ResourceType(), award->Count()) : "");
}

DESCRIBE(AwardsWindowImage) {
  BASE(Component);
  FIELDS(resourceElements);
}

void AwardsWindowImage::Init(const ActionData& actionData) {
  auto element = resourceElements.begin();
  for (const Ptr<Resource>& award : actionData.Awards.value_or(Resources())) {
    // A building is skipped without using up an element. With two elements, a building followed by
    // A, B and C shows A and B; elements left over are not touched.
    if (element != resourceElements.end() && !BuildingIn(*award))
      (*element++)->Init(*award, ResourceElementType::small);
  }
}

// --- Yields

DESCRIBE(YieldElement) {
  BASE(Component);
  FIELDS(image, count, tillDateField, itemDetailsButton, showResourcesWithPlus);
  OPERATIONS(ShowTooltip);
}

// The date of an item stands in its details.
void YieldElement::Init(const ResourceRate& rate, std::optional<DateTime> tillDate) {
  Object().SetActive(true);
  IconsManager::Instance->SetResourceToIcon(*image, rate.ResourceType);
  if (const auto outline = count->Object().Find<OutlineEffect>()) {  // without one it stands on paper, in ink
    const AwardColor colors = MessageController::Instance->GetColorByType(rate.ResourceType.Type);
    count->SetColor(colors.colorText);
    outline->SetColor(colors.colorOutLine);
  }
  count->SetText((showResourcesWithPlus ? "+" : "") + rate.Rate.ToString());
  const bool isItem = rate.ResourceType.Type == AwardType::item;
  const std::string till = tillDate ? Localization::GetTillDate(*tillDate) : "";
  // Only yields that are not items show the date beside the count.
  SetShown(*tillDateField, tillDate && !isItem);
  tillDateField->SetText(till);
  itemDetailsButton->SetActive(isItem);
  // The name and the date are joined by InReadingOrder, so that the order also holds in languages
  // written from right to left. Without a date the name stands alone.
  if (isItem)
    details_ =
        InReadingOrder({Localization::GetResourceLoc(rate.ResourceType, 1), tillDate ? " " : "", till});
}

void YieldElement::ShowTooltip() { HintPanel::CreateExerciseHint(*itemDetailsButton, details_); }

DESCRIBE(YieldList) {
  BASE(Component);
  FIELDS(layout, elementPrefab, title);
}

void YieldList::Show(const EntityData& entity, const EntityYield& yield) {
  const std::optional<std::string> bonus = DecorBonusText(entity);
  // A decoration's bonus is reason enough to show the list, even with no rates at all. With
  // neither, the whole object is hidden.
  Object().SetActive(bonus || !yield.Rates.empty());
  // The bonus takes the place of the time text when there is one.
  title->SetText(bonus.value_or(yield.ForTimeText()));
  for (const ResourceRate& rate : yield.Rates)
    Instantiate(*elementPrefab, &*layout).Init(rate, LastDayOf(rate.ResourceType, entity));
}

}  // namespace Ostrel
