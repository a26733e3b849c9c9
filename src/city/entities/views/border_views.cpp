/*
 * Draws the marks that go with an entity on the move and picks the pieces of roads and fences.
 * EntityWithBorder ties border_ to the start and finish of a move and meanwhile lifts related
 * entities into the action layer; DecorEntityView reuses that cycle for the radius of a bonus.
 * ConnectedDecorEntityView adds models chosen by the neighbours a grid reports, and two helpers
 * for continuous placing. An old border is removed before another is made, so border_ stands for
 * at most one.
 */
#include "city/entities/views/border_views.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/zone_borders.h"
#include "city/map/grid/grid.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/placing/side_helpers.h"
#include "core/resources/resources_manager_ext.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

// --- Forbidden zones

void EntityWithBorder::OnMade() {
  EntityView::OnMade();
  // The handlers are virtual, so a subclass's override answers the same two events without
  // subscribing again.
  Place().OnMoveActionStart.Add(this, &EntityWithBorder::MakeBonusRadiusBorder);
  Place().OnMoveActionFinish.Add(this, &EntityWithBorder::OnMoveActionFinish);
  if (IsArrivingAction(firstAction)) MakeBonusRadiusBorder();
}

// The others on the map that keep their distance from this one.
std::vector<Ptr<Entity>> EntityWithBorder::ShownGroup() const {
  const std::optional<int> zone = entity->Data->MapData.ForbiddenZoneId;
  std::vector<Ptr<Entity>> group;
  for (const auto& other : OwnCity().EntitiesOnCurLoc()) {
    // Two entities without a zone would compare as equal, as two empty optionals do, so zone must
    // hold a value first.
    const bool isAkin = other->Id() == entity->Id() || (zone && other->Data->MapData.ForbiddenZoneId == zone);
    // Ids can be shared, so the entity leaves itself out by address. Those without a behaviour are
    // skipped, which lets the callers use EntityBehaviour without a test.
    if (isAkin && &*other != &*entity && other->EntityBehaviour) group.push_back(*other);
  }
  return group;
}

void EntityWithBorder::MakeBonusRadiusBorder() {
  RemoveBorder();
  // Beside the entities, so that it stays where it is and is seen by the map's camera.
  border_ = ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance, FrobiddenZoneView::PATH_PREFAB, entityBehaviour->Object().Parent(), true);
  FrobiddenZoneView& zone = *border_->Find<FrobiddenZoneView>();
  for (const Ptr<Entity>& other : ShownGroup()) {
    other->EntityBehaviour->EntityView->SetSortingLayerName(SortingLayers::ActionLayer);
    other->EntityBehaviour->EntityView->SetSortingOrder(0);
    // An empty optional is less than any value: radii 3 and none give 3, and only two empty ones
    // fall to 0.
    zone.Add(*other,
             std::max(other->Data->MapData.ForbiddenZoneRadius, entity->Data->MapData.ForbiddenZoneRadius)
                 .value_or(0));
  }
  if (!zone.Init()) RemoveBorder();
}

void EntityWithBorder::OnMoveActionFinish() {
  // Gives the others back the sorting that MakeBonusRadiusBorder overrode.
  for (const Ptr<Entity>& other : ShownGroup()) other->EntityBehaviour->EntityView->UpdateSortingOrder();
  RemoveBorder();
}

void EntityWithBorder::RemoveBorder() {
  // border_ is emptied before Destroy, so a second call finds nothing to do.
  if (const auto border = std::exchange(border_, nullptr)) border->Destroy();
}

// Its move is cancelled only afterwards, when it does not listen any more.
void EntityWithBorder::DestroyEntityView() {
  if (border_) OnMoveActionFinish();
  EntityView::DestroyEntityView();
}

// --- The reach of a decoration

void DecorEntityView::OnMade() {
  EntityWithBorder::OnMade();
  Place().OnDirectionChanged.Add(this, [this] {
    if (border_) MakeBonusRadiusBorder();
  });
}

void DecorEntityView::MakeBonusRadiusBorder() {
  RemoveBorder();
  const auto& bonus = entity->Data->DecorData->BonusData;
  if (!bonus) return;
  // The parent is the entity's own object here, so the border moves along with it.
  border_ = ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance, DecorBorderView::PATH_PREFAB, &entityBehaviour->Object(), true);
  DecorBorderView& border = *border_->Find<DecorBorderView>();
  border.Add(*entity, bonus->Radius);
  border.Init();
}

// --- Roads and fences

std::string ConnectedDecorEntityView::ConnectionSuffix(bool isFence, bool ne, bool nw, bool se, bool sw) {
  // By the sides with a neighbour, as bits: ne 1, nw 2, se 4, sw 8.
  static constexpr std::string_view roads[] = {
      "_close", "_t_ne",  "_nw_t",  "_nw_ne",    "_t_se",  "_ne_se",    "_nw_se",    "_nw_ne_se",
      "_sw_t",  "_sw_ne", "_sw_nw", "_sw_nw_ne", "_sw_se", "_sw_ne_se", "_sw_nw_se", "_x"};
  // A fence has no end pieces: with one neighbour or none it takes a straight one, so ne alone
  // gives _ne_sw and no neighbour gives _nw_se.
  static constexpr std::string_view fences[] = {
      "_nw_se", "_ne_sw", "_nw_se", "_nw_ne",    "_nw_se", "_ne_se",    "_nw_se",    "_nw_ne_se",
      "_ne_sw", "_ne_sw", "_nw_sw", "_nw_ne_sw", "_sw_se", "_ne_se_sw", "_nw_se_sw", "_x"};
  // With ne and sw set the index is 1 + 8 = 9, which is _sw_ne for a road and _ne_sw for a fence.
  return std::string((isFence ? fences : roads)[ne + 2 * nw + 4 * se + 8 * sw]);
}

void ConnectedDecorEntityView::OnMade() {
  DecorEntityView::OnMade();
  // Each new place can have other neighbours, so the piece is chosen again during the move.
  Place().OnPositionChanged.Add(this, [this] { UpdateView(MoveEntityAction::Moving, true); });
}

void ConnectedDecorEntityView::UpdateView(const Grid& grid) { MakePiece(grid, {}, true, {}); }

void ConnectedDecorEntityView::MakeChildrenMeshes(ShownStep step, bool, bool visible,
                                                  std::string_view suffix) {
  // While a row is being placed, its own grid and not the map's decides the neighbours.
  const bool isInRow = IsContinuousPlacingAction(Place().Action);
  MakePiece(isInRow ? *TheContinuousPlacing().Grid : *TheMap().Grid, step, visible, suffix);
}

void ConnectedDecorEntityView::MakePiece(const Grid& grid, ShownStep step, bool visible,
                                         std::string_view suffix) {
  const bool isFence = entity->Data->MapData.SmartConnectionId == EntityMapData::SmartConnectionType::Fence;
  const std::string sides =
      std::string(suffix) + ConnectionSuffix(isFence, grid.CheckYRoad(*entity, true),
                                             grid.CheckXRoad(*entity, true), grid.CheckXRoad(*entity, false),
                                             grid.CheckYRoad(*entity, false));
  // The suffix already says which way the piece lies, so the direction is cleared.
  Place().SetDirection(Direction::none);
  modelPrefix = isFence ? "/" + Model + "/" : "";
  if (isFence) return EntityView::MakeChildrenMeshes(step, false, visible, sides);
  MakeRoadsRenderer(visible, sides);
}

void ConnectedDecorEntityView::SetSelected(bool value, bool isContainingExpansionUnlocked) {
  // Continuous selecting shows only the helper and skips the base's selection. Deselecting removes
  // the helper whatever the action is by then.
  if (value && Place().Action == MoveEntityAction::ContinuousSelecting) {
    if (!continuousSelectHelper) continuousSelectHelper = ContinuousSelectHelper::Create(*entity);
    return;
  }
  if (!value) RemoveSelectHelper();
  EntityView::SetSelected(value, isContainingExpansionUnlocked);
}

void ConnectedDecorEntityView::SetActionSortingOrder() {
  EntityView::SetActionSortingOrder();
  if (continuousSelectHelper) continuousSelectHelper->UpdateOrder();
}

void ConnectedDecorEntityView::UpdateSortingOrder() {
  EntityView::UpdateSortingOrder();
  if (continuousSelectHelper) continuousSelectHelper->UpdateOrder();
}

void ConnectedDecorEntityView::CreateContinuousSideHelper() {
  if (!continuousSideHelper) continuousSideHelper = ContinuousSideHelper::Create(*entity);
}

void ConnectedDecorEntityView::RemoveContinuousSideHelper() {
  if (const auto helper = std::exchange(continuousSideHelper, nullptr)) helper->Remove();
}

void ConnectedDecorEntityView::RemoveSelectHelper() {
  if (const auto helper = std::exchange(continuousSelectHelper, nullptr)) helper->Remove();
}

void ConnectedDecorEntityView::DestroyEntityView() {
  // The base classes know nothing of the two helpers, so they are removed here before the view
  // goes.
  RemoveContinuousSideHelper();
  RemoveSelectHelper();
  EntityWithBorder::DestroyEntityView();
}

}  // namespace Ostrel
