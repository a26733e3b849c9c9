/*
 * Computes angles with atan2, in degrees, and builds rotations from them or from Euler angles and
 * a look rotation. The 2D functions use x and y, the others that measure angles use x and z. Where
 * two circles cross is worked out on x and z as well.
 */
#include "scene/helpers/directions.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/world/camera.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

using namespace platform;

namespace {
float Degrees(float y, float x) { return std::atan2(y, x) * 57.29578f; }
}  // namespace

float AppUtils::GetAngle180(const Vector3& start, const Vector3& end) {
  return Degrees(end.z - start.z, end.x - start.x);
}
float AppUtils::GetAngle1802D(const Vector3& start, const Vector3& end) {
  return Degrees(end.y - start.y, end.x - start.x);
}

float AppUtils::GetAngle90(const Vector3& start, const Vector3& end) {
  const float angle = GetAngle180(start, end);
  // Mirrors the left half onto the right: 135 becomes 45, and -135 becomes -45.
  if (angle > 90) return 180 - angle;
  return angle < -90 ? -180 - angle : angle;
}

Vector3 AppUtils::GetAppliedDirection(float angle, const Vector3& from, const Vector3& axis) {
  return Quaternion::About(axis, angle) * from;
}

Quaternion AppUtils::LookAt2D(const Vector3& direction) {
  // A picture's upper side already points to 90 degrees, so that much is taken off: for a
  // direction to the right, 0 - 90 turns it clockwise by a quarter.
  return Quaternion::Euler({0, 0, GetAngle1802D({}, direction) - 90});
}
Quaternion AppUtils::LookAt3DtoZAxis(const Vector3& direction, float offsetX) {
  if (direction == Vector3::Zero) return {};
  return Quaternion::Euler({offsetX - 90, 0, 0}) * Quaternion::Look(direction);
}
Quaternion AppUtils::LookAt3DtoYAxis(const Vector3& forward, float offsetX) {
  if (forward == Vector3::Zero) return {};
  return Quaternion::Euler({offsetX, 0, 0}) * Quaternion::Look(forward, Vector3::Back);
}
Vector3 AppUtils::LookAt3DVector3toZAxis(const Vector3& direction, float offsetX) {
  return {offsetX, 0, GetAngle180({}, direction) - 90};
}

Quaternion AppUtils::GetRotationStaringCamera(const Camera& camera) { return camera.Object().Rotation(); }

float AppUtils::GetRoll(const SceneObject& transform) {
  const Vector3 forward = transform.Rotation() * Vector3::Forward, right = transform.Right();
  const float up = transform.Up().y >= 0 ? 1 : -1;
  // The right side as it would be without roll, horizontal and square to the view. The sign in
  // `up` keeps it on the proper side when the object is upside down.
  const Vector3 level = Cross(Vector3::Up, Vector3(forward.x * up, 0, forward.z * up)).Normalized();
  // Rounding can push the product slightly past 1, where acos gives no number; hence the clamp.
  const float angle = std::acos(std::clamp(Dot(level, right.Normalized()), -1.0f, 1.0f)) * 57.29578f;
  return right.y >= 0 ? angle : -angle;
}

std::vector<Vector3> AppUtils::GetIntersectionPointsCirvles(const Vector3& firstCenter, float firstRadius,
                                                            const Vector3& secondCenter, float secondRadius) {
  const float x = secondCenter.x - firstCenter.x, z = secondCenter.z - firstCenter.z;
  const float distance = std::hypot(x, z), reach = firstRadius + secondRadius;
  // Too far apart, with one centre, or one inside the other. Equal centres must leave here, before
  // the division by the distance.
  if (distance > reach || distance == 0 || distance < std::abs(firstRadius - secondRadius)) return {};

  // The law of cosines gives the angle at the first centre between the line to the second and a
  // crossing point. For two radii of 5 at distance 8 its cosine is 64 / 80 = 0.8, so the points
  // lie 4 along that line and 3 to either side.
  const float aside =
      std::acos((distance * distance + firstRadius * firstRadius - secondRadius * secondRadius) /
                (2 * distance * firstRadius));
  const float towards = std::atan2(z, x);
  const auto at = [&](float angle) {
    return Vector3(firstCenter.x + firstRadius * std::cos(angle), 0,
                   firstCenter.z + firstRadius * std::sin(angle));
  };
  if (distance == reach) return {at(towards)};
  return {at(towards + aside), at(towards - aside)};
}

}  // namespace Vestra
