/*
 * Lays a ski run over the points that the database has for it. Lay turns them into cells relative
 * to its object and bends them into way_, the middle line on which everything else rests. Bank,
 * snow and moguls go into one mesh in that order, and flags become children of their own.
 * SurfaceAt measures against the same line, so until Lay has run it finds no snow anywhere.
 */
#include "city/map/ground/piste.h"

#include <algorithm>
#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/vectors_db.h"
#include "city/map/map_utils.h"
#include "city/map/sorting_layers.h"
#include "platform/draw/world/mesh.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(Piste) {
  BASE(Component);
  FIELDS(flag);
}

namespace {

// Also the distance in way_ from one given point to the next: point 2 is at index 16. The flags
// rely on this.
constexpr int kStepsPerBend = 8;
constexpr float kHalfWidth = 1.45f;  // all lengths are cells
constexpr Color kSnow = Color::Hex(0xFAFDFF), kBank = Color::Hex(0xC4DBE8), kHollow = Color::Hex(0xCFE2EE);

// A soft curve through all the points.
std::vector<Vector2> Bend(const std::vector<Vector2>& points) {
  // There must be at least one point. Indices past the end give the last point, so the curve needs
  // no extra points beyond its ends.
  const auto at = [&](std::size_t i) { return points[std::min(i, points.size() - 1)]; };
  std::vector<Vector2> curve;
  for (std::size_t i = 0; i + 1 < points.size(); ++i) {
    const Vector2 from = points[i], to = points[i + 1];
    // The direction at a point is half the way between its two neighbours. Both stretches that
    // meet there use the same value, so the curve has no kink.
    const Vector2 leaving = (to - at(i > 0 ? i - 1 : 0)) / 2, arriving = (at(i + 2) - from) / 2;
    for (int step = 0; step < kStepsPerBend; ++step) {
      const float t = static_cast<float>(step) / kStepsPerBend, t2 = t * t, t3 = t2 * t;
      // At t = 0 this is exactly from, and at t = .5 it is half of each point plus an eighth of
      // leaving minus an eighth of arriving. No stretch adds its own end, as the next one begins
      // there; the very last point is added after the loop. Three points give 17.
      curve.push_back(from * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) +
                      arriving * (t3 - t2));
    }
  }
  curve.push_back(points.back());
  return curve;
}

// A quarter turn from the direction between the neighbours of i. At either end the point itself
// stands in for the missing neighbour.
Vector2 AcrossAt(const std::vector<Vector2>& way, std::size_t i) {
  const Vector2 along = (way[std::min(i + 1, way.size() - 1)] - way[i > 0 ? i - 1 : 0]).Normalized();
  return {-along.y, along.x};
}

// Fills all three lists together, so that they stay equally long and the returned index holds for
// each.
int AddVertex(Mesh& mesh, Vector2 cell, const Color& color) {
  mesh.vertices.push_back(MapUtils::MakePixelsFromFloatIsometric(cell));
  mesh.texturePlaces.push_back({});
  mesh.colors.push_back(color);
  return static_cast<int>(mesh.vertices.size()) - 1;
}

// Its edges swing a little, as grass grows into the snow, and both ends are round.
void AddSnow(Mesh& mesh, const std::vector<Vector2>& way, float halfWidth, const Color& color) {
  constexpr float kSoftEdge = .1f;
  const auto last = static_cast<int>(way.size()) - 1;
  for (int i = 0; i <= last; ++i) {
    // The width follows a quarter circle over the first and last five steps: nothing at step 0, .6
    // of it at step 1 and all of it from step 5.
    const float end = std::min(1.0f, static_cast<float>(std::min(i, last - i)) / 5);
    const float roundness = std::sqrt(1 - (1 - end) * (1 - end));
    const Vector2 across = AcrossAt(way, static_cast<std::size_t>(i));
    const auto edge = [&](float side) {
      // The sine changes its sign with the side, so both edges move the same way and the band
      // sways without changing its width.
      const float swing = .16f * std::sin(static_cast<float>(i) * 1.1f * side + side);
      return (halfWidth + swing) * roundness * side;
    };
    const float left = edge(-1), right = edge(1);
    const int first = AddVertex(mesh, way[i] + across * (left - kSoftEdge), color.WithAlpha(0));
    AddVertex(mesh, way[i] + across * left, color);
    AddVertex(mesh, way[i] + across * right, color);
    AddVertex(mesh, way[i] + across * (right + kSoftEdge), color.WithAlpha(0));
    // Four vertices in a row make three columns: soft edge, snow, soft edge. Corners 4 and 5
    // belong to the next row, which the last row does not have.
    for (int column = 0; i < last && column < 3; ++column) {
      for (const int corner : {0, 1, 4, 1, 5, 4}) mesh.triangles.push_back(first + column + corner);
    }
  }
}

// The shade in front of a heap of snow.
void AddMogul(Mesh& mesh, Vector2 middle, float radius) {
  constexpr int kCorners = 12;
  const int first = AddVertex(mesh, middle, kHollow);
  for (int i = 0; i < kCorners; ++i) {
    const float angle = 2 * kPi * static_cast<float>(i) / kCorners;
    const int corner =
        AddVertex(mesh, middle + Vector2{std::cos(angle), std::sin(angle)} * radius, kHollow.WithAlpha(0));
    // The next corner may not have been added yet, but its index is already known. The last
    // triangle wraps round to first + 1.
    mesh.triangles.insert(mesh.triangles.end(), {first, corner, first + 1 + (i + 1) % kCorners});
  }
}

}  // namespace

void Piste::Lay(std::string_view location) {
  std::vector<Vector2> points;
  for (const Vector2 point : TheDataBase().VectorsDB->GetVectorByType(VectorType::defSki))
    points.push_back(MapUtils::MakeFloatIsometricFromPixels(point - Object().Position().XY()));
  way_ = Bend(points);

  const auto mesh = New<Mesh>();
  // The bank has to come first so that the snow covers its middle. Both sway alike at each step,
  // which leaves an even rim of .18 on either side.
  AddSnow(*mesh, way_, kHalfWidth + .18f, kBank);
  AddSnow(*mesh, way_, kHalfWidth, kSnow);
  Random chance(1);
  const auto share = [&] { return static_cast<float>(chance.Next()); };
  // Three steps at each end stay free, as the snow narrows there. A mogul lies up to 1 cell off
  // the middle with a radius up to .4, so it reaches 1.4 of the 1.45 cells. The sum on the left
  // keeps the unsigned count from wrapping on a short way.
  for (std::size_t i = 3; i + 3 < way_.size(); ++i)
    AddMogul(*mesh, way_[i] + AcrossAt(way_, i) * (2 * share() - 1), .2f + .2f * share());
  Ground::Draw(Object(), mesh, {});

  const Ptr<Sprite> picture = Ground::FindPicture(location, flag);
  // Flags stand in pairs at the given points except the first and the last. With 17 points in way_
  // that is index 8 alone. Without a picture there are none.
  for (std::size_t bend = kStepsPerBend; picture && bend + 1 < way_.size(); bend += kStepsPerBend) {
    for (const float side : {-1.0f, 1.0f}) AddFlag(picture, way_[bend] + AcrossAt(way_, bend) * side);
  }
}

void Piste::AddFlag(const Ptr<Sprite>& picture, Vector2 cell) {
  SceneObject& planted = SceneObject::Make("Flag", &Object());
  planted.SetLocalPosition(MapUtils::MakePixelsFromFloatIsometric(cell));
  SpriteRenderer& renderer = planted.Add<SpriteRenderer>();
  renderer.SetSprite(picture);
  renderer.SetSortingLayer(NameOf(SortingLayers::Flowers));
}

SurfaceType Piste::SurfaceAt(Vector2 point) const {
  const Vector2 cell = MapUtils::MakeFloatIsometricFromPixels(point - Object().Position().XY());
  // Distance is taken to the points of way_, not to the lines between them. Halfway between two
  // that are 1 cell apart the snow still counts out to about 1.36 cells. Sway and bank are
  // ignored.
  const bool isOnSnow =
      std::ranges::any_of(way_, [cell](Vector2 middle) { return (middle - cell).Length() < kHalfWidth; });
  return isOnSnow ? SurfaceType::snow : SurfaceType::whatever;
}

}  // namespace Ostrel
