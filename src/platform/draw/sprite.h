#pragma once

#include "platform/draw/texture.h"

namespace platform {

// A part of a picture, with the point that its object stands on. It never changes and is shared.
class Sprite : public Counted {
 public:
  // The area and the pivot in pixels, from the lower left corner of the texture and of the area.
  Sprite(Ptr<Texture> texture, const Rect& area, Vector2 pivot, float pixelsPerUnit = 100,
         std::string name = {});
  // All of a texture, with the pivot in its middle.
  explicit Sprite(Ptr<Texture> texture, float pixelsPerUnit = 100);

  // The shared picture of that name, or a card that stands in for it.
  static Ptr<Sprite> Load(std::string_view name);

  const std::string& Name() const { return name_; }
  Texture& Picture() const { return *texture_; }
  const Rect& Area() const { return area_; }
  Vector2 Pivot() const { return pivot_; }
  float PixelsPerUnit() const { return pixelsPerUnit_; }
  Vector2 Size() const { return area_.Size() / pixelsPerUnit_; }  // in units
  Rect Bounds() const;                                            // in units, around the pivot

  // Its mesh: two triangles.
  std::vector<Vector2> Vertices() const;
  std::vector<Vector2> TexturePlaces() const;
  std::vector<int> Triangles() const { return {0, 1, 2, 0, 2, 3}; }

 private:
  Ptr<Texture> texture_;
  Rect area_;
  Vector2 pivot_;
  float pixelsPerUnit_;
  std::string name_;
};

}  // namespace platform
