#pragma once

#include <string>

#include "city/entities/placing/move_action.h"
#include "city/map/input/map_object.h"
#include "core/geometry/vector2i.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class Entity;
class Map;

struct EntityMoveData {
  platform::Ref<Ostrel::EntityBehaviour> EntityBehaviour;
  MoveEntityAction MoveAction = MoveEntityAction::None;
  bool IsContinuousSelecting = false;

  std::string ToString() const;
};

struct EntityFinishMoveData {
  platform::Ref<Ostrel::EntityBehaviour> EntityBehaviour;
  MoveEntityAction MoveAction = MoveEntityAction::None;
  bool IsApplied = false, IsContinuousSelecting = false;

  std::string ToString() const;
};

// Knows the one entity that the player is moving or placing, and cancels that when something else takes over.
class EntityActionManager final : public platform::Counted {
 public:
  explicit EntityActionManager(Map& map);

  const platform::Ref<EntityBehaviour>& SelectedEntity() const { return selectedEntity; }  // may be empty
  bool IsEndedByWindows() const;  // what is in his hand goes back as soon as a window opens
  MoveEntityAction EntityAction() const { return entityAction; }
  platform::Stream<EntityMoveData> EntityStartMoveObservable() const { return EntityStartMoveSubject; }
  platform::Stream<EntityFinishMoveData> EntityEndMoveObservable() const { return EntityEndMoveSubject; }

  void StartAction(EntityBehaviour& entity, MoveEntityAction action, bool isContinuousSelecting = false);
  void FinishCurrentAction(bool applied, bool isContinuousSelecting = false);
  void CancelCurrentAction();
  // A piece of road or fence and those that it touches take the shapes that join them.
  void UpdateNearestView(const platform::Ref<EntityBehaviour>& underBehaviourAction) const;

 private:
  void ActionFinish(bool applied, MoveEntityAction action, platform::Ref<EntityBehaviour> entityBehaviour);
  void FinishAction(const EntityFinishMoveData& finish);
  void UpdateView(const Entity& entity) const;
  void OnMapClick(platform::Ref<IMapObject> mapObject, Vestra::Vector2i pos);
  void OnInputModeChanged(InputMode inputMode);
  void OnWindowOpened();

  platform::Ref<EntityBehaviour> selectedEntity;
  MoveEntityAction entityAction = MoveEntityAction::None;
  InputMode curInputMode = InputMode::Standard;
  platform::Ptr<platform::Tie> finishWatch_;
  platform::Subject<EntityMoveData> EntityStartMoveSubject;
  platform::Subject<EntityFinishMoveData> EntityEndMoveSubject;
};

EntityActionManager& TheEntityActions();

}  // namespace Ostrel
