/*
 * Fades texts and pictures in and out and aligns a rectangle with the pivot of its sprite. The
 * public fades test for null and share FadeGraphic, where a flag decides whether the object is
 * also switched on and off.
 */
#include "ui/screens/fades.h"

#include "platform/motion/look_tweens.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

Tween FadeGraphic(Graphic& graphic, bool onOff, float duration, bool switches) {
  // Otherwise an unfinished fade out would pull the alpha down against the new fade in.
  StopTweens(graphic);
  SceneObject& object = graphic.Object();
  if (!onOff) {
    const Tween out = FadeTo(graphic, 0, duration);
    return switches ? out.OnCompleted(graphic, [&object] { object.SetActive(false); }) : out;
  }
  // Only an object that was off starts from 0. One caught halfway through a fade, say at 0.4, goes
  // on from there without a jump.
  if (graphic.GetColor().a < 1 && !object.IsSwitchedOn()) graphic.SetAlpha(0);
  if (switches) object.SetActive(true);
  return FadeTo(graphic, 1, duration);
}

// Turns a pivot in the sprite's own units into a share of its size: (50, 25) in a 100 by 50 sprite
// gives (0.5, 0.5).
Vector2 PivotShare(const Sprite& sprite) {
  const Vector2 size = sprite.Area().Size(), pivot = sprite.Pivot();
  return {pivot.x / size.x, pivot.y / size.y};
}

}  // namespace

void AppCommonUtils::SetAlpha(Text& text, float alpha) { text.SetAlpha(alpha); }
void AppCommonUtils::SetAlpha(const Ref<Image>& image, float alpha) {
  if (image) image->SetAlpha(alpha);
}

Tween AppCommonUtils::Fade(const Ref<Text>& text, bool onOff, float duration) {
  if (text) return FadeGraphic(*text, onOff, duration, true);
  AppUtils::Error("Text is null! ");
  return {};
}
Tween AppCommonUtils::Fade(const Ref<Image>& image, bool onOff, float duration) {
  return image ? FadeGraphic(*image, onOff, duration, true) : Tween();
}
Tween AppCommonUtils::JustFade(const Ref<Image>& image, bool onOff, float duration) {
  return image ? FadeGraphic(*image, onOff, duration, false) : Tween();
}

void AppCommonUtils::SetPivot(const Ref<Image>& image, bool SetPos) {
  if (!image || !image->GetSprite()) return;
  RectTransform* rect = RectTransform::In(image->Object());
  if (!rect) return;
  const Vector2 pivot = PivotShare(*image->GetSprite());
  // The square of a distance of 0.00001; smaller differences leave the rectangle untouched.
  if ((pivot - rect->Pivot()).SquaredLength() >= 1e-10f) rect->SetPivot(pivot);
  if (!SetPos) return;
  // Anchors first, since the position is measured from them.
  rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect->SetAnchoredPosition({});
}

}  // namespace Vestra
