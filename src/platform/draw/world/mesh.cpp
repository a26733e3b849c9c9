/*
 * Loads meshes and keeps the rectangle around the corners that their triangles use. Reading works
 * it out; code that changes the public lists must call RecalculateBounds itself.
 */
#include "platform/draw/world/mesh.h"

#include "platform/content/settings.h"

namespace platform {

DESCRIBE(Mesh) {
  FIELDS(vertices, triangles);
  FIELD(texturePlaces).Named("uv");
  FIELD(colors).Named("colors32");
  AFTER_READING(RecalculateBounds);
}

Ptr<Mesh> Mesh::Load(std::string_view name) { return LoadSettings<Mesh>(name); }

void Mesh::Clear() {
  vertices.clear(), texturePlaces.clear(), colors.clear(), triangles.clear();
  bounds_ = {};
}

void Mesh::RecalculateBounds() {
  bounds_ = {};
  bool first = true;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    // Three equal corners cover nothing; counted, they would stretch the bounds to that vertex.
    if (triangles[i] == triangles[i + 1] && triangles[i] == triangles[i + 2]) continue;
    for (int k = 0; k < 3; ++k) {
      const int index = triangles[i + k];
      if (index < 0 || index >= int(vertices.size())) continue;
      const Vector2 at = vertices[index].XY();
      // The first corner replaces the empty rectangle, which would otherwise pull in the origin.
      bounds_ =
          first ? Rect{at.x, at.y, 0, 0} : Rect::Between(Min(bounds_.Min(), at), Max(bounds_.Max(), at));
      first = false;
    }
  }
}

}  // namespace platform
