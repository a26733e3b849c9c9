#pragma once

#include "core/geometry/vector2i.h"

namespace Ostrel {

ENUM(AxisToMove, none, x, y);

// A box in whole units of the world.
struct MinMax {
  Vestra::Vector2i min, max;

  static const MinMax Zero;

  constexpr MinMax() = default;
  constexpr MinMax(Vestra::Vector2i min, Vestra::Vector2i max) : min(min), max(max) {}
  explicit constexpr MinMax(const platform::Rect& bounds) : min(bounds.Min()), max(bounds.Max()) {}
  constexpr bool operator==(const MinMax&) const = default;
};
inline constexpr MinMax MinMax::Zero{};

// Between cells, the pixels of the world and the canvas. A cell is a diamond that hangs from its top corner;
// its x grows toward the lower right of the screen and its y toward the lower left.
namespace MapUtils {

inline constexpr float TileHalfSizeX = 48, TileHalfSizeY = 24;
inline constexpr float TileSizeX = 2 * TileHalfSizeX, TileSizeY = 2 * TileHalfSizeY;

// With Zordering, what stands lower on the screen is nearer to the eye.
platform::Vector3 MakePixelsFromFloatIsometric(float x, float y, bool Zordering = false);
inline platform::Vector3 MakePixelsFromFloatIsometric(platform::Vector2 cell, bool Zordering = false) {
  return MakePixelsFromFloatIsometric(cell.x, cell.y, Zordering);
}
inline platform::Vector3 MakePixelsFromIsometric(Vestra::Vector2i vector, bool Zordering = false) {
  return MakePixelsFromFloatIsometric(vector.ToVector2(), Zordering);
}

platform::Vector2 MakeFloatIsometricFromPixels(platform::Vector2 vector);
Vestra::Vector2i MakeIsometricFromPixels(platform::Vector2 vector);
Vestra::Vector2i MakeIsometricSizeFromPixels(platform::Vector2 vector);

// The part of a way that runs along the axis; without one, along that which it follows more.
platform::Vector3 GetPixelsDeltaByAxis(const platform::Vector3& pixelsDelta, AxisToMove axis);

// As the map's camera stands now. "Rect" places are those within the canvas, from its middle; the others are
// where the canvas's objects stand in their scene.
platform::Vector3 MakeCanvasRectTransformFromWorld(const platform::Vector3& vector);
platform::Vector3 MakeWorldFromCanvasRect(const platform::Vector3& vector);
platform::Vector3 MakeCanvasFromWorld(const platform::Vector3& vector);
platform::Vector3 MakeWorldFromCanvas(const platform::Vector3& vector);

}  // namespace MapUtils

// The part of a cell or size that belongs to an axis; 0 for none.
constexpr int Along(AxisToMove axis, Vestra::Vector2i v) {
  return axis == AxisToMove::x ? v.x : axis == AxisToMove::y ? v.y : 0;
}
constexpr Vestra::Vector2i StepAlong(AxisToMove axis, int cells) {
  return {axis == AxisToMove::x ? cells : 0, axis == AxisToMove::y ? cells : 0};
}

}  // namespace Ostrel
