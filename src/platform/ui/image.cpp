/*
 * Draws a look of the theme, a ring or a sprite, and serves as the face of a control.
 * ShowControlState turns the control's state into off_ and pressed_, and the next Draw hands both
 * to Theme::Paint. A sprite is drawn after the look, so it lies on top. The amount shortens a bar
 * or a ring, and at 0 nothing is drawn at all.
 */
#include "platform/ui/image.h"

#include <algorithm>

#include "platform/draw/draw_list.h"
#include "platform/object/described.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "platform/ui/theme.h"

namespace platform {

DESCRIBE(Image) {
  BASE(Graphic);
  FIELDS(sprite, look, fill, amount, keepAspect, inset, thickness);
}

void Image::SetNativeSize() {
  if (sprite) RectTransform::Of(Object()).SetSize(sprite->Area().Size());
}

void Image::Draw(DrawList& list, const Rect& rect) const {
  if (GetColor().a <= 0 || amount <= 0) return;
  if (const Look* found = look.empty() ? nullptr : Theme::Current().FindLook(look)) {
    const Tint tint = GetTint();
    Rect area = rect;
    // Round ends keep their shape, so a short bar is at least as long as it is high.
    if (fill == ImageFill::Bar) area.width = std::max(std::min(area.height, area.width), area.width * amount);
    Theme::Current().Paint(list, *found, area,
                           {.tint = tint.color,
                            .pressed = pressed_,
                            .off = off_,
                            .grey = tint.grey,
                            .added = tint.added,
                            .hue = tint.hue});
  } else if (fill == ImageFill::Ring && !sprite) {
    // Reached only when no look was found, also when `look` names one that the theme doesn't have.
    const float radius = std::min(rect.width, rect.height) / 2;
    list.Ring(rect.Center(), radius, thickness, GetColor(), 0, amount);
  }
  if (sprite) DrawSprite(list, rect.Grown(-inset));
}

void Image::DrawSprite(DrawList& list, Rect area) const {
  const Vector2 size = sprite->Area().Size();
  // A sprite of 200 by 100 in an area of 100 by 100 gets the scale .5 and lies in the middle as
  // 100 by 50. An empty size would divide by zero.
  if (keepAspect && size.x > 0 && size.y > 0) {
    const float scale = std::min(area.width / size.x, area.height / size.y);
    area = Rect::Around(area.Center(), size * scale);
  }
  if (fill != ImageFill::Bar || amount >= 1) return list.Picture(*sprite, area, GetTint());
  const auto view = list.view;
  // The picture keeps its full size and is cut off, so a half full bar isn't squeezed.
  list.Clip({area.x, area.y, area.width * amount, area.height});
  list.Picture(*sprite, area, GetTint());
  list.view = view;
}

// --- As the face of a control

void Image::ShowControlState(ControlState state, bool instantly) {
  const Look* found = look.empty() ? nullptr : Theme::Current().FindLook(look);
  if (!found || !found->raised) return;
  off_ = state == ControlState::Disabled;
  Changed();
  // Inactive texts are told too, so they look right when they are shown later.
  for (const Ref<platform::Text>& text : Object().FindAllBelow<platform::Text>(Inactive::Include))
    text->SetOff(off_);

  constexpr float pressTime = .06f, releaseTime = .12f;
  const bool down = state == ControlState::Pressed;
  // The old animation must end first, or both would write pressed_. The new one starts from the
  // present value, so a quick tap turns back midway.
  pressing_.Kill();
  if (instantly || (!down && pressed_ == 0)) return SetPressed(down ? 1 : 0);
  pressing_ = Animate(this, pressed_, down ? 1.0f : 0.0f, down ? pressTime : releaseTime,
                      [this](float pressed) { SetPressed(pressed); });
  pressing_.Eased(down ? Ease::OutQuad : Ease::OutBack, 1.4f).Unscaled();
}

void Image::SetPressed(float pressed) {
  constexpr float down = 8;
  // The easing back may swing below 0, which would lift the face above its rectangle.
  pressed_ = std::max(0.0f, pressed);
  Changed();
  if (RectTransform* rect = RectTransform::In(Object())) rect->SetContentShift({0, -down * pressed});
}

}  // namespace platform
