/*
 * Makes the tooltips that hover over an entity or over a piece of land for sale. Both targets
 * instantiate the given prefab under the HUD's action tooltips and then fill the copy. For an
 * entity, the tooltip type decides the text, and while something is being placed, so does whether
 * it came from the warehouse. For land, the cost and a running sale go into the tooltip when the
 * prefab is a BuyExpansionTooltip.
 */
#include "city/feature_windows/action_tooltips/tooltip_targets.h"

#include "city/config/ground/expansions_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/buy_expansion_tooltip.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/discount_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "platform/scenes/copy.h"

namespace Ostrel {

using namespace platform;

namespace {

ActionTooltip& MakeTooltipOf(const ActionTooltip& prefab) {
  return Instantiate(prefab, &UIController::Instance->ActionTooltips());
}

// What is being put down shows its price, or how many more the warehouse has.
void SetPlacingText(ActionTooltip& tooltip, const Entity& entity, const std::string& name) {
  // Something not taken from the warehouse has to be paid for. Without a current price, an empty
  // Resources is set.
  if (!entity.Stored()) {
    tooltip.SetInfo(name);
    return tooltip.SetPrice(TheMap().EntityPlaceManager->CurrentPrice().value_or(Resources()));
  }
  // The number appears from two upwards: with 3 stored the text is built from #OBJECT_COUNT, with
  // 1 it is just the name.
  const int stored = OwnCity().CountEntitiesAtWarehouse(entity.Id());
  tooltip.SetInfo(stored > 1
                      ? Localization::LocEx("#OBJECT_COUNT", JsonObject{{"object", name}, {"count", stored}})
                      : name);
}

void SetText(ActionTooltip& tooltip, ActionTooltipType type, const Entity& entity) {
  const std::string name = Localization::Loc(Localization::GetEntityNameTag(entity.Id()));
  if (type == ActionTooltipType::PlaceRotate || type == ActionTooltipType::Place)
    return SetPlacingText(tooltip, entity, name);
  // This relies on the order of the enum: types after Move get no text here, so moving or
  // inserting values changes which tooltips show a name.
  if (type <= ActionTooltipType::Move) tooltip.SetInfo(name);
}

}  // namespace

EntityTooltipTarget::EntityTooltipTarget(EntityBehaviour& entityBehaviour)
    : entityBehaviour(entityBehaviour) {}

Ref<ActionTooltip> EntityTooltipTarget::CreateTooltip(ActionTooltipType type) {
  // The type must have a prefab, since the result is dereferenced unchecked.
  return CreateTooltip(type, *TheActionTooltips().GetTooltipPrefab(type));
}

Ref<ActionTooltip> EntityTooltipTarget::CreateTooltip(ActionTooltipType type, const ActionTooltip& prefab) {
  Entity& entity = *entityBehaviour->Entity;
  ActiveTooltip = MakeTooltipOf(prefab);
  ActiveTooltip->Init(entity);
  SetText(*ActiveTooltip, type, entity);
  return ActiveTooltip;
}

Ref<ActionTooltip> ExpansionTooltipTarget::CreateTooltip(ActionTooltipType, const ActionTooltip& prefab) {
  constexpr float toMiddleOfLand = 12 * MapUtils::TileHalfSizeY;
  ActionTooltip& tooltip = MakeTooltipOf(prefab);
  // A tooltip of another class is returned as instantiated, without any expansion data.
  if (auto* offer = dynamic_cast<BuyExpansionTooltip*>(&tooltip)) {
    const auto cost = TheExpansions().GetExpansionCostData(id);
    // A cost of 1 cash can't be lowered, so it takes no sale, and neither does land without cost
    // data. In both cases the predicate below turns down every promotion.
    const bool canBeCheaper = cost && cost->Cash > 1;
    const auto sale = ThePromotions().Find<ExpansionSalePromotion>(
        [&](const Promotion& one) { return canBeCheaper && one.Status() == PromotionStatus::started; });
    // The discount is handed over once, so a change in the sale's status closes the tooltip
    // instead of leaving an old offer on show.
    if (sale) sale->OnStatusChanged.Add(offer, [offer = Ref(*offer)] { offer->Close(); });
    offer->Init({.Id = id,
                 .Cost = cost,
                 .Discount = sale ? std::optional(sale->Discount) : std::nullopt,
                 .TooltipWorldPosition = expansionWorldPosition - Vector3(0, toMiddleOfLand, 0)});
  }
  return tooltip;
}

}  // namespace Ostrel
