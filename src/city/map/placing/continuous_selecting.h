#pragma once

#include <vector>

#include "city/entities/placing/move_action.h"
#include "city/map/map_utils.h"
#include "core/constants/city_game.h"
#include "platform/stream/event.h"

namespace Ostrel {

class Entity;
class Map;

inline constexpr EntitySide kEntitySides[] = {EntitySide::RightTop, EntitySide::RightBottom,
                                              EntitySide::LeftBottom, EntitySide::LeftTop};

constexpr AxisToMove AxisOf(EntitySide side) {
  return side == EntitySide::RightTop || side == EntitySide::LeftBottom ? AxisToMove::y : AxisToMove::x;
}
constexpr int SignOf(EntitySide side) {
  return side == EntitySide::RightTop || side == EntitySide::LeftTop ? -1 : 1;
}
// To the next piece of this size.
constexpr Vestra::Vector2i StepTo(EntitySide side, Vestra::Vector2i size) {
  return StepAlong(AxisOf(side), SignOf(side) * Along(AxisOf(side), size));
}

// Gathers a run of road or fence, piece by piece from the one that is being moved, to put it all into the
// warehouse.
class ContinuousSelecting final : public platform::Counted {
 public:
  INNER_ENUM(Result, Applied, Canceled, BackToMoving);

  explicit ContinuousSelecting(Map& map);

  platform::Event<> OnInit, OnDragEnd;
  platform::Event<platform::Ref<Entity>, int> OnSelectionChange;  // the last one; how many can be stored
  platform::Event<Result> OnSelectionEnd;

  void Init(Entity& root);
  void Apply();
  void Cancel();
  void BackToMoving() { EndSelecting(Result::BackToMoving); }

  bool TryBeginDrag(const Entity& entity);  // only the last one leads on
  void ProcessDrag(const platform::Vector3& delta);
  void EndDrag();
  AxisToMove DragAxis() const { return dragAxis; }
  void ProcessClick(Vestra::Vector2i moveVector);

  bool IsCorrectEntity(const Entity& entity) const;
  bool IsSelected(const Entity& entity) const;
  bool CanBeDeselected(const Entity& entity) const;
  platform::Ref<Entity> GetNeighborEntity(const Entity& entity, AxisToMove axis, int dir) const;

 private:
  platform::Ref<Entity> LastSelectedEntity() const;
  bool IsUnlocked(const Entity& entity) const;
  void CheckSelection(const platform::Ref<Entity>& entity);
  void AddToSelection(Entity& entity);
  void RemoveLastSelected();
  void EndSelecting(Result result);
  void UpdateSelectionHelperView(const Entity& entity, bool isParent) const;
  void UpdateTooltip();
  void OnExpansionUnlocked();
  void KeepObstaclesUnder(Entity& root);

  platform::Ref<Map> map;
  std::vector<platform::Ptr<Entity>> selectedEntities;  // the root first
  platform::Ptr<Entity> rootEntity;
  platform::Vector3 dragPosition;
  AxisToMove dragAxis = AxisToMove::none;
  platform::Ptr<platform::Tie> unlocks_, rootLeaves_;
};

ContinuousSelecting& TheContinuousSelecting();

}  // namespace Ostrel
