#pragma once

#include "platform/object/math.h"

namespace platform {
class Camera;
class Canvas;
class RectTransform;
class SceneObject;
}  // namespace platform

// Places and sizes as shares of the screen.
namespace Vestra::AppUtils {

// From a share to pixels and back.
float GetRelativeScreenX(float rate);
float GetRelativeScreenY(float rate);
float GetRelativeXValue(float x);
float GetRelativeYValue(float y);
// The same in the units of a canvas.
float GetRelativeScreenX(const platform::Canvas& canvas, float rate);
float GetRelativeScreenY(const platform::Canvas& canvas, float rate);
float GetRelativeXValue(const platform::Canvas& canvas, float x);
float GetRelativeYValue(const platform::Canvas& canvas, float y);

// Where the second camera has on its screen what the first one sees at the target.
platform::Vector3 CameraViewportToCameraScreenPoint(const platform::Camera& from, const platform::Camera& to,
                                                    const platform::SceneObject& target);

bool IsPointerOverUIObject();

// Of a rectangle that grows with its parent: how far its sides lie inside.
void SetRectSize(platform::RectTransform& rect, float width, float height);
void SetRectLeft(platform::RectTransform& rect, float left);
void SetRectRight(platform::RectTransform& rect, float right);
void SetRectTop(platform::RectTransform& rect, float top);
void SetRectBottom(platform::RectTransform& rect, float bottom);

}  // namespace Vestra::AppUtils
