/*
 * Turns shapes given in units into the triangles of a DrawList. Round fills and shadows stretch a
 * ready-made white picture over a grid with NineParts, while plain fills, rings, rays, lines and
 * polygons work out points of their own and hand them to Mesh, partly by way of Band. Both ways
 * end in Push. PixelsPerUnit links the two scales: it picks the size of the round pictures and the
 * width of the smooth fringes, so the view must be set before a shape is added.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/draw_list.h"
#include "platform/draw/sprite.h"

namespace platform {
namespace {

constexpr float kRound = 64, kRoundEdge = 2;  // the disc and the clear pixels around it
// Solid up to 32 pixels from the middle and gone at 128, so a quarter of the radius is full.
constexpr float kSoftStart = 32, kSoftEnd = 128;

// Round pictures in white, coloured where they are used; `alpha` goes by the distance from the middle.
template <class Alpha>
Bitmap RoundImage(float radius, Alpha alpha) {
  const int size = int(2 * radius);
  Bitmap image(size, size);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      // Measured from the centre of the pixel, hence the half: the image has an even size and its
      // middle lies between four pixels.
      const float distance = Vector2(x + .5f - radius, y + .5f - radius).Length();
      image.At(x, y) = Pixel::Of(Color::White.WithAlpha(Clamp01(alpha(distance))));
    }
  }
  return image;
}

StoredImage& RoundPicture() {
  // Alpha is 1 up to a distance of 63.5, one half at 64 and 0 from 64.5 on, which gives the rim a
  // smooth step one pixel wide.
  static StoredImage disc(RoundImage(kRound + kRoundEdge, [](float r) { return kRound + .5f - r; }));
  return disc;
}

StoredImage& SoftPicture() {
  static StoredImage soft(RoundImage(kSoftEnd, [](float r) {
    const float part = Clamp01((kSoftEnd - r) / (kSoftEnd - kSoftStart));
    // Flat at both ends, so neither the solid middle nor the outer rim shows a crease. At distance
    // 80 part is .5 and so is the alpha; at 56 part is .75 and the alpha about .84.
    return part * part * (3 - 2 * part);
  }));
  return soft;
}

// The middle of a white square, so that no edge shines in.
const Place& Dot() {
  static StoredImage white(Bitmap(8, 8, {255, 255, 255, 255}));
  static Place middle;
  // Asked for anew at each call, as pictures can move on the device. The result is one shared
  // object that the next call overwrites; Mesh takes a copy.
  middle = white.At(1);
  const float x = (middle.left + middle.right) / 2, y = (middle.top + middle.bottom) / 2;
  middle.left = middle.right = x, middle.top = middle.bottom = y;
  return middle;
}

// y runs from the foot of painted to its top. Equal colours skip the division by its height.
Color Blend(const Paint& paint, const Rect& painted, float y) {
  return paint.top == paint.bottom ? paint.top
                                   : Lerp(paint.bottom, paint.top, InverseLerp(painted.y, painted.Top(), y));
}

}  // namespace

// Cuts area into three by three parts. The four corner parts each show a quarter of the round
// picture; the others repeat its middle row or column, so they stretch without distorting the
// curve. painted is the span of the colours, which may be smaller than area.
void DrawList::NineParts(const Place& round, const Rect& area, float corner, const Paint& paint,
                         const Rect& painted) {
  const float middleU = (round.left + round.right) / 2, middleV = (round.top + round.bottom) / 2;
  // With an area 100 wide from 0 and a corner of 20 these are 0, 20, 80 and 100. Callers keep
  // corner within half of each side, or the inner lines would cross.
  const float x[4] = {area.x, area.x + corner, area.Right() - corner, area.Right()};
  const float y[4] = {area.y, area.y + corner, area.Top() - corner, area.Top()};
  const float u[4] = {round.left, middleU, middleU, round.right};
  // Rows go upwards while v counts down from the upper edge, so the first row takes the bottom of
  // the picture.
  const float v[4] = {round.bottom, middleV, middleV, round.top};
  Vertex grid[16];
  for (int row = 0; row < 4; ++row) {
    const Tint tint{Blend(paint, painted, y[row])};
    for (int column = 0; column < 4; ++column) {
      grid[row * 4 + column] = Corner({x[column], y[row]}, u[column], v[row], tint);
    }
  }
  static constexpr auto kParts = [] {
    std::array<std::uint32_t, 54> parts{};
    int at = 0;
    for (std::uint32_t row = 0; row < 3; ++row) {
      for (std::uint32_t column = 0; column < 3; ++column) {
        const std::uint32_t i = row * 4 + column;
        // Two triangles for each part, from its lower left corner with the clock; nine parts make
        // the 54 indices.
        for (const std::uint32_t corner : {i, i + 4, i + 5, i, i + 5, i + 1}) parts[at++] = corner;
      }
    }
    return parts;
  }();
  Push(grid, kParts, round.texture);
}

void DrawList::Fill(const Rect& area, const Paint& paint) {
  const Point corners[4] = {{area.Min(), {}, paint.bottom},
                            {{area.x, area.Top()}, {}, paint.top},
                            {area.Max(), {}, paint.top},
                            {{area.Right(), area.y}, {}, paint.bottom}};
  // Both triangles share the diagonal from the lower left to the upper right corner.
  static constexpr int kTwo[6] = {0, 1, 2, 0, 2, 3};
  Mesh(corners, kTwo, nullptr);
}

void DrawList::Fill(const Rect& area, float corner, const Paint& paint) {
  // A larger radius would make the corners overlap; at half the shorter side the ends become half
  // circles.
  corner = std::min({corner, area.width / 2, area.height / 2});
  if (corner <= 0) return Fill(area, paint);
  // The disc fills 64 of the 66 pixels of its picture's radius, so the area grows by the clear
  // rest in proportion: a corner of 32 gets an edge of 1. The colours still run over the area that
  // was asked for.
  const float edge = corner * kRoundEdge / kRound;
  const Place& disc = RoundPicture().At(corner * PixelsPerUnit() / kRound);
  NineParts(disc, area.Grown(edge), corner + edge, paint, area);
}

void DrawList::SoftShadow(const Rect& area, float corner, const Shadow& shadow, const Color& color) {
  // y points upwards, so a positive drop lowers the shadow.
  const Rect wide = area.Moved({0, -shadow.drop}).Grown(shadow.softness);
  // With corner 10 and softness 20 the round part measures 30; its outer 22.5 fade out, and the
  // fade begins 2.5 inside the edge of the moved shape.
  const float round = std::min({corner + shadow.softness, wide.width / 2, wide.height / 2});
  const Place& soft = SoftPicture().At(round * PixelsPerUnit() / kSoftEnd);
  NineParts(soft, wide, round, color.WithAlpha(color.a * shadow.alpha), wide);
}

void DrawList::Glow(Vector2 middle, float radius, const Color& color) {
  const Place& soft = SoftPicture().At(radius * PixelsPerUnit() / kSoftEnd);
  const Rect area = Rect::Around(middle, {2 * radius, 2 * radius});
  Quad(soft, {area.Min(), {area.x, area.Top()}, area.Max(), {area.Right(), area.y}}, {color});
}

void DrawList::Mesh(std::span<const Point> points, std::span<const int> triangles, Texture* texture,
                    const Tint& tint) {
  const auto leaves = [](const Point& point) {
    const auto [x, y] = point.texture;
    return x < -.001f || y < -.001f || x > 1.001f || y > 1.001f;
  };
  // Has to come before At, so that the place is read after the texture was set to repeat. The
  // small margin lets rounding errors at the border pass.
  if (texture && std::any_of(points.begin(), points.end(), leaves)) texture->Stored().Repeat();
  const Place place = texture ? texture->Stored().At(1) : Dot();
  std::vector<Vertex> corners;
  corners.reserve(points.size());
  for (const Point& point : points) {
    // Without a texture the place is a single point, so the texture coordinates of the points have
    // no effect.
    corners.push_back(Corner(point.place, place.left + point.texture.x * (place.right - place.left),
                             place.bottom + point.texture.y * (place.top - place.bottom),
                             tint * point.color));
  }
  std::vector<std::uint32_t> indices;
  indices.reserve(triangles.size());
  // One or two indices left over at the end are ignored.
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const auto known = [&](int index) { return index >= 0 && index < int(points.size()); };
    // A triangle with an index outside the points is dropped whole, since Push would otherwise get
    // a corner that does not exist.
    if (!known(triangles[i]) || !known(triangles[i + 1]) || !known(triangles[i + 2])) continue;
    if (triangles[i] == triangles[i + 1] && triangles[i] == triangles[i + 2]) continue;
    for (int k = 0; k < 3; ++k) indices.push_back(std::uint32_t(triangles[i + k]));
  }
  Push(corners, indices, place.texture);
}

// Rows of `across` points each, joined to a band; every pixel wide fringe of alpha 0 makes an edge smooth.
void DrawList::Band(std::span<const Point> points, int across, bool closed) {
  const int rows = int(points.size()) / across;
  std::vector<int> triangles;
  // A closed band has as many steps as rows, the last one leading back to row 0; an open band has
  // one fewer.
  for (int row = 0; row < rows - (closed ? 0 : 1); ++row) {
    const int here = row * across, next = (row + 1) % rows * across;
    for (int i = 0; i + 1 < across; ++i) {
      triangles.insert(triangles.end(),
                       {here + i, next + i, next + i + 1, here + i, next + i + 1, here + i + 1});
    }
  }
  Mesh(points, triangles, nullptr);
}

void DrawList::Ring(Vector2 middle, float radius, float width, const Color& color, float from, float to) {
  if (to <= from) return;
  // One pixel of the target in units. The lower limit avoids a division by zero when the view has
  // shrunk to nothing.
  const float pixel = 1 / std::max(PixelsPerUnit(), 1e-4f);
  // A whole ring of 50 pixels radius gets 50 steps, a quarter of it 13.
  const int steps =
      std::max(4, int(std::ceil((to - from) * std::clamp(radius * PixelsPerUnit(), 16.0f, 128.0f))));
  const float radii[4] = {radius + pixel / 2, radius - pixel / 2, radius - width + pixel / 2,
                          radius - width - pixel / 2};
  std::vector<Point> points;
  for (int i = 0; i <= steps; ++i) {
    const float angle = 2 * kPi * (from + (to - from) * i / steps);
    // Sine first: 0 points up and a quarter turn points right.
    const Vector2 way(std::sin(angle), std::cos(angle));
    for (int k = 0; k < 4; ++k) {
      // A width beyond the radius would give negative radii and turn the inner side over; at 0
      // those points meet in the middle.
      points.push_back(
          {middle + way * std::max(radii[k], 0.0f), {}, k == 0 || k == 3 ? color.WithAlpha(0) : color});
    }
  }
  Band(points, 4, false);
}

void DrawList::Rays(Vector2 middle, float radius, int count, float degrees, const Color& color) {
  std::vector<Point> points;
  std::vector<int> triangles;
  for (int i = 0; i < count; ++i) {
    // Each ray takes half of its share of the circle: six rays are 30 degrees wide with gaps of 30
    // between them.
    const float start = degrees * kPi / 180 + 2 * kPi * i / count, end = start + kPi / count;
    const int first = int(points.size());
    points.push_back({middle, {}, color});
    for (const float angle : {start, end}) {
      points.push_back({middle + Vector2(std::sin(angle), std::cos(angle)) * radius, {}, color.WithAlpha(0)});
    }
    triangles.insert(triangles.end(), {first, first + 1, first + 2});
  }
  Mesh(points, triangles, nullptr);
}

void DrawList::Line(std::span<const Vector2> line, float width, const Color& color) {
  if (line.size() < 2) return;
  const float pixel = 1 / std::max(PixelsPerUnit(), 1e-4f), half = width / 2;
  const float sides[4] = {half + pixel / 2, half - pixel / 2, -half + pixel / 2, -half - pixel / 2};
  std::vector<Point> points;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const Vector2 before = (line[i] - line[i ? i - 1 : 0]).Normalized();
    const Vector2 after = (line[std::min(i + 1, line.size() - 1)] - line[i]).Normalized();
    const Vector2 way = (before + after).Normalized();
    // Square to the mean of both directions. A bend of 90 degrees stretches the offsets by about
    // 1.41, and from 120 degrees on the limit of 2 holds.
    const Vector2 side(-way.y, way.x);
    // At a bend the band must be as wide as before; sharp bends are cut.
    const float longer = std::min(1 / std::max(Dot(way, i ? before : after), .1f), 2.0f);
    for (int k = 0; k < 4; ++k) {
      points.push_back(
          {line[i] + side * (sides[k] * longer), {}, k == 0 || k == 3 ? color.WithAlpha(0) : color});
    }
  }
  Band(points, 4, false);
}

void DrawList::Polygon(std::span<const Vector2> corners, const Paint& paint) {
  if (corners.size() < 3) return;
  Vector2 low = corners[0], high = low;
  float area = 0;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vector2 next = corners[(i + 1) % corners.size()];
    low = Min(low, corners[i]), high = Max(high, corners[i]);
    // Twice the signed area: positive when the corners run against the clock.
    area += corners[i].x * next.y - next.x * corners[i].y;
  }
  const Rect painted = Rect::Between(low, high);
  // Half a pixel, with the sign of the winding, so that out times pixel leads outwards either way
  // round.
  const float pixel = (area > 0 ? .5f : -.5f) / std::max(PixelsPerUnit(), 1e-4f);
  std::vector<Point> inner, edge;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vector2 at = corners[i];
    const Vector2 before = (at - corners[(i + corners.size() - 1) % corners.size()]).Normalized();
    const Vector2 after = (corners[(i + 1) % corners.size()] - at).Normalized();
    // Long enough to shift both edges by the same distance. At a right angle with before (1, 0)
    // and after (0, 1) it is (1, -1); the limit of .2 keeps sharp tips short.
    const Vector2 out =
        Vector2(before.y + after.y, -before.x - after.x) / std::max(1 + Dot(before, after), .2f);
    const Color color = Blend(paint, painted, at.y);
    inner.push_back({at - out * pixel, {}, color});
    edge.push_back(inner.back());
    edge.push_back({at + out * pixel, {}, color.WithAlpha(0)});
  }
  std::vector<int> triangles;
  // A fan around the first corner, which is why the shape has to be convex.
  for (int i = 2; i < int(inner.size()); ++i) triangles.insert(triangles.end(), {0, i - 1, i});
  Mesh(inner, triangles, nullptr);
  Band(edge, 2, true);
}

void DrawList::Picture(const Sprite& sprite, const Rect& area, const Tint& tint, float degrees) {
  if (degrees == 0) return Picture(sprite.Picture().Stored(), sprite.Area(), area, tint);
  const View before = view;
  const Vector2 middle = area.Center();
  // Turns about the middle of the area: the rectangle is drawn around the origin and the matrix
  // carries it back. The old view must return afterwards, or later shapes would be turned too.
  view.matrix = view.matrix * Matrix::Of(middle, Quaternion::Euler({0, 0, degrees}), Vector3::One);
  Picture(sprite.Picture().Stored(), sprite.Area(), area.Moved(-middle), tint);
  view = before;
}

}  // namespace platform
