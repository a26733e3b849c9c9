/*
 * Draws what lies on a board, and the stickers, cards and signs made from glyphs. CookItem and
 * CookSticker choose a function by the kind in the recipe; each draws around (0, 0), crops a
 * square about that point and hands it to InTheMiddle, so that the origin is the middle of the
 * image. Sticker turns a glyph into a square bitmap that the others place with Put. ItemLook lays
 * the base first, the caller adds the thing itself, and Finish puts the tag on top.
 */
#include <algorithm>
#include <cmath>

#include "platform/draw/pictures/recipe.h"
#include "platform/draw/text/text_layout.h"

namespace platform {
namespace {

constexpr float cell = 138;  // of a board, in pixels of the canvas

// The origin is in pixels: a picture of 138 by 138 has it at (69, 69).
Dish InTheMiddle(Bitmap image) {
  const Vector2 middle(float(image.width) / 2, float(image.height) / 2);
  return {std::move(image), middle, 1};
}

// The width follows from the proportions of the picture, which must not have a height of zero: one
// of 200 by 100 at a height of 50 is 100 wide. It turns about its own middle, and the view is put
// back for whatever is drawn next.
void Put(DrawList& list, StoredImage& picture, Vector2 middle, float high, float degrees = 0) {
  const float wide = high * float(picture.Width()) / float(picture.Height());
  const DrawList::View before = list.view;
  list.view.matrix = list.view.matrix * Matrix::Of(middle, Quaternion::Euler({0, 0, degrees}), Vector3::One);
  list.Picture(picture, {0, 0, float(picture.Width()), float(picture.Height())},
               {-wide / 2, -high / 2, wide, high});
  list.view = before;
}

void Write(DrawList& list, std::string_view text, Vector2 middle, float size, const Color& color) {
  const TextLayout layout(text, {.font = &Font::Named("ExtraBold"), .size = size, .color = color});
  // The text is placed by its upper left corner, hence half the width to the left and half the
  // height up.
  DrawText(list, layout, middle + Vector2(-layout.Needed().x, layout.Needed().y) / 2);
}

// What reaches past the square is cut off, so each picture has to keep within half of its size
// from the middle.
Bitmap Cropped(const Baker& baker, float size) { return baker.Bake({-size / 2, -size / 2, size, size}); }

// What lies on a board: its family is told by the tint below, its step by the tag.
struct ItemLook {
  // Members are set in the order they stand in: the colours read the recipe, and the list refers
  // to the baker. The recipe must outlive the look, and a copy of the look would still draw into
  // the first baker.
  const Recipe& recipe;
  const Color tint = recipe.ColorOr(0, Color::Hex(0xE9D0B2)), deep = recipe.ColorOr(1, Color::Hex(0x85552A));
  Baker baker{1};
  DrawList& list = baker.list;

  explicit ItemLook(const Recipe& shown) : recipe(shown) {
    const Rect base{-52, -53, 104, 38};
    // The same shape 5 pixels lower and darker gives the base its thickness.
    list.Fill(base.Moved({0, -5}), 19, Lerp(tint, deep, .3f));
    list.Fill(base, 19, Paint(Lerp(tint, Color::White, .12f), tint));
  }

  // To be called last, since the tag must cover the item. A recipe without a star gets no tag.
  Dish Finish() {
    if (!recipe.star.empty()) {
      // Reaches to 63 on the right and -64 below, just inside the crop at 69.
      const Rect tag = Rect::Around({44, -46}, {38, 36});
      list.Fill(tag, 14, Color::White);
      list.Fill(tag.Grown(-3), 11, deep);
      Write(list, std::to_string(recipe.Step()), tag.Center(), 26, Color::White);
    }
    return InTheMiddle(Cropped(baker, cell));
  }
};

Dish Item(const Recipe& recipe) {
  StoredImage sticker(Sticker(recipe.Glyph(), 144));
  ItemLook look(recipe);
  // Reaches from -45 to 59, so its foot overlaps the base, which ends at -15.
  Put(look.list, sticker, {0, 7}, 104);
  return look.Finish();
}

// A paper bag with what grows from it.
Dish Seeds(const Recipe& recipe) {
  StoredImage flower(Sticker(recipe.Glyph(), 144, 0));
  ItemLook look(recipe);
  const Color paper = Color::Hex(0xFFF3D9);
  const Rect bag{-36, -43, 72, 98};
  // A white edge like the rim of a sticker.
  look.list.Fill(bag.Grown(6), 13, Color::White);
  look.list.Fill(bag, 8, Paint(paper, Shade(paper, .9f)));
  look.list.Fill(Rect{bag.x, bag.Top() - 24, bag.width, 24}, 8, look.deep);
  // The band above it ends at 31; this strip from 28 to 36 covers that end as a fold.
  look.list.Fill(Rect{bag.x, bag.Top() - 27, bag.width, 8}, 0, Shade(look.deep, .85f));
  // Its top is at 23, so it stays clear of the fold.
  Put(look.list, flower, {0, -8}, 62);
  return look.Finish();
}

// In the colour of its family; each step is a little larger.
Dish Chest(const Recipe& recipe) {
  ItemLook look(recipe);
  // Step 1 gives .87 of the full size; step 2 reaches 1, where it is held.
  const float size = std::min(1.f, .74f + .13f * float(recipe.Step()));
  // These are the body and the lid as PaintChest draws them, so both places must change together.
  // They grow after the scaling, which keeps the white edge 6 pixels wide at any size.
  for (const Rect& part : {Rect{-46, -42, 92, 50}, Rect{-50, 2, 100, 44}})
    look.list.Fill(Rect{part.x * size, 8 + part.y * size, part.width * size, part.height * size}.Grown(6), 18,
                   Color::White);
  PaintChest(look.list, Lerp(look.deep, look.tint, .25f), {0, 8}, size);
  return look.Finish();
}

// What hides an item until a neighbour is merged.
Dish Parcel(const Recipe& recipe) {
  // Neighbouring parcels lean differently by their step, and step 4 leans like step 1. The step
  // must be 1 or more, or the index would be negative.
  static constexpr float turns[] = {-3, 2.5f, 0};
  Baker baker(1);
  DrawList& list = baker.list;
  // Stays in force for all that follows, so box, tape and question mark lean as one.
  list.view.matrix = list.view.matrix *
                     Matrix::Of({}, Quaternion::Euler({0, 0, turns[(recipe.Step() - 1) % 3]}), Vector3::One);
  const Rect box{-58, -56, 116, 114};
  list.Fill(box.Moved({0, -5}), 14, Color::Hex(0xA86B3C));
  list.Fill(box, 14, Paint(Color::Hex(0xE9B682), Color::Hex(0xD9995C)));
  list.Fill(Rect{-14, box.y, 28, box.height}, Color::Hex(0xF7DDB4));
  list.Fill(Rect{box.x, 22, box.width, 3}, Color::Hex(0xB97B48, .6f));
  list.Disc({0, -4}, 22, Color::Hex(0xFFF5E2));
  Write(list, "?", {0, -4}, 32, Color::Hex(0x85552A));
  return InTheMiddle(Cropped(baker, cell));
}

Dish Tile(const Recipe& recipe) {
  Baker baker(1);
  // Fills the whole crop; only the rounded corners stay clear.
  baker.list.Fill(Rect::Around({}, {cell, cell}), 20, recipe.ColorOr(0, Color::White));
  return InTheMiddle(Cropped(baker, cell));
}

// The upper left one of a frame.
Dish Corner(const Recipe& recipe) {
  Baker baker(1);
  // The radius is half the thickness of a bar, so the ends are round. Both bars cover the corner
  // itself.
  for (const Rect& bar : {Rect{-24, 13, 48, 11}, Rect{-24, -24, 11, 48}})
    baker.list.Fill(bar, 5.5f, recipe.ColorOr(0, Color::Black));
  return InTheMiddle(Cropped(baker, 48));
}

// A bingo ball that shows its glyph, or else what stands for the star in its name. Pale, to be tinted.
Dish Ball(const Recipe& recipe) {
  constexpr float size = 160, face = 108;
  Baker baker(1);
  baker.list.Fill(Rect::Around({}, {size, size}), size / 2,
                  Paint(Color::Hex(0xE4E4E4), Color::Hex(0xB4B4B4)));
  baker.list.Fill(Rect::Around({}, {face, face}), face / 2, Paint(Color::White, Color::White));
  baker.list.Glow({-36, 48}, 18, Color::White.WithAlpha(.9f));
  // Two pixels more than the ball leave its round edge a clear pixel on each side.
  if (recipe.glyphs.empty()) {
    Write(baker.list, recipe.star, {}, 68, Color::Hex(0x43243A));
    return InTheMiddle(Cropped(baker, size + 2));
  }
  StoredImage sticker(Sticker(recipe.Glyph(), 138, 0));
  Put(baker.list, sticker, {}, face * .75f);
  return InTheMiddle(Cropped(baker, size + 2));
}

Dish Bubble(const Recipe&) {
  Baker baker(1);
  constexpr float radius = 62;
  const Color rim = Color::Hex(0x8E86F0);
  // Clear in the middle, and more and more of its colour towards the rim.
  constexpr int rings = 24;
  for (int i = 0; i < rings; ++i) {
    const float outer = radius * float(i + 1) / rings, part = float(i + 1) / rings;
    // The cube keeps the middle clear: halfway out the ring has an alpha of about .08, at the rim
    // .62. Each ring is as wide as the step between them, so they neither gap nor pile up.
    baker.list.Ring({}, outer, radius / rings, rim.WithAlpha(.62f * part * part * part));
  }
  baker.list.Ring({}, radius + 2, 5, Color::White);
  baker.list.Glow({-26, 28}, 20, Color::White.WithAlpha(.9f));
  return InTheMiddle(Cropped(baker, cell));
}

// What floats over a roof: a disc with a ring and a tail. It is 88 units of the map wide.
Dish Ready(const Recipe& recipe) {
  constexpr float size = 176, ringWidth = 9, tail = 26;
  const Color ring = recipe.ColorOr(0, Color::Hex(0xF5A93B));
  StoredImage sticker(Sticker(recipe.Glyph(), 138, 0));
  Baker baker(1);
  // Bars one pixel apart, from 47.6 wide down to 7.6, make the tail. They begin 8 pixels inside
  // the disc, which is drawn after them and hides the joint.
  for (float down = 0; down < tail; ++down) {
    const float width = 1.6f * (tail - down) + 6;
    baker.list.Fill(Rect::Around({0, 8 - size / 2 - down}, {width, 6}), 3, Paint(ring, ring));
  }
  baker.list.Fill(Rect::Around({}, {size, size}), size / 2, Paint(ring, ring));
  baker.list.Fill(Rect::Around({}, {size, size}).Grown(-ringWidth), size / 2 - ringWidth,
                  Paint(Color::White, Color::Hex(0xFFF6E6)));
  Put(baker.list, sticker, {}, size * .62f);
  // Room for the tail is added on all sides, not just below, so that the middle of the disc stays
  // the origin.
  Dish dish = InTheMiddle(Cropped(baker, size + 2 * tail));
  // Two pixels to a unit make the 176 pixels of the disc 88 units. The origin is in pixels and
  // stays as it is.
  dish.pixelsPerUnit = 2;
  return dish;
}

// A sticker on a rounded card in its tint, or a round one.
Dish Card(const Recipe& recipe, bool round) {
  const Color tint = recipe.ColorOr(0, Color::Hex(0xDED2F7));
  // A round card takes the glyph without a white rim.
  StoredImage sticker(Sticker(recipe.Glyph(), 144, round ? 0 : 7));
  Baker baker(1);
  constexpr float size = 160;
  baker.list.Fill(Rect::Around({}, {size, size}), round ? size / 2 : 32,
                  Paint(Lerp(tint, Color::White, .35f), tint));
  Put(baker.list, sticker, {}, size * .74f);
  return InTheMiddle(Cropped(baker, size));
}

// Somebody on a round card, and beside him how he feels: from step 2 on, by the glyphs after his own.
Dish Person(const Recipe& recipe) {
  Recipe calm = recipe;
  // Needs at least one glyph, which CookSticker has made sure of.
  calm.glyphs.resize(1);
  Dish dish = Card(calm, true);
  // Step 1 is the calm face and step 3 takes the glyph at index 2. A step of 0 wraps to a huge
  // number, and like any step without a glyph of its own it shows the plain card.
  const auto mood = std::size_t(recipe.Step()) - 1;
  if (mood == 0 || mood >= recipe.glyphs.size()) return dish;
  StoredImage card(std::move(dish.image)), sticker(Sticker(recipe.glyphs[mood], 72));
  Baker baker(1);
  const auto size = float(card.Height());
  Put(baker.list, card, {}, size);
  // Its right edge just touches that of the card, as .32 and half of .36 make .5.
  Put(baker.list, sticker, {size * .32f, size * -.2f}, size * .36f);
  return InTheMiddle(Cropped(baker, size));
}

// A larger amount shows as a group of three.
Dish Group(const Recipe& recipe) {
  StoredImage sticker(Sticker(recipe.Glyph(), 144));
  Baker baker(1);
  constexpr float size = 190;
  // The two behind lean apart; the larger one in front comes last to cover them.
  Put(baker.list, sticker, {-36, 28}, 112, 8);
  Put(baker.list, sticker, {38, 22}, 112, -8);
  Put(baker.list, sticker, {0, -30}, 124);
  return InTheMiddle(Cropped(baker, size));
}

}  // namespace

// Draws in the measures of a chest 100 wide, which "at" scales and moves to the middle. The lid
// overlaps the top of the body, the bands lie on both, and the seam and the lock cover the bands
// and the joint.
void PaintChest(DrawList& list, const Color& wood, Vector2 middle, float size) {
  const auto at = [&](float x, float y, float width, float height) {
    return Rect{middle.x + x * size, middle.y + y * size, width * size, height * size};
  };
  const Color metal = Color::Hex(0xFFD766);
  list.Fill(at(-46, -42, 92, 50), 8, Paint(wood, Shade(wood, .8f)));
  list.Fill(at(-50, 2, 100, 44), 16 * size, Paint(Shade(wood, 1.25f), wood));
  for (const float x : {-36.f, 24.f}) {
    list.Fill(at(x, -42, 12, 50), 0, Shade(metal, .85f));
    list.Fill(at(x, 2, 12, 44), 0, metal);
  }
  list.Fill(at(-50, 0, 100, 6), 3, Shade(wood, .6f));
  list.Fill(at(-13, -14, 26, 28), 7, Shade(metal, .8f));
  list.Fill(at(-11, -11, 22, 24), 6, metal);
  // A rectangle without size serves to map a single point.
  list.Disc(at(0, 2, 0, 0).Center(), 4 * size, Shade(wood, .5f));
}

// Gives a bitmap of exactly size by size, clear when there is no picture for the glyph. The rim is
// measured before the resizing, so its final width changes with the scale.
Bitmap Sticker(std::string_view glyph, int size, float rim) {
  const auto picture = IsDrawnGlyph(glyph) ? DrawnGlyph(glyph) : ColorGlyph(glyph);
  if (!picture) return Bitmap(size, size);
  // Room for the rim to grow into, and one pixel more: a rim of 7 gets 8.
  const int edge = int(rim) + 1;
  Bitmap sticker = picture->WithEdge(edge);
  if (rim > 0) {
    // Widened replaces the sticker with its white outline, so the picture is kept to be laid back
    // on top.
    const Bitmap inner = sticker;
    sticker = sticker.Widened(rim, Color::White);
    sticker.Put(inner, 0, 0);
  }
  // The font leaves room around its glyphs, some more than others.
  const Rect drawn = sticker.Drawn();
  // The longer side makes the square: a glyph of 100 by 60 gets 20 clear rows above and below. At
  // least 1, for a picture in which nothing is drawn.
  const int side = std::max(1, int(std::max(drawn.width, drawn.height)));
  const Vector2 corner = drawn.Center() - Vector2(float(side), float(side)) / 2;
  return sticker.Part(int(std::round(corner.x)), int(std::round(corner.y)), side, side).Resized(size, size);
}

// Snow and marble whiten the glyph alike and go before "withered"; without any of these words the
// sticker is returned unchanged. The alpha is kept, so the outline does not change.
Bitmap Outdoors(const Recipe& recipe, std::string_view glyph, int size) {
  Bitmap sticker = Sticker(glyph, size, 0);
  const bool isWhite = recipe.Has("snowy") || recipe.Has("marble");
  if (!isWhite && !recipe.Has("withered")) return sticker;
  constexpr float white = .62f, brown = .85f;
  for (Pixel& pixel : sticker.pixels) {
    const Color color = pixel.Plain();
    const Color snow = Color::Hex(0xF6FBFF).WithAlpha(color.a);
    // Made from the green alone: a green of .5 gives (.6, .39, .18).
    const Color dry(color.g * 1.2f, color.g * .78f, color.g * .36f, color.a);  // as light as its green was
    pixel = Pixel::Of(Lerp(color, isWhite ? snow : dry, isWhite ? white : brown));
  }
  return sticker;
}

// All kinds here need a glyph. None is returned without one, or for a kind that is not listed.
std::optional<Dish> CookSticker(const Recipe& recipe) {
  if (recipe.glyphs.empty()) return {};
  if (recipe.kind.empty()) return InTheMiddle(Sticker(recipe.Glyph(), 152));
  if (recipe.kind == "plain") return InTheMiddle(Sticker(recipe.Glyph(), 138, 0));
  if (recipe.kind == "card") return Card(recipe, false);
  if (recipe.kind == "round") return Card(recipe, true);
  if (recipe.kind == "person") return Person(recipe);
  if (recipe.kind == "group") return Group(recipe);
  if (recipe.kind == "ready") return Ready(recipe);
  return {};
}

// Items and seeds need a glyph; the other kinds do without, and a ball then shows its text.
std::optional<Dish> CookItem(const Recipe& recipe) {
  if (recipe.kind == "item" && !recipe.glyphs.empty()) return Item(recipe);
  if (recipe.kind == "seeds" && !recipe.glyphs.empty()) return Seeds(recipe);
  if (recipe.kind == "chest") return Chest(recipe);
  if (recipe.kind == "parcel") return Parcel(recipe);
  if (recipe.kind == "tile") return Tile(recipe);
  if (recipe.kind == "corner") return Corner(recipe);
  if (recipe.kind == "bubble") return Bubble(recipe);
  if (recipe.kind == "ball") return Ball(recipe);
  return {};
}

}  // namespace platform
