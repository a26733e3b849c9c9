/*
 * Adds light, greyness and particles to objects on a canvas. The shine's tween moves factor, each
 * change of which asks for a redraw, and Draw builds a mesh of light from it that keeps to the
 * image's outline. The grey effect rewrites the saturation of the graphics on its own object. The
 * particle graphic asks for redraws while particles live and maps them from their own space into
 * that of its object.
 */
#include "platform/ui/graphics/effects.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/draw/draw_list.h"
#include "platform/draw/world/particles.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/theme.h"

namespace platform {

DESCRIBE(ShineEffect) {
  BASE(Graphic);
  FIELDS(factor, seconds, pause, loop, playsAtOnce);
}
DESCRIBE(GreyEffect) { BASE(Component); }
DESCRIBE(ParticleGraphic) {
  BASE(Graphic);
  FIELDS(scale);
}

// --- Shine

void ShineEffect::OnEnable() {
  if (playsAtOnce) Play();
}

void ShineEffect::Play() {
  sweep_.Kill();
  const float round = seconds + (loop ? pause : 0);
  // The pause is part of the same tween: with .7 and 2 seconds it runs from 0 to about 3.86 in 2.7
  // seconds, passes 1 after .7 and is held there, where Draw shows nothing. The lower bound of .01
  // keeps a zero duration from dividing by zero.
  sweep_ = Animate(this, 0.0f, round / std::max(seconds, .01f), round,
                   [this](float way) { SetFactor(std::min(way, 1.0f)); })
               .Eased(Ease::Linear)
               .Repeated(loop ? kEndless : 1);
}

void ShineEffect::Stop() { sweep_.Kill(); }

namespace {

// The corner of what an image paints, so that the light keeps to its shape.
float CornerOf(const Image& image, const Rect& area) {
  const Look* look = Theme::Current().FindLook(image.GetLook());
  if (!look) return 0;
  const float round = std::min(area.width, area.height) / 2;
  // A raised look, or one without layers, gives its own corner; otherwise the last layer's counts.
  // A negative corner means fully round ends.
  const float corner = look->raised || look->layers.empty() ? look->corner : look->layers.back().corner;
  return corner < 0 ? round : std::min(corner, round);
}

// How far a rounded rectangle draws in at a height.
float DrawnIn(const Rect& area, float corner, float y) {
  // With a corner of 10, a row 4 units from the edge lies 6 beyond the straight part, so it draws
  // in by 10 - sqrt(100 - 36) = 2. At the edge itself it is the whole 10.
  const float beyond = corner - std::min(y - area.y, area.Top() - y);
  return beyond <= 0 ? 0 : corner - std::sqrt(std::max(0.0f, corner * corner - beyond * beyond));
}

}  // namespace

// Rows across the image, each with the brightest point of the band between its two dark ends.
void ShineEffect::Draw(DrawList& list, const Rect& rect) const {
  constexpr int kRows = 24;
  constexpr float kSlant = .35f, kLight = .65f;
  const Ref<Image> image = Object().Find<Image>();
  if (!image || factor <= 0 || factor >= 1) return;

  // A look goes before a sprite: with both, the light follows the look's rectangle.
  const Ptr<Sprite>& sprite = image->GetLook().empty() ? image->GetSprite() : Ptr<Sprite>();
  const Rect area = sprite ? image->SpriteArea(rect) : rect;
  const float corner = sprite ? 0 : CornerOf(*image, area);
  const float half = std::max(area.height * .3f, 24.0f), lean = area.height * kSlant;
  // The band's half width and its lean are added at both ends, so that even the slanted corners
  // are outside at 0 and at 1.
  const float middle = Lerp(area.x - half - lean, area.Right() + half + lean, factor);

  const auto places = sprite ? sprite->TexturePlaces() : std::vector<Vector2>(4);
  const auto placeOf = [&](Vector2 at) {
    return places[0] + (places[2] - places[0]) * ((at - area.Min()) / area.Size());
  };
  std::vector<DrawList::Point> points;
  std::vector<int> triangles;
  for (int row = 0; row <= kRows; ++row) {
    const float y = area.y + area.height * float(row) / kRows;
    const float in = DrawnIn(area, corner, y), left = area.x + in, right = area.Right() - in;
    const float center = middle + (y - area.Center().y) * 2 * kSlant;
    const int first = int(points.size());
    for (const float x : {center - half, center, center + half}) {
      // The light is worked out at the clamped place, so the band is cut at the border and not
      // squeezed: 12 units from the center with a half width of 24, it is still half as bright.
      const float kept = std::clamp(x, left, right);
      const float light = kLight * Clamp01(1 - std::abs(kept - center) / half);
      const Vector2 at(kept, y);
      points.push_back({at, placeOf(at), Color::White.WithAlpha(light * GetColor().a)});
    }
    if (row == kRows) break;
    // Each row has three points, so i + 3 is the same point one row up; two quads join each pair
    // of rows.
    for (const int i : {first, first + 1})
      triangles.insert(triangles.end(), {i, i + 3, i + 4, i, i + 4, i + 1});
  }
  // The alpha is already in the points, so the tint takes the colour without it.
  Tint light = Tint::Filled(GetColor().WithAlpha(1));
  light.glow = 1;
  list.Mesh(points, triangles, sprite ? &sprite->Picture() : nullptr, light);
}

// --- Grey

void GreyEffect::Show(float saturation) {
  for (const Ref<Graphic>& graphic : Object().FindAll<Graphic>()) {
    // Starts from the present effects, so that hue, contrast and added colour stay.
    Graphic::Effects effects = graphic->GetEffects();
    effects.saturation = saturation;
    graphic->SetEffects(effects);
  }
}

// --- Particles

void ParticleGraphic::OnLateUpdate() {
  const auto all = Object().FindAllBelow<Particles>();
  for (const Ref<Particles>& each : all) DrawnThings::Leave(each->Object(), *each);
  const bool isAlive = std::ranges::any_of(all, [](const auto& each) { return each->IsAlive(); });
  // One more redraw after the last particle has died clears it from the canvas.
  if (isAlive || wasAlive_) Changed();
  wasAlive_ = isAlive;
}

void ParticleGraphic::Draw(DrawList& list, const Rect&) const {
  const DrawList::View before = list.view;
  for (const Ref<Particles>& each : Object().FindAllBelow<Particles>()) {
    const Matrix place = Object().World().Inverse() * each->Object().World();
    list.view.matrix = before.matrix * place * Matrix::Of({}, {}, {scale, scale, 1});
    each->Draw(list);
  }
  list.view = before;
}

}  // namespace platform
