#include "scene/fades.h"

#include "platform/draw/world/renderer.h"
#include "platform/motion/look_tweens.h"
#include "platform/ui/graphic.h"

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
    if (AlphaOf(*look) < maxAlpha && !object.IsActive()) look->SetAlpha(0);
    object.SetActive(true);
  }
  const Tween fade = FadeTo(*look, onOff ? maxAlpha : 0, duration);
  co_await fade.Ended();
  if (!onOff && look && fade.IsComplete()) look->Object().SetActive(false);
}

}  // namespace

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
  if (graphic) graphic->SetAlpha(onOff ? 0 : 1);
  return FadeObject(std::move(graphic), 1, onOff, duration);
}

Task<> AppCommonUtils::JustFade(Ref<Graphic> graphic, bool onOff, float duration) {
  if (!graphic) co_return;
  StopTweens(graphic);
  if (onOff && graphic->GetColor().a < 1 && !graphic->Object().IsActive()) graphic->SetAlpha(0);
  co_await FadeTo(*graphic, onOff ? 1 : 0, duration).Ended();
}

}  // namespace Vestra
