/*
 * Makes the pictures of a garden's contents in two ways. Glyphs that stand on the ground are
 * copied straight into a bitmap by Stage, for single things and for clumps of flowers. Built
 * things are drawn by Mason as shaded faces, lines and discs on the baker's list, in map cells and
 * city heights. Neither way sorts by depth: what is put down later covers what came before, so the
 * order of calls within each method is part of the drawing.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/pictures/recipe.h"

namespace platform {
namespace {

// A garden counts in larger units than a city: a cell is about one of them wide.
constexpr float kCityUnits = 100;
constexpr int kGlyph = 136;

// --- Glyphs that stand on the ground. There are hundreds, so they are put together without the baker.

Bitmap Oval(int width, int height, const Color& color) {
  Bitmap oval(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Distance from the middle in shares of the size, taken at the centre of the pixel, so .5 is
      // the rim. Opacity is full up to about .417 and falls to zero from there, which softens the
      // edge.
      const float far =
          std::hypot((float(x) + .5f) / float(width) - .5f, (float(y) + .5f) / float(height) - .5f);
      oval.At(x, y) = Pixel::Of(color.WithAlpha(color.a * Clamp01((.5f - far) * 12)));
    }
  }
  return oval;
}

class Stage {
 public:
  Stage(int width, int height, int ground) : image_(width, height), ground_(ground) {}

  // Its foot so many pixels to the right of the middle and above it.
  void Put(const Bitmap& glyph, int right, int up, bool hasShadow = true) {
    // Rows count downwards, so a larger "up" gives a smaller y.
    const int x = image_.width / 2 + right, y = image_.height - ground_ - up;
    const Rect drawn = glyph.Drawn();
    const int wide = int(drawn.width * .8f), high = glyph.height / 4;
    if (hasShadow) image_.Put(Oval(wide, high, Color::Hex(0x1F3B2A, .22f)), x - wide / 2, y - high / 2);
    // Lines up the lowest drawn row with the foot, not the edge of the bitmap, then sinks the
    // glyph by a twentieth of its height, 6 pixels for 136, into its shadow.
    image_.Put(glyph, x - glyph.width / 2, y - int(drawn.Top()) + glyph.height / 20);
  }

  Dish Finish(float size = 1) {
    // Read before the image is moved out; after that the stage is empty, so Finish can be called
    // only once.
    const Vector2 origin(float(image_.width) / 2, float(ground_));
    // More pixels per unit make a smaller picture: size .6 gives about 227 instead of 136. The
    // size must not be zero.
    return {std::move(image_), origin, kGlyph / size};
  }

 private:
  Bitmap image_;
  int ground_;
};

// The first glyph is one unit high; up to two small ones stand before it. A line without any shows its star.
Dish Standing(const Recipe& recipe) {
  const std::vector<std::string> glyphs = recipe.glyphs.empty() ? std::vector{recipe.star} : recipe.glyphs;
  const bool isAlone = glyphs.size() == 1;
  Stage stage(isAlone ? kGlyph : 180, kGlyph + 26, 26);
  stage.Put(Sticker(glyphs[0], kGlyph, 0), 0, 0);
  // Glyphs after the third are left out. The small ones come last and 12 pixels lower, so they
  // cover the big one.
  for (std::size_t i = 1; i < std::min<std::size_t>(glyphs.size(), 3); ++i)
    stage.Put(Sticker(glyphs[i], 58, 0), i == 1 ? 58 : -58, -12);
  return stage.Finish(recipe.Has("small") ? .6f : 1);
}

// Enough of one flower for a bed.
Dish Clump(const Recipe& recipe) {
  const Bitmap flower = Sticker(recipe.Glyph(), 62, 0);
  Stage stage(190, 140, 42);
  // A diamond listed from the back row, 28 up, to the front one, 28 down, so that nearer flowers
  // overlap those behind.
  static constexpr std::pair<int, int> kPlaces[] = {{0, 28}, {-30, 14},  {30, 14},  {-58, 0}, {0, 0},
                                                    {58, 0}, {-30, -14}, {30, -14}, {0, -28}};
  for (const auto& [right, up] : kPlaces) stage.Put(flower, right, up, false);
  return stage.Finish();
}

// --- What is built, in the cells and heights of the city's map

constexpr Color kStone = Color::Hex(0xEBDCC4), kTimber = Color::Hex(0xD9995C), kIron = Color::Hex(0x3F6F6B);

class Mason {
 public:
  explicit Mason(const Recipe& recipe) : recipe_(recipe) {}

  Dish Finish() const {
    auto [image, origin] = baker_.Bake();
    return {std::move(image), origin, kSharpness * kCityUnits};
  }

  void Hedge() {
    const Color leaves = recipe_.ColorOr(0, Color::Hex(0x5DAE4E));
    Box({-.5f, -.5f, 0}, {.5f, .5f, 24}, leaves);
    for (int i = 0; i < 22; ++i) {
      // Steps of .618, wrapped at 1, scatter x without a visible pattern, while y moves evenly
      // from back to front. Tuft 1 lands at x .10 and y -.39; all stay within .43 of the middle,
      // inside the top of the box.
      const Vector2 at = OnMap(Repeat(float(i) * .618f, 1) * .86f - .43f, float(i) / 21 * .86f - .43f, 24);
      list_.Disc(at, 4, Shade(leaves, i % 2 ? 1.26f : 1.08f));
    }
  }

  void Wall() {
    Box({-.5f, -.12f, 0}, {.5f, .12f, 26}, Color::Hex(0xE2A384));
    for (const float high : {8.f, 17.f})
      Stroke({-.5f, .12f, high}, {.5f, .12f, high}, 1, Color::Hex(0xF3CDB6));
    Box({-.5f, -.16f, 26}, {.5f, .16f, 31}, kStone);
  }

  void Bed() {
    Box({-.72f, -.72f, 0}, {.72f, .72f, 9}, kTimber);
    // With equal heights the sides have no area and only the top remains, here as the soil inside
    // the timber.
    Box({-.62f, -.62f, 9}, {.62f, .62f, 9}, Color::Hex(0x7A4B30));
    for (const float y : {-.36f, 0.f, .36f}) Stroke({-.52f, y, 9}, {.52f, y, 9}, 3, Color::Hex(0x855838));
  }

  void Bench() {
    const Color wood = recipe_.ColorOr(0, kTimber);
    for (const float x : {-.42f, .36f}) Box({x, -.16f, 0}, {x + .06f, .16f, 13}, kIron);
    for (const float high : {20.f, 29.f}) Box({-.5f, -.2f, high}, {.5f, -.15f, high + 7}, wood);
    // The seat reaches further forward than the back rest, so it is drawn after it.
    Box({-.5f, -.18f, 13}, {.5f, .2f, 17}, wood);
  }

  void Table() {
    Box({-.06f, -.06f, 0}, {.06f, .06f, 22}, kIron);
    Round(.5f, 18, 25, recipe_.ColorOr(0, Color::Hex(0xFFE3E6)));
  }

  void Lamp() {
    Box({-.09f, -.09f, 0}, {.09f, .09f, 8}, kIron);
    Stroke({0, 0, 8}, {0, 0, 66}, 4, kIron);
    list_.Disc(OnMap(0, 0, 74), 19, Color::Hex(0xFFE9A8, .35f));
    // Overlaps the pole, which ends at 66, and the cap, which starts at 81, so that no gap shows.
    list_.Fill(Rect{-8, 64, 16, 19}, 4, Paint(Color::Hex(0xFFF6CF), Color::Hex(0xFFC95E)));
    list_.Fill(Rect{-11, 81, 22, 6}, 3, kIron);
  }

  // Two posts with an arch; "open" swings its wings inwards, "rusty" ones hang askew.
  void Gate() {
    const Color iron = recipe_.Has("rusty") ? Color::Hex(0x9A6A4A) : kIron;
    // The post at -1 lies behind the wings and the one at 1 before them, hence one call on each
    // side of the loop.
    Post(-1);
    for (const float side : {-1.f, 1.f}) {
      const Vector3 hinge{side * .78f, 0, 0};
      // Closed wings stop at .02 on either side of the middle. Rust lowers the end of one by 6 and
      // raises the other by 6, but only while closed: "open" wins.
      const Vector3 end = recipe_.Has("open") ? Vector3(side * .66f, -.75f, 0)
                                              : Vector3(side * .02f, 0, recipe_.Has("rusty") ? side * 6 : 0);
      for (const float high : {8.f, 44.f}) Stroke(hinge + Up(high), end + Up(high), 3, iron);
      for (int bar = 0; bar <= 5; ++bar) {
        // Each bar is 3 higher than the last, from 52 at the hinge to 67 at the free end, and the
        // two wings together form the arch.
        const Vector3 foot = hinge + (end - hinge) * (float(bar) / 5), top = foot + Up(52 + float(bar) * 3);
        Stroke(foot + Up(4), top, 2.4f, iron);
        list_.Disc(At(top), 2.6f, recipe_.Has("rusty") ? iron : Color::Hex(0xFFC23D));
      }
    }
    Post(1);
  }

  // Dry, with "water", or with a "jet" too.
  void Basin() {
    const Color stone = recipe_.ColorOr(0, kStone), water = Color::Hex(0x6FC6E2);
    Round(1.5f, 0, 16, stone);
    Round(1.28f, 16, 16, recipe_.Has("water") ? Shade(water, .9f) : Shade(stone, .72f));
    Round(.2f, 14, 48, stone);
    Round(.62f, 46, 54, stone);
    Round(.5f, 54, 54, recipe_.Has("water") ? Shade(water, .9f) : Shade(stone, .72f));
    if (!recipe_.Has("jet")) return;
    for (const float reach : {-72.f, -46.f, 46.f, 72.f}) {
      std::vector<Vector2> arc;
      // Seventeen points of a parabola that leaves the upper bowl at 92, peaks near 113 and comes
      // down to 92 + 130 - 204 = 18, just above the lower water.
      for (float t = 0; t <= 1.01f; t += .0625f) arc.push_back({reach * t, 92 + 130 * t - 204 * t * t});
      list_.Line(arc, 4, Color::Hex(0xDDF6FF, .9f));
      list_.Disc(arc.back(), 6, Color::White.WithAlpha(.8f));
    }
  }

  void Greenhouse() {
    const Color glass = Color::Hex(0xBFE9F5), frame = Color::White;
    constexpr float kLong = .9f, kWide = .6f, kEaves = 44, kRidge = 70;
    Box({-kLong, -kWide, 0}, {kLong, kWide, 10}, Color::Hex(0xE2A384));
    Box({-kLong, -kWide, 10}, {kLong, kWide, kEaves}, glass);
    Face({{kLong, -kWide, kEaves}, {kLong, 0, kRidge}, {kLong, kWide, kEaves}}, Shade(glass, .86f));
    // Only the slope towards the viewer is drawn, over the top of the glass box.
    Face({{-kLong, 0, kRidge}, {kLong, 0, kRidge}, {kLong, kWide, kEaves}, {-kLong, kWide, kEaves}},
         Shade(glass, 1.3f));
    // Five ribs, at -.9, -.45, 0, .45 and .9; the extra .01 keeps rounding from losing the last.
    for (float x = -kLong; x <= kLong + .01f; x += kLong / 2) {
      Stroke({x, kWide, 10}, {x, kWide, kEaves}, 2.5f, frame);
      Stroke({x, kWide, kEaves}, {x, 0, kRidge}, 2.5f, frame);
    }
    Stroke({-kLong, 0, kRidge}, {kLong, 0, kRidge}, 3, frame);
    Stroke({-kLong, kWide, kEaves}, {kLong, kWide, kEaves}, 2.5f, frame);
    Stroke({kLong, 0, kRidge}, {kLong, -kWide, kEaves}, 2.5f, frame);
    Stroke({kLong, 0, 10}, {kLong, 0, kRidge}, 2.5f, frame);
  }

  void Well() {
    // The far post comes before the drum, which hides its foot, and the near one after it.
    Stroke({0, -.42f, 20}, {0, -.42f, 62}, 5, Shade(kTimber, .85f));
    Round(.46f, 0, 22, kStone);
    Round(.33f, 22, 22, Color::Hex(0x3E7F9E));
    Stroke({0, .42f, 18}, {0, .42f, 62}, 5, kTimber);
    Face({{0, -.6f, 80}, {0, .6f, 80}, {.45f, .6f, 58}, {.45f, -.6f, 58}}, Color::Hex(0xF0705A));
    Face({{0, .6f, 80}, {-.45f, .6f, 58}, {.45f, .6f, 58}}, Shade(kTimber, 1.15f));
  }

  void Stones() {
    // The square moves both outer stones .144 the same way, which bends the row slightly.
    for (const float y : {-.6f, 0.f, .6f}) Round(.22f, 0, 4, kStone, {y * y * .4f, y});
  }

 private:
  static constexpr float kSharpness = 2;
  static Vector2 At(const Vector3& place) { return OnMap(place.x, place.y, place.z); }
  static Vector3 Up(float high) { return {0, 0, high}; }

  // Takes three or four corners in order round a convex shape. They are cut into triangles from
  // the first corner, using 3 or 6 of the indices; the table holds no more than that.
  void Face(std::initializer_list<Vector3> corners, const Color& color) {
    std::vector<DrawList::Point> points;
    for (const Vector3& corner : corners) points.push_back({At(corner), {}, color});
    static constexpr int kFan[] = {0, 1, 2, 0, 2, 3};
    list_.Mesh(points, std::span(kFan).first(3 * (points.size() - 2)), nullptr);
  }

  // Draws only the sides at b.y and b.x and the top at b.z, so b has to be the larger corner in
  // every direction. The x side is darker and the top lighter.
  void Box(const Vector3& a, const Vector3& b, const Color& color) {
    Face({{a.x, b.y, a.z}, {b.x, b.y, a.z}, {b.x, b.y, b.z}, {a.x, b.y, b.z}}, color);
    Face({{b.x, a.y, a.z}, {b.x, b.y, a.z}, {b.x, b.y, b.z}, {b.x, a.y, b.z}}, Shade(color, .84f));
    Face({{a.x, a.y, b.z}, {b.x, a.y, b.z}, {b.x, b.y, b.z}, {a.x, b.y, b.z}}, Shade(color, 1.14f));
  }

  // A drum; without a height, a disc.
  void Round(float radius, float low, float high, const Color& color, Vector2 middle = {}) {
    constexpr int kSides = 32;
    const auto rim = [&](int i, float z) {
      const float angle = 2 * kPi * float(i) / kSides - kPi / 4;
      return Vector3(middle.x + radius * std::cos(angle), middle.y + radius * std::sin(angle), z);
    };
    // Starting at -45 degrees, half a turn covers just the sides that face the viewer, the same
    // two directions that Box draws. Their shade climbs from .8 to .9875.
    for (int i = 0; i < kSides / 2; ++i)
      Face({rim(i, low), rim(i + 1, low), rim(i + 1, high), rim(i, high)},
           Shade(color, .8f + .0125f * float(i)));
    for (int i = 0; i < kSides; ++i)
      Face({{middle.x, middle.y, high}, rim(i, high), rim(i + 1, high)}, Shade(color, 1.14f));
  }

  void Stroke(const Vector3& from, const Vector3& to, float width, const Color& color) {
    list_.Line(std::array{At(from), At(to)}, width, color);
  }

  void Post(float x) {
    Box({x - .2f, -.2f, 0}, {x + .2f, .2f, 62}, Color::Hex(0xE2A384));
    Box({x - .26f, -.26f, 62}, {x + .26f, .26f, 69}, kStone);
    list_.Disc(OnMap(x, 0, 77), 9, Paint(Color::White, kStone));
  }

  const Recipe& recipe_;
  // Has to stand before list_, which refers into it.
  Baker baker_{kSharpness};
  DrawList& list_ = baker_.list;
};

}  // namespace

std::optional<Dish> CookGarden(const Recipe& recipe) {
  if (recipe.kind == "standing") return Standing(recipe);
  if (recipe.kind == "clump") return Clump(recipe);
  // Kinds found neither above nor here give an empty result.
  static constexpr std::pair<std::string_view, void (Mason::*)()> kWorks[] = {
      {"hedge", &Mason::Hedge}, {"wall", &Mason::Wall},    {"bed", &Mason::Bed},
      {"bench", &Mason::Bench}, {"table", &Mason::Table},  {"lamp", &Mason::Lamp},
      {"gate", &Mason::Gate},   {"basin", &Mason::Basin},  {"greenhouse", &Mason::Greenhouse},
      {"well", &Mason::Well},   {"stones", &Mason::Stones}};
  for (const auto& [kind, build] : kWorks) {
    if (recipe.kind != kind) continue;
    Mason mason(recipe);
    (mason.*build)();
    return mason.Finish();
  }
  return {};
}

}  // namespace platform
