/*
 * Draws small pictures out of discs, lines, rounded boxes and polygons, and bakes the one asked
 * for into a bitmap. Each picture is a function that adds its shapes to a DrawList; kDrawn ties
 * these functions to their names, and IsDrawnGlyph and DrawnGlyph both read that table. The y axis
 * points up. Later shapes cover earlier ones, so the order of the calls inside a function is its
 * depth, from back to front.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "platform/draw/pictures/recipe.h"

// What no font has a glyph for. All of them fill a square of 128 around (0, 0).
namespace platform {
namespace {

// Trunks, crate, planks, basket and handle take their tones from kWood through Shade, so a change
// here moves them all together.
constexpr Color kWood = Color::Hex(0xE0A45C), kInk = Color::Hex(0x43243A);

// Lets corners be written in braces at the call. The span points into that braced list, which
// lives until the calling statement ends.
void Polygon(DrawList& list, std::initializer_list<Vector2> corners, const Paint& paint) {
  list.Polygon(std::span(corners.begin(), corners.size()), paint);
}

// Open, with what a town needs.
void Crate(DrawList& list) {
  // The inside of the back comes first, then the goods, then the front. The front board reaches up
  // to -58 + 68 = 10 and so hides the lower edge of the fruit, which starts at 24 - 20 = 4.
  Polygon(list, {{-46, 26}, {46, 26}, {58, 6}, {-58, 6}}, Shade(kWood, .55f));
  list.Disc({-27, 24}, 20, Paint(Color::Hex(0xF0705A), Color::Hex(0xC9303A)));
  list.Disc({27, 22}, 19, Paint(Color::Hex(0xFFD766), Color::Hex(0xF5A93B)));
  list.Fill(Rect{-13, 4, 28, 50}, 7, Paint(Color::Hex(0x7CCB8A), Color::Hex(0x3FA7A6)));
  list.Fill(Rect{-6, 50, 14, 10}, 3, Color::Hex(0xFFF7EA));
  list.Fill(Rect{-60, -58, 120, 68}, 6, Shade(kWood, .68f));
  // Slats 19 high at steps of 22 leave 3 units between them, where the board behind shows as a
  // dark joint.
  for (const float low : {-55.f, -33.f, -11.f})
    list.Fill(Rect{-57, low, 114, 19}, 4, Paint(kWood, Shade(kWood, .9f)));
  for (const float left : {-60.f, 42.f}) {
    list.Fill(Rect{left, -60, 18, 72}, 4, Paint(Shade(kWood, 1.2f), kWood));
    for (const float high : {-46.f, -2.f}) list.Disc({left + 9, high}, 3, Shade(kWood, .55f));
  }
}

void Planks(DrawList& list) {
  // The three edges of a plank seen at a slant. Each face is a corner plus two of them, so the
  // faces meet exactly whatever the values are.
  static constexpr Vector2 kAlong{76, 38}, kThick{0, 15}, kWide{-34, 17};
  // From the lowest plank to the highest, since each one must cover part of the one below.
  for (const Vector2 corner : {Vector2{-20, -62}, Vector2{-28, -38}, Vector2{-16, -14}}) {
    const Vector2 far = corner + kAlong, top = corner + kThick;
    Polygon(list, {corner, top, top + kAlong, far}, Shade(kWood, .86f));
    Polygon(list, {corner, corner + kWide, top + kWide, top}, Shade(kWood, 1.3f));
    Polygon(list, {top, top + kWide, top + kWide + kAlong, top + kAlong}, Shade(kWood, 1.12f));
    for (const float share : {.35f, .68f}) {
      // The grain runs from .12 to .82 of the length, so it stops short of both ends.
      const Vector2 from = top + kWide * share + kAlong * .12f;
      list.Line(std::array{from, from + kAlong * .7f}, 2, Shade(kWood, .88f));
    }
  }
}

// One that carries people.
void Balloon(DrawList& list) {
  static constexpr Color kCloth[] = {Color::Hex(0xF0705A), Color::Hex(0xFFF1D6), Color::Hex(0x3FA7A6),
                                     Color::Hex(0xFFC23D), Color::Hex(0x3FA7A6), Color::Hex(0xFFF1D6),
                                     Color::Hex(0xF0705A)};
  constexpr int kRows = 24, kGores = std::size(kCloth);
  constexpr float kTop = 64, kMouth = -30, kRadius = 46;
  // Gives a point on the cloth: the gore counts seams from left to right, the row goes from the
  // top down to the mouth. The cosine over the gore makes the middle strips broad and the outer
  // ones narrow, as on a round thing seen from the side.
  const auto at = [&](int gore, int row) {
    // up is 1 at the top, 0 at the widest height, 64 - 46 = 18, and about -1.04 at the mouth.
    const float high = kTop + (kMouth - kTop) * float(row) / kRows, up = (high - (kTop - kRadius)) / kRadius;
    // Round above; below it narrows to the mouth.
    const float half = up >= 0 ? std::sqrt(std::max(0.f, 1 - up * up)) : std::cos(up * 1.27f);
    return Vector2(-std::cos(kPi * float(gore) / kGores) * half * kRadius, high);
  };
  // The ropes come before the basket, whose rim then hides their lower ends.
  for (const float side : {-1.f, 1.f})
    list.Line(std::array{Vector2(side * 14, kMouth + 2), Vector2(side * 10, -46)}, 2.5f,
              Color::Hex(0x85552A));
  for (int gore = 0; gore < kGores; ++gore) {
    for (int row = 0; row < kRows; ++row) {
      const DrawList::Point corners[] = {{at(gore, row), {}, kCloth[gore]},
                                         {at(gore + 1, row), {}, kCloth[gore]},
                                         {at(gore + 1, row + 1), {}, Shade(kCloth[gore], .94f)},
                                         {at(gore, row + 1), {}, Shade(kCloth[gore], .94f)}};
      // Two triangles for each four-cornered patch. Its lower corners are a little darker than its
      // upper ones, and the next row starts bright again, which gives the cloth faint folds
      // across.
      static constexpr int kFan[] = {0, 1, 2, 0, 2, 3};
      list.Mesh(corners, kFan, nullptr);
    }
  }
  list.Fill(Rect{-14, -64, 28, 20}, 5, Paint(kWood, Shade(kWood, .8f)));
  list.Fill(Rect{-16, -48, 32, 6}, 3, Shade(kWood, .7f));
}

void LemonTree(DrawList& list) {
  constexpr Color kLeaf = Color::Hex(0x5FA83F), kLemon = Color::Hex(0xFFD93B);
  Polygon(list, {{-9, 0}, {9, 0}, {14, -60}, {-14, -60}}, Shade(kWood, .62f));
  // Shaded boughs lie low and behind, bright ones higher and in front, so the crown seems lit from
  // above.
  for (const Vector2 bough : {Vector2{-30, 2}, Vector2{30, 2}, Vector2{0, -4}})
    list.Disc(bough, 31, Shade(kLeaf, .82f));
  for (const Vector2 bough : {Vector2{-22, 24}, Vector2{22, 24}, Vector2{0, 32}})
    list.Disc(bough, 31, Paint(Shade(kLeaf, 1.25f), kLeaf));
  for (const Vector2 fruit :
       {Vector2{-38, 8}, Vector2{-18, 38}, Vector2{-6, 4}, Vector2{20, 22}, Vector2{40, -2}}) {
    // A tall narrow box crossed with a low wide one makes a lemon with blunt tips. The second pair
    // is 4 smaller each way, which leaves a dark rim of 2 all round.
    list.Fill(Rect::Around(fruit, {16, 26}), 8, Shade(kLemon, .72f));
    list.Fill(Rect::Around(fruit, {22, 20}), 10, Shade(kLemon, .72f));
    list.Fill(Rect::Around(fruit, {12, 22}), 6, kLemon);
    list.Fill(Rect::Around(fruit, {18, 16}), 8, Paint(Color::Hex(0xFFF08A), kLemon));
  }
}

void Rolls(DrawList& list) {
  constexpr Color kCrust = Color::Hex(0xE8973E);
  // The upper roll is first, because the two in front overlap it.
  for (const Vector2 roll : {Vector2{0, 20}, Vector2{-26, -20}, Vector2{26, -22}}) {
    constexpr Vector2 kSize(74, 52);
    list.Fill(Rect::Around(roll, kSize), kSize.y / 2, Shade(kCrust, .72f));
    // The bright crust is 10 lower than the roll and sits 4 higher, so the dark below shows 9
    // units at the bottom and only 1 at the top.
    list.Fill(Rect::Around(roll + Vector2(0, 4), kSize - Vector2(6, 10)), 21,
              Paint(Color::Hex(0xFFCB7A), kCrust));
    for (const float cut : {-17.f, 0.f, 17.f}) {
      const Vector2 low = roll + Vector2(cut - 5, -4), high = roll + Vector2(cut + 5, 17);
      list.Line(std::array{low, high}, 7, Color::Hex(0xFFF1D6));
    }
  }
}

void Pagoda(DrawList& list) {
  constexpr Color kRoof = Color::Hex(0x3FA7A6), kWall = Color::Hex(0xE2503F), kStone = Color::Hex(0xD8B48A);
  list.Fill(Rect{-48, -64, 96, 9}, 2, Paint(kStone, Shade(kStone, .8f)));
  // The spire is drawn before the floors, so the top roof, which ends at 54, hides its foot.
  list.Line(std::array{Vector2{0, 44}, Vector2{0, 62}}, 4, Color::Hex(0xF5A93B));
  for (int floor = 0; floor < 4; ++floor) {
    // Each floor is 6 narrower on either side and 27 higher than the last. A roof ends 28 above
    // its foot, so the next wall overlaps it by 1 and no gap shows. The second floor, for example,
    // has half 27, foot -28 and eaves -14.
    const float half = 33 - 6 * float(floor), foot = -55 + 27 * float(floor), eaves = foot + 14;
    list.Fill(Rect{-half, foot, 2 * half, 16}, Paint(kWall, Shade(kWall, .85f)));
    // The outer windows sit at .66 of the half width, so they move inwards as the floors shrink.
    for (const float share : {-.5f, 0.f, .5f})
      list.Fill(Rect{2 * half * share * .66f - 3.5f, foot + 2, 7, 11}, 2, Color::Hex(0xFFE9A8));
    // The eaves turn up at their ends.
    const float wide = half + 20, ridge = half - 5;
    Polygon(list, {{-wide + 9, eaves}, {-ridge, eaves + 14}, {ridge, eaves + 14}, {wide - 9, eaves}},
            Paint(Shade(kRoof, 1.2f), kRoof));
    for (const float side : {-1.f, 1.f}) {
      Polygon(list,
              {{side * (wide - 10), eaves}, {side * (wide + 2), eaves + 9}, {side * (wide - 15), eaves + 6}},
              kRoof);
    }
    list.Line(std::array{Vector2{-wide + 9, eaves}, Vector2{wide - 9, eaves}}, 3, Shade(kRoof, .72f));
  }
}

void Treasure(DrawList& list) { PaintChest(list, Color::Hex(0xA86B3C), {}, 1.22f); }

void Nails(DrawList& list) {
  constexpr Color kSteel = Color::Hex(0x9DB4C4);
  for (const Vector2 head : {Vector2{-42, 44}, Vector2{-2, 50}, Vector2{44, 38}}) {
    // A hundredth of the way from the head to (2, -54), where all three nails cross. The heads are
    // 101 to 107 away, so along and across are nearly one unit long and the factors below read
    // almost as plain units.
    const Vector2 along = (Vector2{2, -54} - head) / 100, across(-along.y, along.x);
    const Vector2 neck = head + along * 6, tip = head + along * 104;
    Polygon(list, {neck - across * 6, neck + across * 6, tip + across * 5, tip - across * 5}, kSteel);
    Polygon(list, {tip - across * 5, tip + across * 5, tip + along * 12}, Shade(kSteel, .8f));
    list.Line(std::array{neck + across * 2, tip + across * 2}, 3, Shade(kSteel, 1.5f));
    list.Line(std::array{head - across * 16, head + across * 16}, 10, Shade(kSteel, .75f));
  }
}

// Folded, one piece upon the other.
void Cloth(DrawList& list) {
  float low = -58;
  for (const Color& dye : {Color::Hex(0x3FA7A6), Color::Hex(0xFFC23D), Color::Hex(0xF0705A)}) {
    list.Fill(Rect{-58, low, 116, 38}, 15, Shade(dye, .8f));
    // Starts 6 higher than the shade but ends at the same top, so the dark edge shows just below.
    list.Fill(Rect{-58, low + 6, 116, 32}, 14, Paint(Shade(dye, 1.2f), dye));
    // The line runs to the right edge but stops short of the left one, so the left side looks like
    // the fold.
    list.Line(std::array{Vector2{-36, low + 16}, Vector2{58, low + 16}}, 4, Shade(dye, .75f));
    // One more than the height of 38, which keeps a thin gap between the pieces.
    low += 39;
  }
}

void SpinningTop(DrawList& list) {
  constexpr Color kRed = Color::Hex(0xF0705A), kYellow = Color::Hex(0xFFC23D), kTeal = Color::Hex(0x3FA7A6);
  // Handle and knob come first; the red rim, which reaches up to 28, then covers the handle's foot
  // at 22.
  list.Fill(Rect{-6, 22, 12, 34}, 5, Paint(kWood, Shade(kWood, .7f)));
  list.Disc({0, 54}, 10, Shade(kWood, 1.1f));
  Polygon(list, {{-52, 2}, {52, 2}, {6, -60}, {-6, -60}}, Paint(kTeal, Shade(kTeal, .75f)));
  // The band follows the slope of the cone: at -16 the cone is about 38.6 wide to each side, and
  // the band is 38.
  Polygon(list, {{-52, 4}, {52, 4}, {38, -16}, {-38, -16}}, kYellow);
  list.Fill(Rect{-58, -6, 116, 34}, 17, Paint(Shade(kRed, 1.2f), Shade(kRed, .9f)));
  list.Fill(Rect{-40, 16, 54, 6}, 3, Color::White.WithAlpha(.6f));
}

void CherryTree(DrawList& list) {
  constexpr Color kBlossom = Color::Hex(0xF7A8C4);
  Polygon(list, {{-8, 0}, {8, 0}, {13, -62}, {-13, -62}}, Shade(kWood, .5f));
  for (const Vector2 bough : {Vector2{-32, 2}, Vector2{32, 2}, Vector2{0, -6}})
    list.Disc(bough, 30, Shade(kBlossom, .88f));
  for (const Vector2 bough : {Vector2{-24, 24}, Vector2{24, 24}, Vector2{0, 33}})
    list.Disc(bough, 30, Paint(Shade(kBlossom, 1.4f), kBlossom));
  // The last two flowers sit low, on the shaded boughs, so that these aren't left bare.
  for (const Vector2 flower : {Vector2{-40, 12}, Vector2{-16, 40}, Vector2{-4, 10}, Vector2{22, 32},
                               Vector2{42, 6}, Vector2{16, -14}, Vector2{-24, -12}}) {
    list.Disc(flower, 6, Color::Hex(0xFFF1F6));
    list.Disc(flower, 2.5f, Color::Hex(0xE2503F));
  }
}

// Too young for a crown.
void Leaf(DrawList& list, Vector2 stalk, Vector2 tip, float width = .3f) {
  constexpr Color kLeaf = Color::Hex(0x6DB94A);
  // wide is along turned by a quarter and scaled, so a leaf keeps its shape at any length. From
  // (0, 24) to (0, 64) the length is 40 and the half width 40 * .3 = 12, reached at .35 of the
  // way, at height 38.
  const Vector2 along = tip - stalk, wide = Vector2(-along.y, along.x) * width;
  const Vector2 low = stalk + along * .35f, high = stalk + along * .7f;
  Polygon(list, {stalk, low + wide, high + wide * .9f, tip, high - wide * .9f, low - wide},
          Paint(Shade(kLeaf, 1.25f), Shade(kLeaf, .9f)));
  list.Line(std::array{stalk, stalk + along * .8f}, 3, Shade(kLeaf, .75f));
}

void Sapling(DrawList& list) {
  Polygon(list, {{-52, -54}, {52, -54}, {30, -40}, {-30, -40}}, Shade(kWood, .55f));
  list.Line(std::array{Vector2{0, -46}, Vector2{0, 30}}, 9, Shade(kWood, .7f));
  // All leaves start on the stem, which is drawn before them, and the last one carries on from its
  // upper end.
  Leaf(list, {0, -22}, {-46, -6}), Leaf(list, {0, -14}, {48, 6});
  Leaf(list, {0, 6}, {-48, 30}), Leaf(list, {0, 14}, {44, 42}), Leaf(list, {0, 24}, {0, 64});
}

// A butterfly's, on its leaf.
void TinyEgg(DrawList& list) {
  Leaf(list, {-62, -46}, {62, 46}, .25f);
  // Both discs reach up to 23, so the darker one shows mostly as a rim of 4 at the bottom.
  list.Disc({2, 2}, 21, Color::Hex(0xB9A06A));
  list.Disc({2, 4}, 19, Paint(Color::Hex(0xFFFDF2), Color::Hex(0xF3DFA6)));
}

void Twigs(DrawList& list) {
  // The side shoot leaves at .55 of the way and goes a quarter of the length onwards and a fifth
  // to the left, seen along the twig. Swapping from and to therefore moves it to the other side.
  const auto twig = [&](Vector2 from, Vector2 to, float shade) {
    const Vector2 along = to - from, fork = from + along * .55f;
    list.Line(std::array{from, to}, 10, Shade(kWood, shade));
    list.Line(std::array{fork, fork + along * .25f + Vector2(-along.y, along.x) * .2f}, 7,
              Shade(kWood, shade));
  };
  twig({-54, -38}, {50, 6}, .55f), twig({52, -44}, {-44, 22}, .72f), twig({-24, -54}, {22, 48}, .62f);
  Leaf(list, {22, 46}, {52, 60});
}

void Wreath(DrawList& list) {
  constexpr Color kFir = Color::Hex(0x3F8F4A);
  // Keep this even: the greens alternate, and with an odd count the last disc would have the tone
  // of the first beside it. At radius 40 the centres are about 18 apart, less than a disc's radius
  // of 19, so the ring has no gaps.
  constexpr int kTwigs = 14;
  for (int i = 0; i < kTwigs; ++i) {
    const float turn = 2 * kPi * float(i) / kTwigs;
    const Vector2 place = Vector2(std::cos(turn), std::sin(turn)) * 40;
    list.Disc(place, 19, Shade(kFir, i % 2 ? .85f : 1.15f));
  }
  for (int i = 0; i < kTwigs; i += 2) {
    // The half step puts each berry between two discs, and i += 2 leaves every second gap empty.
    const float turn = 2 * kPi * (float(i) + .5f) / kTwigs;
    list.Disc(Vector2(std::cos(turn), std::sin(turn)) * 42, 7, Color::Hex(0xE2503F));
  }
  constexpr Color kBow = Color::Hex(0xC9303A);
  for (const float side : {-1.f, 1.f}) {
    Polygon(list, {{0, -40}, {side * 30, -24}, {side * 30, -54}}, Paint(Shade(kBow, 1.2f), kBow));
    Polygon(list, {{0, -42}, {side * 12, -64}, {side * 24, -60}}, Shade(kBow, .85f));
  }
  list.Disc({0, -40}, 8, Shade(kBow, 1.1f));
}

// An oval of fur, with tufts all round.
void Fur(DrawList& list, Vector2 middle, Vector2 half, const Color& color) {
  constexpr int kTufts = 14;
  std::array<Vector2, kTufts> edge;
  // turn is a share of the full circle, clockwise from the top; reach 1 lies on the oval itself.
  const auto at = [&](float turn, float reach) {
    return middle + Vector2(std::sin(2 * kPi * turn), std::cos(2 * kPi * turn)) * half * reach;
  };
  for (int i = 0; i < kTufts; ++i) edge[std::size_t(i)] = at(float(i) / kTufts, 1);
  for (int i = 0; i < kTufts; ++i) {
    // A tip stands midway between two edge points, 12 percent farther out, and is then lowered by
    // 3 so that the fur seems to hang.
    const Vector2 tip = at((float(i) + .5f) / kTufts, 1.12f) - Vector2(0, 3);
    // The remainder joins the last tuft to point 0 and so closes the ring.
    Polygon(list, {edge[std::size_t(i)], tip, edge[std::size_t((i + 1) % kTufts)]}, color);
  }
  list.Polygon(edge, color);
}

// White as the snow that it stands on, and glad to see somebody. Its face is low: a bubble may hang over it.
void Yeti(DrawList& list) {
  constexpr Color kFur = Color::Hex(0xFFFFFF), kShade = Color::Hex(0x94B8D6), kSkin = Color::Hex(0x8FC1E3);
  struct Part {
    Vector2 middle, half;
  };
  // Legs, then the hanging arm, the raised arm and the body, which comes last to cover where the
  // limbs join it.
  constexpr Part kParts[] = {{{-18, -40}, {15, 13}},
                             {{18, -40}, {15, 13}},
                             {{-45, -8}, {11, 23}},
                             {{46, 16}, {11, 23}},
                             {{0, -4}, {40, 42}}};
  for (const Vector2 palm : {Vector2{-46, -32}, Vector2{48, 43}}) list.Disc(palm, 10, kSkin);
  for (const float side : {-1.f, 1.f}) list.Fill(Rect::Around({side * 20, -55}, {36, 18}), 7, kSkin);
  // Draws three locks, the middle one last and highest: its tip is at 54, the side ones at 54 - 7
  // = 47. rim widens and raises them for the outline.
  const auto crest = [&](float rim, const Color& color) {
    for (const float lean : {-14.f, 14.f, 0.f})
      Polygon(list,
              {{lean * .6f - 10 - rim, 32},
               {lean * 1.5f, 54 - std::abs(lean) * .5f + rim},
               {lean * .6f + 10 + rim, 32}},
              color);
  };
  // All the shade goes down before any white. If each part were finished in turn, its outline
  // would cut across the white of the part before it.
  crest(4, kShade);
  for (const auto& [middle, half] : kParts) Fur(list, middle, half + Vector2(4, 4), kShade);
  for (const auto& [middle, half] : kParts) Fur(list, middle, half, kFur);
  crest(0, kFur);
  for (const Vector2 curl :
       {Vector2{-22, -24}, Vector2{14, -24}, Vector2{-4, -34}, Vector2{-18, -42}, Vector2{10, -42}})
    list.Line(std::array{curl, curl + Vector2(4, -6), curl + Vector2(8, 0)}, 3, kShade);

  list.Fill(Rect::Around({0, 3}, {50, 36}), 18, Paint(Shade(kSkin, 1.3f), kSkin));
  for (const float side : {-1.f, 1.f}) {
    list.Disc({side * 11, 8}, 5.5f, kInk);
    // The 1.5 isn't multiplied by side, so both eyes shine on the same side instead of mirroring
    // each other.
    list.Disc({side * 11 + 1.5f, 10}, 2, Color::White);
    list.Disc({side * 18, -2}, 4, Color::Hex(0xF7A8C4));
  }
  // Turns .3 to .7 have their middle at .5, the bottom of the circle, which makes a smile.
  list.Ring({0, 2}, 9, 3.5f, kInk, .3f, .7f);
}

// Licked clean.
void FishBone(DrawList& list) {
  constexpr Color kBone = Color::Hex(0xB9C7D6);
  list.Line(std::array{Vector2{-44, 0}, Vector2{26, 0}}, 9, kBone);
  for (int i = 0; i < 4; ++i) {
    // Ribs are set 15 apart towards the tail, and each is 5 shorter than the last: 34, 29, 24, 19.
    const float x = 10 - 15 * float(i), length = 34 - 5 * float(i);
    list.Line(std::array{Vector2{x - 8, length}, Vector2{x, 0}}, 8, kBone);
    list.Line(std::array{Vector2{x - 8, -length}, Vector2{x, 0}}, 8, kBone);
  }
  for (const float side : {-1.f, 1.f})
    Polygon(list, {{-40, 0}, {-62, side * 28}, {-54, 0}}, Shade(kBone, .9f));
  Polygon(list, {{20, 30}, {46, 18}, {62, -4}, {46, -20}, {20, -30}}, Paint(Shade(kBone, 1.15f), kBone));
  list.Disc({40, 4}, 6, kInk);
}

void WateringCan(DrawList& list) {
  constexpr Color kTin = Color::Hex(0x3FA7A6);
  // Handles and spout run into the can, so they come first and the body hides their inner ends.
  list.Ring({34, 0}, 27, 9, Shade(kTin, .75f));
  list.Line(std::array{Vector2{-10, -38}, Vector2{-46, 24}}, 14, Shade(kTin, .85f));
  list.Line(std::array{Vector2{-60, 18}, Vector2{-34, 34}}, 12, Shade(kTin, 1.2f));
  // From -.25 to .25 is the upper half of the circle, an arch over the opening.
  list.Ring({8, 24}, 28, 8, Shade(kTin, .75f), -.25f, .25f);
  list.Fill(Rect{-26, -54, 66, 80}, 12, Paint(Shade(kTin, 1.25f), Shade(kTin, .9f)));
  list.Fill(Rect{-28, 18, 70, 11}, 5, Shade(kTin, .8f));
  list.Fill(Rect{-16, -44, 10, 54}, 5, Color::White.WithAlpha(.45f));
}

// Of the kind that children hold.
void BunchOfBalloons(DrawList& list) {
  // The red one is last because it hangs higher and in the middle, over the edges of the other
  // two.
  for (const auto& [middle, color] :
       {std::pair(Vector2{-32, 14}, Color::Hex(0x3FA7A6)), std::pair(Vector2{32, 14}, Color::Hex(0xFFC23D)),
        std::pair(Vector2{0, 30}, Color::Hex(0xF0705A))}) {
    // The neck is 2 below the balloon, which is 32 high from its middle down; the tip of the knot
    // reaches up behind it.
    const Vector2 neck = middle - Vector2(0, 34);
    list.Line(std::array{neck, Vector2{0, -62}}, 3, Shade(kWood, .6f));
    Polygon(list, {neck + Vector2(0, 6), neck + Vector2(-7, -5), neck + Vector2(7, -5)}, Shade(color, .8f));
    list.Fill(Rect::Around(middle, {54, 64}), 27, Paint(Shade(color, 1.2f), Shade(color, .9f)));
    list.Fill(Rect::Around(middle + Vector2(-12, 15), {9, 16}), 4.5f, Color::White.WithAlpha(.6f));
  }
}

// Once round, with the clock.
void Again(DrawList& list) {
  constexpr float kRadius = 36, kWidth = 16, kEnd = .95f;
  // ahead is outwards turned by a quarter, the way a clock's hand moves at that point.
  const Vector2 outwards(std::sin(2 * kPi * kEnd), std::cos(2 * kPi * kEnd)), ahead(outwards.y, -outwards.x);
  const Vector2 end = outwards * kRadius;
  // Ring takes its outer radius, so half the width is added to put the middle of the band at
  // kRadius, where the arrowhead sits. The quarter turn from .95 round to .2 stays open for the
  // head.
  list.Ring({}, kRadius + kWidth / 2, kWidth, kInk, .2f, kEnd);
  Polygon(list, {end - outwards * 24, end + outwards * 24, end + ahead * 36}, kInk);
}

// Its point lies there.
template <int x, int y>
void Chevron(DrawList& list) {
  // x and y give the direction, one of them 0 and the other 1 or -1. For <1, 0> the point is (26,
  // 0) and the ends are (-20, 44) and (-20, -44); for <0, 1> they are (0, 26), (44, -20) and (-44,
  // -20).
  static constexpr Vector2 kPoint(x * 26, y * 26),
      kEnds[] = {{y * 44 - x * 20, x * 44 - y * 20}, {-y * 44 - x * 20, -x * 44 - y * 20}};
  constexpr float kWidth = 24;
  for (const Vector2 end : kEnds) {
    list.Line(std::array{kPoint, end}, kWidth, kInk);
    // Discs of half the line's width round off the ends and fill the notch where the two arms
    // meet.
    for (const Vector2 round : {kPoint, end}) list.Disc(round, kWidth / 2, kInk);
  }
}

// A new picture needs its function above and a row here; both lookups below find it by that row.
constexpr std::pair<std::string_view, void (*)(DrawList&)> kDrawn[] = {
    {"crate", Crate},
    {"planks", Planks},
    {"nails", Nails},
    {"cloth", Cloth},
    {"rolls", Rolls},
    {"spinning_top", SpinningTop},
    {"treasure", Treasure},
    {"balloon", Balloon},
    {"balloons", BunchOfBalloons},
    {"pagoda", Pagoda},
    {"sapling", Sapling},
    {"tiny_egg", TinyEgg},
    {"twigs", Twigs},
    {"lemon_tree", LemonTree},
    {"cherry_tree", CherryTree},
    {"wreath", Wreath},
    {"watering_can", WateringCan},
    {"fish_bone", FishBone},
    {"yeti", Yeti},
    {"again", Again},
    {"chevron_left", Chevron<-1, 0>},
    {"chevron_right", Chevron<1, 0>},
    {"chevron_up", Chevron<0, 1>},
    {"chevron_down", Chevron<0, -1>},
};

}  // namespace

bool IsDrawnGlyph(std::string_view name) {
  return std::ranges::find(kDrawn, name, [](const auto& drawn) { return drawn.first; }) != std::end(kDrawn);
}

// A name that isn't in the table draws nothing, and the empty list is baked all the same, so ask
// IsDrawnGlyph first where that matters.
Bitmap DrawnGlyph(std::string_view name) {
  Baker baker(1);
  for (const auto& [known, draw] : kDrawn) {
    if (known == name) draw(baker.list);
  }
  return baker.Bake({-64, -64, 128, 128});
}

}  // namespace platform
