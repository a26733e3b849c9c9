/*
 * Draws meshes in the user interface and builds flat grids. CustomMeshImage fits its mesh to a
 * rectangle in two steps, first choosing the area and then scaling the vertices to it; the
 * material then decides how many times the mesh is drawn. GenerateMesh makes a new grid on each
 * call of MakeMesh and hands it to the object's filter.
 */
#include "core/graphics/meshes.h"

#include <cmath>

#include "platform/draw/draw_list.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CustomMeshImage) {
  BASE(Graphic);
  FIELDS(PreserveAspect, mesh, mat);
}
DESCRIBE(GenerateMesh) {
  BASE(Component);
  FIELDS(XSize, YSize);
  OPERATIONS(MakeMesh);
}
DESCRIBE(VertexEdit) { BASE(Component); }
DESCRIBE(VertexObject) { BASE(Component); }

// The part of the rectangle that has the shape of the mesh; the mesh says where its middle lies.
Rect CustomMeshImage::GetDrawingDimensions(Rect rect) const {
  const Rect& bounds = mesh->Bounds();
  // The checks on height also keep the divisions below from dividing by zero.
  if (!PreserveAspect || bounds.width <= 0 || bounds.height <= 0 || rect.height <= 0) return rect;
  const float shape = bounds.width / bounds.height;
  if (shape > rect.width / rect.height) {
    const float height = rect.width / shape;
    // A mesh of 2 by 1 in a rectangle of 20 by 30 gets the height 10. With its bounds starting at
    // y = -0.5, half of the spare 20 goes below it. The old height is needed here, so it is
    // replaced only afterwards.
    rect.y += std::abs(bounds.y) / bounds.height * (rect.height - height);
    rect.height = height;
  } else {
    const float width = shape * rect.height;
    rect.x += std::abs(bounds.x) / bounds.width * (rect.width - width);
    rect.width = width;
  }
  return rect;
}

void CustomMeshImage::Draw(DrawList& list, const Rect& rect) const {
  if (!mesh || mesh->Bounds().width <= 0 || mesh->Bounds().height <= 0) return;
  const Rect area = GetDrawingDimensions(rect);
  Vector2 scale = area.Size() / mesh->Bounds().Size();
  // One side that already fits turns off scaling for both: a scale of {10, 1} becomes {1, 1}.
  if (scale.x == 1 || scale.y == 1) scale = Vector2::One;

  std::vector<DrawList::Point> points(mesh->vertices.size());
  for (std::size_t i = 0; i < points.size(); ++i) {
    points[i].place = mesh->vertices[i].XY() * scale;
    if (i < mesh->texturePlaces.size()) points[i].texture = mesh->texturePlaces[i];
    if (i < mesh->colors.size()) points[i].color = mesh->colors[i];
  }
  const Ptr<Texture> texture = mat ? mat->ShownTexture() : nullptr;
  const Tint tint = mat ? mat->GetLook().tint * GetColor() : GetTint();
  const std::vector<Ptr<Texture>> layers = mat ? mat->Layers() : std::vector<Ptr<Texture>>();
  // Layers replace a missing main texture; with neither, the mesh is drawn once without a picture.
  if (texture || layers.empty()) list.Mesh(points, mesh->triangles, texture.Get(), tint);
  for (const Ptr<Texture>& layer : layers) list.Mesh(points, mesh->triangles, layer.Get(), tint);
}

void GenerateMesh::MakeMesh() {
  mesh = New<Mesh>();
  for (int y = 0; y <= YSize; ++y) {
    for (int x = 0; x <= XSize; ++x) {
      mesh->vertices.emplace_back(static_cast<float>(x), static_cast<float>(y));
      mesh->texturePlaces.emplace_back(static_cast<float>(x) / XSize, static_cast<float>(y) / YSize);
    }
  }
  // A row has one more vertex than it has cells.
  const int row = XSize + 1;
  for (int y = 0; y < YSize; ++y) {
    for (int a = y * row; a < y * row + XSize; ++a) {
      // With XSize 2 the first cell gives 0, 3, 1 and 1, 3, 4.
      mesh->triangles.insert(mesh->triangles.end(), {a, a + row, a + 1, a + 1, a + row, a + row + 1});
    }
  }
  mesh->RecalculateBounds();
  Object().FindOrAdd<MeshRenderer>();
  Object().FindOrAdd<MeshFilter>().SetSharedMesh(mesh);
}

}  // namespace Vestra
