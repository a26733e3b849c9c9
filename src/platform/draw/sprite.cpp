/*
 * Turns a pixel area of a texture into a flat mesh: corners in units around the pivot, and for
 * each corner its place in the texture, from 0 to 1 as long as the area lies inside it.
 */
#include "platform/draw/sprite.h"

namespace platform {

Sprite::Sprite(Ptr<Texture> texture, const Rect& area, Vector2 pivot, float pixelsPerUnit, std::string name)
    : texture_(std::move(texture)),
      area_(area),
      pivot_(pivot),
      pixelsPerUnit_(pixelsPerUnit > 0 ? pixelsPerUnit : 100),
      name_(name.empty() ? texture_->Name() : std::move(name)) {}

Sprite::Sprite(Ptr<Texture> texture, float pixelsPerUnit)
    : Sprite(texture, {0, 0, float(texture->Width()), float(texture->Height())},
             Vector2(texture->Width(), texture->Height()) / 2, pixelsPerUnit) {}

Rect Sprite::Bounds() const {
  const Vector2 low = -pivot_ / pixelsPerUnit_, size = Size();
  return {low.x, low.y, size.x, size.y};
}

std::vector<Vector2> Sprite::Vertices() const {
  const Rect b = Bounds();
  // Clockwise from the lower left corner. TexturePlaces keeps the same order, and Triangles counts
  // on it.
  return {b.Min(), {b.x, b.Top()}, b.Max(), {b.Right(), b.y}};
}

std::vector<Vector2> Sprite::TexturePlaces() const {
  const Vector2 whole(texture_->Width(), texture_->Height());
  const Vector2 low = area_.Min() / whole, high = area_.Max() / whole;
  return {low, {low.x, high.y}, high, {high.x, low.y}};
}

}  // namespace platform
