/*
 * Marks areas of cells around entities on the ground, with border pieces along their edges and,
 * for forbidden zones, a coloured mesh inside. Areas are first collected with Add; Init then turns
 * them into pictures, so areas added later do not show. Overlapping areas are merged into one set
 * of cells, and both outline and fill are drawn from such a set.
 */
#include "city/entities/views/zone_borders.h"

#include <algorithm>
#include <unordered_set>

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map_utils.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::IntRect;
using Vestra::Vector2i;

DESCRIBE(ZoneBorder) {
  BASE(Component);
  FIELDS(upOffset, botOffset);
}
DESCRIBE(DecorBorderView) { BASE(ZoneBorder); }
DESCRIBE(FrobiddenZoneView) {
  BASE(ZoneBorder);
  FIELD(fill);
}

namespace {

std::unordered_set<Vector2i> CellsOf(const std::vector<IntRect>& areas) {
  // Both bounds count as inside, so 0 to 2 on each axis gives nine cells. Being a set, it holds a
  // cell shared by several areas once.
  std::unordered_set<Vector2i> cells;
  for (const IntRect& area : areas) {
    for (int x = area.xmin; x <= area.xmax; ++x) {
      for (int y = area.ymin; y <= area.ymax; ++y) cells.emplace(x, y);
    }
  }
  return cells;
}

}  // namespace

void ZoneBorder::Add(const Entity& entity, int radius) {
  if (radius == 0) return;
  const IntRect own = entity.IsometricData->Footprint();
  // A footprint from 5 to 6 with radius 2 becomes 3 to 8 on that axis.
  radiusBounds.push_back({own.xmin - radius, own.ymin - radius, own.xmax + radius, own.ymax + radius});
}

void ZoneBorder::MakeOutline(std::string_view piece) {
  const auto put = [&](Vector2i cell, bool runsAlongX) {
    SceneObject& made =
        *ResourcesManagerExt::TryInstantiatePrefab(*ResourcesManager::Instance, piece, &Object(), true);
    made.SetPosition(MapUtils::MakePixelsFromIsometric(cell, false) + (runsAlongX ? upOffset : botOffset));
    // One prefab serves both directions: pieces along x are mirrored vertically.
    if (runsAlongX) made.SetLocalScale(made.LocalScale() * Vector3(1, -1, 1));
  };
  const auto cells = CellsOf(radiusBounds);
  for (const Vector2i cell : cells) {
    // An edge gets a piece only where the neighbour is outside, so none appear between joined
    // areas. The far edges are placed as the near edges of the next cell: a lone cell has two
    // pieces at itself, one at cell + up and one at cell + right.
    if (!cells.contains(cell + Vector2i::down)) put(cell, true);
    if (!cells.contains(cell + Vector2i::up)) put(cell + Vector2i::up, true);
    if (!cells.contains(cell + Vector2i::left)) put(cell, false);
    if (!cells.contains(cell + Vector2i::right)) put(cell + Vector2i::right, false);
  }
}

bool FrobiddenZoneView::Init() {
  if (radiusBounds.empty()) return false;
  const auto mesh = New<Mesh>();
  for (const Vector2i cell : CellsOf(radiusBounds)) {
    // Taken before this cell's corners are added, so it is the index of the first of them. The
    // second cell has n = 4 and the triangles 4, 5, 6 and 4, 6, 7.
    const int n = static_cast<int>(mesh->vertices.size());
    mesh->triangles.insert(mesh->triangles.end(), {n, n + 1, n + 2, n, n + 2, n + 3});
    for (const Vector2i corner : {Vector2i::zero, Vector2i::right, Vector2i::one, Vector2i::up})
      mesh->vertices.push_back(MapUtils::MakePixelsFromIsometric(cell + corner, false));
  }
  // Places and colours go by vertex, so both lists must be as long as the vertices.
  mesh->texturePlaces.resize(mesh->vertices.size());
  mesh->colors.assign(mesh->vertices.size(), fill);
  mesh->RecalculateBounds();

  SceneObject& bounds = SceneObject::Make("bounds", &Object());
  bounds.Add<MeshFilter>().SetSharedMesh(mesh);
  MeshRenderer& renderer = bounds.Add<MeshRenderer>();
  renderer.SetSortingLayer("ActionLayer");
  renderer.SetSortingOrder(-1);
  MakeOutline(SE_PATH);
  return true;
}

}  // namespace Ostrel
