/*
 * Draws a patch of ground as polygons. Its areas are laid out in cells around the middle of the
 * object, and OnLawn turns the points into places on the map at the last moment. Rim, surface and
 * stripes are painted in this order, each over the one before.
 */
#include "lobby/map/ground_patch.h"

#include "city/profile/profile_controller.h"
#include "platform/draw/pictures/recipe.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GroundPatch) {
  BASE(Renderer);
  FIELDS(cells, corner, color, rim, stripes, snow);
}

static constexpr float rimWidth = 0.14f;
static Vector2 OnLawn(Vector2 cell) { return OnMap(cell.x, cell.y) / 100; }

Rect GroundPatch::LocalBounds() const {
  // The rim adds its width on both sides of both axes, hence four times. A patch of 3 by 2 cells
  // counts as 5.56.
  const float across = OnLawn({cells.x + cells.y + 4 * rimWidth, 0}).x;
  return Rect::Around({}, {across, across / 2});
}

void GroundPatch::DrawInWorld(DrawList& list) const {
  list.view.matrix = list.view.matrix * Object().World();
  const Rect area = Rect::Around({}, cells);
  if (rim.a > 0) DrawPiece(list, area.Grown(rimWidth), corner + rimWidth, rim);
  const auto town = Ostrel::ProfileController::Instance;
  const bool isCovered = snow.a > 0 && town && town->IsWinter;
  DrawPiece(list, area, corner, isCovered ? snow : color);
  if (stripes.a == 0 || isCovered) return;
  // Stripes are one cell wide with a gap of one. With a width of 6 and a corner of 0.5 they begin
  // at -2.5, -0.5 and 1.5; the 0.01 keeps the last one despite rounding.
  for (float x = area.x + corner; x + 1 <= area.Right() - corner + 0.01f; x += 2)
    DrawPiece(list, {x, area.y, 1, area.height}, 0, stripes);
}

void GroundPatch::DrawPiece(DrawList& list, const Rect& area, float radius, const Color& paint) const {
  const Rect inner = area.Grown(-radius);
  const Vector2 middles[] = {
      {inner.Right(), inner.Top()}, {inner.x, inner.Top()}, inner.Min(), {inner.Right(), inner.y}};
  // A sharp corner needs one point, a round one nine. The middles are listed in the order of the
  // quarter turns, so the outline does not cross itself.
  const int steps = radius > 0 ? 8 : 0;
  std::vector<Vector2> outline;
  for (int side = 0; side < 4; ++side) {
    for (int step = 0; step <= steps; ++step) {
      const float angle = (static_cast<float>(side) + static_cast<float>(step) / 8) * kPi / 2;
      outline.push_back(OnLawn(middles[side] + Vector2(std::cos(angle), std::sin(angle)) * radius));
    }
  }
  list.Polygon(outline, paint);
}

}  // namespace Vestra
