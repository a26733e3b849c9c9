/*
 * Reads theme.json and paints the looks it describes. The one Theme lives in Loaded(), and
 * Current() fills it at its first call. Paint lays the raised face down first and then the layers
 * in their order, so a later layer covers an earlier one. Layer and face colours pass through
 * Shown, which brings in the tint, hue, grey and added light of the Paintwork, while shadows take
 * only the alpha of its tint. Painters that clip put list.view back, or their clip would hold for
 * what is drawn next.
 */
#include "platform/ui/graphics/theme.h"

#include <algorithm>
#include <cstdlib>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/draw/draw_list.h"
#include "platform/draw/sprite.h"
#include "platform/object/errors.h"

namespace platform {

DESCRIBE(LookLayer) {
  FIELDS(inset, below, corner, color, fade, shadow, rays, glow, tails, shapes, tinted, lowerHalf, squareFoot);
}
DESCRIBE(RaisedLook) { FIELDS(top, bottom, lip, rim); }
DESCRIBE(Look) { FIELDS(layers, raised, corner, off); }
DESCRIBE(Theme::ShadowKind) { FIELDS(drop, softness, alpha); }
DESCRIBE(Theme) { FIELDS(colors, shadows, looks); }

namespace {

// pressedBy stays below lipHeight, so 2 of the lip still show under a face that is fully down.
// Image::SetPressed moves the content by the same 8: change both together.
constexpr float lipHeight = 10, pressedBy = 8, rimWidth = 3;
constexpr RaisedLook offColors{Color::Bytes(0xEC, 0xE4, 0xDC), Color::Bytes(0xE0, 0xD6, 0xCC),
                               Color::Bytes(0xC8, 0xBA, 0xAF)};

Theme& Loaded() {
  static Theme theme;
  return theme;
}

// The colours come first in the file: what follows may already name them.
const bool namedColorsAreKnown = (Color::SetNames(&Theme::FindColor), true);

}  // namespace

const Theme& Theme::Current() {
  // The file is read once. If it is missing or fails, that isn't tried again, and the theme stays
  // as it is by then.
  static const bool loaded = [] {
    const auto text = ReadContent("theme.json");
    if (!text) LogError("there is no theme.json: nothing has its look");
    return text && Fence([&] { FromJson(*text, Loaded(), {.allNamesKnown = true, .file = "theme.json"}); });
  }();
  (void)loaded;
  return Loaded();
}

bool Theme::FindColor(std::string_view name, Color& color) {
  const std::size_t space = name.find(' ');
  // While the file is being read, the static in Current() is still being initialised and must not
  // be entered again. Names met by then are looked up in what Loaded() already holds.
  const Theme& theme = Loaded().colors.empty() ? Current() : Loaded();
  // "ink .5" has its space at 3: "ink" is looked up and ".5" becomes the alpha. Without a space
  // the whole name is taken and the colour keeps its own alpha. An unknown name leaves the
  // caller's colour as it was.
  const auto found = theme.colors.find(name.substr(0, space));
  if (found == theme.colors.end()) return false;
  color = found->second;
  if (space != name.npos) color.a = std::strtof(std::string(name.substr(space + 1)).c_str(), nullptr);
  return true;
}

const Look* Theme::FindLook(std::string_view name) const {
  const auto found = looks.find(name);
  return found == looks.end() ? nullptr : &found->second;
}

namespace {

// The order counts: the grey is made from the brightness after tint and hue, and the added light
// comes last, so it isn't greyed. An untinted colour takes only the alpha of the tint, to fade
// along with its graphic. The alpha of `added` has no effect.
Color Shown(Color color, const Theme::Paintwork& how, bool tinted = false) {
  color = tinted ? color * how.tint : color.WithAlpha(color.a * how.tint.a);
  color = color.HueTurned(how.hue);
  const float light = color.Brightness();
  const Color grey{light, light, light, color.a};
  color = LerpFree(color, grey, how.grey);
  return {color.r + how.added.r, color.g + how.added.g, color.b + how.added.b, color.a};
}

// What has no lip to go down on gets darker under a finger; its white rim stays.
Color Pressed(const Color& color, const Theme::Paintwork& how) {
  if (how.pressed <= 0 || color == Color::White) return color;
  return LerpFree(color, Color::Bytes(0x5A, 0x2E, 0x5E).WithAlpha(color.a), .12f * how.pressed);
}

// In an area of 200 by 60 the largest corner is 30: -1 gives 30, 36 is cut down to 30, and 12
// stays 12.
float CornerOf(float corner, const Rect& area) {
  const float round = std::min(area.width, area.height) / 2;
  return corner < 0 ? round : std::min(corner, round);
}

void PaintRays(DrawList& list, const Rect& area, int count, const Color& color) {
  const auto view = list.view;
  list.Clip(area);
  list.Rays(area.Center(), std::max(area.width, area.height) / 2, count, 0, color);
  list.view = view;
}

// Each end is folded back under the ribbon, hangs lower and is cut in.
void PaintTails(DrawList& list, const Rect& ribbon, float out, const Color& color) {
  constexpr float down = 22, foldWidth = 40, cut = 28;
  const Color fold = Lerp(color, Color::Black.WithAlpha(color.a), .3f);
  // Heights grow upwards. For a ribbon at x 100, y 50, 80 high, with `out` 60, the left tail spans
  // x 40 to 140 and y 28 to 108, and its notch is at (68, 68). The ribbon's own layer has to come
  // later to cover the inner 40.
  for (const float side : {-1.0f, 1.0f}) {
    const float edge = side < 0 ? ribbon.x : ribbon.Right(), foot = ribbon.y;
    const float low = foot - down, high = ribbon.Top() - down;
    const float tip = edge + side * out, inner = edge - side * foldWidth;
    const Vector2 tail[] = {
        {tip - side * cut, (low + high) / 2}, {tip, low}, {inner, low}, {inner, high}, {tip, high}};
    list.Polygon(tail, color);
    const Vector2 shade[] = {{edge, foot + 2}, {inner, foot + 2}, {inner, low}};
    list.Polygon(shade, fold);
  }
}

// A canvas keeps what it has drawn, but nobody else keeps the pictures in it.
Ref<Sprite> ShapeCalled(const std::string& name) {
  static std::map<std::string, Ref<Sprite>> shapes;
  Ref<Sprite>& shape = shapes[name];
  // A Ref may have lost its sprite, so it is tested at each use and loaded again when empty.
  if (shape) return shape;
  const Ptr<Sprite> loaded = Sprite::Load(name);
  KeepWith(Program(), loaded);
  return shape = loaded;
}

// In rows from the top, every other one moved aside.
void PaintShapes(DrawList& list, const Rect& area, const std::vector<std::string>& names,
                 const Color& color) {
  constexpr float size = 92, across = 216, down = 192;
  constexpr float turns[] = {-14, 10, 18, -6, 0};
  const auto view = list.view;
  list.Clip(area);
  // The count runs on from row to row, so pictures and turns change independently: with 3 names
  // the same pair returns after 15. The remainder needs at least one name, which PaintLayer makes
  // sure of.
  std::size_t count = 0;
  for (int row = 0; float(row) * down < area.height + size; ++row) {
    const float aside = row % 2 ? across / 2 : 0;
    for (float x = area.x + aside; x < area.Right() + size; x += across, ++count) {
      const Vector2 middle(x, area.Top() - float(row) * down - size / 2);
      list.Picture(*ShapeCalled(names[count % names.size()]), Rect::Around(middle, {size, size}),
                   Tint::Filled(color), turns[count % std::size(turns)]);
    }
  }
  list.view = view;
}

}  // namespace

void Theme::Paint(DrawList& list, const Look& look, const Rect& area, const Paintwork& how) const {
  if (look.raised) PaintRaised(list, look, area, how);
  for (const LookLayer& layer : look.layers) PaintLayer(list, layer, area, how);
}

// The first kind that applies is painted alone: shadow, then glow before rays, shapes, tails, and
// last the plain fill.
void Theme::PaintLayer(DrawList& list, const LookLayer& layer, const Rect& area, const Paintwork& how) const {
  Rect part = area.Grown(-layer.inset);
  // The strip replaces the inset rectangle: under an area at y 100, a `below` of 12 spans y 88 to
  // 100.
  if (layer.below > 0) part = {area.x, area.y - layer.below, area.width, layer.below};
  const float corner = CornerOf(layer.corner, part);
  if (!layer.shadow.empty()) {
    const auto kind = shadows.find(layer.shadow);
    if (kind == shadows.end()) return;
    const auto& [drop, softness, alpha] = kind->second;
    return list.SoftShadow(part, corner, {drop, softness, alpha * how.tint.a},
                           Color::Bytes(0x3B, 0x1F, 0x2B));
  }
  if (layer.rays > 0 || layer.glow) {
    const float radius = std::max(part.width, part.height) / 2;
    const Color color = Shown(layer.color, how, layer.tinted);
    return layer.glow ? list.Glow(part.Center(), radius, color) : PaintRays(list, part, layer.rays, color);
  }
  if (!layer.shapes.empty())
    return PaintShapes(list, part, layer.shapes, Shown(layer.color, how, layer.tinted));
  if (layer.tails > 0) return PaintTails(list, part, layer.tails, Shown(layer.color, how, layer.tinted));
  // y is the foot, so halving the height keeps the lower half. The corner still comes from the
  // full height.
  if (layer.lowerHalf) part.height /= 2;
  // Pressed comes before Shown because it looks for pure white, which a tint could already have
  // changed. The namespace is spelled out because Paint alone is the method here.
  const platform::Paint paint(Shown(Pressed(layer.color, how), how, layer.tinted),
                              Shown(Pressed(layer.fade.value_or(layer.color), how), how, layer.tinted));
  if (!layer.squareFoot) return list.Fill(part, corner, paint);
  const auto view = list.view;
  list.Clip(part);
  // For a part at y 100, 60 high, with a corner of 20, the fill spans 80 to 160. The clip cuts it
  // at 100, and the lower round corners go with it.
  list.Fill({part.x, part.y - corner, part.width, part.height + corner}, corner, paint);
  list.view = view;
}

void Theme::PaintRaised(DrawList& list, const Look& look, const Rect& area, const Paintwork& how) const {
  RaisedLook colors = how.off ? offColors : *look.raised;
  // offColors brings no rim of its own, so without this a rimmed face would change its size when
  // switched off.
  colors.rim = look.raised->rim;
  colors.top = LerpFree(colors.top, colors.lip, 0.18f * how.pressed);
  colors.bottom = LerpFree(colors.bottom, colors.lip, 0.18f * how.pressed);
  const float corner = CornerOf(look.corner, area);
  const float down = pressedBy * how.pressed;

  const auto shadow = shadows.find("mid");
  if (!how.off && how.pressed < 1 && shadow != shadows.end()) {
    const auto& [drop, softness, alpha] = shadow->second;
    list.SoftShadow(area, corner, {drop, softness, alpha * how.tint.a * (1 - how.pressed)},
                    Color::Bytes(0x3B, 0x1F, 0x2B));
  }
  // In an area 100 high without a rim, the lip spans 0 to 100 and the face 10 to 100 at rest.
  // Fully pressed they span 0 to 92 and 2 to 92: the tops stay level.
  list.Fill({area.x, area.y, area.width, area.height - down}, corner, Shown(colors.lip, how));
  Rect face{area.x, area.y + lipHeight - down, area.width, area.height - lipHeight};
  float round = corner;
  if (colors.rim) {
    face = {face.x + rimWidth, face.y, face.width - 2 * rimWidth, face.height - rimWidth};
    // The radius shrinks with the face, which keeps its curve parallel to that of the lip.
    round -= rimWidth;
  }
  const platform::Paint paint(Shown(colors.top, how), Shown(colors.bottom, how));
  list.Fill(face, round, paint);
  if (colors.rim || how.off || how.pressed > 0) return;

  // A light line inside the face, gone by about half its height. Its ends lie where it cannot be seen any
  // more.
  constexpr float inset = 4, width = 3;
  // With the face's top at 100, its height 90 and `round` 36, the larger of 45 and 64 puts the
  // foot at 32. Half the height alone would leave no room for two corners of 32.
  const float foot = face.Top() - inset - std::max(face.height / 2, 2 * (round - inset));
  const auto fromTop = [&face, foot](float inset) {
    return Rect{face.x + inset, foot, face.width - 2 * inset, face.Top() - inset - foot};
  };
  list.Fill(fromTop(inset), round - inset,
            {Shown(Color::White.WithAlpha(.55f), how), Shown(Color::White.WithAlpha(0), how)});
  // This fill covers all but a 3 wide line of the white one. It takes the face's gradient from
  // 7/90 to 68/90 in that example, so it blends in. The colours in `paint` have been through Shown
  // already.
  const float start = (inset + width) / face.height, end = (face.Top() - foot) / face.height;
  list.Fill(fromTop(inset + width), round - inset - width,
            {LerpFree(paint.top, paint.bottom, start), LerpFree(paint.top, paint.bottom, end)});
}

}  // namespace platform
