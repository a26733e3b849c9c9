#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/pictures/recipe.h"

// What no font has a glyph for. All of them fill a square of 128 around (0, 0).
namespace platform {
namespace {

constexpr Color kWood = Color::Hex(0xE0A45C);

void Polygon(DrawList& list, std::initializer_list<Vector2> corners, const Paint& paint) {
  list.Polygon(std::span(corners.begin(), corners.size()), paint);
}

// Open, with what a town needs.
void Crate(DrawList& list) {
  Polygon(list, {{-46, 26}, {46, 26}, {58, 6}, {-58, 6}}, Shade(kWood, .55f));
  list.Disc({-27, 24}, 20, Paint(Color::Hex(0xF0705A), Color::Hex(0xC9303A)));
  list.Disc({27, 22}, 19, Paint(Color::Hex(0xFFD766), Color::Hex(0xF5A93B)));
  list.Fill(Rect{-13, 4, 28, 50}, 7, Paint(Color::Hex(0x7CCB8A), Color::Hex(0x3FA7A6)));
  list.Fill(Rect{-6, 50, 14, 10}, 3, Color::Hex(0xFFF7EA));
  list.Fill(Rect{-60, -58, 120, 68}, 6, Shade(kWood, .68f));
  for (const float low : {-55.f, -33.f, -11.f})
    list.Fill(Rect{-57, low, 114, 19}, 4, Paint(kWood, Shade(kWood, .9f)));
  for (const float left : {-60.f, 42.f}) {
    list.Fill(Rect{left, -60, 18, 72}, 4, Paint(Shade(kWood, 1.2f), kWood));
    for (const float high : {-46.f, -2.f}) list.Disc({left + 9, high}, 3, Shade(kWood, .55f));
  }
}

void Planks(DrawList& list) {
  static constexpr Vector2 kAlong{76, 38}, kThick{0, 15}, kWide{-34, 17};
  for (const Vector2 corner : {Vector2{-20, -62}, Vector2{-28, -38}, Vector2{-16, -14}}) {
    const Vector2 far = corner + kAlong, top = corner + kThick;
    Polygon(list, {corner, top, top + kAlong, far}, Shade(kWood, .86f));
    Polygon(list, {corner, corner + kWide, top + kWide, top}, Shade(kWood, 1.3f));
    Polygon(list, {top, top + kWide, top + kWide + kAlong, top + kAlong}, Shade(kWood, 1.12f));
    for (const float share : {.35f, .68f}) {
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
  const auto at = [&](int gore, int row) {
    const float high = kTop + (kMouth - kTop) * float(row) / kRows, up = (high - (kTop - kRadius)) / kRadius;
    // Round above; below it narrows to the mouth.
    const float half = up >= 0 ? std::sqrt(std::max(0.f, 1 - up * up)) : std::cos(up * 1.27f);
    return Vector2(-std::cos(kPi * float(gore) / kGores) * half * kRadius, high);
  };
  for (const float side : {-1.f, 1.f})
    list.Line(std::array{Vector2(side * 14, kMouth + 2), Vector2(side * 10, -46)}, 2.5f,
              Color::Hex(0x85552A));
  for (int gore = 0; gore < kGores; ++gore) {
    for (int row = 0; row < kRows; ++row) {
      const DrawList::Point corners[] = {{at(gore, row), {}, kCloth[gore]},
                                         {at(gore + 1, row), {}, kCloth[gore]},
                                         {at(gore + 1, row + 1), {}, Shade(kCloth[gore], .94f)},
                                         {at(gore, row + 1), {}, Shade(kCloth[gore], .94f)}};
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
  for (const Vector2 bough : {Vector2{-30, 2}, Vector2{30, 2}, Vector2{0, -4}})
    list.Disc(bough, 31, Shade(kLeaf, .82f));
  for (const Vector2 bough : {Vector2{-22, 24}, Vector2{22, 24}, Vector2{0, 32}})
    list.Disc(bough, 31, Paint(Shade(kLeaf, 1.25f), kLeaf));
  for (const Vector2 fruit :
       {Vector2{-38, 8}, Vector2{-18, 38}, Vector2{-6, 4}, Vector2{20, 22}, Vector2{40, -2}}) {
    list.Fill(Rect::Around(fruit, {16, 26}), 8, Shade(kLemon, .72f));
    list.Fill(Rect::Around(fruit, {22, 20}), 10, Shade(kLemon, .72f));
    list.Fill(Rect::Around(fruit, {12, 22}), 6, kLemon);
    list.Fill(Rect::Around(fruit, {18, 16}), 8, Paint(Color::Hex(0xFFF08A), kLemon));
  }
}

constexpr Color kInk = Color::Hex(0x43243A);

// Once round, with the clock.
void Again(DrawList& list) {
  constexpr float kRadius = 36, kWidth = 16, kEnd = .95f;
  const Vector2 outwards(std::sin(2 * kPi * kEnd), std::cos(2 * kPi * kEnd)), ahead(outwards.y, -outwards.x);
  const Vector2 end = outwards * kRadius;
  list.Ring({}, kRadius + kWidth / 2, kWidth, kInk, .2f, kEnd);
  Polygon(list, {end - outwards * 24, end + outwards * 24, end + ahead * 36}, kInk);
}

// Its point lies there.
template <int x, int y>
void Chevron(DrawList& list) {
  static constexpr Vector2 kPoint(x * 26, y * 26),
      kEnds[] = {{y * 44 - x * 20, x * 44 - y * 20}, {-y * 44 - x * 20, -x * 44 - y * 20}};
  constexpr float kWidth = 24;
  for (const Vector2 end : kEnds) {
    list.Line(std::array{kPoint, end}, kWidth, kInk);
    for (const Vector2 round : {kPoint, end}) list.Disc(round, kWidth / 2, kInk);
  }
}

constexpr std::pair<std::string_view, void (*)(DrawList&)> kDrawn[] = {{"crate", Crate},
                                                                       {"planks", Planks},
                                                                       {"balloon", Balloon},
                                                                       {"lemon_tree", LemonTree},
                                                                       {"again", Again},
                                                                       {"chevron_left", Chevron<-1, 0>},
                                                                       {"chevron_right", Chevron<1, 0>},
                                                                       {"chevron_up", Chevron<0, 1>},
                                                                       {"chevron_down", Chevron<0, -1>}};

}  // namespace

bool IsDrawnGlyph(std::string_view name) {
  return std::ranges::find(kDrawn, name, [](const auto& drawn) { return drawn.first; }) != std::end(kDrawn);
}

Bitmap DrawnGlyph(std::string_view name) {
  Baker baker(1);
  for (const auto& [known, draw] : kDrawn) {
    if (known == name) draw(baker.list);
  }
  return baker.Bake({-64, -64, 128, 128});
}

}  // namespace platform
