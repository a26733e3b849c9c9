#include "city/map/placing/entity_action_manager.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/hits.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

// Rows take their own drags and taps, and hand the action on from piece to piece.
constexpr bool IsRowAction(MoveEntityAction action) {
  return action == MoveEntityAction::ContinuousPlacingCore || action == MoveEntityAction::ContinuousSelecting;
}

constexpr std::string_view TrueOrFalse(bool flag) { return flag ? "True" : "False"; }

}  // namespace

std::string EntityMoveData::ToString() const {
  return Format("{} {}; continuousSelecting: {}", NameOf(MoveAction), EntityBehaviour->Object().Name(),
                TrueOrFalse(IsContinuousSelecting));
}

std::string EntityFinishMoveData::ToString() const {
  return Format("{} {} applied: {}; continuousSelecting: {}", NameOf(MoveAction),
                EntityBehaviour->Object().Name(), TrueOrFalse(IsApplied), TrueOrFalse(IsContinuousSelecting));
}

EntityActionManager::EntityActionManager(Map& map) {
  TheWindows().OnWindowOpened.Add(this, &EntityActionManager::OnWindowOpened);
  MapInput().OnInputModeChanged.Add(this, &EntityActionManager::OnInputModeChanged);
  MapInput().OnMapClick.Add(this, &EntityActionManager::OnMapClick);
  map.OnLocationStartLoad.Add(this, &EntityActionManager::CancelCurrentAction);
}

void EntityActionManager::StartAction(EntityBehaviour& entity, MoveEntityAction action,
                                      bool isContinuousSelecting) {
  if (!IsRowAction(action)) CancelCurrentAction();
  if (finishWatch_) finishWatch_->Cut();
  selectedEntity = entity;
  entityAction = action;
  finishWatch_ =
      entity.Entity->IsometricData->OnMoveActionFinish.Add(this, &EntityActionManager::ActionFinish);
  UpdateNearestView(entity);
  EntityStartMoveSubject.Send({entity, action, isContinuousSelecting});
}

void EntityActionManager::ActionFinish(bool applied, MoveEntityAction action,
                                       Ref<EntityBehaviour> entityBehaviour) {
  FinishAction({entityBehaviour, action, applied, false});
}

void EntityActionManager::FinishCurrentAction(bool applied, bool isContinuousSelecting) {
  if (!selectedEntity) return;
  FinishAction(
      {selectedEntity, selectedEntity->Entity->IsometricData->Action, applied, isContinuousSelecting});
}

void EntityActionManager::FinishAction(const EntityFinishMoveData& finish) {
  finishWatch_->Cut();
  selectedEntity = nullptr;
  entityAction = MoveEntityAction::None;
  UpdateNearestView(finish.EntityBehaviour);
  EntityEndMoveSubject.Send(finish);
}

void EntityActionManager::CancelCurrentAction() {
  if (selectedEntity) selectedEntity->Entity->IsometricData->CancelAction();
}

void EntityActionManager::UpdateNearestView(const Ref<EntityBehaviour>& underBehaviourAction) const {
  if (!underBehaviourAction) return;
  const Entity& entity = *underBehaviourAction->Entity;
  if (!entity.Data->MapData.SmartConnectionId) return;
  UpdateView(entity);
  for (const Ptr<Entity>& neighbour : TheMap().Grid->CheckNearestBuildings(entity)) UpdateView(*neighbour);
}

void EntityActionManager::UpdateView(const Entity& entity) const {
  if (!entity.Data->MapData.SmartConnectionId || !entity.EntityBehaviour) return;
  if (const auto& view = entity.EntityBehaviour->EntityView) view->UpdateView(entityAction, true);
}

// A tap on the ground sends the entity there. So does one on something else, while the entity is new.
void EntityActionManager::OnMapClick(Ref<IMapObject> mapObject, Vestra::Vector2i pos) {
  if (!selectedEntity || IsInHand(mapObject) || TutorialGate::IsActive() || IsRowAction(entityAction)) return;
  if (mapObject && curInputMode == InputMode::Building) {
    if (entityAction == MoveEntityAction::Moving) return;
  } else if (mapObject && entityAction != MoveEntityAction::MovingFromWarehouse &&
             entityAction != MoveEntityAction::Placing) {
    return CancelCurrentAction();
  }
  selectedEntity->Entity->IsometricData->Move(pos, true);
}

void EntityActionManager::OnInputModeChanged(InputMode inputMode) {
  if (inputMode != InputMode::Building && curInputMode == InputMode::Building) CancelCurrentAction();
  curInputMode = inputMode;
}

bool EntityActionManager::IsEndedByWindows() const {
  return selectedEntity && !selectedEntity->Entity->IsometricData->AllowWindows();
}

void EntityActionManager::OnWindowOpened() {
  if (IsEndedByWindows()) CancelCurrentAction();
}

EntityActionManager& TheEntityActions() { return *MapController::Instance->EntityActionManager; }

}  // namespace Ostrel
