/*
 * Checks draw lists by their pixels: each test fills a list, Drawn paints it on a black texture,
 * and single colours are read back, counted from the lower left corner. If no device has been
 * chosen yet, CurrentGraphics makes one that draws in memory, so no window is needed. Some checks
 * also cover sprites, image files and the turning of colours.
 */
#include "platform/draw/draw_list.h"

#include <doctest/doctest.h>

#include "platform/draw/sprite.h"
#include "platform/draw/text/text_layout.h"

using namespace platform;

namespace {

Bitmap Drawn(const DrawList& list, int width, int height) {
  const Ptr<Texture> target = New<Texture>(width, height);
  CurrentGraphics().Clear(target->Target(), Color::Black);
  CurrentGraphics().Draw(target->Target(), list.Content());
  return target->Pixels();
}

// The differences of red, green and blue are summed, which leaves room for rounding to 8 bits;
// alpha is not compared.
bool Close(Color a, Color b) {
  return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < .03f;
}

}  // namespace

TEST_CASE("shapes stand where their units say, and only inside the clip") {
  DrawList list;
  // Unit (x, y) lands on pixel (10 + 2x, 20 + 2y), so the first square covers 10 to 30 across and
  // 20 to 40 up.
  list.view.matrix = Matrix::Of({10, 20, 0}, {}, {2, 2, 1});
  list.Fill(Rect{0, 0, 10, 10}, Color::White);
  // In units: pixels 50 to 60 across. The second rectangle would reach 90, so pixel 60 is the
  // first one cut off.
  list.Clip({20, 0, 5, 10});
  list.Fill(Rect{20, 0, 20, 5}, Paint(Color::White, Color::Black));
  const Bitmap image = Drawn(list, 100, 60);
  CHECK(image.ColorAt(10, 20) == Color::White);
  CHECK(image.ColorAt(29, 39) == Color::White);
  CHECK(image.ColorAt(9, 20) == Color::Black);
  CHECK(image.ColorAt(30, 20) == Color::Black);
  CHECK(image.ColorAt(55, 29).r > .9f);
  CHECK(image.ColorAt(55, 20).r < .1f);
  CHECK(image.ColorAt(60, 29) == Color::Black);
}

TEST_CASE("every effect on a picture") {
  Bitmap pixels(4, 4, Pixel::Of({.4f, .2f, 0}));
  StoredImage picture(pixels);
  const auto shown = [&](const Tint& tint) {
    DrawList list;
    // A grey ground of .2 shows how much each effect lets through.
    list.Fill(Rect{0, 0, 4, 4}, Color{.2f, .2f, .2f});
    list.Picture(picture, {0, 0, 4, 4}, {0, 0, 4, 4}, tint);
    return Drawn(list, 4, 4).ColorAt(1, 1);
  };
  CHECK(Close(shown({}), {.4f, .2f, 0}));
  // Half of each: .4 and .2 give .3, .2 and .2 give .2, 0 and .2 give .1.
  CHECK(Close(shown({Color{1, 1, 1, .5f}}), {.3f, .2f, .1f}));
  CHECK(Close(shown({Color{1.5f, 1.5f, 1.5f}}), {.6f, .3f, 0}));
  CHECK(Close(shown({Color::White, {.1f, .1f, .1f}}), {.5f, .3f, .1f}));
  // Green weighs far more than red: .2126 * .4 + .7152 * .2 is about .228.
  CHECK(Close(shown({Color::White, {0, 0, 0}, 1}), {.228f, .228f, .228f}));
  CHECK(Close(shown(Tint::Filled({0, 1, 0})), {0, 1, 0}));
  // Half of the picture plus .5 of white: .2 + .5, .1 + .5 and 0 + .5.
  CHECK(Close(shown(Tint::Flash(Color::White, .5f)), {.7f, .6f, .5f}));
  // The ground is added in full: .4 + .2, .2 + .2 and 0 + .2.
  CHECK(Close(shown(Tint::Light(Color::White)), {.6f, .4f, .2f}));
}

TEST_CASE("a letter that is larger than a page of pictures is drawn whole") {
  DrawList list;
  list.view.density = 100;
  list.view.matrix = Matrix::Of({50, 50, 0}, {}, {100, 100, 1});
  const TextLayout letter("I", {.size = 40, .color = Color::White});
  // Puts the middle of the letter on the origin, which the matrix moves to pixel (50, 50).
  DrawText(list, letter, {-letter.Lines().front().width / 2, letter.Lines().front().middle});
  CHECK(Drawn(list, 100, 100).ColorAt(50, 50) == Color::White);
}

TEST_CASE("a list that is added to another draws the same, with few calls") {
  std::vector<Ptr<Texture>> textures;
  DrawList parts[3], direct, joined;
  for (int i = 0; i < 9; ++i) {
    const Color color{i / 9.0f, 1 - i / 9.0f, .5f};
    // Kept in the vector until the end, because the lists name textures only by their ids.
    textures.push_back(New<Texture>(Bitmap(2, 2, Pixel::Of(color)), "", TextureKind::Repeated));
    const Rect area{i * 10.0f, 0, 10, 10};
    parts[i / 3].Picture(textures[i]->Stored(), {0, 0, 2, 2}, area);
    direct.Picture(textures[i]->Stored(), {0, 0, 2, 2}, area.Moved({5, 3}));
  }
  // Cuts through the seventh square, which covers 65 to 75 after the move, so triangles must be
  // clipped and not just dropped.
  joined.view.clip = {0, 0, 72, 100};
  for (const DrawList& part : parts) joined.Add(part, {5, 3});
  const Bitmap one = Drawn(direct, 100, 20), other = Drawn(joined, 100, 20);
  for (int x = 0; x < 100; ++x) {
    CAPTURE(x);
    CHECK(other.ColorAt(x, 8) == (x < 72 ? one.ColorAt(x, 8) : Color::Black));
  }
  // Nine textures at four slots for each batch: 4 + 4 + 1.
  CHECK(direct.Content().batches.size() == 3);
}

TEST_CASE("pictures come back as they were, in parts and smaller") {
  Bitmap pixels(256, 128);
  for (int y = 0; y < 128; ++y) {
    for (int x = 0; x < 256; ++x) pixels.At(x, y) = Pixel::Of(x < 128 ? Color{1, 0, 0} : Color{0, 0, 1});
  }
  const Ptr<Texture> texture = New<Texture>(pixels, "flag");
  // The blue half alone: 128 pixels at 64 per unit make 2 units.
  const Ptr<Sprite> right = New<Sprite>(texture, Rect{128, 0, 128, 128}, Vector2(0, 0), 64.0f);
  CHECK(right->Size() == Vector2(2, 2));
  CHECK(right->Name() == "flag");
  DrawList list;
  // Shrinks the sprite to an eighth; its middle must stay free of the red half.
  list.Picture(*right, {0, 0, 16, 16});
  const Bitmap image = Drawn(list, 16, 16);
  CHECK(Close(image.ColorAt(8, 8), {0, 0, 1}));
  const auto read = Bitmap::Decode(pixels.Png());
  REQUIRE(read);
  CHECK(read->pixels == pixels.pixels);
  CHECK(!Bitmap::Decode("no picture"));
}

TEST_CASE("colours are turned, also those of white pictures") {
  CHECK(Close(Color{1, 0.5f, 0}.HueTurned(360), {1, 0.5f, 0}));
  // Grey has no hue, so a turn must leave it alone.
  CHECK(Close(Color{0.4f, 0.4f, 0.4f}.HueTurned(90), {0.4f, 0.4f, 0.4f}));
  const Color before{0.5f, 0.4f, 0.3f}, after = before.HueTurned(120);
  CHECK(after.Brightness() == doctest::Approx(before.Brightness()).epsilon(0.01));

  Bitmap image(8, 8, Pixel::Of(before));
  const Ptr<Sprite> sprite = New<Sprite>(New<Texture>(image));
  DrawList list;
  list.Picture(*sprite, {0, 0, 8, 8}, {.hue = 120});
  // 120 degrees are 85.33 of the 256 parts that a vertex counts in whole numbers, so the drawn
  // colour can only come close.
  CHECK(Close(Drawn(list, 8, 8).ColorAt(4, 4), after));
}
