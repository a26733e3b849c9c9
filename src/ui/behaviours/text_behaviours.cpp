/*
 * Small behaviours for texts and buttons: a text fades in on new content, a term takes a fixed
 * parameter once its object is injected, and a button click raises a notice. The last two look for
 * their partners on their own object and do nothing where one is lacking.
 */
#include "ui/behaviours/text_behaviours.h"

#include "core/reactive/click_streams.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/localize.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TransitionText) { BASE(Text); }
DESCRIBE(LocalizeParamSetterView) {
  BASE(Component);
  FIELDS(parameter);
}
DESCRIBE(ShowToastButton) {
  BASE(Component);
  FIELDS(_msg);
}

void TransitionText::SetText(std::string value) {
  // An equal text returns before the alpha is touched, so repeated updates don't restart the fade.
  if (value == GetText()) return;
  StopTweens(*this);
  Text::SetText(std::move(value));
  SetAlpha(0);
  FadeTo(*this, 1, 0.2f);
}

void TransitionText::OnDisable() { StopTweens(*this); }

void LocalizeParamSetterView::OnInjected() {
  const auto localize = Object().Find<Localize>();
  const auto text = Object().Find<Text>();
  if (localize && text) AppUtils::I2Format(*text, localize->Term(), parameter);
}

void ShowToastButton::OnStart() {
  const auto button = Object().Find<Button>();
  if (!button) return;
  UniRxAssistant::OnClickSoundAsObservable(*button, 0.5f).Subscribe(this, [this] {
    BubbleupNoticeView::Toast(AppUtils::I2Format(_msg));
  });
}

}  // namespace Vestra
