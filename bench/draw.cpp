/*
 * Measures filling the draw list of a busy screen, drawing that list, and laying out text.
 * BusyScreen holds the hidden window, the scene and the texts for as long as a benchmark runs. Its
 * Fill only writes the list; turning the list into a picture is a separate step, which
 * DrawWithoutCard times.
 */
#include <benchmark/benchmark.h>

#include "platform/draw/text/text_layout.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/scenes/scene.h"

using namespace platform;

namespace {

// A busy screen: 2,000 sprites of 40 pictures under a camera, and 200 texts.
class BusyScreen {
 public:
  BusyScreen() {
    Window::Open({.shown = false});
    SceneObject::Make("Camera").Add<Camera>().SetSize(480);
    std::vector<Ptr<Sprite>> sprites;
    for (int i = 0; i < 40; ++i) {
      const Color color = Color::Hsv(float(i) / 40, .6f, 1);
      sprites.push_back(New<Sprite>(New<Texture>(Bitmap(96, 72, Pixel::Of(color))), 1.0f));
    }
    for (int i = 0; i < 2000; ++i) {
      SceneObject& object = SceneObject::Make("Sprite");
      // The factors share no divisor with 540 and 960, so the sprites scatter over the whole
      // field, x from -270 to 269 and y from -480 to 479.
      object.SetPosition({float(i * 37 % 540) - 270, float(i * 91 % 960) - 480, 0});
      SpriteRenderer& renderer = object.Add<SpriteRenderer>();
      renderer.SetSprite(sprites[std::size_t(i) % sprites.size()]);
      // Neighbours in the sorting order have different pictures, as the forty sprites are taken in
      // turn.
      renderer.SetSortingOrder(i);
    }
    for (int i = 0; i < 200; ++i)
      texts.emplace_back("Text number " + std::to_string(i), TextStyle{.size = 24}, Vector2(240, 0));
  }
  ~BusyScreen() {
    Scenes::DestroyAll();
    Sweep();
    Window::Close();
  }

  void Fill(DrawList& list) {
    list.Clear();
    Camera::DrawAll(list);
    // Resets the view after the camera has drawn, so the texts aren't placed by the camera's view.
    list.view = {};
    // The texts stand in two columns 270 apart, which leaves room for their width of 240. The last
    // one, number 199, is at 270, 925.5.
    for (std::size_t i = 0; i < texts.size(); ++i)
      DrawText(list, texts[i], {float(i % 2) * 270, float(i) * 4.5f + 30});
  }

  std::vector<TextLayout> texts;
};

void FillDrawList(benchmark::State& state) {
  BusyScreen screen;
  DrawList list;
  for (auto _ : state) screen.Fill(list);
  state.counters["calls"] = double(list.Content().batches.size());
  state.counters["triangles"] = double(list.Content().indices.size() / 3);
}
BENCHMARK(FillDrawList)->Unit(benchmark::kMillisecond);

// What the program needs where there is no graphics card.
void DrawWithoutCard(benchmark::State& state) {
  BusyScreen screen;
  DrawList list;
  screen.Fill(list);
  for (auto _ : state) CurrentGraphics().Draw(0, list.Content());
}
// Real time also covers work that other threads do while this one waits.
BENCHMARK(DrawWithoutCard)->Unit(benchmark::kMillisecond)->UseRealTime();

// The number changes with each pass, so the text is never the one already laid out; KeepText is
// the counterpart, which sets the same words each time.
void LayOutText(benchmark::State& state) {
  int number = 0;
  TextLayout text;
  for (auto _ : state)
    text.Set("Room for twelve more houses, and a pond that wants ducks " + std::to_string(++number), {},
             {400, 0});
}
BENCHMARK(LayOutText)->Unit(benchmark::kMicrosecond);

void KeepText(benchmark::State& state) {
  const std::string words = "Room for twelve more houses, and a pond that wants ducks";
  TextLayout text(words, {}, {400, 0});
  for (auto _ : state) benchmark::DoNotOptimize(text.Set(words, {}, {400, 0}));
}
BENCHMARK(KeepText)->Unit(benchmark::kNanosecond);

}  // namespace
