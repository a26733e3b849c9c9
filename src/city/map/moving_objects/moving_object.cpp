/*
 * Moves an object along its route: Update adds to its share of the present segment, interpolates
 * the position and tells the listeners. When the share passes 1, GetNextStep and SetTargetsToLerp
 * call each other until they find a segment long enough or the route ends, which fires OnDestroy.
 * The subclasses differ in GetSpeed, and MObjectWithOffset also turns at each new segment.
 */
#include "city/map/moving_objects/moving_object.h"

#include <algorithm>

#include "platform/loop/frame.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr float shortestSegment = .1f;
constexpr float carSecondsPerSegment = 20, trainSecondsPerSegment = 10;
constexpr float trainSlowShare = .3f;  // of a segment
constexpr float sportUnitsPerSecond = 120;

Route FromEitherEnd(Route way) {
  if (RandomInt(0, 2) == 1) std::ranges::reverse(way);
  return way;
}

}  // namespace

Ptr<MovingObject> MovingObject::Create(VectorType vtType, Route way) {
  using enum VectorType;
  switch (vtType) {
    case defSki:
    case defSnowBoard:
    case defWaterBike:
      return New<MObjectWithOffset>(vtType, std::move(way));
    case defCar:
    case valleyCar:
    case nagorCar:
      return New<CarMObject>(vtType, std::move(way));
    case defTrain:
    case valleyTrain:
    case winterTrain:
      return New<TrainMObject>(vtType, std::move(way));
    default:
      Raise("bar bad type {}", ToText(vtType));
  }
}

// The direction is read from points before way takes them over, which holds because direction_ is
// declared ahead of way in the class. With fewer than two points at() throws.
MovingObject::MovingObject(VectorType vtType, Route points)
    : vtType(vtType),
      direction_(ParseDirection(points.at(0), points.at(1))),
      way(std::move(points)),
      curPos_(way.front()) {}

// Not done in the constructor, since the virtual OnSegment would not reach the subclass from
// there.
void MovingObject::OnMade() { SetTargetsToLerp(); }

void MovingObject::Update() {
  if (isCome) return;
  timeCur += FrameStep() * GetSpeed();
  isCome = timeCur > 1 && !GetNextStep();
  if (isCome) return Destroy();
  curPos_ = Lerp(lastTarget, target, timeCur);
  OnUpdatePosition(*this);
}

bool MovingObject::GetNextStep() {
  ++pIndex;
  // Carries the surplus into the next segment: 1.04 becomes 0.04. Skipping a tiny segment as well
  // brings it down to 0.
  timeCur = Clamp01(timeCur - 1);
  return SetTargetsToLerp();
}

bool MovingObject::SetTargetsToLerp() {
  const auto next = std::size_t(pIndex + 1);
  if (next >= way.size()) return false;
  // Starts from where the object last stood, which may be just short of the corner, so that it
  // does not jump.
  lastTarget = curPos_;
  target = way[next];
  if (SegmentLength() <= shortestSegment) return GetNextStep();
  OnSegment(way[next - 1], target);
  return true;
}

DirectionsFull MovingObject::ParseDirection(Vector2 from, Vector2 to) {
  using enum DirectionsFull;
  const bool rises = to.y > from.y;
  if (to.x > from.x) return rises ? nw : sw;
  return rises ? ne : se;
}

DirectionsFull MovingObject::ParseFullDirection(Vector2 from, Vector2 to) {
  using enum DirectionsFull;
  constexpr DirectionsFull directionByAng[] = {w, nw, n, ne, e, se, s, sw};
  constexpr float sector = 45;
  // Half a sector is added so that each direction lies in the middle of its 45 degrees: -45
  // becomes 337.5, index 7, which is sw.
  const float angle = Repeat(SignedAngle(Vector2::Right, to - from) + sector / 2, 360);
  return directionByAng[std::size_t(angle / sector) % std::size(directionByAng)];
}

float CarMObject::GetSpeed() const { return 1 / carSecondsPerSegment; }

TrainMObject::TrainMObject(VectorType vtType, Route way)
    : MovingObject(vtType, FromEitherEnd(std::move(way))) {}

float TrainMObject::GetSpeed() const {
  // The lower bounds keep the train moving: without .01 it would creep ever closer to the station,
  // and without .05 it would stand still at share 0. On the way in the speed is full up to share
  // .7 and half at .85.
  const float fromStation = CurIndex() == 0 ? std::max(1 - CurPercent(), .01f) : std::max(CurPercent(), .05f);
  return std::min(fromStation / trainSlowShare, 1.f) / trainSecondsPerSegment;
}

float MObjectWithOffset::GetSpeed() const {
  return sportUnitsPerSecond / std::max(SegmentLength(), shortestSegment);
}

void MObjectWithOffset::OnSegment(Vector2 from, Vector2 to) {
  direction_ = ParseFullDirection(from, to);
  OnUpdateDirection(direction_);
}

}  // namespace Ostrel
