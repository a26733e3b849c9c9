#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/pictures/baker.h"

namespace platform {

// One line of content/pictures: what a picture shows, in words. "#" begins a colour, "2x3" is a size in
// cells, colour glyphs stand as they are, and the first other word says what is made of it all.
struct Recipe {
  std::string kind;
  std::vector<std::string> words;
  std::vector<std::string> glyphs;
  std::vector<Color> colors;
  int cellsAcross = 0, cellsDown = 0;
  std::string star;  // what stands for the "*" of the line's name

  static Recipe Read(std::string_view text);
  std::string Text() const;  // all that makes its picture

  bool Has(std::string_view word) const;
  Color ColorOr(std::size_t index, const Color& otherwise) const;
  int Step() const;                // the number in the star, from 1 up; 1 when there is none
  std::string_view Glyph() const;  // the one of this step; the last one serves the steps after it
};

// What is made of a recipe. `origin` is where its object stands, in pixels from the lower left corner.
struct Dish {
  Bitmap image;
  Vector2 origin;
  float pixelsPerUnit = 1;
};

// By the kind of a recipe; nothing for an unknown one.
std::optional<Dish> Cook(const Recipe& recipe);

// The kinds, by what they are made for.
std::optional<Dish> CookSticker(const Recipe& recipe);   // glyphs with a rim, cards
std::optional<Dish> CookItem(const Recipe& recipe);      // what lies on a board
std::optional<Dish> CookBuilding(const Recipe& recipe);  // houses
std::optional<Dish> CookTraffic(const Recipe& recipe);   // walkers, cars, trains
std::optional<Dish> CookGround(const Recipe& recipe);    // grass, roads, water, plants
std::optional<Dish> CookGarden(const Recipe& recipe);    // hedges, beds, gates, and glyphs on a lawn
std::optional<Dish> CookMark(const Recipe& recipe);      // patterns of the ground, and signs on it
std::optional<Dish> CookEffect(const Recipe& recipe);    // one of the eight pictures of a small film

// Darker below 1, lighter above, never grey.
Color Shade(const Color& color, float light);

// Things that stand for themselves in a line, where others have a glyph of the font: "crate".
bool IsDrawnGlyph(std::string_view name);
Bitmap DrawnGlyph(std::string_view name);
void PaintChest(DrawList& list, const Color& wood, Vector2 middle, float size);

// A glyph with a white rim, as large as it fits into a square of so many pixels.
Bitmap Sticker(std::string_view glyph, int size, float rim = 7);
// The same without a rim, as it stands outdoors: a "snowy" one lies under snow, a "marble" one is a statue,
// and a "withered" one has turned brown.
Bitmap Outdoors(const Recipe& recipe, std::string_view glyph, int size);

// The flat picture of a map: cells of 96 x 48 units, x to the lower right, y to the lower left, z upwards.
constexpr Vector2 OnMap(float x, float y, float z = 0) { return {48 * (x - y), -24 * (x + y) + z}; }

}  // namespace platform
