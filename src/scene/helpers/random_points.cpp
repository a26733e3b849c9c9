/*
 * Draws random points from shares and whole numbers. The circle functions take a random direction
 * of length 1 and differ in how they scale it.
 */
#include "scene/helpers/random_points.h"

#include <cmath>

#include "platform/object/random.h"

namespace Vestra {

using namespace platform;

namespace {

// A point of the circle with radius 1, any of them equally likely.
Vector2 RandomDirection() {
  // A share of 0.25 is a quarter turn and gives the point (1, 0).
  const float angle = RandomShare() * 2 * kPi;
  return {std::sin(angle), std::cos(angle)};
}

}  // namespace

Vector2 AppUtils::RandomPointInBox2D(Collider& collider2D) {
  collider2D.SetEnabled(true);
  return collider2D.Bounds().At({RandomShare(), RandomShare()});
}

Vector2 AppUtils::RandomPointInBox2DFromCenter(const Ref<Collider>& collider2D) {
  return collider2D ? RandomPointInBox2D(*collider2D) - collider2D->Bounds().Center() : Vector2();
}

Vector3 AppUtils::RandomPositionInCircle(float radius) {
  // The root spreads the points evenly over the area: a share of 0.25 gives half the radius, and
  // the circle of half the radius holds a quarter of the area.
  const Vector2 point = RandomDirection() * (std::sqrt(RandomShare()) * radius);
  return {point.x, 0, point.y};
}

Vector3 AppUtils::RandomPositionInBox(int offset) {
  const auto draw = [offset] { return static_cast<float>(RandomInt(-offset, offset + 1)); };
  const float x = draw();
  return {x, 0, draw()};
}

Vector3 AppUtils::RandomCircle(const Vector3& center, float radius) {
  const Vector2 edge = RandomDirection() * radius;
  // Each axis has a share of its own: the edge (3, 4) with shares 0.5 and 0.25 gives (1.5, 1).
  return center + Vector3(RandomShare() * edge.x, 0, RandomShare() * edge.y);
}
Vector3 AppUtils::RandomCircle2D(const Vector3& center, float radius) {
  const Vector2 edge = RandomDirection() * radius;
  return center + Vector3(RandomShare() * edge.x, RandomShare() * edge.y);
}
Vector3 AppUtils::RandomCircleOutline2D(const Vector3& center, float radius) {
  return center + Vector3(RandomDirection() * radius);
}

}  // namespace Vestra
