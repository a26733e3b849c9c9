#include "city/hud/panels/hud_anim_element.h"

#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HUDAnimElement) {
  BASE(Component);
  FIELDS(Side2Move, distancePixels, delaySec, durationSec, AnimHudType, HudPart);
}

// Counted from its anchors, so that it finds its place again in a window of another size.
Vector3 HUDAnimElement::StartPosition() {
  if (!startPosition) startPosition = RectTransform::Of(Object()).AnchoredPosition();
  return *startPosition;
}

void HUDAnimElement::Hide(bool immediately) {
  constexpr Vector2 ways[] = {{}, Vector2::Right, Vector2::Left, Vector2::Up, Vector2::Down};
  if (immediately || !Object().IsActive()) return Object().SetActive(false);
  if (AnimHudType != AnimHudType::move) Fade(0);
  if (AnimHudType == AnimHudType::alpha) return;

  const Vector2 aside = StartPosition().XY() + ways[std::to_underlying(Side2Move)] * distancePixels;
  Start(MoveAnchoredTo(RectTransform::Of(Object()), Side2Move == Side2Move::no ? Vector2::Zero : aside,
                       durationSec)
            .Eased(Ease::InQuad),
        true);
}

void HUDAnimElement::Show(bool) {
  Object().SetActive(true);
  if (!Object().IsActive()) return StandAtOnce();
  if (AnimHudType != AnimHudType::move) Fade(1);
  if (AnimHudType == AnimHudType::alpha) return;
  Start(MoveAnchoredTo(RectTransform::Of(Object()), StartPosition().XY(), durationSec).Eased(Ease::OutQuad));
}

// In a panel that is hidden itself: it comes back with everything in its place.
void HUDAnimElement::StandAtOnce() {
  tween.Kill();
  fading_.Kill();
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  if (group && AnimHudType != AnimHudType::move) group->SetAlpha(1);
  if (AnimHudType != AnimHudType::alpha)
    RectTransform::Of(Object()).SetAnchoredPosition(StartPosition().XY());
  std::exchange(arrived_, {})();
}

void HUDAnimElement::SetCallback(Vestra::Callback<> callback) {
  if (!tween.IsActive()) return callback();
  arrived_ = std::move(callback);
}

void HUDAnimElement::Start(const Tween& movement, bool endsHidden) {
  tween.Kill();
  tween = movement.Delayed(delaySec).OnCompleted(this, [this, endsHidden] {
    if (endsHidden) Object().SetActive(false);
    std::exchange(arrived_, {})();
  });
}

void HUDAnimElement::Fade(float to) {
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  if (!group) return;
  fading_.Kill();
  group->SetAlpha(1 - to);
  fading_ = FadeTo(*group, to, durationSec).Delayed(delaySec);
}

DESCRIBE(HUDAnimElementScale) { BASE(HUDAnimElement); }

void HUDAnimElementScale::Pop(float to) {
  Object().SetLocalScale(Vector3::One * (1 - to));
  Start(ScaleTo(Object(), to, durationSec).Eased(Ease::OutBounce));
  Fade(to);
}

}  // namespace Ostrel
