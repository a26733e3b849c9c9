#include "platform/draw/pictures/recipe.h"

namespace platform {
namespace {

// A square of cells in two colours that a mesh lays flat and repeats. Its sides are powers of two.
Bitmap Checker(const Recipe& recipe) {
  constexpr float kCell = 64;
  const int across = std::max(recipe.cellsAcross, 1), down = std::max(recipe.cellsDown, 1);
  const Color light = recipe.ColorOr(0, Color::White), dark = recipe.ColorOr(1, light);
  Baker baker(1);
  for (int i = 0; i < across * down; ++i) {
    const int x = i % across, y = i / across;
    baker.list.Fill(Rect{float(x) * kCell, float(y) * kCell, kCell, kCell}, (x + y) % 2 ? dark : light);
  }
  const Rect whole{0, 0, float(across) * kCell, float(down) * kCell};
  for (std::size_t i = 2; i < recipe.colors.size(); ++i) {  // each further colour is a blossom
    const Vector2 place(Repeat(float(i) * .618f, 1), Repeat(float(i) * .3247f, 1));
    baker.list.Disc(whole.Grown(-4).At(place), 3, recipe.colors[i]);
  }
  return baker.Bake(whole);
}

// From the middle of a cell toward the side that the recipe names.
Vector2 Toward(const Recipe& recipe) {
  if (recipe.Has("ne")) return {0, -1};
  if (recipe.Has("sw")) return {0, 1};
  return {recipe.Has("nw") ? -1.f : 1.f, 0};
}

// What lies on the ground around something that is being moved.
bool Mark(DrawList& list, const Recipe& recipe) {
  const Color color = recipe.ColorOr(0, Color::White);
  const Vector2 out = Toward(recipe), aside(out.y, out.x);
  const auto at = [&](float forward, float sideward) {
    const Vector2 cell = out * forward + aside * sideward;
    return OnMap(cell.x, cell.y);
  };
  if (recipe.Has("arrow")) {
    list.Polygon(std::vector{at(.12f, -.42f), at(.74f, 0), at(.12f, .42f)}, Color::White);
    list.Polygon(std::vector{at(.18f, -.3f), at(.62f, 0), at(.18f, .3f)}, color);
  } else if (recipe.Has("edge")) {
    list.Line(std::vector{at(.5f, -.5f), at(.5f, .5f)}, 4, color);
  } else if (recipe.Has("cell")) {
    list.Polygon(std::vector{at(-.5f, -.5f), at(.5f, -.5f), at(.5f, .5f), at(-.5f, .5f)}, color);
  } else if (recipe.Has("plus") || recipe.Has("minus")) {
    list.Disc({}, 18, Color::White);
    list.Disc({}, 15, color);
    list.Fill(Rect::Around({}, {18, 5}), 2, Color::White);
    if (recipe.Has("plus")) list.Fill(Rect::Around({}, {5, 18}), 2, Color::White);
  } else {
    return false;
  }
  return true;
}

}  // namespace

std::optional<Dish> CookMark(const Recipe& recipe) {
  if (recipe.kind == "checker") return Dish{Checker(recipe), {}, 1};
  constexpr float kSharpness = 2;
  Baker baker(kSharpness);
  if (recipe.kind != "mark" || !Mark(baker.list, recipe)) return {};
  auto [image, origin] = baker.Bake();
  return Dish{std::move(image), origin, kSharpness};
}

}  // namespace platform
