/*
 * Fades texts, pictures and sprites by tweens, each wrapped in a task that the caller can await.
 * The Fade overloads and FadeForce lead to FadeObject, which also switches the object on before
 * the tween and off after it, while JustFade leaves that switch alone. Every fade or scaling stops
 * the tweens of its target first, so the latest call wins.
 */
#include "scene/fades.h"

#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

// One that another fade has taken over leaves the object to that.
template <class Look>
Task<> FadeObject(Ref<Look> look, float maxAlpha, bool onOff, float duration) {
  if (!look) co_return;
  StopTweens(look);
  SceneObject& object = look->Object();
  if (onOff) {
    // Only an object that was switched off starts from 0. One that is active at 0.4 goes on from
    // there, without a jump.
    if (AlphaOf(*look) < maxAlpha && !object.IsActive()) look->SetAlpha(0);
    object.SetActive(true);
  }
  const Tween fade = FadeTo(*look, onOff ? maxAlpha : 0, duration);
  co_await fade.Ended();
  // The look may be gone after the wait, so it is tested again. A fade that was stopped is not
  // complete and must not switch off an object that a newer fade is showing.
  if (!onOff && look && fade.IsComplete()) look->Object().SetActive(false);
}

}  // namespace

Task<> AppCommonUtils::Fade(Ref<Text> text, bool onOff, float duration) {
  // Only reports it: FadeObject ends at once for a null text.
  if (!text) AppUtils::Error("Text is null! ");
  return FadeObject(std::move(text), 1, onOff, duration);
}
Task<> AppCommonUtils::Fade(Ref<Graphic> graphic, bool onOff, float duration) {
  return FadeObject(std::move(graphic), 1, onOff, duration);
}
Task<> AppCommonUtils::Fade(Ref<Graphic> graphic, float maxAlpha, bool onOff, float duration) {
  return FadeObject(std::move(graphic), maxAlpha, onOff, duration);
}
Task<> AppCommonUtils::Fade(Ref<SpriteRenderer> sprite, bool onOff, float duration) {
  return FadeObject(std::move(sprite), 1, onOff, duration);
}

Task<> AppCommonUtils::FadeForce(Ref<Graphic> graphic, bool onOff, float duration) {
  // Sets the starting point even for an active object, which FadeObject alone would continue from
  // its present alpha.
  if (graphic) graphic->SetAlpha(onOff ? 0 : 1);
  return FadeObject(std::move(graphic), 1, onOff, duration);
}

Task<> AppCommonUtils::JustFade(Ref<Graphic> graphic, bool onOff, float duration) {
  if (!graphic) co_return;
  StopTweens(graphic);
  if (onOff && graphic->GetColor().a < 1 && !graphic->Object().IsActive()) graphic->SetAlpha(0);
  co_await FadeTo(*graphic, onOff ? 1 : 0, duration).Ended();
}

Task<Tween> AppCommonUtils::DOScaleAsync(Ref<SceneObject> _transform, float endValue, float duration) {
  if (!_transform) co_return Tween();
  StopTweens(_transform);
  const Tween scaling = ScaleTo(*_transform, endValue, duration);
  co_await scaling.Ended();
  // The wait may also end because another call stopped the tween; the caller can ask the tween
  // whether it is complete.
  co_return scaling;
}

void AppCommonUtils::SetSubColor(Text& text, const Color& outline, const Color& shadow) {
  for (const Ref<ShadowEffect>& effect : text.Object().FindAll<ShadowEffect>()) {
    // An outline is a kind of shadow effect here, so FindAll gives both and the cast tells them
    // apart.
    effect->SetColor(dynamic_cast<OutlineEffect*>(effect.Get()) ? outline : shadow);
  }
}

void AppCommonUtils::SetPivot(const Ref<Image>& image, bool SetPos) {
  RectTransform* const rect = image ? RectTransform::In(image->Object()) : nullptr;
  if (!rect || !image->GetSprite()) return;
  // Turns a point within the picture into a share of its size: (32, 16) in an area of 64 by 64
  // gives (0.5, 0.25).
  const Vector2 pivot = image->GetSprite()->Pivot() / image->GetSprite()->Area().Size();
  // Differences shorter than 0.00001 count as equal, so that rounding alone does not change the
  // rectangle.
  if ((pivot - rect->Pivot()).SquaredLength() >= 1e-10f) rect->SetPivot(pivot);
  if (!SetPos) return;
  // With both anchors in the middle of the parent, an anchored position of zero puts the pivot
  // exactly there.
  rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect->SetAnchoredPosition({});
}

}  // namespace Vestra
