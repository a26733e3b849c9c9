/*
 * Draws a theme look, a sprite over it, or a plain ring, and serves as the face of a control. Draw
 * picks the look for the present state and lays the sprite into SpriteArea, where the fill amount
 * cuts it to a bar or a sector. ShowControlState sets the off state and runs a tween through
 * SetPressed, whose value feeds the look's paint, the size of a lone glyph and the shift of the
 * content.
 */
#include "platform/ui/graphics/image.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/draw_list.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/graphics/theme.h"
#include "platform/ui/input/selectable.h"

namespace platform {

DESCRIBE(Image) {
  BASE(Graphic);
  FIELDS(sprite, look, fill, amount, keepAspect, inset, thickness, pressed);
}

void Image::SetNativeSize() {
  if (sprite) RectTransform::Of(Object()).SetSize(sprite->Area().Size());
}

void Image::Draw(DrawList& list, const Rect& rect) const {
  // An amount of zero hides the look and the sprite too, whatever the fill.
  if (GetColor().a <= 0 || amount <= 0) return;
  if (const Look* found = ShownLook()) {
    const Tint tint = GetTint();
    // For a bar of 200 by 20 at an amount of .05 this becomes 20 wide, not 10. Where the rectangle
    // is narrower than high, its own width is the least.
    Rect area = rect;
    // Round ends keep their shape, so a short bar is at least as long as it is high.
    if (fill == ImageFill::Bar) area.width = std::max(std::min(area.height, area.width), area.width * amount);
    Theme::Current().Paint(list, *found, area,
                           {.tint = tint.color,
                            .pressed = std::max(0.0f, pressed),
                            .off = off_,
                            .grey = tint.grey,
                            .added = tint.added,
                            .hue = tint.hue});
  } else if (fill == ImageFill::Ring && !sprite) {
    const float radius = std::min(rect.width, rect.height) / 2;
    list.Ring(rect.Center(), radius, thickness, GetColor(), 0, amount);
  }
  if (sprite) DrawSprite(list, SpriteArea(rect));
}

Rect Image::SpriteArea(const Rect& rect) const {
  constexpr float pressedScale = .94f;  // of buttons that are only a glyph
  const Rect room = rect.Grown(-inset);
  const Vector2 size = sprite ? sprite->Area().Size() : Vector2();
  // Without a look there is no painted face to go down, so the sprite itself shrinks.
  const float smaller = look.empty() ? Lerp(1.0f, pressedScale, pressed) : 1;
  if (!keepAspect || size.x <= 0 || size.y <= 0) return Rect::Around(room.Center(), room.Size() * smaller);
  // The tighter side decides: a sprite of 100 by 50 in a room of 200 by 200 is scaled by 2, not 4,
  // and comes out 200 by 100.
  return Rect::Around(room.Center(), size * (smaller * std::min(room.width / size.x, room.height / size.y)));
}

namespace {

// The part of a sprite that a clock's hand has passed, from the top.
void DrawSector(DrawList& list, const Sprite& sprite, const Rect& area, float share, const Tint& tint) {
  const Vector2 half = area.Size() / 2;
  // Angles run clockwise from the top, and corner is the angle of the upper right one, 45 degrees
  // in a square. The rim needs a point at each corner passed, or the sector would cut across it.
  // In a square a share of .3 ends at 108 degrees, so the turns are 0, 45 and 108 and give two
  // triangles.
  const float end = 2 * kPi * share, corner = std::atan2(half.x, half.y);
  std::vector<float> turns{0};
  for (const float turn : {corner, kPi - corner, kPi + corner, 2 * kPi - corner}) {
    if (turn < end) turns.push_back(turn);
  }
  turns.push_back(end);

  const auto places = sprite.TexturePlaces();
  const auto point = [&](Vector2 at) {
    const Vector2 part = (at - area.Min()) / area.Size();
    return DrawList::Point{at, places[0] + (places[2] - places[0]) * part, Color::White};
  };
  std::vector<DrawList::Point> points{point(area.Center())};
  std::vector<int> triangles;
  for (const float turn : turns) {
    const Vector2 way(std::sin(turn), std::cos(turn));
    // How far the ray goes until it meets the nearer side. The small lower bound avoids dividing
    // by zero when the ray runs along an axis.
    const float reach =
        std::min(half.x / std::max(std::abs(way.x), 1e-6f), half.y / std::max(std::abs(way.y), 1e-6f));
    points.push_back(point(area.Center() + way * reach));
    const int last = static_cast<int>(points.size()) - 1;
    if (last > 1) triangles.insert(triangles.end(), {0, last - 1, last});
  }
  list.Mesh(points, triangles, &sprite.Picture(), tint);
}

}  // namespace

void Image::DrawSprite(DrawList& list, const Rect& area) const {
  // A complete fill needs no cutting, so the bar and the sector below deal with an amount under 1.
  if (fill == ImageFill::Whole || amount >= 1) return list.Picture(*sprite, area, GetTint());
  if (fill == ImageFill::Ring) return DrawSector(list, *sprite, area, amount, GetTint());
  const auto view = list.view;
  // The clip becomes part of the view, which is put back so that later drawing is not cut.
  list.Clip({area.x, area.y, area.width * amount, area.height});
  list.Picture(*sprite, area, GetTint());
  list.view = view;
}

// --- As the face of a control

namespace {

const Look* FindLook(const std::string& name) {
  return name.empty() ? nullptr : Theme::Current().FindLook(name);
}

}  // namespace

const Look* Image::ShownLook() const {
  const Look* found = FindLook(look);
  // The look for the off state is used if one is named; should the theme lack it, no look is
  // painted.
  return found && off_ && !found->off.empty() ? FindLook(found->off) : found;
}

void Image::OnEnable() {
  // A pressed value from the described fields has not yet shifted the content, so it is applied
  // here.
  if (pressed > 0) SetPressed(pressed);
}

void Image::ShowControlState(ControlState state, bool instantly) {
  if (const Look* found = FindLook(look); found && (found->raised || !found->off.empty())) {
    // Set without Change, hence the explicit redraw. The texts below follow, inactive ones too, so
    // that they are right when they appear.
    off_ = state == ControlState::Disabled;
    Changed();
    for (const Ref<platform::Text>& text : Object().FindAllBelow<platform::Text>(Inactive::Include))
      text->SetOff(off_);
  }

  constexpr float pressTime = .06f, releaseTime = .12f;
  const bool down = state == ControlState::Pressed;
  pressing_.Kill();
  // Nothing to release, so no tween is started.
  if (!down && pressed == 0) return;
  if (instantly) return SetPressed(down ? 1 : 0);
  pressing_ = Animate(this, pressed, down ? 1.0f : 0.0f, down ? pressTime : releaseTime,
                      [this](float share) { SetPressed(share); });
  pressing_.Eased(down ? Ease::OutQuad : Ease::OutBack, 1.4f).Unscaled();
}

// A face on a lip goes down, and takes with it what stands on it.
void Image::SetPressed(float value) {
  constexpr float down = 8;
  // The release eases out past its goal and would go below zero for a moment; the face stops at
  // rest instead.
  pressed = std::max(0.0f, value);
  Changed();
  RectTransform* rect = RectTransform::In(Object());
  const Look* found = FindLook(look);
  if (rect && found && found->raised) rect->SetContentShift({0, -down * pressed});
}

}  // namespace platform
