#pragma once

#include <vector>

#include "city/entities/direction.h"
#include "city/entities/placing/move_action.h"
#include "core/geometry/vector2i.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class Entity;
enum class AxisToMove;
enum class LockType;

// Where an entity stands and looks, and the moving or placing that it is in.
class EntityIsometricData : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;

  EntityIsometricData(Entity& entity, Vector2i position, Vector2i size, Ostrel::Direction direction);

  platform::Event<bool> OnPositionChanged;                      // whether it can stand there
  platform::Event<Ostrel::Direction, bool> OnDirectionChanged;  // the same
  platform::Event<MoveEntityAction, platform::Ref<EntityBehaviour>> OnMoveActionStart;
  platform::Event<bool, MoveEntityAction, platform::Ref<EntityBehaviour>> OnMoveActionFinish;  // applied?
  platform::Event<ContinuousPlacingResult> OnContinuousPlacingResult;
  platform::Stream<MoveStartEvent> MoveStartObservable();
  platform::Stream<MoveFinishEvent> MoveFinishObservable();

  // --- Its place
  virtual Vector2i Position() const { return m_position; }  // the middle of its footprint
  virtual void SetPosition(Vector2i value);
  Ostrel::Direction Direction() const { return m_direction; }
  void SetDirection(Ostrel::Direction value);
  void SwapDirection();
  Vector2i Size() const;  // as it is turned now
  Vestra::IntRect Footprint() const { return Vestra::IntRect::EntityRect(Size(), Position()); }
  platform::Rect GetBounds() const;  // of the footprint, in the world
  // Where the present action began.
  Vector2i OldPosition() const { return oldPosition_; }
  Ostrel::Direction OldDirection() const { return oldDirection_; }

  virtual bool CanBePlaced() const;
  virtual LockType CheckLockType() const;

  // --- Moving. A step off the map is left out. Deltas are in pixels, against the way of the finger.
  void Move(Vector2i newPos, bool recalcPosPixels);
  void Move(const platform::Vector3& delta);
  Vector2i MoveToVector(const platform::Vector3& delta);
  Vector2i MoveToVectorRestriction(const platform::Vector3& delta, AxisToMove axisToMove);
  AxisToMove MoveToVectorAxis(const platform::Vector3& delta) const;
  void MoveWithCam(Vector2i newPos, bool softCamMove);  // soft: the camera follows if it is far away
  void MoveWithCam(Vector2i newPos);
  virtual void SetPixelsPosition();
  void ResetPixelsPosition();

  // --- Actions
  MoveEntityAction Action = MoveEntityAction::None;
  bool AllowWindows() const { return allowWindows_; }  // those that applying opens do not cancel it
  void StartAction(MoveEntityAction action);
  void StartMoving() { StartAction(MoveEntityAction::Moving); }
  void StartSelecting();
  void CancelAction();
  // It runs on by itself, whoever has asked. When the player backs out of a window, the action goes on.
  platform::Ptr<platform::Job> ApplyAction();
  bool CanUseContiniousPlacing() const;
  // Whether the ground is free afterwards: under this entity, or under all of these.
  platform::Task<bool> CheckAndDemolishObstaclesUnderBuilding();
  static platform::Task<bool> CheckAndDemolishObstaclesUnderBuilding(
      std::vector<platform::Ptr<Entity>> entities);

  // --- While it is shown. Both tell whether that is a change.
  bool Enabled() const { return enabled_; }
  virtual bool Enable() { return !std::exchange(enabled_, true); }
  virtual bool Disable() { return std::exchange(enabled_, false); }

 protected:
  void OnMade() override;

  const platform::Ref<Entity> entity;
  mutable Vector2i m_position;

 private:
  platform::Task<> Apply();
  platform::Task<bool> MayApply();
  platform::Task<bool> PayForPlacing();
  platform::Task<> ApplyRow();
  void Commit();
  void StartContinuousPlacing();
  void FinishAction(MoveEntityAction next);

  Ostrel::Direction m_direction, oldDirection_;
  platform::Vector3 m_pixelsPosition;  // of the finger's hold, finer than a cell
  const Vector2i m_size;               // facing "se"
  Vector2i oldPosition_;
  bool enabled_ = false, allowWindows_ = false;
  platform::Ref<platform::Job> applying_;
};

}  // namespace Ostrel
