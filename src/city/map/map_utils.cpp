/*
 * Converts between isometric cells, world pixels and canvas places. The two float cell formulas
 * undo each other, and the whole-cell versions and GetPixelsDeltaByAxis are built on them. The
 * canvas functions use the camera's position and zoom at the moment of the call, so a stored
 * result goes stale once the camera moves; the camera and UIController::Instance must exist by
 * then.
 */
#include "city/map/map_utils.h"

#include <cmath>

#include "city/hud/ui_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_sorting_data.h"

namespace Ostrel::MapUtils {

using namespace platform;
using Vestra::Vector2i;

namespace {

// So many pixels of the world lie under one unit of the canvas.
float WorldPerCanvasUnit() {
  return TheCamera().GetCurrentZoom() * UIController::Instance->Canvas->ScaleFactor();
}

}  // namespace

Vector3 MakePixelsFromFloatIsometric(float x, float y, bool Zordering) {
  const int depth = Zordering ? MapSortingData::GetSimpleZOrder(x, y) : 0;
  return {TileHalfSizeX * (x - y), -TileHalfSizeY * (x + y), static_cast<float>(depth)};
}

Vector2 MakeFloatIsometricFromPixels(Vector2 vector) {
  // Undoes the projection: across is x - y and down is x + y. Pixels (96, -96) give 2 and 4, hence
  // cell (3, 1).
  const float across = vector.x / TileHalfSizeX, down = -vector.y / TileHalfSizeY;
  return {(down + across) / 2, (down - across) / 2};
}

Vector2i MakeIsometricFromPixels(Vector2 vector) {
  const Vector2 cell = MakeFloatIsometricFromPixels(vector);
  // Floors first, so that -0.5 falls in cell -1 and does not share cell 0 with 0.5.
  return Vector2i(Vector2(std::floor(cell.x), std::floor(cell.y)));
}

Vector2i MakeIsometricSizeFromPixels(Vector2 vector) {
  const Vector2 cell = MakeFloatIsometricFromPixels(vector);
  return Vector2i(Vector2(std::abs(cell.x), std::abs(cell.y)));
}

Vector3 GetPixelsDeltaByAxis(const Vector3& pixelsDelta, AxisToMove axis) {
  const Vector2 way = MakeFloatIsometricFromPixels(pixelsDelta.XY());
  // A tie goes to x: pixels (96, 0) are (1, -1) in cells and yield (48, -24).
  if (axis == AxisToMove::none) axis = std::abs(way.x) < std::abs(way.y) ? AxisToMove::y : AxisToMove::x;
  return axis == AxisToMove::x ? MakePixelsFromFloatIsometric(way.x, 0.f)
                               : MakePixelsFromFloatIsometric(0, way.y);
}

Vector3 MakeCanvasRectTransformFromWorld(const Vector3& vector) {
  return (vector - TheCamera().Object().Position()) / WorldPerCanvasUnit();
}

Vector3 MakeWorldFromCanvasRect(const Vector3& vector) {
  return vector.XY() * WorldPerCanvasUnit() + TheCamera().Object().Position().XY();
}

Vector3 MakeCanvasFromWorld(const Vector3& vector) {
  const UIController& ui = *UIController::Instance;
  return {MakeCanvasRectTransformFromWorld(vector).XY() * ui.Scale().x, ui.Canvas->Object().Position().z};
}

Vector3 MakeWorldFromCanvas(const Vector3& vector) {
  // Takes off the interface scale that MakeCanvasFromWorld puts on, before the way back through
  // the camera.
  return MakeWorldFromCanvasRect(vector / UIController::Instance->Scale().x);
}

}  // namespace Ostrel::MapUtils
