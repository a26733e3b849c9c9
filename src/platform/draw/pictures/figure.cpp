/*
 * Builds a picture of a small solid model out of flat polygons. Each part is given in the model's
 * own directions, turned and scaled by OnGround, projected by Seen, and stored in shapes_ with a
 * colour and a depth. Round parts become the hull of projected circle points, while flat ones are
 * dropped when they look away. Bake paints shapes_ from first to last, so any SortByDepth has to
 * come before it.
 */
#include "platform/draw/pictures/figure.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

constexpr float kUnitsPerCell = 68;  // so that a ball is as wide as it is high
constexpr int kCircleCorners = 20;
constexpr float kBelowAll = -1e6f;

Vector2 Heading(float degrees) { return {std::cos(degrees * kPi / 180), std::sin(degrees * kPi / 180)}; }

template <class Visit>
void RoundACircle(float radius, Visit visit) {
  for (int i = 0; i < kCircleCorners; ++i) visit(Heading(360.f * float(i) / kCircleCorners) * radius);
}

// Twice the signed area of the triangle a, b, c: its sign tells which way the path bends at b, and
// it is zero for points in line.
float Turn(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// The smallest convex shape around the points: its lower half from the left, then its upper half back.
std::vector<Vector2> Hull(std::vector<Vector2> points) {
  std::ranges::sort(points, {}, [](Vector2 point) { return std::pair(point.x, point.y); });
  std::vector<Vector2> hull;
  for (int half = 0; half < 2; ++half) {
    // Keeps the second half from eating into the first: corners are only popped once this half has
    // two of its own to compare.
    const std::size_t least = hull.size() + 2;
    for (const Vector2 point : points) {
      // Points in line and duplicates give a turn of about zero and are dropped too, which Limb
      // relies on when both its ends are the same.
      while (hull.size() >= least && Turn(hull[hull.size() - 2], hull.back(), point) <= 1e-3f)
        hull.pop_back();
      hull.push_back(point);
    }
    // The last point of a half is also the first of the next one, so it would otherwise appear
    // twice.
    hull.pop_back();
    std::ranges::reverse(points);
  }
  return hull;
}

}  // namespace

Figure::Figure(float heading, float scale) : forward_(Heading(heading)), scale_(scale) {}

Vector3 Figure::OnGround(const Vector3& point) const {
  const Vector2 right(-forward_.y, forward_.x);
  return Vector3(forward_ * point.x + right * point.y, point.z) * scale_;
}

Vector2 Figure::Seen(const Vector3& point) const {
  const Vector3 at = OnGround(point);
  return OnMap(at.x / kUnitsPerCell, at.y / kUnitsPerCell, at.z);
}

// Larger is nearer.
float Figure::Depth(const Vector3& point) const { return Dot(OnGround(point), Vector3(.61f, .61f, .5f)); }

void Figure::Rounded(std::vector<Vector2> points, const Vector3& middle, const Color& color) {
  shapes_.push_back({Hull(std::move(points)), Paint(Shade(color, 1.08f), Shade(color, .9f)), Depth(middle)});
}

void Figure::Shadow(float length, float width, const Color& color) {
  std::vector<Vector2> points;
  // Moves the two halves of a circle apart: for length 60 and width 20 each goes 20 outwards, and
  // the ends lie at 20 + 10 = 30.
  const float straight = (length - width) / 2;
  RoundACircle(width / 2,
               [&](Vector2 at) { points.push_back(Seen({at.x + std::copysign(straight, at.x), at.y})); });
  shapes_.push_back({Hull(std::move(points)), color, kBelowAll});
}

void Figure::Limb(const Vector3& from, const Vector3& to, float radius, const Color& color) {
  std::vector<Vector2> points;
  // The circle is added after projection, so an end looks round from every side; its radius needs
  // scale_ here because Seen only scales the points.
  RoundACircle(radius * scale_,
               [&](Vector2 at) { points.insert(points.end(), {Seen(from) + at, Seen(to) + at}); });
  Rounded(std::move(points), (from + to) / 2, color);
}

void Figure::Cone(float lowZ, float lowRadius, float highZ, float highRadius, const Color& color,
                  float forward) {
  std::vector<Vector2> points;
  const Vector3 low(forward, 0, lowZ), high(forward, 0, highZ);
  RoundACircle(1, [&](Vector2 at) {
    points.insert(points.end(), {Seen(low + at * lowRadius), Seen(high + at * highRadius)});
  });
  Rounded(std::move(points), (low + high) / 2, color);
}

void Figure::Wheel(const Vector3& hub, float radius, float width, const Color& color) {
  std::vector<Vector2> points;
  RoundACircle(radius, [&](Vector2 at) {
    for (const float side : {-width / 2, width / 2}) points.push_back(Seen(hub + Vector3(at.x, side, at.y)));
  });
  Rounded(std::move(points), hub, color);
}

// The light comes from the left and from above, as on the houses.
void Figure::Flat(const Face& face, const Color& color) {
  std::vector<Vector2> corners;
  for (const Vector3& corner : face) corners.push_back(Seen(corner));
  // The order of the corners decides whether a face is seen, so new faces must run round like
  // those of Block. The small margin also drops faces seen almost edge-on.
  if (Turn(corners[0], corners[1], corners[2]) > -.05f) return;
  const Vector3 normal = OnGround(Cross(face[1] - face[0], face[3] - face[0])).Normalized();
  // A top gets 1.12, a side towards +y of the map 1 and one towards +x .84. Normalizing has
  // already taken scale_ out of the normal.
  const float light = .92f + .08f * (normal.y - normal.x) + .2f * normal.z;
  shapes_.push_back({std::move(corners), Shade(color, light), Depth((face[0] + face[2]) / 2)});
}

std::array<Figure::Face, 4> Figure::Block(const Floor& low, const Floor& high, const Color& color) {
  const auto cornersOf = [](const Floor& floor) {
    const auto [back, front, half, z] = floor;
    return Face{{{front, -half, z}, {front, half, z}, {back, half, z}, {back, -half, z}}};
  };
  const Face foot = cornersOf(low), top = cornersOf(high);
  std::array<Face, 4> sides;
  for (std::size_t i = 0; i < sides.size(); ++i) {
    const std::size_t next = (i + 1) % sides.size();
    // The order matches the enum Side, so a caller can pick a side by name for Pane, even one that
    // was not drawn.
    sides[i] = {foot[i], foot[next], top[next], top[i]};
    Flat(sides[i], color);
  }
  Flat(top, color);
  return sides;
}

void Figure::Pane(const Face& face, const Rect& part, const Color& color) {
  const auto at = [&](float across, float up) {
    // Mixes along the lower and upper edge first, then between them, so a part also follows faces
    // that taper.
    return Lerp(Lerp(face[0], face[1], across), Lerp(face[3], face[2], across), up);
  };
  Flat({at(part.x, part.y), at(part.Right(), part.y), at(part.Right(), part.Top()), at(part.x, part.Top())},
       color);
}

void Figure::SortByDepth(std::ptrdiff_t mark) {
  // Being stable, it keeps shapes of equal depth in the order they were made; shapes before the
  // mark stay where they are.
  std::ranges::stable_sort(shapes_.begin() + mark, shapes_.end(), {}, &Shape::depth);
}

Dish Figure::Bake() const {
  Baker baker(kPixelsPerUnit);
  for (const Shape& shape : shapes_) baker.list.Polygon(shape.corners, shape.paint);
  auto [image, origin] = baker.Bake();
  return {std::move(image), origin, kPixelsPerUnit};
}

}  // namespace platform
