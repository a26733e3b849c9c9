#pragma once

#include <array>
#include <vector>

#include "platform/draw/pictures/recipe.h"

namespace platform {

// A small model of balls and blocks that stands on the map and is seen from any side. Its points say: so far
// forwards, so far to its right, so far up, in units.
class Figure {
 public:
  using Face = std::array<Vector3, 4>;  // from outside: lower left, lower right, upper right, upper left

  // From behind to before it, and half its width.
  struct Floor {
    float back, front, half, z;
  };
  enum Side { Front, Right, Back, Left };

  // Degrees from +x of the map towards +y.
  explicit Figure(float heading, float scale = 1);

  void Shadow(float length, float width, const Color& color = Color::Hex(0x1F3B2A, .22f));
  void Ball(const Vector3& middle, float radius, const Color& color) { Limb(middle, middle, radius, color); }
  void Limb(const Vector3& from, const Vector3& to, float radius, const Color& color);
  void Cone(float lowZ, float lowRadius, float highZ, float highRadius, const Color& color,
            float forward = 0);
  void Wheel(const Vector3& hub, float radius, float width, const Color& color);
  std::array<Face, 4> Block(const Floor& low, const Floor& high, const Color& color);
  // On a part of a face, given in shares of it. Nothing when the face looks away.
  void Pane(const Face& face, const Rect& part, const Color& color);

  bool IsNearSide(float side) const { return Depth({0, side, 0}) > 0; }

  // Shapes are painted in the order in which they are made, but those since a mark from the farthest on.
  std::ptrdiff_t Mark() const { return std::ssize(shapes_); }
  void SortByDepth(std::ptrdiff_t mark = 0);
  Dish Bake() const;

 private:
  struct Shape {
    std::vector<Vector2> corners;
    Paint paint;
    float depth;
  };

  Vector3 OnGround(const Vector3& point) const;
  Vector2 Seen(const Vector3& point) const;
  float Depth(const Vector3& point) const;
  void Flat(const Face& face, const Color& color);
  void Rounded(std::vector<Vector2> points, const Vector3& middle, const Color& color);

  Vector2 forward_;
  float scale_;
  std::vector<Shape> shapes_;
};

}  // namespace platform
