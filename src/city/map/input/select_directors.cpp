/*
 * Decides which obstacles show the price of their removal while one is selected. One director
 * keeps to a single obstacle and, when that is destroyed, moves on to the nearest other one; the
 * other shows a group around the tapped obstacle and lets the selection wander within it. Both may
 * answer an unselection by calling SelectObject for the next obstacle, so their own state has to
 * be in order before that call.
 */
#include "city/map/input/select_directors.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/preparing_states.h"
#include "city/feature_windows/action_tooltips/smart_action_tooltip.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "platform/object/random.h"
#include "platform/ui/input/event_system.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

bool CanBeCleared(const Entity& entity) {
  // The kind is tested first, so DecorData is read of obstacles alone. One already being
  // demolished no longer counts.
  return entity.As<ObstacleEntity>() && entity.EntityBehaviour && !entity.Data->DecorData->IsStatic &&
         !entity.StateAs<DemolishingState>();
}

EntityTooltipTarget& TargetOf(const Entity& entity) { return *entity.EntityBehaviour->TooltipHelper; }

void CloseIfOpen(const Ref<ActionTooltip>& tooltip) {
  if (tooltip) tooltip->Close();
}

// Outside the tooltips' controller, which has room for only one.
Ref<RemoveObstaclePriceTooltip> ShowPalePrice(const Entity& entity) {
  const auto made = TargetOf(entity).CreateTooltip(ActionTooltipType::RemoveObstaclePrice);
  const Ref<RemoveObstaclePriceTooltip> price = made->Object().Find<RemoveObstaclePriceTooltip>();
  price->IsSelected = false;
  return price;
}

}  // namespace

// --- One at a time

void SingleSelectDirector::OnSelected(Entity& entity) {
  TheActionTooltips().CreateTooltip(ActionTooltipType::RemoveObstaclePrice, TargetOf(entity));
  selectedEntity = entity;
}

void SingleSelectDirector::OnUnselected(Entity& entity, UnselectReason unselectReason) {
  // Emptied before the next one is chosen, since that call can set it anew.
  if (!std::exchange(selectedEntity, nullptr)) return;
  if (unselectReason == UnselectReason::Destroy) {
    if (const Ref<Entity> next = NextAfter(entity)) MapInput().SelectObject(ObstacleInputHandler::Of(*next));
  }
  if (entity.EntityBehaviour) CloseIfOpen(TargetOf(entity).ActiveTooltip);
}

// The nearest one of the same expansion, else of all the player's land.
Ref<Entity> SingleSelectDirector::NextAfter(const Entity& removed) {
  const Vector2i here = removed.IsometricData->Position();
  const auto expansionAt = [&](Vector2i cell) {
    return Expansions::GetExpansionIdByPosition(cell, removed.Location);
  };
  const auto remoteness = [&](const Entity& other) {
    const Vector2i there = other.IsometricData->Position();
    // False sorts before true, so an obstacle 9 away in the same expansion beats one 2 away in
    // another.
    return std::pair(expansionAt(there) != expansionAt(here), Vector2i::Distance(here, there));
  };
  Ref<Entity> next;
  for (const Ptr<Entity>& other : TheMap().Entities()) {
    if (other.Get() == &removed || !CanBeCleared(*other)) continue;
    if (!TheMap().Expansions->IsExpansionUnlockedByPosition(other->IsometricData->Position())) continue;
    if (!next || remoteness(*other) < remoteness(*next)) next = other;
  }
  return next;
}

// --- A few at a time

std::vector<Vector2i> MultipleSelectDirector::CellsAround(const Vestra::IntRect& footprint) {
  std::vector<Vector2i> cells;
  for (int y = footprint.ymin - offset; y <= footprint.ymax + offset; ++y) {
    // Takes the cells on the sides of low x and low y, bevelled at both ends, and leaves out the
    // footprint itself. For a footprint from 5 to 6 on both axes and an offset of 2, row 3 runs
    // from 3 to 8, row 4 from 3 to 7, rows 5 to 7 from 3 to 4, and row 8 has 3 alone.
    const int last = y < footprint.ymin ? footprint.xmax + footprint.ymin - y
                                        : footprint.xmin - std::max(y - footprint.ymax, 1);
    for (int x = footprint.xmin - offset; x <= last; ++x) cells.push_back({x, y});
  }
  return cells;
}

std::vector<MultipleSelectDirector::Member>::iterator MultipleSelectDirector::Find(const Entity& entity) {
  return std::ranges::find_if(selection,
                              [&](const Member& member) { return member.entity.Get() == &entity; });
}

void MultipleSelectDirector::OnSelected(Entity& entity) {
  const Ref<ActionTooltip> shown = TargetOf(entity).ActiveTooltip;
  if (shown && !shown->Object().Find<RemoveObstaclePriceTooltip>()) shown->Close();
  // A tap within the group only moves the highlight; the group is built anew for an outsider or
  // for a member whose tooltip is gone.
  if (const auto member = Find(entity); member == selection.end() || !member->tooltip) BuildGroup(entity);
  Highlight(entity);
}

void MultipleSelectDirector::BuildGroup(Entity& tapped) {
  CloseGroup();
  for (const Vector2i cell : CellsAround(tapped.IsometricData->Footprint())) {
    if (TheMap().IsTileLocked(cell.x, cell.y)) continue;
    const Ref<Entity> near = TheMap().Grid->GetEntity(cell);
    // Find keeps an obstacle that covers several cells from entering twice.
    if (near && CanBeCleared(*near) && Find(*near) == selection.end()) selection.push_back({near, {}});
  }
  // Leaves room for the tapped one, which is added afterwards and so cannot be drawn out: with a
  // limit of 4 and 6 neighbours, 3 go and 3 stay. The limit has to be at least 1.
  while (selection.size() >= selectionLimit) {
    selection.erase(selection.begin() + RandomInt(0, static_cast<int>(selection.size())));
  }
  selection.push_back({tapped, {}});
  for (Member& member : selection) member.tooltip = ShowPalePrice(*member.entity);
}

void MultipleSelectDirector::Highlight(const Entity& entity) {
  for (const Member& member : selection) {
    if (member.tooltip) member.tooltip->IsSelected = member.entity.Get() == &entity;
  }
}

void MultipleSelectDirector::CloseGroup() {
  // The list is emptied first, so whatever a closing tooltip sets off finds no group.
  for (const Member& member : std::exchange(selection, {})) CloseIfOpen(member.tooltip);
}

void MultipleSelectDirector::OnUnselected(Entity& entity, UnselectReason unselectReason) {
  // When another one is being selected, the group is left to OnSelected, which keeps it or builds
  // a new one.
  if (unselectReason == UnselectReason::SelectOther || selection.empty()) return;
  if (unselectReason == UnselectReason::Destroy) Drop(entity);
  // If the selection is cleared while a member's tooltip is what was tapped, that member is
  // selected in its place; otherwise the group closes.
  const Ref<Entity> next =
      unselectReason == UnselectReason::Destroy ? FirstStanding() : MemberWithTappedTooltip();
  if (!next) return CloseGroup();
  MapInput().SelectObject(ObstacleInputHandler::Of(*next));
}

void MultipleSelectDirector::Drop(Entity& entity) {
  const auto member = Find(entity);
  if (member == selection.end()) {
    return Vestra::Report::Error(
        "MultipleSelectDirector: OnUnselected: requested on entity not in selection");
  }
  CloseIfOpen(member->tooltip);
  selection.erase(member);
}

Ref<Entity> MultipleSelectDirector::FirstStanding() const {
  for (const Member& member : selection) {
    if (member.entity && CanBeCleared(*member.entity)) return member.entity;
  }
  return {};
}

Ref<Entity> MultipleSelectDirector::MemberWithTappedTooltip() const {
  const Ref<SceneObject> tapped = EventSystem::Selected();
  for (const Member& member : selection) {
    if (tapped && member.tooltip && tapped->IsBelow(member.tooltip->Object())) return member.entity;
  }
  return {};
}

}  // namespace Ostrel
