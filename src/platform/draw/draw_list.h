#pragma once

#include <span>

#include "platform/draw/texture.h"

namespace platform {

class Sprite;

// A colour, or two from the top to the foot of what is painted.
struct Paint {
  Color top, bottom;

  constexpr Paint(const Color& color) : top(color), bottom(color) {}
  constexpr Paint(const Color& top, const Color& bottom) : top(top), bottom(bottom) {}
};

// What happens to the colours of a picture. Every effect goes into the same call of the device.
struct Tint {
  Color color;           // multiplied; parts above 1 brighten, up to twice
  Color added{0, 0, 0};  // added where the picture is
  float grey = 0;        // 1: without colour
  float glow = 0;        // 1: adds its light to what lies below
  float hue = 0;         // degrees by which its colours are turned

  // Only its shape.
  static Tint Filled(const Color& color) { return {Color::Black.WithAlpha(color.a), color}; }
  static Tint Light(const Color& color) { return {color, {0, 0, 0}, 0, 1}; }
  static Tint Flash(const Color& color, float amount) {
    return {Color{1 - amount, 1 - amount, 1 - amount}, color * amount};
  }
  Tint operator*(const Color& by) const { return {color * by, added, grey, glow, hue}; }
};

struct Shadow {
  float drop, softness, alpha;
};

// The smallest upright rectangle around one that the matrix has placed.
Rect RectAround(const Matrix& matrix, const Rect& area);

// Everything one camera or canvas draws, from the back to the front. Positions are units with y upwards,
// which the view turns into pixels. What stays the same can be kept in a list of its own and added to others.
class DrawList {
 public:
  struct View {
    Matrix matrix;             // from units to pixels of the target, from its lower left corner
    float density = 1;         // pixels per unit while nothing grows or shrinks: the sharpness of letters
    Color tint;                // of all that follows
    Rect clip = Everywhere();  // in pixels
  };
  static constexpr Rect Everywhere() { return {-1e6f, -1e6f, 2e6f, 2e6f}; }

  View view;

  void Clear();
  bool IsEmpty() const { return triangles_.indices.empty(); }
  // The pictures have moved on the device since it was filled: fill it again.
  bool IsStale() const { return !IsEmpty() && epoch_ != Pages::Epoch(); }
  const Triangles& Content() const { return triangles_; }
  Rect Drawn() const;  // the pixels that it covers

  // Adds what another list has drawn, moved by whole pixels, under the clip and tint of this view.
  void Add(const DrawList& other, Vector2 move = {});

  // Keeps to a rectangle of the present units until the view is set back.
  void Clip(const Rect& area);

  void Fill(const Rect& area, const Paint& paint);
  // With round corners; a radius of half the height makes a pill.
  void Fill(const Rect& area, float corner, const Paint& paint);
  void Disc(Vector2 middle, float radius, const Paint& paint) {
    Fill(Rect::Around(middle, {2 * radius, 2 * radius}), radius, paint);
  }
  void SoftShadow(const Rect& area, float corner, const Shadow& shadow, const Color& color);
  void Glow(Vector2 middle, float radius, const Color& color);  // a soft spot
  // Part of a ring, from the top with the clock.
  void Ring(Vector2 middle, float radius, float width, const Color& color, float from = 0, float to = 1);
  void Rays(Vector2 middle, float radius, int count, float degrees, const Color& color);
  void Line(std::span<const Vector2> points, float width, const Color& color);
  void Polygon(std::span<const Vector2> points, const Paint& paint);  // convex, with smooth edges

  void Picture(const Sprite& sprite, const Rect& area, const Tint& tint = {}, float degrees = 0);
  // A rectangle of the texture, in its pixels from the lower left corner.
  void Picture(StoredImage& image, const Rect& part, const Rect& area, const Tint& tint = {});

  struct Point {
    Vector2 place;    // units
    Vector2 texture;  // 0 to 1, from the lower left corner
    Color color;
  };
  // Any triangles, three indices each. Without a texture they are plain colours.
  void Mesh(std::span<const Point> points, std::span<const int> triangles, Texture* texture,
            const Tint& tint = {});

  // Four corners of pixels that stand on the device already, from the lower left one with the clock.
  void Quad(const Place& place, const Vector2 (&corners)[4], const Tint& tint);

  void QuadInPixels(const Place& place, const Rect& area, const Tint& tint);

  Vector2 ToPixels(Vector2 point) const { return view.matrix.Point({point.x, point.y}).XY(); }
  float PixelsPerUnit() const;
  bool IsUpright() const { return view.matrix.right.y == 0 && view.matrix.up.x == 0; }

 private:
  Batch& BatchWith(std::span<const TextureId> textures);  // the last one, or a new one when they don't fit
  void Push(std::span<const Vertex> corners, std::span<const std::uint32_t> triangles, TextureId texture);
  void PushClipped(const Vertex (&triangle)[3]);
  void NineParts(const Place& round, const Rect& area, float corner, const Paint& paint, const Rect& painted);
  void Band(std::span<const Point> points, int across, bool closed);
  Vertex Corner(Vector2 point, float u, float v, const Tint& tint) const;

  Triangles triangles_;
  int epoch_ = -1;
};

}  // namespace platform
