/*
 * Drives bumper cars over a graph of points and moves a few pieces of scenery. The controller puts
 * each car on a free point and picks its next one; the car steers there frame by frame and, on
 * arrival, asks the controller above it for another. CarIndex on a point is the shared
 * reservation: a car under way holds both the point it left and the one it drives to. The animals,
 * buoys and signs have no part in the ride.
 */
#include "city/map/scenery/autodrome.h"

#include <cmath>

#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AutodromePoint) {
  BASE(Component);
  FIELDS(IsSmooth, Neighbours);
}

// --- A car

DESCRIBE(AutodromeCar) {
  BASE(Component);
  FIELDS(DriverAnimator);
}

void AutodromeCar::Init(AutodromePoint& point, int idx) {
  point.CarIndex = CarIndex = idx;
  CurrentPoint = LastPoint = point;
  destination = point.Point();
  Object().SetLocalPosition(destination);
}

void AutodromeCar::SetDestination(AutodromePoint& point) {
  // One that crashed on its way gives up the point that it had reserved.
  if (NextPoint && NextPoint != CurrentPoint) NextPoint->CarIndex = AutodromePoint::nobody;
  NextPoint = point;
  IsWaiting = IsStuck = false;
  point.CarIndex = CarIndex;
  destination = point.Point();
  AnimateTurn();
}

// The old value of IsWaiting decides: a first call only sets it, and a second with no
// SetDestination in between sets IsStuck too.
void AutodromeCar::Wait() { IsStuck |= std::exchange(IsWaiting, true); }

void AutodromeCar::Crash() {
  isCrushed = true;
  // Rolls the car back: MoveForward adds one each frame, so it takes fifty frames to come to rest.
  speed = -50;
  Wait();
}

void AutodromeCar::OnContact(Collider&) {
  Crash();
  DriverAnimator->ResetTrigger("Left");
  DriverAnimator->ResetTrigger("Right");
  DriverAnimator->SetTrigger("Crash");
}

Quaternion AutodromeCar::Heading() const {
  const Vector3 way = destination - Object().LocalPosition();
  return way == Vector3::Zero ? Object().LocalRotation() : Quaternion::Look(way);
}

bool AutodromeCar::GetRotateDirection(float fromYaw, float toYaw) {
  // Adding 720 keeps the argument of fmod positive: from 20 to 350 gives 1050, then 330, so left.
  return std::fmod(toYaw - fromYaw + 720, 360) <= 180;
}

void AutodromeCar::AnimateTurn() {
  const float from = Object().LocalRotation().EulerAngles().y, to = Heading().EulerAngles().y;
  // The remainder folds the difference into -180 to 180, so from 350 to 30 counts as 40 and not as
  // 320.
  if (std::abs(std::remainder(to - from, 360)) >= 30)
    DriverAnimator->SetTrigger(GetRotateDirection(from, to) ? "Right" : "Left");
}

void AutodromeCar::MoveForward() {
  const bool isWide = CurrentPoint && NextPoint && CurrentPoint->IsSmooth && NextPoint->IsSmooth;
  const float way = FrameStep() * speed;
  // While the car rolls back, way is negative and the clamp makes the turn zero, so it keeps its
  // heading.
  Object().SetLocalRotation(
      Slerp(Object().LocalRotation(), Heading(), Clamp01(way * (isWide ? 0.022f : 0.033f))));
  const Vector3 forward = Object().LocalRotation() * Vector3::Forward;
  Object().SetLocalPosition(Object().LocalPosition() + Vector3{forward.x, 0, forward.z} * way);

  if (isCrushed && speed < 0) {
    ++speed;
    return;
  }
  isCrushed = false;
  speed = std::clamp(speed + (IsWaiting ? -3 : 5), 0.0f, SPEED_CONST);
  const Vector3 left = destination - Object().LocalPosition();
  // AREA_MAGNITUDE is a squared distance: 256 means within 16 units.
  if (!IsWaiting && Dot(left, left) < AREA_MAGNITUDE) MoveNextPoint();
}

void AutodromeCar::MoveNextPoint() {
  if (!CurrentPoint) return;  // the ride has not begun
  if (NextPoint) {
    // The point left behind is freed only here, on arrival; then next becomes current and current
    // becomes last.
    CurrentPoint->CarIndex = AutodromePoint::nobody;
    LastPoint = std::exchange(CurrentPoint, std::exchange(NextPoint, nullptr));
  }
  Object().FindAbove<AutodromeController>()->NextPoint(*this);
}

// --- The ride

DESCRIBE(AutodromeController) {
  BASE(Component);
  FIELDS(Cars, Points);
}

void AutodromeController::OnStart() {
  for (int idx = 0; const Ref<AutodromeCar>& car : Cars) {
    // Looked up anew for each car, since those before it may hold two points each: the third can
    // find four taken.
    std::vector<Ref<AutodromePoint>> free = Points;
    std::erase_if(free, [](const auto& point) { return point->CarIndex != AutodromePoint::nobody; });
    if (free.empty()) Raise("The autodrome {} has too few points for its cars", Object().PathText());
    car->Init(*free[RandomInt(0, std::ssize(free))], idx++);
    NextPoint(*car);
  }
}

void AutodromeController::NextPoint(AutodromeCar& car) {
  std::vector<Ref<AutodromePoint>> ways = car.CurrentPoint->Neighbours;
  std::erase_if(ways, [&](const Ref<AutodromePoint>& point) {
    const bool isTaken = point->CarIndex != AutodromePoint::nobody && point->CarIndex != car.CarIndex;
    return isTaken || (!car.IsStuck && point->Point() == car.LastPoint->Point());
  });
  if (RandomInt(0, 6) == 0 || ways.empty()) return car.Wait();
  car.SetDestination(*ways[RandomInt(0, std::ssize(ways))]);
  // Waiting cars get another try now. The recursion ends, as each success leaves one car fewer
  // waiting and a failure returns above.
  for (const Ref<AutodromeCar>& other : Cars) {
    if (other->IsWaiting) NextPoint(*other);
  }
}

void AutodromeController::OnUpdate() {
  // Waiting cars are otherwise retried only when another sets off, so with one or none moving they
  // are let turn back.
  if (std::ranges::count_if(Cars, [](const auto& car) { return !car->IsWaiting; }) > 1) return;
  for (const Ref<AutodromeCar>& car : Cars) {
    if (!car->IsWaiting) continue;
    car->Stuck();
    NextPoint(*car);
  }
}

// --- Animals, buoys and signs

DESCRIBE(AnimalSort) {
  BASE(Component);
  FIELDS(SortingLayerName);
}

void AnimalSort::OnLateUpdate() {
  const Vestra::Vector2i cell = MapUtils::MakeIsometricFromPixels(Object().Position().XY());
  Renderer& picture = *Object().Find<Renderer>();
  picture.SetSortingLayer(SortingLayerName);
  picture.SetSortingOrder(
      MapSortingData::GetSimpleSortingOrder({static_cast<float>(cell.x), static_cast<float>(cell.y)}));
}

DESCRIBE(BouyAnimation) { BASE(Component); }

void BouyAnimation::OnWake() { randomTimeOffset = RandomFloat(0, 10); }

void BouyAnimation::OnUpdate() {
  const float time = static_cast<float>(GameTime()) + randomTimeOffset;
  Object().SetLocalAngle(5 * std::sin(time));
  // This is a step added to the last position, while the angle above is set outright, between -5
  // and 5.
  Object().SetPosition(Object().Position() + Vector3{0, 0.1f * std::sin(3 * time), 0});
}

DESCRIBE(ValleySignAnim) {
  BASE(Component);
  FIELDS(scaleXUpper, scaleXLower);
}

void ValleySignAnim::OnUpdate() {
  constexpr float time = 10, closeEnough = 0.01f;
  // Starts slowly and reaches 1 after ten seconds; at five it is about 0.29. It blends from the
  // current scale, so the sign arrives sooner.
  const float share = Clamp01(1 - std::cos(timer / time * kPi / 2));
  const Vector3 target = dir ? scaleXUpper : scaleXLower;
  timer += FrameStep();
  Object().SetLocalScale(Lerp(Object().LocalScale(), target, share));
  if (std::abs(Object().LocalScale().x - target.x) > closeEnough) return;
  timer = 0;
  dir = !dir;
}

}  // namespace Ostrel
