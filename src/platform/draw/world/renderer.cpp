/*
 * Puts sprites, meshes and lines of the world into a DrawList. An enabled renderer joins
 * DrawnThings and leaves it when disabled; sorting, bounds and DrawInWorld are what it offers
 * there. DrawInWorld multiplies the matrix of the list by that of its object, unless a line has
 * world points, and leaves it so, which means the caller has to set the matrix anew for the next
 * renderer. The look comes from ShownMaterial, where own values go before the material.
 */
#include "platform/draw/world/renderer.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace platform {

DESCRIBE(Renderer) {
  BASE(Component);
  FIELDS(sortingLayer, sortingOrder, material);
}
DESCRIBE(SpriteRenderer) {
  BASE(Renderer);
  FIELDS(sprite, color, flipX, size, maskInteraction);
}
DESCRIBE(SpriteMask) {
  BASE(Component);
  FIELDS(size, pivot);
}
// The mesh is not among the described fields; it comes through SetSharedMesh.
DESCRIBE(MeshFilter) { BASE(Component); }
DESCRIBE(MeshRenderer) { BASE(Renderer); }
DESCRIBE(LineRenderer) {
  BASE(Renderer);
  FIELDS(points, width, color, useWorldSpace);
}

namespace {

// Draws a shape with all passes of its material: outline, itself, glow.
template <class Shape>
void DrawPasses(DrawList& list, const Material* material, const Color& color, Shape draw) {
  // Without a material there is a single pass in the plain colour.
  if (!material) return draw(Tint{color});
  const Material::Look& look = material->GetLook();
  if (look.outline > 0) {
    // Eight copies, 45 degrees apart, make the outline. Each starts from the saved matrix, or the
    // shifts would add up. The shift goes to the origin of the combined matrix, so turning or
    // scaling the object doesn't distort it.
    const Matrix before = list.view.matrix;
    for (int i = 0; i < 8; ++i) {
      const float angle = kPi / 4 * float(i);
      list.view.matrix = before;
      list.view.matrix.origin += Vector3(std::cos(angle), std::sin(angle)) * look.outline;
      draw(Tint::Filled(look.outlineColor.WithAlpha(look.tint.color.a * color.a)));
    }
    list.view.matrix = before;
  }
  // Drawn after the outline, so that it covers the middle of the eight copies and leaves only
  // their rim.
  draw(look.tint * color);
  if (look.glow.a > 0) {
    Tint light = Tint::Filled(look.glow.WithAlpha(look.glow.a * color.a));
    light.glow = 1;
    draw(light);
  }
}

}  // namespace

void Renderer::SetSortingLayer(std::string_view name) {
  sortingLayer = name;
  // Forgets the number found for the old name; GetSorting looks up the new one when it is next
  // asked.
  layerNumber_ = -1;
}

Sorting Renderer::GetSorting() const {
  if (layerNumber_ < 0) layerNumber_ = SortingLayerNumber(sortingLayer);
  return {layerNumber_, sortingOrder};
}

void Renderer::SetSharedMaterial(Ptr<Material> value) {
  material = std::move(value);
  // The new material may belong to others too, so the next OwnMaterial has to copy it again.
  isOwn_ = false;
}

Material& Renderer::OwnMaterial() {
  // The copy takes the place of the shared material, so SharedMaterial returns it from then on.
  // While own values are set, ShownMaterial prefers them and changes made here don't show.
  if (!isOwn_) material = material ? material->Copy() : New<Material>();
  isOwn_ = true;
  return *material;
}

Rect Renderer::Bounds() const { return RectAround(Object().World(), LocalBounds()); }

// A derived class that overrides these two has to call them, or it doesn't join or leave.
void Renderer::OnEnable() { DrawnThings::Join(Object(), *this); }
void Renderer::OnDisable() { DrawnThings::Leave(Object(), *this); }

// --- Sprites

Vector2 SpriteRenderer::DrawnSize() const {
  if (size != Vector2::Zero || !sprite) return size;
  return sprite->Size();
}

Rect SpriteRenderer::LocalBounds() const {
  if (!sprite) return {};
  const Vector2 drawn = DrawnSize(), own = sprite->Size();
  Rect area = sprite->Bounds();
  // Scales offset and size alike, so the pivot stays in place: a sprite 2 wide from x = -1, drawn
  // 6 wide, starts at -3. A sprite without extent keeps its own bounds, as there is nothing to
  // divide by.
  if (own.x > 0 && own.y > 0) {
    area = {area.x * drawn.x / own.x, area.y * drawn.y / own.y, drawn.x, drawn.y};
  }
  // Mirrors around the pivot: an area from -1 to 3 becomes one from -3 to 1.
  if (flipX) area.x = -area.Right();
  return area;
}

std::vector<Rect> SpriteRenderer::VisibleParts(const Rect& whole) const {
  if (maskInteraction == MaskInteraction::None) return {whole};
  const Ref<SpriteMask> mask = Object().FindBelow<SpriteMask>();
  const bool inside = maskInteraction == MaskInteraction::VisibleInsideMask;
  // Without a mask the hole is empty: VisibleInsideMask then shows nothing, VisibleOutsideMask the
  // whole sprite.
  const Rect hole = mask ? whole.Common(mask->Area(Object())) : Rect{};
  if (inside) return {hole};
  if (hole.width <= 0 || hole.height <= 0) return {whole};
  // Four strips around the hole that don't overlap: below and above in full width, left and right
  // only as high as the hole. Strips without extent are skipped by DrawInWorld.
  return {{whole.x, whole.y, whole.width, hole.y - whole.y},
          {whole.x, hole.Top(), whole.width, whole.Top() - hole.Top()},
          {whole.x, hole.y, hole.x - whole.x, hole.height},
          {hole.Right(), hole.y, whole.Right() - hole.Right(), hole.height}};
}

void SpriteRenderer::DrawInWorld(DrawList& list) const {
  if (!sprite || color.a <= 0) return;
  const Material* look = ShownMaterial();
  // A material may bring its own picture, as those with a separate picture for the alpha do.
  const Ptr<Texture> other = look && look->GetTexture("_AlphaTex") ? look->ShownTexture() : Ptr<Texture>();
  Texture& texture = other ? *other : sprite->Picture();
  const Rect whole = LocalBounds(), source = sprite->Area();
  list.view.matrix = list.view.matrix * Object().World();
  for (const Rect& part : VisibleParts(whole)) {
    // Also keeps the divisions below from a zero: a part with extent lies in a whole with extent.
    if (part.width <= 0 || part.height <= 0) continue;
    Rect from{source.x + (part.x - whole.x) / whole.width * source.width,
              source.y + (part.y - whole.y) / whole.height * source.height,
              part.width / whole.width * source.width, part.height / whole.height * source.height};
    // Reads the mirrored piece backwards. With a source from 0 to 64, the piece at 0 of width 16
    // becomes 64 with width -16, which runs from 64 to 48.
    if (flipX) from = {2 * source.x + source.width - from.x, from.y, -from.width, from.height};
    DrawPasses(list, look, color,
               [&](const Tint& tint) { list.Picture(texture.Stored(), from, part, tint); });
  }
}

Rect SpriteMask::Area(const SceneObject& of) const {
  // The pivot is a share of the size: size 4 by 2 with pivot (.5, 0) gives x from -2 to 2 and y
  // from 0 to 2.
  const Rect own{-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
  return RectAround(of.World().Inverse() * Object().World(), own);
}

// --- Meshes

Ptr<Mesh> MeshRenderer::GetMesh() const {
  const Ref<MeshFilter> filter = Object().Find<MeshFilter>();
  return filter ? filter->SharedMesh() : Ptr<Mesh>();
}

Rect MeshRenderer::LocalBounds() const {
  const Ptr<Mesh> mesh = GetMesh();
  return mesh ? mesh->Bounds() : Rect{};
}

namespace {

std::vector<DrawList::Point> PointsOf(const Mesh& mesh, Vector2 textureScale) {
  std::vector<DrawList::Point> points;
  points.reserve(mesh.vertices.size());
  for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
    // Depth is dropped. Corners beyond the end of the shorter lists get the texture place zero and
    // the colour white.
    points.push_back({mesh.vertices[i].XY(),
                      i < mesh.texturePlaces.size() ? mesh.texturePlaces[i] * textureScale : Vector2(),
                      i < mesh.colors.size() ? mesh.colors[i] : Color::White});
  }
  return points;
}

}  // namespace

void MeshRenderer::DrawInWorld(DrawList& list) const {
  const Ptr<Mesh> mesh = GetMesh();
  if (!mesh || mesh->vertices.empty()) return;
  const Material* look = ShownMaterial();
  const Ptr<Texture> texture = look ? look->ShownTexture() : Ptr<Texture>();
  const Vector2 scale = look ? look->MainTextureScale() : Vector2::One;
  list.view.matrix = list.view.matrix * Object().World();
  const std::vector<DrawList::Point> points = PointsOf(*mesh, scale);
  const std::vector<Ptr<Texture>> layers = look ? look->Layers() : std::vector<Ptr<Texture>>();
  // The main pass is left out only when there are layers and no main texture. A mesh with neither
  // is still drawn, without a texture.
  if (texture || layers.empty()) {
    DrawPasses(list, look, Color::White,
               [&](const Tint& tint) { list.Mesh(points, mesh->triangles, texture.Get(), tint); });
  }
  // Layers lie over the main pass in their order, unscaled and with the tint alone, without
  // outline or glow. Without a material there are none, so look is not null here.
  for (const Ptr<Texture>& layer : layers) {
    list.Mesh(PointsOf(*mesh, Vector2::One), mesh->triangles, layer.Get(), look->GetLook().tint);
  }
}

// --- Lines

Rect LineRenderer::LocalBounds() const {
  if (points.empty()) return {};
  // Bounds applies the matrix of the object to the result, so points given in the world are first
  // brought back into its space.
  const Matrix back = useWorldSpace ? Object().World().Inverse() : Matrix();
  Vector2 low = back.Point(points[0]).XY(), high = low;
  for (const Vector3& point : points) {
    low = Min(low, back.Point(point).XY()), high = Max(high, back.Point(point).XY());
  }
  return Rect::Between(low, high).Grown(width / 2);
}

void LineRenderer::DrawInWorld(DrawList& list) const {
  std::vector<Vector2> line;
  for (const Vector3& point : points) line.push_back(point.XY());
  if (!useWorldSpace) list.view.matrix = list.view.matrix * Object().World();
  const Material* look = ShownMaterial();
  // Of the material only the tint colour counts here; lines don't go through DrawPasses.
  list.Line(line, width, look ? color * look->GetLook().tint.color : color);
}

}  // namespace platform
