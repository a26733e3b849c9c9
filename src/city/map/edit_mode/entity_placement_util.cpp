/*
 * Turns a size in tiles and the presence of neighbours into a filled mesh and the lines around it.
 * Both functions start from the same rectangle and the same gap, so the lines run along the edge
 * of the fill. They keep no state, and the caller has to build both again when neighbours change.
 */
#include "city/map/edit_mode/entity_placement_util.h"

#include "city/map/ground/ground_parts.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/mesh.h"

namespace Ostrel::EntityPlacementUtil {

using namespace platform;
using Vestra::Vector2i;

namespace {

// Whole-number division puts the extra tile of an odd size on the positive side: size 1 covers
// 0..1, size 2 covers -1..1 and size 3 covers -1..2.
Rect WholeFootprint(Vector2i size) {
  const Vector2 corner = (-(size / 2)).ToVector2();
  return Rect::Between(corner, corner + size.ToVector2());
}

constexpr float GapUnless(bool joins) { return joins ? 0 : BORDER_OFFSET_TILES; }

Vector3 PointAt(float x, float y) { return MapUtils::MakePixelsFromFloatIsometric(x, y); }

}  // namespace

// A strip down the middle, and one at each side that has a neighbour. A strip's end stays short unless both
// neighbours at that corner are there.
Ptr<Mesh> CreatePlacementMesh(Vector2i size, const PlacementData& data) {
  const Rect whole = WholeFootprint(size);
  const auto mesh = New<Mesh>();
  const auto addStrip = [&](float left, float right, bool joinsBottom, bool joinsTop) {
    const Rect strip =
        Rect::Between({left, whole.y + GapUnless(joinsBottom)}, {right, whole.Top() - GapUnless(joinsTop)});
    Ground::AddCells(*mesh, strip, {0, 0, 1, 1});
  };
  const bool bottom = data.HasBottomNeighbour, top = data.HasTopNeighbour;
  const float left = whole.x + BORDER_OFFSET_TILES, right = whole.Right() - BORDER_OFFSET_TILES;
  // For one tile with left and bottom neighbours but none at their corner, this strip covers x
  // .05...95 and y 0...95. The left one covers x 0...05 and y .05...95, which leaves a small notch
  // open at the corner.
  addStrip(left, right, bottom, top);
  if (data.HasLeftNeighbour) {
    addStrip(whole.x, left, bottom && data.HasLeftBottomNeighbour, top && data.HasLeftTopNeighbour);
  }
  if (data.HasRightNeighbour) {
    addStrip(right, whole.Right(), bottom && data.HasRightBottomNeighbour, top && data.HasRightTopNeighbour);
  }
  mesh->RecalculateBounds();
  return mesh;
}

std::vector<Line> CreateOutline(Vector2i size, const PlacementData& data) {
  const Rect whole = WholeFootprint(size);
  const bool l = data.HasLeftNeighbour, b = data.HasBottomNeighbour, r = data.HasRightNeighbour,
             t = data.HasTopNeighbour;
  std::vector<Line> lines;

  // Around the notch where two neighbours meet without a third.
  const auto addNotch = [&](bool isOpen, Vector2 corner) {
    if (!isOpen) return;
    const Vector2 outer = whole.At(corner), inner = whole.Grown(-BORDER_OFFSET_TILES).At(corner);
    // For the left top of a single tile these are (0, .95), (.05, .95) and (.05, 1), before the
    // change to pixels.
    lines.push_back({PointAt(outer.x, inner.y), PointAt(inner.x, inner.y), PointAt(inner.x, outer.y)});
  };
  addNotch(t && l && !data.HasLeftTopNeighbour, {0, 1});
  addNotch(b && l && !data.HasLeftBottomNeighbour, {0, 0});
  addNotch(t && r && !data.HasRightTopNeighbour, {1, 1});
  addNotch(b && r && !data.HasRightBottomNeighbour, {1, 0});

  const float left = whole.x + GapUnless(l), bottom = whole.y + GapUnless(b);
  const float right = whole.Right() - GapUnless(r), top = whole.Top() - GapUnless(t);
  // Side i runs from corner i to the next: left, bottom, right, top. hasNeighbour must keep this
  // order.
  const Vector3 corners[] = {PointAt(left, top), PointAt(left, bottom), PointAt(right, bottom),
                             PointAt(right, top)};
  const bool hasNeighbour[] = {l, b, r, t};
  for (int side = 0; side < 4; ++side) {
    if (hasNeighbour[side]) continue;
    // A line begins at the first side or after a joined one, and otherwise goes on, so back() is
    // never a notch. Standing alone gives one closed line of five points; a bottom neighbour alone
    // gives two lines, the left side and then right with top.
    if (side == 0 || hasNeighbour[side - 1]) lines.push_back({corners[side]});
    lines.back().push_back(corners[(side + 1) % 4]);
  }
  return lines;
}

}  // namespace Ostrel::EntityPlacementUtil
