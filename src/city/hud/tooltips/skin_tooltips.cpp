/*
 * Puts a button over a building that opens its reskin window, and keeps a list of these tooltips.
 * ShowNewSkin makes one and ties its removal to the end of the building's view. Clear and that tie
 * both go through RemoveTooltip, which takes out the entry before closing the tooltip.
 */
#include "city/hud/tooltips/skin_tooltips.h"

#include "city/config/ground/locations_db.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/map_places.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/map.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(NewSkinTooltip) {
  BASE(AnimatedTooltip);
  FIELD(button);
}

void NewSkinTooltip::Init(Entity& building) {
  AnimatedTooltip::Init();
  entity = building;
  button->OnClick.Add(this, [this] { OpenReskinWindow(*entity); });
  // Places it at once instead of waiting for the next late update.
  OnLateUpdate();
}

void NewSkinTooltip::OnLateUpdate() {
  if (entity && entity->EntityBehaviour) HoverOverMapPoint(Object(), UpperHalfOf(*entity));
}

void SkinsTooltipController::ShowNewSkin(Entity& entity) {
  const Ptr<LocationData>& here = TheMap().CurrentLocation;
  if (!entity.Enabled() || !entity.EntityBehaviour || !here || entity.Location != here->Id) return;
  if (std::ranges::any_of(tooltipsByEntity, [&](const Offer& offer) { return offer.entity == &entity; }))
    return;

  const auto tooltip = ResourcesManagerExt::InstantiatePrefab<NewSkinTooltip>(
      *ResourcesManager::Instance, NewSkinTooltip::PATH_PREFAB, &UIController::Instance->ActionTooltips());
  tooltip->Init(entity);
  tooltipsByEntity.push_back({entity, tooltip});
  // Tied to the tooltip; self is tested because the controller may be gone first.
  entity.OnDestroyEventView.Add(tooltip, [self = Ref(*this)](Entity& gone) {
    if (self) self->RemoveTooltip(gone);
  });
}

void SkinsTooltipController::RemoveTooltip(const Entity& entity) {
  const auto found =
      std::ranges::find_if(tooltipsByEntity, [&](const Offer& offer) { return offer.entity == &entity; });
  if (found == tooltipsByEntity.end()) return;
  // Taken out first, since erase destroys the entry found points to.
  const Ref<NewSkinTooltip> tooltip = found->tooltip;
  tooltipsByEntity.erase(found);
  if (tooltip) tooltip->Close();
}

void SkinsTooltipController::Clear(int entityId) {
  // Loops over a copy, because RemoveTooltip erases from the list and would invalidate the
  // iterators.
  for (const Offer& offer : std::vector(tooltipsByEntity)) {
    if (offer.entity && offer.entity->Id() == entityId) RemoveTooltip(*offer.entity);
  }
}

}  // namespace Ostrel
