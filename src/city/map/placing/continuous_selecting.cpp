#include "city/map/placing/continuous_selecting.h"

#include <algorithm>
#include <ranges>

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/border_views.h"
#include "city/hud/messages/messages.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/map/placing/side_helpers.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

EntityView& ViewOfSelected(const Entity& entity) { return *entity.EntityBehaviour->EntityView; }

void StartSelectionAction(Entity& entity, MoveEntityAction action) {
  entity.IsometricData->Action = action;
  ViewOfSelected(entity).SetActionSortingOrder();
  ViewOfSelected(entity).MakeBlinking();
  TheEntityActions().StartAction(*entity.EntityBehaviour, action, true);
}

void FinishSelectionAction() { TheEntityActions().FinishCurrentAction(false, true); }

void SetRegularView(const Entity& entity, bool deselect) {
  EntityView& view = ViewOfSelected(entity);
  view.UpdateSortingOrder();
  view.StopBlinking();
  if (deselect) view.SetSelected(false, true);
}

}  // namespace

ContinuousSelecting::ContinuousSelecting(Map& map) : map(map) {}

void ContinuousSelecting::Init(Entity& root) {
  selectedEntities.clear();
  rootEntity = root;
  dragAxis = AxisToMove::none;
  KeepObstaclesUnder(root);
  map->SetOnMap(root, root.IsometricData->Position());  // its move has taken it off
  OnInit();
  AddToSelection(root);
  map->Expansions->ShowGrid(true);
  unlocks_ = TheExpansions().OnExpansionUnlocked.Add(this, &ContinuousSelecting::OnExpansionUnlocked);
}

// It may have been carried over some, and takes their cells. They get them back when it leaves.
void ContinuousSelecting::KeepObstaclesUnder(Entity& root) {
  const auto covered = map->GetObstaclesUnderBuilding(root, root.IsometricData->Position());
  if (rootLeaves_) std::exchange(rootLeaves_, nullptr)->Cut();
  if (covered.empty()) return;
  rootLeaves_ = map->Grid->OnSetToPointEntity.Add(
      root, [self = Ref(*this), covered, root = &root](Entity& changed, Vector2i, bool added) {
        if (added || &changed != root) return;
        std::exchange(self->rootLeaves_, nullptr)->Cut();
        for (const auto& obstacle : covered)
          self->map->SetOnMap(*obstacle, obstacle->IsometricData->Position());
      });
}

// --- Questions

Ref<Entity> ContinuousSelecting::LastSelectedEntity() const {
  return selectedEntities.empty() ? nullptr : Ref<Entity>(selectedEntities.back());
}

bool ContinuousSelecting::IsUnlocked(const Entity& entity) const {
  return map->Expansions->IsExpansionUnlockedByPosition(entity.IsometricData->Position());
}

bool ContinuousSelecting::IsCorrectEntity(const Entity& entity) const {
  return !selectedEntities.empty() && entity.IsometricData->CanUseContiniousPlacing() &&
         entity.Data->MapData.SmartConnectionId == LastSelectedEntity()->Data->MapData.SmartConnectionId;
}

bool ContinuousSelecting::IsSelected(const Entity& entity) const {
  return std::ranges::any_of(selectedEntities, [&](const Ptr<Entity>& one) { return one.Get() == &entity; });
}

bool ContinuousSelecting::CanBeDeselected(const Entity& entity) const {
  return selectedEntities.size() > 1 && selectedEntities.end()[-2].Get() == &entity;
}

Ref<Entity> ContinuousSelecting::GetNeighborEntity(const Entity& entity, AxisToMove axis, int dir) const {
  const EntityIsometricData& place = *entity.IsometricData;
  return map->Grid->GetEntity(place.Position() + StepAlong(axis, dir * Along(axis, place.Size())));
}

// --- Growing and shrinking

bool ContinuousSelecting::TryBeginDrag(const Entity& entity) {
  if (LastSelectedEntity().Get() != &entity) return false;
  // From the middle of its cell, so that the way to the next is equally long on all sides.
  dragPosition = MapUtils::MakePixelsFromFloatIsometric(entity.IsometricData->Position().ToVector2() +
                                                        Vector2(.5f, .5f));
  return true;
}

void ContinuousSelecting::ProcessDrag(const Vector3& delta) {
  const Vector2i first = MapUtils::MakeIsometricFromPixels(dragPosition.XY());
  dragPosition -= MapUtils::GetPixelsDeltaByAxis(delta, dragAxis);
  const Vector2i second = MapUtils::MakeIsometricFromPixels(dragPosition.XY());
  if (first == second || selectedEntities.empty()) return;
  if (dragAxis == AxisToMove::none) dragAxis = first.x != second.x ? AxisToMove::x : AxisToMove::y;
  const int way = Along(dragAxis, second - first), dir = way > 0 ? 1 : -1;
  for (int i = 0; i <= std::abs(way); ++i) {
    const Ref<Entity> passed = map->Grid->GetEntity(first + StepAlong(dragAxis, i * dir));
    if (passed && GetNeighborEntity(*passed, dragAxis, -dir) == LastSelectedEntity()) CheckSelection(passed);
  }
}

void ContinuousSelecting::EndDrag() {
  dragAxis = AxisToMove::none;
  OnDragEnd();
}

void ContinuousSelecting::ProcessClick(Vector2i moveVector) {
  if (const Ref<Entity> last = LastSelectedEntity()) {
    CheckSelection(map->Grid->GetEntity(last->IsometricData->Position() + moveVector));
  }
}

void ContinuousSelecting::CheckSelection(const Ref<Entity>& entity) {
  if (!entity || !IsCorrectEntity(*entity)) return;
  if (!IsSelected(*entity)) return AddToSelection(*entity);
  if (CanBeDeselected(*entity)) RemoveLastSelected();
}

void ContinuousSelecting::AddToSelection(Entity& entity) {
  const Ref<Entity> previous = LastSelectedEntity();
  selectedEntities.push_back(entity);
  FinishSelectionAction();
  StartSelectionAction(entity, MoveEntityAction::ContinuousSelecting);
  ViewOfSelected(entity).SetSelected(true, IsUnlocked(entity));
  UpdateSelectionHelperView(entity, true);
  if (previous) SetRegularView(*previous, false);
  UpdateTooltip();
}

void ContinuousSelecting::RemoveLastSelected() {
  FinishSelectionAction();
  const Ptr<Entity> leaving = selectedEntities.back();
  selectedEntities.pop_back();
  leaving->IsometricData->Action = MoveEntityAction::None;
  SetRegularView(*leaving, true);
  UpdateSelectionHelperView(*leaving, true);
  StartSelectionAction(*selectedEntities.back(), MoveEntityAction::ContinuousSelecting);
  UpdateTooltip();
}

// Frames are open toward each other. The parent also has its neighbours look again.
void ContinuousSelecting::UpdateSelectionHelperView(const Entity& entity, bool isParent) const {
  const auto* view = dynamic_cast<const ConnectedDecorEntityView*>(&ViewOfSelected(entity));
  for (const EntitySide side : kEntitySides) {
    const Ref<Entity> neighbour = GetNeighborEntity(entity, AxisOf(side), SignOf(side));
    const bool joined = neighbour && IsSelected(*neighbour);
    if (IsSelected(entity) && view && view->SelectHelper()) view->SelectHelper()->UpdateView(side, !joined);
    if (isParent && joined) UpdateSelectionHelperView(*neighbour, false);
  }
}

void ContinuousSelecting::UpdateTooltip() {
  const auto unlocked =
      std::ranges::count_if(selectedEntities, [&](const auto& piece) { return IsUnlocked(*piece); });
  OnSelectionChange(LastSelectedEntity(), static_cast<int>(unlocked));
}

void ContinuousSelecting::OnExpansionUnlocked() {
  for (const Ptr<Entity>& piece : selectedEntities)
    ViewOfSelected(*piece).SetSelected(true, IsUnlocked(*piece));
  UpdateTooltip();
}

// --- Its end

void ContinuousSelecting::Apply() {
  const std::vector<Ptr<Entity>> pieces = selectedEntities;
  EndSelecting(Result::Applied);
  bool warned = false;
  for (const Ptr<Entity>& piece : pieces | std::views::reverse) {
    if (IsUnlocked(*piece)) {
      map->EntityPlaceManager->PutEntityToWarehouse(*piece, true, true);
    } else if (!std::exchange(warned, true)) {
      SimpleMessage::Create(piece->EntityBehaviour->Object(), Localization::Loc("#BUY_EXPANSION_FIRST"),
                            Color::White);
    }
  }
}

void ContinuousSelecting::Cancel() {
  const Ptr<Entity> root = rootEntity;
  if (!root) return;
  EndSelecting(Result::Canceled);
  root->IsometricData->CancelAction();
}

void ContinuousSelecting::EndSelecting(Result result) {
  const Ptr<Entity> root = std::exchange(rootEntity, nullptr);
  if (!root) return;
  if (result != Result::Applied) FinishSelectionAction();
  for (const Ptr<Entity>& piece : std::exchange(selectedEntities, {})) {
    // The one through which the player has confirmed keeps its action until that step ends.
    if (!piece->IsometricData->AllowWindows()) piece->IsometricData->Action = MoveEntityAction::None;
    SetRegularView(*piece, true);
  }
  if (result != Result::Applied) {
    map->RemoveFromMap(*root);
    StartSelectionAction(*root, MoveEntityAction::Moving);
  }
  OnSelectionEnd(result);
  if (result != Result::BackToMoving && MapInput().InputMode() != InputMode::Building)
    map->Expansions->ShowGrid(false);
  unlocks_->Cut();
}

ContinuousSelecting& TheContinuousSelecting() { return *MapController::Instance->ContinuousSelecting; }

}  // namespace Ostrel
