#pragma once

#include <vector>

#include "platform/object/math.h"

namespace platform {
class Camera;
class SceneObject;
}  // namespace platform

// Angles in degrees and rotations. The ground of 3D scenes is the plane of x and z, that of the lobby's map
// the plane of x and y.
namespace Vestra::AppUtils {

float GetAngle180(const platform::Vector3& start, const platform::Vector3& end);    // on x and z, -180 to 180
float GetAngle1802D(const platform::Vector3& start, const platform::Vector3& end);  // on x and y
// On x and z; what points to the left counts as its mirror image to the right.
float GetAngle90(const platform::Vector3& start, const platform::Vector3& end);

platform::Vector3 GetAppliedDirection(float angle, const platform::Vector3& from,
                                      const platform::Vector3& axis);

// The upper side of a picture points into the direction.
platform::Quaternion LookAt2D(const platform::Vector3& direction);
// Models that stand upright or lie on their back, tilted by offsetX. Without a direction they do not turn.
platform::Quaternion LookAt3DtoZAxis(const platform::Vector3& direction, float offsetX = 0);
platform::Quaternion LookAt3DtoYAxis(const platform::Vector3& forward, float offsetX = 0);
platform::Vector3 LookAt3DVector3toZAxis(const platform::Vector3& direction, float offsetX = 0);

platform::Quaternion GetRotationStaringCamera(const platform::Camera& camera);
float GetRoll(const platform::SceneObject& transform);

// Where two circles on x and z cross: two points, one where they just touch, or none.
std::vector<platform::Vector3> GetIntersectionPointsCirvles(const platform::Vector3& firstCenter,
                                                            float firstRadius,
                                                            const platform::Vector3& secondCenter,
                                                            float secondRadius);

}  // namespace Vestra::AppUtils
