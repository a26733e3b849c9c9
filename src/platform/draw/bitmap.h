#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/math.h"

namespace platform {

inline std::uint8_t ByteOf(float share) { return std::uint8_t(Clamp01(share) * 255 + .5f); }

// The colours are multiplied by the alpha: so pictures can be resized and blurred without dark edges.
struct Pixel {
  std::uint8_t r = 0, g = 0, b = 0, a = 0;

  static Pixel Of(const Color& color);
  Color Plain() const;
  bool operator==(const Pixel&) const = default;
};

// A picture in memory, to be baked, saved or looked at.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<Pixel> pixels;  // rows from the top

  Bitmap() = default;
  Bitmap(int width, int height, Pixel fill = {});

  // PNG, JPEG and the like; nothing when it is missing or damaged.
  static std::optional<Bitmap> Load(const std::string& path);
  static std::optional<Bitmap> Decode(std::string_view bytes);
  bool Save(const std::string& path) const;  // as PNG
  std::string Png() const;

  Pixel& At(int x, int y) { return pixels[std::size_t(y) * width + x]; }
  const Pixel& At(int x, int y) const { return pixels[std::size_t(y) * width + x]; }
  // Counted from the lower left corner, held inside the picture.
  Color ColorAt(int x, int y) const;

  Bitmap Part(int x, int y, int width, int height) const;  // what lies outside is clear
  Bitmap Resized(int width, int height) const;
  Bitmap WithEdge(int width) const;                        // more room on all sides
  Bitmap Widened(float radius, const Color& color) const;  // its shape, grown by a circle, in one colour
  Bitmap Blurred(int radius) const;
  Bitmap Grey() const;
  Rect Drawn() const;  // the smallest rectangle around what is not clear, from the upper left corner

  void Put(const Bitmap& other, int x, int y);  // lays it over this one
};

}  // namespace platform
