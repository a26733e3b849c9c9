/*
 * Builds the short scale and brightness effects of an entity as tweens on its scene object.
 * Scaling effects share one slot and the selection pulse has another, so a new scaling effect
 * first kills the one before it. Brightness and alpha tweens write through a plain pointer to the
 * renderer, and so they are cut off when that renderer is destroyed.
 */
#include "city/entities/views/entity_tweens.h"

#include "city/entities/rendering/entity_renderer.h"
#include "core/widgets/tweens.h"
#include "platform/motion/tweens/object_tweens.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr float beat = 0.066f;
constexpr Vector3 squashed{1.02f, 0.96f, 1}, stretched{0.96f, 1.02f, 1};

Tween UntilEndOf(EntityRenderer& renderer, const Tween& tween) {
  return Vestra::TweenExt::TakeUntil(tween, renderer.DestroyObservable());
}

}  // namespace

EntityTweens::EntityTweens(SceneObject& gameObject) : gameObject(gameObject) {}

void EntityTweens::Destroy() {
  entityScaleTween.Kill();
  entityColorTween.Kill();
}

// Takes two beats, 0.132 seconds. The first tween starts from whatever scale the killed one left,
// and the last returns it to 1.
void EntityTweens::Down() {
  entityScaleTween.Kill();
  gameObject->SetLocalPosition({});  // a bounce may have been cut short
  entityScaleTween =
      Sequence().Append(ScaleTo(*gameObject, squashed, beat)).Append(ScaleTo(*gameObject, 1, beat));
}

void EntityTweens::MoveActionStart(EntityRenderer& renderer) {
  Destroy();
  entityScaleTween = Sequence()
                         .Append(ScaleTo(*gameObject, squashed, beat))
                         .Append(ScaleTo(*gameObject, stretched, 1.5f * beat))
                         .Append(ScaleTo(*gameObject, 1, beat));
  SetBrightness(renderer);
}

void EntityTweens::ActionFinished() {
  Destroy();
  Down();
}

void EntityTweens::NextBuildStep() {
  Destroy();
  gameObject->SetLocalPosition({0, 10});
  gameObject->SetLocalScale({0.96f, 1.2f, 1});
  // The object starts 10 up and stretched. Insert at 0 lets it fall during the same beat in which
  // it is squashed, so both end together.
  entityScaleTween = Sequence()
                         .Append(ScaleTo(*gameObject, {1.2f, 0.96f, 1}, beat))
                         .Insert(0, MoveLocalYTo(*gameObject, 0, beat))
                         .Append(ScaleTo(*gameObject, 1, beat));
}

// Once it is over, the renderer is as bright as ever.
Tween EntityTweens::Brighten(EntityRenderer& renderer, float from, float to, float seconds) const {
  const auto shine = [renderer = &renderer](float value) { renderer->SetBrightness(value); };
  return UntilEndOf(
      renderer, Animate(renderer, from, to, seconds, shine).OwnedBy(gameObject).OnKilled(renderer, [shine] {
        shine(1);
      }));
}

// A pulse that is already running is returned as it is, so a second selection does not restart it.
// It takes 0.5 seconds up to 1.5 and as long back.
Tween EntityTweens::SetBrightness(EntityRenderer& renderer) {
  if (!entityColorTween.IsActive())
    entityColorTween = Brighten(renderer, 1, 1.5f, 0.5f).Repeated(kEndless, Loop::ThereAndBack);
  return entityColorTween;
}

// Neither tween is kept here, so Destroy and UnSelect do not stop them: the caller must kill the
// returned object. The pulse waits 0.214 seconds, until the dimming has reached 0.7, and goes on
// from there.
Ptr<ExtraBlinking> EntityTweens::SetExtraBrightness(EntityRenderer& renderer) {
  constexpr float dimSeconds = 0.214f, dim = 0.7f;
  const auto blinking = New<ExtraBlinking>();
  blinking->dimming = Brighten(renderer, 1, dim, dimSeconds);
  blinking->pulsing =
      Brighten(renderer, dim, 1.4f, 0.5f).Delayed(dimSeconds).Repeated(kEndless, Loop::ThereAndBack);
  return blinking;
}

void EntityTweens::UnSelect(EntityRenderer& renderer) {
  entityColorTween.Kill();
  renderer.SetBrightness(1);
}

// Starts from the present alpha, so an entity that is already half transparent does not flash up
// first.
Tween EntityTweens::HideInAlpha(Vestra::Callback<> action, float duration, EntityRenderer& renderer) {
  Destroy();
  const auto fade = [renderer = &renderer](float alpha) { renderer->SetAlpha(alpha); };
  return UntilEndOf(renderer, Animate(renderer, renderer.Alpha(), 0.0f, duration, fade)
                                  .OwnedBy(gameObject)
                                  .OnCompleted(renderer, action));
}

}  // namespace Ostrel
