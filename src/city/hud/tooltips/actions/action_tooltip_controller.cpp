/*
 * Decides which action tooltip is up, and for which target. A request goes from the controller to
 * one of two holders, which first clears away or queues behind the present tooltip, then lets the
 * target build the new one from a prefab loaded at the start. The closing events of the tooltip
 * lead back into the holder: the start of closing frees the place, and the end of it opens what
 * was waiting for that target. Placing and cooldowns reach the same path through events subscribed
 * in the controller's constructor.
 */
#include "city/hud/tooltips/actions/action_tooltip_controller.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/move_action.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/event_manager.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"
#include "core/resources/resources_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

// Connecting kinds are settled first, so whether they rotate or can be stored does not matter for
// them. For the others, a kind that is both storable and rotatable gets DeleteRotate while moving
// and PlaceRotate while placing.
ActionTooltipType TooltipOfMove(const EntityMapData& kind, MoveEntityAction action) {
  using enum ActionTooltipType;
  const bool isMoving = action == MoveEntityAction::Moving;
  // An id of zero counts as no connection, just like an empty one.
  if (kind.SmartConnectionId && std::to_underlying(*kind.SmartConnectionId) > 0)
    return isMoving ? DeleteRoads : Place;
  if (!isMoving) return kind.IsRotatable ? PlaceRotate : Place;
  if (kind.IsStorable) return kind.IsRotatable ? DeleteRotate : Delete;
  return kind.IsRotatable ? MoveRotate : Move;
}

}  // namespace

ActionTooltipHolder::ActionTooltipHolder() = default;
ActionTooltipHolder::~ActionTooltipHolder() = default;

void ActionTooltipHolder::LoadType(ActionTooltipType type) {
  // A failed load is stored as null too, so GetPrefab returns an empty Ref for it and
  // CreateTooltip reports the type.
  actionTooltipsPrefabs[type] = ResourcesManager::Instance->TryLoadAsset<Template>(
      std::string(ACTION_TOOLTIPS_PREFABS_PATH) + ToText(type));
}

Ref<ActionTooltip> ActionTooltipHolder::GetPrefab(ActionTooltipType type) const {
  // at() throws for a type that was not loaded into this holder, so requests have to come through
  // the holder that HolderOf names.
  const Ptr<Template>& prefab = actionTooltipsPrefabs.at(type);
  return prefab ? prefab->Root().Find<ActionTooltip>() : Ref<ActionTooltip>();
}

void ActionTooltipHolder::OnMoveActionStart(EntityBehaviour& entityBehaviour, MoveEntityAction action) {
  CreateTooltip(TooltipOfMove(entityBehaviour.Entity->Data->MapData, action), *entityBehaviour.TooltipHelper);
}

void ActionTooltipHolder::CreateTooltip(ActionTooltipType type, ITooltipTarget& tooltipTarget) {
  if (tooltip_ && !MakeWayFor(type, tooltipTarget)) return;
  const Ref<ActionTooltip> prefab = GetPrefab(type);
  if (!prefab) return Vestra::Report::Error("base tooltip is null for " + ToText(type));

  tooltip_ = tooltipTarget.CreateTooltip(type, *prefab);
  if (!tooltip_ || tooltip_->Object().IsDoomed()) {  // it has found nothing to show
    tooltip_ = nullptr;
    type_.reset();
    return;
  }
  // Listeners to this event already find the new Tooltip(), while its type and target are set only
  // further down. OnTooltipChanged comes last, when all three agree.
  OnTooltipStartOpening();
  tooltip_->OnOpened.Add(this, [this](AnimatedTooltip& opened) {
    // The opening may end after another tooltip has taken the place, so only the present one is
    // passed on.
    if (tooltip_ && &*tooltip_ == &opened) OnTooltipOpened(*tooltip_);
  });
  tooltip_->OnStartClose.Add(this, &ActionTooltipHolder::OnStartClose);
  // The target is captured here because OnStartClose has already cleared currentTooltipTarget by
  // the time the closing ends.
  tooltip_->OnClosed.Add(this, [this, target = Ref(tooltipTarget)] {
    if (target) OnClosed(*target);
  });
  currentTooltipTarget = tooltipTarget;
  type_ = type;
  OnTooltipChanged();
}

// False when the new one has to wait, or is there already.
bool ActionTooltipHolder::MakeWayFor(ActionTooltipType type, ITooltipTarget& target) {
  // Called only while tooltip_ is set. With Move up for a target, Move again changes nothing,
  // Delete for that target closes Move and waits, and Delete for another target closes Move and
  // opens at once, unless that target's own last tooltip is still closing.
  const bool isCurrent = currentTooltipTarget.Get() == &target;
  if (isCurrent && type_ == type) return false;
  if (isCurrent || Vestra::Contains(closingTooltips, Ptr(target))) {
    // The request is noted before Close, so that OnClosed finds it however soon the closing ends.
    nextTooltipType = type;
    nextTooltipTarget = target;
    if (isCurrent) tooltip_->Close();
    return false;
  }
  // A direct change of target drops whatever was still waiting.
  nextTooltipTarget = nullptr;
  // ActionTooltip::OnClose plays whatever this field holds, so it has to be silenced before Close.
  tooltip_->CloseSound = AudioClipType::None;
  tooltip_->Close();
  return true;
}

void ActionTooltipHolder::OnStartClose(AnimatedTooltip& closing) {
  // A tooltip that has already been replaced must not clear the state of its successor.
  if (!tooltip_ || &*tooltip_ != &closing) return;
  currentTooltipTarget->OnStartClose();
  Vestra::AddIfNotContained(closingTooltips, currentTooltipTarget);
  // Fired before the fields are cleared, since listeners may still ask for the closing Tooltip().
  OnTooltipClosing();
  tooltip_ = nullptr;
  type_.reset();
  currentTooltipTarget = nullptr;
  OnTooltipChanged();
}

void ActionTooltipHolder::OnClosed(const Ptr<ITooltipTarget>& target) {
  std::erase(closingTooltips, target);
  if (target != nextTooltipTarget) return;
  // Cleared before the call, so that the same request cannot be served twice. The type may stay,
  // as it counts only together with a target.
  nextTooltipTarget = nullptr;
  CreateTooltip(*nextTooltipType, *target);
}

ActionTooltipController::ActionTooltipController() {
  // Each type goes into the holder that will later be asked for it.
  for (const ActionTooltipType type : ValuesOf<ActionTooltipType>()) HolderOf(type).LoadType(type);

  EntityPlaceManager& placing = *TheMap().EntityPlaceManager;
  placing.OnPlaceEntityFromShop.Add(
      this, [this](EntityBehaviour& placed) { OnMoveActionStart(placed, MoveEntityAction::Placing); });
  for (auto* source : {&placing.OnPlaceEntityFromItem, &placing.OnPlaceEntityFromWarehouse}) {
    source->Add(this,
                [this](EntityBehaviour& placed) { OnMoveActionStart(placed, MoveEntityAction::Placing); });
  }
  TheEvents().OnEntityStateChanged.Add(this, &ActionTooltipController::OnEntityStateChanged);
  for (const auto& holder : {actionTooltipContainer, expansionTooltipContainer}) {
    holder->OnTooltipChanged.Add(this, [] {
      if (const auto& hud = UIController::Instance->Hud()) hud->CheckEditorModeChange();
    });
  }
}

ActionTooltipHolder& ActionTooltipController::HolderOf(ActionTooltipType type) const {
  return type == ActionTooltipType::BuyExpansion ? *expansionTooltipContainer : *actionTooltipContainer;
}

void ActionTooltipController::CreateTooltip(ActionTooltipType type, ITooltipTarget& tooltipTarget) {
  using enum ActionTooltipType;
  HolderOf(type).CreateTooltip(type, tooltipTarget);
  // This is the type in the action holder, not the expansion one. Opening BuyExpansion therefore
  // closes a CooldownSpeedUp beside it but leaves a Move alone.
  const std::optional<ActionTooltipType> beside = CurrentTooltipType();
  const bool asksForPayment = beside == SpeedUp || beside == CooldownSpeedUp || beside == RemoveObstaclePrice;
  if (type == BuyExpansion && Tooltip() && asksForPayment) Tooltip()->Close();
}

// A building in hand would lose the buttons that put it down.
void ActionTooltipController::OnEntityStateChanged(Entity& entity, EntityState& state) {
  if (TheEntityActions().SelectedEntity()) return;
  // The cast gives null for every state but a cooldown, so other changes open nothing.
  if (entity.EntityBehaviour && dynamic_cast<CooldownState*>(&state))
    CreateTooltip(ActionTooltipType::CooldownSpeedUp, *entity.EntityBehaviour->TooltipHelper);
}

ActionTooltipController& TheActionTooltips() { return *TooltipController::Instance->ActionTooltipController; }

}  // namespace Ostrel
