/*
 * Turns clicks on buttons and on scene objects into streams, and drives a slider from a stream of
 * numbers.
 */
#include "core/reactive/click_streams.h"

#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

SignalStream UniRxAssistant::OnClickSoundAsObservable(Button& button, float throttleFirstSecond) {
  const SignalStream clicks = ValuesOf(button.OnClick, button).Also([] {
    if (GameSoundController::Instance) GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji);
  });
  // The sound is attached ahead of OncePer, so the throttle can't silence it. Exactly 0 means no
  // throttle at all.
  return throttleFirstSecond == 0 ? clicks : clicks.OncePer(throttleFirstSecond);
}

Ptr<Tie> UniRxAssistant::SubscribeToSlider(const Stream<float>& source, Slider& slider) {
  return source.Subscribe(slider, &Slider::SetValue);
}

Stream<PointerEvent> ComponentObservableTriggerExtensions::OnPointerClickAsObservable(
    Ref<Component> component) {
  if (!component || !component->HasObject()) return Empty<PointerEvent>();
  // FindOrAdd lets repeated calls for one object share a single trigger.
  ClickTrigger& trigger = component->Object().FindOrAdd<ClickTrigger>();
  return ValuesOf(trigger.Click, trigger);
}

}  // namespace Vestra
