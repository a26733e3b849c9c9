/*
 * Shows or hides one part of the bar with its images and texts. ShowY first drops the pending
 * timer and then picks a way: appear, now or after a delay, vanish at once, or fade away. The one
 * timer holds either the delayed appearance or the final switch-off, so a newer call cancels
 * whichever is pending.
 */
#include "ui/screens/top_hud_view.h"

#include "platform/loop/waits.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "scene/fades.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;
using AppCommonUtils::Fade, AppCommonUtils::JustFade;

namespace {
constexpr float ShowDuration = TopHudController::ShowDuration, HideDuration = TopHudController::HideDuration;
}

DESCRIBE(TopHudView) {
  BASE(Component);
  FIELDS(FlexibleVIew, _images, _texts);
}

void TopHudView::TryInitUI() {
  // A list that is already filled is kept; otherwise inactive children are collected too.
  if (_images.empty()) _images = Object().FindAllBelow<Image>(Inactive::Include);
  if (_texts.empty()) _texts = Object().FindAllBelow<Text>(Inactive::Include);
}

void TopHudView::OnOff(bool onOff) {
  Object().SetActive(onOff);
  if (FlexibleVIew) FlexibleVIew->SetActive(onOff);
}

void TopHudView::ShowY(bool onOff, bool forceFadeOff, bool hasDelayOn) {
  TryInitUI();
  if (timer) timer->Cut();
  StopTweens(Object());
  if (onOff && hasDelayOn) {
    // The part stays off during the wait of 0.15 s, until Appear switches it on.
    OnOff(false);
    timer = InSeconds(TopHudController::ShowDelay, this, [this] { Appear(); });
  } else if (onOff) {
    Appear();
  } else if (forceFadeOff) {
    Cut();
  } else {
    FadeAway();
  }
}

void TopHudView::Appear() {
  OnOff(true);
  for (const Ref<Image>& image : _images) {
    image->SetAlpha(0);
    JustFade(image, true, ShowDuration).OwnedBy(this);
  }
  for (const Ref<Text>& text : _texts) {
    text->SetAlpha(0);
    Fade(text, true, ShowDuration * 1.5f).OwnedBy(this);
  }
}

void TopHudView::StopFades() {
  for (const Ref<Image>& image : _images) StopTweens(image);
  for (const Ref<Text>& text : _texts) StopTweens(text);
}

void TopHudView::Cut() {
  StopFades();
  for (const Ref<Image>& image : _images) image->SetAlpha(0);
  for (const Ref<Text>& text : _texts) text->Object().SetActive(false);
  OnOff(false);
}

void TopHudView::FadeAway() {
  StopFades();
  for (const Ref<Image>& image : _images) {
    image->SetAlpha(1);
    JustFade(image, false, HideDuration * 0.6f).OwnedBy(this);
  }
  for (const Ref<Text>& text : _texts) {
    text->SetAlpha(1);
    Fade(text, false, HideDuration * 0.3f).OwnedBy(this);
  }
  // With HideDuration at 0.3 s the images take 0.18 s and the texts 0.09 s, so both fades are due
  // to end before the part is switched off.
  timer = InSeconds(HideDuration, this, [this] { OnOff(false); });
}

}  // namespace Vestra
