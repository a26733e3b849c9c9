/*
 * Draws one moment of a short effect, such as a puff of dust or a burst of sparks, as a finished
 * picture. CookEffect finds the recipe's kind in a table, makes a painter for that call alone,
 * runs the matching method and then Finish. The paint methods derive places, sizes and opacity
 * from the same time_ and add their shapes to the baker's list. Finish has to come last, since it
 * bakes what the list holds by then.
 */
#include <cmath>
#include <deque>

#include "platform/draw/pictures/recipe.h"

// The pictures of small films, around the middle of a footprint of two by two cells.
namespace platform {
namespace {

class EffectPainter {
 public:
  static constexpr int kPictures = 8;

  // Steps count from 1: step 1 gives time 0, step 5 gives .5 and step 8 gives .875, so the last
  // picture of a loop does not repeat the first.
  explicit EffectPainter(const Recipe& recipe)
      : recipe_(recipe), time_(float(recipe.Step() - 1) / kPictures), list_(baker_.list) {}

  Dish Finish() const {
    auto [image, origin] = baker_.Bake();
    return {std::move(image), origin, kDensity};
  }

  void Dust() {
    constexpr int kPuffs = 10;
    for (int i = 0; i < kPuffs; ++i) {
      const Vector2 way = Around(float(i) / kPuffs);
      list_.Disc(way * Vector2(1, .5f) * (70 + 40 * time_) + Vector2(0, 8 + 26 * time_),
                 16 + 12 * time_ + float(i % 3) * 3, Color::Hex(0xFFF6E6, .9f * (1 - time_)));
    }
  }

  void Sparks() {
    static constexpr std::pair<Vector2, Color> kBursts[] = {{{-46, 130}, Color::Hex(0xFFC23D)},
                                                            {{48, 150}, Color::Hex(0xFA8A74)},
                                                            {{0, 190}, Color::Hex(0xB79CF2)}};
    constexpr int kSparks = 12;
    for (const auto& [middle, color] : kBursts) {
      for (int i = 0; i < kSparks; ++i) {
        // The root opens a burst quickly and then slows it: at time .25 the radius is already 12 +
        // 28 = 40, on its way to 68.
        const Vector2 at = middle + Around(float(i) / kSparks) * (12 + 56 * std::sqrt(time_));
        list_.Disc(at - Vector2(0, 24 * time_ * time_), 6 - 3 * time_, color.WithAlpha(1 - time_ * time_));
      }
    }
  }

  void Shine() {
    list_.Rays({0, 30}, 150, 12, 30 * time_, Color::Hex(0xFFE07A, .25f + .6f * std::sin(kPi * time_)));
  }

  void Smoke() {
    Rise(3, [&](int, Vector2 at, float age) {
      list_.Disc(at + Vector2(48, 24), 7 + 9 * age, Color::White.WithAlpha(.85f * (1 - age)));
    });
  }

  void Rising() {
    Rise(int(recipe_.glyphs.size()), [&](int i, Vector2 at, float age) {
      Glyph(i, at + Vector2(60 * float(i) - 40, 0), 30, std::sin(kPi * (.1f + .85f * age)));
    });
  }

  // Side by side, each in its own beat.
  void Bobbing() {
    const float high = recipe_.Has("large") ? 130 : 56, count = float(recipe_.glyphs.size());
    for (int i = 0; i < int(count); ++i) {
      const float beat = std::sin(2 * kPi * (time_ + float(i) / count));
      Glyph(i, {(float(i) - (count - 1) / 2) * high * .7f, 4 * beat}, high * (1 + .04f * beat), 1);
    }
  }

 private:
  static constexpr float kDensity = 1.5f;

  static Vector2 Around(float turn) { return {std::cos(2 * kPi * turn), std::sin(2 * kPi * turn)}; }

  template <class Draw>
  void Rise(int count, Draw draw) {
    for (int i = 0; i < count; ++i) {
      // Spreads the items evenly over the cycle: three of them at time .5 have the ages .5, .83
      // and .17. With a count of zero the division is never reached.
      const float age = Repeat(time_ + float(i) / float(count), 1);
      draw(i, Vector2(20 * age, 100 + 50 * age), age);
    }
  }

  void Glyph(int index, Vector2 foot, float high, float alpha) {
    StoredImage& image = glyphs_.emplace_back(Outdoors(recipe_, recipe_.glyphs[std::size_t(index)], 136));
    list_.Picture(image, {0, 0, float(image.Width()), float(image.Height())},
                  {foot.x - high / 2, foot.y, high, high}, Tint{Color::White.WithAlpha(alpha)});
  }

  const Recipe& recipe_;
  const float time_;  // 0 to 1
  // Must be declared before list_, which is bound to a member of it during construction.
  Baker baker_{kDensity};
  DrawList& list_;
  // A deque leaves its elements in place as it grows, so references to earlier images stay good
  // until Finish.
  std::deque<StoredImage> glyphs_;
};

}  // namespace

std::optional<Dish> CookEffect(const Recipe& recipe) {
  static constexpr std::pair<std::string_view, void (EffectPainter::*)()> kKinds[] = {
      {"dust", &EffectPainter::Dust},     {"sparks", &EffectPainter::Sparks},
      {"shine", &EffectPainter::Shine},   {"smoke", &EffectPainter::Smoke},
      {"rising", &EffectPainter::Rising}, {"bobbing", &EffectPainter::Bobbing}};
  for (const auto& [kind, paint] : kKinds) {
    if (recipe.kind != kind) continue;
    EffectPainter painter(recipe);
    (painter.*paint)();
    return painter.Finish();
  }
  return {};
}

}  // namespace platform
