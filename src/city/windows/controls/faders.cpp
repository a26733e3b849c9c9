/*
 * Softens what leaves the view of a list, in two separate ways. FadeContainer shows or hides an
 * image at each end, driven by scrolling or by SetHoldPos. LayoutElementsFader instead sets the
 * alpha of each child from its distance beyond the view, and then has TextEffectFader bring the
 * outlines' colours in line with that alpha.
 */
#include "city/windows/controls/faders.h"

#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(FadeElement) { BASE(Component); }

void FadeElement::DoFade(bool hidden, bool immediately) {
  // A fade still running would go on changing the same image against the new one.
  tweener.Kill();
  tweener = FadeTo(*Object().Find<Image>(), hidden ? 0 : 1, DURATION);
  if (immediately) tweener.Complete();
}

DESCRIBE(FadeContainer) {
  BASE(Component);
  FIELDS(FirstFade, LastFade);
}

void FadeContainer::OnEnable() {
  // Without a ScrollView beside it nothing is heard, and the edges change only through SetHoldPos.
  if (const auto list = Object().Find<ScrollView>())
    list->OnValueChanged.Add(TiesWhileActive(),
                             [self = Ref(*this)](Vector2 position) { self->OnScrolled(position); });
}

void FadeContainer::OnScrolled(Vector2 position) {
  constexpr float kNearEnd = 0.05f;
  const ScrollView& list = *Object().Find<ScrollView>();
  const bool isFixed = !list.IsHorizontal() && !list.IsVertical();
  const float share = list.IsHorizontal() ? position.x : position.y;
  // A share of 0.03 hides the first edge and shows the last, 0.5 shows both, 0.97 hides the last.
  // A list that cannot scroll hides both without a tween.
  FirstFade->DoFade(isFixed || share <= kNearEnd, isFixed);
  LastFade->DoFade(isFixed || share >= 1 - kNearEnd, isFixed);
}

void FadeContainer::SetHoldPos(HoldPosition holdPosition, bool immediately) {
  // Repeating the current position starts no new tweens.
  if (std::exchange(curHold, holdPosition) == holdPosition) return;
  FirstFade->DoFade(holdPosition == HoldPosition::fisrt, immediately);
  LastFade->DoFade(holdPosition == HoldPosition::last, immediately);
}

void FadeContainer::SetActive(bool value) {
  for (const auto& fade : {FirstFade, LastFade}) fade->Object().SetActive(value);
}

DESCRIBE(LayoutElementsFader) {
  BASE(Component);
  FIELDS(scrollRect, FadeDistanceLeft, FadeDistanceRight, FadeDistanceTop, FadeDistanceBottom);
}

void LayoutElementsFader::Init() {
  canvasGroups.clear();
  for (const auto& child : Object().Children()) {
    // Children without a CanvasGroup, or outside the layout, keep their alpha.
    const auto element = child->Find<LayoutElement>();
    if (child->Find<CanvasGroup>() && !(element && element->IgnoresLayout()))
      canvasGroups.push_back(child->Find<CanvasGroup>());
  }
  if (!scrollRect) return;
  // Init may run again, and a second subscription would do the work twice for each scroll.
  if (!scrolling_) scrolling_ = scrollRect->OnValueChanged.Add(this, &LayoutElementsFader::UpdateAlphas);
  // UpdateAlphas measures rectangles, so new children must have their places first.
  RebuildLayout();
  UpdateAlphas();
}

void LayoutElementsFader::UpdateAlphas() {
  const RectTransform& viewport = scrollRect->Viewport();
  const Rect view = viewport.LocalRect();
  const auto left = [](float outside, float distance) {
    // With a distance of 10, an item 3 beyond the edge gets 0.7, and one 10 or more beyond gets 0.
    // Testing outside first also avoids 0 / 0 when the distance is 0.
    return outside <= 0 ? 1 : Clamp01(1 - outside / distance);
  };
  for (const auto& group : canvasGroups) {
    const Rect own = RectTransform::Of(group->Object()).RectIn(viewport.Object());
    // The four factors multiply, so an item halfway out at two edges has an alpha of 0.25.
    group->SetAlpha(left(view.x - own.x, FadeDistanceLeft) *
                    left(own.Right() - view.Right(), FadeDistanceRight) *
                    left(view.y - own.y, FadeDistanceBottom) * left(own.Top() - view.Top(), FadeDistanceTop));
    // Has to follow SetAlpha, since it reads the alpha from the group.
    if (const auto effects = group->Object().Find<TextEffectFader>()) effects->UpdateEffectAlpha();
  }
}

DESCRIBE(TextEffectFader) {
  BASE(Component);
  FIELDS(FadeColor);
}

void TextEffectFader::OnStart() {
  // Keeps the original colours. Blending starts from these each time, so repeated fades do not
  // drift.
  for (const auto& effect : Object().FindAllBelow<ShadowEffect>())
    FXdict.emplace_back(effect, effect->GetColor());
}

void TextEffectFader::UpdateEffectAlpha() {
  const float alpha = Object().Find<CanvasGroup>()->Alpha();
  // An alpha of 1 gives the original colour, 0 gives FadeColor.
  for (const auto& [effect, color] : FXdict) effect->SetColor(Lerp(FadeColor, color, alpha));
}

}  // namespace Ostrel
