#pragma once

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Ostrel {

class EntityBehaviour;

// Why an entity follows the player's finger. The "continuous" ones are about rows of roads and fences: the
// piece from which a row is drawn, its further pieces, and a standing row that is selected.
ENUM(MoveEntityAction, None, Moving, MovingFromWarehouse, Placing, ContinuousPlacingCore,
     ContinuousPlacingSub, FromItem, ContinuousSelecting);

// What has become of a row that the player has confirmed.
ENUM(ContinuousPlacingResult, ApplyAction, CancelAction, DoNothing);

// It is not a part of the city yet.
constexpr bool IsNewEntityAction(MoveEntityAction action) {
  return action == MoveEntityAction::Placing || action == MoveEntityAction::FromItem;
}
// It did not stand on the map before.
constexpr bool IsArrivingAction(MoveEntityAction action) {
  return IsNewEntityAction(action) || action == MoveEntityAction::MovingFromWarehouse;
}
constexpr bool IsContinuousPlacingAction(MoveEntityAction action) {
  return action == MoveEntityAction::ContinuousPlacingCore ||
         action == MoveEntityAction::ContinuousPlacingSub;
}

struct MoveStartEvent {
  platform::Ref<Ostrel::EntityBehaviour> EntityBehaviour;
  MoveEntityAction MoveAction = MoveEntityAction::None;
};

struct MoveFinishEvent {
  bool IsApplied = false;
  MoveEntityAction MoveAction = MoveEntityAction::None;
};

}  // namespace Ostrel
