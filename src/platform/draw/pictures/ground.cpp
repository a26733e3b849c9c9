/*
 * Draws the pieces of the map, from grass, roads and ponds to fences, fields, plants and clouds.
 * CookGround picks a function by the kind in the recipe, lets it draw around (0, 0) into the list
 * of one Baker, and bakes that list into an image with its origin. Shapes laid out in cells pass
 * through OnMap to become drawing units. Later shapes cover earlier ones, so the order of the
 * calls is part of each picture. The frames stand apart: they bake a sheet of their own.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/pictures/recipe.h"

namespace platform {
namespace {

// The edges are in cells. The four mapped corners make two triangles that share the diagonal from
// the first corner to the third.
void Cell(DrawList& list, float left, float back, float right, float front, const Color& color) {
  const DrawList::Point corners[4] = {{OnMap(left, back), {}, color},
                                      {OnMap(right, back), {}, color},
                                      {OnMap(right, front), {}, color},
                                      {OnMap(left, front), {}, color}};
  static constexpr int kTwo[6] = {0, 1, 2, 0, 2, 3};
  list.Mesh(corners, kTwo, nullptr);
}

// Cells in turn in two colours, with a few flowers: large pieces lie side by side on the map.
void Grass(DrawList& list, const Recipe& recipe) {
  // At least one cell each way, so a recipe that names no size still gives a picture.
  const int across = std::max(recipe.cellsAcross, 1), down = std::max(recipe.cellsDown, 1);
  // Without a second colour the dark cells take the light one, and the piece is plain.
  const Color light = recipe.ColorOr(0, Color::Hex(0xA5DA70)), dark = recipe.ColorOr(1, light);
  const float left = -float(across) / 2, back = -float(down) / 2;
  for (int x = 0; x < across; ++x) {
    for (int y = 0; y < down; ++y) {
      const float from = left + float(x), low = back + float(y);
      Cell(list, from, low, from + 1, low + 1, (x + y) % 2 ? dark : light);
    }
  }
  if (!recipe.Has("flowers")) return;
  static constexpr Color kBlossoms[] = {Color::White, Color::Hex(0xFFE27A), Color::Hex(0xF7B7CB),
                                        Color::Hex(0x86C455)};
  // One flower for every four cells, rounded down: a piece of 4 by 4 has four, one of 3 by 1 has
  // none.
  for (int i = 0; i < across * down / 4; ++i) {
    // Fixed steps wrapped into 0 to 1 scatter the flowers without chance, so a recipe gives the
    // same picture each time. On 4 by 4 cells the first lies at (.1, .3) of the piece, which is
    // (-1.6, -.8) in cells.
    const float x = Repeat(float(i) * .618f + .1f, 1), y = Repeat(float(i) * .3247f + .3f, 1);
    list.Disc(OnMap(left + x * float(across), back + y * float(down)), 2 + float(i % 2) * .6f,
              kBlossoms[std::size_t(i) % std::size(kBlossoms)]);
  }
}

// The sides on which it goes on stand in the name of the picture or among its words: "_sw_ne", "_x" for all.
bool Joins(const Recipe& recipe, std::string_view side) {
  // The underscore belongs to the side that is asked for, and the mark may stand anywhere in the
  // text.
  const auto names = [&](const std::string& text) { return text.contains("_x") || text.contains(side); };
  return names(recipe.star) || std::ranges::any_of(recipe.words, names);
}

// A lane of one cell, a street of two for cars, or a pavement.
void Road(DrawList& list, const Recipe& recipe) {
  // North west is the left edge of the cell, north east the back, south east the right and south
  // west the front.
  const bool northEast = Joins(recipe, "_ne"), northWest = Joins(recipe, "_nw"),
             southEast = Joins(recipe, "_se"), southWest = Joins(recipe, "_sw");
  const bool street = recipe.Has("street"), paved = recipe.Has("paved");
  const Color kerb = Color::Hex(street ? 0xEFE3CF : paved ? 0xD9B9A6 : 0xDDC59A);
  const Color way = Color::Hex(street ? 0xB9AFBA : paved ? 0xEFD9CB : 0xF3E4C6);
  // A street reaches 1 cell from its middle and its way .76; a lane or pavement reaches .5 and
  // .37. The rest is kerb.
  const float half = street ? 1 : .5f, inner = half - (street ? .24f : .13f);
  Cell(list, -half, -half, half, half, kerb);
  // Lies over the kerb and runs to the very edge on each side that goes on, so that it meets the
  // next piece. A lane joined north west and south east covers -.5 to .5 across and -.37 to .37 in
  // depth, which leaves kerb along its back and front.
  Cell(list, northWest ? -half : -inner, northEast ? -half : -inner, southEast ? half : inner,
       southWest ? half : inner, way);
  // Where two neighbouring sides both go on, the way has covered the corner between them, so its
  // small square of kerb is laid again. This must come after the way.
  if (northWest && northEast) Cell(list, -half, -half, -inner, -inner, kerb);
  if (northEast && southEast) Cell(list, inner, -half, half, -inner, kerb);
  if (southEast && southWest) Cell(list, inner, inner, half, half, kerb);
  if (southWest && northWest) Cell(list, -half, inner, -inner, half, kerb);
  if (paved) return;
  const float dash = half / 2;
  // Only a straight piece has a dash, half as long as the piece; bends, ends and crossings have
  // none.
  if (northWest && southEast && !northEast && !southWest) Cell(list, -dash, -.04f, dash, .04f, Color::White);
  if (northEast && southWest && !northWest && !southEast) Cell(list, -.04f, -dash, .04f, dash, Color::White);
}

// Four cells of a raised road. With "column", a pillar stands under it.
void Highway(DrawList& list, const Recipe& recipe) {
  constexpr float kDeck = 36, kThick = 12;
  // Like Cell, but each corner has a height of its own, so it can draw upright faces as well as
  // flat ones.
  const auto face = [&](std::array<Vector3, 4> corners, unsigned color) {
    DrawList::Point points[4];
    for (std::size_t i = 0; i < 4; ++i)
      points[i] = {OnMap(corners[i].x, corners[i].y, corners[i].z), {}, Color::Hex(color)};
    static constexpr int kTwo[6] = {0, 1, 2, 0, 2, 3};
    list.Mesh(points, kTwo, nullptr);
  };
  const auto strip = [&](float left, float right, float half, unsigned color) {
    face({{{left, -half, kDeck}, {right, -half, kDeck}, {right, half, kDeck}, {left, half, kDeck}}}, color);
  };
  const auto side = [&](float x, float half, float low, float high, unsigned color) {
    face({{{x, -half, low}, {x, half, low}, {x, half, high}, {x, -half, high}}}, color);
  };
  // With a column this face is only .6 of a cell long; without one it runs the whole length of the
  // deck. It comes first, so the deck lies over its upper end.
  side(1.5f, recipe.Has("column") ? .3f : 2.02f, 0, kDeck, 0xCDBBA8);
  side(1.6f, 2.02f, kDeck - kThick, kDeck, 0xDCCDB8);
  // The half length of 2.02 goes .02 past the four cells, so that pieces in a row overlap and show
  // no seam.
  strip(-1.6f, 1.6f, 2.02f, 0xEFE3CF);
  strip(-1.35f, 1.35f, 2.02f, 0xA79DAD);
  // Two cells long on a piece of four, so pieces in a row show a dashed line.
  strip(-.05f, .05f, 1, 0xFFFFFF);
}

// About 290 units wide, so that it covers three cells.
void Cloud(DrawList& list, const Recipe& recipe) {
  // Turning the same nine discs gives three shapes of cloud; "second" goes before "third".
  const float turn = recipe.Has("second") ? 1.1f : recipe.Has("third") ? 2.3f : 0;
  // The whole shape is drawn twice, first darker and 8 units lower, so that its lower edge shows
  // as shade under the light one.
  for (const auto& [drop, color] :
       {std::pair(8.f, Color::Hex(0xD9E2F2)), std::pair(0.f, Color::Hex(0xF7FAFF))}) {
    list.Disc({0, -drop}, 66, color);
    for (int i = 0; i < 9; ++i) {
      const float angle = turn + float(i) * 2 * kPi / 9;
      // The discs stand on a flat oval, with radii of 42, 49 and 56 in turn. Unturned, they reach
      // from about -148 to 140.
      list.Disc({98 * std::cos(angle), 36 * std::sin(angle) - drop}, 42 + 7 * float(i % 3), color);
    }
  }
}

void Fence(DrawList& list, const Recipe& recipe) {
  const Color wood = Color::Hex(0xFFF7EA);
  const std::pair<std::string_view, Vector2> sides[] = {
      {"_nw", {-.5f, 0}}, {"_ne", {0, -.5f}}, {"_sw", {0, .5f}}, {"_se", {.5f, 0}}};
  // Each joined side gets its own half of fence, from the middle of the cell to its edge, where
  // the half of the neighbour begins. With no side joined nothing is drawn.
  for (const auto& [side, end] : sides) {
    if (!Joins(recipe, side)) continue;
    for (const float high : {7.0f, 15.0f}) {
      const Vector2 bar[] = {OnMap(0, 0, high), OnMap(end.x, end.y, high)};
      list.Line(bar, 3, Shade(wood, .93f));
    }
    // The posts stand .125 and .375 of a cell from the middle, so the distance of .25 carries on
    // across the edge to the next cell. They cover the bars.
    for (const float part : {.25f, .75f}) {
      const Vector2 foot = OnMap(end.x * part, end.y * part);
      list.Fill(Rect{foot.x - 2.5f, foot.y, 5, 21}, 2, wood);
    }
  }
}

// Glyphs that stand in rows on dark soil.
void Field(DrawList& list, const Recipe& recipe, StoredImage* plant) {
  // The plant may be null: then the field shows bare rows.
  const float width = float(std::max(recipe.cellsAcross, 1)), depth = float(std::max(recipe.cellsDown, 1));
  const Color soil = Color::Hex(0xC99A66);
  // The inset leaves a narrow gap between fields that lie side by side.
  const float left = -width / 2 + .06f, right = width / 2 - .06f, back = -depth / 2 + .06f,
              front = depth / 2 - .06f;
  const Color edge = Shade(soil, .78f);
  const Vector2 side[] = {OnMap(left, front), OnMap(right, front), OnMap(right, back)};
  // Drawn before the soil, which hides its inner half; what is left looks like the thickness of
  // the bed at its front and right.
  list.Line(side, 7, edge);
  Cell(list, left, back, right, front, soil);
  const int rows = int(depth * 2);
  for (int row = 0; row < rows; ++row) {
    // Two rows to a cell, from back to front, so that nearer plants cover those behind. A field
    // one cell deep has them at -.22 and .22.
    const float y = back + (front - back) * (float(row) + .5f) / float(rows);
    Cell(list, left + .05f, y - .06f, right - .05f, y + .06f, Shade(soil, .88f));
    if (!plant) continue;
    const int count = int(width * 2);
    for (int i = 0; i < count; ++i) {
      const Vector2 foot = OnMap(left + (right - left) * (float(i) + .5f) / float(count), y);
      list.Picture(*plant, {0, 0, float(plant->Width()), float(plant->Height())},
                   {foot.x - 17, foot.y - 3, 34, 34});
    }
  }
}

void Pond(DrawList& list, const Recipe& recipe) {
  // Only the cells across count, and never fewer than two, so the smallest size is 84 units.
  const float size = float(std::max(recipe.cellsAcross, 2)) * 42;
  const auto pool = [&](float scale, const Paint& paint) {
    constexpr int kCorners = 48;
    std::vector<Vector2> shore;
    for (int i = 0; i < kCorners; ++i) {
      const float angle = 2 * kPi * float(i) / kCorners;
      // Both waves go round a whole number of times, so the shore closes without a step. The
      // radius stays within .09 of its mean, and the factor .52 below flattens the pond to lie on
      // the map.
      const float radius = size * scale * (1 + .06f * std::sin(2 * angle + 1) + .03f * std::sin(3 * angle));
      shore.push_back({std::cos(angle) * radius, std::sin(angle) * radius * .52f});
    }
    list.Polygon(shore, paint);
  };
  // Each pool covers the middle of the one before, leaving a band of sand and a narrow band of
  // shallow water.
  pool(1, Color::Hex(0xEAD9A8));
  pool(.9f, Color::Hex(0xBFE6E4));
  pool(.86f, Paint(Color::Hex(0x7FD0E6), Color::Hex(0x56B4D8)));
  for (const Vector2 wave : {Vector2(-.3f, .1f), Vector2(.25f, 0), Vector2(-.1f, -.2f)}) {
    list.Fill(Rect{wave.x * size, wave.y * size, size * .3f, 3}, 1.5f, Color::White.WithAlpha(.7f));
  }
}

// A glyph that stands on its cell, with an oval shadow.
void Plant(DrawList& list, StoredImage& glyph, float high) {
  const DrawList::View before = list.view;
  // Flattens the shadow and moves it a little to the right; the view is put back before the glyph,
  // which must stay upright.
  list.view.matrix = list.view.matrix * Matrix::Of({high * .1f, 0, 0}, {}, {1, .42f, 1});
  list.Disc({}, high * .36f, Color::Hex(0x1F3B2A, .22f));
  list.view = before;
  const Rect drawn = glyph.Pixels().Drawn();  // from the top
  const float scale = high / float(glyph.Height());
  // Counts the empty rows under the glyph, which a wide one has since Sticker centres it in a
  // square. Moving the picture down by them sets the glyph on the ground: at 80 units high, 17
  // empty rows of 136 are 10 units.
  const float foot = float(glyph.Height()) - drawn.Top();
  list.Picture(glyph, {0, 0, float(glyph.Width()), float(glyph.Height())},
               {-high / 2, -foot * scale - high * .04f, high, high});
}

// The sheet that shows where a building will stand: a dark cell, the four corners of a frame, the dashes of
// its sides, and a light cell.
Bitmap Frames() {
  constexpr float kWide = 96, kHigh = 48, kLine = 4;
  const Color mark = Color::White;
  // The order here is the order on the sheet. An empty entry stands for a filled cell, the first
  // dark and the last light.
  const std::vector<Vector2> strokes[] = {{},
                                          {{-16, 8}, {0, 0}, {16, 8}},    // bottom
                                          {{16, 8}, {0, 0}, {16, -8}},    // left
                                          {{-16, 8}, {0, 0}, {-16, -8}},  // right
                                          {{-16, -8}, {0, 0}, {16, -8}},  // top
                                          {{-14, 7}, {14, -7}},           // south west
                                          {{-14, -7}, {14, 7}},           // north west
                                          {{-14, -7}, {14, 7}},           // south east
                                          {{-14, 7}, {14, -7}},           // north east
                                          {}};
  Baker baker(1);
  const Matrix whole = baker.list.view.matrix;
  for (int i = 0; i < 10; ++i) {
    // Five to a row, the upper row first: number 7 has its middle at (240, 24).
    const Vector2 middle(kWide * (float(i % 5) + .5f), kHigh * (1.5f - float(i / 5)));
    // Starts from the saved matrix each time, or the shifts would add up.
    baker.list.view.matrix = whole * Matrix::Of(middle, {}, Vector3::One);
    if (strokes[i].empty()) {
      Cell(baker.list, -.5f, -.5f, .5f, .5f, i == 0 ? Color::Hex(0x2A1840, .22f) : mark.WithAlpha(.32f));
    } else {
      baker.list.Line(strokes[i], kLine, mark);
    }
  }
  // The fixed rectangle keeps each picture at its multiple of 96 by 48, whatever is drawn in it.
  return baker.Bake({0, 0, 5 * kWide, 2 * kHigh});
}

}  // namespace

// Gives none for a kind that it does not know, and for a plant without a glyph.
std::optional<Dish> CookGround(const Recipe& recipe) {
  if (recipe.kind == "frames") return Dish{Frames(), {}, 100};
  Baker baker(kPixelsPerUnit);
  DrawList& list = baker.list;
  std::optional<StoredImage> glyph;
  // Declared out here so that it still lives when the list, which is handed a reference to it, is
  // baked.
  if (!recipe.glyphs.empty()) glyph.emplace(Outdoors(recipe, recipe.Glyph(), 136));
  if (recipe.kind == "road") {
    Road(list, recipe);
  } else if (recipe.kind == "highway") {
    Highway(list, recipe);
  } else if (recipe.kind == "cloudbank") {
    Cloud(list, recipe);
  } else if (recipe.kind == "fence") {
    Fence(list, recipe);
  } else if (recipe.kind == "field") {
    Field(list, recipe, glyph ? &*glyph : nullptr);
  } else if (recipe.kind == "pond") {
    Pond(list, recipe);
  } else if (recipe.kind == "plant" && glyph) {
    const bool small = recipe.Has("small");
    // When several sizes are named, small goes before large and large before huge; 80 is the usual
    // height.
    Plant(list, *glyph, small ? 44 : recipe.Has("large") ? 100 : recipe.Has("huge") ? 190 : 80);
  } else if (recipe.kind == "grass") {
    Grass(list, recipe);
  } else {
    return {};
  }
  auto [image, origin] = baker.Bake();
  return Dish{std::move(image), origin, kPixelsPerUnit};
}

}  // namespace platform
