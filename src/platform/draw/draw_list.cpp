/*
 * Collects triangles in pixels, in batches that share a few textures. Picture and QuadInPixels
 * lead to Quad, Quad to Push, and Push clips and appends; Add takes over the triangles of another
 * list. Matrix, tint and clip of the view are applied at the moment of the call, so changing them
 * later does not touch what was added. Each batch covers one unbroken run of indices and vertices,
 * so only the last batch may grow.
 */
#include "platform/draw/draw_list.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

void Apply(const Tint& tint, const Color& view, Vertex& vertex) {
  const Color color = tint.color * view;
  // Bytes cannot hold more than 1, so a brighter colour is divided by its brightest part and the
  // excess goes into boost. Red 2, green 1 and blue 0.5 become 255, 128 and 64 with boost 255;
  // beyond 2 the boost grows no further.
  const float brightest = std::max({color.r, color.g, color.b, 1.0f});
  vertex.color[0] = ByteOf(color.r / brightest), vertex.color[1] = ByteOf(color.g / brightest);
  vertex.color[2] = ByteOf(color.b / brightest), vertex.color[3] = ByteOf(color.a);
  vertex.added[0] = ByteOf(tint.added.r * view.r), vertex.added[1] = ByteOf(tint.added.g * view.g);
  vertex.added[2] = ByteOf(tint.added.b * view.b);
  vertex.grey = ByteOf(tint.grey), vertex.glow = ByteOf(tint.glow), vertex.boost = ByteOf(brightest - 1);
  // The circle has 256 steps, so 180 degrees give 128. 359.9 rounds to 256, which the byte turns
  // into 0, the same hue.
  vertex.hue = std::uint8_t(int(Repeat(tint.hue, 360) / 360 * 256 + .5f));
}

Vertex Between(const Vertex& from, const Vertex& to, float part) {
  // What is not mixed below comes from the first vertex, above all the slot: it is a number of a
  // texture, and a value between two slots would mean another one.
  Vertex result = from;
  const auto mix = [&](float a, float b) { return a + (b - a) * part; };
  result.x = mix(from.x, to.x), result.y = mix(from.y, to.y);
  result.u = mix(from.u, to.u), result.v = mix(from.v, to.v);
  for (int i = 0; i < 4; ++i) result.color[i] = std::uint8_t(mix(from.color[i], to.color[i]) + .5f);
  for (int i = 0; i < 3; ++i) result.added[i] = std::uint8_t(mix(from.added[i], to.added[i]) + .5f);
  return result;
}

// Needs at least one vertex; callers turn empty input away before.
Rect Bounds(std::span<const Vertex> vertices) {
  float left = vertices[0].x, right = left, bottom = vertices[0].y, top = bottom;
  for (const Vertex& v : vertices) {
    left = std::min(left, v.x), right = std::max(right, v.x);
    bottom = std::min(bottom, v.y), top = std::max(top, v.y);
  }
  return {left, bottom, right - left, top - bottom};
}

bool Inside(const Rect& inner, const Rect& outer) {
  return inner.x >= outer.x && inner.y >= outer.y && inner.Right() <= outer.Right() &&
         inner.Top() <= outer.Top();
}

bool Outside(const Rect& a, const Rect& b) {
  // Areas that only touch count as outside, as they share no pixel.
  return a.x >= b.Right() || b.x >= a.Right() || a.y >= b.Top() || b.y >= a.Top();
}

// A texture that is missing gives the number of slots, which is no valid slot, so BatchWith must
// have added it before.
std::uint8_t SlotOf(const Batch& batch, TextureId texture) {
  return std::uint8_t(std::find(batch.textures, batch.textures + batch.slots, texture) - batch.textures);
}

}  // namespace

Rect RectAround(const Matrix& matrix, const Rect& area) {
  Vector2 low = matrix.Point(area.Min()).XY(), high = low;
  // All four corners are needed, since after a turn any of them can be the outermost.
  for (const Vector2 part : {Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    const Vector2 corner = matrix.Point(area.At(part)).XY();
    low = Min(low, corner), high = Max(high, corner);
  }
  return Rect::Between(low, high);
}

void DrawList::Clear() {
  triangles_.vertices.clear();
  triangles_.indices.clear();
  triangles_.batches.clear();
  // Negative means not taken yet: the next Push or Add sets it.
  epoch_ = -1;
}

Rect DrawList::Drawn() const { return IsEmpty() ? Rect{} : Bounds(triangles_.vertices); }

float DrawList::PixelsPerUnit() const {
  const Vector3 x = view.matrix.right, y = view.matrix.up;
  // The root of the area that one square unit covers, so turning does not matter: scales of 2 and
  // 8 give 4.
  return std::sqrt(std::abs(x.x * y.y - x.y * y.x));
}

Batch& DrawList::BatchWith(std::span<const TextureId> textures) {
  auto& batches = triangles_.batches;
  const auto join = [&](Batch& batch) {
    for (const TextureId texture : textures) {
      const auto end = batch.textures + batch.slots;
      if (std::find(batch.textures, end, texture) != end) continue;
      if (batch.slots == Batch::kSlots) return false;
      batch.textures[batch.slots++] = texture;
    }
    return true;
  };
  if (!batches.empty()) {
    // Tries on a copy, because join may fill some slots before it runs out of them, and a failed
    // try must leave the batch as it was.
    Batch joined = batches.back();
    if (join(joined)) return batches.back() = joined;
  }
  // Begins at the present ends of both lists, so it must be made before its vertices and indices
  // are appended.
  batches.push_back({{}, 0, int(triangles_.indices.size()), 0, int(triangles_.vertices.size())});
  join(batches.back());
  return batches.back();
}

void DrawList::PushClipped(const Vertex (&triangle)[3]) {
  std::vector<Vertex> corners(triangle, triangle + 3), kept;
  const Rect& clip = view.clip;
  const auto cut = [&](auto inside) {  // inside: how far a corner lies within one edge
    // Cuts the polygon along one edge of the clip: corners inside stay, and a new one arises where
    // a side crosses. With 2 inside and 6 outside it lies at 2 / (2 + 6) = 0.25 of the way.
    kept.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const Vertex &from = corners[i], &to = corners[(i + 1) % corners.size()];
      const float here = inside(from), there = inside(to);
      if (here >= 0) kept.push_back(from);
      if ((here < 0) != (there < 0)) kept.push_back(Between(from, to, here / (here - there)));
    }
    corners.swap(kept);
  };
  cut([&](const Vertex& v) { return v.x - clip.x; });
  cut([&](const Vertex& v) { return clip.Right() - v.x; });
  cut([&](const Vertex& v) { return v.y - clip.y; });
  cut([&](const Vertex& v) { return clip.Top() - v.y; });
  // Nothing is left, though the bounds in Push touched the clip: a slanted triangle can pass by
  // its corner.
  if (corners.size() < 3) return;
  const auto first = std::uint32_t(triangles_.vertices.size());
  triangles_.vertices.insert(triangles_.vertices.end(), corners.begin(), corners.end());
  // The rest stays convex, so a fan from the first corner fills it: four corners give 0, 1, 2 and
  // 0, 2, 3.
  for (std::uint32_t i = 2; i < corners.size(); ++i) {
    triangles_.indices.insert(triangles_.indices.end(), {first, first + i - 1, first + i});
  }
}

void DrawList::Push(std::span<const Vertex> corners, std::span<const std::uint32_t> indices,
                    TextureId texture) {
  if (corners.empty() || indices.empty()) return;
  const Rect bounds = Bounds(corners);
  if (Outside(bounds, view.clip)) return;
  if (epoch_ < 0) epoch_ = Pages::Epoch();
  Batch& batch = BatchWith({&texture, 1});
  const std::uint8_t slot = SlotOf(batch, texture);
  const std::size_t start = triangles_.indices.size();
  // Vertices wholly inside are copied with their shared corners. Otherwise each triangle is cut by
  // itself, for which the indices must come in threes.
  if (Inside(bounds, view.clip)) {
    const auto first = std::uint32_t(triangles_.vertices.size());
    triangles_.vertices.insert(triangles_.vertices.end(), corners.begin(), corners.end());
    for (auto i = first; i < triangles_.vertices.size(); ++i) triangles_.vertices[i].slot = slot;
    for (const std::uint32_t index : indices) triangles_.indices.push_back(first + index);
  } else {
    for (std::size_t i = 0; i < indices.size(); i += 3) {
      Vertex corner[3] = {corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]};
      for (Vertex& v : corner) v.slot = slot;
      PushClipped(corner);
    }
  }
  // Counted from the real growth, since cutting changes the number of indices.
  batch.count += int(triangles_.indices.size() - start);
}

void DrawList::Add(const DrawList& other, Vector2 move) {
  if (other.IsEmpty()) return;
  const bool tinted = view.tint != Color::White, moved = move != Vector2::Zero;
  const auto multiply = [](std::uint8_t& byte, float by) { byte = ByteOf(byte / 255.0f * by); };
  // These are already pixels, so the view's matrix is not applied, only the move, the tint and the
  // clip.
  std::vector<Vertex> corners = other.triangles_.vertices;
  for (Vertex& v : corners) {
    if (moved) v.x += move.x, v.y += move.y;
    if (!tinted) continue;
    multiply(v.color[0], view.tint.r), multiply(v.color[1], view.tint.g);
    multiply(v.color[2], view.tint.b), multiply(v.color[3], view.tint.a);
  }
  const Rect bounds = Bounds(corners);
  if (Outside(bounds, view.clip)) return;
  // The copied vertices were made at the other list's epoch, not now, so that one is taken over.
  if (epoch_ < 0) epoch_ = other.epoch_;
  const auto& indices = other.triangles_.indices;
  const auto& batches = other.triangles_.batches;
  if (Inside(bounds, view.clip)) {
    for (std::size_t i = 0; i < batches.size(); ++i) {
      const Batch& from = batches[i];
      Batch& to = BatchWith({from.textures, std::size_t(from.slots)});
      // A batch stores only its first vertex; it ends where the next begins, or with the list.
      const int end = i + 1 < batches.size() ? batches[i + 1].firstVertex : int(corners.size());
      // Must be taken before vertices are appended. A batch from vertex 10 that lands at 50 shifts
      // by 40, so index 12 becomes 62 - 10 = 52.
      const int shift = int(triangles_.vertices.size()) - from.firstVertex;
      for (int v = from.firstVertex; v < end; ++v) {
        // The same texture can sit in another slot of the joined batch, so the number is looked up
        // again by texture.
        corners[v].slot = SlotOf(to, from.textures[corners[v].slot]);
        triangles_.vertices.push_back(corners[v]);
      }
      for (int k = from.start; k < from.start + from.count; ++k)
        triangles_.indices.push_back(indices[k] + shift);
      to.count += from.count;
    }
    return;
  }
  for (const Batch& batch : batches) {
    for (int i = batch.start; i < batch.start + batch.count; i += 3) {
      const Vertex corner[3] = {corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]};
      static constexpr std::uint32_t kTriangle[3] = {0, 1, 2};
      // The three corners share a slot, because Push gives one to all vertices of a call, so the
      // first speaks for the triangle.
      Push(corner, kTriangle, batch.textures[corner[0].slot]);
    }
  }
}

// The clip can only shrink here. A turned area clips to the upright rectangle around it.
void DrawList::Clip(const Rect& area) { view.clip = view.clip.Common(RectAround(view.matrix, area)); }

Vertex DrawList::Corner(Vector2 point, float u, float v, const Tint& tint) const {
  const Vector2 at = ToPixels(point);
  Vertex vertex{at.x, at.y, u, v};
  Apply(tint, view.tint, vertex);
  return vertex;
}

// Corners run from the lower left over the upper left and upper right to the lower right, as the
// texture coordinates below expect. The tint is worked out once and copied with the first vertex.
void DrawList::Quad(const Place& place, const Vector2 (&corners)[4], const Tint& tint) {
  static constexpr std::uint32_t kTwo[6] = {0, 1, 2, 0, 2, 3};
  Vertex vertices[4] = {Corner(corners[0], place.left, place.bottom, tint)};
  const float u[4] = {place.left, place.left, place.right, place.right};
  const float v[4] = {place.bottom, place.top, place.top, place.bottom};
  for (int i = 1; i < 4; ++i) {
    vertices[i] = vertices[0];
    const Vector2 at = ToPixels(corners[i]);
    vertices[i].x = at.x, vertices[i].y = at.y, vertices[i].u = u[i], vertices[i].v = v[i];
  }
  Push(vertices, kTwo, place.texture);
}

void DrawList::QuadInPixels(const Place& place, const Rect& area, const Tint& tint) {
  const Matrix before = view.matrix;
  // Only the matrix is put aside; clip and tint of the view still hold.
  view.matrix = {};
  Quad(place, {area.Min(), {area.x, area.Top()}, area.Max(), {area.Right(), area.y}}, tint);
  view.matrix = before;
}

void DrawList::Picture(StoredImage& texture, const Rect& part, const Rect& area, const Tint& tint) {
  // An empty part would divide by zero in the next step.
  if (part.width == 0 || part.height == 0) return;
  // Asks for the picture at the size it will have on screen: 100 of its pixels over 200 units at
  // 1.5 pixels each need a scale of 3. A mirrored area has a negative width, hence the absolute
  // value.
  const Place& whole = texture.At(std::abs(area.width / part.width) * PixelsPerUnit());
  const float width = (whole.right - whole.left) / texture.Width(),
              height = (whole.bottom - whole.top) / texture.Height();
  // The part counts upwards but the texture downwards, so heights are taken off the bottom: in a
  // picture 100 high that spans 0 to 1, the lowest 25 rows lie between 0.75 and 1.
  const Place place{whole.texture, whole.left + part.x * width, whole.bottom - part.Top() * height,
                    whole.left + part.Right() * width, whole.bottom - part.y * height};
  Quad(place, {area.Min(), {area.x, area.Top()}, area.Max(), {area.Right(), area.y}}, tint);
}

}  // namespace platform
