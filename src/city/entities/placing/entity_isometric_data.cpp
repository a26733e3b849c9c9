/*
 * Keeps the cell and direction of an entity and turns finger movement in pixels into steps between
 * cells. A drag gathers in m_pixelsPosition, is converted to a cell, checked against the ground
 * rectangle and handed to SetPosition, which moves the shown object and tells listeners whether it
 * can stand there. While Action is None, a new place or direction also becomes the old one; during
 * an action the old values stay behind as the point of return.
 */
#include "city/entities/placing/entity_isometric_data.h"

#include <cmath>

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/surroundings.h"
#include "city/map/ground/background.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_utils.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Vestra::IntRect;
using Vestra::Vector2i;

namespace {

constexpr float cameraScrollSeconds = 1, farFromCamera = 20;

Vector3 PixelsOf(int x, int y) { return MapUtils::MakePixelsFromIsometric({x, y}, false); }

}  // namespace

EntityIsometricData::EntityIsometricData(Entity& entity, Vector2i position, Vector2i size,
                                         Ostrel::Direction direction)
    : entity(entity),
      m_direction(direction),
      oldDirection_(direction),
      m_size(size),
      oldPosition_(position) {}

// By the rules of its kind.
void EntityIsometricData::OnMade() { SetPosition(oldPosition_); }

Stream<MoveStartEvent> EntityIsometricData::MoveStartObservable() {
  return Stream<MoveStartEvent>::Make([self = Ref(*this)](Receiver<MoveStartEvent>& to) {
    self->OnMoveActionStart.Add(to, [to = &to](MoveEntityAction action, const Ref<EntityBehaviour>& shown) {
      to->Next({shown, action});
    });
  });
}

Stream<MoveFinishEvent> EntityIsometricData::MoveFinishObservable() {
  return Stream<MoveFinishEvent>::Make([self = Ref(*this)](Receiver<MoveFinishEvent>& to) {
    self->OnMoveActionFinish.Add(
        to, [to = &to](bool applied, MoveEntityAction action) { to->Next({applied, action}); });
  });
}

// Virtual, so a kind of entity can round the cell before it is stored. An equal value raises no
// event and leaves the object where it is.
void EntityIsometricData::SetPosition(Vector2i value) {
  if (value == m_position) return;
  m_position = value;
  if (Action == MoveEntityAction::None) oldPosition_ = value;
  SetPixelsPosition();
  // CanBePlaced may have to ask the map, so it is not worked out when nobody listens.
  if (!OnPositionChanged.IsEmpty()) OnPositionChanged.Raise(CanBePlaced());
}

void EntityIsometricData::SetDirection(Ostrel::Direction value) {
  if (value == m_direction) return;
  m_direction = value;
  if (Action == MoveEntityAction::None) oldDirection_ = value;
  if (!OnDirectionChanged.IsEmpty()) OnDirectionChanged.Raise(value, CanBePlaced());
}

void EntityIsometricData::SwapDirection() {
  SetDirection(m_direction == Direction::se ? Direction::sw : Direction::se);
}

// m_size is given for se. A size of 2 by 3 becomes 3 by 2 in any other direction.
Vector2i EntityIsometricData::Size() const {
  return m_direction == Direction::se ? m_size : Vector2i(m_size.y, m_size.x);
}

Rect EntityIsometricData::GetBounds() const {
  const Vector2i cell = Position();
  // The sum of the sides is the same however the entity is turned, so m_size will do. A footprint
  // of 2 by 3 cells measures five half tiles each way.
  const auto sides = static_cast<float>(m_size.x + m_size.y);
  return Rect::Around(PixelsOf(cell.x, cell.y).XY(),
                      Vector2(MapUtils::TileHalfSizeX, MapUtils::TileHalfSizeY) * sides);
}

bool EntityIsometricData::CanBePlaced() const {
  return Action == MoveEntityAction::ContinuousPlacingCore || TheMap().CanBePlacedHere(*entity, m_position);
}

LockType EntityIsometricData::CheckLockType() const { return TheMap().GetLockType(*entity, m_position); }

// --- Moving

void EntityIsometricData::SetPixelsPosition() {
  if (entity->EntityBehaviour)
    entity->EntityBehaviour->Object().SetLocalPosition(PixelsOf(m_position.x, m_position.y));
}

void EntityIsometricData::ResetPixelsPosition() {
  m_pixelsPosition = MapUtils::MakePixelsFromIsometric(Position(), false);
}

void EntityIsometricData::Move(Vector2i newPos, bool recalcPosPixels) {
  const IntRect cells = IntRect::EntityRect(Size(), newPos);
  // Two opposite corners of the footprint, the front one a cell past the last so that the far edge
  // counts too.
  const Vector3 back = PixelsOf(cells.xmin, cells.ymin), front = PixelsOf(cells.xmax + 1, cells.ymax + 1);
  const Rect ground = TheMap().Background->Rect;
  if (back.x > ground.x && front.x <= ground.Right() && back.y <= ground.Top() && front.y >= ground.y)
    SetPosition(newPos);
  // Done for a refused step as well: the hold then goes back to the cell where the entity still
  // stands.
  if (recalcPosPixels) ResetPixelsPosition();
}

void EntityIsometricData::Move(const Vector3& delta) {
  // False keeps the part of the movement that is smaller than a cell, so that slow drags add up to
  // a step.
  if (Action != MoveEntityAction::None) Move(MoveToVector(delta), false);
}

Vector2i EntityIsometricData::MoveToVector(const Vector3& delta) {
  // The sum changes even when Move then refuses the cell, so the hold can run on past the edge of
  // the ground.
  m_pixelsPosition -= delta;
  return MapUtils::MakeIsometricFromPixels(m_pixelsPosition.XY());
}

Vector2i EntityIsometricData::MoveToVectorRestriction(const Vector3& delta, AxisToMove axisToMove) {
  return MoveToVector(MapUtils::GetPixelsDeltaByAxis(delta, axisToMove));
}

AxisToMove EntityIsometricData::MoveToVectorAxis(const Vector3& delta) const {
  const Vector2 cells = MapUtils::MakeFloatIsometricFromPixels(delta.XY());
  return std::abs(cells.x) > std::abs(cells.y) ? AxisToMove::x : AxisToMove::y;
}

void EntityIsometricData::MoveWithCam(Vector2i newPos, bool softCamMove) {
  const Vector2i seen = TheCamera().IsometricPosition();
  // At a distance of 20 cells the camera stays; beyond it the scrolling version takes over and
  // makes the move itself.
  if (softCamMove && (seen - newPos).Magnitude() > farFromCamera) return MoveWithCam(newPos);
  Move(newPos, true);
}

void EntityIsometricData::MoveWithCam(Vector2i newPos) {
  TheCamera().ScrollCameraTo(newPos, cameraScrollSeconds);
  Move(newPos, true);
}

}  // namespace Ostrel
