#pragma once

#include "platform/data/text_encoding.h"
#include "platform/draw/texture.h"

namespace platform {

// One letter or mark of a shaped text. Lengths are parts of the font size.
struct ShapedGlyph {
  int face = 0;    // which file of the font
  int glyph = 0;   // its number in that file
  int offset = 0;  // of its first byte in the text
  float advance = 0, x = 0, y = 0;
};

// A letter on the device, made for one size.
struct GlyphPicture {
  Place place;
  float left = 0, top = 0;  // from the pen, in pixels, y upwards
  float width = 0, height = 0;
};

// A family of letters: its own file, and after it those that are asked for what it lacks.
class Font {
 public:
  // By its name in the list of fonts. An unknown one gives the ordinary font and one warning.
  static const Font& Named(std::string_view name);
  // Adds a name, or replaces it: files are looked for beside the content and among those of the system. "#2"
  // after a name takes the third font of a collection.
  static void Define(std::string name, std::vector<std::string> files);

  const std::string& Name() const { return name_; }

  // Joins letters to what is drawn, from the left to the right.
  std::vector<ShapedGlyph> Shape(std::string_view text) const;

  // `shift` in quarters of a pixel to the right; `outline` in pixels widens the letter. None for a blank.
  const GlyphPicture* Picture(const ShapedGlyph& glyph, float pixels, int shift, float outline) const;
  // Of glyphs that bring their own colours: the whole picture, to be drawn at any size. Else none.
  StoredImage* ColorPicture(const ShapedGlyph& glyph) const;
  // Where a colour picture stands, as parts of the font size from the pen.
  static Rect ColorArea();

 private:
  friend class FontList;
  std::string name_;
  std::vector<int> faces_;
};

// A picture of a colour glyph as large as the font has it, or nothing.
std::optional<Bitmap> ColorGlyph(std::string_view letters);

}  // namespace platform
